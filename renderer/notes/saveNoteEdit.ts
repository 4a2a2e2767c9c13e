// The way into the database of what is being written on a note.

import { isNoteDocEmpty } from '../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../shared/notes/noteMarkdown'
import type { EditedNote } from '../../shared/notes/notes'
import { saveRescued } from '../base/autosave'
import { useAppStore } from '../base/store'
import { splitCommaList } from '../ui/text'
import { toast } from '../ui/toast'
import type { NoteText } from './editor/NoteFields'

export type NoteEdit = NoteText & {
  /** The `updatedAt` of the text that the user began from, and that text. An earlier version has kept edits without it. */
  basedOn: string
  base?: NoteText
}

const KEY_PREFIX = 'note-'
export const noteEditKey = (noteId: string) => KEY_PREFIX + noteId

/** A note without text and images keeps what it held last, and the answer is null. `articleIds` counts only for a note that was
 *  deleted for good meanwhile: with the words it becomes a new one. */
export async function saveNoteEdit(noteId: string, edit: NoteEdit, articleIds: string[]): Promise<EditedNote | null> {
  const { title, tags, doc, basedOn, base } = edit
  if (isNoteDocEmpty(doc)) return null
  const input = {
    title,
    content: noteDocToMarkdown(doc),
    contentRich: JSON.stringify(doc),
    tags: splitCommaList(tags),
    articleIds,
  }
  const from = base && { title: base.title, tags: splitCommaList(base.tags), contentRich: JSON.stringify(base.doc) }
  const { otherVersion, ...saved } = await kestrane.updateNote(noteId, input, basedOn, from)
  if (otherVersion !== undefined) tellOtherVersion(otherVersion)
  return saved
}

const OTHER_VERSION_MS = 15_000

function tellOtherVersion(title: string): void {
  toast(`你写的时候，这条笔记在别处也改过。那一版没有丢，另存为笔记「${title}」。`, { duration: OTHER_VERSION_MS })
  // Lists of this window lack it.
  useAppStore.getState().markDataChanged()
}

/** What a lost window had no time to write, so that no search, export or backup lacks it. */
export function saveRescuedNotes(): Promise<void> {
  return saveRescued<NoteEdit>(KEY_PREFIX, (key) => (edit) => saveNoteEdit(key.slice(KEY_PREFIX.length), edit, []))
}
