// Questions about the article that is being read. Its answer is kept while the window lives, and stored like any other.

import { NotebookPen, Plug, RefreshCw } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import { isModelConnected } from '../../shared/ai/settings'
import type { Article } from '../../shared/library/laws'
import type { QaAnswer, QaAnswerSource } from '../../shared/questions/lawQuestion'
import { StreamPane } from '../ai/StreamPane'
import { useAnswer } from '../base/useAnswer'
import { shortLawTitle } from '../library/shortLawTitle'
import { saveAsNote } from '../notes/saveAsNote'
import { Hint, Ref, Refs } from '../ui/arrangement'
import { Button, buttonClass, IconButton } from '../ui/Button'
import { Composer } from '../ui/Composer'
import { Answer, Question } from '../ui/Conversation'
import { EmptyState } from '../ui/EmptyState'
import { MarkdownView } from '../ui/MarkdownView'
import { useAction } from '../ui/useAction'
import { AnswerText } from './answers/AnswerText'
import { useOpenMaterial } from './answers/openMaterial'
import { listCited } from './answers/takeAnswer'
import {
  askQaQuestion,
  type RunningQuestion,
  returnInput,
  stopQuestion,
  useQuestionInput,
  useQuestions,
} from './questionStore'
import styles from './ArticleQaPanel.module.css'

const ARTICLE_QA_STARTERS = ['这一条怎么理解？', '实务中如何适用？', '有哪些例外或但书？', '与哪些条文关联？']

export function ArticleQaPanel({ article }: { article: Article }) {
  const { value: settings } = useAnswer('getAiSettings')
  if (!settings) return null
  if (isModelConnected(settings)) return <ArticleQuestions article={article} />
  return (
    <EmptyState
      icon={<Plug />}
      title="尚未连接模型"
      hint="连接模型后，可以就地对这一条提问，回答会锚定本地法条。"
      actions={
        <Link to="/settings?tab=ai" className={buttonClass('primary')}>
          去连接模型
        </Link>
      }
    />
  )
}

/** A selected passage goes into the field, and is asked about at once where the panel is in sight already. */
export async function interpretPassage(articleId: string, text: string, isInSight: boolean): Promise<void> {
  const question = `请解读这一句：“${text}”`
  const isFree = isInSight && !useQuestions.getState().running.reader
  if (isFree && isModelConnected(await kestrane.getAiSettings())) {
    askQaQuestion({ place: 'reader', question, articleId })
  } else {
    returnInput(question, 'reader')
  }
}

function ArticleQuestions({ article }: { article: Article }) {
  const input = useQuestionInput('reader')
  const running = useQuestions((state) => state.running.reader)
  const answer = useQuestions((state) => state.articleQaAnswers[article.id])
  const isAboutThis = running?.articleId === article.id
  const [replaced, setReplaced] = useState<QaAnswer>()
  function askHere(question: string, isFresh?: boolean) {
    setReplaced(answer)
    askQaQuestion({ place: 'reader', question, articleId: article.id, isFresh })
  }
  function send() {
    input.forget()
    askHere(input.value)
  }
  return (
    <>
      <div className={styles.starters}>
        {ARTICLE_QA_STARTERS.map((question) => (
          <Button key={question} isSmall disabled={running !== undefined} onClick={() => askHere(question)}>
            {question}
          </Button>
        ))}
      </div>
      <Composer
        label="就这一条提问"
        placeholder="就这一条提问…"
        value={input.value}
        onChange={input.type}
        sendLabel="提问"
        onSend={send}
        onStop={() => stopQuestion('reader')}
        isBusy={running !== undefined}
      />
      {running && isAboutThis && <Progress running={running} />}
      {running && !isAboutThis && <Hint>正在回答关于另一条的提问，答完会留在那一条下。</Hint>}
      {answer && answer !== replaced && !isAboutThis && (
        <ArticleAnswer
          article={article}
          answer={answer}
          isBusy={running !== undefined}
          onRetry={() => askHere(answer.question, true)}
        />
      )}
    </>
  )
}

function Progress({ running: { question, stageLog, streamText } }: { running: RunningQuestion }) {
  return (
    <>
      <Question>{question}</Question>
      <Answer aria-busy="true">
        <Hint>{stageLog.at(-1)}</Hint>
        <StreamPane text={streamText} isStreaming>
          <MarkdownView text={streamText || '...'} isStreaming />
        </StreamPane>
      </Answer>
    </>
  )
}

type ArticleAnswerProps = { article: Article; answer: QaAnswer; isBusy: boolean; onRetry: () => void }

function ArticleAnswer({ article, answer, isBusy, onRetry }: ArticleAnswerProps) {
  const open = useOpenMaterial()
  const cited = answer.sources.filter((source) => source.cited)
  const [save] = useAction(async () => {
    const basis = cited.length > 0 ? `\n\n> 依据：${listCited(answer)}` : ''
    const note = {
      title: `[AI 解读] ${answer.question.slice(0, 40)}`,
      content: answer.answer + basis,
      tags: ['AI 解读'],
      articleIds: [article.id],
    }
    await saveAsNote(note, '已存为本条笔记')
  }, '笔记没有存下来，请再试一次')
  return (
    <>
      <Question>{answer.question}</Question>
      <Answer>
        <AnswerText text={answer.answer} sources={answer.sources} onOpenSource={open} writtenOn={answer.answeredAt} />
        {cited.length > 0 && (
          <section className={styles.basis}>
            <h3>依据材料</h3>
            <Refs>
              {cited.map((source) => (
                <Basis key={source.ref} source={source} onOpen={source.targetId === article.id ? undefined : open} />
              ))}
            </Refs>
          </section>
        )}
        <footer className={styles.foot}>
          <Hint>AI 解读仅供参考，请以法条原文与专业判断为准。</Hint>
          <IconButton icon={<RefreshCw />} label="重新解读" isSmall isDisabled={isBusy} onClick={onRetry} />
          <IconButton icon={<NotebookPen />} label="存为本条笔记" isSmall onClick={() => void save()} />
        </footer>
      </Answer>
    </>
  )
}

/** Notes and files have no page of their own, and the article at hand is open. */
function Basis({ source, onOpen }: { source: QaAnswerSource; onOpen?: (source: QaAnswerSource) => void }) {
  const { ref, kind, label, excerpt } = source
  const name = shortLawTitle(label)
  const title = excerpt.slice(0, 80)
  if (!onOpen || kind === 'note') {
    return (
      <span title={title}>
        <small>{ref}</small>
        {name}
      </span>
    )
  }
  return (
    <Ref kind={String(ref)} title={title} onOpen={() => onOpen(source)}>
      {name}
    </Ref>
  )
}
