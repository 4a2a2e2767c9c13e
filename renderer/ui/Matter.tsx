import type { ReactNode } from 'react'
import { type Tone, toneClass } from './arrangement'
import { classNames } from './classNames'
import { HoverActions } from './Rows'
import styles from './Matter.module.css'

type MatterProps = {
  /** How it stands, in a word or two. */
  state: ReactNode
  tone?: Tone
  date?: string
  title: ReactNode
  place?: ReactNode
  actions?: ReactNode
  /** On what ground. */
  children?: ReactNode
}

/** Something that needs a judgement: a deadline, a finding. */
export function Matter({ state, tone, date, title, place, actions, children }: MatterProps) {
  return (
    <article className={styles.matter} data-hover>
      <h3>{title}</h3>
      <p className={classNames(styles.state, toneClass(tone))}>
        {state}
        {date && <time>{date}</time>}
      </p>
      {place && <small>{place}</small>}
      {children}
      {actions && <HoverActions className={styles.actions}>{actions}</HoverActions>}
    </article>
  )
}
