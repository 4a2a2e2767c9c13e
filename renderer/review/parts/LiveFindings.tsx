// What a running review has found so far.

import { useRef } from 'react'
import { useStreamAutoScroll } from '../../ai/useStreamAutoScroll'
import { Hint, type Tone, toneClass } from '../../ui/arrangement'
import { Spinner } from '../../ui/LoadingScreen'
import { SEVERITY_TONES } from './reviewChoices'
import { type ReviewRun, useReviewDesk } from './reviewDesk'
import { extractStreamedTitles } from './streamedTitles'
import styles from './review.module.css'

export function LiveFindings({ run }: { run: ReviewRun }) {
  const { fileName, stage, findings, text } = run
  const isOnDesk = useReviewDesk((desk) => desk.preview?.fileName === fileName)
  const list = useRef<HTMLUListElement>(null)
  const { handleScroll } = useStreamAutoScroll(list, `${findings.length} ${text.length}`, true)
  // With a single section the model's own text tells its findings before they are whole.
  const lines: { id: string; title: string; tone: Tone }[] = findings.length
    ? findings.map(({ id, title, severity }) => ({ id, title, tone: SEVERITY_TONES[severity] }))
    : extractStreamedTitles(text).map((title, index) => ({ id: String(index), title, tone: 'success' }))
  return (
    <section className={styles.report} aria-label="正在审查">
      <h2>正在审查</h2>
      {!isOnDesk && <Hint>{fileName}</Hint>}
      <p role="status" className={styles.stage}>
        <Spinner />
        {stage}
      </p>
      <ul ref={list} className={styles.live} onScroll={handleScroll}>
        {lines.map(({ id, title, tone }) => (
          <li key={id}>
            <span aria-hidden="true" className={toneClass(tone)}>
              ✓
            </span>
            {title}
          </li>
        ))}
        {!lines.length && <li>模型正在起草第一条意见…</li>}
      </ul>
    </section>
  )
}
