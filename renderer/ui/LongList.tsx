import { type ReactNode, useDeferredValue } from 'react'
import styles from './LongList.module.css'

const FIRST_ROWS = 60

type LongListProps<Item> = {
  items: readonly Item[]
  /** Draws a row, by a `memo` component whose attributes stay the same: then only changed rows are drawn again. */
  children: (item: Item) => ReactNode
  className?: string
}

/**
 * A list of hundreds or thousands that is filtered while the user types. The first rows are there at once, the others are
 * drawn between two keystrokes, and what is out of sight costs no layout.
 */
export function LongList<Item extends { id: string }>({ items, children, className }: LongListProps<Item>) {
  const draw = (item: Item) => (
    <li key={item.id} className={styles.row}>
      {children(item)}
    </li>
  )
  return <ul className={className}>{useDeferredValue(items.map(draw), items.slice(0, FIRST_ROWS).map(draw))}</ul>
}
