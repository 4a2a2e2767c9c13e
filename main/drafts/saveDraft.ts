import type { Database } from 'better-sqlite3'
import type { AiRecord } from '../../shared/ai/records'
import type { DraftRecordPayload } from '../../shared/drafts/draftRecord'
import { mergeDraft, type PlaceChanges } from '../../shared/drafts/mergeDraft'
import { getAiRecord, saveAiRecord, updateAiRecord } from '../ai/records'

/** In one transaction: another window may have stored the same draft since, or deleted it. */
export function saveDraft(
  db: Database,
  recordId: string,
  title: string,
  draft: DraftRecordPayload,
  changes: PlaceChanges,
): AiRecord {
  return db.transaction(() => {
    const record = getAiRecord(db, recordId)
    if (!record) return saveAiRecord(db, 'draft', title, draft, recordId)
    const payload = mergeDraft(record.payload, draft, changes)
    updateAiRecord(db, recordId, payload)
    return { ...record, payload }
  })()
}
