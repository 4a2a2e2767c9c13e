import type { Database } from 'better-sqlite3'
import type { AiRecord } from '../../shared/ai/records'
import type { DraftRecordPayload } from '../../shared/drafts/draftRecord'
import { mergeDraft, type PlaceChanges } from '../../shared/drafts/mergeDraft'
import { getAiRecord, updateAiRecord } from '../ai/records'

/** In one transaction: another window may have stored the same draft since. */
export function updateDraft(
  db: Database,
  recordId: string,
  draft: DraftRecordPayload,
  changes: PlaceChanges,
): AiRecord | null {
  return db.transaction(() => {
    const record = getAiRecord(db, recordId)
    if (!record) return null
    const payload = mergeDraft(record.payload, draft, changes)
    updateAiRecord(db, recordId, payload)
    return { ...record, payload }
  })()
}
