// A stored answer, with every material that it rests on one click away.

import { Copy, NotebookPen, RefreshCw, Scale, ScrollText, StickyNote, Trash2 } from 'lucide-react'
import type { QaAnswerSource, QaSearchRound, StoredQaAnswer } from '../../../shared/questions/lawQuestion'
import { shortLawTitle } from '../../library/shortLawTitle'
import { Hint, toneClass } from '../../ui/arrangement'
import { Button, IconButton } from '../../ui/Button'
import { Answer } from '../../ui/Conversation'
import { Disclosure } from '../../ui/Disclosure'
import { formatLocalTime } from '../../ui/localTime'
import { HoverActions } from '../../ui/Rows'
import { truncateCollapsed } from '../../ui/text'
import { useAction } from '../../ui/useAction'
import type { QaEntry } from '../threads'
import { AnswerText } from './AnswerText'
import { MissingLawShelfPrompt } from './MissingLawShelfPrompt'
import { useOpenMaterial } from './openMaterial'
import { copyQaAnswer, saveQaAnswerAsNote } from './takeAnswer'
import styles from './answers.module.css'

type QaAnswerCardProps = {
  entry: QaEntry
  /** Of the desk's laws, once they are known. */
  localTitles: ReadonlySet<string> | null
  /** Of the last answer of a talk. */
  onRetry?: () => void
  onDelete: (recordId: string) => Promise<unknown>
  onStoreAgain: (answer: StoredQaAnswer) => Promise<unknown>
}

export function QaAnswerCard({ entry, localTitles, onRetry, onDelete, onStoreAgain }: QaAnswerCardProps) {
  const { answer, recordId } = entry
  const { question, model, answeredAt, sources, searchRounds } = answer
  const openSource = useOpenMaterial()
  const [saveAsNote] = useAction(() => saveQaAnswerAsNote(answer), '笔记没有存下来，请再试一次')
  const [remove] = useAction(onDelete, '这一问没有删除，请再试一次')
  const [storeAgain, isStoring] = useAction(onStoreAgain, '没有保存成功。检查磁盘空间后再试一次。')
  return (
    <Answer>
      <AnswerText text={answer.answer} sources={sources} onOpenSource={openSource} writtenOn={answeredAt} isLarge />
      {isFileMissing(answer) && <Hint>附件没有随这次提问发送，模型这次没有读它。要带上它，请重新附上再问。</Hint>}
      <MissingLawShelfPrompt sourceText={`${question}\n${answer.answer}`} localTitles={localTitles} />
      <Materials sources={sources} rounds={searchRounds} onOpenSource={openSource} />
      {!recordId && (
        <Hint>
          <span className={toneClass('danger')}>这一答还没有存下来，关闭窗口前请再存一次。</span>{' '}
          <Button isSmall disabled={isStoring} onClick={() => void storeAgain(answer)}>
            再存一次
          </Button>
        </Hint>
      )}
      <footer className={styles.foot}>
        <span>
          {[model, formatLocalTime(answeredAt), 'AI 回答仅供参考，请以法条原文与专业判断为准']
            .filter(Boolean)
            .join(' · ')}
        </span>
        <HoverActions>
          {onRetry && <IconButton icon={<RefreshCw />} label="重新回答" isSmall onClick={onRetry} />}
          <IconButton icon={<Copy />} label="复制回答" isSmall onClick={() => void copyQaAnswer(answer)} />
          <IconButton icon={<NotebookPen />} label="存为笔记" isSmall onClick={() => void saveAsNote()} />
          {recordId && (
            <IconButton icon={<Trash2 />} label="删除这一问" isSmall onClick={() => void remove(recordId)} />
          )}
        </HoverActions>
      </footer>
    </Answer>
  )
}

/** A question that is asked again still names its file, and what is asked after it is often about the file too. */
function isFileMissing({ question, followUpOf, sources }: StoredQaAnswer): boolean {
  const isAboutFile = [question, followUpOf].some((asked) => asked?.startsWith('关于附件《'))
  return isAboutFile && !sources.some(({ targetId }) => targetId.startsWith('attachment:'))
}

type MaterialsProps = {
  sources: readonly QaAnswerSource[]
  rounds: readonly QaSearchRound[]
  onOpenSource: (source: QaAnswerSource) => void
}

function Materials({ sources, rounds, onOpenSource }: MaterialsProps) {
  const cited = sources.filter((source) => source.cited)
  const others = sources.filter((source) => !source.cited)
  const list = (shown: readonly QaAnswerSource[]) => (
    <ul>
      {shown.map((source) => (
        <QaSourceItem key={source.ref} source={source} onOpen={() => onOpenSource(source)} />
      ))}
    </ul>
  )
  return (
    <section className={styles.sources}>
      <h2>
        {cited.length > 0
          ? `回答引用了 ${cited.length} 条材料（点击查看原文）`
          : '回答没有注明依据哪条材料，请对照原文核对'}
      </h2>
      {list(cited)}
      {others.length > 0 && (
        <Disclosure label={`${cited.length > 0 ? '另' : ''}检索到 ${others.length} 条未被引用的材料`}>
          <div className={styles.uncited}>{list(others)}</div>
        </Disclosure>
      )}
      {rounds.length > 1 && <p>检索轨迹：{rounds.map(describeRound).join(' → ')}</p>}
    </section>
  )
}

function describeRound({ keywords, addedCount }: QaSearchRound, index: number): string {
  const name = index === 0 ? '首轮' : `补充第 ${index} 轮`
  return `${name}「${keywords.join('、') || '指定法条'}」得 ${addedCount} 条`
}

const KIND_ICONS = { article: <Scale />, case: <ScrollText />, gazetteCase: <ScrollText />, note: <StickyNote /> }

function QaSourceItem({ source, onOpen }: { source: QaAnswerSource; onOpen: () => void }) {
  const { ref, kind, label, excerpt } = source
  // The article's number is what one looks for: a long title gives way to it.
  const [, title = label, place = ''] = /^(《.*》)(.+)$/s.exec(shortLawTitle(label)) ?? []
  return (
    <li>
      <button type="button" className={styles.source} title={label} onClick={onOpen}>
        <span className={styles.number}>{ref}</span>
        {KIND_ICONS[kind] ?? KIND_ICONS.note}
        <b>
          <span>{title}</span>
          {place}
        </b>
        <small>{truncateCollapsed(excerpt, 90)}</small>
      </button>
    </li>
  )
}
