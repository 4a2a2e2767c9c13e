// The court forms being filled in this window, one for each form and case. What the user types and what a document gives is
// stored as it comes, and waits for the next visit until he clears it. Every check, count and preview comes from the main
// process, which gets all values with each change.

import { create } from 'zustand'
import type { OcrSummary } from '../../shared/documents/documents'
import { findFacts } from '../../shared/documents/facts'
import { readFormAmount } from '../../shared/forms/formFill'
import {
  type FilledFormSession,
  type FormChanges,
  type FormSession,
  type FormValue,
  type FormValues,
  type FoundValue,
  isDeterministicSlot,
  isEmptyValue,
  type KeptField,
  splitSlotLabel,
} from '../../shared/forms/formTypes'
import { joinParties, tellsGuardian } from '../../shared/forms/furtherParties'
import { matchLawyerSlot } from '../../shared/forms/lawyerSlots'
import { listUnsaved, saveRescued, saveSoon, waitUntilStored } from '../base/autosave'
import { keepEqual } from '../base/keepEqual'
import { keepCursor } from '../ui/keepCursor'
import { toast } from '../ui/toast'

/** Where a value comes from that is neither typed nor read in. */
type Origin = 'folder' | 'profile'

export type FormDraft = {
  formId: string
  /** Undefined once the case is deleted. */
  folderId?: string
  isCaseGone: boolean
  /** The newest answer. Its values may be older than the draft's. */
  session: FormSession
  values: FormValues
  /** By slot key, as are the next two. */
  origins: Record<string, Origin | undefined>
  typed: Record<string, true | undefined>
  /** The values that documents gave. The offset is -1 for those of a document that is no longer shown. */
  found: Record<string, FoundValue | undefined>
  /** What documents of the other side tell of the client. */
  opposing?: Record<string, string>
  /** The field in which the user is writing: no answer changes it. */
  focused?: string
  /** What stood there when he came. */
  entered?: FormValue
  source?: FormSource
  /** The line of the source that the user asked for; a new object each time. */
  shownLine?: { line: number }
  /** While a document is being read: where its pages are recognised, should it be a scan. */
  reading?: 'local' | 'cloud'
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

export function hasDraft(id: string): boolean {
  return useFormDrafts.getState()[id] !== undefined
}

/** Whether the user or a document has put something into the form. */
export function hasOwnValues(id: string): boolean {
  const { values = {}, origins = {} } = useFormDrafts.getState()[id] ?? {}
  return Object.keys(values).some((key) => !origins[key] && !isEmptyValue(values[key]))
}

/** Goes on with a form that was left, as any window has left it. Answers nothing when this one had it open before. */
export async function openForm(formId: string, folderId: string | undefined): Promise<FormSession | undefined> {
  const id = draftIdOf(formId, folderId)
  await saveRescued(UNSAVED_PREFIX, () => writeForm)
  // A page that goes tells of no blur.
  change(id, () => ({ focused: undefined }))
  await refresh(id)
  return readForm(formId, folderId)
}

/** Takes up what other windows have written, once all that was typed here is stored. */
export async function readForm(formId: string, folderId: string | undefined): Promise<FormSession | undefined> {
  const id = draftIdOf(formId, folderId)
  await waitUntilStored(UNSAVED_PREFIX + id)
  const left = useFormDrafts.getState()[id]
  if (left?.isCaseGone) return undefined
  const { kept, ...session } = await kestrane.openFormSession(formId, folderId)
  // Something was typed meanwhile.
  if (useFormDrafts.getState()[id] !== left) return readForm(formId, folderId)
  const found = Object.entries(kept.owners).map(([key, owner]): [string, FoundValue] => {
    const before = left?.found[key]
    return [key, before?.owner === owner ? before : { offset: -1, owner }]
  })
  const typed = Object.keys(kept.values).flatMap((key) => (key in kept.owners ? [] : [[key, true as const]]))
  const draft: FormDraft = {
    ...{ round: 0, ...left, formId, folderId, session, isCaseGone: false, origins: {} },
    values: left?.values ?? {},
    typed: Object.fromEntries(typed),
    found: Object.fromEntries(found),
  }
  const taken = takeValues({ ...draft, focused: undefined }, session)
  const [written, newer] = [draft, taken].map(({ values }) => values[draft.focused ?? ''])
  if (typeof written === 'string' && typeof newer === 'string') keepCursor(written, newer)
  useFormDrafts.setState({ [id]: { ...draft, ...taken } })
  return left ? undefined : session
}

/** Shows the text at once, and then what the main process says of it. */
export async function typeValue(id: string, key: string, text: string): Promise<void> {
  changeOwn(id, ({ values, typed, origins, found, opposing, session }) => ({
    values: { ...values, [key]: text },
    typed: { ...typed, [key]: true },
    origins: { ...origins, [key]: undefined },
    found: { ...found, [key]: undefined },
    // It was told of whoever stood here before.
    opposing: isName(session, key) ? undefined : opposing,
  }))
  await refresh(id)
}

function isName({ schema }: FormSession, key: string): boolean {
  const asks = schema.slots.find((slot) => slot.key === key)?.asks
  return asks?.of === 'party' && asks.fact === 'name'
}

/** Takes away what was typed and read in. What the case and the lawyer's own details give comes again. */
export async function clearForm(id: string): Promise<void> {
  change(id, () => ({ values: {}, typed: {}, origins: {}, found: {}, opposing: undefined, source: undefined }))
  keep(id, { isCleared: true, fields: {} })
  await refresh(id)
}

export function focusSlot(id: string, key: string): void {
  change(id, ({ values }) => ({ focused: key, entered: values[key] }))
}

/** An emptied field of the lawyer is filled again now, not while he writes another name. What the document in sight tells of a
 *  party is taken once his name is whole. */
export async function leaveSlot(id: string, key: string): Promise<void> {
  const left = useFormDrafts.getState()[id]
  change(id, () => ({ focused: undefined, entered: undefined }))
  const value = left?.values[key]
  if (isEmptyValue(value)) await refresh(id)
  // A corrected letter makes nobody else of him.
  else if (value !== left?.entered && left?.source?.text?.includes(String(value))) await readAboutParty(id, key)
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
    const answer = await kestrane.extractFormFromDocument(formId, listTyped(draft), folderId, filePath, engine)
    if (!answer) return undefined
    const { cloudSuggestion } = answer
    const source = { filePath: answer.sourceFilePath, cloudSuggestion }
    if (!('schema' in answer)) {
      // An earlier document stays in sight.
      change(id, (old) => ({ source: { text: '', ...old.source, ...source, failure: answer.message } }))
      return undefined
    }
    const foundCount = Object.keys(answer.found).length
    const isKept = foundCount === 0 && draft.source?.text
    const shown = isKept ? { ...draft.source, ...source } : { ...source, ocr: answer.ocr }
    changeOwn(id, (old) => ({
      ...(foundCount > 0 && takeFound(old, answer)),
      source: { text: answer.sourceText, ...shown, failure: undefined },
    }))
    await refresh(id)
    if (isOfOtherCase(draft, answer)) warnOfTyped(draft)
    return foundCount
  } finally {
    change(id, () => ({ reading: undefined }))
  }
}

