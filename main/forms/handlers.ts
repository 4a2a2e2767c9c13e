// The pages' requests about court forms.

import { asRecord } from '../../shared/base/asRecord'
import type { FieldChange, FormChanges, FormValue, FormValues } from '../../shared/forms/formTypes'
import type { formOperations } from '../../shared/forms/operations'
import { getDatabase } from '../base/database'
import { type HandlersOf, onDatabase } from '../base/serve'
import { exportFormDocx } from './exportForm'
import { listFactOwners } from './factOwners'
import { listFormTypes } from './formCatalogue'
import {
  extractFormFromDocument,
  fillFormFromText,
  listFormsOfCase,
  openFormSession,
  requireSchema,
  updateFormSession,
} from './formSession'
import { keepForm } from './keptForms'

/**
 * Whatever a page sends as values or changes passes through readFormValues or readFormChanges
 * before a form function gets it, so those functions can rely on the declared shapes. `satisfies`
 * checks the handlers against the shared operations and still keeps their own types.
 */
export const formHandlers = {
  // An empty folderId counts as none and gives the general catalogue.
  listFormTypes: (folderId) => (folderId ? listFormsOfCase(getDatabase(), folderId) : listFormTypes()),
  openFormSession: (formId, folderId) => openFormSession(getDatabase(), formId, folderId),
  updateFormValues: (formId, values, folderId) =>
    updateFormSession(getDatabase(), formId, readFormValues(values), folderId),
  keepForm: (formId, changes, folderId) =>
    keepForm(getDatabase(), requireSchema(formId), readFormChanges(changes), folderId),
  extractFormFromDocument: (task, formId, values, folderId, filePath, engine) =>
    extractFormFromDocument(task, formId, readFormValues(values), folderId, filePath, engine),
  fillFormFromText: (formId, values, text, folderId) =>
    fillFormFromText(getDatabase(), formId, readFormValues(values), String(text), folderId),
  exportFormDocx: (formId, values, folderId) => exportFormDocx(getDatabase(), formId, readFormValues(values), folderId),
  ...onDatabase({ listFactOwners }),
} satisfies HandlersOf<typeof formOperations>

/**
 * Null and a malformed field differ: null is passed on, and keepForm then drops what it had
 * stored, while a malformed field is left out and the stored value stays. From { a: null, b: {
 * value: 5 } } comes { a: null }.
 */
function readFormChanges(input: unknown): FormChanges {
  const { isCleared, fields } = asRecord(input)
  const read = Object.entries(asRecord(fields)).flatMap(([key, field]): [string, FieldChange | null][] => {
    const { value, owner, from } = asRecord(field)
    if (field === null) return [[key, null]]
    // Spreading false adds nothing, so an owner that is no text leaves no key behind.
    const known = { ...(typeof owner === 'string' && { owner }), ...(typeof from === 'string' && { from }) }
    return isFormValue(value) ? [[key, { value, ...known }]] : []
  })
  // Only a real true clears; 'true' or 1 would keep the stored fields.
  return { isCleared: isCleared === true, fields: Object.fromEntries(read) }
}

/** Texts and tables of texts; a page may send anything. */
function readFormValues(input: unknown): FormValues {
  // Object() turns null and undefined into an empty object, so such input gives an empty form
  // instead of throwing.
  return Object.fromEntries(
    Object.entries(Object(input)).filter((entry): entry is [string, FormValue] => isFormValue(entry[1])),
  )
}

/**
 * A table passes only whole: [['a'], ['b', 'c']] does, [['a', 1]] doesn't. Rows may differ in
 * length, and an empty array counts as a table.
 */
function isFormValue(value: unknown): value is FormValue {
  const isText = (cell: unknown) => typeof cell === 'string'
  return isText(value) || (Array.isArray(value) && value.every((row) => Array.isArray(row) && row.every(isText)))
}
