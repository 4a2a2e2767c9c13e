// A contract as the review reads it: its clauses, and the parties that its head and its signatures name.

import type { FailedText } from '../documents/documents'

export type ContractClause = {
  /** Its place in the contract, from 0. Findings name their clause by it. */
  index: number
  heading: string
  /** All its lines, each with a line break before the next. */
  text: string
}

/** The heading of what stands before the first clause. It is reviewed like one. */
export const CONTRACT_HEAD = '合同头部'

export type ContractParty = {
  /** As the contract has it, such as 甲方. */
  role: string
  /** Empty when the contract leaves it open. */
  name: string
}

export type ContractPreview = {
  /** Empty for the sample. */
  filePath: string
  fileName: string
  /** Never empty. */
  clauses: ContractClause[]
  /** What the lawyer should know of the reading. */
  warnings: string[]
  parties: ContractParty[]
}

export type ContractPreviewResult = { status: 'ok'; preview: ContractPreview } | FailedText | { status: 'canceled' }
