// The one way by which whole laws enter the database, whatever their source. The user's notes, highlights, favourites
// and relations hang on article ids, and move to others where a new text has renumbered the articles.

import type { Database } from 'better-sqlite3'
import type { LawDiff } from '../../shared/corpus/lawImport'
import type { LawOrigin, ProcessedLaw } from '../../shared/library/laws'
import { sha256 } from '../base/hash'
import { prepareOnce } from '../base/sql'
import { indexStoredArticles, removeLawFromIndex } from '../library/articleIndex'
import { keepCurrentTexts } from '../library/articleVersions'
import { IS_OF_PRESENT_TEXT } from '../library/lawRows'
import { refreshLawCounts } from '../library/laws'
import { relinkNotes } from '../notes/articleLinks'
import { followArticles } from './followArticles'

/** Runs in the caller's transaction. A law in the trash gets its new text and stays there. */
export function upsertLaw(db: Database, law: ProcessedLaw, origin: LawOrigin, options?: WriteOptions): LawDiff {
  const diff = storeLaw(db, law, origin, options)
  indexStoredArticles(db, 'articles.law_id = ?', law.id)
  return diff
}

export type WriteOptions = {
  /** A document of the user's own may be a part of the law: then what it lacks stays in force. */
  isWhole?: boolean
  /** When the source had this text. */
  dataDate?: string
}

/** For a large batch: `upsertLaw` without its last step, which the caller takes for each law once all are stored. A
 *  write to any other table makes SQLite empty its full-text buffer, which for every law slows the batch by a fifth. */
export function storeLaw(
  db: Database,
  law: ProcessedLaw,
  origin: LawOrigin,
  { isWhole = origin !== 'import', dataDate }: WriteOptions = {},
): LawDiff {
  const now = new Date().toISOString()
  const diff = calculateLawDiff(db, law)
  // The index finds the rows of a law by the title that it had when they were written.
  if (diff.hadArticles) removeLawFromIndex(db, law.id)
  if (diff.updatedArticleCount > 0) {
    keepCurrentTexts(db, 'articles.law_id = ?', law.id)
    followArticles(db, law, isWhole)
  }
  writeLawRow(db, law, origin, now, dataDate)
  writeSections(db, law)
  writeArticles(db, law, now)
  relinkNotes(db, law.title)
  if (isWhole) repealMissingArticles(db, law)
  // What a part of the law lacks stays in force and counts.
  else if (diff.missingArticleCount > 0) refreshLawCounts(db, law.id)
  if (origin !== 'import') writeLedgerRow(db, law, diff, now)
  db.prepare('DELETE FROM forgotten_seed_laws WHERE law_id = ?').run(law.id)
  return diff
}

/** What the data channel's manifest names a law's text by. Title, category, region, counts, article numbers and the
 *  date of promulgation don't change it. */
export function hashLaw(law: ProcessedLaw): string {
  const { id, officialId, effectiveDate, status } = law
  const sections = law.sections.map((section) => [section.id, section.title, section.level, section.order])
  const articles = law.articles.map((article) => [
    article.id,
    article.displayNumber,
    article.path,
    article.text,
    article.order,
  ])
  return sha256(JSON.stringify({ id, officialId, effectiveDate, status, sections, articles }))
}

export function calculateLawDiff(db: Database, law: Pick<ProcessedLaw, 'id' | 'articles'>): LawDiff {
  const stored = db
    .prepare<[string], { id: string; text: string; isPart: 0 | 1 }>(
      `SELECT id, text, ${IS_OF_PRESENT_TEXT} AS isPart FROM articles WHERE law_id = ?`,
    )
    .all(law.id)
  const storedTexts = new Map(stored.map(({ id, text }) => [id, text]))
  const isIncoming = new Set(law.articles.map((article) => article.id))
  const changed = law.articles.filter(({ id, text }) => storedTexts.get(id) !== text)
  const updatedArticleCount = changed.filter(({ id }) => storedTexts.has(id)).length
  return {
    addedArticleCount: changed.length - updatedArticleCount,
    updatedArticleCount,
    // What an earlier text has dropped is kept for the notes on it, and is no part of the law.
    missingArticleCount: stored.filter(({ id, isPart }) => isPart && !isIncoming.has(id)).length,
    hadArticles: stored.length > 0,
  }
}

