// What a composer holds until the note is saved or given up.

import { useEffect } from 'react'
import { isNoteDocEmpty, markdownToNoteDoc, type NoteDoc } from '../../shared/notes/noteDocument'
import { forgetText, takeTexts } from '../base/keptTexts'
import { editText, leavePlace, typeText, useTyped } from '../base/typedTexts'
import type { NoteText } from './editor/NoteFields'

/** The places of all composers begin so. The article's id follows, and none for a note that stands alone. */
export const NOTE_DRAFTS = 'note '
const QUICK_NOTES = 'quick-note '

const EMPTY: NoteText = { title: '', tags: '', doc: markdownToNoteDoc('') }

/** Begins with the draft of the article. */
export function useNoteDraft(articleId: string) {
  const { value: draft, type, ...typed } = useTyped(NOTE_DRAFTS + articleId, EMPTY)
  useEffect(() => void takeUpQuickNotes(), [])
  return { ...typed, draft, change: (changes: Partial<NoteText>) => type((old) => ({ ...old, ...changes })) }
}

/** The words of a quick note, as long as it is open; null for none. */
export function keepQuickNote(articleId: string, doc: NoteDoc | null): void {
  typeText(QUICK_NOTES + articleId, doc ?? undefined)
}

/** Its page goes, and nobody has saved it or given it up. */
export function leaveQuickNote(articleId: string): void {
  leavePlace(QUICK_NOTES + articleId)
}

/** Those that were left so, or that a crash has cut off, go on in the drafts of their articles. */
export async function takeUpQuickNotes(): Promise<void> {
  for (const { id, place, value } of await takeTexts(QUICK_NOTES)) {
    await addToNoteDraft(place.slice(QUICK_NOTES.length), value as NoteDoc)
    await forgetText(id)
  }
}

/** Words that were begun elsewhere go on in the article's draft, below what it holds. */
export function addToNoteDraft(articleId: string, added: NoteDoc): Promise<void> {
  return editText<NoteText>(NOTE_DRAFTS + articleId, (draft = EMPTY) => {
    const content = isNoteDocEmpty(draft.doc) ? [] : (draft.doc.content ?? [])
    return { ...draft, doc: { ...draft.doc, content: [...content, ...(added.content ?? [])] } }
  })
}
