// One finding of the report: what is wrong, what to write instead, by which law, and what the lawyer makes of it.

import { Ban, Copy, NotebookPen, Pencil, RotateCcw } from 'lucide-react'
import { diffWordings } from '../../../shared/base/compareWordings'
import type { ReviewFinding } from '../../../shared/review/report'
import { REVIEW_SEVERITY_LABELS } from '../../../shared/review/reviewStatistics'
import { readSuggestion } from '../../../shared/review/suggestions'
import { LawRefText } from '../../library/LawRefText'
import { Refs } from '../../ui/arrangement'
import { IconButton } from '../../ui/Button'
import { classNames } from '../../ui/classNames'
import { copyText } from '../../ui/copyText'
import { DiffLegend, InlineDiff } from '../../ui/InlineDiff'
import { Matter } from '../../ui/Matter'
import { FindingEditor } from './FindingEditor'
import { dismissFinding, reviveFinding } from './findingEdits'
import { ReviewLawRefChip } from './ReviewLawRefChip'
import { SEVERITY_TONES } from './reviewChoices'
import { saveWordings, typeWording, useReviewDesk } from './reviewDesk'
import styles from './review.module.css'

type ReviewFindingCardProps = {
  finding: ReviewFinding
  onSaveNote: () => void
  /** Gets the whole changed finding. */
  onChange: (finding: ReviewFinding) => void
}

export function ReviewFindingCard({ finding, onSaveNote, onChange }: ReviewFindingCardProps) {
  const typed = useReviewDesk(({ wordings }) => wordings[finding.id])
  const { severity, title, analysis, lawRefs = [], userState } = finding
  const [label, tone] = [REVIEW_SEVERITY_LABELS[severity], SEVERITY_TONES[severity]]
  const isDismissed = userState === 'dismissed'
  return (
    <div className={classNames(styles.finding, isDismissed && styles.dismissed)}>
      <Matter
        state={label}
        tone={tone}
        title={title}
        place={<FindingPlace finding={finding} />}
        actions={
          <>
            {finding.suggestedText && (
              <IconButton
                icon={<Copy />}
                label="复制修改建议"
                isSmall
                onClick={() => void copyText(finding.suggestedText, '已复制修改建议')}
              />
            )}
            <IconButton icon={<NotebookPen />} label="存为笔记" isSmall onClick={onSaveNote} />
            <IconButton
              icon={<Pencil />}
              label="修改这条意见"
              isSmall
              onClick={() => (typed ? saveWordings() : typeWording(finding.id, {}))}
            />
            {isDismissed ? (
              <IconButton
                icon={<RotateCcw />}
                label="恢复这条意见"
                isSmall
                onClick={() => onChange(reviveFinding(finding))}
              />
            ) : (
              <IconButton
                icon={<Ban />}
                label="不采纳这条意见"
                isSmall
                onClick={() => onChange(dismissFinding(finding))}
              />
            )}
          </>
        }
      >
        {typed && <FindingEditor {...{ finding, typed, onChange }} />}
        {analysis && (
          <p className={styles.text}>
            <LawRefText text={analysis} />
          </p>
        )}
        <Suggestion finding={finding} />
        {lawRefs.length > 0 && (
          <Refs>
            {lawRefs.map((lawRef) => (
              <ReviewLawRefChip key={`${lawRef.lawTitle}${lawRef.displayNumber}`} lawRef={lawRef} />
            ))}
          </Refs>
        )}
      </Matter>
    </div>
  )
}

const USER_STATES = { edited: '已修改', added: '律师补充', dismissed: '不采纳·不入报告' }

function FindingPlace({ finding: { clauseHeading, userState, source } }: { finding: ReviewFinding }) {
  const state = userState && USER_STATES[userState]
  return (
    <>
      {clauseHeading}
      {state && state !== clauseHeading && ` · ${state}`}
      {source === 'rule' && (
        <>
          {' · '}
          <span title="由本机规则校验得出，不经模型判断">规则校验</span>
        </>
      )}
    </>
  )
}

function Suggestion({ finding }: { finding: ReviewFinding }) {
  const { originalText, suggestedText } = finding
  const wording = readSuggestion(finding)
  if (originalText && wording !== null) {
    return (
      <div className={styles.diff}>
        <DiffLegend />
        <InlineDiff before={originalText} after={wording} compare={diffWordings} />
      </div>
    )
  }
  return (
    <>
      {originalText && <blockquote className={styles.quote}>{originalText}</blockquote>}
      {suggestedText && (
        <p className={classNames(styles.text, styles.addition)}>
          建议：
          <LawRefText text={suggestedText} />
        </p>
      )}
    </>
  )
}
