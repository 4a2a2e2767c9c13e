// The pages' requests about backups. A password counts when it is a text with something in it.

import type { backupOperations } from '../../shared/backup/operations'
import type { HandlersOf } from '../base/serve'
import { backupDatabase } from './backupDatabase'
import { restoreDatabase } from './restoreDatabase'
import { getBackupStatus, revealBackups } from './snapshots'

export const backupHandlers = {
  getBackupStatus: () => getBackupStatus(),
  revealBackupsFolder: () => revealBackups(),
  backupDatabase: (password) => backupDatabase(asPassword(password)),
  restoreDatabase: (password) => restoreDatabase(asPassword(password)),
} satisfies HandlersOf<typeof backupOperations>

function asPassword(value: unknown): string | undefined {
  return typeof value === 'string' && value !== '' ? value : undefined
}
