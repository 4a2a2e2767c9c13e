// The contract on the desk with its review. It belongs to the window: whoever follows a citation to its article comes back
// to the report, and a review runs on under the lock and on other pages.

import { create } from 'zustand'
import type { ContractPreview } from '../../../shared/review/contract'
import type {
  ReviewConfig,
  ReviewEvent,
  ReviewFinding,
  ReviewReport,
  ReviewWording,
} from '../../../shared/review/report'
import { gatherPieces } from '../../ai/gatherPieces'
import { errorMessage } from '../../ui/errorMessage'
import { toast, toastRunFailure } from '../../ui/toast'
import { editFinding } from './findingEdits'
import { archiveReport, type ShownReport } from './reportArchive'
import { stanceOptions } from './reviewChoices'

export type ReviewRun = {
  /** The lawyer may have put another contract on the desk meanwhile. */
  fileName: string
  stage: string
  findings: ReviewFinding[]
  /** The end of what the model has written. */
  text: string
}

type ReviewDesk = {
  preview: ContractPreview | null
  contractType: string
  stanceId: string
  /** Points of the checklist that the next review leaves out. */
  disabledIds: string[]
  run: ReviewRun | null
  shown: ShownReport | null
  /** What stands in the open editors, by finding. */
  wordings: Record<string, ReviewWording | undefined>
}

const EMPTY: ReviewDesk = {
  preview: null,
  contractType: 'generic',
  stanceId: 'party_a',
  disabledIds: [],
  run: null,
  shown: null,
  wordings: {},
}

export const useReviewDesk = create<ReviewDesk>(() => EMPTY)
const { setState, getState } = useReviewDesk

/** Null clears the desk. */
export function putContract(preview: ContractPreview | null): void {
  saveWordings()
  setState({ preview, shown: null, stanceId: stanceOptions(preview)[0]?.id })
}

export function chooseContractType(contractType: string): void {
  if (contractType !== getState().contractType) setState({ contractType, disabledIds: [] })
}

export function chooseStance(stanceId: string): void {
  setState({ stanceId })
}

export function toggleItem(itemId: string): void {
  const { disabledIds } = getState()
  const others = disabledIds.filter((id) => id !== itemId)
  setState({ disabledIds: others.length < disabledIds.length ? others : [...disabledIds, itemId] })
}

export function openArchivedReport(recordId: string, report: ReviewReport): void {
  saveWordings()
  setState({ preview: null, shown: { report, key: recordId, recordId } })
}

export function closeReport(): void {
  saveWordings()
  setState({ shown: null })
}

/** What the lawyer changes goes to the archive at once. */
export function changeFindings(change: (findings: ReviewFinding[]) => ReviewFinding[]): void {
  const { shown } = getState()
  if (!shown) return
  const changed = { ...shown, report: { ...shown.report, findings: change(shown.report.findings) } }
  setState({ shown: changed })
  archiveReport(changed)
}

/** Undefined closes the finding's editor. */
export function typeWording(findingId: string, wording: ReviewWording | undefined): void {
  setState(({ wordings }) => ({ wordings: { ...wordings, [findingId]: wording } }))
}

/** Whatever leaves the report or takes it along does this first, so that no open editor is forgotten. */
export function saveWordings(): void {
  const { wordings, shown } = getState()
  setState({ wordings: {} })
  const isChanged = (finding: ReviewFinding) => {
    const { title, analysis, suggestedText } = wordings[finding.id] ?? finding
    return title !== finding.title || analysis !== finding.analysis || suggestedText !== finding.suggestedText
  }
  if (!shown?.report.findings.some(isChanged)) return
  changeFindings((findings) =>
    findings.map((finding) => (isChanged(finding) ? editFinding(finding, wordings[finding.id] ?? finding) : finding)),
  )
}

// Before the listener that writes what isn't stored when the window goes.
window.addEventListener('beforeunload', saveWordings, { capture: true })

/** Of a review that has ended without a word, in case its last event is still on its way. */
const LAST_EVENT_MS = 200

export async function startReview(preview: ContractPreview, config: ReviewConfig): Promise<void> {
  // Each run has an object of its own. One that is no longer on the desk says nothing more.
  let run: ReviewRun = { fileName: preview.fileName, stage: '正在连接模型…', findings: [], text: '' }
  const isCurrent = () => getState().run === run
  function show(changes: Partial<ReviewRun>) {
    if (!isCurrent()) return
    run = { ...run, ...changes }
    setState({ run })
  }
  const pieces = gatherPieces((text) => show({ text: (run.text + text).slice(-MAX_TEXT_LENGTH) }))
  function hear(event: ReviewEvent) {
    if (!isCurrent()) return
    if (event.kind === 'stage') show({ stage: event.message })
    else if (event.kind === 'finding') show({ findings: [...run.findings, event.finding] })
    else if (event.kind === 'chunk') pieces.add(event.delta)
    else finish(event, preview)
  }

  saveWordings()
  setState({ run, shown: null })
  const unsubscribe = kestrane.onReviewProgress(hear)
  try {
    await kestrane.startContractReview(preview.fileName, preview.clauses, config)
    if (isCurrent()) await new Promise((resolve) => setTimeout(resolve, LAST_EVENT_MS))
    if (isCurrent()) toast('这次审查已停止：另一个窗口开始了新的审查')
  } catch (error) {
    if (isCurrent()) toastRunFailure(errorMessage(error, '审查没有开始，请再试一次'))
  }
  unsubscribe()
  pieces.take()
  if (isCurrent()) setState({ run: null })
}

export function stopReview(): void {
  setState({ run: null })
  void kestrane.cancelContractReview()
  toast('已停止审查')
}

/** In UTF-16 code units. */
const MAX_TEXT_LENGTH = 4000

function finish(event: Extract<ReviewEvent, { kind: 'done' | 'error' }>, preview: ContractPreview): void {
  setState({ run: null })
  if (event.kind === 'error') {
    toastRunFailure(event.message)
    return
  }
  const { report } = event
  const shown = { report, key: crypto.randomUUID() }
  archiveReport(shown)
  const { preview: onDesk, shown: isReading } = getState()
  const isElsewhere = onDesk ? onDesk !== preview : isReading !== null
  if (!isElsewhere) setState({ shown })
  const missing = report.missingSections?.length
  if (missing) toastRunFailure(`审查只完成了一部分：有 ${missing} 节没有审查完`)
  else toast(isElsewhere ? `${report.fileName} 审查完成，报告在审查存档里` : '审查完成', { tone: 'success' })
}
