// Several windows may work on one draft. Each stores only the places that were changed there, and a place that two have
// changed without knowing of each other keeps the changes of both.

import { diffChars } from '../base/diffChars'
import { escapeMarks, readEscapes } from '../base/markdown'
import { joinTexts } from '../base/mergeTexts'
import { type DraftRecordPayload, draftEditsOf, draftText } from './draftRecord'
import { applyBlankEdit, applySectionEdit, type DraftEdits } from './draftSlots'
import { type DraftTemplate, isBlank } from './draftTemplate'

/** By the id of the place: the texts that the change may replace, beginning with the one from which it was made. Null for
 *  whatever stands there. */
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
    (merged, id) => {
      const [there, here] = [present, own].map((edits) => placeText(template, edits, id)) as [string, string]
      return editPlace(template, merged, id, joinTexts(changes[id]?.[0] ?? '', there, here))
    },
    putPlaces(present, own, knownIds),
  )
  return { ...draft, edits, text: draftText(template, edits) }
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
    ...(edits.caseBlanks && { caseBlanks: edits.caseBlanks }),
    sections: merge(edits.sections, changed.sections),
    ...(Object.keys(aiOriginal).length > 0 && { aiOriginal }),
    ...(Object.keys(blanks).length > 0 && { blanks }),
  }
}

/** What an editor of the place begins with. */
export function placeText(template: DraftTemplate, { blanks, sections }: DraftEdits, id: string): string {
  return (isBlank(template, id) ? blanks?.[id] : readEscapes(sections[id]?.trim() ?? '')) ?? ''
}

export function editPlace(template: DraftTemplate, edits: DraftEdits, id: string, text: string): DraftEdits {
  if (isBlank(template, id)) return applyBlankEdit(edits, id, text)
  return applySectionEdit(edits, id, typeInto(edits.sections[id]?.trim() ?? '', text))
}

/** The signs in what was typed are signs: 张**向李** names two people. Those that stood there before are the model's marks, also in
 *  a paragraph that has another place now. */
function typeInto(source: string, typed: string): string {
  if (!/[*~]/.test(typed)) return typed
  const [lines, typedLines] = [source.split('\n'), typed.split('\n')]
  const known = new Map(lines.map((line) => [readEscapes(line), line]))
  const kept = new Set(typedLines)
  const changed = lines.filter((line) => !kept.has(readEscapes(line)))
  const written = typeOver(changed.join('\n'), typedLines.filter((line) => !known.has(line)).join('\n')).split('\n')
  return typedLines.map((line) => known.get(line) ?? written.shift()).join('\n')
}

function typeOver(source: string, typed: string): string {
  const signs = source.match(/\\[*~]|./gsu) ?? []
  return diffChars(readEscapes(source), typed)
    .map(({ type, text }) => {
      const there = type === 'add' ? [] : signs.splice(0, [...text].length)
      if (type === 'del') return ''
      // Signs alone are the same by chance: the words at both sides are new.
      return type === 'add' || /^[*~]+$/.test(text) ? escapeMarks(text) : there.join('')
    })
    .join('')
}
