// The way into the database of what is being written on a note.

import { isNoteDocEmpty } from '../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../shared/notes/noteMarkdown'
import type { WholeNote } from '../../shared/notes/notes'
import { saveRescued } from '../base/autosave'
import { splitCommaList } from '../ui/text'
import type { NoteText } from './editor/NoteFields'

export type NoteEdit = NoteText & {
  /** The `updatedAt` of the text that the user began from. */
  basedOn: string
}

const KEY_PREFIX = 'note-'
export const noteEditKey = (noteId: string) => KEY_PREFIX + noteId

/** A note without text and images keeps what it held last, and the answer is null. `articleIds` counts only for a note that was
 *  deleted for good meanwhile: with the words it becomes a new one. */
export async function saveNoteEdit(noteId: string, edit: NoteEdit, articleIds: string[]): Promise<WholeNote | null> {
  const { title, tags, doc, basedOn } = edit
  if (isNoteDocEmpty(doc)) return null
  const input = {
    title,
    content: noteDocToMarkdown(doc),
    contentRich: JSON.stringify(doc),
    tags: splitCommaList(tags),
    articleIds,
  }
  return kestrane.updateNote(noteId, input, basedOn)
}

/** What was written before the program was closed while locked, so that no search, export or backup lacks it. */
export function saveRescuedNotes(): void {
  saveRescued<NoteEdit>(KEY_PREFIX, (key) => (edit) => saveNoteEdit(key.slice(KEY_PREFIX.length), edit, []))
}
