// Searches by several keywords at once, as a model writes them. Whatever holds more of them comes first, and `total` counts
// all that was found, however few are answered.

import type { Database } from 'better-sqlite3'
import { articleStatus } from '../../shared/library/lawStatus'
import type { LawRef } from '../../shared/library/search'
import { readTypedCitation } from '../../shared/library/typedCitation'
import { parseTextList } from '../base/sql'
import { findAskedArticles } from './citedArticles'
import {
  containsAny,
  expandQueryVariants,
  isSearchable,
  isShortQuery,
  makeFtsQuery,
  makeSnippet,
  readGuidingCaseNumbers,
} from './searchQuery'

export type Found<Item> = { items: Item[]; total: number }

export type FoundArticle = {
  articleId: string
  lawTitle: string
  displayNumber: string
  /** Of the article in its law: "effective" only when both are. */
  status: string
  snippet: string
}

/** `court` is missing for guiding cases, whose texts name none. */
export type FoundCase = { caseId: string; title: string; court?: string; gist: string }

/** `cases`: the names of the folders that hold it. */
export type FoundNote = { noteId: string; title: string; snippet: string; cases: string[] }

export type NoteSearchOptions = {
  limit: number
  /** The case at hand. */
  folderId: string | null
  /** True to search the notes of all other cases, else those of this case and of none. */
  otherCases: boolean
}

const MAX_KEYWORDS = 8
/** How many of the best-ranked articles are read and put in order: a common word has tens of thousands. */
const RANKED_ARTICLES = 500
const GIST_LENGTH = 240

/** The articles that the query cites by title and number, then those that its words find. */
export function findArticles(db: Database, query: string, limit: number): Found<FoundArticle> {
  const cited = findAskedArticles(db, readCitations(query)).map(({ text, status, lawStatus, ...article }) => ({
    articleId: article.articleId,
    lawTitle: article.lawTitle,
    displayNumber: article.displayNumber,
    status: articleStatus(status, lawStatus),
    snippet: makeSnippet(text, ''),
  }))
  const { items, total } = findArticlesByKeywords(db, query, limit)
  const others = items.filter(({ articleId }) => !cited.some((article) => article.articleId === articleId))
  const found = [...cited, ...others]
  return { items: found.slice(0, limit), total: Math.max(total, found.length) }
}

/** Models cite several at once, and among other words: 民法典第五百八十五条、第五百八十六条 违约金. */
function readCitations(query: string): LawRef[] {
  const parts = query.replace(/\s+(?=第?[^\s第]{1,12}条)/g, '').split(/(?:[\s，、；,;]|和(?=第|《))+/)
  let lawTitle = ''
  return parts.flatMap((part) => {
    const typed = part.includes('条') ? readTypedCitation(part) : null
    lawTitle = typed?.lawTitle || lawTitle
    return typed && lawTitle ? [{ lawTitle, articleNumber: typed.articleNumber }] : []
  })
}

/** Articles in force come before all others. Keywords of two characters only help to put in order, unless there are no
 *  longer ones: then an article has to hold them all, or where none does, as many as any. */
function findArticlesByKeywords(db: Database, query: string, limit: number): Found<FoundArticle> {
  const keywords = splitKeywords(query)
  const indexed = keywords.filter((keyword) => !isShortQuery(keyword))
  if (keywords.length === 0) return { items: [], total: 0 }
  if (indexed.length > 0) return readHits(db, rankedArticles(indexed), keywords, limit)
  const found = readHits(db, articlesWithAll(keywords), keywords, limit)
  return found.total > 0 ? found : readHits(db, articlesWithMost(keywords), keywords, limit)
}

function readHits(db: Database, hits: Hits, keywords: string[], limit: number): Found<FoundArticle> {
  const score = countKeywords(['articles.text', 'laws.title'], keywords)
  const rows = db
    .prepare<unknown[], ArticleRow>(
      `WITH ${hits.sql}
      SELECT articles.id AS articleId, laws.title AS lawTitle, display_number AS displayNumber, articles.text,
        articles.status, laws.status AS lawStatus, total
      FROM hits CROSS JOIN articles ON articles.id = hits.article_id CROSS JOIN laws ON laws.id = articles.law_id
      WHERE laws.is_deleted = 0
      ORDER BY ${IS_ARCHIVED}, ${score.sql} DESC, place LIMIT ?`,
    )
    .all(...hits.values, ...score.values, limit)
  const items = rows.map(({ text, status, lawStatus, total: _, ...article }) => ({
    ...article,
    status: articleStatus(status, lawStatus),
    snippet: snippetOf(text, keywords),
  }))
  return { items, total: rows[0]?.total ?? 0 }
}

type ArticleRow = Omit<FoundArticle, 'snippet'> & { text: string; lawStatus: string; total: number }

const IS_ARCHIVED = `(articles.status IN ('repealed', 'amended') OR laws.status IN ('repealed', 'amended'))`

/** The table `hits` of article ids, each with its place and the total, and the values that it binds. */
type Hits = { sql: string; values: unknown[] }

/** The full-text index holds no article of a law in the trash, so its matches can be counted as they are. */
function rankedArticles(keywords: string[]): Hits {
  const match = makeFtsQuery(keywords.flatMap(expandQueryVariants))
  const sql = `hits AS MATERIALIZED (
    SELECT article_id, bm25(articles_fts, 3.0, 2.0, 1.5, 1.0, 1.0) AS place,
      (SELECT COUNT(*) FROM articles_fts WHERE articles_fts MATCH ?) AS total
    FROM articles_fts WHERE articles_fts MATCH ? ORDER BY place LIMIT ${RANKED_ARTICLES})`
  return { sql, values: [match, match] }
}

