// Articles of one law: listing and opening them, and what the user does with a single one.

import type { Database } from 'better-sqlite3'
import { numberToChineseNumeral } from '../../shared/base/chineseNumerals'
import type { Article, ArticleInput } from '../../shared/library/laws'
import { relinkNotes } from '../notes/articleLinks'
import { indexStoredArticles, reindexArticleFts, removeArticleFromIndex } from './articleIndex'
import { queryArticles, requireArticle } from './articleRows'
import { findSourceText, insertArticleVersion, keepCurrentTexts } from './articleVersions'
import { detachArticles } from './detachArticles'
import { getLaw } from './lawRows'
import { refreshLawCounts } from './laws'
import { requireEditableArticle } from './officialText'

/** In reading order, which is not that of the numbers. These decide only where a new text of the law has taken the
 *  place of an article that it lacks. */
export function listArticles(db: Database, lawId: string): Article[] {
  return queryArticles(db, 'WHERE articles.law_id = ? ORDER BY articles.sort_order, articles.article_number', lawId)
}

/** By law and in reading order. An unknown id is left out, and no view is recorded. */
export function listArticlesByIds(db: Database, articleIds: string[]): Article[] {
  return queryArticles(
    db,
    'WHERE articles.id IN (SELECT value FROM json_each(?)) ORDER BY laws.title, laws.id, articles.sort_order',
    JSON.stringify(articleIds),
  )
}

/** Null for an unknown id. Opening an article puts it in front of the recently viewed ones; where that can't be written,
 *  on a full disk, it is read all the same. */
export function getArticle(db: Database, articleId: string): Article | null {
  const [article] = queryArticles(db, 'WHERE articles.id = ?', articleId)
  if (!article) return null
  // While another program writes, nobody waits for a mere record.
  const patience = db.pragma('busy_timeout', { simple: true })
  db.pragma('busy_timeout = 50')
  try {
    db.prepare(`
      INSERT INTO recent_articles (article_id, viewed_at) VALUES (?, ?)
      ON CONFLICT (article_id) DO UPDATE SET viewed_at = excluded.viewed_at`).run(articleId, new Date().toISOString())
  } catch (error) {
    console.error('The view of an article was not recorded:', error)
  } finally {
    db.pragma(`busy_timeout = ${patience}`)
  }
  return article
}

export function createArticle(db: Database, input: ArticleInput): Article {
  const text = cleanArticleText(input.text)
  const { lawId, articleNumber } = input
  if (!Number.isInteger(articleNumber) || articleNumber <= 0) throw new Error('条号必须是正整数')
  const { title } = getLaw(db, lawId)
  const id = `${lawId}-${String(articleNumber).padStart(4, '0')}`
  const displayNumber = `第${numberToChineseNumeral(articleNumber)}条`
  const isTaken = db.prepare('SELECT 1 FROM articles WHERE id = ? OR (law_id = ? AND article_number = ?)')
  if (isTaken.get(id, lawId, articleNumber)) throw new Error(`${displayNumber}已存在，请直接编辑该条`)
  const { sortOrder, pathJson } = findPlace(db, lawId, articleNumber)
  const insert = db.prepare(`
    INSERT INTO articles (id, law_id, article_number, display_number, path_json, text, status, sort_order,
      is_user_modified)
    VALUES (?, ?, ?, ?, ?, ?, 'effective', ?, 1)`)
  db.transaction(() => {
    for (const table of ['articles', 'law_sections']) {
      const moveUp = db.prepare(`UPDATE ${table} SET sort_order = sort_order + 1 WHERE law_id = ? AND sort_order >= ?`)
      moveUp.run(lawId, sortOrder)
    }
    insert.run(id, lawId, articleNumber, displayNumber, pathJson, text, sortOrder)
    insertArticleVersion(db, id, text)
    indexStoredArticles(db, 'articles.id = ?', id)
    refreshLawCounts(db, lawId)
    relinkNotes(db, title)
  })()
  return requireArticle(db, id)
}

/** Refuses the texts of official laws, even unchanged ones, unless the user has allowed such edits. */
export function updateArticleText(db: Database, articleId: string, newText: string): Article {
  const text = cleanArticleText(newText)
  const stored = requireArticle(db, articleId)
  requireEditableArticle(db, articleId)
  if (text === stored.text) return stored
  db.transaction(() => {
    keepCurrentTexts(db, 'articles.id = ?', articleId)
    const isEdited = findSourceText(db, articleId) !== text
    db.prepare('UPDATE articles SET text = ?, is_user_modified = ? WHERE id = ?').run(text, Number(isEdited), articleId)
    insertArticleVersion(db, articleId, text)
    reindexArticleFts(db, articleId)
    db.prepare('UPDATE laws SET updated_at = ? WHERE id = ?').run(new Date().toISOString(), stored.lawId)
  })()
  return requireArticle(db, articleId)
}

/** Refuses official texts as an edit does. Nothing happens for an unknown id. */
export function deleteArticle(db: Database, articleId: string): void {
  const lawId = db.prepare<[string], string>('SELECT law_id FROM articles WHERE id = ?').pluck().get(articleId)
  if (lawId === undefined) return
  requireEditableArticle(db, articleId)
  db.transaction(() => {
    detachArticles(db, 'articles.id = ?', articleId)
    removeArticleFromIndex(db, articleId)
    db.prepare('DELETE FROM articles WHERE id = ?').run(articleId)
    refreshLawCounts(db, lawId)
  })()
}

function cleanArticleText(text: string): string {
  const cleaned = text.trim()
  if (!cleaned) throw new Error('法条内容不能为空')
  return cleaned
}

/** Behind the article with the next lower number and in its chapter, else before the one with the next higher number. */
function findPlace(db: Database, lawId: string, articleNumber: number): { sortOrder: number; pathJson: string } {
  const findNeighbour = (side: '<' | '>', order: 'DESC' | 'ASC') => {
    const neighbour = db.prepare<[string, number], { sortOrder: number; pathJson: string }>(`
      SELECT sort_order AS sortOrder, path_json AS pathJson FROM articles
      WHERE law_id = ? AND ${NUMBER_IN_ORDER} ${side} ? ORDER BY ${NUMBER_IN_ORDER} ${order} LIMIT 1`)
    return neighbour.get(lawId, articleNumber)
  }
  const previous = findNeighbour('<', 'DESC')
  if (previous) return { ...previous, sortOrder: previous.sortOrder + 1 }
  return findNeighbour('>', 'ASC') ?? { sortOrder: lastSortOrder(db, lawId) + 1, pathJson: '[]' }
}

/** 第X条之N, stored as X * 1000 + N, stands between X and X + 1. Repeated numbers, from 10,000,000 up, stay last. */
const NUMBER_IN_ORDER = `
  IIF(display_number LIKE '%条之%' AND article_number < 10000000, article_number / 1000.0, article_number)`

function lastSortOrder(db: Database, lawId: string): number {
  const last = db.prepare<[string], number>('SELECT COALESCE(MAX(sort_order), 0) FROM law_sections WHERE law_id = ?')
  return last.pluck().get(lawId) ?? 0
}
