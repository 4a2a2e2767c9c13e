import type { Database } from 'better-sqlite3'
import type { AiRecord } from '../../shared/ai/records'
import { type DraftRecordPayload, mergeDraft } from '../../shared/drafts/draftRecord'
import { getAiRecord, updateAiRecord } from '../ai/records'

/** Several windows may have the same draft open: each stores only the places that were changed there. */
export function updateDraft(
  db: Database,
  recordId: string,
  draft: DraftRecordPayload,
  changedIds: string[],
): AiRecord | null {
  return db.transaction(() => {
    const record = getAiRecord(db, recordId)
    if (!record) return null
    const payload = mergeDraft(record.payload, draft, changedIds)
    updateAiRecord(db, recordId, payload)
    return { ...record, payload }
  })()
}
