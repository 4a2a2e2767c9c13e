// Several windows may work on one draft. Each stores only the places that were changed there, and a place that two have
// changed without knowing of each other keeps both texts.

import { type DraftRecordPayload, draftEditsOf, draftText } from './draftRecord'
import { applyBlankEdit, applySectionEdit, type DraftEdits } from './draftSlots'
import { type DraftTemplate, isBlank } from './draftTemplate'

/** By the id of the place: the texts that the change may replace. Null for whatever stands there. */
export type PlaceChanges = Record<string, string[] | null>

/** What to store in place of `stored` when the window has `draft`. */
export function mergeDraft(stored: unknown, draft: DraftRecordPayload, changes: PlaceChanges): DraftRecordPayload {
  const present = draftEditsOf(stored)
  const { edits: own, template } = draft
  if (!present || !own || !template) return draft
  const unknownIds = Object.keys(changes).filter((id) => {
    const text = placeText(template, present, id)
    return text !== placeText(template, own, id) && changes[id]?.includes(text) === false
  })
  const knownIds = Object.keys(changes).filter((id) => !unknownIds.includes(id))
  const edits = unknownIds.reduce(
    (merged, id) =>
      editPlace(template, merged, id, joinTexts(placeText(template, present, id), placeText(template, own, id))),
    putPlaces(present, own, knownIds),
  )
  return { ...draft, edits, text: draftText(template, edits) }
}

function joinTexts(there: string, own: string): string {
  if (there.includes(own)) return there
  return own.includes(there) ? own : `${there}\n\n${own}`
}

/** `edits`, but with these places as they are in `changed`. */
export function putPlaces(edits: DraftEdits, changed: DraftEdits, ids: readonly string[]): DraftEdits {
  function merge(present: Record<string, string> = {}, own: Record<string, string> = {}): Record<string, string> {
    const others = Object.entries(present).filter(([id]) => !ids.includes(id))
    return Object.fromEntries([...others, ...Object.entries(own).filter(([id]) => ids.includes(id))])
  }
  const aiOriginal = merge(edits.aiOriginal, changed.aiOriginal)
  const blanks = merge(edits.blanks, changed.blanks)
  return {
    sections: merge(edits.sections, changed.sections),
    ...(Object.keys(aiOriginal).length > 0 && { aiOriginal }),
    ...(Object.keys(blanks).length > 0 && { blanks }),
  }
}

/** What an editor of the place begins with. */
export function placeText(template: DraftTemplate, { blanks, sections }: DraftEdits, id: string): string {
  return (isBlank(template, id) ? blanks?.[id] : sections[id]?.trim()) ?? ''
}

export function editPlace(template: DraftTemplate, edits: DraftEdits, id: string, text: string): DraftEdits {
  return isBlank(template, id) ? applyBlankEdit(edits, id, text) : applySectionEdit(edits, id, text)
}
