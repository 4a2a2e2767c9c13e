// Makes the schemas and templates of data/forms: from the program's own forms, and from the sheets that courts have
// published, as far as they lie in its folder `official` with their list of sources.

import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { compileFormTemplate, type FormSource } from './formCompiler'
import { OWN_FORMS } from './ownForms'
import { writeForm } from './writeForm'

/** By their names below data/forms. */
export type FormFiles = Map<string, Uint8Array>

export async function makeForms(officialFolder: string): Promise<FormFiles> {
  const files: FormFiles = new Map()
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-forms-'))
  try {
    for (const form of OWN_FORMS) {
      const file = `${form.name}.docx`
      fs.writeFileSync(path.join(folder, file), await writeForm(form))
      addForm(files, folder, { file, name: form.name, category: form.category, url: '' }, form.required)
    }
  } finally {
    fs.rmSync(folder, { recursive: true })
  }
  for (const source of readSources(officialFolder)) addForm(files, officialFolder, source)
  return files
}

function addForm(files: FormFiles, folder: string, source: FormSource, required: string[] = []): void {
  const { schema, templateBytes } = compileFormTemplate(folder, source)
  for (const slot of schema.slots) slot.required ||= required.includes(slot.label)
  // The program lists the forms by the names of these files.
  const place = String(files.size / 2 + 1).padStart(3, '0')
  files.set(`schemas/${place} ${schema.id}.json`, new TextEncoder().encode(`${JSON.stringify(schema, null, 1)}\n`))
  files.set(`templates/${schema.sourceFile}`, templateBytes)
}

function readSources(officialFolder: string): FormSource[] {
  const list = path.join(officialFolder, 'sources.json')
  return fs.existsSync(list) ? JSON.parse(fs.readFileSync(list, 'utf8')) : []
}
