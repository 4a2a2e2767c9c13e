// One turn of the talk between the assistant and its model: what the model is told, and how its reply is read. A reply is one
// small JSON object, since the tool calls of the services differ. What the model reads first is the same in every turn of a
// run, so that a service can keep it.

import { asRecord } from '../../shared/base/asRecord'
import { parseModelJson } from '../../shared/base/parseJson'
import type { AgentTool } from './agentTool'

export type AgentMessage = { role: 'system' | 'user' | 'assistant' | 'tool'; content: string }

export type ProposedCall = { name: string; args: unknown }
export type ModelTurn =
  { kind: 'plan'; steps: string[] } | { kind: 'tool_calls'; calls: ProposedCall[] } | { kind: 'text'; text: string }

export type ModelTurnRequest = {
  phase: 'plan' | 'act'
  /** The run's system message first. */
  messages: readonly AgentMessage[]
  tools: readonly AgentTool[]
  /** No call is left. */
  mustConclude: boolean
  /** Calls that are left. */
  remainingSteps?: number
}

const PLAN_INSTRUCTION = [
  '现在只做一件事：把你打算怎么办这件事拆成 1–5 个步骤。',
  '只输出 JSON：{"plan":["第一步","第二步"]}。',
  '步骤用中文短句，说清每步要查什么或要做什么。不要在这一轮调用工具。',
].join('\n')

const ACT_INSTRUCTION = [
  '现在决定下一步。只输出 JSON，三种形态选一种：',
  '调用工具：{"tool":"工具名","args":{...}}',
  '一次调多个互不依赖的工具：{"tools":[{"tool":"名","args":{}},{"tool":"名","args":{}}]}',
  '给出最终回答：{"text":"回答正文"}',
  '事实没查清就先调工具，不要先写结论。该用工具算的数不要自己心算。',
  '涉及计算先用 calc_run 或只读的 cal_preview_deadline；明确保存才用 cal_create_deadline，再核对需要引用的法律正文，不要先用尽步骤检索。',
  '用户已明确要求保存的，直接调用写入工具提案，审批卡会问用户；不要改成文字询问后结束。至少为尚未完成的写入留一步。',
  '技能的 lawRefs 是公开出处，不是 articleId；law_get_article 只认 law_search 返回的 articleId。',
].join('\n')

const CONCLUDE_INSTRUCTION = [
  '已经到了这次任务的步数上限，不能再调用工具。',
  '只输出 JSON：{"text":"回答正文"}。',
  '把已经查到的东西如实总结；没查清的直说没查清，不要补齐成一个像样的答案。',
].join('\n')

export const PARSE_CORRECTION =
  '上一轮的回复不是约定的 JSON。只输出 {"tool":"名","args":{}} 或 {"text":"回答"}，前后不要加别的话。'

export function instructionFor({ phase, mustConclude }: ModelTurnRequest): string {
  if (mustConclude) return CONCLUDE_INSTRUCTION
  return phase === 'plan' ? PLAN_INSTRUCTION : ACT_INSTRUCTION
}

export function buildTurnMessages(request: ModelTurnRequest): AgentMessage[] {
  const { phase, messages, tools, mustConclude, remainingSteps } = request
  const [system, ...history] = messages
  const catalog = `${system?.content ?? ''}\n\n可用工具：\n${renderToolCatalog(tools)}`
  const isCounted = phase === 'act' && !mustConclude && remainingSteps !== undefined
  const remaining = isCounted
    ? `\n本轮还可调用 ${remainingSteps} 次工具，优先办完用户要求的动作，不要耗在重复检索。`
    : ''
  return [
    { role: 'system', content: catalog },
    ...history,
    { role: 'user', content: instructionFor(request) + remaining },
  ]
}

export function renderToolCatalog(tools: readonly AgentTool[]): string {
  if (tools.length === 0) return '现在没有可用的工具，直接把结论写出来。'
  return tools.map(renderTool).join('\n')
}

/** A tool without arguments ends with an empty line. */
function renderTool({ name, description, schema }: AgentTool): string {
  const fields = Object.entries(schema.properties).map(
    ([field, { type, description: meaning, enum: choices = [] }]) => {
      const need = schema.required.includes(field) ? '必填' : '可选'
      const values = choices.length > 0 ? `，可选值 ${choices.join('/')}` : ''
      return `    - ${field}（${type}，${need}${values}）：${meaning}`
    },
  )
  return `- ${name}\n  ${description}\n${fields.join('\n')}`
}

type Asked = Pick<ModelTurnRequest, 'phase' | 'mustConclude'>

/** Whatever stands around its objects. Of several those count for which the turn asks, and calls are taken together: some models
 *  write one after the other, and before them that they will do so. */
export function parseModelTurn(raw: string, asked: Asked): ModelTurn | { kind: 'error'; error: string } {
  const turns = listObjects(raw).flatMap((object) => readTurn(parseModelJson(object)) ?? [])
  const fitting = turns.filter((turn) => fits(turn, asked))
  const calls = fitting.flatMap((turn) => (turn.kind === 'tool_calls' ? turn.calls : []))
  if (calls.length > 0) return { kind: 'tool_calls', calls }
  return fitting[0] ?? turns[0] ?? { kind: 'error', error: PARSE_CORRECTION }
}

export function fits({ kind }: ModelTurn, { phase, mustConclude }: Asked): boolean {
  if (phase === 'plan') return kind === 'plan'
  return kind === 'text' || (kind === 'tool_calls' && !mustConclude)
}

/** The texts of the outermost braces. A brace within a text counts as one of its characters. */
function listObjects(text: string): string[] {
  const objects: string[] = []
  let depth = 0
  let start = 0
  for (const { 0: part, index } of text.matchAll(/"[^"\\]*(?:\\.[^"\\]*)*"|[{}]/gs)) {
    if (part === '{' && depth++ === 0) start = index
    if (part === '}' && depth > 0 && --depth === 0) objects.push(text.slice(start, index + 1))
  }
  return objects
}

function readTurn(value: unknown): ModelTurn | undefined {
  const reply = asRecord(value)
  const { plan, text } = reply
  const listed = reply.tools ?? reply.tool_calls
  if (Array.isArray(plan) && plan.length > 0 && plan.every(isFilled)) return { kind: 'plan', steps: plan }
  const calls = (Array.isArray(listed) ? listed : [reply]).flatMap(readCall)
  if (calls.length > 0) return { kind: 'tool_calls', calls }
  if (isFilled(text)) return { kind: 'text', text }
  return undefined
}

/** Many models fall back into the form on which they were trained: `name` and `arguments`, which may be a text. */
function readCall(value: unknown): ProposedCall[] {
  const call = asRecord(value)
  const { tool, args, name, arguments: trained } = { ...call, ...asRecord(call.function) }
  const given = args ?? (typeof trained === 'string' ? parseModelJson(trained) : trained)
  const asked = tool ?? name
  return isFilled(asked) ? [{ name: asked.trim(), args: given ?? {} }] : []
}

function isFilled(value: unknown): value is string {
  return typeof value === 'string' && value.trim() !== ''
}
