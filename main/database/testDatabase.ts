// A database for tests: in memory, with the program's real schema and settings.

import BetterSqlite3, { type Database } from 'better-sqlite3'
import { migrateDatabase } from './migrate'

export function openTestDatabase(): Database {
  const db = new BetterSqlite3(':memory:')
  db.pragma('foreign_keys = ON')
  migrateDatabase(db)
  return db
}
