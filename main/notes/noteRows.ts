// Reads notes as they cross the bridge, whole with their tags and links, in one query however many there are.

import type { Database } from 'better-sqlite3'
import type { Note, WholeNote } from '../../shared/notes/notes'
import { parseTextList, prepareOnce } from '../base/sql'
import { parseArchivedLinks } from './archivedLinks'

/** `clause` is fixed SQL that goes on after "FROM notes": joins, condition, order, limit. Values are bound. */
export function queryNotes(db: Database, clause: string, ...values: unknown[]): Note[] {
  const rows = db.prepare<unknown[], NoteRow>(`SELECT ${NOTE_COLUMNS} FROM notes ${clause}`).all(...values)
  return rows.map(toNote)
}

/** The same with only the beginning of each text, for lists of all notes. */
export function queryNoteBeginnings(db: Database, clause: string, ...values: unknown[]): Note[] {
  const columns = NOTE_COLUMNS.replace('notes.content', `substr(notes.content, 1, ${LIST_TEXT_LENGTH}) AS content`)
  return prepareOnce<unknown[], NoteRow>(db, `SELECT ${columns} FROM notes ${clause}`)
    .all(...values)
    .map(toNote)
}

/** The same with the editor's documents. */
export function queryWholeNotes(db: Database, clause: string, ...values: unknown[]): WholeNote[] {
  const sql = `SELECT ${NOTE_COLUMNS}, notes.content_rich AS contentRich FROM notes ${clause}`
  const rows = prepareOnce<unknown[], NoteRow & Pick<WholeNote, 'contentRich'>>(db, sql).all(...values)
  return rows.map((row) => ({ ...toNote(row), contentRich: row.contentRich }))
}

/** Finds a note in the trash too. Throws for an unknown id. */
export function getNote(db: Database, noteId: string): WholeNote {
  const [note] = queryWholeNotes(db, 'WHERE notes.id = ?', noteId)
  if (!note) throw new Error(`Note not found: ${noteId}`)
  return note
}

/** More than the two lines that a list shows, marks and images aside. */
const LIST_TEXT_LENGTH = 120

const NOTE_COLUMNS = `
  notes.id, notes.title, notes.content, notes.anchor_text AS anchorText,
    notes.anchor_start_offset AS anchorStartOffset, notes.archived_links_json AS archivedLinksJson,
    notes.is_starred AS isStarred, notes.is_deleted AS isDeleted, notes.created_at AS createdAt,
    notes.updated_at AS updatedAt,
    (SELECT json_group_array(name ORDER BY name) FROM note_tags JOIN tags ON tags.id = tag_id
      WHERE note_tags.note_id = notes.id) AS tagsJson,
    (SELECT json_group_array(article_id ORDER BY article_id) FROM note_article_links
      WHERE note_article_links.note_id = notes.id) AS linkedArticleIdsJson`

type NoteRow = Omit<Note, 'tags' | 'linkedArticleIds' | 'archivedLinks' | 'isStarred' | 'isDeleted'> & {
  tagsJson: string
  linkedArticleIdsJson: string
  archivedLinksJson: string
  isStarred: 0 | 1
  isDeleted: 0 | 1
}

function toNote({ tagsJson, linkedArticleIdsJson, archivedLinksJson, ...row }: NoteRow): Note {
  return {
    ...row,
    tags: parseTextList(tagsJson),
    linkedArticleIds: parseTextList(linkedArticleIdsJson),
    archivedLinks: parseArchivedLinks(archivedLinksJson),
    isStarred: row.isStarred === 1,
    isDeleted: row.isDeleted === 1,
  }
}
