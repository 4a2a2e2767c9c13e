// One run of the assistant, from the user's task to its end: the model plans, calls tools one at a time, and concludes. Each
// step goes to the trail and to the page. Whatever the loop needs of the program is handed in.

import { AGENT_MAX_STEPS } from '../../shared/agent/tools'
import { toUserMessage } from '../base/userMessages'
import {
  type AgentRun,
  type AgentRunResult,
  canceled,
  cut,
  hashArgs,
  type RunAgentOptions,
  type RunEnd,
  recordStep,
} from './agentRun'
import { compactConversation } from './compaction'
import type { ModelTurn } from './modelTurn'
import { takeCall } from './toolCall'

const TITLE_CHARS = 60
const ANSWER_DIGEST_CHARS = 200
const DEED_CHARS = 60

/** Fails only when the trail can't take the run's begin or its end: then the page has heard of no end. */
export async function runAgent(options: RunAgentOptions): Promise<AgentRunResult> {
  const { runId, entry, bot, system, prompt, title = prompt, audit, emit } = options
  const run: AgentRun = {
    ...options,
    conversation: [
      { role: 'system', content: system },
      { role: 'user', content: prompt },
    ],
    seq: 0,
    steps: 0,
    deeds: [],
    written: { tool: '', calls: new Set() },
    text: '',
  }
  const startedAt = new Date().toISOString()
  audit.startRun({ id: runId, entry, bot, title: cut(title, TITLE_CHARS), status: 'running', startedAt })
  const { status, message } = await takeTurns(run).catch((error) => describeFailure(run, error))
  audit.finishRun(runId, status, message)
  const changes = tellChanges(run.deeds)
  if (status === 'done' || status === 'canceled') emit({ kind: status, changes })
  else emit({ kind: 'error', message, changes })
  return { status, text: run.text, steps: run.steps }
}

async function takeTurns(run: AgentRun): Promise<RunEnd> {
  const { model, tools, signal, maxSteps = AGENT_MAX_STEPS, compaction } = run
  if (signal.aborted) return canceled('已停止；已经确认并完成的改动仍保留')
  const plan = await model({ phase: 'plan', messages: run.conversation, tools, mustConclude: false })
  if (signal.aborted) return canceled('已停止')
  showPlan(run, plan, maxSteps)
  while (!signal.aborted) {
    const remainingSteps = maxSteps - run.steps
    const mustConclude = remainingSteps <= 0
    const turn = await model({
      phase: 'act',
      messages: run.conversation,
      tools: mustConclude ? [] : tools,
      mustConclude,
      remainingSteps,
    })
    if (signal.aborted) return canceled('已停止')
    if (turn.kind !== 'tool_calls') return answer(run, turn)
    if (mustConclude) return halt(run, maxSteps)
    for (const call of turn.calls.slice(0, remainingSteps)) {
      const end = await takeCall(run, call)
      if (end) return end
    }
    if (compaction) run.conversation = compactConversation(run.conversation, compaction)
  }
  return canceled('已取消')
}

function showPlan(run: AgentRun, turn: ModelTurn, maxSteps: number): void {
  const steps = listPlanSteps(turn).slice(0, maxSteps)
  run.emit({ kind: 'plan', steps: steps.length > 0 ? steps : ['直接作答，不需要分步'] })
  recordStep(run, { kind: 'plan', argsHash: hashArgs(steps), argsSummary: steps.join(' / ') || '直接作答' })
  if (steps.length > 0) run.conversation.push({ role: 'assistant', content: `计划：${steps.join('；')}` })
}

function listPlanSteps(turn: ModelTurn): string[] {
  if (turn.kind === 'plan') return turn.steps.filter((step) => step.trim() !== '')
  return turn.kind === 'text' && turn.text.trim() !== '' ? [turn.text.trim()] : []
}

function answer(run: AgentRun, turn: Exclude<ModelTurn, { kind: 'tool_calls' }>): RunEnd {
  const text = turn.kind === 'plan' ? turn.steps.join('；') : turn.text
  if (text.trim() === '') throw new Error('助手没有返回结论')
  run.text = text
  const notice = run.noticeFor?.(text)
  run.emit({ kind: 'text', delta: notice ? `${text}\n\n> ⚠️ ${notice}` : text })
  recordStep(run, { kind: 'text', resultDigest: cut(text, ANSWER_DIGEST_CHARS) })
  return { status: 'done', message: '完成' }
}

/** Models say that they have stored, moved or deleted something when they haven't, and in any words: so the program says it at
 *  the end of each run. */
function tellChanges(deeds: string[]): string {
  if (deeds.length === 0) return '这次没有存入或改动任何内容。'
  return `这次办成的：${deeds.map((told) => cut(told.replaceAll('\n', '；'), DEED_CHARS)).join(' ')}`
}

function halt(run: AgentRun, maxSteps: number): RunEnd {
  recordStep(run, { kind: 'error', argsSummary: `步数达到上限 ${maxSteps}` })
  const message =
    `这次助手跑了 ${maxSteps} 步还没收尾，已经停下：期间做过的改动都经过你确认，没确认的一律没落地。` +
    '把要求说得更具体一点（比如只问一个案子、只办一件事）再试一次。'
  return { status: 'halted', message }
}

function describeFailure({ signal }: AgentRun, error: unknown): RunEnd {
  if (signal.aborted) return canceled('已取消')
  const detail = toUserMessage(error, '未知错误').replace(/。$/, '')
  const message = `这次助手没跑完：${detail}。未确认的改动没有落地，已确认并完成的改动仍保留。重试一次，或把要求拆小一点。`
  return { status: 'error', message }
}
