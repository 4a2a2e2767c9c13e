// The pages' requests about court forms.

import { asRecord } from '../../shared/base/asRecord'
import type { FormValue, FormValues, KeptForm } from '../../shared/forms/formTypes'
import type { formOperations } from '../../shared/forms/operations'
import { getDatabase } from '../base/database'
import type { HandlersOf } from '../base/serve'
import { exportFormDocx } from './exportForm'
import { listFormTypes } from './formCatalogue'
import {
  extractFormFromDocument,
  listFormsOfCase,
  openFormSession,
  requireSchema,
  updateFormSession,
} from './formSession'
import { keepForm } from './keptForms'

export const formHandlers = {
  listFormTypes: (folderId) => (folderId ? listFormsOfCase(getDatabase(), folderId) : listFormTypes()),
  openFormSession: (formId, folderId) => openFormSession(getDatabase(), formId, folderId),
  updateFormValues: (formId, values, folderId) =>
    updateFormSession(getDatabase(), formId, readFormValues(values), folderId),
  keepForm: (formId, kept, folderId) => keepForm(getDatabase(), requireSchema(formId), readKeptInput(kept), folderId),
  extractFormFromDocument: (task, formId, values, folderId, filePath, engine) =>
    extractFormFromDocument(task, formId, readFormValues(values), folderId, filePath, engine),
  exportFormDocx: (formId, values, folderId) => exportFormDocx(getDatabase(), formId, readFormValues(values), folderId),
} satisfies HandlersOf<typeof formOperations>

function readKeptInput(input: unknown): KeptForm {
  const { values, owners } = asRecord(input)
  const isText = (entry: [string, unknown]): entry is [string, string] => typeof entry[1] === 'string'
  return { values: readFormValues(values), owners: Object.fromEntries(Object.entries(asRecord(owners)).filter(isText)) }
}

/** Texts and tables of texts; a page may send anything. */
function readFormValues(input: unknown): FormValues {
  return Object.fromEntries(
    Object.entries(Object(input)).filter((entry): entry is [string, FormValue] => isFormValue(entry[1])),
  )
}

function isFormValue(value: unknown): value is FormValue {
  const isText = (cell: unknown) => typeof cell === 'string'
  return isText(value) || (Array.isArray(value) && value.every((row) => Array.isArray(row) && row.every(isText)))
}
