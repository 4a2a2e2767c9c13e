// Changes of the open draft by the lawyer's hand. Each is stored at once.

import { mergeTexts } from '../../shared/base/mergeTexts'
import { adoptSectionText, type DraftEdits, GAP, revertSectionEdit } from '../../shared/drafts/draftSlots'
import type { DraftTemplate } from '../../shared/drafts/draftTemplate'
import { editPlace } from '../../shared/drafts/mergeDraft'
import { followHead, SIGNER } from '../../shared/drafts/signature'
import { confirmGivingUp } from '../base/typedTexts'
import { confirmDialog } from '../ui/ConfirmDialog'
import { toast } from '../ui/toast'
import { findDraft, type OpenDraft, type OpenField, useDrafts } from './draftStore'
import { textAt } from './readDraft'
import { holdDraft, keepFields, saveDraft, saveHeldDraft } from './saveDraft'

function commitDraftEdits(id: string, change: (edits: DraftEdits) => DraftEdits): void {
  const { draft } = useDrafts.getState()
  const changed = withEdits(draft, change)
  if (!draft || !changed) return
  useDrafts.setState({ draft: changed })
  saveDraft(changed, { [id]: [textAt(draft, id)] })
}

/** Null when nothing would differ. */
function withEdits(
  draft: OpenDraft | null,
  change: (edits: DraftEdits, template: DraftTemplate) => DraftEdits,
): OpenDraft | null {
  if (draft?.content.kind !== 'slots') return null
  const edits = change(draft.content.edits, draft.content.template)
  return edits === draft.content.edits ? null : { ...draft, failure: undefined, content: { ...draft.content, edits } }
}

export function sectionTextOf(id: string): string {
  const content = useDrafts.getState().draft?.content
  return (content?.kind === 'slots' && content.edits.sections[id]) || ''
}

/** Puts a model's text into a section, with what nothing bears out in it and what it was written without. `place` gets what stands there now, with all that was
 *  typed meanwhile. */
export function adoptText(
  id: string,
  place: (present: string) => string,
  { doubts = [], leftOut = [] }: Partial<Pick<OpenDraft, 'doubts' | 'leftOut'>>,
): void {
  saveFields()
  const { draft } = useDrafts.getState()
  if (draft?.content.kind !== 'slots') return
  const before = draft.content.edits
  const join = (known: string[], more: string[]) => [...new Set([...known, ...more])]
  useDrafts.setState({
    draft: { ...draft, doubts: join(draft.doubts, doubts), leftOut: join(draft.leftOut, leftOut) },
  })
  commitDraftEdits(id, (edits) => adoptSectionText(edits, id, place(edits.sections[id] ?? '')))
  const adopted = sectionTextOf(id)
  toast('已写入正文', {
    tone: 'success',
    action: { label: '撤销', onAction: () => takeBack(draft.id, id, before, adopted) },
  })
}

function takeBack(draftId: string, id: string, before: DraftEdits, adopted: string): void {
  const hindrance = findDraft(draftId) ? sectionTextOf(id) !== adopted && '这一段后来又有改动' : '这份草稿已经关闭'
  if (hindrance) {
    toast(`${hindrance}，没有撤销`, { tone: 'danger' })
    return
  }
  commitDraftEdits(id, (edits) => {
    const { [id]: _, ...originals } = edits.aiOriginal ?? {}
    const original = before.aiOriginal?.[id]
    const aiOriginal = original === undefined ? originals : { ...originals, [id]: original }
    const { aiOriginal: __, ...others } = edits
    return {
      ...others,
      sections: { ...edits.sections, [id]: before.sections[id] ?? '' },
      ...(Object.keys(aiOriginal).length > 0 && { aiOriginal }),
    }
  })
}

export async function revertSection(id: string, title: string): Promise<void> {
  const isSure = await confirmDialog(`把「${title}」还原为 AI 最初写的文字？后来改过和重新生成的都会丢掉。`)
  if (isSure) commitDraftEdits(id, (edits) => revertSectionEdit(edits, id))
}

