// The frame of an ordinary page: one centred column that scrolls.

import type { ReactNode } from 'react'
import { classNames } from './classNames'
import styles from './PageScroll.module.css'

type PageScrollProps = {
  children: ReactNode
  className?: string
  /** `reading` is narrower, for a page that is mostly text. */
  width?: 'workbench' | 'reading'
}

export function PageScroll({ children, className, width = 'workbench' }: PageScrollProps) {
  return (
    <div className={classNames(styles.scroll, className)}>
      <div className={classNames(styles.column, styles[width])}>{children}</div>
    </div>
  )
}
