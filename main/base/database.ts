// The one connection to the database, which the whole main process shares.

import type { Database } from 'better-sqlite3'

let open: (() => Database) | null = null
let connection: Database | null = null

/** Start-up says how the file is opened and brought up to date. */
export function setDatabaseOpener(opener: () => Database): void {
  open = opener
}

/** The first call opens the file; it throws what SQLite throws, and the next call tries anew. Ask at every use: after a
 *  restore the connection is another one. */
export function getDatabase(): Database {
  if (!open) throw new Error('The database has no opener yet')
  connection ??= open()
  return connection
}

export function closeDatabase(): void {
  connection?.close()
  connection = null
}
