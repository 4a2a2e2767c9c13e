// Puts a backup in the place of the library. It is copied beside the open database, tested and brought up to date there, and
// takes its place by one renaming: a kill at any moment leaves the old library or the restored one, whole.

import fs from 'node:fs'
import path from 'node:path'
import type { FileActionResult } from '../../shared/app/app'
import { REPLACED_LIBRARY } from '../../shared/backup/operations'
import { pushEventToAll } from '../base/appWindows'
import { chooseFile } from '../base/chooseFiles'
import { replaceDatabase } from '../base/database'
import { renameHeld } from '../base/heldFiles'
import { runJob } from '../base/runJob'
import { stopAllTasks } from '../base/tasks'
import { getDatabasePath } from '../database/openDatabase'
import { decryptBackup, isEncryptedBackup, isSqliteDatabase } from './encryptedBackup'
import { backupsDirectory } from './snapshots'

const FAILURE = '没能从备份恢复，当前数据原封不动。确认备份文件完整后再试一次。'
const FOREIGN = '这个文件不是Kestrane的备份，请选择用「备份」功能导出的那份文件'

let reopen: () => void = () => {
  throw new Error('Nothing opens the restored database')
}

/** Start-up says how the database that lies in place is opened, with all that stands on it. */
export function setDatabaseReopener(open: () => void): void {
  reopen = open
}

export async function restoreDatabase(password = ''): Promise<FileActionResult> {
  const filter = { name: 'Kestrane备份', extensions: ['db', 'ksbak'] }
  const chosen = await chooseFile({ title: '恢复Kestrane数据库', filter })
  if (!chosen) return { status: 'canceled' }
  // The path may be a link: its target is what is replaced.
  const live = fs.realpathSync(getDatabasePath())
  const staged = stagedFile(live)
  try {
    removeDatabaseFiles(staged)
    const refusal = await stageBackup(chosen, staged, password)
    if (refusal) return { status: 'failed', message: refusal }
    if ((await runJob('prepareRestore', { file: staged })) === 'foreign') return { status: 'failed', message: FOREIGN }
    await takePlace(staged, live)
    pushEventToAll('onDatabaseRestored')
    return { status: 'success', path: chosen }
  } catch (error) {
    console.error('Restore failed:', error)
    return { status: 'failed', message: FAILURE }
  } finally {
    removeDatabaseFiles(staged)
  }
}

const stagedFile = (live: string) => `${live}.restore.tmp`
const replacedFile = (live: string) => `${live}.old.tmp`

/** For the program's start: what a kill in the middle of a restore left beside the library. */
export function tidyAfterRestore(): void {
  const live = fs.realpathSync(getDatabasePath())
  const old = replacedFile(live)
  removeDatabaseFiles(stagedFile(live))
  if (!fs.existsSync(old)) return
  // Still the same file under two names: nothing had been replaced.
  if (fs.statSync(old).ino === fs.statSync(live).ino) fs.rmSync(old)
  else keepReplaced(old)
}

/** Answers why the file can't be used, in words for the user. */
async function stageBackup(chosen: string, staged: string, password: string): Promise<string | null> {
  if (isEncryptedBackup(chosen)) {
    if (!password) return '该备份已加密，请在密码框中填入备份密码后重试'
    const isOpened = await decryptBackup(chosen, staged, password)
    return isOpened && isSqliteDatabase(staged) ? null : '密码不正确或备份文件已损坏'
  }
  if (!isSqliteDatabase(chosen)) return FOREIGN
  await fs.promises.copyFile(chosen, staged)
  // Of a read-only file the copy is read-only too.
  fs.chmodSync(staged, 0o600)
  // Beside a file from a crashed machine lie its newest changes.
  if (fs.existsSync(`${chosen}-wal`)) await fs.promises.copyFile(`${chosen}-wal`, `${staged}-wal`)
  return null
}

/** Whatever fails, the old library is back in its place and open. */
async function takePlace(staged: string, live: string): Promise<void> {
  const old = replacedFile(live)
  stopAllTasks()
  try {
    await replaceDatabase(async () => {
      // On a full disk the newest changes are still in the log, and would be lost with it.
      if (fs.existsSync(`${live}-wal`)) throw new Error('The database could not be closed cleanly')
      keepUnder(live, old)
      await renameHeld(staged, live)
    })
    reopen()
  } catch (error) {
    await replaceDatabase(async () => {
      if (fs.existsSync(old)) await renameHeld(old, live)
      // Two names of one file both stay.
      fs.rmSync(old, { force: true })
    })
    reopen()
    throw error
  }
  keepReplaced(old)
}

/** A second name for the same file costs nothing. Some disks know none: then it is copied. */
function keepUnder(file: string, name: string): void {
  fs.rmSync(name, { force: true })
  try {
    fs.linkSync(file, name)
  } catch {
    fs.copyFileSync(file, name)
  }
}

/** Whoever picked the wrong file finds the replaced library among the backups, until the next restore. */
function keepReplaced(old: string): void {
  const place = path.join(backupsDirectory(), REPLACED_LIBRARY)
  try {
    fs.mkdirSync(path.dirname(place), { recursive: true })
    fs.renameSync(old, place)
  } catch {
    // On another disk.
    try {
      fs.copyFileSync(old, place)
    } catch (error) {
      console.error('The replaced library could not be kept:', error)
    }
    fs.rmSync(old, { force: true })
  }
}

function removeDatabaseFiles(file: string): void {
  for (const suffix of ['', '-wal', '-shm', '-journal']) fs.rmSync(`${file}${suffix}`, { force: true })
}
