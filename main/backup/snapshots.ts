// The copies in the backups folder: one a day, made at the start of the program.

import fs from 'node:fs'
import path from 'node:path'
import { app, shell } from 'electron'
import type { BackupStatus } from '../../shared/backup/operations'
import { runJob } from '../base/runJob'
import { putInPlace } from '../base/saveFile'
import { getDatabasePath } from '../database/openDatabase'

const AUTO_BACKUP_DELAY_MS = 3000
const AUTO_BACKUP_KEEP = 7
const AUTO_BACKUP_NAME = /^kestrane-auto-.*\.db$/

export function backupsDirectory(): string {
  return path.join(app.getPath('userData'), 'backups')
}

/** Once the start has settled. */
export function scheduleAutoBackup(): void {
  setTimeout(() => void runAutoBackup(), AUTO_BACKUP_DELAY_MS).unref()
}

/** One a day, by the date in UTC. A failure is logged and disturbs nobody. */
export async function runAutoBackup(): Promise<void> {
  try {
    const directory = backupsDirectory()
    fs.mkdirSync(directory, { recursive: true })
    const name = `kestrane-auto-${utcDate()}.db`
    const target = path.join(directory, name)
    if (fs.existsSync(target)) return
    await putInPlace(target, (temporary) => runJob('copyDatabase', { source: getDatabasePath(), target: temporary }))
    cleanupOldBackups(directory, name)
  } catch (error) {
    console.error('Auto backup failed:', error)
  }
}

/** The oldest go. Never `made`, which is the oldest by its name when the clock was set back. */
export function cleanupOldBackups(directory: string, made?: string): void {
  const others = fs
    .readdirSync(directory)
    .filter((name) => AUTO_BACKUP_NAME.test(name) && name !== made)
    .sort()
  const kept = made ? AUTO_BACKUP_KEEP - 1 : AUTO_BACKUP_KEEP
  for (const name of others.slice(0, -kept)) fs.rmSync(path.join(directory, name))
}

/** Never fails: a folder that can't be read shows as empty. */
export function getBackupStatus(): BackupStatus {
  const directory = backupsDirectory()
  try {
    const backups = fs
      .readdirSync(directory)
      .filter((fileName) => fileName.endsWith('.db'))
      .map((fileName) => {
        const { size, mtime } = fs.statSync(path.join(directory, fileName))
        return { fileName, sizeBytes: size, modifiedAt: mtime.toISOString() }
      })
      .sort((a, b) => b.modifiedAt.localeCompare(a.modifiedAt))
    return { directory, backups }
  } catch {
    return { directory, backups: [] }
  }
}

export async function revealBackups(): Promise<void> {
  const directory = backupsDirectory()
  fs.mkdirSync(directory, { recursive: true })
  await shell.openPath(directory)
}

export function utcDate(): string {
  return new Date().toISOString().slice(0, 10)
}
