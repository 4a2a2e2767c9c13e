import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { expect, test, vi } from 'vitest'
import { makeTestFolder } from '../base/testFolder'
import { removeLeftovers } from './temporaryFiles'

test("clients' pages that a crash left behind go at the next start", () => {
  const folder = makeTestFolder()
  vi.spyOn(os, 'tmpdir').mockReturnValue(folder)
  const hourAgo = new Date(Date.now() - 60 * 60_000)
  for (const name of ['kestrane-ocr-old', 'kestrane-ocr-running', 'other-ocr-old']) {
    fs.mkdirSync(path.join(folder, name))
    fs.writeFileSync(path.join(folder, name, 'page-1.png'), 'x')
  }
  fs.writeFileSync(path.join(folder, 'kestrane-export-old.html'), 'x')
  for (const name of ['kestrane-ocr-old', 'other-ocr-old', 'kestrane-export-old.html']) {
    fs.utimesSync(path.join(folder, name), hourAgo, hourAgo)
  }
  removeLeftovers()
  expect(fs.readdirSync(folder).sort()).toEqual(['kestrane-ocr-running', 'other-ocr-old'])
})
