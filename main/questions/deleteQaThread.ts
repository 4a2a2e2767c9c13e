import type { Database } from 'better-sqlite3'

/** An answer without a thread is one of its own, by the record's id. */
export function deleteQaThread(db: Database, threadId: string): void {
  db.prepare(
    `DELETE FROM ai_records WHERE kind = 'qa'
      AND COALESCE(IIF(json_valid(payload_json), payload_json ->> 'threadId', NULL), id) = ?`,
  ).run(threadId)
}
