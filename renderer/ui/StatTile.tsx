import type { ReactNode } from 'react'
import styles from './StatTile.module.css'

/** One figure with its name. */
export function StatTile({ icon, label, value }: { icon: ReactNode; label: string; value: ReactNode }) {
  return (
    <div className={styles.tile}>
      {icon}
      <span className={styles.value}>{value}</span>
      <span className={styles.label}>{label}</span>
    </div>
  )
}
