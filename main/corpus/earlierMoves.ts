// Earlier versions of the program left notes, highlights and the rest on the number of an article when an update of its law gave
// that to another one. The dates tell which text each was made on. Runs once, when such a library is first opened.

import type { Database } from 'better-sqlite3'
import { type FormerArticle, findSuccessors } from '../../shared/library/successors'
import { ANNOTATIONS, type AttachedRow, moveRows, readRows } from './followArticles'

/** Runs in the caller's transaction. What has no clear place in the present text stays where it is. */
export function followEarlierUpdates(db: Database): void {
  const updatedLaws = db
    .prepare<[], string>(
      `SELECT DISTINCT law_id FROM articles JOIN article_versions ON article_id = articles.id
      WHERE article_versions.text <> articles.text`,
    )
    .pluck()
  for (const lawId of updatedLaws.all()) followUpdatesOf(db, lawId)
}

function followUpdatesOf(db: Database, lawId: string): void {
  const articles = db
    .prepare<[string], { id: string; text: string }>(
      `SELECT id, text FROM articles WHERE law_id = ? AND status <> 'repealed' ORDER BY sort_order`,
    )
    .all(lawId)
  const updates = db
    .prepare<[string], string>(
      `SELECT DISTINCT article_versions.created_at FROM article_versions JOIN articles ON articles.id = article_id
      WHERE law_id = ? AND instr(article_versions.id, law_id || '-') = 1 ORDER BY 1`,
    )
    .pluck()
    .all(lawId)
  const groups = new Map<string, AttachedRow[]>()
  for (const row of readRows(db, lawId, ANNOTATIONS)) {
    const next = updates.find((update) => update > row.madeAt)
    if (next) groups.set(next, [...(groups.get(next) ?? []), row])
  }
  const moved = [...groups].flatMap(([update, rows]) => {
    const former = readTextsBefore(db, lawId, update, articles)
    const indexes = new Map(former.map(({ id }, index) => [id, index]))
    const findPlace = findSuccessors(
      former,
      articles.map(({ text }) => text),
    )
    return rows.map((row) => {
      const place = findPlace(indexes.get(row.articleId) ?? -1, row.passage)
      return { ...row, to: articles[place ?? -1]?.id ?? row.articleId }
    })
  })
  moveRows(db, moved, (articleId) => articleId)
}

/** What the law said until an update, in reading order. */
function readTextsBefore(
  db: Database,
  lawId: string,
  update: string,
  articles: readonly { id: string }[],
): (FormerArticle & { id: string })[] {
  const places = new Map(articles.map(({ id }, place) => [id, place]))
  return db
    .prepare<[string, string], { id: string; text: string }>(
      `SELECT articles.id, article_versions.text, MAX(article_versions.created_at)
      FROM articles JOIN article_versions ON article_id = articles.id
      WHERE law_id = ? AND article_versions.created_at < ? GROUP BY articles.id ORDER BY article_number`,
    )
    .all(lawId, update)
    .map(({ id, text }) => ({ id, text, sameNumber: places.get(id) ?? -1, isInForce: true }))
}
