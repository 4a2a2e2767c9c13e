import fs from 'node:fs'
import path from 'node:path'
import { expect, test, vi } from 'vitest'
import { readSettingsFile, writeSettingsFile } from './settingsFile'
import { makeTestFolder } from './testFolder'

test('a write that ends halfway leaves the old settings and nothing else', () => {
  const folder = makeTestFolder()
  const file = path.join(folder, 'preferences.json')
  writeSettingsFile(file, '{"aiLocalOnly":true}')
  const { writeFileSync } = fs
  const half = vi.spyOn(fs, 'writeFileSync').mockImplementation((target, text) => {
    writeFileSync(target, String(text).slice(0, 9))
    throw new Error('The disk is full')
  })
  expect(() => writeSettingsFile(file, '{"aiLocalOnly":false}')).toThrow('The disk is full')
  half.mockRestore()
  expect(readSettingsFile(file)).toEqual({ aiLocalOnly: true })
  expect(fs.readdirSync(folder)).toEqual(['preferences.json'])
})
