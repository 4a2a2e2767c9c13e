import { Fragment, type ReactNode, useDeferredValue, useLayoutEffect, useRef } from 'react'
import { useIsNear } from './useIsNear'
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
 * A list of hundreds or thousands that is filtered while the user types. It stands in parts, of which the first is there at
 * once, and each other is drawn when it comes near the view. A row that moves takes only neighbours along: the parts are
 * known by their place.
 */
export function LongList<Item extends { id: string }>({ items, children, className }: LongListProps<Item>) {
  const starts = Array.from({ length: Math.ceil(items.length / PART_LENGTH) }, (_, index) => index * PART_LENGTH)
  const parts = starts.map((start) => (
    <Part key={start} isFirst={start === 0} items={items.slice(start, start + PART_LENGTH)} className={className}>
      {children}
    </Part>
  ))
  const list = useRef<HTMLDivElement>(null)
  // What isn't drawn yet takes as much room as the first part does, so that the scroll bar tells the truth.
  useLayoutEffect(() => {
    const height = list.current?.querySelector('ul')?.offsetHeight
    if (height) list.current?.style.setProperty('--part-height', `${height}px`)
  })
  // Between two keystrokes.
  const drawn = useDeferredValue(parts, parts.slice(0, 1))
  return (
    <div ref={list} className={styles.list}>
      {drawn}
    </div>
  )
}

function Part<Item extends { id: string }>(props: LongListProps<Item> & { isFirst: boolean }) {
  const { items, children, className, isFirst } = props
  const list = useRef<HTMLUListElement>(null)
  const isNear = useIsNear(() => list.current)
  return (
    <ul ref={list} className={className}>
      {(isFirst || isNear) && items.map((item) => <Fragment key={item.id}>{children(item)}</Fragment>)}
    </ul>
  )
}
