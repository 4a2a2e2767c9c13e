import type { Database } from 'better-sqlite3'
import { beforeAll, describe, expect, test } from 'vitest'
import type { LawFilter } from '../../shared/library/search'
import { openTestDatabase } from '../database/testDatabase'
import { buildLawFilter } from './lawFilter'
import { searchArticles } from './searchArticles'
import { expandQueryVariants, makeFtsQuery } from './searchQuery'
import { makeTestLaw, storeTestLaw } from './testLaw'

describe('the ranked search finds what one plain statement would', () => {
  let db: Database

  // Over a thousand articles: the short numbers are equally good matches, and one authority has only a few articles.
  beforeAll(() => {
    db = openTestDatabase()
    for (const [index, city] of [...'甲乙丙丁戊己庚辛壬癸子丑'].entries()) {
      const numbers = Array.from({ length: index === 7 ? 12 : 100 }, (_, article) => article + 1)
      const law = makeTestLaw(`law-${(index * 5) % 12}`, `${city}市合同管理办法`, numbers)
      law.status = index % 4 === 0 ? 'repealed' : 'effective'
      law.issuingAuthority = index === 7 ? '辛市人民政府' : '省人民政府'
      for (const article of law.articles) {
        article.text = `${'当事人'.repeat(article.articleNumber < 10 ? 0 : article.articleNumber % 6)}应当按照民事诉讼法的规定履行合同义务。`
      }
      storeTestLaw(db, law)
    }
    db.prepare("UPDATE laws SET is_deleted = 1 WHERE id = 'law-3'").run()
  })

  const queries = [
    { query: '合同义务', why: 'every article matches, and over a hundred share the first rank' },
    { query: '当事人当事人当事人当事人当事人', why: 'a phrase within a repetition' },
    { query: '第七十七条', why: 'a few matches, all outside the text' },
    { query: '民诉法的规定', why: 'only the widened query matches' },
    { query: '义务"规定', why: 'nothing matches, and a quotation mark is a character' },
  ]
  const filters: LawFilter[] = [
    {},
    { status: 'repealed' },
    { authority: '辛市人民政府' },
    { effectiveFrom: '2030-01-01' },
  ]

  for (const { query, why } of queries) {
    test(`${query}: ${why}`, () => {
      const ftsQuery = makeFtsQuery(expandQueryVariants(query))
      for (const filter of filters) {
        const hits = searchArticles(db, ftsQuery, filter).map(({ id, snippet }) => ({ id, snippet }))
        expect(hits, JSON.stringify(filter)).toEqual(searchPlainly(db, ftsQuery, filter))
      }
    })
  }
})

function searchPlainly(db: Database, ftsQuery: string, filter: LawFilter): unknown[] {
  const lawFilter = buildLawFilter(filter, 'l.')
  return db
    .prepare(
      `SELECT a.id, snippet(articles_fts, 4, '', '', '...', 36) AS snippet
      FROM articles_fts JOIN articles a ON a.id = articles_fts.article_id JOIN laws l ON l.id = a.law_id
      WHERE articles_fts MATCH ? AND l.is_deleted = 0${lawFilter.sql}
      ORDER BY bm25(articles_fts, 3.0, 2.0, 1.5, 1.0, 1.0), a.law_id, a.sort_order LIMIT 30`,
    )
    .all(ftsQuery, ...lawFilter.values)
}
