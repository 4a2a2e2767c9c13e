// The trail of what the assistant and the fixed AI features did: one run with its steps, in order.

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
