// The court forms being filled in this window, one for each form and case. They outlive their page: what was typed goes only
// when the form has been exported. Every check, count and preview comes from the main process, which gets all values with
// each change.

import { create } from 'zustand'
import type { OcrSummary } from '../../shared/documents/documents'
import { extractByRules } from '../../shared/documents/extraction'
import { type FormSession, type FormValues, isEmptyValue } from '../../shared/forms/formTypes'
import { keepEqual } from '../base/keepEqual'

/** Where a value comes from that nobody has typed. */
type Origin = 'folder' | 'profile'

export type FormDraft = {
  formId: string
  folderId?: string
  /** The newest answer. Its values may be older than the draft's. */
  session: FormSession
  values: FormValues
  /** By slot key, as are the next two. */
  origins: Record<string, Origin | undefined>
  typed: Record<string, true | undefined>
  /** The field in which the user is writing: no answer changes it. */
  focused?: string
  source?: FormSource
  /** The line of the source that the user asked for; a new object each time. */
  shownLine?: { line: number }
  /** While a document is being read: where its pages are recognised, should it be a scan. */
  reading?: 'local' | 'cloud'
  isExported: boolean
  /** Counts the requests: only the newest answer is taken. */
  round: number
}

export type FormSource = {
  filePath: string
  /** Empty for a scan that couldn't be read. */
  text: string
  ocr?: OcrSummary
  /** Why there is no text. */
  failure?: string
  cloudSuggestion?: string
}

const useFormDrafts = create<Record<string, FormDraft | undefined>>(() => ({}))

/** Undefined until the form is open. Read single things: only what they change is drawn. */
export function useDraft<Value>(id: string, read: (draft: FormDraft) => Value): Value | undefined {
  return useFormDrafts(({ [id]: draft }) => draft && read(draft))
}

export function draftIdOf(formId: string, folderId = ''): string {
  return `${formId}\n${folderId}`
}

/** Goes on with a form that was left, and answers nothing then. A new visit to an exported one begins anew. */
export async function openForm(
  formId: string,
  folderId: string | undefined,
  isNewVisit: boolean,
): Promise<FormSession | undefined> {
  const id = draftIdOf(formId, folderId)
  const left = useFormDrafts.getState()[id]
  if (left && !(left.isExported && isNewVisit)) {
    await refresh(id)
    return undefined
  }
  const session = await kestrane.openFormSession(formId, folderId)
  const empty = { values: {}, origins: {}, typed: {}, isExported: false, round: 0 }
  const draft: FormDraft = { formId, folderId, session, ...empty }
  useFormDrafts.setState({ [id]: { ...draft, ...takeValues(draft, session) } })
  return session
}

/** Shows the text at once, and then what the main process says of it. */
export async function typeValue(id: string, key: string, text: string): Promise<void> {
  change(id, ({ values, typed, origins }) => ({
    values: { ...values, [key]: text },
    typed: { ...typed, [key]: true },
    origins: { ...origins, [key]: undefined },
    isExported: false,
  }))
  await refresh(id)
}

export function focusSlot(id: string, key: string): void {
  change(id, () => ({ focused: key }))
}

/** An emptied field of the lawyer is filled again now, not while he writes another name. */
export async function leaveSlot(id: string, key: string): Promise<void> {
  change(id, () => ({ focused: undefined }))
  if (isEmptyValue(useFormDrafts.getState()[id]?.values[key])) await refresh(id)
}

/** Fills the form from a document; what the user has typed stays. `isRetry` reads the last one again by the model service.
 *  Answers how many fields the document gave, and undefined when none was read. */
export async function readSource(id: string, isRetry: boolean): Promise<number | undefined> {
  const draft = useFormDrafts.getState()[id]
  if (!draft || draft.reading) return undefined
  const { formId, folderId } = draft
  const filePath = isRetry ? draft.source?.filePath : undefined
  const engine = isRetry ? 'cloud' : 'local'
  change(id, () => ({ reading: engine }))
  try {
    const answer = await kestrane.extractFormFromDocument(formId, folderId, filePath, engine)
    if (!answer) return undefined
    const { cloudSuggestion } = answer
    const source = { filePath: answer.sourceFilePath, cloudSuggestion }
    if (!('schema' in answer)) {
      // An earlier document stays in sight.
      change(id, (old) => ({ source: { text: '', ...old.source, ...source, failure: answer.message } }))
      return undefined
    }
    change(id, (old) => ({
      ...takeValues(
        { ...old, origins: {} },
        answer,
        (key) => Boolean(old.typed[key]) && !isEmptyValue(old.values[key]),
      ),
      source: { ...source, text: answer.sourceText, ocr: answer.ocr },
      isExported: false,
    }))
    await refresh(id)
    return answer.filled - answer.carried.length - answer.fixed.length
  } finally {
    change(id, () => ({ reading: undefined }))
  }
}

export async function exportForm(id: string) {
  // A field that was left just now may still be filled.
  await refresh(id)
  const draft = useFormDrafts.getState()[id]
  if (!draft) return undefined
  const result = await kestrane.exportFormDocx(draft.formId, draft.values)
  if (result.status === 'success') {
    change(id, ({ values }) => ({ isExported: values === draft.values }))
  }
  return result
}

/** Looks for the paragraph from which a value comes. False when the source doesn't hold it. */
export function showInSource(id: string, key: string): boolean {
  const { source, values } = useFormDrafts.getState()[id] ?? {}
  const value = values?.[key]
  if (!source || typeof value !== 'string') return false
  const found = extractByRules(source.text).find((fact) => fact.value === value)
  const offset = found?.sourceOffset ?? source.text.indexOf(value.trim())
  if (offset < 0) return false
  change(id, () => ({ shownLine: { line: source.text.slice(0, offset).split('\n').length - 1 } }))
  return true
}

async function refresh(id: string): Promise<void> {
  change(id, ({ round }) => ({ round: round + 1 }))
  const asked = useFormDrafts.getState()[id]
  if (!asked) return
  const session = await kestrane.updateFormValues(asked.formId, asked.values, asked.folderId)
  change(id, (draft) => {
    // Something was typed since: a newer answer is on its way.
    if (draft.round !== asked.round) return {}
    return { ...takeValues(draft, session), session: keepEqual(draft.session, session) }
  })
}

/** Takes what an answer has filled, but for the field in which the user is writing. An answer tells only where its own
 *  values come from: earlier marks stay until their field changes. */
function takeValues(draft: FormDraft, session: FormSession, isOwn: (key: string) => boolean = () => false) {
  const values: FormValues = {}
  const origins: FormDraft['origins'] = {}
  for (const { key, label } of session.schema.slots) {
    const stays = key === draft.focused || isOwn(key)
    const value = stays ? draft.values[key] : session.values[key]
    if (value !== undefined) values[key] = value
    if (!stays && session.carried.includes(label)) origins[key] = 'folder'
    if (!stays && session.fixed.includes(label)) origins[key] = 'profile'
  }
  return { values: keepEqual(draft.values, values), origins: { ...draft.origins, ...origins } }
}

function change(id: string, edit: (draft: FormDraft) => Partial<FormDraft>): void {
  useFormDrafts.setState((drafts) => {
    const draft = drafts[id]
    return draft ? { [id]: { ...draft, ...edit(draft) } } : drafts
  })
}
