// What a page asks of the court forms. It sends all values with each change.

import type { FileActionResult } from '../app/app'
import { change, request, sideBySide, task } from '../base/operations'
import type {
  ExtractedFormSession,
  FilledFormSession,
  FormChanges,
  FormSession,
  FormSummary,
  FormValues,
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
  /** Answers whether words of another window were joined with those of this one. */
  keepForm: change<(formId: string, changes: FormChanges, folderId?: string) => boolean>('forms:keep'),
  /** What `values` hold stays, and tells who the parties are. Without a path the user chooses the document; null when none is
   *  chosen. By "cloud" the pages of a scan go to the model service. */
  extractFormFromDocument: task<ExtractForm>('forms:extract', sideBySide),
  /** Places a text that was read before anew, for the parties that `values` name now. */
  fillFormFromText:
    request<(formId: string, values: FormValues, text: string, folderId?: string) => FilledFormSession>('forms:fill'),
  /** The names by the id of the fact. What nothing says to be somebody's is left out. */
  listFactOwners: request<(folderId: string) => Record<string, string>>('forms:factOwners'),
  exportFormDocx:
    request<(formId: string, values: FormValues, folderId?: string) => FileActionResult<{ remembered?: string[] }>>(
      'forms:export',
    ),
}
