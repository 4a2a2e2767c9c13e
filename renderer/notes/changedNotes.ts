import type { Note } from '../../shared/notes/notes'

/** What a card tells its host after a change of its own: the note as it is now, or null when it went to the trash. */
export type NoteChange = (noteId: string, note: Note | null) => void

/** The list with the change in it, so that nothing is read again. A note that comes back stands first. */
export function changedNotes(notes: Note[], noteId: string, note: Note | null): Note[] {
  if (!note) return notes.filter(({ id }) => id !== noteId)
  return notes.some(({ id }) => id === noteId) ? notes.map((old) => (old.id === noteId ? note : old)) : [note, ...notes]
}