/** Takes a name that was offered, and from the document in sight what it tells of this party. */
export async function chooseName(id: string, key: string, name: string): Promise<void> {
  await typeValue(id, key, name)
  await readAboutParty(id, key)
}

async function readAboutParty(id: string, key: string): Promise<void> {
  const draft = useFormDrafts.getState()[id]
  const name = draft?.values[key]
  if (!draft?.source?.text || !isName(draft.session, key)) return
  const { formId, folderId, source } = draft
  const answer = await kestrane.fillFormFromText(formId, listTyped(draft), source.text, folderId)
  changeOwn(id, (now) => {
    // Another name or document may stand there by now.
    const isCurrent = now.values[key] === name && now.source?.text === source.text
    if (!isCurrent || Object.keys(answer.found).length === 0) return {}
    // The next field is reached by Tab, and nothing is written in it yet.
    const focused = isEmptyValue(now.values[now.focused ?? '']) ? undefined : now.focused
    return takeFound({ ...now, focused }, answer)
  })
  await refresh(id)
}

function listTyped({ values, typed }: FormDraft): FormValues {
  return Object.fromEntries(Object.entries(values).filter(([key]) => typed[key]))
}

export async function exportForm(id: string) {
  // A field that was left just now may still be filled.
  await refresh(id)
  const draft = useFormDrafts.getState()[id]
  return draft && kestrane.exportFormDocx(draft.formId, draft.values, draft.folderId)
}

