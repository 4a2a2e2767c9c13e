// What a page asks of the backups.

import type { FileActionResult } from '../app/app'
import { change, pushed, request } from '../base/operations'

export type BackupFile = { fileName: string; sizeBytes: number; modifiedAt: string }
/** The newest file first. */
export type BackupStatus = { directory: string; backups: BackupFile[] }

/** The library that the last restore has replaced lies under this name in the backups folder. */
export const REPLACED_LIBRARY = 'kestrane-before-restore.db'

export const MIN_BACKUP_PASSWORD_LENGTH = 8

export const backupOperations = {
  getBackupStatus: request<() => BackupStatus>('backups:status'),
  revealBackupsFolder: request<() => void>('backups:reveal'),
  /** Without a password the copy is a plain database. */
  backupDatabase: request<(password?: string) => FileActionResult>('database:backup'),
  restoreDatabase: change<(password?: string) => FileActionResult>('database:restore'),
}

export const backupEvents = {
  /** All that any window shows is of the old database. */
  onDatabaseRestored: pushed<() => void>('database:restored'),
}
