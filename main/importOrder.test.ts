// The areas of the main process stand on one another like storeys. An import that points up would tie two areas together
// for good: neither could then be read, tested or changed alone.

import fs from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'

/** From the cellar to the roof. */
const STOREYS = [
  ['base'],
  ['audit', 'documents', 'privacy'],
  ['ai'],
  ['statistics'],
  ['notes'],
  ['library'],
  ['corpus', 'folders'],
  ['drafts', 'forms', 'questions', 'review', 'skills'],
  ['agent'],
  ['account'],
  ['database'],
  ['backup'],
  ['app', 'work'],
]

test('no area imports from one above it', () => {
  const advice = 'Hand it in from above (a setter called at start-up), or move what both need to a storey below.'
  expect(listFiles().flatMap(upwardImports), advice).toEqual([])
})

test('the areas of the pages know nothing of the frame around them', () => {
  const folder = path.resolve(import.meta.dirname, '../renderer')
  // The gallery is a page of its own, for developers.
  const files = listFiles(folder).filter((file) => !/^(?:app|ui.gallery)\b/.test(file))
  const advice = 'What several areas need belongs to renderer/base.'
  const knowing = files.filter((file) =>
    / from '(?:\.\.\/)+app\//.test(fs.readFileSync(path.join(folder, file), 'utf8')),
  )
  expect(knowing, advice).toEqual([])
})

function listFiles(folder = import.meta.dirname): string[] {
  const files = fs.readdirSync(folder, { recursive: true, encoding: 'utf8' })
  return files.filter((file) => file.includes(path.sep) && /\.tsx?$/.test(file) && !/test\w*\.tsx?$/i.test(file))
}

function upwardImports(file: string): string[] {
  const text = fs.readFileSync(path.join(import.meta.dirname, file), 'utf8')
  // Types alone tie nothing together.
  const imports = text.replace(/^import type .*?'$/gms, '').matchAll(/from '\.\.\/(\w+)\/[^']+'$/gm)
  return [...imports]
    .map(([, area = '']) => area)
    .filter((area) => storeyOf(area) > storeyOf(file.split(path.sep)[0]))
    .map((area) => `main/${file} imports from ${area}`)
}

function storeyOf(area = ''): number {
  const storey = STOREYS.findIndex((areas) => areas.includes(area))
  if (storey === -1) throw new Error(`Give main/${area} its storey in this list`)
  return storey
}
