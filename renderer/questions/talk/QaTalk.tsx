import { MessageCircleQuestionMark } from 'lucide-react'
import { type ReactNode, useMemo, useRef } from 'react'
import type { StoredQaAnswer } from '../../../shared/questions/lawQuestion'
import { useAnswer } from '../../base/useAnswer'
import { Actions } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Conversation, Question } from '../../ui/Conversation'
import { EmptyState } from '../../ui/EmptyState'
import { QaAnswerCard } from '../answers/QaAnswerCard'
import { QaStreamingAnswer } from '../answers/QaStreamingAnswer'
import type { RunningQuestion } from '../questionStore'
import type { QaThread } from '../threads'
import { SearchAssistant } from './SearchAssistant'
import { useFollowedEnd } from './useFollowedEnd'
import styles from './talk.module.css'

const QA_DEFAULT_FOLLOW_UPS = ['讲得更详细一些', '列出对应的法条原文', '实务中有哪些注意点？']

type QaTalkProps = {
  /** None for a new talk. */
  thread?: QaThread
  /** Its running question. */
  running?: RunningQuestion
  /** A question runs, here or in another talk. */
  isBusy: boolean
  onAsk: (question: string) => void
  onRetry: (thread: QaThread) => void
  onDelete: (recordId: string) => Promise<unknown>
  onStoreAgain: (answer: StoredQaAnswer) => Promise<unknown>
  /** The field for the next question. */
  children: ReactNode
}

export function QaTalk({ thread, running, isBusy, onAsk, onRetry, onDelete, onStoreAgain, children }: QaTalkProps) {
  const entries = thread?.entries ?? []
  const last = entries.at(-1)
  const turns = useRef<HTMLDivElement>(null)
  useFollowedEnd(turns, {
    talk: running?.threadId ?? thread?.id,
    question: running?.id,
    content: `${entries.length} ${running?.stageLog.length} ${running?.streamText.length}`,
  })
  const { value: laws } = useAnswer('listLaws')
  const localTitles = useMemo(() => laws && new Set(laws.map(({ title }) => title)), [laws])
  const followUps = last?.answer.followUpChips.length ? last.answer.followUpChips : QA_DEFAULT_FOLLOW_UPS
  return (
    <Conversation
      ref={turns}
      footer={
        <div className={styles.composer}>
          {last && !isBusy && (
            <Actions className={styles.suggestions}>
              {followUps.map((question) => (
                <Button key={question} isSmall onClick={() => onAsk(question)}>
                  {question}
                </Button>
              ))}
            </Actions>
          )}
          {children}
        </div>
      }
    >
      {!last && !running && (
        <>
          <EmptyState
            icon={<MessageCircleQuestionMark />}
            title="新的对话"
            hint="在下方提问；追问会自动带上上一轮回答。"
          />
          <SearchAssistant />
        </>
      )}
      {thread &&
        entries.map((entry) => (
          <div key={entry.recordId ?? entry.createdAt} className={styles.turn}>
            <Question>{entry.answer.question}</Question>
            <QaAnswerCard
              entry={entry}
              localTitles={localTitles}
              onRetry={entry === last && !isBusy ? () => onRetry(thread) : undefined}
              onDelete={onDelete}
              onStoreAgain={onStoreAgain}
            />
          </div>
        ))}
      {running && (
        <div className={styles.turn}>
          <Question>{running.question}</Question>
          <QaStreamingAnswer stageLog={running.stageLog} streamText={running.streamText} />
        </div>
      )}
    </Conversation>
  )
}
