// The SQLite work that any solution has to do, in its plainest form: nothing is joined, cut or mapped that the answer
// doesn't need.

import type { Database } from 'better-sqlite3'

/**
 * Each row holds its values in the order of `columns`, so that it can be bound as it is to an
 * insert with one placeholder per column.
 */
export type TableRows = { table: string; columns: string[]; rows: unknown[][] }

/**
 * Laws stand before the tables that carry a law_id, and articles before article_versions.
 * insertCorpusRows keeps this order, so a row's parent is in before the row itself.
 */
const CORPUS_TABLES = {
  laws: [
    'id, official_id, title, category, issuing_authority, promulgation_date, effective_date, status, article_count',
    'section_count, updated_at, origin, region',
  ],
  law_sections: ['id, law_id, title, level, path_json, sort_order'],
  articles: ['id, law_id, article_number, display_number, path_json, text, status, sort_order'],
  article_versions: ['id, article_id, text, effective_date, source_hash, created_at'],
  law_data_versions: [
    'id, law_id, source_hash, imported_at, article_count, section_count, added_article_count, updated_article_count',
    'missing_article_count',
  ],
  articles_fts: ['article_id, law_id, title, article_number, body'],
}

export function readCorpusRows(db: Database): TableRows[] {
  return Object.entries(CORPUS_TABLES).map(([table, parts]) => {
    // Joined first, so that the break between two pieces is a separator like the others: the two
    // pieces of `laws` give 13 names.
    const columns = parts.join(', ').split(', ')
    const rows = db.prepare<[], unknown[]>(`SELECT ${columns} FROM ${table}`).raw().all()
    return { table, columns, rows }
  })
}

export function insertCorpusRows(db: Database, tables: TableRows[]): void {
  // One transaction spans all tables: a row that fails undoes the rest, and SQLite commits once
  // instead of after each insert.
  db.transaction(() => {
    for (const { table, columns, rows } of tables) {
      // Arrays in a template become lists with commas, so three columns end in `VALUES (?,?,?)`.
      const insert = db.prepare(`INSERT INTO ${table} (${columns}) VALUES (${columns.map(() => '?')})`)
      for (const row of rows) insert.run(row)
    }
  })()
}

/** Ranks the matches of each kind, or scans for what is too short for the index. Laws are always scanned. */
export function findBareHits(db: Database, query: string): void {
  const pattern = `%${query}%`
  // 合同 has a length of 2 and is scanned for, 人民政府 with 4 goes to the indexes. After a scan the
  // loop gets an empty list, so notes and case references are left out.
  const isScan = query.length < 3
  if (isScan) scanArticles(db, query)
  for (const [index, weights] of isScan ? [] : FULL_TEXT) {
    // bm25 gives a better match a smaller number, so the ascending order puts the best first. The
    // quotes around the query make it one phrase.
    const rank = `SELECT rowid FROM ${index} WHERE ${index} MATCH ? ORDER BY bm25(${index}, ${weights}) LIMIT 30`
    db.prepare(rank).all(`"${query}"`)
  }
  const scanLaws = 'SELECT id FROM laws WHERE title LIKE ? OR category LIKE ? OR issuing_authority LIKE ? LIMIT 20'
  db.prepare(scanLaws).all(pattern, pattern, pattern)
}

const FULL_TEXT = [
  ['articles_fts', '3.0, 2.0, 1.5, 1.0, 1.0'],
  ['notes_fts', '3.0, 1.0, 1.5'],
  ['case_references_fts', '3.0, 2.0, 1.5, 1.0, 1.0, 1.0, 1.5'],
]

/** The ids of the article hits as one plain statement finds them, which a faster search must find too. */
export function findPlainArticleHits(db: Database, query: string): string[] {
  if (query.length < 3) return scanArticles(db, query)
  const find = db.prepare<[string], string>(`
    SELECT articles.id FROM articles_fts JOIN articles ON articles.id = article_id JOIN laws ON laws.id = articles.law_id
    WHERE articles_fts MATCH ? AND is_deleted = 0
    ORDER BY bm25(articles_fts, 3.0, 2.0, 1.5, 1.0, 1.0), articles.law_id, sort_order LIMIT 30`)
  // Equal ranks are ordered by law and then by place in it, because the caller compares the ids in
  // their order.
  return find.pluck().all(`"${query}"`)
}

function scanArticles(db: Database, query: string): string[] {
  const scan = db.prepare<[string, string], string>(`
    SELECT articles.id FROM articles JOIN laws ON laws.id = law_id
    WHERE (text LIKE ? OR display_number LIKE ?) AND is_deleted = 0 ORDER BY law_id, sort_order LIMIT 30`)
  return scan.pluck().all(`%${query}%`, `%${query}%`)
}

export function readArticles(db: Database, lawId: string): void {
  db.prepare('SELECT * FROM articles WHERE law_id = ? ORDER BY sort_order').all(lawId)
}
