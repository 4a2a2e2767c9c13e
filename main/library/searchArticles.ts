// Article hits. Joining and cutting snippets for every match would take seconds on a large library, and a common word
// has a hundred thousand: so matches are ranked alone, and only the best are read.

import type { Database } from 'better-sqlite3'
import { KIND_LIMITS, type LawFilter } from '../../shared/library/search'
import { findTypedArticles } from './citedArticles'
import { buildLawFilter, type LawConditions } from './lawFilter'
import {
  type Condition,
  containsAny,
  containsWords,
  expandQueryVariants,
  isShortQuery,
  makeFtsQuery,
  splitWords,
} from './searchQuery'

export type ArticleHit = {
  id: string
  lawTitle: string
  displayNumber: string
  pathJson: string
  text: string
  status: string
  lawStatus: string
  lawCategory: string
  /** Null when the hit comes from a scan. */
  snippet: string | null
  /** The query cites it by its number. */
  isNamed?: true
}

export const HIT_LIMIT = KIND_LIMITS.article

/** How many of the best matches are tried before all are: a filter may drop most of them. */
const FIRST_RANKS = 100
const FIRST_RANKS_FILTERED = 1000

const BM25 = 'bm25(articles_fts, 3.0, 2.0, 1.5, 1.0, 1.0)'

/** The articles that a query names, then the best for its words: by the index that fits its length, and where none has it as it
 *  stands, those that have all of its words. */
export function findArticles(db: Database, query: string, filter: LawFilter = {}): ArticleHit[] {
  const named = findTypedArticles(db, query)
  const hits = findArticlesByText(db, query, filter)
  const cited = named.flatMap(({ articleId, displayNumber, text, status }) =>
    scanArticles(db, { sql: 'a.id = ?', values: [articleId] }, filter).map((hit): ArticleHit => {
      // An earlier text may be meant, which leads to the article that has its words now.
      return { ...hit, displayNumber, text, status, isNamed: true }
    }),
  )
  return [...cited, ...hits.filter(({ id }) => !named.some(({ articleId }) => articleId === id))].slice(0, HIT_LIMIT)
}

function findArticlesByText(db: Database, query: string, filter: LawFilter): ArticleHit[] {
  const variants = expandQueryVariants(query)
  if (isShortQuery(query)) return searchArticlesLike(db, variants, filter)
  const hits = searchArticles(db, makeFtsQuery(variants), filter)
  const words = splitWords(query)
  return hits.length > 0 || words.length === 1 ? hits : findArticlesWithWords(db, words, filter)
}

function findArticlesWithWords(db: Database, words: string[], filter: LawFilter): ArticleHit[] {
  const indexed = words.filter((word) => !isShortQuery(word))
  if (indexed.length === 0) return scanArticles(db, containsWords(['a.text', 'l.title'], words), filter)
  const ftsQuery = indexed.map((word) => `(${makeFtsQuery(expandQueryVariants(word))})`).join(' AND ')
  const others = words.filter(isShortQuery)
  const condition = others.length > 0 ? containsWords(['a.text', 'a.display_number'], others) : undefined
  return searchArticles(db, ftsQuery, filter, condition)
}

/** The same for the keywords of a question. A scan for a word of two characters that hardly occurs reads the whole library,
 *  and a question may have six of them: these are looked up by the index's own list of its three-character terms. Only a
 *  text that ends with the very word is missed. */
export function findKeywordArticles(db: Database, keyword: string): ArticleHit[] {
  const variants = expandQueryVariants(keyword)
  if ([...keyword].length !== 2 || variants.length > 1) return findArticles(db, keyword)
  db.exec(`CREATE VIRTUAL TABLE IF NOT EXISTS temp.article_terms USING fts5vocab('main', 'articles_fts', 'row')`)
  const word = keyword.toLowerCase()
  const terms = db
    .prepare<[string, string], { term: string; doc: number }>(
      'SELECT term, doc FROM temp.article_terms WHERE term > ? AND term < ?',
    )
    .all(word, `${word}\u{10ffff}`)
  const count = terms.reduce((sum, { doc }) => sum + doc, 0)
  if (count > RARE_WORD_COUNT) return searchArticlesLike(db, variants, {})
  if (count === 0) return []
  return db
    .prepare<[string], ArticleHit>(
      `SELECT ${HIT_COLUMNS}, NULL AS snippet
      FROM articles_fts CROSS JOIN articles a ON a.id = articles_fts.article_id CROSS JOIN laws l ON l.id = a.law_id
      WHERE articles_fts MATCH ? AND l.is_deleted = 0
      ORDER BY l.id, a.sort_order LIMIT ${HIT_LIMIT}`,
    )
    .all(`{article_number body} : (${makeFtsQuery(terms.map(({ term }) => term))})`)
}

/** With more hits than this a scan finds the first ones soon. */
const RARE_WORD_COUNT = 2000

/** By rank, then by law and reading order. `condition` is on the articles as `a`. */
export function searchArticles(
  db: Database,
  ftsQuery: string,
  filter: LawFilter,
  condition: Condition = { sql: 'TRUE', values: [] },
): ArticleHit[] {
  const lawFilter = buildLawFilter(filter, 'l.')
  const rows = pickBestRows(db, ftsQuery, lawFilter, condition) ?? pickRowsOfAll(db, ftsQuery, lawFilter, condition)
  return readHits(db, ftsQuery, rows)
}

export function searchArticlesLike(db: Database, variants: string[], filter: LawFilter): ArticleHit[] {
  return scanArticles(db, containsAny(['a.text', 'a.display_number'], variants), filter)
}

