import type { ReactNode } from 'react'
import { Actions } from './arrangement'
import styles from './WorkBar.module.css'

type WorkBarProps = { title: ReactNode; status?: ReactNode; children?: ReactNode }

/** The open piece of work: its name, how it stands, and what can be done with it. It stays in sight. */
export function WorkBar({ title, status, children }: WorkBarProps) {
  return (
    <header className={styles.bar}>
      <div className={styles.name}>
        <h2>{title}</h2>
        {status && <p>{status}</p>}
      </div>
      {/* In a narrow window they go below the name together. */}
      <Actions>{children}</Actions>
    </header>
  )
}
