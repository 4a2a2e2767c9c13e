import fs from 'node:fs'
import path from 'node:path'
import { app } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { settingsFile } from './settingsFile'
import { makeTestFolder } from './testFolder'

const notes = settingsFile('notes.json', (stored) => (Array.isArray(stored) ? stored.map(String) : []))
let folder: string
let file: string

beforeEach(() => {
  folder = makeTestFolder()
  app.setPath('userData', folder)
  file = path.join(folder, 'notes.json')
})

test('a change begins with what another window stored last, and only the user can read the file', () => {
  expect(notes.read()).toEqual([])
  fs.writeFileSync(file, '["甲"]', { mode: 0o644 })
  expect(notes.change((old) => [...old, '乙'])).toEqual(['甲', '乙'])
  expect(notes.read()).toEqual(['甲', '乙'])
  expect(fs.statSync(file).mode & 0o777).toBe(0o600)
  notes.remove()
  expect(notes.read()).toEqual([])
})

test('a write that ends halfway leaves the old settings and nothing else', () => {
  notes.change(() => ['甲'])
  const { writeFileSync } = fs
  const half = vi.spyOn(fs, 'writeFileSync').mockImplementation((target, text) => {
    writeFileSync(target, String(text).slice(0, 3))
    throw new Error('The disk is full')
  })
  expect(() => notes.change(() => ['乙'])).toThrow('设置没有改动')
  half.mockRestore()
  expect(notes.read()).toEqual(['甲'])
  expect(fs.readdirSync(folder)).toEqual(['notes.json'])
})

test('a file that is busy for a moment is read, and one that stays busy is never taken for an empty one', () => {
  notes.change(() => ['甲'])
  const busy = () => {
    throw Object.assign(new Error('EBUSY: resource busy or locked'), { code: 'EBUSY' })
  }
  const read = vi.spyOn(fs, 'readFileSync').mockImplementationOnce(busy)
  expect(notes.read()).toEqual(['甲'])
  read.mockImplementation(busy)
  expect(() => notes.read()).toThrow('EBUSY')
  expect(() => notes.change(() => [])).toThrow('设置没有改动')
  read.mockRestore()
  expect(notes.read()).toEqual(['甲'])
})

test('a damaged file counts as empty and is kept beside the new one', () => {
  fs.writeFileSync(file, '["甲", "乙')
  expect(notes.read()).toEqual([])
  notes.change(() => ['丙'])
  expect(fs.readFileSync(`${file}.damaged`, 'utf8')).toBe('["甲", "乙')
})