/** Reads only as many articles as the list needs: the laws are walked in the order of the result. */
function scanArticles(db: Database, match: Condition, filter: LawFilter): ArticleHit[] {
  const lawFilter = buildLawFilter(filter, 'l.')
  return db
    .prepare<unknown[], ArticleHit>(
      `SELECT ${HIT_COLUMNS}, NULL AS snippet
      FROM laws l CROSS JOIN articles a ON a.law_id = l.id
      WHERE ${match.sql} AND l.is_deleted = 0${lawFilter.sql}
      ORDER BY l.id, a.sort_order LIMIT ${HIT_LIMIT}`,
    )
    .all(...match.values, ...lawFilter.values)
}

type RankedRow = { row: number; score: number }

/** The bare ranked query, which every full-text search has to pay for: rows of the index, the best first. */
function rankArticleRows(db: Database, ftsQuery: string, limit: number): RankedRow[] {
  return db
    .prepare<[string, number], RankedRow>(
      `SELECT rowid AS row, ${BM25} AS score FROM articles_fts WHERE articles_fts MATCH ? ORDER BY score LIMIT ?`,
    )
    .all(ftsQuery, limit)
}

/** Null when the first ranks don't settle the list: too few pass the filter, or too many share the last place. */
function pickBestRows(db: Database, ftsQuery: string, lawFilter: LawConditions, condition: Condition): number[] | null {
  const limit = lawFilter.sql || condition.values.length > 0 ? FIRST_RANKS_FILTERED : FIRST_RANKS
  const ranked = rankArticleRows(db, ftsQuery, limit)
  const scores = new Map(ranked.map(({ row, score }) => [row, score]))
  const picked: PlacedRow[] = []
  for (const place of placesInLaws(db, [...scores.keys()], lawFilter, condition)) {
    const score = scores.get(place.row) as number
    const last = picked.at(-1)
    // A worse hit behind a full list shows that all who share the last place are here.
    if (last && picked.length >= HIT_LIMIT && score > last.score) return firstRows(picked)
    picked.push({ ...place, score })
  }
  return ranked.length < limit ? firstRows(picked) : null
}

type Place = { row: number; lawId: string; sortOrder: number }
type PlacedRow = Place & RankedRow

/** One by one in the order given, without those that the filter drops. */
function placesInLaws(
  db: Database,
  rows: number[],
  lawFilter: LawConditions,
  condition: Condition,
): IterableIterator<Place> {
  return db
    .prepare<unknown[], Place>(
      `SELECT articles_fts.rowid AS row, l.id AS lawId, a.sort_order AS sortOrder
      FROM json_each(?) AS ranked CROSS JOIN articles_fts ON articles_fts.rowid = ranked.value
      CROSS JOIN articles a ON a.id = articles_fts.article_id
      CROSS JOIN laws l ON l.id = a.law_id
      WHERE l.is_deleted = 0${lawFilter.sql} AND ${condition.sql}`,
    )
    .iterate(JSON.stringify(rows), ...lawFilter.values, ...condition.values)
}

function firstRows(placed: PlacedRow[]): number[] {
  const byLaw = (one: Place, other: Place) => (one.lawId < other.lawId ? -1 : one.lawId > other.lawId ? 1 : 0)
  return placed
    .sort((one, other) => one.score - other.score || byLaw(one, other) || one.sortOrder - other.sortOrder)
    .slice(0, HIT_LIMIT)
    .map(({ row }) => row)
}

/** Places every match. The filter comes first, so that a narrow one spares the ranking of what it drops. */
function pickRowsOfAll(db: Database, ftsQuery: string, lawFilter: LawConditions, condition: Condition): number[] {
  return db
    .prepare<unknown[], number>(
      `SELECT articles_fts.rowid FROM articles_fts CROSS JOIN articles a ON a.id = articles_fts.article_id
      WHERE articles_fts MATCH ?
        AND articles_fts.law_id IN (SELECT l.id FROM laws l WHERE l.is_deleted = 0${lawFilter.sql})
        AND ${condition.sql}
      ORDER BY ${BM25}, a.law_id, a.sort_order LIMIT ${HIT_LIMIT}`,
    )
    .pluck()
    .all(ftsQuery, ...lawFilter.values, ...condition.values)
}

/** The hits in the order of their rows. The unary plus makes one pass over the matches; a look-up by rowid would start
 *  the full-text query anew for each row. */
function readHits(db: Database, ftsQuery: string, rows: number[]): ArticleHit[] {
  if (rows.length === 0) return []
  const hits = db
    .prepare<[string, string], ArticleHit & { row: number }>(
      `SELECT articles_fts.rowid AS row, ${HIT_COLUMNS}, snippet(articles_fts, 4, '', '', '...', 36) AS snippet
      FROM articles_fts CROSS JOIN articles a ON a.id = articles_fts.article_id
      CROSS JOIN laws l ON l.id = a.law_id
      WHERE articles_fts MATCH ? AND +articles_fts.rowid IN (SELECT value FROM json_each(?))`,
    )
    .all(ftsQuery, JSON.stringify(rows))
  const places = new Map(rows.map((row, place) => [row, place]))
  return hits.sort((one, other) => (places.get(one.row) as number) - (places.get(other.row) as number))
}

export const HIT_COLUMNS = `
  a.id, l.title AS lawTitle, a.display_number AS displayNumber, a.path_json AS pathJson, a.text, a.status,
  l.status AS lawStatus, l.category AS lawCategory`
