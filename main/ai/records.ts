// The archived results of the AI features: answers, digests, drafts and reviews.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import type { AiRecord, AiRecordKind } from '../../shared/ai/records'
import { clearAgentRuns } from '../audit/auditTrail'
import { clearAiCache } from './aiCache'

/** The newest first. A damaged payload fails the whole list. */
export function listAiRecords(db: Database, kind: AiRecordKind, limit = 30): AiRecord[] {
  return db
    .prepare<[string, number], AiRecordRow>(
      `${SELECT_AI_RECORD} WHERE kind = ? ORDER BY created_at DESC, rowid DESC LIMIT ?`,
    )
    .all(kind, limit)
    .map(toAiRecord)
}

/** Null for one that was deleted. */
export function getAiRecord(db: Database, recordId: string): AiRecord | null {
  const row = db.prepare<[string], AiRecordRow>(`${SELECT_AI_RECORD} WHERE id = ?`).get(recordId)
  return row ? toAiRecord(row) : null
}

const SELECT_AI_RECORD = 'SELECT id, kind, title, payload_json AS payloadJson, created_at AS createdAt FROM ai_records'
type AiRecordRow = Omit<AiRecord, 'payload'> & { payloadJson: string }

function toAiRecord({ payloadJson, ...record }: AiRecordRow): AiRecord {
  return { ...record, payload: JSON.parse(payloadJson) }
}

/** A page that chooses the id can ask twice without making two records. */
export function saveAiRecord(
  db: Database,
  kind: AiRecordKind,
  title: string,
  payload: unknown,
  id: string = randomUUID(),
): AiRecord {
  return restoreAiRecord(db, { id, kind, title: title.trim() || '未命名', payload, createdAt: now() })
}

/** For one that was deleted by mistake. */
export function restoreAiRecord(db: Database, record: AiRecord): AiRecord {
  const { id, kind, title, payload, createdAt } = record
  db.prepare(
    'INSERT OR REPLACE INTO ai_records (id, kind, title, payload_json, created_at) VALUES (?, ?, ?, ?, ?)',
  ).run(id, kind, title, JSON.stringify(payload), createdAt)
  return record
}

/** The record keeps its title and its place in the lists. False when it was deleted meanwhile. */
export function updateAiRecord(db: Database, recordId: string, payload: unknown): boolean {
  const update = db.prepare('UPDATE ai_records SET payload_json = ? WHERE id = ?')
  return update.run(JSON.stringify(payload), recordId).changes > 0
}

export function deleteAiRecord(db: Database, recordId: string): void {
  deleteAiRecords(db, 'id = ?', recordId)
}

/** The trail of what was asked goes too. Answers how many there were. */
export function clearAiRecords(db: Database): { recordCount: number; runCount: number } {
  return db.transaction(() => ({ recordCount: deleteAiRecords(db, 'TRUE'), runCount: clearAgentRuns(db) }))()
}

/** Empties the response cache too: nobody can tell which of its answers belong to a deleted result. */
export function deleteAiRecords(db: Database, condition: string, ...values: string[]): number {
  return db.transaction(() => {
    clearAiCache(db)
    return db.prepare(`DELETE FROM ai_records WHERE ${condition}`).run(...values).changes
  })()
}

function now(): string {
  return new Date().toISOString()
}
