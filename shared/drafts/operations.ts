// What a page asks for its drafts besides the archive of AI results.

import type { AiRecord } from '../ai/records'
import type { FileActionResult } from '../app/app'
import { change, request } from '../base/operations'
import type { DraftRecordPayload } from './draftRecord'
import type { DraftTemplate, DraftTemplateInput, SavedDraftTemplate } from './draftTemplate'
import type { PlaceChanges } from './mergeDraft'

type SaveDraft = (recordId: string, title: string, draft: DraftRecordPayload, changes: PlaceChanges) => AiRecord

type FillBlanks = (folderId: string, template: DraftTemplate) => Record<string, string>

export const draftOperations = {
  /** What the case's roster, facts and key dates know of the blanks, by their ids. */
  fillDraftBlanks: request<FillBlanks>('draft:fillBlanks'),
  /** Stores what was changed, and answers with the whole draft. The first time it makes the record. */
  saveDraft: change<SaveDraft>('draft:save'),
  exportDraftDocx: request<(title: string, markdown: string) => FileActionResult>('draft:exportDocx'),
  listDraftTemplates: request<() => SavedDraftTemplate[]>('draftTemplates:list'),
  saveDraftTemplate: request<(input: DraftTemplateInput) => SavedDraftTemplate>('draftTemplates:save'),
  deleteDraftTemplate: request<(templateId: string) => void>('draftTemplates:delete'),
}
