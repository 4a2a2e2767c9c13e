import { DatabaseBackup } from 'lucide-react'
import { Link } from 'react-router'
import { classNames } from '../../ui/classNames'
import { useBackupStatus } from '../useBackupStatus'
import styles from './AppSidebar.module.css'

/** The row that tells of a failed automatic backup, as long as none has succeeded. The settings say why. */
export function BackupNotice() {
  const status = useBackupStatus()
  if (!status?.failure) return null
  return (
    <Link
      to="/settings?tab=data"
      title={status.failure}
      className={classNames(styles.row, styles.notice, styles.warning)}
    >
      <DatabaseBackup />
      自动备份没有成功
    </Link>
  )
}
