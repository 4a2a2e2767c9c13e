// A review that a page has asked for. Each window may run one. Its report is archived here, since the page may be locked or
// gone by then. The trail keeps its stages and the titles of its findings, never the contract.

import { MAX_LAW_REFS_PER_REQUEST } from '../../shared/library/search'
import type { ContractClause } from '../../shared/review/contract'
import type { ReviewConfig, ReviewDone, ReviewEvent, ReviewReport } from '../../shared/review/report'
import { describeChatError } from '../ai/chatErrors'
import { findEndpoint } from '../ai/consent'
import { saveAiRecord } from '../ai/records'
import { startWorkflowRun, type WorkflowRun } from '../audit/workflowRuns'
import { pushEventToAll } from '../base/appWindows'
import { getDatabase } from '../base/database'
import { nextTurn } from '../base/pause'
import type { Task } from '../base/serve'
import { toUserMessage } from '../base/userMessages'
import { resolveLawRefs } from '../library/citedArticles'
import { listCustomChecklistItems } from './checklistItems'
import type { LawRefResolver } from './citations'
import { executeContractReview } from './executeReview'

/** Ends with the review. What it finds comes as events. */
export async function startContractReview(
  task: Task,
  fileName: string,
  clauses: ContractClause[],
  config: ReviewConfig,
): Promise<void> {
  const tell = (event: ReviewEvent) => task.push('onReviewProgress', event)
  const { endpoint, refusal } = await findEndpoint()
  if (!endpoint) return tell({ kind: 'error', message: refusal })
  // The user may have stopped the review while the question about the cloud stood open.
  if (task.signal.aborted) return
  const run = startWorkflowRun({ entry: 'review', bot: 'review-bot', title: fileName })
  try {
    const report = await executeContractReview({
      endpoint,
      fileName,
      clauses,
      config,
      resolveRefs,
      customChecklist: listCustomChecklistItems(getDatabase(), config.contractType),
      onEvent: (event) => {
        if (task.signal.aborted) return
        tell(event.kind === 'done' ? { ...event, ...archiveReport(event.report) } : event)
        // Each step waits for the disk: the page gets its news before that, and the end of the run comes a turn later.
        setImmediate(recordStep, run, event)
      },
      signal: task.signal,
    })
    await nextTurn()
    if (report) run.finish('done', `${report.findings.length} 条意见`)
    else run.finish(task.signal.aborted ? 'canceled' : 'error')
  } catch (error) {
    await nextTurn()
    if (task.signal.aborted) return run.finish('canceled')
    console.error('Contract review failed:', error)
    const message = describeChatError(error, endpoint.provider)
    tell({ kind: 'error', message })
    run.finish('error', message)
  }
}

function archiveReport(report: ReviewReport): Pick<ReviewDone, 'recordId' | 'storeFailure'> {
  try {
    const { id } = saveAiRecord(getDatabase(), 'review', report.fileName, report)
    pushEventToAll('onDataChanged')
    return { recordId: id }
  } catch (error) {
    console.error('Review report not archived:', error)
    return { storeFailure: toUserMessage(error, '检查磁盘空间后再试一次。') }
  }
}

function recordStep(run: WorkflowRun, event: ReviewEvent): void {
  if (event.kind === 'stage') run.step({ kind: 'text', summary: event.message })
  if (event.kind !== 'finding') return
  const { severity, title } = event.finding
  run.step({ kind: 'tool_result', summary: `${severity}｜${title}` })
}

const resolveRefs: LawRefResolver = (refs) =>
  Array.from({ length: Math.ceil(refs.length / MAX_LAW_REFS_PER_REQUEST) }, (_, index) =>
    resolveLawRefs(getDatabase(), refs.slice(index * MAX_LAW_REFS_PER_REQUEST, (index + 1) * MAX_LAW_REFS_PER_REQUEST)),
  ).flat()
