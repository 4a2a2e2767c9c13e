// What the model has made of the documents, while it arrives and afterwards.

import type { DigestTask } from '../../../shared/digest/digestPrompts'
import { StreamPane } from '../../ai/StreamPane'
import { MarkdownWithLawRefs } from '../../library/LawRefText'
import { Actions, Hint } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { copyText } from '../../ui/copyText'
import { MarkdownView } from '../../ui/MarkdownView'
import { Sheet } from '../../ui/Sheet'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { type CaseFile, DIGEST_TASK_LABELS, useDigest } from '../digestStore'
import styles from './views.module.css'

export const DIGEST_DISCLAIMERS: Record<DigestTask, string> = {
  summary: 'AI 摘要仅供参考，请核对原文。',
  analysis: 'AI 分析基于文书文本作出，未接触案卷证据，不构成法律意见。',
  bundle: 'AI 归纳基于卷宗文本作出，各方主张为客观转述，请核对原文。',
}

export function DigestResults({ tasks }: { tasks: DigestTask[] }) {
  const results = useDigest((state) => state.results)
  const shown = tasks.filter((task) => results[task])
  if (shown.length === 0) return null
  return (
    <Sheet hasText className={styles.sheet}>
      {shown.map((task) => (
        <DigestResult key={task} task={task} text={results[task]} />
      ))}
    </Sheet>
  )
}

function DigestResult({ task, text }: { task: DigestTask; text: string }) {
  const isStreaming = useDigest((state) => state.running === task)
  const [saveNote] = useAction(() => saveDigestAsNote(task), '没有存成笔记，请再试一次')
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

async function saveDigestAsNote(task: DigestTask): Promise<void> {
  const { document, files, results } = useDigest.getState()
  const text = results[task].trim()
  const label = DIGEST_TASK_LABELS[task]
  const source = describeSource(task, document?.fileName ?? '', files ?? [])
  await kestrane.createNote({
    title: `[${label}] ${source.name}`,
    content: `> 来源：${source.line}\n\n${text}`,
    tags: [label],
    articleIds: [],
  })
  toast('已存为笔记')
}

function describeSource(task: DigestTask, fileName: string, files: CaseFile[]): { name: string; line: string } {
  const withoutExtension = (name = '') => name.replace(/\.[^.]+$/, '')
  if (task === 'bundle') {
    const [first, ...others] = files
    const names = files.map((file) => `《${file.fileName}》`).join('、')
    return {
      name: withoutExtension(first?.fileName) + (others.length > 0 ? ` 等 ${files.length} 份` : ''),
      line: `AI 卷宗归纳（${names}），各方主张为客观转述，仅供参考`,
    }
  }
  const kind = task === 'analysis' ? 'AI 文书分析（未接触案卷证据，仅供研究参考，不构成法律意见）' : 'AI 摘要'
  return { name: withoutExtension(fileName), line: `《${fileName}》${kind}` }
}
