// Hits among the user's notes and the case references recorded under them.

import type { Database } from 'better-sqlite3'
import { containsWords, expandQueryVariants, isShortQuery, makeFtsQuery, splitWords } from './searchQuery'

export type NoteHit = {
  id: string
  title: string
  content: string
  anchorText: string | null
  targetArticleId: string | null
}

export type CaseReferenceHit = {
  id: string
  noteId: string
  title: string
  court: string
  caseNumber: string
  judgmentDate: string
  summary: string
  relevance: string
  quote: string
  targetArticleId: string | null
  /** Null when the hit comes from a scan. */
  snippet: string | null
}

/** The notes for a query that `isSearchable`, by the index that fits its length. Where none has it as it stands, those that
 *  have all of its words. */
export function findNotes(db: Database, query: string): NoteHit[] {
  return findByIndex(query, (ftsQuery) => searchNotes(db, ftsQuery)) ?? searchNotesLike(db, splitWords(query))
}

/** The same for the case references. */
export function findCaseReferences(db: Database, query: string): CaseReferenceHit[] {
  const hits = findByIndex(query, (ftsQuery) => searchCaseReferences(db, ftsQuery))
  return hits ?? searchCaseReferencesLike(db, splitWords(query))
}

/** Null when a scan may find what the index doesn't. */
function findByIndex<Hit>(query: string, search: (ftsQuery: string) => Hit[]): Hit[] | null {
  if (isShortQuery(query)) return null
  const hits = search(makeFtsQuery(expandQueryVariants(query)))
  return hits.length > 0 || splitWords(query).length === 1 ? hits : null
}

/** The rank chooses the notes and doesn't order them. */
export function searchNotes(db: Database, ftsQuery: string): NoteHit[] {
  return db
    .prepare<[string, string], NoteHit>(
      `WITH best AS (
        SELECT rowid FROM notes_fts WHERE notes_fts MATCH ?
        ORDER BY bm25(notes_fts, 3.0, 1.0, 1.5) LIMIT ${HIT_LIMIT}
      )
      SELECT ${NOTE_COLUMNS}
      FROM notes_fts CROSS JOIN notes n ON n.id = notes_fts.note_id
      WHERE notes_fts MATCH ? AND +notes_fts.rowid IN (SELECT rowid FROM best) AND n.is_deleted = 0
      ORDER BY n.is_starred DESC, n.updated_at DESC`,
    )
    .all(ftsQuery, ftsQuery)
}

/** Looks at the text as the user reads it: a word may be coloured in part, and the address of an image holds figures. */
export function searchNotesLike(db: Database, words: string[]): NoteHit[] {
  const match = containsWords(['notes_fts.title', 'body', 'tags'], words)
  return db
    .prepare<unknown[], NoteHit>(
      `SELECT ${NOTE_COLUMNS} FROM notes_fts CROSS JOIN notes n ON n.id = notes_fts.note_id WHERE ${match.sql}
      ORDER BY n.is_starred DESC, n.updated_at DESC LIMIT ${HIT_LIMIT}`,
    )
    .all(...match.values)
}

/** The rank chooses the case references and doesn't order them. */
export function searchCaseReferences(db: Database, ftsQuery: string): CaseReferenceHit[] {
  return db
    .prepare<[string, string], CaseReferenceHit>(
      `WITH best AS (
        SELECT rowid FROM case_references_fts WHERE case_references_fts MATCH ?
        ORDER BY bm25(case_references_fts, 3.0, 2.0, 1.5, 1.0, 1.0, 1.0, 1.5) LIMIT ${HIT_LIMIT}
      )
      SELECT ${CASE_COLUMNS}, snippet(case_references_fts, 5, '', '', '...', 36) AS snippet
      FROM case_references_fts CROSS JOIN case_references c ON c.id = case_references_fts.case_reference_id
      JOIN notes n ON n.id = c.note_id
      WHERE case_references_fts MATCH ? AND +case_references_fts.rowid IN (SELECT rowid FROM best)
        AND n.is_deleted = 0
      ORDER BY c.updated_at DESC`,
    )
    .all(ftsQuery, ftsQuery)
}

export function searchCaseReferencesLike(db: Database, words: string[]): CaseReferenceHit[] {
  const match = containsWords(['c.title', 'c.case_number', 'c.court', 'c.summary', 'c.relevance', 'c.quote'], words)
  return db
    .prepare<unknown[], CaseReferenceHit>(
      `SELECT ${CASE_COLUMNS}, NULL AS snippet FROM case_references c JOIN notes n ON n.id = c.note_id
      WHERE ${match.sql} AND n.is_deleted = 0
      ORDER BY c.updated_at DESC LIMIT ${HIT_LIMIT}`,
    )
    .all(...match.values)
}

const HIT_LIMIT = 30

const TARGET_ARTICLE = `
  (SELECT MIN(article_id) FROM note_article_links WHERE note_id = n.id) AS targetArticleId`

const NOTE_COLUMNS = `n.id, n.title, n.content, n.anchor_text AS anchorText, ${TARGET_ARTICLE}`

const CASE_COLUMNS = `
  c.id, c.note_id AS noteId, c.title, c.court, c.case_number AS caseNumber, c.judgment_date AS judgmentDate,
  c.summary, c.relevance, c.quote, ${TARGET_ARTICLE}`
