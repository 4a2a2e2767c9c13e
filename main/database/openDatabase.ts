// Where the one database file lies, and how it is opened.

import fs from 'node:fs'
import path from 'node:path'
import BetterSqlite3, { type Database } from 'better-sqlite3'
import { app } from 'electron'
import { REMOVE_PATIENTLY } from '../base/heldFiles'
import { makePrivate } from '../base/privateFile'
import { copyFileAtomically, removeForgottenCopies } from './copyFileAtomically'
import { migrateDatabase, refuseNewerLibrary } from './migrate'

const FILE_NAME = 'kestrane.db'

/** On Windows a virus scanner can hold the freshly copied seed database locked for many seconds. */
const BUSY_TIMEOUT_MS = 15_000

export function getDatabasePath(): string {
  if (process.env.KESTRANE_DB_PATH) return process.env.KESTRANE_DB_PATH
  if (!app.isPackaged) return path.resolve(__dirname, '../../data/app', FILE_NAME)
  return path.join(app.getPath('userData'), FILE_NAME)
}

/** Brings the file up to date too; throws what SQLite throws. */
export function openDatabase(): Database {
  const file = getDatabasePath()
  fs.mkdirSync(path.dirname(file), { recursive: true })
  if (app.isPackaged) placeSeedDatabase(file)
  makePrivate(file)
  const db = new BetterSqlite3(file, { timeout: BUSY_TIMEOUT_MS })
  try {
    refuseNewerLibrary(db)
    db.pragma('journal_mode = WAL')
    db.pragma('synchronous = FULL') // A saved deadline outlives a power cut too.
    db.pragma('foreign_keys = ON')
    db.pragma('secure_delete = ON') // What the user deletes for good can't be read from the file.
    migrateDatabase(db)
    return db
  } catch (error) {
    db.close()
    throw error
  }
}

/** At the first start. Without a seed database the program begins with an empty one. */
function placeSeedDatabase(file: string): void {
  // Looked for before the file itself: once another process has placed the file, its side files are in use.
  const sideFiles = [`${file}-wal`, `${file}-shm`].filter((sideFile) => fs.existsSync(sideFile))
  const seed = path.join(process.resourcesPath, FILE_NAME)
  try {
    removeForgottenCopies(file)
    if (fs.existsSync(file) || !fs.existsSync(seed)) return
    // SQLite would replay what a lost database left behind over the seed.
    for (const sideFile of sideFiles) fs.rmSync(sideFile, REMOVE_PATIENTLY)
    copyFileAtomically(seed, file)
  } catch (error) {
    console.error('The seed database could not be copied:', error)
  }
}
