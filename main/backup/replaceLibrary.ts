// Puts another database in the place of the library. The replaced one moves aside with its log and is kept among the backups:
// a kill at any moment leaves the old library or the new one, whole, once the next start has called `completeReplacement`.

import fs from 'node:fs'
import path from 'node:path'
import BetterSqlite3 from 'better-sqlite3'
import { replaceDatabase } from '../base/database'
import { REMOVE_PATIENTLY, renameHeld, renameHeldSync } from '../base/heldFiles'
import { stopAllTasks } from '../base/tasks'
import { getDatabasePath } from '../database/openDatabase'
import { backupsDirectory, removeDatabaseFiles } from './backupFiles'
import { isSqliteDatabase } from './encryptedBackup'

let reopen: () => void = () => {
  throw new Error('Nothing opens the restored database')
}

/** Start-up says how the database that lies in place is opened, with all that stands on it. */
export function setDatabaseReopener(open: () => void): void {
  reopen = open
}

export const stagedFile = () => `${findLibrary()}.restore.tmp`
const replacedFile = () => `${findLibrary()}.old.tmp`

/** Without a staged file the program goes on with a new library. Whatever fails, the old one is back in its place. */
export async function replaceLibrary(staged: string | null): Promise<void> {
  const live = findLibrary()
  const old = replacedFile()
  // From an earlier time, when there was no room for it among the backups.
  keepReplaced()
  if (fs.existsSync(old)) throw new Error('上次恢复前的数据库还没有存进备份文件夹。先清理出一些磁盘空间，再试一次。')
  removeDatabaseFiles(old)
  stopAllTasks()
  try {
    await replaceDatabase(async () => {
      if (fs.existsSync(live)) {
        await renameHeld(live, old)
        // Its newest changes, when it wasn't closed cleanly.
        if (fs.existsSync(`${live}-wal`)) await renameHeld(`${live}-wal`, `${old}-wal`)
      }
      removeDatabaseFiles(live)
      if (staged) await renameHeld(staged, live)
    })
    reopen()
  } catch (error) {
    await replaceDatabase(() => {
      if (fs.existsSync(old) && fs.existsSync(live)) removeDatabaseFiles(live)
      putBack()
    })
    try {
      reopen()
    } catch (oldError) {
      console.error('The old library does not open either:', oldError)
    }
    throw error
  }
  keepReplaced()
}

/** For the program's start, before anything opens the library: what a kill in the middle of a replacement left. */
export function completeReplacement(): void {
  removeDatabaseFiles(stagedFile())
  if (fs.existsSync(findLibrary())) keepReplaced()
  else putBack()
}

export function isLibraryMissing(): boolean {
  // Of what a cleaning tool has emptied SQLite would make a new library as well.
  return !fs.statSync(findLibrary(), { throwIfNoEntry: false })?.size
}

/** The log first: as long as the library is missing, the next start goes on here. */
function putBack(): void {
  const old = replacedFile()
  if (!fs.existsSync(old)) return
  for (const suffix of ['-wal', '']) {
    if (fs.existsSync(`${old}${suffix}`)) renameHeldSync(`${old}${suffix}`, `${findLibrary()}${suffix}`, 1500)
  }
}

/** Whoever picked the wrong file finds the replaced library among the backups. Without room there it stays where it is, and
 *  the next start tries again. */
function keepReplaced(): void {
  const old = replacedFile()
  if (!fs.existsSync(old)) return
  try {
    fs.mkdirSync(backupsDirectory(), { recursive: true })
    takeInLog(old)
    const place = findFreePlace()
    for (const suffix of ['-wal', '']) {
      if (fs.existsSync(`${old}${suffix}`)) moveFile(`${old}${suffix}`, `${place}${suffix}`)
    }
  } catch (error) {
    console.error('The replaced library could not be put among the backups:', error)
  }
}

/** A kill between two moves would part the log from its library. */
function takeInLog(file: string): void {
  // Of an emptied file SQLite would remove the log, which may be all that is left.
  if (!isSqliteDatabase(file)) return
  const db = new BetterSqlite3(file)
  try {
    db.pragma('journal_mode = DELETE')
  } catch {
    // A damaged library is kept as it lies.
  } finally {
    db.close()
  }
}

/** Two may be replaced within the same second: one that a kill left waiting, and the present one. */
function findFreePlace(): string {
  const time = new Date().toISOString().slice(0, 19).replace(/[T:]/g, '-')
  const place = path.join(backupsDirectory(), `kestrane-before-restore-${time}`)
  let number = 1
  while (fs.existsSync(`${place}-${number}.db`)) number += 1
  return `${place}-${number}.db`
}

function moveFile(from: string, to: string): void {
  try {
    renameHeldSync(from, to)
  } catch {
    // On another disk.
    try {
      fs.copyFileSync(from, to)
    } catch (error) {
      fs.rmSync(to, REMOVE_PATIENTLY)
      throw error
    }
    fs.rmSync(from, REMOVE_PATIENTLY)
  }
}

/** The path may be a link: its target is what is replaced, also while that is missing. */
function findLibrary(): string {
  const file = getDatabasePath()
  if (!fs.lstatSync(file, { throwIfNoEntry: false })?.isSymbolicLink()) return file
  return path.resolve(path.dirname(file), fs.readlinkSync(file))
}
