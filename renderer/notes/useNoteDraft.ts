// What a composer holds until the note is saved or given up.

import { useEffect } from 'react'
import { isNoteDocEmpty, markdownToNoteDoc, type NoteDoc } from '../../shared/notes/noteDocument'
import { keepEqual } from '../base/keepEqual'
import { forgetText, takeTexts } from '../base/keptTexts'
import { editText, leavePlace, readText, typeText, useTyped } from '../base/typedTexts'
import type { NoteText } from './editor/NoteFields'

/** The places of all composers begin so. The article's id follows, and none for a note that stands alone. */
export const NOTE_DRAFTS = 'note '
const QUICK_NOTES = 'quick-note '

/** The words of an article that a note is about, and where they begin. */
type Passage = { text: string; startOffset: number | null }
type ArticlePassage = Passage & { articleId: string }

type NoteDraft = NoteText & { passage?: Passage }
type QuickNote = { doc: NoteDoc; passage: Passage }

const EMPTY: NoteDraft = { title: '', tags: '', doc: markdownToNoteDoc('') }

/** Begins with the draft of the article. `passage` is the one that was chosen for it now. */
export function useNoteDraft(articleId: string, passage?: Passage) {
  const place = NOTE_DRAFTS + articleId
  const { type, ...typed } = useTyped(place, EMPTY)
  useEffect(() => void takeUpQuickNotes(), [])
  /** Also what was written since the last drawing. */
  function readDraft(): NoteDraft {
    const draft = (readText(place) as NoteDraft | undefined) ?? EMPTY
    return { ...draft, passage: passage ?? draft.passage }
  }
  function change(changes: Partial<NoteText>) {
    type(({ passage: begunOn, ...old }) => {
      const text = keepEqual(EMPTY, { ...old, ...changes })
      return text === EMPTY ? EMPTY : { ...text, passage: passage ?? begunOn }
    })
  }
  return { ...typed, draft: readDraft(), readDraft, change }
}

/** The words of a quick note, as long as it is open; null for none. */
export function keepQuickNote({ articleId, text, startOffset }: ArticlePassage, doc: NoteDoc | null): void {
  typeText(QUICK_NOTES + articleId, doc ? ({ doc, passage: { text, startOffset } } satisfies QuickNote) : undefined)
}

/** Its page goes, and nobody has saved it or given it up. */
export function leaveQuickNote(articleId: string): void {
  leavePlace(QUICK_NOTES + articleId)
}

/** Those that were left so, or that a crash has cut off, go on in the drafts of their articles. */
export async function takeUpQuickNotes(): Promise<void> {
  for (const { id, place, value } of await takeTexts(QUICK_NOTES)) {
    const { doc, passage } = value as QuickNote
    await addToNoteDraft({ articleId: place.slice(QUICK_NOTES.length), ...passage }, doc)
    await forgetText(id)
  }
}

/** A quick note goes on in the article's draft, below what that holds, and brings its passage. */
export function addToNoteDraft({ articleId, text, startOffset }: ArticlePassage, added: NoteDoc): Promise<void> {
  return editText<NoteDraft>(NOTE_DRAFTS + articleId, (draft = EMPTY) => {
    const content = isNoteDocEmpty(draft.doc) ? [] : (draft.doc.content ?? [])
    const doc = { ...draft.doc, content: [...content, ...(added.content ?? [])] }
    return { ...draft, doc, passage: { text, startOffset } }
  })
}
