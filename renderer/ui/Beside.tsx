import type { ReactNode } from 'react'
import { classNames } from './classNames'
import styles from './Beside.module.css'

/** Two parts of a page that scrolls as a whole; the narrow one stays in sight. `leads`: it comes first. */
export function Beside({ leads = false, children }: { leads?: boolean; children: ReactNode }) {
  return <div className={classNames(styles.beside, leads && styles.lead)}>{children}</div>
}
