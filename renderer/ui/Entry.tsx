import type { ReactNode } from 'react'
import { classNames } from './classNames'
import { NameLink, type NameTarget } from './NameLink'
import { HoverActions } from './Rows'
import styles from './Entry.module.css'

type EntryProps = NameTarget & {
  /** Without one the text itself is the link. */
  title?: ReactNode
  /** Beside the title: a star, a badge. */
  mark?: ReactNode
  time?: string
  text?: ReactNode
  place?: ReactNode
  isCurrent?: boolean
  actions?: ReactNode
  /** On a panel entries are read, not only found. */
  isLarge?: boolean
  /** The title takes as many lines as it needs: two cases of one client, or two articles of a law, differ at its end. */
  isWhole?: boolean
  /** No heading stands between it and the page's. */
  isTopLevel?: boolean
  className?: string
  children?: ReactNode
}

/** A thing that is known by how it begins: name, some lines, where it belongs. Stands in a list. */
export function Entry(props: EntryProps) {
  const { title, mark, time, text, place, isCurrent = false, actions, isLarge, isWhole, ...rest } = props
  const { isTopLevel, className, children, ...target } = rest
  return (
    <li
      className={classNames(styles.entry, isLarge && styles.large, isWhole && styles.whole, className)}
      aria-current={isCurrent || undefined}
      data-hover
    >
      {title !== undefined && (
        <header>
          <h3 aria-level={isTopLevel ? 2 : undefined}>
            <NameLink {...target}>{title}</NameLink>
          </h3>
          {mark}
          {time && <time>{time}</time>}
        </header>
      )}
      {text && <p>{title === undefined ? <NameLink {...target}>{text}</NameLink> : text}</p>}
      {children}
      {place && <small>{place}</small>}
      {actions && <HoverActions className={styles.actions}>{actions}</HoverActions>}
    </li>
  )
}