function articlesWithAll(keywords: string[]): Hits {
  const conditions = keywords.map((keyword) => containsAny(['text'], expandQueryVariants(keyword)))
  const sql = `matches AS MATERIALIZED (
      SELECT id AS article_id, rowid AS place FROM articles
      WHERE ${conditions.map(({ sql }) => sql).join(' AND ')} AND ${IS_ON_DESK}), ${HITS_OF_MATCHES}`
  return { sql, values: conditions.flatMap(({ values }) => values) }
}

/** Takes four times as long. */
function articlesWithMost(keywords: string[]): Hits {
  const held = countKeywords(['text'], keywords)
  const sql = `counted AS MATERIALIZED (
      SELECT id AS article_id, rowid AS place, ${held.sql} AS held FROM articles WHERE held > 0 AND ${IS_ON_DESK}),
    matches AS (SELECT article_id, place FROM counted WHERE held = (SELECT MAX(held) FROM counted)), ${HITS_OF_MATCHES}`
  return { sql, values: held.values }
}

const IS_ON_DESK = '+law_id IN (SELECT id FROM laws WHERE is_deleted = 0)'
const HITS_OF_MATCHES = `hits AS (
  SELECT article_id, place, (SELECT COUNT(*) FROM matches) AS total FROM matches LIMIT ${RANKED_ARTICLES})`

/** Guiding cases and those of the gazette. */
export function findCasesByKeywords(db: Database, query: string, limit: number): Found<FoundCase> {
  const keywords = splitKeywords(query)
  if (keywords.length === 0) return { items: [], total: 0 }
  const score = countKeywords(['title', 'words', 'gist'], keywords)
  const rows = db
    .prepare<unknown[], { caseId: string; title: string; court: string | null; gist: string; total: number }>(
      `SELECT id AS caseId, title, court, gist, COUNT(*) OVER () AS total, isNamed + ${score.sql} AS score FROM (
        SELECT id, title, NULL AS court, keywords_json AS words, gist,
          number IN (SELECT value FROM json_each(?)) AS isNamed FROM guiding_cases
        UNION ALL SELECT id, title, court, category || ' ' || case_number, summary, 0 FROM gazette_cases)
      WHERE score > 0 ORDER BY isNamed DESC, score DESC, id DESC LIMIT ?`,
    )
    .all(...score.values, readGuidingCaseNumbers(query), limit)
  const items = rows.map(({ caseId, title, court, gist }) => ({
    caseId,
    title,
    ...(court && { court }),
    gist: gist.slice(0, GIST_LENGTH),
  }))
  return { items, total: rows[0]?.total ?? 0 }
}

/** Among notes outside the trash: only these have a full-text row. A note that also lies in the case at hand is its own. */
export function findNotesByKeywords(
  db: Database,
  query: string,
  { limit, folderId, otherCases }: NoteSearchOptions,
): Found<FoundNote> {
  const keywords = splitKeywords(query)
  if (keywords.length === 0) return { items: [], total: 0 }
  const score = countKeywords(['title', 'body', 'tags'], keywords)
  const rows = db
    .prepare<unknown[], { noteId: string; title: string; body: string; casesJson: string; total: number }>(
      `WITH kept AS MATERIALIZED (
        SELECT target_id AS id, folder_id AS folderId, name FROM folder_items JOIN folders ON folders.id = folder_id
        WHERE target_type = 'note')
      SELECT note_id AS noteId, title, body, COUNT(*) OVER () AS total, ${score.sql} AS score,
        (SELECT json_group_array(name) FROM kept WHERE kept.id = note_id) AS casesJson
      FROM notes_fts
      WHERE score > 0
        AND (note_id IN (SELECT id FROM kept) AND note_id NOT IN (SELECT id FROM kept WHERE folderId IS ?)) = ?
      ORDER BY score DESC, rowid DESC LIMIT ?`,
    )
    .all(...score.values, folderId, Number(otherCases), limit)
  const items = rows.map(({ noteId, title, body, casesJson }) => {
    return { noteId, title, snippet: snippetOf(body, keywords), cases: parseTextList(casesJson) }
  })
  return { items, total: rows[0]?.total ?? 0 }
}

/** Models part them by blanks, by commas, and by quotation marks around each. */
function splitKeywords(query: string): string[] {
  const keywords = query.split(/[\s，、；,;。+|"“”‘’「」]+/).filter(isSearchable)
  return [...new Set(keywords)].slice(0, MAX_KEYWORDS)
}

/** How many of the keywords stand in the columns, as an expression. */
function countKeywords(columns: string[], keywords: string[]) {
  const conditions = keywords.map((keyword) => containsAny(columns, expandQueryVariants(keyword)))
  return {
    sql: `(${conditions.map(({ sql }) => sql).join(' + ')})`,
    values: conditions.flatMap(({ values }) => values),
  }
}

/** The passage around the first keyword that the text holds. */
function snippetOf(text: string, keywords: string[]): string {
  return makeSnippet(text, keywords.find((keyword) => text.includes(keyword)) ?? '')
}
