import fs from 'node:fs'
import path from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { makeTestFolder } from '../base/testFolder'
import { clearFormCache, getFormSchema, listFormTypes, setFormsRoots, templatePathFor } from './formCatalogue'

let roots: string[]

beforeEach(() => {
  roots = [makeTestFolder(), makeTestFolder()]
  setFormsRoots(() => roots)
  clearFormCache()
})

function write(root: number, file: string, content: unknown): void {
  const place = path.join(roots[root] ?? '', file)
  fs.mkdirSync(path.dirname(place), { recursive: true })
  fs.writeFileSync(place, typeof content === 'string' ? content : JSON.stringify(content))
}

const slots = [{ required: true }, { required: false }]
const form = { schemaVersion: 1, id: '起诉状', name: '甲', category: '', sourceUrl: '', sourceFile: 'a.docx', slots }

test('a form that can’t be read takes no other with it, and of two with one id the first counts', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  write(0, 'schemas/2.json', { ...form, name: '乙', sourceUrl: 'https://court.example', convertedFromDoc: true })
  write(0, 'schemas/1.json', form)
  write(0, 'schemas/3.json', { ...form, schemaVersion: 2 })
  write(0, 'schemas/4.json', { ...form, slots: [] })
  write(0, 'schemas/5.json', '{')
  write(0, 'schemas/6.JSON', form)
  const summary = { id: '起诉状', category: '', fieldCount: 2, requiredCount: 1 }
  expect(listFormTypes()).toEqual([
    { ...summary, name: '甲', isOfficial: false },
    { ...summary, name: '乙', isOfficial: true, convertedFromDoc: true },
  ])
  expect(getFormSchema('起诉状')?.name).toBe('甲')
  expect(log).toHaveBeenCalledTimes(3)
})

test('no forms stay no forms until the list is read anew', () => {
  expect(listFormTypes()).toEqual([])
  write(1, 'schemas/1.json', form)
  expect(listFormTypes()).toEqual([])
  clearFormCache()
  expect(listFormTypes()).toHaveLength(1)
})

test('templates come from the first folder that has any', () => {
  write(1, 'schemas/1.json', form)
  write(1, 'templates/a.docx', '')
  const schema = getFormSchema('起诉状')
  if (!schema) throw new Error('No form')
  expect(templatePathFor(schema)).toBe(path.join(roots[1] ?? '', 'templates/a.docx'))
  write(0, 'templates/b.docx', '')
  expect(templatePathFor(schema)).toBeNull()
})
