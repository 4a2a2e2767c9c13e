import type { ReactNode } from 'react'
import { NameLink, type NameTarget } from './NameLink'
import styles from './ActionCard.module.css'

type ActionCardProps = NameTarget & { icon: ReactNode; title: ReactNode; hint?: ReactNode }

/** A way on: its name, and a word about it. */
export function ActionCard({ icon, title, hint, ...target }: ActionCardProps) {
  return (
    <NameLink className={styles.card} {...target}>
      {icon}
      <b>{title}</b>
      {hint && <small>{hint}</small>}
    </NameLink>
  )
}
