import type { ComponentProps } from 'react'
import { classNames } from './classNames'
import styles from './LawRef.module.css'

/**
 * A citation in a text. Laws cite each other in every other line: it is seen when looked for. Always an `a`, since the words
 * of a `button` can't run on over the end of a line. `isBlue`: in what a model wrote it says that the library holds the
 * article.
 */
export function LawRef({ isBlue = false, className, ...attributes }: ComponentProps<'a'> & { isBlue?: boolean }) {
  return <a className={classNames(isBlue ? styles.blue : styles.quiet, className)} {...attributes} />
}
