// What a page asks of the backups.

import type { FileActionResult } from '../app/app'
import { change, pushed, request } from '../base/operations'

export type BackupFile = {
  fileName: string
  sizeBytes: number
  modifiedAt: string
  /** What the file brings back. Null when it can't be restored, undefined when that can't be told now, as on a full disk. */
  content: LibraryContent | null | undefined
}

/** How much of the user's own work a library holds, what lies in the trash included. */
export type LibraryContent = { noteCount: number; folderCount: number; recordCount: number }

export function describeLibrary({ noteCount, folderCount }: LibraryContent): string {
  return `${noteCount} 条笔记、${folderCount} 个案件夹，含回收站`
}

export type BackupStatus = {
  directory: string
  /** The newest first. */
  backups: BackupFile[]
  /** Why the last automatic backup came to nothing, in a sentence for the user. */
  failure: string | null
}

export const DAILY_COPIES_KEPT = 7
export const REPLACED_DAYS_KEPT = 30
export const MIN_BACKUP_PASSWORD_LENGTH = 8

export const isDailyCopy = ({ fileName }: BackupFile) => /^kestrane-auto-.*\.db$/.test(fileName)
/** A library whose place a restore has taken. */
export const isReplacedLibrary = ({ fileName }: BackupFile) => /^kestrane-before-restore.*\.db$/.test(fileName)

export function measureWork({ noteCount, folderCount, recordCount }: LibraryContent): number {
  return noteCount + folderCount + recordCount
}

/** Less than half: such a copy takes the place of no fuller one. */
export function holdsMuchLess(one: LibraryContent, other: LibraryContent): boolean {
  return measureWork(one) * 2 < measureWork(other)
}

export const backupOperations = {
  /** Takes seconds for each file that the program doesn't know yet. */
  getBackupStatus: request<() => BackupStatus>('backups:status'),
  revealBackupsFolder: request<() => void>('backups:reveal'),
  /** Without a password the copy is a plain database. */
  backupDatabase: request<(password?: string) => FileActionResult>('database:backup'),
  restoreDatabase: change<(password?: string) => FileActionResult>('database:restore'),
}

export const backupEvents = {
  /** All that any window shows is of the old database. */
  onDatabaseRestored: pushed<() => void>('database:restored'),
  /** An automatic backup was made, or failed. */
  onBackupsChanged: pushed<() => void>('backups:changed'),
}
