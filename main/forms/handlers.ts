// The pages' requests about court forms.

import type { FormValue, FormValues } from '../../shared/forms/formTypes'
import type { formOperations } from '../../shared/forms/operations'
import { getDatabase } from '../base/database'
import type { HandlersOf } from '../base/serve'
import { exportFormDocx } from './exportForm'
import { listFormTypes } from './formCatalogue'
import { buildFormSession, extractFormFromDocument } from './formSession'

export const formHandlers = {
  listFormTypes,
  openFormSession: (formId, folderId) => buildFormSession(getDatabase(), formId, {}, folderId),
  updateFormValues: (formId, values, folderId) =>
    buildFormSession(getDatabase(), formId, readFormValues(values), folderId),
  extractFormFromDocument,
  exportFormDocx: (formId, values) => exportFormDocx(formId, readFormValues(values)),
} satisfies HandlersOf<typeof formOperations>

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
