// A review from the click to its report. It runs on under the lock and on other pages; the main process archives the report.

import type { ContractPreview } from '../../../shared/review/contract'
import type { ReviewConfig, ReviewDone, ReviewEvent } from '../../../shared/review/report'
import { gatherPieces } from '../../ai/gatherPieces'
import { errorMessage } from '../../ui/errorMessage'
import { toast, toastRunFailure } from '../../ui/toast'
import { type ReviewRun, saveWordings, useReviewDesk } from './reviewDesk'

const { setState, getState } = useReviewDesk

/** Of a review that has ended without a word, in case its last event is still on its way. */
const LAST_EVENT_MS = 200
/** In UTF-16 code units. */
const MAX_TEXT_LENGTH = 4000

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
    else {
      setState({ run: null })
      if (event.kind === 'done') finish(event, preview)
      else toastRunFailure(event.message)
    }
  }

  saveWordings()
  setState({ run, shown: null })
  const unsubscribe = kestrane.onReviewProgress(hear)
  try {
    await kestrane.startContractReview(preview.fileName, preview.clauses, config)
    if (isCurrent()) await new Promise((resolve) => setTimeout(resolve, LAST_EVENT_MS))
    if (isCurrent()) toast('这次审查已停止，没有生成报告')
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

function finish({ report, recordId, storeFailure, notice }: ReviewDone, preview: ContractPreview): void {
  const { preview: onDesk, shown: isReading } = getState()
  const isElsewhere = onDesk ? onDesk !== preview : isReading !== null
  // A report without a record exists nowhere else.
  if (!isElsewhere || !recordId) {
    saveWordings()
    setState({ shown: { report, recordId, storeFailure } })
  }
  const missing = report.missingSections?.length
  const end = missing ? `审查只完成了一部分：有 ${missing} 节没有审查完` : '审查完成'
  const place = isElsewhere && recordId ? `${report.fileName} ${end}，报告在审查存档里` : end
  const message = [place, notice].filter(Boolean).join('。')
  if (missing) toastRunFailure(message)
  else toast(message, { tone: 'success' })
}
