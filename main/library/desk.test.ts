import type { Database } from 'better-sqlite3'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import { createNote } from '../notes/notes'
import { getArticle } from './articles'
import {
  archivedDeskLaws,
  dashboard,
  deskSummary,
  favoriteArticles,
  listDeletedLaws,
  listLawDataVersions,
  listLaws,
} from './desk'
import { toggleArticleFavorite, toggleLawFavorite } from './favorites'
import { deleteLaw } from './laws'
import { makeTestLaw, storeTestLaw } from './testLaw'

let db: Database

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-01-01T00:00:00.000Z') })
  db = openTestDatabase()
})

afterEach(() => {
  vi.useRealTimers()
})

test('an empty library has empty lists and counts of zero', () => {
  const stats = { lawCount: 0, articleCount: 0, noteCount: 0, folderCount: 0 }
  const lists = { laws: [], recentNotes: [], untouchedNotes: [], favoriteArticles: [], recentArticles: [] }
  expect(dashboard(db)).toEqual({ ...lists, stats })
  expect(deskSummary(db)).toEqual({ lawCount: 0, byRegion: [] })
})

test('a law in the trash is gone from everything but the trash', () => {
  storeTestLaw(db, makeTestLaw('kept', '甲条例', [1, 2]))
  storeTestLaw(db, { ...makeTestLaw('trashed', '乙条例', [1]), status: 'repealed', region: '浙江' })
  for (const articleId of ['trashed-0001', 'kept-0002', 'kept-0001']) {
    toggleArticleFavorite(db, articleId)
    getArticle(db, articleId)
    vi.advanceTimersByTime(1000)
  }
  getArticle(db, 'kept-0002')
  createNote(db, { title: '笔记', content: '', tags: [], articleIds: [] })
  expect(archivedDeskLaws(db)).toHaveLength(1)
  deleteLaw(db, 'trashed')

  const home = dashboard(db)

  expect(home.laws).toEqual(listLaws(db))
  expect(home.laws.map((law) => law.id)).toEqual(['kept'])
  expect(home.recentNotes).toMatchObject([{ title: '笔记' }])
  expect(home.favoriteArticles.map((article) => article.id)).toEqual(['kept-0001', 'kept-0002'])
  expect(home.recentArticles.map((article) => article.id)).toEqual(['kept-0002', 'kept-0001'])
  expect(home.stats).toEqual({ lawCount: 1, articleCount: 2, noteCount: 1, folderCount: 0 })
  expect([archivedDeskLaws(db), deskSummary(db)]).toEqual([[], { lawCount: 1, byRegion: [] }])
  expect(listLawDataVersions(db)).toMatchObject([{ lawId: 'kept', lawTitle: '甲条例', articleCount: 2 }])
  expect(listDeletedLaws(db)).toMatchObject([{ id: 'trashed' }])
})

test('the first page shows some of the starred articles, the notes page all', () => {
  const law = makeTestLaw('code', '法典', [1, 2, 3, 4, 5, 6, 7, 8, 9])
  storeTestLaw(db, law)
  for (const { id } of law.articles) toggleArticleFavorite(db, id)
  expect([dashboard(db).favoriteArticles.length, favoriteArticles(db).length]).toEqual([8, 9])
})

test('provinces are ordered by their laws, then by name, with how many are in force', () => {
  const laws = [
    ['浙江', 'effective'],
    ['浙江', 'amended'],
    ['山东', 'repealed'],
    ['上海', ''],
    ['', 'effective'],
  ] as const
  for (const [index, [region, status]] of laws.entries()) {
    storeTestLaw(db, { ...makeTestLaw(`law-${index}`, `${index}`, []), region, status })
  }

  expect(deskSummary(db)).toEqual({
    lawCount: 5,
    byRegion: [
      { region: '浙江', count: 2, currentCount: 1 },
      { region: '上海', count: 1, currentCount: 1 },
      { region: '山东', count: 1, currentCount: 0 },
    ],
  })
})

test('a law is pinned and unpinned', () => {
  storeTestLaw(db, makeTestLaw('law', '甲条例', []))
  expect(toggleLawFavorite(db, 'law')).toBe(true)
  expect(listLaws(db)).toMatchObject([{ isFavorite: true }])
  expect(toggleLawFavorite(db, 'law')).toBe(false)
  expect(listLaws(db)).toMatchObject([{ isFavorite: false }])
})
