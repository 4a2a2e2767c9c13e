import { Fragment } from 'react'
import styles from './Words.module.css'

const words = new Intl.Segmenter('zh', { granularity: 'word' })

/** A title that breaks between its words: a browser knows none in Chinese, and makes 房/屋租赁 of them. */
export function Words({ children }: { children: string }) {
  const segments = [...words.segment(children)]
  return (
    <span className={styles.words}>
      {segments.map(({ segment, index, isWordLike }, position) => (
        <Fragment key={index}>
          {/* Around punctuation the browser knows best. */}
          {isWordLike && segments[position - 1]?.isWordLike && <wbr />}
          {segment}
        </Fragment>
      ))}
    </span>
  )
}
