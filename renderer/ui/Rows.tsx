// Things that are known by their name: it takes the room, short facts stand at the end. A row is one stop for the Tab key,
// its buttons follow.

import type { ComponentProps, ReactNode } from 'react'
import { classNames } from './classNames'
import { NameLink, type NameTarget } from './NameLink'
import styles from './Rows.module.css'

/** `isWhole`: the texts are read here and nowhere else, so they take as many lines as they need.
 *  `LongList` takes `rowsClass` where there are hundreds. */
export function Rows({ isWhole, className, ...attributes }: ComponentProps<'ul'> & { isWhole?: boolean }) {
  return <ul className={classNames(styles.rows, isWhole && styles.whole, className)} {...attributes} />
}

export const rowsClass = styles.rows

type RowProps = NameTarget & {
  name: ReactNode
  /** Where it belongs or what it is, in small letters. */
  place?: ReactNode
  /** At the end of the row. */
  facts?: ReactNode
  /** Buttons that show where the hand or the focus is, in place of the facts. */
  actions?: ReactNode
  /** For columns of the screen's own. */
  className?: string
  /** Between the name and the facts. */
  children?: ReactNode
}

export function Row({ name, place, facts, actions, className, children, ...target }: RowProps) {
  return (
    <li className={classNames(styles.row, className)} data-hover>
      <div className={styles.words}>
        <NameLink className={styles.name} {...target}>
          {name}
        </NameLink>
        {place && <span className={styles.place}>{place}</span>}
      </div>
      {children}
      <span className={styles.end}>
        {facts && <span className={styles.facts}>{facts}</span>}
        {actions && <HoverActions>{actions}</HoverActions>}
      </span>
    </li>
  )
}

/** Buttons of a row, card or paragraph, which has `data-hover`: they show where the hand or the focus is. */
export function HoverActions({ className, ...attributes }: ComponentProps<'span'>) {
  return <span className={classNames(styles.hoverActions, className)} {...attributes} />
}
