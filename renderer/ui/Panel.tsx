// The card of every page.

import type { ComponentProps, ReactNode } from 'react'
import { classNames } from './classNames'
import styles from './Panel.module.css'

export function Panel({ className, ...attributes }: ComponentProps<'section'>) {
  return <section className={classNames(styles.panel, className)} {...attributes} />
}

/** The first row of a panel. Its children, links and buttons, stand at the end of the row. */
export function PanelHeading({ title, children }: { title: ReactNode; children?: ReactNode }) {
  return (
    <header className={styles.heading}>
      <h2>{title}</h2>
      {children}
    </header>
  )
}
