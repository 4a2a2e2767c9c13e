// What a page asks of the court forms. It sends all values with each change.

import type { FileActionResult } from '../app/app'
import { request, sideBySide, task } from '../base/operations'
import type {
  ExtractedFormSession,
  FormSession,
  FormSummary,
  FormValues,
  KeptForm,
  OpenedFormSession,
  UnreadFormSource,
} from './formTypes'

type ExtractForm = (
  formId: string,
  values: FormValues,
  folderId?: string,
  filePath?: string,
  engine?: 'local' | 'cloud',
) => ExtractedFormSession | UnreadFormSource | null

export const formOperations = {
  /** With a case, each tells how much of it the form takes. */
  listFormTypes: request<(folderId?: string) => FormSummary[]>('forms:list'),
  openFormSession: request<(formId: string, folderId?: string) => OpenedFormSession>('forms:open'),
  updateFormValues: request<(formId: string, values: FormValues, folderId?: string) => FormSession>('forms:update'),
  keepForm: request<(formId: string, kept: KeptForm, folderId?: string) => void>('forms:keep'),
  /** What `values` hold stays, and tells who the parties are. Without a path the user chooses the document; null when none is
   *  chosen. By "cloud" the pages of a scan go to the model service. */
  extractFormFromDocument: task<ExtractForm>('forms:extract', sideBySide),
  exportFormDocx:
    request<(formId: string, values: FormValues, folderId?: string) => FileActionResult<{ remembered?: string[] }>>(
      'forms:export',
    ),
}
