import type { ReactNode } from 'react'
import { Panel } from '../../ui/Panel'
import { Rows } from '../../ui/Rows'
import styles from './ListPanel.module.css'

/** A list that has the page to itself. */
export function ListPanel({ children }: { children: ReactNode }) {
  return (
    <div className={styles.scroll}>
      <Panel>
        <Rows>{children}</Rows>
      </Panel>
    </div>
  )
}
