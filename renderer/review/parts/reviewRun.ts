// Reports on their way to their records. A finished report is archived whether or not a page shows it, and what the lawyer
// changes goes into the record of that very report.

import type { ReviewReport } from '../../../shared/review/report'
import { keepSaved, saveRescued } from '../../base/autosave'

export type ShownReport = {
  report: ReviewReport
  /** Names the report in this window, also before it has a record. */
  key: string
  /** Of a report that comes from the archive. */
  recordId?: string
}

const KEY_PREFIX = 'review-'
/** A report gets its record once, however often it changes meanwhile. */
const records = new Map<string, Promise<string>>()

export function archiveReport(shown: ShownReport): void {
  keepSaved(KEY_PREFIX + shown.key, shown, writeReport)
}

/** Reports that a window took with it unsaved: the program was locked, or the disk full. */
export function archiveRescuedReports(): void {
  saveRescued(KEY_PREFIX, () => writeReport)
}

async function writeReport({ report, key, recordId }: ShownReport): Promise<void> {
  const known = recordId ?? (await records.get(key))
  if (known) {
    await kestrane.updateAiRecord(known, report)
    return
  }
  const created = kestrane.saveAiRecord('review', report.fileName, report).then(({ id }) => id)
  records.set(key, created)
  try {
    await created
  } catch (error) {
    records.delete(key)
    throw error
  }
}
