import { Fragment, type ReactNode, useDeferredValue } from 'react'
import { classNames } from './classNames'
import styles from './LongList.module.css'

const FIRST_ROWS = 60

type LongListProps<Item> = {
  items: readonly Item[]
  /** Draws a `Row`, an `Entry` or another `li`, by a `memo` component whose attributes stay the same: then only changed
   *  rows are drawn again. */
  children: (item: Item) => ReactNode
  className?: string
}

/**
 * A list of hundreds or thousands that is filtered while the user types. The first rows are there at once, the others are
 * drawn between two keystrokes, and what is out of sight costs no layout.
 */
export function LongList<Item extends { id: string }>({ items, children, className }: LongListProps<Item>) {
  const draw = (item: Item) => <Fragment key={item.id}>{children(item)}</Fragment>
  return (
    <ul className={classNames(styles.list, className)}>
      {useDeferredValue(items.map(draw), items.slice(0, FIRST_ROWS).map(draw))}
    </ul>
  )
}
