// A backup to a place of the user's choice, plain or encrypted.

import fs from 'node:fs'
import path from 'node:path'
import type { FileActionResult } from '../../shared/app/app'
import { MIN_BACKUP_PASSWORD_LENGTH } from '../../shared/backup/operations'
import { writeFileForUser } from '../base/saveFile'
import { findStorageTrouble } from '../base/storageTrouble'
import { withTemporaryFolder } from '../base/temporaryFiles'
import { getDatabasePath } from '../database/openDatabase'
import { encryptBackup } from './encryptedBackup'
import { copyLibrary, utcDate } from './snapshots'

const FAILURE = '没能备份数据库，已有的备份和本地数据都没有变化。换一个保存位置再试一次。'
/** No other place to save to would help. */
const NO_ROOM_TO_ENCRYPT = '系统盘空间不足，没有备份：加密时要先在那里放一份临时副本。清理出一些空间后再试一次。'

export async function backupDatabase(password = ''): Promise<FileActionResult> {
  if (!password) {
    const filter = { name: 'SQLite Database', extensions: ['db'] }
    return saveBackup('备份Kestrane数据库', filter, copyLibrary)
  }
  if (password.length < MIN_BACKUP_PASSWORD_LENGTH) return { status: 'failed', message: '加密密码至少 8 位' }
  const filter = { name: 'Kestrane加密备份', extensions: ['ksbak'] }
  return saveBackup('导出加密备份', filter, (target) => encryptTo(target, password))
}

let running: Promise<FileActionResult> | undefined

/** Until it has taken its place. The question for that place doesn't count. */
export function findRunningBackup(): Promise<FileActionResult> | undefined {
  return running
}

function saveBackup(
  title: string,
  filter: { name: string; extensions: string[] },
  write: (target: string) => Promise<unknown>,
): Promise<FileActionResult> {
  const fileName = `kestrane-backup-${utcDate()}.${filter.extensions[0]}`
  const backup = writeFileForUser({ title, fileName, filter, failure: FAILURE }, async (temporary, filePath) => {
    if (isLiveDatabase(filePath)) throw new Error('这是正在使用的数据库本身，没有备份。请换一个文件名再试一次。')
    running = backup
    await write(temporary)
  })
  return backup.finally(() => {
    if (running === backup) running = undefined
  })
}

function isLiveDatabase(file: string): boolean {
  const chosen = fs.statSync(file, { throwIfNoEntry: false })
  const live = fs.statSync(getDatabasePath())
  return chosen !== undefined && chosen.ino === live.ino && chosen.dev === live.dev
}

/** The plain copy is readable by whoever finds it, so it goes in any case. */
function encryptTo(target: string, password: string): Promise<void> {
  return withTemporaryFolder('backup', async (folder) => {
    const snapshot = path.join(folder, 'snapshot.db')
    await copyLibrary(snapshot).catch((error) => {
      throw findStorageTrouble(error) === 'full' ? new Error(NO_ROOM_TO_ENCRYPT, { cause: error }) : error
    })
    await encryptBackup(snapshot, target, password)
  })
}
