// Pieces of SQL that several areas need. Text from a page or a model is always a bound value, patterns included.

import type { Database, Statement } from 'better-sqlite3'
import { parseJson } from '../../shared/base/parseJson'

/** SQLite refuses a longer LIKE pattern with an error. */
const LIKE_PATTERN_MAX_BYTES = 50_000

/** The bound value of `column LIKE ? ESCAPE '\'` that finds `text` anywhere, its "%" and "_" taken as characters. A bracket
 *  stands for any sign: case numbers are typed (2023) and printed （2023）.
 *  Null when no stored text could match: LIKE ? with NULL finds nothing. */
export function containsPattern(text: string): string | null {
  const pattern = `%${text.replace(/[\\%_]/g, '\\$&').replace(/[()（）]/g, '_')}%`
  // SQLite ends the pattern at U+0000 and would then match by its beginning alone.
  if (text.includes('\0') || Buffer.byteLength(pattern) > LIKE_PATTERN_MAX_BYTES) return null
  return pattern
}

/** A full-text phrase that matches the text literally, whatever marks it holds. */
export function ftsPhrase(text: string): string {
  // SQLite reads no further than U+0000 and would miss the closing quote.
  return `"${text.replaceAll('"', '""').replaceAll('\0', '\uFFFD')}"`
}

const prepared = new WeakMap<Database, Map<string, Statement<unknown[]>>>()

/** `db.prepare` for what runs thousands of times in a row: preparing a statement takes longer than running it. */
export function prepareOnce<Values extends unknown[], Row = unknown>(
  db: Database,
  sql: string,
): Statement<Values, Row> {
  const statements = prepared.get(db) ?? new Map<string, Statement<unknown[]>>()
  prepared.set(db, statements)
  const statement = statements.get(sql) ?? db.prepare<unknown[]>(sql)
  statements.set(sql, statement)
  // The caller names the types, as for `db.prepare`.
  return statement as Statement<Values, Row>
}

/** As many placeholders as there are values, for an IN list. */
export function placeholders(values: readonly unknown[]): string {
  return values.map(() => '?').join(', ')
}

/** The texts of a stored JSON list; damaged or foreign JSON gives an empty list. */
export function parseTextList(json: string): string[] {
  const value = parseJson(json)
  return Array.isArray(value) ? value.filter((item) => typeof item === 'string') : []
}

/** SQL for what `parseTextList` gives, joined by blanks. */
export function joinTextList(column: string): string {
  return `COALESCE((
    SELECT group_concat(value, ' ' ORDER BY key)
    FROM json_each(CASE WHEN json_valid(${column}) THEN ${column} ELSE '[]' END)
    WHERE type = 'text' AND typeof(key) = 'integer'
  ), '')`
}

/** For what is deleted for good: by itself a full-text index keeps the words of a deleted row until it merges its parts.
 *  With 10,000 notes this takes half a second. */
export function forgetDeletedWords(
  db: Database,
  table: 'notes_fts' | 'case_references_fts' | 'folder_files_fts',
): void {
  db.exec(`INSERT INTO ${table} (${table}) VALUES ('optimize')`)
}
