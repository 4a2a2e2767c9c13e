// Finds articles by the single words of a query: 离婚财产分割 stands in no law, and many speak of all three.

import type { Database } from 'better-sqlite3'
import type { LawFilter } from '../../shared/library/search'
import { buildLawFilter } from './lawFilter'
import { type ArticleHit, HIT_COLUMNS, HIT_LIMIT } from './searchArticles'
import { expandQueryVariants, listRuns } from './searchQuery'

const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })

/** Of a pasted text the beginning has to do. */
const MAX_WORDS = 12

/** The words of a query as pairs of characters. Single characters in a row are a word that the segmenter doesn't know, as
 *  抽逃 is. One alone is left out: the article that punishes 盗窃罪 says 盗窃. */
export function splitLoosely(query: string): string[] {
  const fullQuery = expandQueryVariants(query).at(-1) ?? query
  const segments = Array.from(segmenter.segment(fullQuery), ({ segment }) => segment)
  const apart = segments.map((segment) => (segment.length > 1 ? ` ${segment} ` : segment)).join('')
  const words = apart.match(/\p{Script=Han}+/gu) ?? []
  return [...new Set(words.flatMap((word) => listRuns(word, 2)))].slice(0, MAX_WORDS)
}

/** 应当 stands in more places. It would tell nothing, and take longer than all other words. */
const COMMON_WORD_PLACES = 20_000

/** Those that have half of the words, and at least two: the most words first. A statute may lack one more than the
 *  regulations that repeat it. */
export function findArticlesLoosely(db: Database, words: string[], filter: LawFilter): ArticleHit[] {
  db.exec(`
    CREATE VIRTUAL TABLE IF NOT EXISTS temp.article_terms USING fts5vocab('main', 'articles_fts', 'row');
    CREATE VIRTUAL TABLE IF NOT EXISTS temp.article_places USING fts5vocab('main', 'articles_fts', 'instance')`)
  const telling = db
    .prepare<[string], string>(
      `SELECT value FROM json_each(?)
      WHERE (SELECT IFNULL(SUM(cnt), 0) FROM temp.article_terms WHERE ${BEGINS_WITH_WORD}) < ${COMMON_WORD_PLACES}`,
    )
    .pluck()
    .all(JSON.stringify(words))
  const leastCount = Math.min(telling.length, Math.max(2, telling.length / 2))
  const lawFilter = buildLawFilter(filter, 'l.')
  return db
    .prepare<unknown[], ArticleHit>(
      `WITH found AS MATERIALIZED (
        SELECT doc, COUNT(DISTINCT value) AS word_count, COUNT(*) AS place_count
        FROM json_each(?) CROSS JOIN temp.article_places WHERE ${BEGINS_WITH_WORD}
        GROUP BY doc HAVING word_count >= ?
      )
      SELECT ${HIT_COLUMNS}, NULL AS snippet
      FROM found CROSS JOIN articles_fts ON articles_fts.rowid = doc
      CROSS JOIN articles a ON a.id = articles_fts.article_id CROSS JOIN laws l ON l.id = a.law_id
      WHERE l.is_deleted = 0${lawFilter.sql}
      ORDER BY word_count + ${IS_STATUTE} DESC, ${IS_STATUTE} DESC, place_count DESC, l.id, a.sort_order
      LIMIT ${HIT_LIMIT}`,
    )
    .all(JSON.stringify(telling), leastCount, ...lawFilter.values)
}

/** The index has terms of three characters: a pair stands wherever one begins with it. */
const BEGINS_WITH_WORD = 'term > value AND term < value || char(0x10ffff)'
const IS_STATUTE = `(l.category = '法律')`
