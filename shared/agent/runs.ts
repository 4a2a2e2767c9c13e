// What a page asks of the assistant and hears of its runs; and the trail of what the assistant and the fixed AI features
// did: one run with its steps, in order.

import type { ApprovalPreview, RiskLevel } from './tools'

/** The area of the program that started a run. */
export type AgentEntry = 'assistant' | 'review' | 'draft' | 'folder' | 'search'
export type AgentBotId = 'assistant' | 'review-bot' | 'draft-bot' | 'folder-bot' | 'search-bot'

/** "halted": the assistant had used up its steps and still wanted tools. */
export type AgentRunEnd = 'done' | 'halted' | 'canceled' | 'error'

export type AgentRunRecord = {
  id: string
  entry: AgentEntry
  bot: AgentBotId
  title: string
  status: 'running' | AgentRunEnd
  startedAt: string
}

export type AgentStepKind = 'plan' | 'tool_call' | 'approval_request' | 'tool_result' | 'text' | 'error'

/** What the model proposed, what the user said to it and what came of it stand in fields of their own. */
export type AgentStepRecord = {
  runId: string
  /** From 1, without gaps. */
  seq: number
  kind: AgentStepKind
  tool: string
  argsHash: string
  argsSummary: string
  resultDigest: string
  /** Empty when the step is not about a tool call, or never reached approval. */
  approval: '' | 'auto' | 'pending' | 'allow_once' | 'allow_always' | 'deny'
  at: string
}

export type AgentRunSummary = AgentRunRecord
export type AgentRunDetail = AgentRunSummary & { steps: AgentStepRecord[] }

/** One earlier task of the same talk, and the day on which it was given: its 今天 is that day. */
export type AgentTurn = { prompt: string; answer: string; day: string }

/** The rest of longer material isn't read. In UTF-16 code units. */
export const MAX_MATERIAL_CHARS = 60_000

/** What a page hands over to the assistant. */
export type AgentRunRequest = {
  prompt: string
  /** On which the user gave the task; today when left out. */
  day?: string
  context?: AgentTurn[]
  /** Material of the page. */
  sourceContext?: string
  entry?: AgentEntry
  bot?: AgentBotId
  folderId?: string | null
  tier?: string
}

/** A run that doesn't start says why, in a sentence for the user. */
export type AgentStart = { runId: string; error?: undefined } | { error: string; runId?: undefined }

export type StepOutcome = 'success' | 'error' | 'denied'

/** In this order: the plan; for each call its beginning, perhaps a question to the user, and its result in the user's words; the
 *  answer; and one of the three ends, which may come at any time. All events of one call carry the same `seq`. */
export type AgentEvent =
  | { kind: 'plan'; steps: string[] }
  | { kind: 'tool_call'; seq: number; tool: string; argsSummary: string }
  | ApprovalRequestEvent
  | { kind: 'tool_result'; seq: number; digest: string; outcome: StepOutcome }
  | { kind: 'text'; delta: string }
  /** `changes`: what the run has stored or exported, which its answer may tell otherwise. */
  | { kind: 'done' | 'canceled'; changes?: string }
  | { kind: 'error'; message: string; changes?: string }

export type ApprovalRequestEvent = {
  kind: 'approval_request'
  seq: number
  tool: string
  risk: RiskLevel
  summary: string
  diff?: ApprovalPreview
}

/** One of the assistant's roles, as the panel shows it. */
export type AgentBot = { id: AgentBotId; label: string; entry: AgentEntry; examples: readonly string[] }
