import { useRef } from 'react'
import type { Note } from '../../../shared/notes/notes'
import { useAutosave } from '../../base/autosave'
import type { NoteChange } from '../changedNotes'
import { type NoteEdit, noteEditKey, saveNoteEdit } from '../saveNoteEdit'

/** What is being written on a note. */
export function useNoteEdit({ id, linkedArticleIds }: Note, onChanged: NoteChange) {
  /** The user goes on from what he has saved himself. */
  const ownSave = useRef<string | null>(null)
  const withOwnSave = (edit: NoteEdit) => ({ ...edit, basedOn: ownSave.current ?? edit.basedOn })

  const { type, ...autosave } = useAutosave<NoteEdit>(noteEditKey(id), async (edit) => {
    const saved = await saveNoteEdit(id, withOwnSave(edit), linkedArticleIds)
    if (!saved) return
    ownSave.current = saved.updatedAt
    onChanged(id, saved)
  })
  return {
    ...autosave,
    type: (edit: NoteEdit) => type(withOwnSave(edit)),
    begin() {
      ownSave.current = null
    },
  }
}
