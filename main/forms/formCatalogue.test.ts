import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { getFormSchema, listFormTypes, templatePathFor } from './formCatalogue'

const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-forms-'))
vi.mock('../base/resources', () => ({ findResource: (file: string) => path.join(folder, file) }))
afterAll(() => fs.rmSync(folder, { recursive: true }))

function write(file: string, content: unknown): void {
  const place = path.join(folder, 'data/forms', file)
  fs.mkdirSync(path.dirname(place), { recursive: true })
  fs.writeFileSync(place, typeof content === 'string' ? content : JSON.stringify(content))
}

const slots = [{ required: true }, { required: false }]
const form = { schemaVersion: 1, id: '起诉状', name: '甲', category: '', sourceUrl: '', sourceFile: 'a.docx', slots }

test('a form that can’t be read takes no other with it, and of two with one id the first counts', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  write('schemas/2.json', { ...form, name: '乙', sourceUrl: 'https://court.example', convertedFromDoc: true })
  write('schemas/1.json', form)
  write('schemas/3.json', { ...form, schemaVersion: 2 })
  write('schemas/4.json', { ...form, slots: [] })
  write('schemas/5.json', '{')
  write('schemas/6.JSON', form)
  const summary = { id: '起诉状', category: '', fieldCount: 2, requiredCount: 1 }
  expect(listFormTypes()).toEqual([
    { ...summary, name: '甲', isOfficial: false },
    { ...summary, name: '乙', isOfficial: true, convertedFromDoc: true },
  ])
  expect(getFormSchema('起诉状')?.name).toBe('甲')
  expect(log).toHaveBeenCalledTimes(3)
})

test('a form whose template is gone has none', () => {
  write('templates/a.docx', '')
  const schema = getFormSchema('起诉状')
  expect(schema && templatePathFor(schema)).toBe(path.join(folder, 'data/forms/templates/a.docx'))
  expect(schema && templatePathFor({ ...schema, sourceFile: 'b.docx' })).toBeNull()
})
