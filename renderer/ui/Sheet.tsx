// The white ground of what one reads, writes or works through. A page has one.

import { type ComponentProps, type ReactNode, type RefObject, useRef } from 'react'
import { classNames } from './classNames'
import { useScrollKeys } from './PageScroll'
import styles from './Sheet.module.css'

type SheetProps = Omit<ComponentProps<'section'>, 'ref'> & {
  ref?: RefObject<HTMLElement | null>
  /** Sets the measure and the margins of a text. */
  hasText?: boolean
  children: ReactNode
}

export function Sheet({ ref, hasText = false, className, children, ...attributes }: SheetProps) {
  const own = useRef<HTMLElement>(null)
  const box = ref ?? own
  useScrollKeys(box)
  return (
    <section ref={box} tabIndex={-1} className={classNames(styles.sheet, className)} {...attributes}>
      {hasText ? <div className={styles.text}>{children}</div> : children}
    </section>
  )
}

/** The measure of a text, for a part of a sheet. */
export const sheetTextClass = styles.text
