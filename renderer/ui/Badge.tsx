// A word or two about the thing beside it: a law's validity, a count, a kind.

import type { ComponentProps } from 'react'
import { classNames } from './classNames'
import styles from './Badge.module.css'

export type BadgeTone = 'default' | 'accent' | 'success' | 'warning' | 'danger'

export function Badge({ tone = 'default', className, ...attributes }: ComponentProps<'span'> & { tone?: BadgeTone }) {
  return <span className={classNames(styles.badge, styles[tone], className)} {...attributes} />
}
