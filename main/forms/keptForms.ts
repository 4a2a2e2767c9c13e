// What lawyers have put into the forms, one record for each form and case. Fields are known by their labels: a new release may
// number them anew, and then a value must not come up in another field.

import type { Database } from 'better-sqlite3'
import { joinTexts } from '../../shared/base/mergeTexts'
import {
  type FormChanges,
  type FormSchema,
  type FormValue,
  isEmptyValue,
  type KeptField,
  type KeptForm,
} from '../../shared/forms/formTypes'
import { matchLawyerSlot } from '../../shared/forms/lawyerSlots'
import { lawyerProfile } from '../base/preferences'
import { hasFolder } from '../folders/folderRows'

export function readKeptForm(db: Database, { id, slots }: FormSchema, folderId?: string): KeptForm {
  const fields = readFields(db, id, folderId)
  const names = nameFields(slots)
  const kept: KeptForm = { values: {}, owners: {} }
  const isSame = isSameLawyer(fields)
  for (const { key, label } of slots) {
    const { value, owner, isLawyers } = fields[names.get(key) ?? ''] ?? {}
    // Of the same lawyer the settings know the present telephone.
    const isRenewed = isLawyers && isSame && lawyerProfile()[matchLawyerSlot(label)?.field ?? 'name'] !== ''
    if (value !== undefined && !isRenewed) kept.values[key] = value
    if (owner !== undefined) kept.owners[key] = owner
  }
  return kept
}

/** Fields that aren't among the changes stay as any window has left them. Nothing is kept for a case that was deleted. */
export function keepForm(db: Database, { id, slots }: FormSchema, changes: FormChanges, folderId?: string): boolean {
  if (folderId !== undefined && !hasFolder(db, folderId)) return false
  const names = nameFields(slots)
  return db.transaction(() => {
    const known = changes.isCleared ? {} : readFields(db, id, folderId)
    let hasJoined = false
    const changed = slots.flatMap(({ key, type }): [string, KeptField | undefined][] => {
      const [field, name = ''] = [changes.fields[key], names.get(key)]
      if (!field) return field === null ? [[name, undefined]] : []
      const { from = '', ...own } = field
      const joined = type === 'longText' ? joinValues(from, known[name]?.value, own.value) : own.value
      hasJoined ||= joined !== own.value
      return [[name, { ...own, value: joined }]]
    })
    const fields = JSON.stringify(addLawyer(slots, names, { ...known, ...Object.fromEntries(changed) }))
    db.prepare('DELETE FROM kept_forms WHERE form_id = ? AND folder_id IS ?').run(id, folderId ?? null)
    if (fields === '{}') return hasJoined
    const insert = db.prepare(
      'INSERT INTO kept_forms (form_id, folder_id, content_json, updated_at) VALUES (?, ?, ?, ?)',
    )
    insert.run(id, folderId ?? null, fields, new Date().toISOString())
    return hasJoined
  })()
}

/** A form in which something stands takes along what the settings of this computer say of the lawyer: a backup holds no settings,
 *  and a colleague has others. */
function addLawyer(slots: FormSchema['slots'], names: Map<string, string>, fields: KeptFields): KeptFields {
  const isBegun = Object.values(fields).some((field) => field && !field.isLawyers && !isEmptyValue(field.value))
  if (!isBegun || !isSameLawyer(fields)) return fields
  const profile = lawyerProfile()
  const added = slots.flatMap(({ key, label }): [string, KeptField][] => {
    const [name = '', match] = [names.get(key), matchLawyerSlot(label)]
    const value = match?.mode === 'auto' ? profile[match.field] : ''
    const { [name]: own } = fields
    return value && (own?.isLawyers || isEmptyValue(own?.value)) ? [[name, { value, isLawyers: true }]] : []
  })
  return { ...fields, ...Object.fromEntries(added) }
}

/** Whether the form holds no other lawyer's details than those of the settings. */
function isSameLawyer(fields: KeptFields): boolean {
  const stored = Object.values(fields).filter((field) => field?.isLawyers)
  return stored.length === 0 || stored.some((field) => field?.value === lawyerProfile().name)
}

/** Two windows may write in one field. */
function joinValues(from: string, there: FormValue = '', own: FormValue): FormValue {
  return typeof there === 'string' && typeof own === 'string' ? joinTexts(from, there, own) : own
}

type KeptFields = Record<string, KeptField | undefined>

function readFields(db: Database, formId: string, folderId?: string): KeptFields {
  const stored = db
    .prepare<[string, string | null], string>(
      'SELECT content_json FROM kept_forms WHERE form_id = ? AND folder_id IS ?',
    )
    .pluck()
    .get(formId, folderId ?? null)
  return stored ? JSON.parse(stored) : {}
}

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
