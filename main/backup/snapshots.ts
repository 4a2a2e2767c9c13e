// The automatic copies, one a day, and what the settings tell of all copies.

import fs from 'node:fs'
import path from 'node:path'
import { shell } from 'electron'
import { type BackupFile, type BackupStatus, type LibraryContent, measureWork } from '../../shared/backup/operations'
import { pushEventToAll } from '../base/appWindows'
import { getDatabase } from '../base/database'
import { showMessageBox } from '../base/dialogs'
import { runJob } from '../base/runJob'
import { putInPlace } from '../base/saveFile'
import { findStorageTrouble, type StorageTrouble } from '../base/storageTrouble'
import { getDatabasePath } from '../database/openDatabase'
import { backupsDirectory } from './backupFiles'
import { describeCopy, findProvenCopy, listCopies, removeSuperfluousCopies } from './copies'

const AUTO_BACKUP_DELAY_MS = 3000
const CHECK_INTERVAL_MS = 3_600_000

/** Of the last attempt since the start. */
let failure: string | null = null
/** Today's copy is that of the very first start: the day's work is still to come. */
let isCopyEmpty = false

/** Once the start has settled, and on each later day for whoever never ends the program but only shuts the lid. */
export function scheduleAutoBackup(): void {
  let lastDate = ''
  const runDaily = () => {
    if (lastDate === utcDate() && !isCopyEmpty) return
    lastDate = utcDate()
    void runAutoBackup()
  }
  setTimeout(runDaily, AUTO_BACKUP_DELAY_MS).unref()
  setInterval(runDaily, CHECK_INTERVAL_MS).unref()
}

/** One a day, by the date in UTC. Never fails: the settings tell what went wrong. */
export async function runAutoBackup(): Promise<void> {
  const fileName = `kestrane-auto-${utcDate()}.db`
  try {
    const today = (await listCopies()).find((copy) => copy.fileName === fileName)
    isCopyEmpty = Boolean(today?.content && measureWork(today.content) === 0)
    // One that can't be read now may be whole.
    if (!today || today.content === null || (isCopyEmpty && holdsWork())) {
      fs.mkdirSync(backupsDirectory(), { recursive: true })
      await putInPlace(path.join(backupsDirectory(), fileName), async (temporary) => {
        isCopyEmpty = measureWork(await copyLibrary(temporary)) === 0
      })
      await removeSuperfluousCopies(fileName)
      // After a loss it is an older one, which may have to last for long.
      await findProvenCopy()
    }
    failure = null
  } catch (error) {
    console.error('Auto backup failed:', error)
    failure = describeFailure(error)
    // Not again by the hour.
    isCopyEmpty = false
    const best = await findProvenCopy()
    if (error instanceof DamagedLibraryError) void tellOfDamage(best)
  }
  pushEventToAll('onBackupsChanged')
}

function holdsWork(): boolean {
  const tables = ['notes', 'folders', 'ai_records'].map((table) => `SELECT 1 FROM ${table}`)
  return (
    getDatabase()
      .prepare(`SELECT EXISTS (${tables.join(' UNION ALL ')})`)
      .pluck()
      .get() === 1
  )
}

/** Its message is for the user. */
class DamagedLibraryError extends Error {
  constructor() {
    super('数据库里有损坏的地方，这样的备份恢复不了，所以没有保存。以前的备份都还在。')
  }
}

/** Writes a copy that can be restored, or fails. */
export async function copyLibrary(target: string): Promise<LibraryContent> {
  const content = await runJob('copyDatabase', { source: getDatabasePath(), target })
  if (!content) throw new DamagedLibraryError()
  return content
}

const REASONS: Record<StorageTrouble, string> = {
  busy: '备份文件夹里的文件正被别的程序占用。',
  full: '磁盘空间不足。清理出一些空间后重新打开Kestrane，会再备份一次。',
  unwritable: '备份文件夹现在不能写入。',
}

function describeFailure(error: unknown): string {
  if (error instanceof DamagedLibraryError) return error.message
  const trouble = findStorageTrouble(error)
  return `${trouble ? REASONS[trouble] : '备份时出了错。'}以前的备份都还在。`
}

/** The program may go on for weeks with a damaged library: this must not wait until somebody opens the settings. */
async function tellOfDamage(best: BackupFile | undefined): Promise<void> {
  const advice = best
    ? `最近一份完好的备份：${describeCopy(best)}。

请尽快这样做：
1. 在「全部笔记」导出迁移文件，留下这份备份之后写的笔记。
2. 在「设置 → 数据」点「恢复数据库」，选 ${best.fileName}。
3. 把迁移文件导入回来；案件夹里之后的改动要重新填。`
    : '现在还没有完好的备份。请尽快在「全部笔记」导出迁移文件，先把笔记留下来。'
  await showMessageBox({
    type: 'warning',
    title: 'Kestrane',
    message: '数据库里有损坏的地方，今天没有备份',
    detail: `Kestrane还能打开它，但损坏可能扩大。${advice}`,
    buttons: ['知道了'],
  })
}

export async function getBackupStatus(): Promise<BackupStatus> {
  return { directory: backupsDirectory(), backups: await listCopies(), failure }
}

export async function revealBackups(): Promise<void> {
  const directory = backupsDirectory()
  fs.mkdirSync(directory, { recursive: true })
  await shell.openPath(directory)
}

export function utcDate(): string {
  return new Date().toISOString().slice(0, 10)
}
