import { Answer } from '../../ui/Conversation'
import { MarkdownView } from '../../ui/MarkdownView'
import { Steps } from '../../ui/Steps'
import styles from './answers.module.css'

type QaStreamingAnswerProps = { stageLog: readonly string[]; streamText: string }

/** What is done for an answer, and as much of it as is there. */
export function QaStreamingAnswer({ stageLog, streamText }: QaStreamingAnswerProps) {
  const steps = stageLog.map((stage, index) => ({
    id: `${index} ${stage}`,
    state: index < stageLog.length - 1 ? ('done' as const) : ('running' as const),
    title: stage.replace(/(?:\.{3}|…)$/, ''),
  }))
  return (
    <Answer aria-busy="true">
      <div className={styles.stages}>
        <Steps steps={steps} />
      </div>
      {streamText && <MarkdownView text={streamText} isLarge isStreaming />}
    </Answer>
  )
}
