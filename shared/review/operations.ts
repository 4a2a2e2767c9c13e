// What a page asks of contracts and their review, and what it hears of a running one.

import type { FileActionResult } from '../app/app'
import { change, pushed, request, sideBySide, task } from '../base/operations'
import type { ContractClause, ContractPreviewResult } from './contract'
import type {
  ChecklistImportResult,
  ChecklistItem,
  ReviewConfig,
  ReviewEvent,
  ReviewExportFormat,
  ReviewFinding,
  ReviewReport,
} from './report'

type StartReview = (fileName: string, clauses: ContractClause[], config: ReviewConfig) => void

export const reviewOperations = {
  pickContractFile: task<() => ContractPreviewResult>('contract:pick', sideBySide),
  parseContractPath: task<(filePath: string, engine?: 'local' | 'cloud') => ContractPreviewResult>(
    'contract:parsePath',
    sideBySide,
  ),
  parseSampleContract: request<() => ContractPreviewResult>('contract:parseSample'),
  getReviewChecklist: request<(contractType: string) => ChecklistItem[]>('review:checklist'),
  addReviewChecklistItem:
    request<(contractType: string, title: string, description: string) => ChecklistItem>('review:addChecklistItem'),
  deleteReviewChecklistItem: request<(itemId: string) => void>('review:deleteChecklistItem'),
  exportReviewChecklist: request<(contractType: string) => FileActionResult>('review:exportChecklist'),
  importReviewChecklist: request<(contractType: string) => ChecklistImportResult>('review:importChecklist'),
  exportReviewReport: request<(report: ReviewReport, format: ReviewExportFormat) => FileActionResult>('review:export'),
  /** Answers when the review has ended. What it finds comes as events, and its report is archived with or without a page. */
  startContractReview: task<StartReview>('review:start', { outlivesPage: true, isOfWindow: true }),
  /** Stops that of the same window. */
  cancelContractReview: task<() => void>('review:cancel', sideBySide),
  /** What the lawyer has changed or added. False when the report was deleted meanwhile. */
  saveReviewFinding: change<(recordId: string, finding: ReviewFinding) => boolean>('review:saveFinding'),
}

export const reviewEvents = {
  onReviewProgress: pushed<(event: ReviewEvent) => void>('review:progress'),
}
