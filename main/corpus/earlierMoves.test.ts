/*
 * Checks that followEarlierUpdates moves notes and highlights to the article that now holds the
 * words they were made on. A law is stored twice under a set clock, links are written by hand onto
 * the old numbers, and one call must carry them over.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import { makeTestLaw, storeTestLaw } from '../library/testLaw'
import { followEarlierUpdates } from './earlierMoves'

/**
 * The 2024 text puts SUPERVISION first, so HANDOVER moves from article 1 to 2 and RENT from 2 to
 * 3.
 */
const HANDOVER = '出租人应当按照约定交付房屋，并保证房屋符合居住条件。'
const RENT = '承租人应当按照约定的期限支付租金。逾期支付的，应当支付违约金。'
const SUPERVISION = '市人民政府房屋管理部门负责监督检查。'

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
})
afterEach(() => {
  vi.useRealTimers()
})

test('what an earlier update left on a number goes to its words, unless it was touched since', () => {
  const db = openTestDatabase()
  const store = (date: string, ...texts: string[]) => {
    vi.setSystemTime(date)
    const law = makeTestLaw(
      'rent',
      '租赁条例',
      texts.map((_, index) => index + 1),
    )
    const articles = law.articles.map((article, index) => ({ ...article, text: texts[index] ?? '' }))
    storeTestLaw(db, { ...law, articles, effectiveDate: date })
  }
  store('2020-01-01', HANDOVER, RENT)
  store('2024-01-01', SUPERVISION, HANDOVER, RENT)
  // So the versions of that time left it.
  db.exec(`
    UPDATE article_versions SET article_id = substr(id, 1, length('rent-0001'));
    INSERT INTO notes (id, title, content, created_at, updated_at) VALUES
      ('old', '', '', '2021-01-01', '2021-01-01'), ('new', '', '', '2021-01-01', '2024-06-01');
    INSERT INTO note_article_links VALUES ('old', 'rent-0002'), ('new', 'rent-0002');
    INSERT INTO highlights VALUES ('mark', 'rent-0001', '交付房屋', 10, '', '2021-01-01', '2021-01-01')`)
  db.transaction(() => followEarlierUpdates(db))()
  // The note "new" was changed in June 2024, after the update, so it stays on article 2. "old" was
  // last touched in 2021 and follows RENT to article 3.
  expect(db.prepare('SELECT note_id, article_id FROM note_article_links ORDER BY 1').raw().all()).toEqual([
    ['new', 'rent-0002'],
    ['old', 'rent-0003'],
  ])
  expect(db.prepare('SELECT article_id FROM highlights').pluck().all()).toEqual(['rent-0002'])
})
