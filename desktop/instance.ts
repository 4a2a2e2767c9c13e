// One program for each user-data folder. The lock is that of an SQLite file: the system takes it back when its process
// dies in whatever way, so no start is ever blocked by what a killed one left. A later start drops a message as a file,
// since it may end before anybody could answer it.

import fs from 'node:fs'
import path from 'node:path'
import Database from 'better-sqlite3'

export type LaterStart = { argv: string[]; workingDirectory: string; additionalData: unknown }

const MESSAGE_ENDING = '.start.json'

/** Of several starts at the very same moment each may find the file busy. Who tries again for a while finds out whether
 *  another one really holds it. */
const LOCK_TIMEOUT_MS = 150

let lock: Database.Database | null = null
let watcher: fs.FSWatcher | null = null

/** False when another process holds the lock; that one then hears of this start. */
export function takeInstanceLock(
  folder: string,
  start: LaterStart,
  onLaterStart: (start: LaterStart) => void,
): boolean {
  if (lock) return true
  fs.mkdirSync(folder, { recursive: true })
  lock = lockFile(path.join(folder, 'lock'))
  if (!lock) {
    sendStart(folder, start)
    return false
  }
  for (const left of messagesIn(folder)) fs.rmSync(left, { force: true })
  watcher = fs.watch(folder, { persistent: false }, () => {
    for (const message of messagesIn(folder)) {
      const later: LaterStart = JSON.parse(fs.readFileSync(message, 'utf8'))
      fs.rmSync(message)
      onLaterStart(later)
    }
  })
  return true
}

export function releaseInstanceLock(): void {
  watcher?.close()
  lock?.close()
  watcher = null
  lock = null
}

function lockFile(file: string): Database.Database | null {
  const database = new Database(file, { timeout: LOCK_TIMEOUT_MS })
  try {
    database.pragma('journal_mode = MEMORY')
    database.exec('BEGIN EXCLUSIVE')
    return database
  } catch (error) {
    database.close()
    if (error instanceof Database.SqliteError && error.code.startsWith('SQLITE_BUSY')) return null
    throw error
  }
}

function sendStart(folder: string, start: LaterStart): void {
  const unfinished = path.join(folder, `${process.pid}.tmp`)
  fs.writeFileSync(unfinished, JSON.stringify(start))
  fs.renameSync(unfinished, path.join(folder, `${process.pid}${MESSAGE_ENDING}`))
}

function messagesIn(folder: string): string[] {
  const names = fs.readdirSync(folder).filter((name) => name.endsWith(MESSAGE_ENDING))
  return names.map((name) => path.join(folder, name))
}
