// A database for tests: in memory, with the program's real schema and settings.

import BetterSqlite3, { type Database } from 'better-sqlite3'
import { closeDatabase, setDatabaseOpener } from '../base/database'
import { migrateDatabase } from './migrate'

export function openTestDatabase(): Database {
  const db = new BetterSqlite3(':memory:')
  db.pragma('foreign_keys = ON')
  migrateDatabase(db)
  return db
}

/** The same as the program's open database, for handlers and whatever else asks for it. */
export function useTestDatabase(): Database {
  closeDatabase()
  const db = openTestDatabase()
  setDatabaseOpener(() => db)
  return db
}