/** Looks for the paragraph from which a value comes. False when the source doesn't hold it. */
export function showInSource(id: string, key: string): boolean {
  const { source, values, found } = useFormDrafts.getState()[id] ?? {}
  const value = values?.[key]
  if (!source || typeof value !== 'string') return false
  const { offset = -1 } = found?.[key] ?? {}
  const place = offset < 0 ? findPlace(source.text, value.trim()) : offset
  if (place < 0) return false
  change(id, () => ({ shownLine: { line: source.text.slice(0, place).split('\n').length - 1 } }))
  return true
}

/** Papers write a value in their own way: 1980年1月2日 for 1980-01-02, and 伍万元 for 50000. */
function findPlace(text: string, value: string): number {
  const place = text.indexOf(value)
  if (place >= 0) return place
  const forms = [value.toUpperCase(), String(readFormAmount(value))]
  return findFacts(text).find((fact) => forms.includes(fact.value))?.start ?? -1
}

const UNSAVED_PREFIX = 'form-'
type UnsavedForm = { formId: string; folderId?: string; changes: FormChanges }

async function writeForm({ formId, folderId, changes }: UnsavedForm): Promise<void> {
  const hasJoined = await kestrane.keepForm(formId, changes, folderId)
  if (hasJoined) void readForm(formId, folderId)
}

/** For what the user types and documents give: it is stored with the case. */
function changeOwn(id: string, edit: (draft: FormDraft) => Partial<FormDraft>): void {
  const before = listOwnFields(id)
  change(id, edit)
  const after = listOwnFields(id)
  const keys = new Set([...before.keys(), ...after.keys()])
  const changed = [...keys].filter((key) => keepEqual(before.get(key), after.get(key)) !== before.get(key))
  const fields = changed.map((key) => {
    const [from, field] = [before.get(key)?.value, after.get(key)]
    return [key, field ? { ...field, from: typeof from === 'string' ? from : '' } : null]
  })
  keep(id, { fields: Object.fromEntries(fields) })
}

/** What neither the case nor the lawyer's own details have given. */
function listOwnFields(id: string): Map<string, KeptField> {
  const { values = {}, origins = {}, found = {} } = useFormDrafts.getState()[id] ?? {}
  return new Map(
    Object.entries(values).flatMap(([key, value]) =>
      origins[key] ? [] : [[key, { value, owner: found[key]?.owner }]],
    ),
  )
}

/** Together with what isn't stored yet. */
function keep(id: string, { isCleared, fields }: FormChanges): void {
  const { formId, folderId, isCaseGone } = useFormDrafts.getState()[id] ?? {}
  if (!formId || isCaseGone) return
  const earlier = isCleared ? undefined : listUnsaved<UnsavedForm>(UNSAVED_PREFIX + id)[0]?.changes
  const joined = Object.entries(fields).map(([key, field]) => {
    return [key, field && { ...field, from: earlier?.fields[key]?.from ?? field.from }]
  })
  const changes = {
    isCleared: isCleared ?? earlier?.isCleared,
    fields: { ...earlier?.fields, ...Object.fromEntries(joined) },
  }
  saveSoon<UnsavedForm>(UNSAVED_PREFIX + id, { formId, folderId, changes }, writeForm, followForm)
}

function followForm({ changes, ...form }: UnsavedForm, written: UnsavedForm): UnsavedForm {
  const fields = Object.entries(changes.fields).map(([key, field]) => {
    const { value } = written.changes.fields[key] ?? {}
    return [key, field && typeof value === 'string' ? { ...field, from: value } : field]
  })
  return { ...form, changes: { fields: Object.fromEntries(fields) } }
}

async function refresh(id: string): Promise<void> {
  change(id, ({ round }) => ({ round: round + 1 }))
  const asked = useFormDrafts.getState()[id]
  if (!asked) return
  const session = await kestrane.updateFormValues(asked.formId, asked.values, asked.folderId)
  if (session.isCaseGone && !useFormDrafts.getState()[id]?.isCaseGone) {
    change(id, () => ({ isCaseGone: true, folderId: undefined }))
    toast('这份文书的案件夹已经删除。填好的内容还在，可以接着填、导出；关闭窗口后不再保留。')
  }
  change(id, (draft) => {
    // Something was typed since: a newer answer is on its way.
    if (draft.round !== asked.round) return {}
    return { ...takeValues(draft, session), session: keepEqual(draft.session, session) }
  })
}

