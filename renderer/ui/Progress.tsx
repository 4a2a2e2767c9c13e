import { type ReactNode, useId } from 'react'
import { Actions } from './arrangement'
import styles from './Progress.module.css'

type ProgressProps = {
  name: ReactNode
  /** Without it nobody knows how far it is. */
  value?: number
  max?: number
  /** It has ended, and there is no bar any more. */
  isOver?: boolean
  /** How far, in words. */
  status?: ReactNode
  /** The way to stop it. */
  actions?: ReactNode
  children?: ReactNode
}

export function Progress({ name, value, max, isOver = false, status, actions, children }: ProgressProps) {
  const nameId = useId()
  return (
    <div className={styles.progress}>
      <span>
        <b id={nameId}>{name}</b> <small>{status}</small>
      </span>
      {actions && <Actions>{actions}</Actions>}
      {!isOver && <progress aria-labelledby={nameId} value={value} max={max} />}
      {children}
    </div>
  )
}
