// What backups do beside the main process: a copy of the open database, and the tests that tell whether a file can be restored.

import fs from 'node:fs'
import BetterSqlite3 from 'better-sqlite3'
import type { LibraryContent } from '../../shared/backup/operations'
import { REMOVE_PATIENTLY } from '../base/heldFiles'
import { makePrivate } from '../base/privateFile'
import { isDamage } from '../base/storageTrouble'
import { migrateDatabase, NewerLibraryError, refuseNewerLibrary } from '../database/migrate'
import { listBoundPaths, setForeignHostsAside } from '../folders/directories'
import { createNote } from '../notes/notes'

const PAGES_PER_STEP = 4096
const TABLES = ['laws', 'articles', 'notes']

export const backupJobs = { copyDatabase, examineCopy, prepareRestore }

/** A consistent copy, whatever is written meanwhile. Null when the database is damaged, and the copy with it. */
async function copyDatabase({ source, target }: { source: string; target: string }): Promise<LibraryContent | null> {
  const db = new BetterSqlite3(source, { readonly: true, fileMustExist: true })
  try {
    // All of it is read as of one moment. Otherwise each write of the program would start the copy anew.
    db.exec('BEGIN')
    db.prepare('SELECT count(*) FROM sqlite_schema').get()
    makePrivate(target)
    await db.backup(target, { progress: () => PAGES_PER_STEP })
  } catch (error) {
    if (isDamage(error)) return null
    throw error
  } finally {
    db.close()
  }
  const content = examineFile(target, (copy) => {
    // It then needs no files beside it, and can be read where nothing can be written.
    copy.pragma('journal_mode = DELETE')
  })
  syncFile(target)
  return content
}

/** What the copy brings back. Null when it can't be restored: damaged, cut off, or no library of this program. */
function examineCopy({ file }: { file: string }): LibraryContent | null {
  // SQLite leaves these beside a copy that was opened for reading alone.
  const sideFiles = [`${file}-wal`, `${file}-shm`].filter((sideFile) => !fs.existsSync(sideFile))
  try {
    return examineFile(file, () => {}, { readonly: true })
  } finally {
    for (const sideFile of sideFiles) fs.rmSync(sideFile, REMOVE_PATIENTLY)
  }
}

function examineFile(
  file: string,
  prepare: (db: BetterSqlite3.Database) => void,
  options: BetterSqlite3.Options = {},
): LibraryContent | null {
  const db = new BetterSqlite3(file, { ...options, fileMustExist: true })
  try {
    prepare(db)
    refuseNewerLibrary(db)
    return readContent(db)
  } catch (error) {
    if (isDamage(error) || error instanceof NewerLibraryError) return null
    throw error
  } finally {
    db.close()
  }
}

/** Null for a sound database that is no library of this program. Throws for a damaged one. */
function readContent(db: BetterSqlite3.Database): LibraryContent | null {
  const verdict = db.pragma('quick_check(1)', { simple: true })
  if (verdict !== 'ok') throw new DamagedError(`Damaged database: ${verdict}`)
  const tables = db.prepare<[], string>(`SELECT name FROM sqlite_schema WHERE type = 'table'`).pluck().all()
  if (!TABLES.every((table) => tables.includes(table))) return null
  const count = (table: string) =>
    tables.includes(table) ? Number(db.prepare(`SELECT count(*) FROM ${table}`).pluck().get()) : 0
  return { noteCount: count('notes'), folderCount: count('folders'), recordCount: count('ai_records') }
}

/** As SQLite reports what it stumbles over itself. */
class DamagedError extends Error {
  readonly code = 'SQLITE_CORRUPT'
}

/**
 * Tests a copy of the chosen file and brings it up to date, so that it can take the place of the library as it lies.
 * "foreign" is a sound database that is no library of this program. Throws for a damaged one.
 */
function prepareRestore({ file, present }: { file: string; present: string }): 'ready' | 'foreign' {
  const db = new BetterSqlite3(file, { fileMustExist: true })
  try {
    // What a crashed machine left in the log beside it comes in.
    db.pragma('journal_mode = DELETE')
    if (!readContent(db)) return 'foreign'
    refuseNewerLibrary(db)
    dropForeignCode(db)
    db.pragma('foreign_keys = ON')
    migrateDatabase(db)
    setForeignHostsAside(db, readBoundPaths(present))
    tryToWrite(db)
  } finally {
    db.close()
  }
  syncFile(file)
  return 'ready'
}

/** None when the library doesn't open. */
function readBoundPaths(library: string): string[] {
  try {
    const db = new BetterSqlite3(library, { readonly: true, fileMustExist: true })
    try {
      return listBoundPaths(db, null)
    } finally {
      db.close()
    }
  } catch {
    return []
  }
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

/** A foreign or half-made library may ask for values that this program doesn't know. */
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
