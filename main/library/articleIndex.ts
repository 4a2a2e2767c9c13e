// The full-text rows of articles: one for every article of a law that isn't in the trash, none for the others. Whoever
// writes an article or a law brings them up to date here, in the same transaction.

import type { Database } from 'better-sqlite3'
import { ftsPhrase, joinTextList } from '../base/sql'
import type { ArticleCondition } from './articleRows'

/** Adds the rows of stored articles that have none; an article of a law in the trash gets none. */
export function indexStoredArticles(db: Database, condition: ArticleCondition, id: string): void {
  const insert = db.prepare(`
    INSERT INTO articles_fts (article_id, law_id, title, article_number, body)
    SELECT articles.id, law_id, laws.title || ' ' || display_number || ' ' || ${joinTextList('path_json')},
      article_number || ' ' || display_number, text
    FROM articles JOIN laws ON laws.id = law_id
    WHERE ${condition} AND laws.is_deleted IS NOT 1
    ORDER BY sort_order`)
  insert.run(id)
}

/** Call it before the law's title, trash state or articles change: afterwards it has to read the rows of every law. */
export function removeLawFromIndex(db: Database, lawId: string): void {
  const indexed = db.prepare<[string], IndexedRows>(`
    SELECT title, IIF(is_deleted = 1, 0, (SELECT COUNT(*) FROM articles WHERE law_id = laws.id)) AS rowCount
    FROM laws WHERE id = ?`)
  removeRows(db, 'law_id', lawId, indexed.get(lawId))
}

export function removeArticleFromIndex(db: Database, articleId: string): void {
  const indexed = db.prepare<[string], IndexedRows>(`
    SELECT laws.title, IIF(laws.is_deleted = 1, 0, 1) AS rowCount
    FROM articles JOIN laws ON laws.id = law_id WHERE articles.id = ?`)
  removeRows(db, 'article_id', articleId, indexed.get(articleId))
}

export function reindexArticleFts(db: Database, articleId: string): void {
  removeArticleFromIndex(db, articleId)
  indexStoredArticles(db, 'articles.id = ?', articleId)
}

/** What the index should hold: so many rows whose title begins with the law's. */
type IndexedRows = { title: string; rowCount: number }

function removeRows(db: Database, column: 'law_id' | 'article_id', id: string, indexed: IndexedRows | undefined): void {
  const remove = db.prepare('DELETE FROM articles_fts WHERE rowid IN (SELECT value FROM json_each(?))')
  remove.run(JSON.stringify(findRows(db, column, id, indexed)))
}

/** The id columns aren't indexed and the titles are: only when these don't lead to every row is the table scanned. */
function findRows(db: Database, column: 'law_id' | 'article_id', id: string, indexed?: IndexedRows): number[] {
  if (indexed) {
    const byTitle = db.prepare<[string, string], number>(
      `SELECT rowid FROM articles_fts WHERE articles_fts MATCH ? AND ${column} = ?`,
    )
    const rowids = byTitle.pluck().all(`title : ${ftsPhrase(`${indexed.title} `)}`, id)
    if (rowids.length === indexed.rowCount) return rowids
  }
  return db.prepare<[string], number>(`SELECT rowid FROM articles_fts WHERE ${column} = ?`).pluck().all(id)
}
