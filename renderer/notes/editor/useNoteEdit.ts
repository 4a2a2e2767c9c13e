// What is being written on a note, and its way into the database.

import { useRef } from 'react'
import { isNoteDocEmpty } from '../../../shared/notes/noteDocument'
import { noteDocToMarkdown } from '../../../shared/notes/noteMarkdown'
import type { Note, WholeNote } from '../../../shared/notes/notes'
import { hasUnsaved, useAutosave } from '../../base/autosave'
import { useAppStore } from '../../base/store'
import { splitCommaList } from '../../ui/text'
import { toast } from '../../ui/toast'
import type { NoteChange } from '../changedNotes'
import type { NoteText } from './NoteFields'

export type NoteEdit = NoteText & {
  /** The `updatedAt` of the text that the user began from. */
  basedOn: string
}

export function useNoteEdit(note: Note, onChanged: NoteChange) {
  const key = `note-${note.id}`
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
    const { otherVersion, ...saved } = await update(base.linkedArticleIds).catch(async (error: unknown) => {
      // An article that was deleted meanwhile can't be linked any more.
      const { linkedArticleIds } = await kestrane.getNote(note.id)
      if (linkedArticleIds.join() === base.linkedArticleIds.join()) throw error
      return update(linkedArticleIds)
    })
    lastSaved.current = saved
    ownSave.current = saved.updatedAt
    onChanged(note.id, saved)
    if (otherVersion !== undefined) tellOtherVersion(otherVersion)
  }

  /** The note as it is stored when writing begins: its star and links may be newer than the page's. */
  function begin(stored: Note) {
    lastSaved.current = stored
    ownSave.current = null
  }

  /** The note as another window or computer has left it since; null as long as something typed here isn't stored. */
  async function readNewer({ basedOn }: NoteEdit): Promise<WholeNote | null> {
    const readBase = () => (hasUnsaved(key) ? null : (ownSave.current ?? basedOn))
    const base = readBase()
    if (!base) return null
    const stored = await kestrane.getNote(note.id)
    // The user may have written on meanwhile.
    if (readBase() !== base || stored.updatedAt === base) return null
    begin(stored)
    return stored
  }
  return { ...useAutosave<NoteEdit>(key, write), begin, readNewer }
}

const OTHER_VERSION_MS = 15_000

function tellOtherVersion(title: string): void {
  toast(`你写的时候，这条笔记在别处也改过。那一版没有丢，另存为笔记「${title}」。`, { duration: OTHER_VERSION_MS })
  // Lists of this window lack it.
  useAppStore.getState().markDataChanged()
}
