// Brings a backup back. It is copied beside the open database, tested and brought up to date there, and only then takes the
// place of the library.

import fs from 'node:fs'
import type { FileActionResult } from '../../shared/app/app'
import { pushEventToAll } from '../base/appWindows'
import { chooseFile } from '../base/chooseFiles'
import { runJob } from '../base/runJob'
import { findStorageTrouble } from '../base/storageTrouble'
import { toUserMessage } from '../base/userMessages'
import { getDatabasePath } from '../database/openDatabase'
import { removeDatabaseFiles } from './backupFiles'
import { examineCopiesAnew } from './copies'
import { decryptBackup, isEncryptedBackup, isSqliteDatabase } from './encryptedBackup'
import { replaceLibrary, stagedFile } from './replaceLibrary'

const FAILURE = '没能从备份恢复，当前数据原封不动。确认备份文件完整后再试一次。'
const FULL = '磁盘空间不足，没能恢复，当前数据原封不动。清理出一些空间后再试一次。'
const FOREIGN = '这个文件不是Kestrane的备份，请选择用「备份」功能导出的那份文件'
const OTHER_RUNS = '另一份备份正在恢复，这一份没有恢复。等它完成后再试一次。'

const BACKUPS = { name: 'Kestrane备份', extensions: ['db', 'ksbak'] }

/** Two at once would test the one file and put the other in place. */
let isRestoring = false

export async function restoreDatabase(password = ''): Promise<FileActionResult> {
  const chosen = await chooseFile({ title: '恢复Kestrane数据库', filter: BACKUPS })
  return chosen ? restoreFrom(chosen, password) : { status: 'canceled' }
}

export async function restoreFrom(backup: string, password = ''): Promise<FileActionResult> {
  if (isRestoring) return { status: 'failed', message: OTHER_RUNS }
  const staged = stagedFile()
  isRestoring = true
  try {
    removeDatabaseFiles(staged)
    const refusal = await stageBackup(backup, staged, password)
    if (refusal) return { status: 'failed', message: refusal }
    const readiness = await runJob('prepareRestore', { file: staged, present: getDatabasePath() })
    if (readiness === 'foreign') return { status: 'failed', message: FOREIGN }
    await replaceLibrary(staged)
    pushEventToAll('onDatabaseRestored')
    return { status: 'success', path: backup }
  } catch (error) {
    console.error('Restore failed:', error)
    examineCopiesAnew()
    return { status: 'failed', message: toUserMessage(error, findStorageTrouble(error) === 'full' ? FULL : FAILURE) }
  } finally {
    isRestoring = false
    removeDatabaseFiles(staged)
  }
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
