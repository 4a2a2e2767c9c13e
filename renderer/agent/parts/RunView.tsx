// One run as it goes on: the task, what the assistant means to do, what it has done, and its answer.

import { useState } from 'react'
import { LawRefsProvider, renderCitations } from '../../library/LawRefText'
import { Hint } from '../../ui/arrangement'
import { Answer, Question } from '../../ui/Conversation'
import { Spinner } from '../../ui/LoadingScreen'
import { MarkdownView } from '../../ui/MarkdownView'
import { type Step, Steps } from '../../ui/Steps'
import { type AssistantStep, useAssistantRun } from '../assistantRun'
import { SubjectName } from './SubjectName'
import { agentToolDoingLabel, agentToolDoneLabel } from './toolLabels'
import styles from './panel.module.css'

/** `isElsewhere`: the panel's header tells of another case or document than the run's. */
export function RunSteps({ isElsewhere }: { isElsewhere: boolean }) {
  const { status, task, plan, steps, approval } = useAssistantRun()
  const isRunning = status === 'running'
  const isThinking = isRunning && !approval && steps.every(({ result }) => result)
  return (
    <>
      {task && (
        <div>
          {isElsewhere && (
            <p className={styles.subject}>
              <SubjectName {...task} />
            </p>
          )}
          <Question>{task.prompt}</Question>
        </div>
      )}
      {plan.length > 0 && (
        <section>
          <h3>打算这么做</h3>
          <ol className={styles.plan}>
            {plan.map((step, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a plan comes as a whole.
              <li key={index}>{step}</li>
            ))}
          </ol>
        </section>
      )}
      {steps.length > 0 && <Steps steps={steps.map((step) => toStep(step, isRunning, approval?.seq))} />}
      {isThinking && (
        <p className={styles.status}>
          <Spinner />
          {plan.length > 0 ? '正在核对结果并安排下一步…' : '正在安排任务步骤…'}
        </p>
      )}
    </>
  )
}

function toStep({ seq, tool, result }: AssistantStep, isRunning: boolean, asking: number | undefined): Step {
  const id = String(seq)
  if (!result) {
    if (seq === asking) return { id, state: 'asking', title: '等待你确认' }
    if (isRunning) return { id, state: 'running', title: agentToolDoingLabel(tool) }
    return { id, state: 'ended', title: '这一步已停止' }
  }
  const { digest, outcome } = result
  if (outcome === 'success')
    return { id, state: 'done', title: agentToolDoneLabel(tool), result: <StepResult digest={digest} /> }
  const title = outcome === 'denied' ? '已取消这一步' : '这一步未完成'
  return { id, state: 'ended', title, result: outcome === 'error' && <StepResult digest={digest} /> }
}

/** What stands in the panel at once. The rest is for who wants to check. */
const SHOWN_CHARS = 120

function StepResult({ digest: text }: { digest: string }) {
  const [isWhole, setWhole] = useState(false)
  if (text.length <= SHOWN_CHARS) return text
  return (
    <>
      <span className={styles.digest}>{isWhole ? text : `${text.slice(0, SHOWN_CHARS)}…`}</span>
      <button type="button" aria-expanded={isWhole} className={styles.more} onClick={() => setWhole(!isWhole)}>
        {isWhole ? '收起' : '看全部'}
      </button>
    </>
  )
}

export function RunResult() {
  const { status, answer, changes, error } = useAssistantRun()
  return (
    <>
      {answer && (
        <Answer>
          <LawRefsProvider isBlue>
            <MarkdownView text={answer} isStreaming={status === 'running'} renderText={renderCitations} />
          </LawRefsProvider>
        </Answer>
      )}
      {changes && <Hint>{changes}</Hint>}
      {error && (
        <p role="alert" className={styles.error}>
          {error}
        </p>
      )}
      {status === 'canceled' && <Hint>已停止。已确认并完成的操作仍保留。</Hint>}
    </>
  )
}
