import fs from 'node:fs'
import path from 'node:path'
import BetterSqlite3, { type Database } from 'better-sqlite3'
import { expect, test } from 'vitest'
import { markdownToNoteDoc } from '../../shared/notes/noteDocument'
import { updateCaseReference } from '../notes/caseReferences'
import { deleteNote, updateNote } from '../notes/notes'
import { ADDED_COLUMNS, migrateDatabase } from './migrate'
import { createTables } from './schema'
import { openTestDatabase } from './testDatabase'

const TIMES = "'2024-01-01T00:00:00.000Z', '2024-01-01T00:00:00.000Z'"

/** As an early version left it: without the columns that came later, and searched word by word. */
function openOldDatabase(): Database {
  const db = new BetterSqlite3(':memory:')
  db.pragma('foreign_keys = ON')
  createTables(db)
  db.exec(`
    DROP TABLE articles_fts; DROP TABLE notes_fts; DROP TABLE case_references_fts;
    CREATE VIRTUAL TABLE articles_fts USING fts5(article_id UNINDEXED, law_id UNINDEXED, title, article_number, body);
    CREATE VIRTUAL TABLE notes_fts USING fts5(note_id UNINDEXED, title, body, tags);
    CREATE VIRTUAL TABLE case_references_fts USING fts5(
      case_reference_id UNINDEXED, note_id UNINDEXED, title, case_number, court, body, tags);
    ${dropAddedColumns()}

    INSERT INTO laws VALUES ('law', '', '租赁条例', '法律', '', '', '', 'effective', 2, 0, '');
    INSERT INTO articles VALUES
      ('law-0001', 'law', 1, '第一条', '["第一章 总则","第一节 目的"]', '为了规范租赁。', 'effective', 1),
      ('law-0002', 'law', 2, '第二条', '[]', '租期不得超过二十年。', 'effective', 2);
    INSERT INTO notes VALUES
      ('note', '笔记', '**要点**', '租赁', 0, 0, ${TIMES}), ('trashed', '旧笔记', '', NULL, 0, 1, ${TIMES});
    INSERT INTO tags VALUES ('1', '租期', ''), ('2', '合同', '');
    INSERT INTO note_tags VALUES ('note', '1'), ('note', '2');
    INSERT INTO case_references VALUES
      ('case', 'note', '某案', '某院', '一号', '', '公报', '', '要旨', '', '引文', '["租赁",3,"押金"]', ${TIMES}),
      ('damaged', 'note', '某案', '', '', '', '', '', '', '', '', '["租赁', ${TIMES}),
      ('object', 'note', '某案', '', '', '', '', '', '', '', '', '{"标签":"租赁"}', ${TIMES}),
      ('of trashed', 'trashed', '某案', '', '', '', '', '', '', '', '', '[]', ${TIMES})`)
  return db
}

function dropAddedColumns(): string {
  return Object.entries(ADDED_COLUMNS)
    .flatMap(([table, columns]) => Object.keys(columns).map((column) => `ALTER TABLE ${table} DROP COLUMN ${column};`))
    .join('\n')
}

function listColumns(db: Database): unknown[] {
  return db
    .prepare(`
      SELECT tables.name AS tableName, columns.* FROM sqlite_master AS tables, pragma_table_info(tables.name) AS columns
      WHERE tables.type = 'table' AND tables.name NOT LIKE '%fts%' ORDER BY tables.name, columns.name`)
    .all()
    .map((column) => ({ ...(column as object), cid: undefined }))
}

test('a file of the first release gets every column that a new file has', () => {
  const released = new BetterSqlite3(':memory:')
  released.exec(fs.readFileSync(path.join(import.meta.dirname, 'releasedSchema.sql'), 'utf8'))
  migrateDatabase(released)
  const advice =
    'A column written into schema.ts alone never reaches existing users: list it in ADDED_COLUMNS of migrate.ts.'
  expect(listColumns(released), advice).toEqual(listColumns(openTestDatabase()))
})

test('a second run changes nothing', () => {
  const db = openOldDatabase()
  migrateDatabase(db)
  const before = db.serialize()
  migrateDatabase(db)
  expect(db.serialize().equals(before)).toBe(true)
})

test('an old database gets the columns of a new one, and its laws count as preinstalled', () => {
  const db = openOldDatabase()
  migrateDatabase(db)
  expect(listColumns(db)).toEqual(listColumns(openTestDatabase()))
  expect(db.prepare('SELECT origin, region, is_deleted FROM laws').raw().all()).toEqual([['seed', '', 0]])
  expect(db.prepare('SELECT is_user_modified FROM articles').pluck().all()).toEqual([0, 0])
  expect(db.prepare('SELECT archived_links_json FROM notes').pluck().all()).toEqual(['[]', '[]'])
})

