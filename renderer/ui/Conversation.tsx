// Questions and their answers, on a sheet or in a side panel.

import type { ComponentProps, ReactNode, RefObject } from 'react'
import { classNames } from './classNames'
import { sheetTextClass } from './Sheet'
import styles from './Conversation.module.css'

type ConversationProps = {
  /** The part that scrolls. */
  ref?: RefObject<HTMLDivElement | null>
  children: ReactNode
  /** Stands below and doesn't scroll away: suggestions and the `Composer`. */
  footer: ReactNode
}

/** The sheet of a page that is a talk. Stands in `Panes`. */
export function Conversation({ ref, children, footer }: ConversationProps) {
  return (
    <section className={styles.conversation}>
      <div ref={ref} className={styles.turns}>
        <div className={sheetTextClass}>{children}</div>
      </div>
      <div className={styles.below}>
        <div className={classNames(sheetTextClass, styles.footer)}>{footer}</div>
      </div>
    </section>
  )
}

export function Question({ children }: { children: ReactNode }) {
  return <p className={styles.question}>{children}</p>
}

export function Answer({ className, ...attributes }: ComponentProps<'article'>) {
  return <article className={classNames(styles.answer, className)} data-hover {...attributes} />
}

type SourceMarkProps = { number: number; hint: string; onOpen: () => void }

/** The number of a source, where a sentence rests on it. */
export function SourceMark({ number, hint, onOpen }: SourceMarkProps) {
  return (
    <button type="button" className={styles.mark} title={hint} aria-label={`来源 ${number}`} onClick={onOpen}>
      {number}
    </button>
  )
}
