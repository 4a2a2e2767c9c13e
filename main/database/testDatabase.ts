// A database for tests, with the program's real schema and settings. It lies in memory unless a job has to find it.

import BetterSqlite3, { type Database } from 'better-sqlite3'
import { closeDatabase, setDatabaseOpener } from '../base/database'
import { migrateDatabase } from './migrate'

export function openTestDatabase(file = ':memory:'): Database {
  const db = new BetterSqlite3(file)
  db.pragma('foreign_keys = ON')
  migrateDatabase(db)
  return db
}

/** The same as the program's open database, for handlers and whatever else asks for it. */
export function useTestDatabase(file?: string): Database {
  closeDatabase()
  const db = openTestDatabase(file)
  setDatabaseOpener(() => db)
  return db
}
