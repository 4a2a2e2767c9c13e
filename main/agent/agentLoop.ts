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
const HAS_DONE =
  /(?:(?<![一-龥])|[我现均都]|诉期|期限|日期|开庭|笔记|日程|文书|文件|诉状|草稿|清单|案件里)已(?!有)(?:[^，。；\n]|，并){0,40}?/
const DEED =
  /存(?:[入进到好为下](?![^，。；\n]{0,10}账[户号])|(?=[，。；]))|[记写录加][入进到]|记下|记录(?!在案)|记在案件|保存|新[建增]|创建|添加|导出|填[好写]/
const IS_DONE = /[存记填]好了/
/** 已把上诉期限存入案件, 笔记已保存, 都记好了, but not 被告已将50万元存入原告账户 */
const CLAIMS_DEED = new RegExp(`${HAS_DONE.source}(?:${DEED.source})|${IS_DONE.source}`)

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
  if (status === 'done' || status === 'canceled') emit({ kind: status })
  else emit({ kind: 'error', message })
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
    // What is beyond the budget leaves no trace, but an answer may tell of it.
    if (turn.calls.length > remainingSteps) run.deeds.push({ told: '', outcome: 'denied' })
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
  const notice = (CLAIMS_DEED.test(text) ? tellDeeds(run) : '') + (run.noticeFor?.(text) ?? '')
  run.emit({ kind: 'text', delta: notice ? `${text}\n\n> ⚠️ ${notice}` : text })
  recordStep(run, { kind: 'text', resultDigest: cut(text, ANSWER_DIGEST_CHARS) })
  return { status: 'done', message: '完成' }
}

/** For an answer that says that something was stored: what really was, unless all went well. Whether a later step has made good
 *  a failed one, or was another, can't be told. */
function tellDeeds({ deeds }: AgentRun): string {
  const done = deeds.filter(({ outcome }) => outcome === 'success')
  if (done.length === 0) return '这次没有存入或改动任何内容。'
  if (done.length === deeds.length) return ''
  const stored = done.map(({ told }) => cut(told.replaceAll('\n', '；'), DEED_CHARS))
  return `这次办成的只有：${stored.join(' ')}`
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
