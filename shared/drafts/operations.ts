// What a page asks for its drafts besides the archive of AI results.

import type { FileActionResult } from '../app/app'
import { request } from '../base/operations'
import type { DraftTemplateInput, SavedDraftTemplate } from './draftTemplate'

export const draftOperations = {
  exportDraftDocx: request<(title: string, markdown: string) => FileActionResult>('draft:exportDocx'),
  listDraftTemplates: request<() => SavedDraftTemplate[]>('draftTemplates:list'),
  saveDraftTemplate: request<(input: DraftTemplateInput) => SavedDraftTemplate>('draftTemplates:save'),
  deleteDraftTemplate: request<(templateId: string) => void>('draftTemplates:delete'),
}
