import type { ReactNode } from 'react'
import { Actions, Hint } from './arrangement'
import { classNames } from './classNames'
import { DiffLegend, InlineDiff } from './InlineDiff'
import styles from './Proposal.module.css'

type ProposalProps = {
  /** The accessible name, where one goes there from afar. */
  label?: string
  title: ReactNode
  /** The text that it would replace. */
  before?: string
  after?: string
  actions: ReactNode
  /** Nothing goes on before the answer. */
  isBlocking?: boolean
  /** What would change, where it is no text in place of another. */
  children?: ReactNode
  /** Below what would change. */
  note?: ReactNode
}

/** A change that waits for a yes: what, the difference, the answers. */
export function Proposal(props: ProposalProps) {
  const { label, title, before, after, actions, isBlocking = false, children, note } = props
  const hasDiff = before !== undefined && after !== undefined
  return (
    <section aria-label={label} className={classNames(styles.proposal, isBlocking && styles.blocking)}>
      <header>
        <h3>{title}</h3>
        {hasDiff && <DiffLegend />}
      </header>
      {children}
      {hasDiff && (
        <div className={styles.diff}>
          <InlineDiff before={before} after={after} />
        </div>
      )}
      {note && <Hint>{note}</Hint>}
      <Actions>{actions}</Actions>
    </section>
  )
}
