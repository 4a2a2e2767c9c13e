// The words in which the assistant's tools, its user and the pages speak of one step: what it may do, and who has to agree.

/** Tool calls in one run. After the last one the model has to conclude. */
export const AGENT_MAX_STEPS = 12

/** A tool's name begins with one of these and "_". */
export const TOOL_NAMESPACES = ['law', 'case', 'folder', 'note', 'calc', 'doc', 'cal', 'dir', 'ocr'] as const
/** With more of them a model chooses badly. */
export const TOOL_LIMIT = 20
/** What the description of every tool tells the model, in this order. */
export const TOOL_DESCRIPTION_SECTIONS = ['何时用', '何时不用', '参数', '返回'] as const

/**
 * - `read`: runs without asking.
 * - `local_write`: changes something on this machine. The user may allow it for the rest of the run.
 * - `egress`, `delete`: asked every time.
 */
export type RiskLevel = 'read' | 'local_write' | 'egress' | 'delete'

export function needsApproval(risk: RiskLevel): boolean {
  return risk !== 'read'
}

export type ApprovalDecision = 'allow_once' | 'allow_always' | 'deny'

/** What the card shows before the user decides. */
export type ApprovalPreview = {
  title: string
  /** What is there now, empty when nothing is. */
  before: string
  after: string
  /** What the user had better look at: a date that no text holds. */
  caution?: string
  note?: string
}

export function missingDescriptionSections(description: string): string[] {
  return TOOL_DESCRIPTION_SECTIONS.filter((section) => !description.includes(section))
}
