import type { Database } from 'better-sqlite3'
import { beforeEach, expect, test } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import { deleteArticle } from '../library/articles'
import { makeTestLaw, storeTestLaw } from '../library/testLaw'
import { createHighlight, deleteHighlight, getHighlight, listHighlights } from './highlights'
import { createNote, deleteNote, listLinkedArticles } from './notes'

let db: Database

beforeEach(() => {
  db = openTestDatabase()
  storeTestLaw(db, makeTestLaw('law', '租赁条例', [1, 2]), 'import')
})

test('highlights are listed in reading order and go with their article', () => {
  const add = (articleId: string, startOffset: number) =>
    createHighlight(db, { articleId, text: ' 租\n 赁 ', startOffset })
  const [later, removed, first, other] = [
    add('law-0001', 9),
    add('law-0001', 5),
    add('law-0001', 0),
    add('law-0002', 1),
  ]
  expect(first).toMatchObject({ text: '租 赁', startOffset: 0, color: '#facc15', updatedAt: first.createdAt })
  deleteHighlight(db, removed.id)
  expect(listHighlights(db)).toEqual([first, later, other])
  deleteArticle(db, 'law-0001')
  expect(listHighlights(db)).toEqual([other])
  expect(() => getHighlight(db, first.id)).toThrow(`Highlight not found: ${first.id}`)
})

test('the articles with notes or highlights are known by their names', () => {
  createHighlight(db, { articleId: 'law-0002', text: '租', startOffset: 0 })
  const note = createNote(db, { title: '甲', content: '', tags: [], articleIds: ['law-0001'] })
  expect(listLinkedArticles(db).map(({ displayNumber }) => displayNumber)).toEqual(['第一条', '第二条'])
  deleteNote(db, note.id)
  expect(listLinkedArticles(db)).toEqual([{ id: 'law-0002', lawTitle: '租赁条例', displayNumber: '第二条' }])
})

test('a colour is six hexadecimal digits as written, or the default', () => {
  const colors = ['#FF00aa', 'red', '#fff', '#ff00aa;', undefined]
  const stored = colors.map(
    (color) => createHighlight(db, { articleId: 'law-0001', text: '租', startOffset: 0, color }).color,
  )
  expect(stored).toEqual(['#FF00aa', '#facc15', '#facc15', '#facc15', '#facc15'])
})

test('a highlight without a passage or a place in the text is refused', () => {
  for (const input of [{ text: ' \n' }, { startOffset: -1 }, { startOffset: 2.5 }]) {
    const highlight = { articleId: 'law-0001', text: '租', startOffset: 0, ...input }
    expect(() => createHighlight(db, highlight)).toThrow('Invalid highlight input')
  }
  expect(() => createHighlight(db, { articleId: 'unknown', text: '租', startOffset: 0 })).toThrow('FOREIGN KEY')
  expect(listHighlights(db)).toEqual([])
})
