// Talks about the law: the answers that share a thread, also those that no list shows any more.

import type { Database } from 'better-sqlite3'
import type { AiRecord } from '../../shared/ai/records'
import { deleteAiRecords, getAiRecord } from '../ai/records'

/** An answer without a thread is one of its own, by the record's id. */
const THREAD = `COALESCE(IIF(json_valid(payload_json), payload_json ->> 'threadId', NULL), id)`
const IS_OF_THREAD = `kind = 'qa' AND ${THREAD} = ?`

/** What a list of the `count` newest answers lacks of the talks that it holds. */
export function listRestOfQaThreads(db: Database, count: number): AiRecord[] {
  const ids = db.prepare<[number], string>(
    `WITH newest AS (
      SELECT id, ${THREAD} AS thread FROM ai_records WHERE kind = 'qa' ORDER BY created_at DESC, rowid DESC LIMIT ?
    )
    SELECT id FROM ai_records
    WHERE kind = 'qa' AND ${THREAD} IN (SELECT thread FROM newest) AND id NOT IN (SELECT id FROM newest)`,
  )
  return ids
    .pluck()
    .all(count)
    .flatMap((id) => getAiRecord(db, id) ?? [])
}

export function countQaThread(db: Database, threadId: string): number {
  const count = db.prepare<[string], number>(`SELECT COUNT(*) FROM ai_records WHERE ${IS_OF_THREAD}`).pluck()
  return count.get(threadId) ?? 0
}

export function deleteQaThread(db: Database, threadId: string): void {
  deleteAiRecords(db, IS_OF_THREAD, threadId)
}
