import { useRef } from 'react'
import type { Note, WholeNote } from '../../../shared/notes/notes'
import { hasUnsaved, useAutosave } from '../../base/autosave'
import { useAppStore } from '../../base/store'
import { isComposing } from '../../ui/composition'
import type { NoteChange } from '../changedNotes'
import { type NoteEdit, noteEditKey, saveNoteEdit } from '../saveNoteEdit'

/** What is being written on a note. */
export function useNoteEdit({ id, linkedArticleIds }: Note, onChanged: NoteChange) {
  const key = noteEditKey(id)
  /** The user goes on from what he has saved himself. */
  const ownSave = useRef<Pick<NoteEdit, 'basedOn' | 'base'> | null>(null)
  const withOwnSave = (edit: NoteEdit) => ({ ...edit, ...ownSave.current })
  const begin = () => {
    ownSave.current = null
  }

  async function write(edit: NoteEdit): Promise<void> {
    const saved = await saveNoteEdit(id, edit, linkedArticleIds)
    if (!saved) return
    const { title, tags, doc, basedOn } = edit
    // What another window has written in it is still to be shown here.
    ownSave.current = { basedOn: saved.isJoined ? basedOn : saved.updatedAt, base: { title, tags, doc } }
    onChanged(id, saved)
    if (saved.isJoined) setTimeout(useAppStore.getState().markDataChanged)
  }
  const { type, ...autosave } = useAutosave<NoteEdit>(key, write, (newer, { title, tags, doc }) => ({
    ...newer,
    base: { title, tags, doc },
  }))

  /** The note as another window or computer has left it since; null as long as something typed here isn't stored. */
  async function readNewer(edit: NoteEdit): Promise<WholeNote | null> {
    const readBase = () => (hasUnsaved(key) || isComposing() ? null : withOwnSave(edit).basedOn)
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
