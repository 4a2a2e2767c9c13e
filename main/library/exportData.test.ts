import type { Database } from 'better-sqlite3'
import { beforeEach, expect, test } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import { exportLawJson, getLawExportData } from './exportData'
import { createLaw, deleteLaw } from './laws'
import { makeTestLaw, storeTestLaw } from './testLaw'

let db: Database

beforeEach(() => {
  db = openTestDatabase()
  storeTestLaw(db, {
    ...makeTestLaw('law-a', '租赁条例', ['总则', 2, 2001, '附则', 1]),
    officialId: '第3号',
    articleCount: 9,
  })
  deleteLaw(db, 'law-a')
})

test('the export lists headings and articles in reading order, a heading before the article at the same place', () => {
  db.exec("UPDATE law_sections SET sort_order = 5 WHERE title = '附则'")
  const { law, items } = getLawExportData(db, 'law-a')
  expect(law.title).toBe('租赁条例')
  expect(items).toEqual([
    { kind: 'section', title: '总则', level: 1 },
    { kind: 'article', displayNumber: '第二条', text: '租赁条例第二条的内容。' },
    { kind: 'article', displayNumber: '第二条之一', text: '租赁条例第二条之一的内容。' },
    { kind: 'section', title: '附则', level: 1 },
    { kind: 'article', displayNumber: '第一条', text: '租赁条例第一条的内容。' },
  ])
  expect(() => getLawExportData(db, 'unknown')).toThrow('Law not found: unknown')
})

test('the migration file has its members in a fixed order and counts what it holds', () => {
  expect(exportLawJson(db, 'law-a')).toBe(`{
  "kind": "kestrane-law",
  "version": 1,
  "id": "law-a",
  "officialId": "",
  "title": "租赁条例",
  "category": "地方性法规",
  "issuingAuthority": "示例市人民代表大会常务委员会",
  "promulgationDate": "2024-01-01",
  "effectiveDate": "2024-03-01",
  "status": "effective",
  "sectionCount": 2,
  "articleCount": 3,
  "sections": [
    {
      "id": "law-a-section-1",
      "title": "总则",
      "level": 1,
      "path": [],
      "order": 1
    },
    {
      "id": "law-a-section-4",
      "title": "附则",
      "level": 1,
      "path": [],
      "order": 4
    }
  ],
  "articles": [
    {
      "id": "law-a-0002",
      "articleNumber": 2,
      "displayNumber": "第二条",
      "path": [
        "总则"
      ],
      "text": "租赁条例第二条的内容。",
      "order": 2
    },
    {
      "id": "law-a-2001",
      "articleNumber": 2001,
      "displayNumber": "第二条之一",
      "path": [
        "总则"
      ],
      "text": "租赁条例第二条之一的内容。",
      "order": 3
    },
    {
      "id": "law-a-0001",
      "articleNumber": 1,
      "displayNumber": "第一条",
      "path": [
        "附则"
      ],
      "text": "租赁条例第一条的内容。",
      "order": 5
    }
  ]
}`)
})

test('an article that a newer text of the law lacks is in no export', () => {
  storeTestLaw(db, makeTestLaw('law-a', '租赁条例', ['总则', 2, '附则', 1]))
  expect(getLawExportData(db, 'law-a').items).toHaveLength(4)
  expect(JSON.parse(exportLawJson(db, 'law-a'))).toMatchObject({ articleCount: 2 })
  db.exec("UPDATE laws SET status = 'repealed'")
  expect(getLawExportData(db, 'law-a').items).toHaveLength(4)
  // As older libraries hold a law that was repealed as a whole.
  db.exec("UPDATE articles SET status = 'repealed'")
  expect(getLawExportData(db, 'law-a').items).toHaveLength(5)
})

test('a law without articles exports as an empty one', () => {
  const { id } = createLaw(db, makeTestLaw('', '空白办法', []))
  expect(getLawExportData(db, id).items).toEqual([])
  expect(JSON.parse(exportLawJson(db, id))).toMatchObject({
    sectionCount: 0,
    articleCount: 0,
    sections: [],
    articles: [],
  })
  expect(() => exportLawJson(db, 'unknown')).toThrow('Law not found: unknown')
})
