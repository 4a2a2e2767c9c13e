// The one connection to the database, which the whole main process shares.

import type { Database } from 'better-sqlite3'

let open: (() => Database) | null = null
let connection: Database | null = null
let isReplaced = false

/** Start-up says how the file is opened and brought up to date. */
export function setDatabaseOpener(opener: () => Database): void {
  open = opener
}

/** The first call opens the file; it throws what SQLite throws, and the next call tries anew. Ask at every use: after a
 *  restore the connection is another one. */
export function getDatabase(): Database {
  if (!open) throw new Error('The database has no opener yet')
  refuseWhileReplaced()
  connection ??= open()
  return connection
}

export function closeDatabase(): void {
  connection?.close()
  connection = null
}

/** The one way to put another file in place. Whoever asks for the database meanwhile is refused: opened in between, it
 *  would write its log over the new file. So is a second replacement. */
export async function replaceDatabase(replace: () => void | Promise<void>): Promise<void> {
  refuseWhileReplaced()
  isReplaced = true
  try {
    closeDatabase()
    await replace()
  } finally {
    isReplaced = false
  }
}

function refuseWhileReplaced(): void {
  if (isReplaced) throw new Error('数据库正在替换，请稍后再试')
}
