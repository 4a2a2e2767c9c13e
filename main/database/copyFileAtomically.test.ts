import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { copyFileAtomically } from './copyFileAtomically'

let folder: string
let source: string
let target: string

beforeEach(() => {
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-copy-'))
  source = path.join(folder, 'seed.db')
  target = path.join(folder, 'kestrane.db')
  fs.writeFileSync(source, 'seed')
})

afterEach(() => {
  vi.restoreAllMocks()
  fs.rmSync(folder, { recursive: true })
})

test('places the copy and leaves no temporary file, even of a read-only source', () => {
  fs.chmodSync(source, 0o444)
  expect(copyFileAtomically(source, target)).toBe(true)
  expect(fs.readFileSync(target, 'utf8')).toBe('seed')
  fs.writeFileSync(target, 'can be written')
  expect(fs.readdirSync(folder).sort()).toEqual(['kestrane.db', 'seed.db'])
})

test('a file at the target stays, whether it was there before or appeared during the copy', () => {
  const copy = fs.copyFileSync
  const appear = vi.spyOn(fs, 'copyFileSync').mockImplementation((from, to) => {
    copy(from, to)
    fs.writeFileSync(target, 'of another process')
  })
  expect(copyFileAtomically(source, target)).toBe(false)
  expect(copyFileAtomically(source, target)).toBe(false)
  expect(appear).toHaveBeenCalledOnce()
  expect(fs.readFileSync(target, 'utf8')).toBe('of another process')
  expect(fs.readdirSync(folder).sort()).toEqual(['kestrane.db', 'seed.db'])
})

test('a copy that fails leaves nothing behind', () => {
  vi.spyOn(fs, 'copyFileSync').mockImplementation((_from, to) => {
    fs.writeFileSync(to, 'half')
    throw new Error('disk full')
  })
  expect(() => copyFileAtomically(source, target)).toThrow('disk full')
  expect(fs.readdirSync(folder)).toEqual(['seed.db'])
})
