// The full-text row of each note outside the trash. Whoever writes a note brings it up to date in the same transaction.

import type { Database } from 'better-sqlite3'
import { stripMarkdown } from '../../shared/base/markdown'
import { noteDocToPlainText, parseNoteDoc } from '../../shared/notes/noteDocument'
import type { WholeNote } from '../../shared/notes/notes'
import { prepareOnce } from '../base/sql'
import { getNote } from './noteRows'

/** A note in the trash has no row. */
export function reindexNote(db: Database, noteId: string): void {
  const note = getNote(db, noteId)
  removeNoteFromIndex(db, noteId)
  if (note.isDeleted) return
  const body = [note.anchorText, readPlainText(note)].filter(Boolean).join('\n')
  const insert = prepareOnce(db, 'INSERT INTO notes_fts (note_id, title, body, tags) VALUES (?, ?, ?, ?)')
  const { lastInsertRowid } = insert.run(noteId, note.title, body, note.tags.join(' '))
  prepareOnce(db, 'UPDATE notes SET index_row = ? WHERE id = ?').run(lastInsertRowid, noteId)
}

export function removeNoteFromIndex(db: Database, noteId: string): void {
  // Another note may have got the number since.
  prepareOnce(
    db,
    'DELETE FROM notes_fts WHERE rowid = (SELECT index_row FROM notes WHERE id = @noteId) AND note_id = @noteId',
  ).run({ noteId })
}

function readPlainText(note: WholeNote): string {
  try {
    const document = parseNoteDoc(note.contentRich)
    if (document) return noteDocToPlainText(document)
  } catch {
    // A file can hold a document that is nested too deeply to be read.
  }
  return stripMarkdown(note.content)
}
