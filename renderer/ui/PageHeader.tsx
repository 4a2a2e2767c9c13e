// The heading of a page that shows its own title.

import type { ReactNode } from 'react'
import { Actions } from './arrangement'
import { classNames } from './classNames'
import { usePageHeading } from './pageTitle'
import { Words } from './Words'
import styles from './PageHeader.module.css'

type PageHeaderProps = {
  title: string
  subtitle?: ReactNode
  className?: string
  /** The page's buttons, at the end. */
  children?: ReactNode
}

export function PageHeader({ title, subtitle, className, children }: PageHeaderProps) {
  usePageHeading(title)
  return (
    <header className={classNames(styles.header, className)}>
      <div className={styles.words}>
        <h1>
          <Words>{title}</Words>
        </h1>
        {subtitle && <p>{subtitle}</p>}
      </div>
      {children && <Actions>{children}</Actions>}
    </header>
  )
}
