// The templates that the user has made of drafts.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import { parseJson } from '../../shared/base/parseJson'
import type { DraftTemplateInput, SavedDraftTemplate } from '../../shared/drafts/draftTemplate'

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
    createdAt: new Date().toISOString(),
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
