// A review of a contract: how it is asked for, what it finds, and the report that remains.

import type { AiTier } from '../ai/tiers'
import type { FileActionResult } from '../app/app'
import type { ContractClause, ContractParty } from './contract'

export type ReviewStance = 'party_a' | 'party_b' | 'neutral' | 'party'

export type ReviewConfig = {
  /** A key of the contract types. An unknown one is reviewed as a contract of no special kind. */
  contractType: string
  stance: ReviewStance
  /** Whose side the stance "party" takes. */
  stanceParty: ContractParty | null
  /** Empty for the whole checklist. */
  enabledChecklistIds: string[]
  parties?: ContractParty[]
  /** Where the contract lies, for the report. */
  filePath?: string
  tier: AiTier
}

/** A point that is put to a contract. */
export type ChecklistItem = { id: string; title: string; description: string; isCustom?: boolean }

export type ReviewSeverity = 'high' | 'medium' | 'low'

export type ReviewFinding = {
  id: string
  /** The lawyer's own findings are marked "ai" too: their ids tell them apart. */
  source: 'rule' | 'ai'
  /** Null for what concerns the whole contract, or is missing from it. */
  clauseIndex: number | null
  clauseHeading: string
  severity: ReviewSeverity
  title: string
  analysis: string
  /** The words of the contract that it is about; empty when there is no single place. */
  originalText: string
  /** To stand in place of those words, or the clause to add. May be empty. */
  suggestedText: string
  lawRefs: ReviewLawRef[]
  /** What the lawyer did with it. A dismissed one stays on the page and leaves every document and count. */
  userState?: 'edited' | 'added' | 'dismissed'
  /** The wording of the review, from before the lawyer's first change. */
  aiOriginal?: ReviewWording
}

export type ReviewWording = Pick<ReviewFinding, 'title' | 'analysis' | 'suggestedText'>

export type ReviewLawRef = {
  lawTitle: string
  displayNumber: string
  /** Null when the library doesn't hold the cited article: nobody has verified it. */
  articleId: string | null
  /** The verified text is the user's own, no longer the official one. */
  isUserModified?: boolean
  /** Of an article that isn't in force. */
  status?: string
  /** Whether the article says what the finding quotes; undefined when it quotes nothing of it. */
  quotation?: 'matches' | 'differs'
}

/** Archived as it stands, so fields that came later may be missing from older ones. */
export type ReviewReport = {
  fileName: string
  /** Where the contract lay. A Word file takes the review in while it still says the same. */
  filePath?: string
  contractType: string
  stance: ReviewStance
  stanceLabel?: string
  reviewedAt: string
  model: string
  summary: string
  clauseCount: number
  findings: ReviewFinding[]
  clauses?: ContractClause[]
  parties?: ContractParty[]
  /** What was replaced before the contract was sent. */
  maskSummary?: string
  /** What no model got through. */
  missingSections?: string[]
}

/** How far a running review is. It ends with one "done" or one "error", and silently when it is stopped. */
export type ReviewEvent =
  | { kind: 'stage'; message: string }
  | { kind: 'finding'; finding: ReviewFinding }
  /** The model's own text, only while a single section runs. */
  | { kind: 'chunk'; delta: string }
  | { kind: 'error'; message: string }
  | ReviewDone

/** The report with its record. Without one the page tells `storeFailure`, and lets the lawyer try again. */
export type ReviewDone = {
  kind: 'done'
  report: ReviewReport
  recordId?: string
  storeFailure?: string
  /** What the lawyer should know of the way it was made, such as that an earlier answer came again. */
  notice?: string
}

export type ReviewExportFormat = 'annotated' | 'revised' | 'docx' | 'pdf' | 'anonymized'

/** `added` counts the points that weren't in the checklist yet. */
export type ChecklistImportResult = FileActionResult<{ added: number }>
