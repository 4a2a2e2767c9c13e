// The heading of a page that shows its own title.

import { classNames } from './classNames'
import { usePageHeading } from './pageTitle'
import styles from './PageHeader.module.css'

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
