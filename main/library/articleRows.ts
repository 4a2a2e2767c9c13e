// Articles as records: the row query that every listing shares. What a record says beyond its own row (notes,
// favourite, neighbours, official text) is read once for the whole list, never row by row.

import type { Database } from 'better-sqlite3'
import { articleStatus } from '../../shared/library/lawStatus'
import type { Article } from '../../shared/library/laws'
import { findSourceText } from './articleVersions'
import { IS_OFFICIAL_LAW } from './lawRows'

/** `condition` is what follows `FROM articles JOIN laws`: further joins, WHERE, ORDER BY and LIMIT as fixed text with
 *  bound values, such as "WHERE laws.is_deleted = 0 ORDER BY articles.sort_order". */
export function queryArticles(db: Database, condition: string, ...values: unknown[]): Article[] {
  const rows = db.prepare<unknown[], ArticleRow>(`${SELECT_ARTICLE} ${condition}`).all(...values)
  if (rows.length === 0) return []
  const articleIds = JSON.stringify(rows.map((row) => row.id))
  const lawIds = JSON.stringify([...new Set(rows.map((row) => row.lawId))])
  const noteCounts = countNotes(db, articleIds)
  const favorites = readIds(db, FAVORITES, articleIds)
  const officialLaws = readIds(db, OFFICIAL_LAWS, lawIds)
  const neighbours = findNeighbours(db, lawIds)
  // Field by field: spreading a thousand rows takes longer than reading them.
  return rows.map((row) => ({
    id: row.id,
    lawId: row.lawId,
    lawTitle: row.lawTitle,
    lawDate: row.lawDate,
    articleNumber: row.articleNumber,
    displayNumber: row.displayNumber,
    path: JSON.parse(row.pathJson),
    text: row.text,
    status: articleStatus(row.status, row.lawStatus),
    isUserModified: row.isUserModified === 1,
    isOfficial: officialLaws.has(row.lawId) && !isAddedByUser(db, row),
    isFavorite: favorites.has(row.id),
    noteCount: noteCounts.get(row.id) ?? 0,
    previousId: neighbours.get(row.id)?.previousId ?? null,
    nextId: neighbours.get(row.id)?.nextId ?? null,
  }))
}

/** Finds the articles of laws in the trash too. */
export function requireArticle(db: Database, articleId: string): Article {
  const [article] = queryArticles(db, 'WHERE articles.id = ?', articleId)
  if (!article) throw new Error(`Article not found: ${articleId}`)
  return article
}

/** True for an article of a law in the trash too. */
export function articleExists(db: Database, articleId: string): boolean {
  return db.prepare('SELECT 1 FROM articles WHERE id = ?').get(articleId) !== undefined
}

/** Every article of a law, or one article: the bound value is the id. */
export type ArticleCondition = 'articles.law_id = ?' | 'articles.id = ?'

const SELECT_ARTICLE = `
  SELECT articles.id, articles.law_id AS lawId, laws.title AS lawTitle,
    MAX(laws.promulgation_date, laws.effective_date) AS lawDate, articles.article_number AS articleNumber,
    articles.display_number AS displayNumber, articles.path_json AS pathJson, articles.text, articles.status,
    laws.status AS lawStatus, articles.is_user_modified AS isUserModified
  FROM articles JOIN laws ON laws.id = articles.law_id`

type ArticleRow = Pick<
  Article,
  'id' | 'lawId' | 'lawTitle' | 'lawDate' | 'articleNumber' | 'displayNumber' | 'text' | 'status'
> & {
  pathJson: string
  lawStatus: string
  isUserModified: 0 | 1
}

// The ids come as one JSON text: a long list has more of them than a statement may have placeholders.
const FAVORITES = `
  SELECT target_id FROM favorites WHERE target_type = 'article' AND target_id IN (SELECT value FROM json_each(?))`
const OFFICIAL_LAWS = `SELECT id FROM laws WHERE id IN (SELECT value FROM json_each(?)) AND ${IS_OFFICIAL_LAW}`

function readIds(db: Database, sql: string, ids: string): Set<string> {
  return new Set(db.prepare<[string], string>(sql).pluck().all(ids))
}

/** Few articles are edited: only these are looked up one by one. */
function isAddedByUser(db: Database, { id, isUserModified }: ArticleRow): boolean {
  return isUserModified === 1 && findSourceText(db, id) === undefined
}

/** Notes in the trash don't count. */
function countNotes(db: Database, articleIds: string): Map<string, number> {
  const counts = db.prepare<[string], { articleId: string; count: number }>(`
    SELECT article_id AS articleId, COUNT(*) AS count FROM note_article_links JOIN notes ON notes.id = note_id
    WHERE article_id IN (SELECT value FROM json_each(?)) AND notes.is_deleted = 0
    GROUP BY article_id`)
  return new Map(counts.all(articleIds).map(({ articleId, count }) => [articleId, count]))
}

type Neighbours = { previousId: string | null; nextId: string | null }

/** Of every article of these laws, by reading order, which numbers don't follow. */
function findNeighbours(db: Database, lawIds: string): Map<string, Neighbours> {
  const rows = db.prepare<[string], { id: string; lawId: string }>(`
    SELECT id, law_id AS lawId FROM articles WHERE law_id IN (SELECT value FROM json_each(?))
    ORDER BY law_id, sort_order, article_number`)
  const ordered = rows.all(lawIds)
  const idAt = (index: number, lawId: string) => (ordered[index]?.lawId === lawId ? ordered[index].id : null)
  return new Map(
    ordered.map(({ id, lawId }, index) => [id, { previousId: idAt(index - 1, lawId), nextId: idAt(index + 1, lawId) }]),
  )
}
