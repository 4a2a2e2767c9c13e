import type { ReactNode } from 'react'
import { Actions } from './arrangement'
import styles from './Toolbar.module.css'

type ToolbarProps = {
  /** A `SearchField`. */
  search?: ReactNode
  /** How much the list below holds. */
  count?: string
  /** The tooltip of the count, when it says more. */
  countHint?: string
  /** Choices and buttons at the end. */
  children?: ReactNode
}

/** What filters the list below: the field, the count, then the choices. */
export function Toolbar({ search, count, countHint = count, children }: ToolbarProps) {
  return (
    <div className={styles.toolbar}>
      {search && <div className={styles.search}>{search}</div>}
      <span role="status" className={styles.count} title={countHint}>
        {count}
      </span>
      {children && <Actions>{children}</Actions>}
    </div>
  )
}
