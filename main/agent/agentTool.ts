// What a tool of the assistant is. The model reads its description and its schema; what it proposes is checked against the
// schema, shown to the user where it would change anything, and only then run.

import type { ApprovalPreview, RiskLevel } from '../../shared/agent/tools'

export type ToolValue = string | number | boolean | string[]
/** As the schema says. */
export type ToolArgs = Record<string, ToolValue>

export type ToolSchemaField = {
  type: 'string' | 'number' | 'boolean' | 'string[]'
  description: string
  /** Shown for every field, and enforced for texts. */
  enum?: readonly string[]
  default?: ToolValue
}

export type ToolSchema = {
  type: 'object'
  properties: Record<string, ToolSchemaField>
  required: readonly string[]
}

export type ToolContext = {
  /** Of the run, never of the model's choice. */
  folderId: string | null
  runId: string
  signal: AbortSignal
}

export type ToolResult = {
  /** A paragraph for the model. */
  digest: string
  /** What the user reads in its place, where it holds ids or advice to the model. */
  told?: string
  items?: readonly object[]
  /** Of all that was found. */
  total?: number
  /** How to get the rest. */
  more?: string
  /** It repeats the model's own words, or rests on numbers or dates of its own: it bears out nothing. */
  isUnproven?: boolean
}

/** A failure whose message advises the model. The user reads `told`: the reason too, but no names of arguments. */
export class ToolFault extends Error {
  constructor(
    message: string,
    readonly told: string,
  ) {
    super(message)
  }
}

/** What the user reads of a call that only the model can mend. */
export function tellMiscall(reason: string): string {
  return `助手的这次调用写得不对，没有执行：${reason}。`
}

/** The call in its last form, as it is shown and run. */
export type PreparedCall<Args = ToolArgs> = {
  args: Args
  caution?: string
  /** No text bears it out: the user is asked, whatever was allowed for the rest of the run. */
  isDoubtful?: boolean
  /** Of this call, where it does more than its tool usually does. */
  risk?: RiskLevel
  /** There is nothing to do: this is told at once, and nobody is asked. */
  result?: ToolResult
}

/** Whatever these functions throw is read by the model and says what to change. */
export type AgentTool<Args = ToolArgs> = {
  name: string
  risk: RiskLevel
  description: string
  schema: ToolSchema
  /** Refuses what can't work before anybody is asked about it. */
  prepare?(args: Args, context: ToolContext): PreparedCall<Args>
  /** Every tool of the catalogue that does more than read has one. */
  preview?(args: Args, context: ToolContext): Promise<ApprovalPreview>
  run(args: Args, context: ToolContext): Promise<ToolResult>
}

/** Lets a tool name the types of its arguments: its schema has checked them. */
export function defineTool<Args>(tool: AgentTool<Args>): AgentTool {
  return tool as unknown as AgentTool
}
