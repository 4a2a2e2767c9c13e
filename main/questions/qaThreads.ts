// Talks about the law: the answers that share a thread, also those that no list shows any more.

import type { Database } from 'better-sqlite3'
import { deleteAiRecords } from '../ai/records'

/** An answer without a thread is one of its own, by the record's id. */
const IS_OF_THREAD = `kind = 'qa' AND COALESCE(IIF(json_valid(payload_json), payload_json ->> 'threadId', NULL), id) = ?`

export function countQaThread(db: Database, threadId: string): number {
  const count = db.prepare<[string], number>(`SELECT COUNT(*) FROM ai_records WHERE ${IS_OF_THREAD}`).pluck()
  return count.get(threadId) ?? 0
}

export function deleteQaThread(db: Database, threadId: string): void {
  deleteAiRecords(db, IS_OF_THREAD, threadId)
}
