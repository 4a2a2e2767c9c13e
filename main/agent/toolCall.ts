// One tool call of a run: checked, shown where it would change anything, run, and its result told to the model, the page and
// the trail. A call that fails is news for the model, not the end of the run.

import type { AgentStepRecord } from '../../shared/agent/runs'
import { type ApprovalPreview, needsApproval, type RiskLevel } from '../../shared/agent/tools'
import { toUserMessage } from '../base/userMessages'
import { type AgentRun, canceled, cut, hashArgs, type RunEnd, recordStep } from './agentRun'
import {
  type AgentTool,
  type PreparedCall,
  type ToolArgs,
  type ToolContext,
  ToolFault,
  type ToolResult,
  tellMiscall,
} from './agentTool'
import type { ProposedCall } from './modelTurn'
import { validateToolArgs } from './toolArgs'

const SUMMARY_VALUE_CHARS = 40
const RESULT_DIGEST_CHARS = 600
const FAILURE_DIGEST_CHARS = 200

/** A call that has passed its schema. Its number is that of its proposal in the trail. */
type Call = {
  seq: number
  tool: AgentTool
  args: ToolArgs
  context: ToolContext
  /** What all its records in the trail repeat. */
  record: Pick<AgentStepRecord, 'tool' | 'argsHash' | 'argsSummary'>
}

/** Answers the end of the run when the user has stopped it, else undefined. */
export async function takeCall(run: AgentRun, { name, args: proposed }: ProposedCall): Promise<RunEnd | undefined> {
  run.conversation.push({ role: 'assistant', content: JSON.stringify({ tool: name, args: proposed }) })
  if (run.signal.aborted) return canceled('已取消')
  run.steps += 1
  const seq = ++run.seq
  const tool = run.tools.find((known) => known.name === name)
  if (!tool) {
    const names = run.tools.map((known) => known.name).join('、')
    const missing = `没有「${name}」这个工具`
    const told = tellMiscall(missing)
    rejectCall(
      run,
      seq,
      { name, args: proposed },
      { fault: '未知工具', hint: `${missing}。可用的是：${names}。`, told },
    )
    return undefined
  }
  const checked = validateToolArgs(tool.schema, proposed)
  if (checked.error !== undefined) {
    const refusal = { fault: '参数不合法', hint: checked.error, told: tellMiscall(checked.told) }
    rejectCall(run, seq, { name, args: proposed }, refusal)
    return undefined
  }
  const { args } = checked
  const { folderId, runId, signal } = run
  const record = { tool: name, argsHash: hashArgs(args), argsSummary: summarizeArgs(args) }
  return proposeCall(run, { seq, tool, args, context: { folderId, runId, signal }, record })
}

/** Nothing of it can run, so its only record is its result. */
function rejectCall(
  run: AgentRun,
  seq: number,
  { name: tool, args }: ProposedCall,
  { fault, hint, told }: { fault: string; hint: string; told: string },
): void {
  run.emit({ kind: 'tool_call', seq, tool, argsSummary: `（${fault}）` })
  run.emit({ kind: 'tool_result', seq, digest: told, outcome: 'error' })
  recordStep(run, {
    seq,
    kind: 'tool_result',
    tool,
    argsHash: hashArgs(args),
    argsSummary: fault,
    resultDigest: hint,
  })
  run.conversation.push({ role: 'tool', content: hint })
}

async function proposeCall(run: AgentRun, call: Call): Promise<RunEnd | undefined> {
  const { seq, tool, args, context, record } = call
  const prepared = prepareCall(run, tool, args, context)
  const risk = prepared.risk ?? tool.risk
  const isAsked = needsApproval(risk) && !prepared.result
  run.emit({ kind: 'tool_call', seq, tool: tool.name, argsSummary: record.argsSummary })
  recordStep(run, { ...record, seq, kind: 'tool_call', approval: isAsked ? 'pending' : 'auto' })
  if ('error' in prepared) failCall(run, call, prepared.error, isAsked ? '' : 'auto')
  else if (prepared.result) finishCall(run, call, prepared.result, 'auto')
  else return decideCall(run, call, prepared, risk)
  return undefined
}

