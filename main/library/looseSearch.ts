// Finds articles by the single words of a query: 离婚财产分割 stands in no law, and many speak of all three.

import type { Database } from 'better-sqlite3'
import type { LawFilter } from '../../shared/library/search'
import { buildLawFilter } from './lawFilter'
import { type ArticleHit, HIT_COLUMNS, HIT_LIMIT } from './searchArticles'
import { containsWords, expandQueryVariants, listRuns, splitWords } from './searchQuery'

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

/** Those that have most of what is rare in the query, statutes before the regulations that repeat them. Every pair of characters
 *  counts, also one that reaches over two words: where a law writes 财产分割, it means just that. Without those that are `known`, and those that have
 *  the query as it stands. */
export function findArticlesLoosely(
  db: Database,
  query: string,
  filter: LawFilter,
  known: readonly { id: string }[] = [],
): ArticleHit[] {
  db.exec(`
    CREATE VIRTUAL TABLE IF NOT EXISTS temp.article_terms USING fts5vocab('main', 'articles_fts', 'row');
    CREATE VIRTUAL TABLE IF NOT EXISTS temp.article_places USING fts5vocab('main', 'articles_fts', 'instance')`)
  const pairs = weighPairs(db, query)
  const leastWeight = LEAST_SHARE * pairs.reduce((sum, { weight }) => sum + weight, 0)
  const lawFilter = buildLawFilter(filter, 'l.')
  const whole = containsWords(['a.text'], splitWords(query))
  return db
    .prepare<unknown[], ArticleHit>(
      `WITH places AS MATERIALIZED (
        SELECT doc, pair.value ->> 'weight' AS weight, COUNT(*) AS count
        FROM json_each(?) AS pair CROSS JOIN temp.article_places
        WHERE ${beginsWith("pair.value ->> 'text'")} AND col = 'body' GROUP BY doc, pair.key
      ), found AS MATERIALIZED (
        SELECT doc, SUM(weight * count * 2.2 / (count + 1.2)) AS score FROM places GROUP BY doc HAVING SUM(weight) >= ?
      )
      SELECT ${HIT_COLUMNS}, NULL AS snippet
      FROM found CROSS JOIN articles_fts ON articles_fts.rowid = doc
      CROSS JOIN articles a ON a.id = articles_fts.article_id CROSS JOIN laws l ON l.id = a.law_id
      WHERE l.is_deleted = 0 AND a.id NOT IN (SELECT value FROM json_each(?))${lawFilter.sql}
        AND NOT (${whole.sql})
      ORDER BY score * ${AUTHORITY} DESC, l.id, a.sort_order LIMIT ${HIT_LIMIT}`,
    )
    .all(
      JSON.stringify(pairs),
      leastWeight,
      JSON.stringify(known.map(({ id }) => id)),
      ...lawFilter.values,
      ...whole.values,
    )
}

/** Of the weight of all pairs an article must have so much. */
const LEAST_SHARE = 0.2
const AUTHORITY = `
  (CASE WHEN l.category = '法律' THEN 2 WHEN l.category = '司法解释' THEN 1.5 WHEN l.region = '' THEN 1.3 ELSE 1 END
  * IIF(l.status = 'effective' AND a.status = 'effective', 1, 0.5))`

type Pair = { text: string; weight: number }

/** A pair that hardly occurs tells most. One that occurs nowhere counts as a part of the query that no article has. */
function weighPairs(db: Database, query: string): Pair[] {
  const fullQuery = expandQueryVariants(query).at(-1) ?? query
  const texts = (fullQuery.match(/\p{Script=Han}+/gu) ?? []).flatMap((stretch) => listRuns(stretch, 2))
  const articleCount = db.prepare<[], number>('SELECT COUNT(*) FROM articles').pluck().get() ?? 0
  const count = db.prepare<[{ text: string }], { articles: number; places: number }>(
    `SELECT IFNULL(SUM(doc), 0) AS articles, IFNULL(SUM(cnt), 0) AS places FROM temp.article_terms WHERE ${beginsWith('@text')}`,
  )
  return [...new Set(texts)].slice(0, MAX_WORDS).flatMap((text) => {
    const { articles = 0, places = 0 } = count.get({ text }) ?? {}
    if (places > COMMON_WORD_PLACES) return []
    return { text, weight: Math.log(1 + articleCount / (articles + 1)) }
  })
}

/** The index has terms of three characters: a pair stands wherever one begins with it. */
function beginsWith(pair: string): string {
  return `term > ${pair} AND term < ${pair} || char(0x10ffff)`
}
