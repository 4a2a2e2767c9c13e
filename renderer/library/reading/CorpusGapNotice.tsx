import { TriangleAlert } from 'lucide-react'
import { corpusGapFor, corpusGapText } from '../../../shared/library/corpusGaps'
import { classNames } from '../../ui/classNames'
import styles from './CorpusGapNotice.module.css'

type CorpusGapNoticeProps = { lawId: string; isSticky?: boolean; className?: string }

/** What the library is known to lack of this law; nothing for nearly all of them. */
export function CorpusGapNotice({ lawId, isSticky = false, className }: CorpusGapNoticeProps) {
  const gap = corpusGapFor(lawId)
  if (!gap) return null
  return (
    <p role="status" className={classNames(styles.notice, isSticky && styles.sticky, className)}>
      <TriangleAlert aria-hidden="true" />
      {corpusGapText(gap)}
    </p>
  )
}
