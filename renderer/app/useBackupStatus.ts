import { useEffect, useEffectEvent } from 'react'
import type { BackupStatus } from '../../shared/backup/operations'
import { useAnswer } from '../base/useAnswer'

/** Null until the copies are examined. The automatic backup of this start comes a moment after the first window. */
export function useBackupStatus(): BackupStatus | null {
  const { value: status, reload } = useAnswer('getBackupStatus')
  const readAgain = useEffectEvent(reload)
  useEffect(() => kestrane.onBackupsChanged(() => readAgain()), [])
  return status
}
