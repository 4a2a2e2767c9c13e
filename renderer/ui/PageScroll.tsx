// The frame of an ordinary page: one centred column that scrolls.

import { type ReactNode, type RefObject, useRef } from 'react'
import { classNames } from './classNames'
import { isInFloatingLayer, usePageKeys } from './layers'
import { useScrollPlace } from './useScrollPlace'
import styles from './PageScroll.module.css'

type PageScrollProps = {
  children: ReactNode
  className?: string
  /** `reading` is narrower, for a page that is mostly text. */
  width?: 'workbench' | 'reading'
}

export function PageScroll({ children, className, width = 'workbench' }: PageScrollProps) {
  const box = useRef<HTMLDivElement>(null)
  useScrollKeys(box)
  useScrollPlace(box)
  return (
    <div ref={box} tabIndex={-1} className={classNames(styles.scroll, className)}>
      <div className={classNames(styles.column, styles[width])}>{children}</div>
    </div>
  )
}

const SCROLL_KEYS = [' ', 'PageDown', 'PageUp', 'Home', 'End', 'ArrowDown', 'ArrowUp']

/** Keys scroll what has the focus. They also reach this box while that is still on the link or button that led here. */
export function useScrollKeys(box: RefObject<HTMLElement | null>): void {
  usePageKeys(({ key, target }) => {
    if (!SCROLL_KEYS.includes(key) || !(target instanceof Element) || box.current?.contains(target)) return
    if (isInFloatingLayer(target)) return
    // A button has its own use for the space key, and fields and menus for most of them.
    const isKeyFree = target.matches(key === ' ' ? 'body, main, a' : 'body, main, a, button')
    if (isKeyFree) box.current?.focus({ preventScroll: true })
  })
}