/** At a gap of the text, when one was pressed: `order` counts those that read alike. */
export function openField(id: string, pressed?: { text: string; order: number }): void {
  const { draft, fields } = useDrafts.getState()
  const from = draft ? textAt(draft, id) : ''
  const gaps = [...from.matchAll(GAP)].filter(({ 0: text }) => text === pressed?.text)
  const { index: start, 0: text = '' } = gaps[pressed?.order ?? 0] ?? {}
  const gap = start === undefined ? undefined : { start, end: start + text.length }
  useDrafts.setState({ fields: { ...fields, [id]: { typed: from, from, gap } } })
}

export function typeField(id: string, typed: string): void {
  useDrafts.setState(({ fields }) => ({ fields: { ...fields, [id]: { from: fields[id]?.from ?? '', typed } } }))
  keepOpenFields()
}

/** Asks before it throws typed text away. */
export async function cancelField(id: string): Promise<void> {
  const field = useDrafts.getState().fields[id]
  if (isChanged(field) && !(await confirmGivingUp())) return
  useDrafts.setState(({ fields }) => ({ fields: { ...fields, [id]: undefined } }))
  keepOpenFields()
}

/** A crash takes no more of them than a closed window. */
function keepOpenFields(): void {
  const { draft, fields } = useDrafts.getState()
  if (!draft) return
  const changed = Object.entries(fields).flatMap(([id, field]) => (isChanged(field) ? [[id, field] as const] : []))
  const filled = changed.reduce<OpenDraft>((all, [id, { typed }]) => withTyped(all, id, typed) ?? all, draft)
  const changes = Object.fromEntries(changed.map(([id, { from }]) => [id, [from]]))
  keepFields(draft.id, filled === draft ? null : filled, changes)
}

/** Whatever leaves the draft or takes it along does this first, so that no open editor is forgotten. Nobody has compared the
 *  texts then: what another window has written there meanwhile stays beside them. */
export function saveFields(): void {
  holdFields()
  const { draft } = useDrafts.getState()
  if (draft) saveHeldDraft(draft.id)
}

/** The same for a window that goes: all in one request, which is written with the rest. */
export function holdFields(): void {
  for (const [id, field] of Object.entries(useDrafts.getState().fields)) closeField(id, field?.from)
}

/** Together with what another window has written there meanwhile. Where both have rewritten the same words, the editor has shown
 *  the others, and these hold. */
export function saveField(id: string): void {
  const { draft, fields } = useDrafts.getState()
  const present = draft ? textAt(draft, id) : ''
  const field = fields[id]
  const joined = field && mergeTexts(field.from, present, field.typed)
  if (field && joined) useDrafts.setState({ fields: { ...fields, [id]: { ...field, typed: joined } } })
  closeField(id, present)
  if (draft) saveHeldDraft(draft.id)
}

function closeField(id: string, replaced = ''): void {
  const { draft, fields } = useDrafts.getState()
  const field = fields[id]
  const typed = isChanged(field) ? withTyped(draft, id, field.typed) : null
  const signed = typed && draft && withSignature(draft, typed)
  const changed = signed ?? typed
  useDrafts.setState({ fields: { ...fields, [id]: undefined }, ...(changed && { draft: changed }) })
  if (changed) holdDraft(changed, { [id]: [replaced], ...(draft && signed && { [SIGNER]: [textAt(draft, SIGNER)] }) })
  keepOpenFields()
}

/** Null where the signature stays. */
function withSignature({ content }: OpenDraft, changed: OpenDraft): OpenDraft | null {
  return withEdits(changed, (edits, template) =>
    content.kind === 'slots' ? followHead(template, content.edits, edits) : edits,
  )
}

function isChanged(field: OpenField | undefined): field is OpenField {
  return field !== undefined && field.typed !== field.from
}

function withTyped(draft: OpenDraft | null, id: string, text: string): OpenDraft | null {
  return withEdits(draft, (edits, template) => editPlace(template, edits, id, text))
}
