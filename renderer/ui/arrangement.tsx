// How things stand together, without a look of their own.

import type { ComponentProps, ReactNode } from 'react'
import { classNames } from './classNames'
import styles from './arrangement.module.css'

/** Buttons side by side. */
export function Actions({ className, ...attributes }: ComponentProps<'div'>) {
  return <div className={classNames(styles.actions, className)} {...attributes} />
}

/** Panels, one below the other. */
export function Panels({ className, ...attributes }: ComponentProps<'div'>) {
  return <div className={classNames(styles.panels, className)} {...attributes} />
}

/** Short things side by side where there is room. */
export function Columns({ className, ...attributes }: ComponentProps<'div'>) {
  return <div className={classNames(styles.columns, className)} {...attributes} />
}

/** A field with its button, or two fields that belong together. */
export function FieldRow({ className, ...attributes }: ComponentProps<'span'>) {
  return <span className={classNames(styles.fieldRow, className)} {...attributes} />
}

/** What a task begins with, one `Choice` below the other. */
export function Choices({ className, ...attributes }: ComponentProps<'section'>) {
  return <section className={classNames(styles.choices, className)} {...attributes} />
}

export function Choice({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className={styles.choice}>
      <h2>{title}</h2>
      {children}
    </section>
  )
}

/** Where a text leads: each child is a `Ref`. */
export function Refs({ className, ...attributes }: ComponentProps<'div'>) {
  return <div className={classNames(styles.refs, className)} {...attributes} />
}

/** Kind and name, in a line. */
export function Ref({ kind, title, onOpen, children }: RefProps) {
  return (
    <button type="button" title={title} onClick={onOpen}>
      <small>{kind}</small>
      {children}
    </button>
  )
}
type RefProps = { kind: string; title?: string; onOpen: () => void; children: ReactNode }

/** Short facts with their names above them. */
export function FactTable({ facts }: { facts: { label: string; value: ReactNode }[] }) {
  return (
    <dl className={styles.facts}>
      {facts.map(({ label, value }) => (
        <div key={label}>
          <dt>{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  )
}

/** A sentence that helps and may be passed over. */
export function Hint({ className, ...attributes }: ComponentProps<'p'>) {
  return <p className={classNames(styles.hint, className)} {...attributes} />
}

export type Tone = 'danger' | 'warning' | 'success' | 'quiet'

/** Colours words, never an area. */
export function toneClass(tone: Tone | undefined): string | undefined {
  return tone && styles[tone]
}