/** What an earlier document gave stays where the new one has nothing, or less, or is of an earlier day. Nothing of another case
 *  does. */
function takeFound(draft: FormDraft, read: FilledFormSession): Partial<FormDraft> {
  const old = isOfOtherCase(draft, read) ? { ...draft, found: {}, opposing: {} } : draft
  const isOlder = (key: string) => (read.found[key]?.date ?? '') < (old.found[key]?.date ?? '')
  // Each paper may tell something else of the same further party.
  const joined = read.schema.slots.flatMap(({ key, asks }) => {
    if (asks?.of !== 'others' || !old.found[key] || !read.found[key]) return []
    const [known, told] = [String(old.values[key] ?? ''), String(read.values[key] ?? '')]
    return [[key, isOlder(key) ? joinParties(told, known) : joinParties(known, told)]]
  })
  const answer = { ...read, values: { ...read.values, ...Object.fromEntries(joined) } }
  const isJoined = new Set(joined.map(([key]) => key))
  const groupOf = new Map(answer.schema.slots.map(({ key, label }) => [key, splitSlotLabel(label).group]))
  const words = new Set(answer.schema.slots.flatMap(({ key, type }) => (isDeterministicSlot(type) ? [] : [key])))
  const earlier = Object.entries(old.found).flatMap(([key, value]) => {
    // One party's fields never hold the numbers of two people.
    const isOthers = Object.entries(answer.found).some(
      ([other, { owner }]) => groupOf.get(other) === groupOf.get(key) && owner !== value?.owner,
    )
    const isLess = isOlder(key) || (words.has(key) && tellsAll(old.values[key], answer.values[key]))
    const isNew = key in answer.found && (isJoined.has(key) || !isLess)
    return value && !isOthers && !isNew ? [[key, { ...value, offset: -1 }] as const] : []
  })
  const found = { ...answer.found, ...Object.fromEntries(earlier) }
  const stays = new Set(earlier.map(([key]) => key))
  const isTyped = (key: string) => Boolean(old.typed[key]) && !isEmptyValue(old.values[key])
  const isOwn = (key: string) => stays.has(key) || (isTyped(key) && !tellsGuardian(old.values[key], answer.values[key]))
  return {
    ...takeValues({ ...old, origins: {} }, answer, isOwn),
    found,
    opposing: { ...old.opposing, ...read.opposing },
  }
}

function isOfOtherCase(draft: FormDraft, read: FilledFormSession): boolean {
  const [known, named] = [listFoundNames(draft), listFoundNames({ ...read, session: read })]
  return known.length > 0 && named.length > 1 && !named.some((name) => known.includes(name))
}

/** What was typed stays beside the parties of another case: the last client's address for service is none of theirs. */
function warnOfTyped({ session, values, typed }: FormDraft): void {
  const labels = session.schema.slots.flatMap(({ key, label }) =>
    typed[key] && !isEmptyValue(values[key]) && !matchLawyerSlot(label) ? [label] : [],
  )
  if (labels.length === 0) return
  const first = `${labels.slice(0, 3).join('、')}${labels.length > 3 ? '等' : ''}`
  toast(`这份原文书换了当事人，手填的 ${labels.length} 项没有动：${first}。导出前核对是不是上一个案子的。`, {
    tone: 'danger',
  })
}

/** The parties of whom documents have told. */
function listFoundNames({ session, values, found }: Pick<FormDraft, 'session' | 'values' | 'found'>): string[] {
  return session.schema.slots.flatMap(({ key, asks }) => {
    const isParty = asks?.of === 'others' || isName(session, key)
    return isParty && found[key]
      ? String(values[key])
          .split('；')
          .map((party) => party.split(/[（，]/, 1)[0] ?? '')
      : []
  })
}

/** 周蕾，执行董事 tells all of 周蕾. */
function tellsAll(earlier: FormValue = '', later: FormValue = ''): boolean {
  const partsOf = (value: FormValue) => String(value).split(/[，；]/)
  return partsOf(later).every((part) => partsOf(earlier).some((other) => other.startsWith(part)))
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
