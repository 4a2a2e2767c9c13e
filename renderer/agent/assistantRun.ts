// The assistant's run of this window. It belongs to no page and to no panel: its events are heard here while the panel is
// closed, on every other page and under the lock.

import { create } from 'zustand'
import type {
  AgentBotId,
  AgentEntry,
  AgentEvent,
  AgentTurn,
  ApprovalRequestEvent,
  StepOutcome,
} from '../../shared/agent/runs'
import type { ApprovalDecision } from '../../shared/agent/tools'
import { errorMessage } from '../ui/errorMessage'
import { today } from '../ui/localTime'

/** Who is asked, and about what. */
export type AssistantSubject = {
  bot: AgentBotId
  /** The area of the program to which the role belongs. */
  entry: AgentEntry
  folderId: string | null
  sourceContext?: string
}

/** `day`: on which it was given. A retry may come on the next one. */
export type AssistantTask = AssistantSubject & { prompt: string; context: AgentTurn[]; day: string }

export type AssistantStep = {
  seq: number
  tool: string
  argsSummary: string
  /** Once it has ended. */
  result?: { digest: string; outcome: StepOutcome }
}

export type Approval = Omit<ApprovalRequestEvent, 'kind'>

type AssistantRun = {
  status: 'idle' | 'running' | 'done' | 'canceled' | 'error'
  /** The last one sent. */
  task: AssistantTask | null
  plan: string[]
  steps: AssistantStep[]
  answer: string
  /** What it has stored or exported, as the program knows it. */
  changes: string
  /** Waits for the user. */
  approval: Approval | null
  error: string
}

const EMPTY = { plan: [], steps: [], answer: '', changes: '', approval: null, error: '' }
const MAX_MEMORY = 4
/** For the model, to which the user may say 继续. */
const UNFINISHED = '（这个任务中途停下，没有办完。）'
const NOT_STARTED = '这次没能交给助手：没有开始执行，也没有改动任何数据。请稍后重试。'

export const useAssistantRun = create<AssistantRun>(() => ({ status: 'idle', task: null, ...EMPTY }))
const { setState, getState } = useAssistantRun

/** What the page knows of the run in the main process. */
const current = {
  /** Unknown until the first event or answer. */
  runId: '',
  isStarting: false,
  /** Earlier runs, whose late events say nothing any more. */
  leftRuns: new Set<string>(),
  /** What went before on the same subject, with what was really done. */
  memory: [] as AgentTurn[],
  stopListening: () => {},
}

/** Does nothing while a run is on its way. */
export function sendTask(prompt: string, subject: AssistantSubject): Promise<void> {
  const { task } = getState()
  if (isBusy() || prompt.trim() === '') return Promise.resolve()
  if (!task || !isSameSubject(task, subject)) current.memory = []
  return start({ prompt: prompt.trim(), ...subject, context: [...current.memory], day: today() })
}

/** The same task with what it was given the first time. */
export async function retryTask(): Promise<void> {
  const { task } = getState()
  if (isBusy() || !task) return
  current.memory = [...task.context]
  await start(task)
}

/** Also before the page knows the run's id: the main process then stops what this window has begun. */
export async function stopTask(): Promise<void> {
  const { task } = getState()
  await kestrane.cancelAgentRun(current.runId)
  // It may have ended meanwhile, or another have begun.
  if (getState().status === 'running' && getState().task === task) end('canceled')
}

export async function answerApproval(seq: number, decision: ApprovalDecision): Promise<void> {
  await kestrane.approveAgentStep(current.runId, seq, decision)
  if (getState().approval?.seq === seq) setState({ approval: null })
}

/** Also after a stop, until the main process has answered the start. */
export function isBusy(): boolean {
  return current.isStarting || getState().status === 'running'
}

export function isSameSubject(one: AssistantSubject, other: AssistantSubject): boolean {
  return one.bot === other.bot && one.folderId === other.folderId && one.sourceContext === other.sourceContext
}

async function start(task: AssistantTask): Promise<void> {
  if (current.runId) current.leftRuns.add(current.runId)
  current.runId = ''
  current.isStarting = true
  // Outside the components, whose subscriptions a lock ends.
  current.stopListening()
  current.stopListening = kestrane.onAgentEvent(({ runId, ...event }) => {
    // The first events may come before the answer to the start.
    if (!current.runId && current.isStarting && !current.leftRuns.has(runId)) current.runId = runId
    if (runId === current.runId) hear(event)
  })
  setState({ status: 'running', task, ...EMPTY })
  try {
    const { runId, error } = await kestrane.startAgentRun(task)
    if (error === undefined) current.runId = runId
    else end('error', error)
  } catch (error) {
    end('error', errorMessage(error, NOT_STARTED))
  }
  current.isStarting = false
}

/** Results come after a stop too: what was done shall not look undone. */
function hear(event: AgentEvent): void {
  const { plan, steps, answer, task } = getState()
  if (event.kind === 'plan') {
    setState({ plan: event.steps })
  } else if (event.kind === 'tool_call') {
    const { seq, tool, argsSummary } = event
    setState({ steps: [...steps, { seq, tool, argsSummary }] })
  } else if (event.kind === 'approval_request') {
    setState({ approval: event })
  } else if (event.kind === 'tool_result') {
    const { seq, digest, outcome } = event
    setState({ steps: steps.map((step) => (step.seq === seq ? { ...step, result: { digest, outcome } } : step)) })
  } else if (event.kind === 'text') {
    setState({ answer: answer + event.delta })
  } else {
    const { changes = '' } = event
    setState({ changes })
    // Before its plan, a task may have been stopped lest it be sent.
    const isDone = event.kind === 'done'
    if (task && (isDone || plan.length > 0)) {
      const said = isDone ? answer : UNFINISHED
      const turn = { prompt: task.prompt, answer: `${said}\n${changes}`.trim(), day: task.day }
      current.memory = [...current.memory, turn].slice(-MAX_MEMORY)
    }
    end(event.kind, event.kind === 'error' ? event.message : '')
  }
}

function end(status: 'done' | 'canceled' | 'error', error = ''): void {
  setState({ status, error, approval: null })
}
