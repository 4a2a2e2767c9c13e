// A run of the assistant on its way: what it was given, how far it is, and how its steps are written down.

import type { AgentBotId, AgentEntry, AgentEvent, AgentRunEnd, AgentStepRecord } from '../../shared/agent/runs'
import type { AuditSink } from '../audit/auditTrail'
import { sha256 } from '../base/hash'
import type { AgentTool } from './agentTool'
import type { ApprovalGate } from './approvalGate'
import type { CompactionOptions } from './compaction'
import type { AskModel } from './modelCaller'
import type { AgentMessage } from './modelTurn'

export type RunAgentOptions = {
  runId: string
  entry: AgentEntry
  bot: AgentBotId
  system: string
  prompt: string
  /** What the trail calls the run; the beginning of the prompt when left out. */
  title?: string
  tools: readonly AgentTool[]
  model: AskModel
  approvals: ApprovalGate
  audit: AuditSink
  emit: (event: AgentEvent) => void
  signal: AbortSignal
  folderId: string | null
  maxSteps?: number
  compaction?: CompactionOptions
  /** What to say below an answer; empty for one that is founded, and whose material was read whole. */
  noticeFor?: (answer: string) => string
}

export type AgentRunResult = {
  status: AgentRunEnd
  /** The answer; empty when there is none. */
  text: string
  /** Tool calls taken. */
  steps: number
}

/** How a run ends, with its last word for the trail and for the user. */
export type RunEnd = { status: AgentRunEnd; message: string }

/** A run on its way. */
export type AgentRun = RunAgentOptions & {
  conversation: AgentMessage[]
  /** The last number in the trail. */
  seq: number
  steps: number
  /** What was stored or exported, as the user was told. */
  deeds: string[]
  /** The tool that has written last, and its calls since another one did. The same call again would write the same again. */
  written: { tool: string; calls: Set<string> }
  text: string
}

export function canceled(message: string): RunEnd {
  return { status: 'canceled', message }
}

/** Takes the next number, unless the step has one already. */
export function recordStep(
  run: AgentRun,
  step: Pick<AgentStepRecord, 'kind'> & Partial<Omit<AgentStepRecord, 'runId' | 'at'>>,
): void {
  const { audit, runId } = run
  const seq = step.seq ?? ++run.seq
  const empty = { tool: '', argsHash: '', argsSummary: '', resultDigest: '', approval: '' } as const
  audit.recordStep({ ...empty, ...step, seq, runId, at: new Date().toISOString() })
}

export function hashArgs(args: unknown): string {
  return sha256(JSON.stringify(args ?? null)).slice(0, 16)
}

/** In UTF-16 code units, but no character is split. */
export function cut(text: string, limit: number): string {
  if (text.length <= limit) return text
  return `${text.slice(0, limit).replace(/[\ud800-\udbff]$/, '')}…`
}
