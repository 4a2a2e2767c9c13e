// The full-text row of each note outside the trash. Whoever writes a note brings it up to date in the same transaction; after
// an import of thousands the rows follow in portions.

import type { Database } from 'better-sqlite3'
import { stripMarkdown } from '../../shared/base/markdown'
import { noteDocToPlainText, parseNoteDoc } from '../../shared/notes/noteDocument'
import type { WholeNote } from '../../shared/notes/notes'
import { prepareOnce } from '../base/sql'
import { reindexCaseReferencesOfNote } from './caseReferences'
import { getNote } from './noteRows'

/** Notes that are indexed in one go. */
const NOTES_A_TURN = 50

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

/** Runs in the transaction that writes the note. Should the program end before its turn, the next start indexes it. */
export function indexNoteLater(db: Database, noteId: string): void {
  prepareOnce(db, 'INSERT OR IGNORE INTO notes_to_index (note_id) VALUES (?)').run(noteId)
}

/** Indexes some of the notes that wait for it, with their case references. False when none did. */
export function indexWaitingNotes(db: Database): boolean {
  const noteIds = db.prepare<[], string>(`SELECT note_id FROM notes_to_index LIMIT ${NOTES_A_TURN}`).pluck().all()
  if (noteIds.length === 0) return false
  db.transaction(() => {
    for (const noteId of noteIds) {
      reindexNote(db, noteId)
      reindexCaseReferencesOfNote(db, noteId)
      prepareOnce(db, 'DELETE FROM notes_to_index WHERE note_id = ?').run(noteId)
    }
  })()
  return true
}

function readPlainText(note: WholeNote): string {
  const document = parseNoteDoc(note.contentRich)
  return document ? noteDocToPlainText(document) : stripMarkdown(note.content)
}
