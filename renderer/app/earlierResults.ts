// Answers and reviews that ended behind the lock. Earlier versions of the program kept them in the page for their next start,
// and after an update that start is this one's. Today the main process stores them by itself.

import type { ReviewReport } from '../../shared/review/report'
import { saveRescued } from '../base/autosave'
import { useAppStore } from '../base/store'

type Answer = { question: string }
/** With a record when the report was in the archive and was changed since. */
type Review = { report: ReviewReport; recordId?: string }

export function saveEarlierResults(): void {
  saveRescued<Answer>('law-answer-', () => thenReload((answer) => kestrane.saveAiRecord('qa', answer.question, answer)))
  saveRescued<Review>('review-', () =>
    thenReload(({ report, recordId }) =>
      recordId ? kestrane.updateAiRecord(recordId, report) : kestrane.saveAiRecord('review', report.fileName, report),
    ),
  )
}

/** The lists may have been read already. */
function thenReload<Value>(store: (value: Value) => Promise<unknown>) {
  return async (value: Value) => {
    await store(value)
    useAppStore.getState().markDataChanged()
  }
}
