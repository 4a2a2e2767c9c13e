// What the lawyer makes of a finding goes into the archived report by itself: another window may have changed the others.

import type { Database } from 'better-sqlite3'
import type { ReviewFinding, ReviewReport } from '../../shared/review/report'
import { putFinding } from '../../shared/review/reviewStatistics'
import { getAiRecord, updateAiRecord } from '../ai/records'

/** False when the report was deleted meanwhile. */
export function saveReviewFinding(db: Database, recordId: string, finding: ReviewFinding): boolean {
  const record = getAiRecord(db, recordId)
  // Archived by this program as the report that it is.
  return record !== null && updateAiRecord(db, recordId, putFinding(record.payload as ReviewReport, finding))
}