test('legacy full-text tables are made anew and filled from the live records', () => {
  const db = openOldDatabase()
  migrateDatabase(db)
  const readAll = (table: string) => db.prepare(`SELECT * FROM ${table} ORDER BY 1`).raw().all()
  expect(readAll('articles_fts')).toEqual([
    ['law-0001', 'law', '租赁条例 第一条 第一章 总则 第一节 目的', '1 第一条', '为了规范租赁。'],
    ['law-0002', 'law', '租赁条例 第二条 ', '2 第二条', '租期不得超过二十年。'],
  ])
  expect(readAll('notes_fts')).toEqual([['note', '笔记', '租赁\n**要点**', '合同 租期']])
  expect(readAll('case_references_fts')).toEqual([
    ['case', 'note', '某案', '一号', '某院', '公报\n要旨\n引文', '租赁 押金'],
    ['damaged', 'note', '某案', '', '', '', ''],
    ['object', 'note', '某案', '', '', '', ''],
  ])
  expect(db.prepare("SELECT article_id FROM articles_fts WHERE articles_fts MATCH '不得超'").pluck().all()).toEqual([
    'law-0002',
  ])
})

test('only legacy tables are made anew', () => {
  const db = openOldDatabase()
  migrateDatabase(db)
  db.exec(`
    DELETE FROM articles_fts; DELETE FROM case_references_fts;
    DROP TABLE notes_fts;
    CREATE VIRTUAL TABLE notes_fts USING fts5(note_id UNINDEXED, title, body, tags)`)
  migrateDatabase(db)
  const counts = ['articles_fts', 'notes_fts', 'case_references_fts'].map((table) =>
    db.prepare(`SELECT COUNT(*) FROM ${table}`).pluck().get(),
  )
  expect(counts).toEqual([0, 1, 0])
})

test('an interrupted rebuild is done whole at the next start', () => {
  const db = openOldDatabase()
  db.function('concat_ws', { varargs: true }, () => {
    throw new Error('interrupted')
  })
  expect(() => migrateDatabase(db)).toThrow('interrupted')
  const reopened = new BetterSqlite3(db.serialize())
  migrateDatabase(reopened)
  expect(reopened.prepare('SELECT note_id FROM notes_fts').pluck().all()).toEqual(['note'])
  expect(reopened.prepare('SELECT COUNT(*) FROM articles_fts').pluck().get()).toBe(2)
})

test.each([
  {
    why: 'from before the index was numbered',
    change: `
      DROP INDEX idx_notes_index_row;
      ALTER TABLE notes DROP COLUMN index_row; ALTER TABLE case_references DROP COLUMN index_row`,
  },
  {
    why: 'that an earlier version has changed since, as it has deleted others',
    change: `
      INSERT INTO notes_fts (note_id, title) VALUES ('note', '旧版本的标题'), ('gone', '删掉的标题');
      INSERT INTO case_references_fts (case_reference_id, title) VALUES ('case', '旧版本的标题'), ('gone', '删掉的标题')`,
  },
])('a note and its cases $why are found by their new words alone', ({ change }) => {
  const db = openOldDatabase()
  migrateDatabase(db)
  db.exec(change)
  migrateDatabase(db)
  updateNote(db, 'note', { title: '笔记', content: '押金的退还', tags: [], articleIds: [] })
  updateCaseReference(db, 'case', { noteId: 'note', title: '退租案', tags: [] })
  expect(db.prepare('SELECT note_id, body FROM notes_fts').raw().all()).toEqual([['note', '押金的退还']])
  const cases = db.prepare('SELECT case_reference_id, title FROM case_references_fts ORDER BY 1').raw().all()
  expect(cases).toEqual([
    ['case', '退租案'],
    ['damaged', '某案'],
    ['object', '某案'],
  ])
  deleteNote(db, 'note')
  expect(db.prepare('SELECT note_id FROM notes_fts UNION ALL SELECT note_id FROM case_references_fts').all()).toEqual(
    [],
  )
})

test('notes without a document get one from their Markdown, and old underlines are renamed', () => {
  const db = openTestDatabase()
  const documents = {
    missing: null,
    old: '{"type":"doc","content":[{"type":"text","text":"a","marks":[{"type":"noteUnderline"}]}]}',
    damaged: '{"type":"noteUnderline',
    mentioned: '{"type":"doc","content":[{"type":"text","text":"noteUnderline"}]}',
  }
  const insert = db.prepare(`
    INSERT INTO notes (id, title, content, content_rich, is_deleted, created_at, updated_at)
    VALUES (?, '', '**要点**', ?, 1, ${TIMES})`)
  for (const [id, document] of Object.entries(documents)) insert.run(id, document)
  migrateDatabase(db)
  const stored = Object.fromEntries(db.prepare<[], [string, string]>('SELECT id, content_rich FROM notes').raw().all())
  expect(stored).toEqual({
    ...documents,
    missing: JSON.stringify(markdownToNoteDoc('**要点**')),
    old: documents.old.replace('noteUnderline', 'underline'),
  })
})
