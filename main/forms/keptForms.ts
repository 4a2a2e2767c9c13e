// What lawyers have put into the forms, one record for each form and case. Fields are known by their labels: a new release may
// number them anew, and then a value must not come up in another field.

import type { Database } from 'better-sqlite3'
import type { FormSchema, FormValue, KeptForm } from '../../shared/forms/formTypes'
import { hasFolder } from '../folders/folderRows'

export function readKeptForm(db: Database, { id, slots }: FormSchema, folderId?: string): KeptForm {
  const stored = db
    .prepare<[string, string | null], string>(
      'SELECT content_json FROM kept_forms WHERE form_id = ? AND folder_id IS ?',
    )
    .pluck()
    .get(id, folderId ?? null)
  const fields: Record<string, KeptField | undefined> = stored ? JSON.parse(stored) : {}
  const kept: KeptForm = { values: {}, owners: {} }
  for (const [key, name] of nameFields(slots)) {
    const { value, owner } = fields[name] ?? {}
    if (value !== undefined) kept.values[key] = value
    if (owner !== undefined) kept.owners[key] = owner
  }
  return kept
}

/** Nothing is kept for a case that was deleted. */
export function keepForm(
  db: Database,
  { id, slots }: FormSchema,
  { values, owners }: KeptForm,
  folderId?: string,
): void {
  if (folderId !== undefined && !hasFolder(db, folderId)) return
  const fields = Array.from(nameFields(slots)).flatMap(([key, name]): [string, KeptField][] => {
    const value = values[key]
    return value === undefined ? [] : [[name, { value, owner: owners[key] }]]
  })
  db.transaction(() => {
    db.prepare('DELETE FROM kept_forms WHERE form_id = ? AND folder_id IS ?').run(id, folderId ?? null)
    if (fields.length === 0) return
    const insert = db.prepare(
      'INSERT INTO kept_forms (form_id, folder_id, content_json, updated_at) VALUES (?, ?, ?, ?)',
    )
    insert.run(id, folderId ?? null, JSON.stringify(Object.fromEntries(fields)), new Date().toISOString())
  })()
}

type KeptField = { value: FormValue; owner?: string }

/** By slot key. Where a form repeats a label, its place among the equal ones belongs to the name. */
function nameFields(slots: FormSchema['slots']): Map<string, string> {
  const counts = new Map<string, number>()
  return new Map(
    slots.map(({ key, label }) => {
      const count = (counts.get(label) ?? 0) + 1
      counts.set(label, count)
      return [key, count === 1 ? label : `${label} ${count}`]
    }),
  )
}
