// What the model has made of the documents, while it arrives and afterwards.

import type { DigestTask } from '../../../shared/digest/digestPrompts'
import { StreamPane } from '../../ai/StreamPane'
import { MarkdownWithLawRefs } from '../../library/LawRefText'
import { saveAsNote } from '../../notes/saveAsNote'
import { Actions, Hint } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { copyText } from '../../ui/copyText'
import { MarkdownView } from '../../ui/MarkdownView'
import { Sheet } from '../../ui/Sheet'
import { useAction } from '../../ui/useAction'
import { DIGEST_TASK_LABELS, type DigestResult, nameSource, useDigest } from '../digestStore'
import styles from './views.module.css'

export const DIGEST_DISCLAIMERS: Record<DigestTask, string> = {
  summary: 'AI 摘要仅供参考，请核对原文。',
  analysis: 'AI 分析基于文书文本作出，未接触案卷证据，不构成法律意见。',
  bundle: 'AI 归纳基于卷宗文本作出，各方主张为客观转述，请核对原文。',
}

export function DigestResults({ tasks }: { tasks: DigestTask[] }) {
  const results = useDigest((state) => state.results)
  const shown = tasks.filter((task) => results[task].text)
  if (shown.length === 0) return null
  return (
    <Sheet hasText className={styles.sheet}>
      {shown.map((task) => (
        <ResultSection key={task} task={task} result={results[task]} />
      ))}
    </Sheet>
  )
}

function ResultSection({ task, result }: { task: DigestTask; result: DigestResult }) {
  const { text } = result
  const isStreaming = useDigest((state) => state.running === task)
  const [saveNote] = useAction(() => saveDigestAsNote(task, result), '没有存成笔记，请再试一次')
  return (
    <section className={styles.result}>
      <header>
        <h2>{DIGEST_TASK_LABELS[task]}</h2>
        {!isStreaming && (
          <Actions>
            <Button isSmall onClick={() => void copyText(text.trim(), '已复制')}>
              复制
            </Button>
            <Button isSmall onClick={() => void saveNote()}>
              存为笔记
            </Button>
          </Actions>
        )}
      </header>
      <DigestStreamView text={text} isStreaming={isStreaming} />
      {!isStreaming && <Hint>{DIGEST_DISCLAIMERS[task]}</Hint>}
    </section>
  )
}

function DigestStreamView({ text, isStreaming }: { text: string; isStreaming: boolean }) {
  return (
    <StreamPane text={text} isStreaming={isStreaming}>
      {isStreaming ? (
        <MarkdownView text={text} isLarge isStreaming />
      ) : (
        <MarkdownWithLawRefs text={text} isLarge isBlue />
      )}
    </StreamPane>
  )
}

async function saveDigestAsNote(task: DigestTask, { text, fileNames, caseNumber }: DigestResult): Promise<void> {
  const label = DIGEST_TASK_LABELS[task]
  const name = nameSource({ fileNames: fileNames.map((file) => file.replace(/\.[^.]+$/, '')), caseNumber })
  await saveAsNote({
    title: `[${label}] ${name}`,
    content: `> 来源：${describeSource(task, fileNames)}\n\n${text.trim()}`,
    tags: [label],
    articleIds: [],
  })
}

function describeSource(task: DigestTask, fileNames: string[]): string {
  const names = fileNames.map((name) => `《${name}》`).join('、')
  if (task === 'bundle') return `AI 卷宗归纳（${names}），各方主张为客观转述，仅供参考`
  return names + (task === 'analysis' ? 'AI 文书分析（未接触案卷证据，仅供研究参考，不构成法律意见）' : 'AI 摘要')
}
