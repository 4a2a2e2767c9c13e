// Laws as records: the row query that every listing shares, and reads of one law by id, the trash included.

import type { Database } from 'better-sqlite3'
import type { Law } from '../../shared/library/laws'

/** `clause` is what follows `FROM laws`: fixed text such as "WHERE is_deleted = 0 ORDER BY title", values bound. */
export function queryLaws(db: Database, clause: string, ...values: unknown[]): Law[] {
  const rows = db.prepare<unknown[], LawRow>(`${SELECT_LAW} ${clause}`).all(...values)
  return rows.map((row) => ({ ...row, isFavorite: row.isFavorite === 1, isDeleted: row.isDeleted === 1 }))
}

/** Throws for an unknown id, since callers go on to change or export the law. */
export function getLaw(db: Database, lawId: string): Law {
  const [law] = queryLaws(db, 'WHERE id = ?', lawId)
  if (!law) throw new Error(`Law not found: ${lawId}`)
  return law
}

/** Came from the preinstalled corpus or the law data channel, not from the user. */
export function isOfficialLaw(db: Database, lawId: string): boolean {
  return db.prepare(`SELECT 1 FROM laws WHERE id = ? AND ${IS_OFFICIAL_LAW}`).get(lawId) !== undefined
}

/** A condition on a row of `laws`. */
export const IS_OFFICIAL_LAW =
  "laws.origin <> 'import' AND EXISTS (SELECT 1 FROM law_data_versions WHERE law_id = laws.id)"

/** A condition on a row of `articles`: the law's text has it. What a newer text has dropped is repealed, and kept for the notes
 *  on it alone. In older libraries all articles of a repealed law are marked so. */
export const IS_OF_PRESENT_TEXT = `(articles.status <> 'repealed' OR NOT EXISTS (
  SELECT 1 FROM articles AS others WHERE others.law_id = articles.law_id AND others.status <> 'repealed'))`

const SELECT_LAW = `
  SELECT id, official_id AS officialId, title, category, issuing_authority AS issuingAuthority,
    promulgation_date AS promulgationDate, effective_date AS effectiveDate, status,
    article_count AS articleCount, section_count AS sectionCount, updated_at AS updatedAt,
    COALESCE(NULLIF(data_date, ''), (SELECT MAX(imported_at) FROM law_data_versions WHERE law_id = laws.id), '') AS dataDate,
    is_deleted AS isDeleted, origin, region,
    EXISTS (SELECT 1 FROM favorites WHERE target_type = 'law' AND target_id = laws.id) AS isFavorite
  FROM laws`

/** SQLite has no booleans: a flag comes as 0 or 1. */
type LawRow = Omit<Law, 'isFavorite' | 'isDeleted'> & { isFavorite: 0 | 1; isDeleted: 0 | 1 }
