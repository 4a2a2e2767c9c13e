// Full-text tables of early versions split texts into words and find nothing inside continuous Chinese text. They are
// made anew with the trigram tokenizer.

import type { Database } from 'better-sqlite3'
import { forgetDeletedWords, joinTextList } from '../base/sql'
import { indexStoredArticles } from '../library/articleIndex'
import { createSearchTables } from './schema'

/** In one transaction: a table that was made anew and only half filled would pass for finished at the next start. */
export function rebuildFtsTablesIfLegacy(db: Database): void {
  const findLegacy = db.prepare("SELECT 1 FROM sqlite_master WHERE name = ? AND sql NOT LIKE '%trigram%'")
  const legacyTables = Object.entries(REFILL).filter(([table]) => findLegacy.get(table))
  if (legacyTables.length === 0) return
  db.transaction(() => {
    for (const [table] of legacyTables) db.exec(`DROP TABLE ${table}`)
    createSearchTables(db)
    for (const [, refill] of legacyTables) refill(db)
    numberIndexRows(db)
  }).immediate()
}

/** Tells each note and case reference which row of the index is its own: of several the last. */
export function numberIndexRows(db: Database): void {
  db.exec(`
    UPDATE notes SET index_row = found.number
    FROM (SELECT max(rowid) AS number, note_id FROM notes_fts GROUP BY note_id) AS found WHERE id = found.note_id;
    UPDATE case_references SET index_row = found.number
    FROM (SELECT max(rowid) AS number, case_reference_id FROM case_references_fts GROUP BY case_reference_id) AS found
    WHERE id = case_reference_id`)
}

/** An earlier version of the program that has had the library in hand since numbers no rows: they would stay for good, with
 *  words that the user has changed or deleted. */
export function mendIndexRows(db: Database): void {
  // Numbers alone: each start would else read all notes from the disk.
  db.exec('CREATE INDEX IF NOT EXISTS idx_notes_index_row ON notes(index_row) WHERE is_deleted = 0')
  const findStray = db.prepare(`
    SELECT 1 FROM (SELECT id FROM notes_fts_docsize EXCEPT SELECT index_row FROM notes WHERE is_deleted = 0)
    UNION ALL SELECT 1 FROM (SELECT id FROM case_references_fts_docsize EXCEPT SELECT index_row FROM case_references)`)
  if (!findStray.get()) return
  db.transaction(() => {
    numberIndexRows(db)
    db.exec(`
      DELETE FROM notes_fts WHERE rowid IS NOT (SELECT index_row FROM notes WHERE id = note_id AND is_deleted = 0);
      DELETE FROM case_references_fts
      WHERE rowid IS NOT (SELECT index_row FROM case_references WHERE id = case_reference_id)`)
    forgetDeletedWords(db, 'notes_fts')
    forgetDeletedWords(db, 'case_references_fts')
  }).immediate()
}

const REFILL = {
  articles_fts: refillArticles,
  notes_fts: refillNotes,
  case_references_fts: refillCaseReferences,
}

function refillArticles(db: Database): void {
  const lawIds = db.prepare<[], string>('SELECT id FROM laws').pluck().all()
  for (const lawId of lawIds) indexStoredArticles(db, 'articles.law_id = ?', lawId)
}

/** With the note's Markdown; its next save indexes the document's plain text. */
function refillNotes(db: Database): void {
  db.exec(`
    INSERT INTO notes_fts (note_id, title, body, tags)
    SELECT id, title, concat_ws(char(10), NULLIF(anchor_text, ''), NULLIF(content, '')), COALESCE((
      SELECT group_concat(name, ' ' ORDER BY name) FROM note_tags JOIN tags ON tags.id = tag_id WHERE note_id = notes.id
    ), '')
    FROM notes WHERE is_deleted = 0`)
}

function refillCaseReferences(db: Database): void {
  db.exec(`
    INSERT INTO case_references_fts (case_reference_id, note_id, title, case_number, court, body, tags)
    SELECT id, note_id, title, case_number, court,
      concat_ws(char(10), NULLIF(source, ''), NULLIF(relevance, ''), NULLIF(summary, ''), NULLIF(quote, '')),
      ${joinTextList('tags_json')}
    FROM case_references WHERE note_id IN (SELECT id FROM notes WHERE is_deleted = 0)`)
}