/** A preinstalled law stays one, whoever writes it later. */
function writeLawRow(db: Database, law: ProcessedLaw, origin: LawOrigin, now: string, dataDate = now): void {
  const write = db.prepare(`
    INSERT INTO laws (id, official_id, title, category, issuing_authority, promulgation_date, effective_date, status,
      article_count, section_count, updated_at, origin, region, data_date)
    VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)
    ON CONFLICT (id) DO UPDATE SET
      official_id = excluded.official_id, title = excluded.title, category = excluded.category,
      issuing_authority = excluded.issuing_authority, promulgation_date = excluded.promulgation_date,
      effective_date = excluded.effective_date, status = excluded.status, article_count = excluded.article_count,
      section_count = excluded.section_count, updated_at = excluded.updated_at, region = excluded.region,
      data_date = excluded.data_date,
      origin = IIF(excluded.origin = 'seed', 'seed', origin)`)
  write.run(
    law.id,
    law.officialId,
    law.title,
    law.category,
    law.issuingAuthority,
    law.promulgationDate,
    law.effectiveDate,
    law.status,
    law.articleCount,
    law.sectionCount,
    now,
    origin,
    law.region ?? '',
    dataDate,
  )
}

function writeSections(db: Database, law: ProcessedLaw): void {
  db.prepare('DELETE FROM law_sections WHERE law_id = ?').run(law.id)
  const insert = db.prepare(
    'INSERT INTO law_sections (id, law_id, title, level, path_json, sort_order) VALUES (?, ?, ?, ?, ?, ?)',
  )
  for (const { id, title, level, path, order } of law.sections) {
    insert.run(id, law.id, title, level, JSON.stringify(path), order)
  }
}

/** They stay for the notes on them. */
function repealMissingArticles(db: Database, law: ProcessedLaw): void {
  const ids = JSON.stringify(law.articles.map(({ id }) => id))
  db.prepare(
    `UPDATE articles SET status = 'repealed' WHERE law_id = ? AND id NOT IN (SELECT value FROM json_each(?))`,
  ).run(law.id, ids)
}

/** Stored articles that the new text lacks stay as they are. An article's own status says only whether the text still has it. */
function writeArticles(db: Database, law: ProcessedLaw, now: string): void {
  const write = db.prepare(`
    INSERT INTO articles (id, law_id, article_number, display_number, path_json, text, status, sort_order,
      is_user_modified)
    VALUES (?, ?, ?, ?, ?, ?, 'effective', ?, 0)
    ON CONFLICT (id) DO UPDATE SET
      law_id = excluded.law_id, article_number = excluded.article_number, display_number = excluded.display_number,
      path_json = excluded.path_json, text = excluded.text, status = excluded.status, sort_order = excluded.sort_order,
      is_user_modified = 0`)
  // The first text of an effective date stays the version of that date.
  const addVersion = db.prepare(`
    INSERT INTO article_versions (id, article_id, text, effective_date, source_hash, created_at)
    VALUES (?, ?, ?, ?, ?, ?)
    ON CONFLICT (id) DO NOTHING`)
  for (const { id, articleNumber, displayNumber, path, text, order } of law.articles) {
    write.run(id, law.id, articleNumber, displayNumber, JSON.stringify(path), text, order)
    const versionId = `${id}-${law.effectiveDate || 'current'}`
    addVersion.run(versionId, id, text, law.effectiveDate, sha256(text), now)
  }
}

/** An official text that the library doesn't hold under the law's own name isn't offered again, as long as the law `heldBy`
 *  is there. */
export function rememberText(db: Database, law: ProcessedLaw, heldBy = law.id): void {
  const noChange = { addedArticleCount: 0, updatedArticleCount: 0, missingArticleCount: 0, hadArticles: true }
  writeLedgerRow(db, law, noChange, new Date().toISOString(), heldBy)
}

/** Whether the library has ever held this very text of the law, or holds it for a day to come. */
export function isKnownText(db: Database, lawId: string, sourceHash: string): boolean {
  const find = prepareOnce(db, 'SELECT 1 FROM law_data_versions WHERE law_id IN (?, ?) AND source_hash = ?')
  return find.get(lawId, waitingLawId(lawId), sourceHash) !== undefined
}

/** Of the text that will take the law's place. */
export function waitingLawId(lawId: string): string {
  return `${lawId}-next`
}

/** A law with a row in the ledger is an official text. */
function writeLedgerRow(db: Database, law: ProcessedLaw, diff: LawDiff, now: string, lawId = law.id): void {
  const sourceHash = hashLaw(law)
  const write = db.prepare(`
    INSERT INTO law_data_versions (id, law_id, source_hash, imported_at, article_count, section_count,
      added_article_count, updated_article_count, missing_article_count)
    VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)
    ON CONFLICT (law_id, source_hash) DO UPDATE SET
      imported_at = excluded.imported_at, article_count = excluded.article_count,
      section_count = excluded.section_count, added_article_count = excluded.added_article_count,
      updated_article_count = excluded.updated_article_count, missing_article_count = excluded.missing_article_count`)
  write.run(
    `${lawId}-${sourceHash.slice(0, 12)}`,
    lawId,
    sourceHash,
    now,
    law.articleCount,
    law.sectionCount,
    diff.addedArticleCount,
    diff.updatedArticleCount,
    diff.missingArticleCount,
  )
}
