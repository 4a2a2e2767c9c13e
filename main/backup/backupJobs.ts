// What backups do beside the main process: a copy of the open database, and the test of a chosen one.

import fs from 'node:fs'
import BetterSqlite3 from 'better-sqlite3'
import { makePrivate } from '../base/privateFile'
import { migrateDatabase } from '../database/migrate'
import { createNote } from '../notes/notes'

const PAGES_PER_STEP = 4096
const TABLES = ['laws', 'articles', 'notes']

export const backupJobs = { copyDatabase, prepareRestore }

/** A consistent copy, whatever is written meanwhile. */
async function copyDatabase({ source, target }: { source: string; target: string }): Promise<void> {
  const db = new BetterSqlite3(source, { readonly: true, fileMustExist: true })
  try {
    // All of it is read as of one moment. Otherwise each write of the program would start the copy anew.
    db.exec('BEGIN')
    db.prepare('SELECT count(*) FROM sqlite_schema').get()
    makePrivate(target)
    await db.backup(target, { progress: () => PAGES_PER_STEP })
  } finally {
    db.close()
  }
  syncFile(target)
}

/**
 * Tests a copy of the chosen file and brings it up to date, so that it can take the place of the library as it lies.
 * "foreign" is a sound database that is no library of this program. Throws for a damaged one.
 */
function prepareRestore({ file }: { file: string }): 'ready' | 'foreign' {
  const db = new BetterSqlite3(file, { fileMustExist: true })
  try {
    // What a crashed machine left in the log beside it comes in.
    db.pragma('journal_mode = DELETE')
    const verdict = db.pragma('quick_check(1)', { simple: true })
    if (verdict !== 'ok') throw new Error(`Damaged database: ${verdict}`)
    const tables = db.prepare<[], string>(`SELECT name FROM sqlite_schema WHERE type = 'table'`).pluck().all()
    if (!TABLES.every((table) => tables.includes(table))) return 'foreign'
    dropForeignCode(db)
    db.pragma('foreign_keys = ON')
    migrateDatabase(db)
    tryToWrite(db)
  } finally {
    db.close()
  }
  syncFile(file)
  return 'ready'
}

/** A library has neither triggers nor views: what a chosen file holds of them would run with every change. */
function dropForeignCode(db: BetterSqlite3.Database): void {
  const found = db
    .prepare<[], { type: string; name: string }>(
      `SELECT type, name FROM sqlite_schema WHERE type IN ('trigger', 'view')`,
    )
    .all()
  // A view takes its triggers along.
  for (const { type, name } of found) db.exec(`DROP ${type} IF EXISTS "${name.replaceAll('"', '""')}"`)
}

/** The library of a newer program may ask for values that this one doesn't know. */
function tryToWrite(db: BetterSqlite3.Database): void {
  db.exec('BEGIN')
  try {
    createNote(db, { title: '', content: '试写', tags: [], articleIds: [] })
  } finally {
    db.exec('ROLLBACK')
  }
}

function syncFile(file: string): void {
  const descriptor = fs.openSync(file, 'r+')
  try {
    fs.fsyncSync(descriptor)
  } finally {
    fs.closeSync(descriptor)
  }
}
