import { Fragment, type ReactNode, useDeferredValue } from 'react'
import styles from './LongList.module.css'

/** Whole lines of a grid with up to six columns. */
const PART_LENGTH = 60

type LongListProps<Item> = {
  items: readonly Item[]
  /** Draws a `Row`, an `Entry` or another `li`, by a `memo` component whose attributes stay the same: then only changed
   *  rows are drawn again. */
  children: (item: Item) => ReactNode
  className?: string
}

/**
 * A list of hundreds or thousands that is filtered while the user types. The first rows are there at once, the others are
 * drawn between two keystrokes. It stands in parts, of which those out of sight cost no layout: the browser looks after each
 * part on every frame, so they are few. A row that moves takes only neighbours along: the parts are known by their place.
 */
export function LongList<Item extends { id: string }>({ items, children, className }: LongListProps<Item>) {
  const drawPart = (part: readonly Item[], index: number) => (
    <ul key={index} className={className}>
      {part.map((item) => (
        <Fragment key={item.id}>{children(item)}</Fragment>
      ))}
    </ul>
  )
  const parts = Array.from({ length: Math.ceil(items.length / PART_LENGTH) }, (_, index) =>
    items.slice(index * PART_LENGTH, (index + 1) * PART_LENGTH),
  )
  return <div className={styles.list}>{useDeferredValue(parts.map(drawPart), parts.slice(0, 1).map(drawPart))}</div>
}
