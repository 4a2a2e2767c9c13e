// What hangs on an article goes where a new text of its law has taken it. Ids follow the numbers, and a revision gives
// most numbers to other articles: a note would stand below one that it was never written on.

import type { Database } from 'better-sqlite3'
import type { ProcessedLaw } from '../../shared/library/laws'
import { type FormerArticle, findSuccessors } from '../../shared/library/successors'
import { sha256 } from '../base/hash'
import { prepareOnce } from '../base/sql'
import { REPEAT_STEP } from './importedArticles'

/** `passage` gives the words of the article that are meant, `madeAt` when it was made or last edited. */
type Attached = { table: string; column: string; passage?: string; madeAt?: string; condition?: string }

export const ANNOTATIONS: Attached[] = [
  {
    table: 'note_article_links',
    column: 'article_id',
    passage: '(SELECT anchor_text FROM notes WHERE id = note_id)',
    madeAt: '(SELECT updated_at FROM notes WHERE id = note_id)',
  },
  { table: 'highlights', column: 'article_id', passage: 'text' },
  { table: 'article_relations', column: 'source_article_id', passage: 'anchor_text' },
  { table: 'article_relations', column: 'target_article_id' },
  { table: 'favorites', column: 'target_id', condition: "target_type = 'article'" },
  { table: 'folder_items', column: 'target_id', condition: "target_type = 'article'" },
]
const RECORDS: Attached[] = [
  { table: 'article_versions', column: 'article_id' },
  { table: 'recent_articles', column: 'article_id', madeAt: 'viewed_at' },
]

/** Runs in the caller's transaction, before the new text is written. An article that has no place in it stays with its old
 *  words if the user has attached anything, beside the one that takes its number. */
export function followArticles(db: Database, law: ProcessedLaw, isWhole: boolean): void {
  const places = new Map(law.articles.map(({ id }, place) => [id, place]))
  // What a part of the law lacks stays in force.
  const former = readArticles(db, law.id, places).filter(
    ({ sameNumber, isInForce }) => isWhole || sameNumber >= 0 || !isInForce,
  )
  const indexes = new Map(former.map(({ id }, index) => [id, index]))
  const newTexts = law.articles.map(({ text }) => text)
  const findPlace = findSuccessors(former, newTexts)
  const findId = ({ articleId, passage }: { articleId: string; passage?: string | null }) => {
    const index = indexes.get(articleId)
    return index === undefined ? articleId : law.articles[findPlace(index, passage) ?? -1]?.id
  }

  const kept = new Map<string, string>()
  const keep = (articleId: string) => {
    const known = kept.get(articleId)
    if (known) return known
    const index = indexes.get(articleId) ?? -1
    const { text = '', sameNumber = -1 } = former[index] ?? {}
    // Nothing takes the place of one whose number is no longer used.
    const keptId = sameNumber < 0 ? articleId : `${articleId}-${sha256(text).slice(0, 8)}`
    kept.set(articleId, keptId)
    if (keptId !== articleId) {
      const before = former.slice(0, index).map((_, earlier) => findPlace(earlier))
      keepArticle(db, articleId, keptId, law.articles[before.findLast((place) => place !== undefined) ?? 0])
    }
    return keptId
  }

  const annotations = readRows(db, law.id, ANNOTATIONS).map((row) => ({
    ...row,
    to: findId(row) ?? keep(row.articleId),
  }))
  const records = readRows(db, law.id, RECORDS).map((row) => {
    return { ...row, to: findId(row) ?? kept.get(row.articleId) ?? row.articleId }
  })
  moveRows(db, [...annotations, ...records], keep)
  if (former.some(({ id: articleId }) => findId({ articleId }) !== articleId)) {
    followInResults(db, law.id, (articleId) => findId({ articleId }) ?? keep(articleId))
  }
  // What was kept once and has found its place again.
  const forget = db.prepare('DELETE FROM articles WHERE id = ? AND article_number >= ?')
  for (const [index, { id }] of former.entries()) {
    if (findPlace(index) !== undefined && !kept.has(id)) forget.run(id, FIRST_KEPT)
  }
}

/** The text of a law has become that of another: what hangs on its articles goes to those with the same numbers. */
export function moveToLaw(db: Database, fromId: string, toId: string): void {
  for (const { table, column, condition = 'TRUE' } of ANNOTATIONS) {
    const articleId = `@toId || substr(${column}, length(@fromId) + 1)`
    db.prepare(`
      UPDATE OR IGNORE ${table} SET ${column} = ${articleId}
      WHERE ${condition} AND ${column} IN (SELECT id FROM articles WHERE law_id = @fromId)
        AND ${articleId} IN (SELECT id FROM articles WHERE law_id = @toId)`).run({ fromId, toId })
  }
  db.prepare(`
    UPDATE ai_records SET payload_json = replace(payload_json, '"' || @fromId || '-', '"' || @toId || '-')
    WHERE instr(payload_json, '"' || @fromId || '-')`).run({ fromId, toId })
}

