import { createHash } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import { beforeEach, expect, test } from 'vitest'
import type { LawOrigin, ProcessedLaw } from '../../shared/library/laws'
import { openTestDatabase } from '../database/testDatabase'
import { makeTestLaw } from '../library/testLaw'
import { hashLaw, upsertLaw } from './writeLaw'

let db: Database
let law: ProcessedLaw

beforeEach(() => {
  db = openTestDatabase()
  law = makeTestLaw('rent', '租赁条例', ['第一章 总则', 1, 2, 3])
})

function read(sql: string): unknown[] {
  return db.prepare(sql).raw().all()
}

/** The law with another text of some articles, and without those whose text is null. */
function withTexts(texts: Record<number, string | null>, changes: Partial<ProcessedLaw> = {}): ProcessedLaw {
  const articles = law.articles.map((article) => ({ ...article, text: texts[article.articleNumber] ?? article.text }))
  return { ...law, ...changes, articles: articles.filter((article) => texts[article.articleNumber] !== null) }
}

const indexed = 'SELECT article_id, title, article_number, body FROM articles_fts ORDER BY article_id'

test('a new law is stored, indexed and entered in the ledger', () => {
  const diff = upsertLaw(db, law, 'seed')
  expect(diff).toEqual({ addedArticleCount: 3, updatedArticleCount: 0, missingArticleCount: 0, hadArticles: false })
  expect(read(indexed)[1]).toEqual(['rent-0002', '租赁条例 第二条 第一章 总则', '2 第二条', '租赁条例第二条的内容。'])
  expect(read('SELECT id, effective_date FROM article_versions')[0]).toEqual(['rent-0001-2024-03-01', '2024-03-01'])
  expect(read('SELECT id, source_hash, added_article_count FROM law_data_versions')).toEqual([
    [`rent-${hashLaw(law).slice(0, 12)}`, hashLaw(law), 3],
  ])
})

test('a new text keeps what it lacks, every text there was and what the user attached', () => {
  upsertLaw(db, law, 'seed')
  db.exec(`
    INSERT INTO highlights VALUES ('mark', 'rent-0001', '内容', 0, 'yellow', '', '');
    UPDATE articles SET text = '用户的文字', is_user_modified = 1 WHERE id = 'rent-0001'`)
  const diff = upsertLaw(db, withTexts({ 1: '新的内容。', 3: null }, { title: '房屋租赁条例' }), 'cloud')
  expect(diff).toEqual({ addedArticleCount: 0, updatedArticleCount: 1, missingArticleCount: 1, hadArticles: true })
  expect(read('SELECT text, is_user_modified FROM articles ORDER BY sort_order')).toEqual([
    ['新的内容。', 0],
    ['租赁条例第二条的内容。', 0],
    ['租赁条例第三条的内容。', 0],
  ])
  expect(read('SELECT status FROM articles ORDER BY sort_order').flat()).toEqual(['effective', 'effective', 'repealed'])
  expect(read(indexed).map((row) => (row as string[])[1])).toEqual([
    '房屋租赁条例 第一条 第一章 总则',
    '房屋租赁条例 第二条 第一章 总则',
    '房屋租赁条例 第三条 第一章 总则',
  ])
  expect(read('SELECT id FROM highlights')).toHaveLength(1)
  expect(read("SELECT text FROM article_versions WHERE article_id = 'rent-0001'")).toEqual([
    ['租赁条例第一条的内容。'],
    ['用户的文字'],
  ])

  upsertLaw(db, withTexts({ 1: '更新的内容。' }, { effectiveDate: '' }), 'cloud')
  expect(read("SELECT text, effective_date FROM article_versions WHERE article_id = 'rent-0001'")).toEqual([
    ['租赁条例第一条的内容。', '2024-03-01'],
    ['用户的文字', '2024-03-01'],
    ['新的内容。', '2024-03-01'],
    ['更新的内容。', ''],
  ])
  expect(read("SELECT 1 FROM article_versions WHERE id = 'rent-0001-current'")).toHaveLength(1)
})

test('the same law again changes nothing but the date in the ledger', () => {
  upsertLaw(db, law, 'cloud')
  db.exec("UPDATE law_data_versions SET imported_at = ''")
  const diff = upsertLaw(db, law, 'cloud')
  expect(diff).toEqual({ addedArticleCount: 0, updatedArticleCount: 0, missingArticleCount: 0, hadArticles: true })
  expect(read('SELECT COUNT(*), imported_at > 0 FROM law_data_versions')).toEqual([[1, 1]])
  expect(read('SELECT COUNT(*) FROM article_versions')).toEqual([[3]])
  expect(read(indexed)).toHaveLength(3)
})

test('a law in the trash takes its new text and stays there, out of reach of the search', () => {
  upsertLaw(db, law, 'seed')
  db.exec('UPDATE laws SET is_deleted = 1; DELETE FROM articles_fts')
  upsertLaw(db, withTexts({ 1: '新的内容。' }), 'seed')
  expect(read('SELECT is_deleted, text FROM laws JOIN articles ON law_id = laws.id LIMIT 1')).toEqual([
    [1, '新的内容。'],
  ])
  expect(read(indexed)).toEqual([])
})

const origins: { first: LawOrigin; later: LawOrigin; stored: LawOrigin; ledgerRows: number }[] = [
  { first: 'cloud', later: 'seed', stored: 'seed', ledgerRows: 2 },
  { first: 'seed', later: 'cloud', stored: 'seed', ledgerRows: 2 },
  { first: 'seed', later: 'import', stored: 'seed', ledgerRows: 1 },
  { first: 'import', later: 'cloud', stored: 'import', ledgerRows: 1 },
]

for (const { first, later, stored, ledgerRows } of origins) {
  test(`a law from "${first}" written again from "${later}" counts as "${stored}"`, () => {
    upsertLaw(db, law, first)
    upsertLaw(db, withTexts({ 1: '新的内容。' }), later)
    expect(read('SELECT origin FROM laws')).toEqual([[stored]])
    expect(read('SELECT id FROM law_data_versions')).toHaveLength(ledgerRows)
  })
}

test('the hash covers what a manifest signs, in the form that its publisher uses', () => {
  const text = '第一款。\n"引文"'
  const [section] = law.sections
  const [article] = law.articles
  if (!section || !article) throw new Error('The test law is empty')
  const small = { ...law, sections: [section], articles: [{ ...article, text }] }
  const signed =
    '{"id":"rent","officialId":"","effectiveDate":"2024-03-01","status":"effective",' +
    '"sections":[["rent-section-1","第一章 总则",1,1]],' +
    '"articles":[["rent-0001","第一条",["第一章 总则"],"第一款。\\n\\"引文\\"",2]]}'
  expect(hashLaw(small)).toBe(createHash('sha256').update(signed).digest('hex'))
  expect(hashLaw({ ...small, title: '另一条例', category: '法律', articleCount: 9 })).toBe(hashLaw(small))
})
