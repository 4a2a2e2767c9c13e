import type { ReactNode } from 'react'
import { Actions } from './arrangement'
import { classNames } from './classNames'
import { Words } from './Words'
import styles from './EmptyState.module.css'

type EmptyStateProps = {
  icon?: ReactNode
  title: ReactNode
  hint?: ReactNode
  actions?: ReactNode
  /** Files can be dropped on it. */
  takesFiles?: boolean
}

/** What is missing, and the way to it. */
export function EmptyState({ icon, title, hint, actions, takesFiles = false }: EmptyStateProps) {
  return (
    <div className={classNames(styles.empty, takesFiles && styles.drop)}>
      {icon}
      <h2>{typeof title === 'string' ? <Words>{title}</Words> : title}</h2>
      {hint && <p>{hint}</p>}
      {actions && <Actions>{actions}</Actions>}
    </div>
  )
}
