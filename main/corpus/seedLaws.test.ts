import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import type { Database } from 'better-sqlite3'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ProcessedLaw } from '../../shared/library/laws'
import { openTestDatabase } from '../database/testDatabase'
import { permanentlyDeleteLaw } from '../library/laws'
import { makeTestLaw, storeTestLaw } from '../library/testLaw'
import { importProcessedLaws } from './seedLaws'

let db: Database
let folder: string

beforeEach(() => {
  db = openTestDatabase()
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'laws-'))
  vi.spyOn(console, 'info').mockImplementation(() => {})
  ship(makeTestLaw('rent', '租赁条例', [1, 2]))
  ship(makeTestLaw('noise', '噪声条例', [1]))
})

afterEach(() => {
  vi.restoreAllMocks()
  fs.rmSync(folder, { recursive: true })
})

/** Writes until the file's time has moved on: two quick writes can fall on the same tick of the clock. */
function ship(law: ProcessedLaw): void {
  const file = path.join(folder, `${law.id}.json`)
  const readTime = () => fs.statSync(file, { throwIfNoEntry: false })?.ctimeMs
  const before = readTime()
  do fs.writeFileSync(file, JSON.stringify(law))
  while (readTime() === before)
}

/** One character differs, so the file keeps its size. */
function reword(law: ProcessedLaw, character: string): ProcessedLaw {
  const articles = law.articles.map((article) => ({ ...article, text: article.text.replace('内', character) }))
  return { ...law, articles }
}

/** A start of the program; answers how many rows it wrote. */
function start(): number {
  const countChanges = db.prepare<[], number>('SELECT total_changes()').pluck()
  const before = countChanges.get() ?? 0
  importProcessedLaws(db, folder, { skipUnchanged: true })
  return (countChanges.get() ?? 0) - before
}

function readText(articleId: string): unknown {
  return db.prepare('SELECT text FROM articles WHERE id = ?').pluck().get(articleId)
}

test('the first start takes in the laws and says so, the second writes nothing', () => {
  fs.writeFileSync(path.join(folder, 'index.json'), '[]')
  fs.writeFileSync(path.join(folder, 'notes.txt'), '')
  start()
  expect(db.prepare('SELECT id, origin FROM laws ORDER BY id').raw().all()).toEqual([
    ['noise', 'seed'],
    ['rent', 'seed'],
  ])
  expect(console.info).toHaveBeenLastCalledWith('Preinstalled laws: 2 of 2 taken in')
  expect(start()).toBe(0)
})

test('a changed file is noticed although its size and its date are the old ones', () => {
  start()
  const file = path.join(folder, 'rent.json')
  const { atime, mtime } = fs.statSync(file)
  ship(reword(makeTestLaw('rent', '租赁条例', [1, 2]), '新'))
  fs.utimesSync(file, atime, mtime)
  start()
  expect(readText('rent-0001')).toBe('租赁条例第一条的新容。')
  expect(db.prepare("SELECT 1 FROM law_data_versions WHERE law_id = 'rent'").all()).toHaveLength(2)
})

test('files that are only copied anew leave a newer text from elsewhere alone', () => {
  start()
  const newer = reword(makeTestLaw('rent', '租赁条例', [1, 2]), '新')
  permanentlyDeleteLaw(db, 'rent')
  storeTestLaw(db, newer, 'cloud')
  ship(makeTestLaw('rent', '租赁条例', [1, 2]))
  start()
  expect(readText('rent-0001')).toBe('租赁条例第一条的新容。')
})

test('a law that was deleted for good stays away, whatever its file says, until it comes by another path', () => {
  start()
  permanentlyDeleteLaw(db, 'rent')
  const law = makeTestLaw('rent', '租赁条例', [1, 2])
  ship(reword(law, '新'))
  start()
  expect(readText('rent-0001')).toBeUndefined()
  storeTestLaw(db, law, 'import')
  ship(reword(law, '改'))
  start()
  expect(readText('rent-0001')).toBe('租赁条例第一条的改容。')
})

test('an import that skips nothing restores every law to its file', () => {
  start()
  storeTestLaw(db, reword(makeTestLaw('rent', '租赁条例', [1, 2]), '新'), 'cloud')
  permanentlyDeleteLaw(db, 'noise')
  expect(start()).toBe(0)
  importProcessedLaws(db, folder, { skipUnchanged: false })
  expect([readText('rent-0001'), readText('noise-0001')]).toEqual(['租赁条例第一条的内容。', '噪声条例第一条的内容。'])
})

test('a release may go back to an earlier text, unless a newer one came from elsewhere', () => {
  const law = makeTestLaw('rent', '租赁条例', [1, 2])
  start()
  ship(reword(law, '新'))
  start()
  ship(law)
  start()
  expect(readText('rent-0001')).toBe('租赁条例第一条的内容。')
  storeTestLaw(db, reword(law, '改'), 'cloud')
  fs.writeFileSync(path.join(folder, 'rent.json'), `\ufeff${JSON.stringify(law, null, 1)}`)
  start()
  expect(readText('rent-0001')).toBe('租赁条例第一条的改容。')
})

test('a release that is older than what the data host has brought since takes no law back', () => {
  const law = {
    ...makeTestLaw('rent', '租赁条例', [1, 2]),
    promulgationDate: '2018-10-26',
    effectiveDate: '2018-10-26',
  }
  ship(law)
  start()
  const amended = { ...reword(law, '新'), promulgationDate: '2023-12-29', effectiveDate: '2024-07-01' }
  storeTestLaw(db, amended, 'cloud')
  // Neither text of the release has ever been here.
  ship(reword(law, '旧'))
  start()
  expect(readText('rent-0001')).toBe('租赁条例第一条的新容。')
  ship({ ...reword(amended, '误') })
  const file = path.join(folder, 'rent.json')
  fs.utimesSync(file, new Date('2024-01-01'), new Date('2024-01-01'))
  start()
  expect(readText('rent-0001')).toBe('租赁条例第一条的新容。')
  // The next release is a later one.
  ship({ ...reword(law, '今'), promulgationDate: '2025-12-29', effectiveDate: '2026-01-01' })
  start()
  expect(readText('rent-0001')).toBe('租赁条例第一条的今容。')
})

test('one damaged file is named and leaves the library as it was', () => {
  fs.writeFileSync(path.join(folder, 'zoning.json'), '{"id":')
  expect(start).toThrow(/^zoning\.json: /)
  expect(db.prepare('SELECT (SELECT COUNT(*) FROM laws) + (SELECT COUNT(*) FROM seeded_law_files)').pluck().get()).toBe(
    0,
  )
})
