// Brings a database file of any age up to the current schema, at every open. Each step looks at what is there, so an
// interrupted upgrade is completed at the next start. The only number stored is for older programs, which must keep off.

import type { Database } from 'better-sqlite3'
import { markdownToNoteDoc, parseNoteDoc } from '../../shared/notes/noteDocument'
import { ensureAgentTables } from '../audit/auditTables'
import { followEarlierUpdates } from '../corpus/earlierMoves'
import { completeImports } from '../notes/importNotesFile'
import { createTables } from './schema'
import { mendIndexRows, numberIndexRows, rebuildFtsTablesIfLegacy } from './searchUpgrade'

/** Raise it with a change that an older program would spoil, such as a new column that it leaves empty. */
const LIBRARY_FORMAT = 1

/** Its message is for the user. */
export class NewerLibraryError extends Error {
  constructor() {
    super('更新版本的Kestrane用过这个数据库，现在这个版本会把它写坏，所以没有打开。请安装最新版本；数据没有变化。')
  }
}

/** Before anything writes to the file. */
export function refuseNewerLibrary(db: Database): void {
  if (readFormat(db) > LIBRARY_FORMAT) throw new NewerLibraryError()
}

const readFormat = (db: Database) => Number(db.pragma('user_version', { simple: true }))

export function migrateDatabase(db: Database): void {
  // First: from here on the file is no longer what an older program knows.
  if (readFormat(db) < LIBRARY_FORMAT) db.pragma(`user_version = ${LIBRARY_FORMAT}`)
  createTables(db)
  addMissingColumns(db)
  rebuildFtsTablesIfLegacy(db)
  mendIndexRows(db)
  backfillNoteDocs(db)
  completeImports(db)
  ensureAgentTables(db)
}

/** Columns that came after their table, in the order in which they stand behind it. */
export const ADDED_COLUMNS = {
  notes: {
    anchor_start_offset: 'INTEGER',
    archived_links_json: "TEXT NOT NULL DEFAULT '[]'",
    content_rich: 'TEXT',
    index_row: 'INTEGER',
  },
  laws: {
    is_deleted: 'INTEGER NOT NULL DEFAULT 0',
    origin: "TEXT NOT NULL DEFAULT 'seed'",
    region: "TEXT NOT NULL DEFAULT ''",
    data_date: "TEXT NOT NULL DEFAULT ''",
  },
  article_relations: { anchor_text: 'TEXT', anchor_start_offset: 'INTEGER' },
  articles: { is_user_modified: 'INTEGER NOT NULL DEFAULT 0' },
  case_references: { index_row: 'INTEGER' },
  guiding_case_article_links: { has_old_number: 'INTEGER NOT NULL DEFAULT 0' },
  gazette_case_article_links: { has_old_number: 'INTEGER NOT NULL DEFAULT 0' },
  folder_dirs: { unread_folders: 'INTEGER NOT NULL DEFAULT 0' },
  folder_events: { deleted_rules: "TEXT NOT NULL DEFAULT ''", interruptions: "TEXT NOT NULL DEFAULT ''" },
  folder_files: { is_gone: 'INTEGER NOT NULL DEFAULT 0' },
}

/** Looks again under the write lock: two processes may open a new file at the same moment. */
function addMissingColumns(db: Database): void {
  if (findMissingColumns(db).length === 0) return
  db.transaction(() => {
    const missing = findMissingColumns(db)
    for (const column of missing) db.exec(`ALTER TABLE ${column}`)
    numberIndexRows(db)
    // Since it is there, what hangs on an article follows each update of its law.
    if (missing.some((column) => column.startsWith('laws ADD COLUMN data_date'))) followEarlierUpdates(db)
  }).immediate()
}

function findMissingColumns(db: Database): string[] {
  const readColumns = db.prepare<[string], string>('SELECT name FROM pragma_table_info(?)').pluck()
  return Object.entries(ADDED_COLUMNS).flatMap(([table, columns]) => {
    const present = readColumns.all(table)
    const missing = Object.entries(columns).filter(([name]) => !present.includes(name))
    return missing.map(([name, definition]) => `${table} ADD COLUMN ${name} ${definition}`)
  })
}

const HAS_OLD_DOCUMENT = `(content_rich IS NULL OR content_rich LIKE '%noteUnderline%')`

/** Writes the document alone, and not the note's time of change: this is no edit by the user. */
function backfillNoteDocs(db: Database): void {
  // Holds next to no note. Without it each start would read them all, and a hard disk takes seconds for that.
  db.exec(`CREATE INDEX IF NOT EXISTS idx_notes_old_document ON notes(id) WHERE ${HAS_OLD_DOCUMENT}`)
  const notes = db.prepare<[], { id: string; content: string; stored: string | null }>(
    `SELECT id, content, content_rich AS stored FROM notes WHERE ${HAS_OLD_DOCUMENT}`,
  )
  const write = db.prepare('UPDATE notes SET content_rich = ? WHERE id = ?')
  db.transaction(() => {
    for (const { id, content, stored } of notes.all()) {
      // Reading a document gives its old underline mark the present name.
      const document = stored === null ? markdownToNoteDoc(content) : parseNoteDoc(stored)
      if (document && JSON.stringify(document) !== stored) write.run(JSON.stringify(document), id)
    }
  })()
}
