// What is being written on a note, and its way into the database.

import { useRef } from 'react'
import { isNoteDocEmpty } from '../../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../../shared/notes/noteMarkdown'
import type { Note } from '../../../shared/notes/notes'
import { useAutosave } from '../../base/autosave'
import { splitCommaList } from '../../ui/text'
import type { NoteChange } from '../changedNotes'
import type { NoteText } from './NoteFields'

export type NoteEdit = NoteText & {
  /** The `updatedAt` of the text that the user began from. */
  basedOn: string
}

export function useNoteEdit(note: Note, onChanged: NoteChange) {
  const lastSaved = useRef(note)
  const ownSave = useRef<string | null>(null)

  /** A note without text and images keeps what it held last. */
  async function write({ title, tags, doc, basedOn }: NoteEdit) {
    if (isNoteDocEmpty(doc)) return
    const base = lastSaved.current.updatedAt > note.updatedAt ? lastSaved.current : note
    const update = (articleIds: string[]) => {
      const input = {
        title,
        content: noteDocToMarkdown(doc),
        contentRich: JSON.stringify(doc),
        anchorText: base.anchorText,
        anchorStartOffset: base.anchorStartOffset,
        isStarred: base.isStarred,
        tags: splitCommaList(tags),
        articleIds,
      }
      return kestrane.updateNote(note.id, input, ownSave.current ?? basedOn)
    }
    const saved = await update(base.linkedArticleIds).catch(async (error: unknown) => {
      // An article that was deleted meanwhile can't be linked any more.
      const { linkedArticleIds } = await kestrane.getNote(note.id)
      if (linkedArticleIds.join() === base.linkedArticleIds.join()) throw error
      return update(linkedArticleIds)
    })
    lastSaved.current = saved
    ownSave.current = saved.updatedAt
    onChanged(note.id, saved)
  }
  return {
    ...useAutosave<NoteEdit>(`note-${note.id}`, write),
    /** The note as it is stored when writing begins: its star and links may be newer than the page's. */
    begin(stored: Note) {
      lastSaved.current = stored
      ownSave.current = null
    },
  }
}
