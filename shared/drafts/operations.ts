// What a page asks for its drafts besides the archive of AI results.

import type { AiRecord } from '../ai/records'
import type { FileActionResult } from '../app/app'
import { change, request } from '../base/operations'
import type { DraftRecordPayload } from './draftRecord'
import type { DraftTemplateInput, SavedDraftTemplate } from './draftTemplate'
import type { PlaceChanges } from './mergeDraft'

type UpdateDraft = (recordId: string, draft: DraftRecordPayload, changes: PlaceChanges) => AiRecord | null

export const draftOperations = {
  /** Stores what was changed, and answers with the whole draft. Null once it is deleted. */
  updateDraft: change<UpdateDraft>('draft:update'),
  exportDraftDocx: request<(title: string, markdown: string) => FileActionResult>('draft:exportDocx'),
  listDraftTemplates: request<() => SavedDraftTemplate[]>('draftTemplates:list'),
  saveDraftTemplate: request<(input: DraftTemplateInput) => SavedDraftTemplate>('draftTemplates:save'),
  deleteDraftTemplate: request<(templateId: string) => void>('draftTemplates:delete'),
}
