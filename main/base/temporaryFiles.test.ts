import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { makeTestFolder } from '../base/testFolder'
import { removeLeftovers, withFileBeside, withTemporaryFolder } from './temporaryFiles'

let folder: string

beforeEach(() => {
  vi.restoreAllMocks()
  folder = makeTestFolder()
  vi.spyOn(os, 'tmpdir').mockReturnValue(folder)
})

/** The program is gone before the work ends. */
function crashWithin(begin: (use: (place: string) => Promise<void>) => Promise<unknown>): Promise<string> {
  return new Promise((resolve) => {
    void begin((place) => {
      resolve(place)
      return new Promise(() => {})
    })
  })
}

test("clients' data that a crash left behind go at the next start, and nothing else does", async () => {
  const pages = await crashWithin((use) => withTemporaryFolder('ocr', use))
  fs.writeFileSync(path.join(pages, 'page-1.png'), 'x')
  const file = await crashWithin((use) => withFileBeside(path.join(folder, '备份.db'), use))
  for (const name of [file, `${file}-journal`, path.join(folder, '备份.db')]) fs.writeFileSync(name, 'x')
  removeLeftovers()
  expect(fs.readdirSync(folder)).toEqual(['备份.db'])
})

test('a half-written backup on a stick that was pulled out goes once the stick is back', async () => {
  const stick = path.join(folder, 'stick')
  fs.mkdirSync(stick)
  const file = await crashWithin((use) => withFileBeside(path.join(stick, '备份.db'), use))
  fs.writeFileSync(file, 'x')
  fs.renameSync(stick, `${stick} elsewhere`)
  removeLeftovers()
  fs.renameSync(`${stick} elsewhere`, stick)
  removeLeftovers()
  expect(fs.readdirSync(stick)).toEqual([])
})

test('what is made in time is gone at the end, also after a failure', async () => {
  await withTemporaryFolder('export', async (place) => fs.writeFileSync(path.join(place, 'a.html'), 'x'))
  await expect(withTemporaryFolder('export', () => Promise.reject(new Error('full')))).rejects.toThrow('full')
  expect(fs.readdirSync(folder)).toEqual([])
})
