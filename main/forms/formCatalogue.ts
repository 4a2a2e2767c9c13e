// The court forms that ship with the program: for each a schema, and a Word template in which markers stand where something
// is to be filled in.

import fs from 'node:fs'
import path from 'node:path'
import { type FormSchema, type FormSummary, summarizeFormSchema } from '../../shared/forms/formTypes'
import { findResource } from '../base/resources'

let schemas: FormSchema[] | null = null

/** Read once, and the same objects for all callers. Sorted by file name. */
export function loadFormSchemas(): FormSchema[] {
  schemas ??= readSchemas()
  return schemas
}

export function listFormTypes(): FormSummary[] {
  return loadFormSchemas().map(summarizeFormSchema)
}

export function getFormSchema(formId: string): FormSchema | null {
  return loadFormSchemas().find(({ id }) => id === formId) ?? null
}

/** Null when the template isn't there. */
export function templatePathFor({ sourceFile }: FormSchema): string | null {
  const file = findResource(path.join('data/forms/templates', sourceFile))
  return fs.existsSync(file) ? file : null
}

function readSchemas(): FormSchema[] {
  const folder = findResource('data/forms/schemas')
  if (!fs.existsSync(folder)) return []
  const files = fs.readdirSync(folder).filter((name) => name.endsWith('.json'))
  return files.sort().flatMap((name) => readSchema(path.join(folder, name)) ?? [])
}

/** A form that can't be read takes no other with it. */
function readSchema(file: string): FormSchema | null {
  try {
    const schema = JSON.parse(fs.readFileSync(file, 'utf8'))
    if (schema?.schemaVersion === 1 && schema.id && Array.isArray(schema.slots) && schema.slots.length > 0)
      return schema
    console.error('Skipping malformed form schema:', path.basename(file))
  } catch (error) {
    console.error('Failed to read form schema:', path.basename(file), error)
  }
  return null
}