/** Stored answers and reviews name the articles on which they rest by their ids. Any other text finds itself. */
function followInResults(db: Database, lawId: string, findNow: (articleId: string) => string): void {
  const results = prepareOnce<[string], { id: string; payload: string }>(
    db,
    `SELECT id, payload_json AS payload FROM ai_records WHERE instr(payload_json, '"' || ? || '-')`,
  ).all(lawId)
  const write = prepareOnce(db, 'UPDATE ai_records SET payload_json = ? WHERE id = ?')
  for (const { id, payload } of results) {
    const moved = payload.replace(JSON_STRING, (_, text: string) => `"${findNow(text)}"`)
    if (moved !== payload) write.run(moved, id)
  }
}

const JSON_STRING = /"((?:[^"\\]|\\.)*)"/g

/** In reading order. */
function readArticles(db: Database, lawId: string, places: Map<string, number>): (FormerArticle & { id: string })[] {
  const read = db.prepare<[string], { id: string; text: string; status: string }>(
    'SELECT id, text, status FROM articles WHERE law_id = ? ORDER BY sort_order, article_number',
  )
  return read.all(lawId).map(({ id, text, status }) => {
    return { id, text, sameNumber: places.get(id) ?? -1, isInForce: status !== 'repealed' }
  })
}

export type AttachedRow = Omit<Attached, 'madeAt'> & {
  row: number
  articleId: string
  passage: string | null
  madeAt: string
}

export function readRows(db: Database, lawId: string, kinds: Attached[]): AttachedRow[] {
  return kinds.flatMap((kind) => {
    const { table, column, passage = 'NULL', madeAt = 'created_at', condition = 'TRUE' } = kind
    const read = prepareOnce<[string], Pick<AttachedRow, 'row' | 'articleId' | 'passage' | 'madeAt'>>(
      db,
      `SELECT rowid AS row, ${column} AS articleId, ${passage} AS passage, ${madeAt} AS madeAt FROM ${table}
      WHERE ${condition} AND ${column} IN (SELECT id FROM articles WHERE law_id = ?)`,
    )
    return read.all(lawId).map((row) => ({ ...kind, ...row }))
  })
}

export function moveRows(
  db: Database,
  rows: (AttachedRow & { to: string })[],
  keep: (articleId: string) => string,
): void {
  const moved = rows.filter(({ articleId, to }) => to !== articleId)
  if (moved.length === 0) return
  const write = ({ table, column, row }: AttachedRow, articleId: string) =>
    prepareOnce(db, `UPDATE OR IGNORE ${table} SET ${column} = ? WHERE rowid = ?`).run(articleId, row).changes > 0
  // Articles change places: every row leaves its old one before any takes a new one, which may still have to be written.
  db.pragma('defer_foreign_keys = ON')
  for (const row of moved) write(row, `${row.column} ${row.row}`)
  for (const row of moved) {
    if (write(row, row.to)) continue
    // Two articles have become one. A relation has words of its own; of all else one is enough.
    if (row.table === 'article_relations') write(row, keep(row.articleId))
    else prepareOnce(db, `DELETE FROM ${row.table} WHERE rowid = ?`).run(row.row)
  }
}

/** Kept articles have numbers above those of all repeated ones. */
const FIRST_KEPT = 100 * REPEAT_STEP

/** Stands behind its neighbour, as an article that is no longer in force. */
function keepArticle(
  db: Database,
  articleId: string,
  keptId: string,
  neighbour?: ProcessedLaw['articles'][number],
): void {
  db.prepare(`
    INSERT INTO articles (id, law_id, article_number, display_number, path_json, text, status, sort_order,
      is_user_modified)
    SELECT @keptId, law_id, article_number % @step + (
        SELECT MAX(@first, (MAX(article_number) / @step + 1) * @step) FROM articles AS others
        WHERE others.law_id = articles.law_id
      ),
      display_number || '（' || IFNULL(NULLIF(substr(promulgation_date || effective_date, 1, 4), '') || '年', '旧文本') || '）',
      @path, text, 'repealed', @order, is_user_modified
    FROM articles JOIN laws ON laws.id = law_id WHERE articles.id = @articleId
    ON CONFLICT (id) DO NOTHING`).run({
    articleId,
    keptId,
    path: JSON.stringify(neighbour?.path ?? []),
    order: neighbour?.order ?? 0,
    first: FIRST_KEPT,
    step: REPEAT_STEP,
  })
}
