import { useRef } from 'react'
import type { Note, WholeNote } from '../../../shared/notes/notes'
import { hasUnsaved, useAutosave } from '../../base/autosave'
import type { NoteChange } from '../changedNotes'
import { type NoteEdit, noteEditKey, saveNoteEdit } from '../saveNoteEdit'

/** What is being written on a note. */
export function useNoteEdit({ id, linkedArticleIds }: Note, onChanged: NoteChange) {
  const key = noteEditKey(id)
  /** The user goes on from what he has saved himself. */
  const ownSave = useRef<string | null>(null)
  const withOwnSave = (edit: NoteEdit) => ({ ...edit, basedOn: ownSave.current ?? edit.basedOn })
  const begin = () => {
    ownSave.current = null
  }

  const { type, ...autosave } = useAutosave<NoteEdit>(key, async (edit) => {
    const saved = await saveNoteEdit(id, withOwnSave(edit), linkedArticleIds)
    if (!saved) return
    ownSave.current = saved.updatedAt
    onChanged(id, saved)
  })

  /** The note as another window or computer has left it since; null as long as something typed here isn't stored. */
  async function readNewer(edit: NoteEdit): Promise<WholeNote | null> {
    const readBase = () => (hasUnsaved(key) ? null : withOwnSave(edit).basedOn)
    const base = readBase()
    if (!base) return null
    const stored = await kestrane.getNote(id)
    // The user may have written on meanwhile.
    if (readBase() !== base || stored.updatedAt === base) return null
    begin()
    return stored
  }
  return { ...autosave, type: (edit: NoteEdit) => type(withOwnSave(edit)), begin, readNewer }
}
