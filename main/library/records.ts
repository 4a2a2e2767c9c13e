// The small stores of AI results: archived records, cached model answers, draft templates and checklist items.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import { parseJson } from '../../shared/base/parseJson'
import type {
  AiCacheEntry,
  AiRecord,
  AiRecordKind,
  ChecklistItem,
  DraftTemplateInput,
  SavedDraftTemplate,
} from '../../shared/library/records'

const MAX_AI_CACHE_ROWS = 500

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

export function saveAiRecord(db: Database, kind: AiRecordKind, title: string, payload: unknown): AiRecord {
  const record = { id: randomUUID(), kind, title: title.trim() || '未命名', payload, createdAt: now() }
  db.prepare('INSERT INTO ai_records (id, kind, title, payload_json, created_at) VALUES (?, ?, ?, ?, ?)').run(
    record.id,
    record.kind,
    record.title,
    JSON.stringify(payload),
    record.createdAt,
  )
  return record
}

/** The record keeps its title and its place in the lists. False when it was deleted meanwhile. */
export function updateAiRecord(db: Database, recordId: string, payload: unknown): boolean {
  const update = db.prepare('UPDATE ai_records SET payload_json = ? WHERE id = ?')
  return update.run(JSON.stringify(payload), recordId).changes > 0
}

export function deleteAiRecord(db: Database, recordId: string): void {
  db.prepare('DELETE FROM ai_records WHERE id = ?').run(recordId)
}

/** Empties the response cache too, so that no deleted result can be replayed. Answers how many records there were. */
export function clearAiRecords(db: Database): number {
  return db.transaction(() => {
    const { changes } = db.prepare('DELETE FROM ai_records').run()
    clearAiCache(db)
    return changes
  })()
}

/** Answers how many answers there were. */
export function clearAiCache(db: Database): number {
  return db.prepare('DELETE FROM ai_cache').run().changes
}

/** Counts the hit. */
export function getAiCacheEntry(db: Database, fingerprint: string): AiCacheEntry | null {
  const entry = db
    .prepare<[string, string], AiCacheEntry>(
      `UPDATE ai_cache SET hits = hits + 1, last_hit_at = ? WHERE fingerprint = ?
      RETURNING fingerprint, model, feature, response, created_at AS createdAt`,
    )
    .get(now(), fingerprint)
  return entry ?? null
}

export function putAiCacheEntry(db: Database, entry: Omit<AiCacheEntry, 'createdAt'>): void {
  db.transaction(() => {
    db.prepare(
      `INSERT INTO ai_cache (fingerprint, model, feature, response, created_at) VALUES (?, ?, ?, ?, ?)
      ON CONFLICT (fingerprint) DO UPDATE SET response = excluded.response, created_at = excluded.created_at`,
    ).run(entry.fingerprint, entry.model, entry.feature, entry.response, now())
    trimAiCache(db, entry.fingerprint)
  })()
}

/** The answer just stored stays even when the clock was set back and others look newer. */
function trimAiCache(db: Database, storedFingerprint: string): void {
  db.prepare(
    `DELETE FROM ai_cache WHERE rowid IN (
      SELECT rowid FROM ai_cache WHERE fingerprint <> ? ORDER BY created_at DESC, rowid DESC LIMIT -1 OFFSET ?
    )`,
  ).run(storedFingerprint, MAX_AI_CACHE_ROWS - 1)
}

/** The newest first, without templates that can't be read. */
export function listDraftTemplates(db: Database): SavedDraftTemplate[] {
  const rows = db
    .prepare<[], Omit<SavedDraftTemplate, 'template'> & { templateJson: string }>(
      `SELECT id, name, base_type AS baseType, template_json AS templateJson, created_at AS createdAt
      FROM draft_templates ORDER BY created_at DESC, rowid DESC`,
    )
    .all()
  return rows
    .map(({ templateJson, ...saved }) => ({ ...saved, template: parseJson(templateJson) }))
    .filter((saved) => saved.template !== undefined)
}

export function saveDraftTemplate(db: Database, input: DraftTemplateInput): SavedDraftTemplate {
  const saved = {
    id: randomUUID(),
    name: input.name.trim() || '未命名模板',
    baseType: input.baseType,
    template: input.template,
    createdAt: now(),
  }
  db.prepare('INSERT INTO draft_templates (id, name, base_type, template_json, created_at) VALUES (?, ?, ?, ?, ?)').run(
    saved.id,
    saved.name,
    saved.baseType,
    JSON.stringify(saved.template),
    saved.createdAt,
  )
  return saved
}

export function deleteDraftTemplate(db: Database, templateId: string): void {
  db.prepare('DELETE FROM draft_templates WHERE id = ?').run(templateId)
}

/** The points that the user added to the checklist of a contract type, in the order in which they came. */
export function listCustomChecklistItems(db: Database, contractType: string): ChecklistItem[] {
  return db
    .prepare<[string], ChecklistItem>(
      'SELECT id, title, description FROM review_checklist_items WHERE contract_type = ? ORDER BY created_at, rowid',
    )
    .all(contractType)
    .map((item) => ({ ...item, isCustom: true }))
}

export function createChecklistItem(
  db: Database,
  contractType: string,
  title: string,
  description: string,
): ChecklistItem {
  const item = {
    id: `custom-${randomUUID()}`,
    title: title.trim(),
    description: description.trim(),
    isCustom: true,
  }
  db.prepare(
    'INSERT INTO review_checklist_items (id, contract_type, title, description, created_at) VALUES (?, ?, ?, ?, ?)',
  ).run(item.id, contractType, item.title, item.description, now())
  return item
}

export function deleteChecklistItem(db: Database, itemId: string): void {
  db.prepare('DELETE FROM review_checklist_items WHERE id = ?').run(itemId)
}

function now(): string {
  return new Date().toISOString()
}
