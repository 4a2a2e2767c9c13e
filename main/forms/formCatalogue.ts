// The court forms that ship with the program: for each a schema, and a Word template in which markers stand where something
// is to be filled in.

import fs from 'node:fs'
import path from 'node:path'
import { type FormSchema, type FormSummary, summarizeFormSchema } from '../../shared/forms/formTypes'

type ResourceKind = 'schemas' | 'templates'

let findRoots: () => string[] = () => []
let schemas: FormSchema[] | null = null

/** `probe` answers the folders that may hold the forms, the first choice first. */
export function setFormsRoots(probe: () => string[]): void {
  findRoots = probe
}

/** Read once, and the same objects for all callers. Sorted by file name. */
export function loadFormSchemas(): FormSchema[] {
  schemas ??= readSchemas()
  return schemas
}

export function clearFormCache(): void {
  schemas = null
}

export function listFormTypes(): FormSummary[] {
  return loadFormSchemas().map(summarizeFormSchema)
}

export function getFormSchema(formId: string): FormSchema | null {
  return loadFormSchemas().find(({ id }) => id === formId) ?? null
}

/** Null when the template isn't there. */
export function templatePathFor({ sourceFile }: FormSchema): string | null {
  const folder = findFolder('templates')
  const file = folder && path.join(folder, sourceFile)
  return file && fs.existsSync(file) ? file : null
}

/** Schemas and templates may lie under different roots. */
function findFolder(kind: ResourceKind): string | undefined {
  return findRoots()
    .map((root) => path.join(root, kind))
    .find((folder) => fs.existsSync(folder))
}

function readSchemas(): FormSchema[] {
  const folder = findFolder('schemas')
  if (!folder) return []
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
