// The report on its sheet. Counts and sentences go by the findings that the lawyer keeps.

import { Download, Plus } from 'lucide-react'
import type { ReviewExportFormat, ReviewFinding, ReviewReport, ReviewSeverity } from '../../../shared/review/report'
import {
  activeFindings,
  describeAuthorship,
  describeLawRefVerification,
  REVIEW_SEVERITY_LABELS,
  summarizeAuthorship,
  summarizeLawRefs,
} from '../../../shared/review/reviewStatistics'
import { LawRefsProvider, LawRefText } from '../../library/LawRefText'
import { saveAsNote } from '../../notes/saveAsNote'
import { ActionMenu } from '../../ui/ActionMenu'
import { Hint, toneClass } from '../../ui/arrangement'
import { Button, buttonClass } from '../../ui/Button'
import { toastExportResult } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { FindingEditor } from './FindingEditor'
import { makeFindingNote, makeOwnFinding, makeOwnId } from './findingEdits'
import { ReviewFindingCard } from './ReviewFindingCard'
import { SEVERITY_TONES } from './reviewChoices'
import { changeFinding, type ShownReport, saveWordings, storeReport, typeWording, useReviewDesk } from './reviewDesk'
import styles from './review.module.css'

export function ReviewReportView({ shown }: { shown: ShownReport }) {
  const { report } = shown
  const fileName = useReviewDesk((desk) => desk.preview?.fileName)
  const { summary, findings, maskSummary } = report
  const [saveNote] = useAction(
    (finding: ReviewFinding) => saveAsNote(makeFindingNote(finding, fileName)),
    '没有存为笔记，请再试一次',
  )
  return (
    <LawRefsProvider isBlue>
      <section className={styles.report}>
        <header>
          <h2>审查报告</h2>
          <ExportMenu report={report} />
        </header>
        <NotStored shown={shown} />
        <p className={styles.text}>
          <LawRefText text={summary} />
        </p>
        <Hint>
          <Verification findings={findings} />
          {maskSummary && ` ${maskSummary}。`}
          {` ${describeAuthorship(summarizeAuthorship(findings))}`}
        </Hint>
        <SeverityCounts findings={findings} />
        <div>
          {findings.map((finding) => (
            <ReviewFindingCard
              key={finding.id}
              finding={finding}
              onSaveNote={() => void saveNote(finding)}
              onChange={changeFinding}
            />
          ))}
        </div>
        {!findings.length && !report.missingSections?.length && <p className={styles.text}>未发现实质性风险。</p>}
        <OwnFinding findings={findings} />
      </section>
    </LawRefsProvider>
  )
}

function NotStored({ shown: { report, recordId, storeFailure } }: { shown: ShownReport }) {
  const [store, isBusy] = useAction(storeReport, '报告没有存进审查存档，请再试一次')
  if (recordId) return null
  const reason = storeFailure
    ? `${report.fileName} 的报告没有存进审查存档，离开前请再存一次。${storeFailure}`
    : '这份报告已在别处从审查存档删除。还要用的话，离开前请再存一次。'
  return (
    <Hint>
      <span className={toneClass('danger')}>{reason}</span>{' '}
      <Button isSmall disabled={isBusy} onClick={() => void store()}>
        再存一次
      </Button>
    </Hint>
  )
}

/** The lawyer's own next finding. It joins the report once something is written. */
function OwnFinding({ findings }: { findings: ReviewFinding[] }) {
  const wordings = useReviewDesk((desk) => desk.wordings)
  const [id, typed] =
    Object.entries(wordings).find(([id, wording]) => wording && !findings.some((finding) => finding.id === id)) ?? []
  if (id && typed) return <FindingEditor isNew finding={makeOwnFinding(id)} typed={typed} onChange={changeFinding} />
  const open = () => typeWording(makeOwnId(Date.now()), {})
  return (
    <Button variant="quiet" onClick={open}>
      <Plus />
      补充一条我自己的意见
    </Button>
  )
}

function Verification({ findings }: { findings: ReviewFinding[] }) {
  const counts = summarizeLawRefs(findings)
  const isSound = counts.total > 0 && counts.unverified === 0
  return <span className={toneClass(isSound ? 'success' : 'quiet')}>{describeLawRefVerification(counts)}</span>
}

function SeverityCounts({ findings }: { findings: ReviewFinding[] }) {
  const active = activeFindings(findings)
  return (
    <p className={styles.counts}>
      {(Object.keys(REVIEW_SEVERITY_LABELS) as ReviewSeverity[]).map((severity) => {
        const count = active.filter((finding) => finding.severity === severity).length
        return (
          <span key={severity} className={toneClass(count > 0 ? SEVERITY_TONES[severity] : 'quiet')}>
            {REVIEW_SEVERITY_LABELS[severity]} {count}
          </span>
        )
      })}
    </p>
  )
}

const EXPORTS: { label: string; format: ReviewExportFormat }[] = [
  { label: '导出批注版合同（可在 Word 中接受修订）', format: 'annotated' },
  { label: '导出修改稿全文（建议已合入，通读后定稿）', format: 'revised' },
  { label: '导出审查报告 Word', format: 'docx' },
  { label: '导出审查报告 PDF', format: 'pdf' },
  { label: '导出匿名版报告 Word（当事人化名，供外部分享）', format: 'anonymized' },
]
const MENU_WIDTH = 360

function ExportMenu({ report }: { report: ReviewReport }) {
  const [exportReport] = useAction(async (format: ReviewExportFormat) => {
    saveWordings()
    const latest = useReviewDesk.getState().shown?.report ?? report
    toastExportResult(await kestrane.exportReviewReport(latest, format))
  }, '没能导出审查报告，请再试一次')
  return (
    <ActionMenu
      label="导出报告"
      icon={
        <>
          <Download />
          导出报告
        </>
      }
      buttonClassName={buttonClass()}
      width={MENU_WIDTH}
      items={EXPORTS.map(({ label, format }) => ({ label, onSelect: () => void exportReport(format) }))}
    />
  )
}