function prepareCall(run: AgentRun, tool: AgentTool, args: ToolArgs, context: ToolContext): PreparedCall | FailedCall {
  try {
    const prepared = tool.prepare?.(args, context) ?? { args }
    const isRepeated = run.written.tool === tool.name && run.written.calls.has(hashArgs(prepared.args))
    return isRepeated ? { ...prepared, result: REPEATED } : prepared
  } catch (error) {
    return { error }
  }
}

const REPEATED: ToolResult = {
  digest: '同样的一步刚才已经办完，没有再办一次。接着办别的，或给出最终回答。',
  told: '同样的一步刚才已经办完，没有再办一次。',
}

type FailedCall = { error: unknown; risk?: undefined; result?: undefined }

async function decideCall(
  run: AgentRun,
  call: Call,
  prepared: PreparedCall,
  risk: RiskLevel,
): Promise<RunEnd | undefined> {
  const { seq, tool, context, record } = call
  const { folderId, approvals } = run
  const diff = needsApproval(risk) ? await previewCall(tool, prepared, context) : undefined
  if (run.signal.aborted) return canceled('已停止')
  const summary = diff?.title ?? `${tool.name}：${record.argsSummary}`
  const { isDoubtful } = prepared
  const approval = await approvals.decide({ seq, tool: tool.name, risk, folderId, summary, diff, isDoubtful })
  if (run.signal.aborted) return canceled('已停止')
  if (approval.allowed) {
    await runCall(run, call, prepared.args, approval.record)
    return undefined
  }
  recordStep(run, { ...record, kind: 'approval_request', resultDigest: approval.refusal, approval: approval.record })
  run.emit({ kind: 'tool_result', seq, digest: '已按你的选择取消这一步', outcome: 'denied' })
  run.conversation.push({ role: 'tool', content: approval.refusal })
  return undefined
}

async function previewCall(
  { preview }: AgentTool,
  { args, caution }: PreparedCall,
  context: ToolContext,
): Promise<ApprovalPreview> {
  const shown = (await preview?.(args, context)) ?? {
    title: '本次操作',
    before: '',
    after: JSON.stringify(args, null, 2),
    note: '确认后执行这一步；停止不会撤销已完成的改动。',
  }
  return caution ? { ...shown, caution } : shown
}

async function runCall(
  run: AgentRun,
  call: Call,
  args: ToolArgs,
  approval: AgentStepRecord['approval'],
): Promise<void> {
  let result: ToolResult
  try {
    result = await call.tool.run(args, call.context)
  } catch (error) {
    failCall(run, call, error, approval)
    return
  }
  if (call.tool.risk === 'local_write') keepWritten(run, call.tool.name, args, result)
  finishCall(run, call, result, approval)
}

function keepWritten({ written, deeds }: AgentRun, tool: string, args: ToolArgs, { digest, told }: ToolResult): void {
  if (written.tool !== tool) written.calls.clear()
  written.tool = tool
  written.calls.add(hashArgs(args))
  if (tool !== 'dir_open') deeds.push(told ?? digest)
}

function finishCall(
  run: AgentRun,
  { seq, tool, record }: Call,
  { told, isUnproven: _, ...result }: ToolResult,
  approval: AgentStepRecord['approval'],
): void {
  const digest = cut(result.digest, RESULT_DIGEST_CHARS)
  run.emit({ kind: 'tool_result', seq, digest: told ?? digest, outcome: 'success' })
  recordStep(run, { ...record, kind: 'tool_result', resultDigest: digest, approval })
  run.conversation.push({ role: 'tool', content: JSON.stringify({ tool: tool.name, ...result }) })
}

function failCall(run: AgentRun, { seq, record }: Call, error: unknown, approval: AgentStepRecord['approval']): void {
  const detail = toUserMessage(error, '工具执行失败')
  const hint = `${record.tool} 这一步没成功：${detail}。换个参数或换个办法再试，不要重复同一次调用。`
  const told = error instanceof ToolFault ? error.told : detail
  run.emit({ kind: 'tool_result', seq, digest: told, outcome: 'error' })
  recordStep(run, { ...record, kind: 'error', resultDigest: cut(detail, FAILURE_DIGEST_CHARS), approval })
  run.conversation.push({ role: 'tool', content: hint })
}

export function summarizeArgs(args: ToolArgs): string {
  const parts = Object.entries(args).map(([name, value]) => `${name}=${cut(String(value ?? ''), SUMMARY_VALUE_CHARS)}`)
  return parts.join(' ') || '（无参数）'
}
