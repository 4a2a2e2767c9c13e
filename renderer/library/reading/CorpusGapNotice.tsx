import { TriangleAlert } from 'lucide-react'
import { corpusGapFor, corpusGapText, isGapClosed } from '../../../shared/library/corpusGaps'
import { useAnswer } from '../../base/useAnswer'
import { classNames } from '../../ui/classNames'
import styles from './CorpusGapNotice.module.css'

type CorpusGapNoticeProps = { lawId: string; isSticky?: boolean; className?: string }

/** What the library is known to lack of this law; nothing for nearly all of them. */
export function CorpusGapNotice({ lawId, isSticky = false, className }: CorpusGapNoticeProps) {
  const gap = corpusGapFor(lawId)
  const { value: laws } = useAnswer(gap ? 'listLaws' : null)
  if (!gap || !laws || isGapClosed(gap, laws)) return null
  return (
    <p role="status" className={classNames(styles.notice, isSticky && styles.sticky, className)}>
      <TriangleAlert aria-hidden="true" />
      {corpusGapText(gap)}
    </p>
  )
}
