// Changes of the open draft by the lawyer's hand. Each is stored at once.

import {
  applyBlankEdit,
  applySectionEdit,
  type DraftEdits,
  resolveSlots,
  revertSectionEdit,
} from '../../shared/drafts/draftSlots'
import { confirmDialog } from '../ui/ConfirmDialog'
import { toast } from '../ui/toast'
import { findDraft, type OpenDraft, useDrafts } from './draftStore'
import { saveDraft } from './saveDraft'

export function commitDraftEdits(change: (edits: DraftEdits) => DraftEdits): void {
  const changed = withEdits(useDrafts.getState().draft, change)
  if (!changed) return
  useDrafts.setState({ draft: changed })
  saveDraft(changed)
}

/** Null when nothing would differ. */
function withEdits(draft: OpenDraft | null, change: (edits: DraftEdits) => DraftEdits): OpenDraft | null {
  if (draft?.content.kind !== 'slots') return null
  const edits = change(draft.content.edits)
  return edits === draft.content.edits ? null : { ...draft, failure: undefined, content: { ...draft.content, edits } }
}

export function sectionTextOf(id: string): string {
  const content = useDrafts.getState().draft?.content
  return (content?.kind === 'slots' && content.edits.sections[id]) || ''
}

/** Puts a model's text into a section. `place` gets what stands there now, with all that was typed meanwhile. */
export function adoptText(id: string, place: (present: string) => string): void {
  saveFields()
  const { draft } = useDrafts.getState()
  if (draft?.content.kind !== 'slots') return
  const before = draft.content.edits
  commitDraftEdits((edits) => applySectionEdit(edits, id, place(edits.sections[id] ?? '')))
  const adopted = sectionTextOf(id)
  toast('已写入正文', {
    tone: 'success',
    action: { label: '撤销', onAction: () => takeBack(draft.key, id, before, adopted) },
  })
}

function takeBack(draftKey: string, id: string, before: DraftEdits, adopted: string): void {
  if (!findDraft(draftKey) || sectionTextOf(id) !== adopted) {
    toast('这一段后来又有改动，没有撤销', { tone: 'danger' })
    return
  }
  commitDraftEdits((edits) => {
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
  const isSure = await confirmDialog(`把「${title}」还原为 AI 原文？你在这一段里改过的文字会丢掉。`)
  if (isSure) commitDraftEdits((edits) => revertSectionEdit(edits, id))
}

export function openField(id: string): void {
  typeField(id, storedText(id))
}

export function typeField(id: string, text: string): void {
  useDrafts.setState(({ fields }) => ({ fields: { ...fields, [id]: text } }))
}

/** Asks before it throws typed text away. */
export async function cancelField(id: string): Promise<void> {
  const { fields } = useDrafts.getState()
  const isChanged = fields[id] !== undefined && fields[id] !== storedText(id)
  if (isChanged && !(await confirmDialog('放弃刚才的修改？输入的文字不会保存。'))) return
  useDrafts.setState((state) => ({ fields: { ...state.fields, [id]: undefined } }))
}

/** Whatever leaves the draft or takes it along does this first, so that no open editor is forgotten. */
export function saveFields(): void {
  for (const id of Object.keys(useDrafts.getState().fields)) saveField(id)
}

export function saveField(id: string): void {
  const { draft, fields } = useDrafts.getState()
  const changed = withEdits(draft, (edits) => putField(draft, edits, id, fields[id]))
  useDrafts.setState({ fields: { ...fields, [id]: undefined }, ...(changed && { draft: changed }) })
  if (changed) saveDraft(changed)
}

function putField(draft: OpenDraft | null, edits: DraftEdits, id: string, text: string | undefined): DraftEdits {
  if (text === undefined || text === storedText(id)) return edits
  return isBlank(draft, id) ? applyBlankEdit(edits, id, text) : applySectionEdit(edits, id, text)
}

/** What the editor of a slot begins with. */
function storedText(id: string): string {
  const { draft } = useDrafts.getState()
  if (draft?.content.kind !== 'slots') return ''
  const { template, edits } = draft.content
  if (isBlank(draft, id)) return edits.blanks?.[id] ?? ''
  const item = resolveSlots(template, edits).find(({ slot }) => slot.kind === 'ai' && slot.id === id)
  return item && !item.isPending ? item.text : ''
}

function isBlank(draft: OpenDraft | null, id: string): boolean {
  return (
    draft?.content.kind === 'slots' &&
    draft.content.template.slots.some((slot) => slot.kind === 'blank' && slot.id === id)
  )
}
