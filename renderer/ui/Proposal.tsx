import type { ReactNode } from 'react'
import { Actions } from './arrangement'
import { classNames } from './classNames'
import { DiffLegend, InlineDiff } from './InlineDiff'
import styles from './Proposal.module.css'

type ProposalProps = {
  title: ReactNode
  /** The text that it would replace. */
  before?: string
  after?: string
  actions: ReactNode
  /** Nothing goes on before the answer. */
  isBlocking?: boolean
  /** What would change, where it is no text in place of another. */
  children?: ReactNode
}

/** A change that waits for a yes: what, the difference, the answers. */
export function Proposal({ title, before, after, actions, isBlocking = false, children }: ProposalProps) {
  const hasDiff = before !== undefined && after !== undefined
  return (
    <section className={classNames(styles.proposal, isBlocking && styles.blocking)}>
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
      <Actions>{actions}</Actions>
    </section>
  )
}
