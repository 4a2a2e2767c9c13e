// An official text that is not, or not yet, the one in force.

import type { Database } from 'better-sqlite3'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ProcessedLaw } from '../../shared/library/laws'
import { openTestDatabase } from '../database/testDatabase'
import { indexStoredArticles } from '../library/articleIndex'
import { makeTestLaw } from '../library/testLaw'
import { writeOwnText } from './importLaw'
import { letLawsTakeEffect, storeOfficialLaw } from './officialTexts'
import { hashLaw, isKnownText } from './writeLaw'

/**
 * Checks whether an official text waits beside the stored law, replaces it or gives way to it.
 * Each test begins on 24 December 2026 with a law of 2024 in force and a note linked to its first
 * article. `makeText` builds other editions under the same id, `store` writes them, and `readLaws`
 * and `readNotes` show the outcome. Moving the clock and calling `letLawsTakeEffect` plays the day
 * on which a waiting text comes into force.
 */
let db: Database

beforeEach(() => {
  // `storeOfficialLaw` and `letLawsTakeEffect` both take today from `Date.now()`, so the outcome
  // would otherwise hang on the day of the run. Real timers stay in place.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-24') })
  db = openTestDatabase()
  store(makeText('2024', ['押金不得超过两个月的租金。', '租金应当每月支付。']))
  db.exec(`
    INSERT INTO notes (id, title, content, created_at, updated_at) VALUES ('on deposits', '', '', '', ''), ('on use', '', '', '', '');
    INSERT INTO note_article_links VALUES ('on deposits', 'rent-0001')`)
})

afterEach(() => {
  vi.useRealTimers()
})

function makeText(year: string, texts: string[]): ProcessedLaw {
  // There are numbers for at most three texts; a fourth would find no article.
  const law = makeTestLaw('rent', '租赁条例', [1, 2, 3].slice(0, texts.length))
  const articles = law.articles.map((article, index) => ({ ...article, text: texts[index] ?? '' }))
  // Each edition takes effect on 1 March of its year, so at the starting date 2026 is already in
  // force and 2027 still to come.
  return { ...law, promulgationDate: `${year}-01-01`, effectiveDate: `${year}-03-01`, articles }
}

function store(law: ProcessedLaw): void {
  db.transaction(() => {
    const storedId = storeOfficialLaw(db, law, 'cloud')
    // Null means that nothing was written, so there are no full-text rows to renew.
    if (storedId) indexStoredArticles(db, 'articles.law_id = ?', storedId)
  })()
}

const readLaws = () => db.prepare('SELECT title, status FROM laws ORDER BY status').raw().all()
const readNotes = () =>
  db
    .prepare('SELECT note_id, text FROM note_article_links JOIN articles ON articles.id = article_id ORDER BY note_id')
    .raw()
    .all()

test('a text whose day is still to come waits beside the law in force, and takes its place on that day', () => {
  // A new first article pushes the one on deposits from 1 to 2. The note must follow the wording,
  // not the number.
  const coming = makeText('2027', ['房屋应当适合居住。', '押金不得超过一个月的租金。', '租金应当按月支付。'])
  store(coming)
  expect(readLaws()).toEqual([
    ['租赁条例', 'effective'],
    ['租赁条例（2027年）', 'pending'],
  ])
  expect(readNotes()).toEqual([['on deposits', '押金不得超过两个月的租金。']])
  expect(letLawsTakeEffect(db)).toBe(false)
  // The coming text is remembered under the id of the law itself, although its rows wait under
  // another. That keeps `diffLawsAgainstDb` from offering it again.
  expect(isKnownText(db, 'rent', hashLaw(coming))).toBe(true)

  db.exec("INSERT INTO note_article_links VALUES ('on use', 'rent-next-0001')")
  vi.setSystemTime('2027-03-01')
  expect(letLawsTakeEffect(db)).toBe(true)
  expect(readLaws()).toEqual([['租赁条例', 'effective']])
  expect(readNotes()).toEqual([
    ['on deposits', '押金不得超过一个月的租金。'],
    ['on use', '房屋应当适合居住。'],
  ])
  // Exactly one hit shows that neither the former text nor the waiting copy has left rows behind
  // in the full-text index.
  expect(db.prepare("SELECT article_id FROM articles_fts('押金不')").pluck().all()).toEqual(['rent-0002'])
  expect(letLawsTakeEffect(db)).toBe(false)
  expect(isKnownText(db, 'rent', hashLaw(coming))).toBe(true)
})

test('an older official text leaves the newer one that the user has brought in', () => {
  const newer = makeText('2026', ['押金不得超过一个月的租金。', '租金应当每月支付。'])
  // This marks the 2026 text as the user's own, which `storeOfficialLaw` needs to see before it
  // turns the older text of 2025 away.
  db.transaction(() => writeOwnText(db, newer, true))()
  store(makeText('2025', ['押金不得超过三个月的租金。', '租金应当每月支付。']))
  expect(readNotes()).toEqual([['on deposits', '押金不得超过一个月的租金。']])
})

test('a text that has dropped articles takes the place of the longer one too', () => {
  // One article stands against two here. `takeEffect` counts an official text as newer even where
  // the comparison sees a mere excerpt.
  store(makeText('2027', ['押金不得超过一个月的租金。']))
  vi.setSystemTime('2027-03-01')
  letLawsTakeEffect(db)
  expect(readLaws()).toEqual([['租赁条例', 'effective']])
  expect(readNotes()).toEqual([['on deposits', '押金不得超过一个月的租金。']])
})
