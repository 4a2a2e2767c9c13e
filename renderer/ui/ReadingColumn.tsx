import type { ComponentProps } from 'react'
import { classNames } from './classNames'
import styles from './ReadingColumn.module.css'

/** Legal text set for long reading, as the user's reading preferences ask. Its paragraphs are `p` elements. */
export function ReadingColumn({ className, ...attributes }: ComponentProps<'div'>) {
  return <div className={classNames(styles.column, className)} {...attributes} />
}
