// The heading of a page that shows its own title.

import { classNames } from './classNames'
import styles from './PageHeader.module.css'
import { usePageHeading } from './pageTitle'

type PageHeaderProps = { title: string; subtitle?: string; className?: string }

export function PageHeader({ title, subtitle, className }: PageHeaderProps) {
  usePageHeading(title)
  return (
    <header className={classNames(styles.header, className)}>
      <h1>{title}</h1>
      {subtitle && <p>{subtitle}</p>}
    </header>
  )
}
