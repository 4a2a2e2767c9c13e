// The points that the user has added to the checklists of contracts.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import type { ChecklistItem } from '../../shared/review/report'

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
  ).run(item.id, contractType, item.title, item.description, new Date().toISOString())
  return item
}

export function deleteChecklistItem(db: Database, itemId: string): void {
  db.prepare('DELETE FROM review_checklist_items WHERE id = ?').run(itemId)
}
