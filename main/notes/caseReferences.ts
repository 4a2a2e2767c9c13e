// The court cases that the user records under a note. A case reference is found by search while its note isn't in the
// trash: its full-text row is written here, in the transaction that writes its own.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import type { CaseReference, CaseReferenceInput } from '../../shared/notes/notes'
import { forgetDeletedWords, parseTextList, prepareOnce } from '../base/sql'
import { cleanOptionalText } from '../base/textInput'
import { cleanTagList } from './tags'

export const LAST_CHANGED_FIRST = 'ORDER BY updated_at DESC, created_at DESC'

/** The case changed last comes first. */
export function caseReferencesForNote(db: Database, noteId: string): CaseReference[] {
  return queryCaseReferences(db, `WHERE note_id = ? ${LAST_CHANGED_FIRST}`, noteId)
}

export function getCaseReference(db: Database, caseReferenceId: string): CaseReference {
  const [caseReference] = queryCaseReferences(db, 'WHERE id = ?', caseReferenceId)
  if (!caseReference) throw new Error(`Case reference not found: ${caseReferenceId}`)
  return caseReference
}

export function createCaseReference(db: Database, input: CaseReferenceInput): CaseReference {
  const id = randomUUID()
  const row = { ...cleanInput(input), id, now: new Date().toISOString() }
  const insert = db.prepare(`
    INSERT INTO case_references (id, note_id, title, court, case_number, judgment_date, source, url, summary,
      relevance, quote, tags_json, created_at, updated_at)
    VALUES (@id, @noteId, @title, @court, @caseNumber, @judgmentDate, @source, @url, @summary,
      @relevance, @quote, @tagsJson, @now, @now)`)
  db.transaction(() => {
    insert.run(row)
    reindexCaseReference(db, id)
  })()
  return getCaseReference(db, id)
}

/** An input with another `noteId` moves the case reference to that note. */
export function updateCaseReference(db: Database, caseReferenceId: string, input: CaseReferenceInput): CaseReference {
  const row = { ...cleanInput(input), id: caseReferenceId, now: new Date().toISOString() }
  const update = db.prepare(`
    UPDATE case_references SET note_id = @noteId, title = @title, court = @court, case_number = @caseNumber,
      judgment_date = @judgmentDate, source = @source, url = @url, summary = @summary, relevance = @relevance,
      quote = @quote, tags_json = @tagsJson, updated_at = @now
    WHERE id = @id`)
  db.transaction(() => {
    update.run(row)
    reindexCaseReference(db, caseReferenceId)
  })()
  return getCaseReference(db, caseReferenceId)
}

export function deleteCaseReference(db: Database, caseReferenceId: string): void {
  db.transaction(() => {
    removeFromIndex(db, caseReferenceId)
    db.prepare('DELETE FROM case_references WHERE id = ?').run(caseReferenceId)
    forgetDeletedWords(db, 'case_references_fts')
  })()
}

/** After a note has come out of the trash. */
export function reindexCaseReferencesOfNote(db: Database, noteId: string): void {
  removeCaseReferencesFromIndex(db, noteId)
  for (const caseReference of caseReferencesForNote(db, noteId)) indexCaseReference(db, caseReference)
}

/** Those of the note. */
export function removeCaseReferencesFromIndex(db: Database, noteId: string): void {
  const find = prepareOnce<[string], string>(db, 'SELECT id FROM case_references WHERE note_id = ?').pluck()
  for (const caseReferenceId of find.all(noteId)) removeFromIndex(db, caseReferenceId)
}

function removeFromIndex(db: Database, caseReferenceId: string): void {
  // Another case reference may have got the number since.
  prepareOnce<[{ id: string }]>(
    db,
    `DELETE FROM case_references_fts
    WHERE rowid = (SELECT index_row FROM case_references WHERE id = @id) AND case_reference_id = @id`,
  ).run({ id: caseReferenceId })
}

function reindexCaseReference(db: Database, caseReferenceId: string): void {
  removeFromIndex(db, caseReferenceId)
  indexCaseReference(db, getCaseReference(db, caseReferenceId))
}

/** Adds no row for a note in the trash. */
function indexCaseReference(db: Database, { tags, ...caseReference }: CaseReference): void {
  const { source, relevance, summary, quote } = caseReference
  const body = [source, relevance, summary, quote].filter(Boolean).join('\n')
  const insert = db.prepare(`
    INSERT INTO case_references_fts (case_reference_id, note_id, title, case_number, court, body, tags)
    SELECT @id, @noteId, @title, @caseNumber, @court, @body, @tags FROM notes WHERE id = @noteId AND is_deleted = 0`)
  const { lastInsertRowid } = insert.run({ ...caseReference, body, tags: tags.join(' ') })
  db.prepare('UPDATE case_references SET index_row = ? WHERE id = ?').run(lastInsertRowid, caseReference.id)
}

type CaseReferenceRow = Omit<CaseReference, 'tags'> & { tagsJson: string }

/** `clause` is fixed SQL that goes on after "FROM case_references". */
export function queryCaseReferences(db: Database, clause: string, value: string): CaseReference[] {
  const rows = prepareOnce<[string], CaseReferenceRow>(
    db,
    `SELECT id, note_id AS noteId, title, court, case_number AS caseNumber, judgment_date AS judgmentDate, source, url,
      summary, relevance, quote, tags_json AS tagsJson, created_at AS createdAt, updated_at AS updatedAt
    FROM case_references ${clause}`,
  )
  return rows.all(value).map(({ tagsJson, ...row }) => ({ ...row, tags: parseTextList(tagsJson) }))
}

function cleanInput(input: CaseReferenceInput) {
  const title = input.title.trim()
  if (!title) throw new Error('Case title is required')
  return {
    noteId: input.noteId,
    title,
    court: cleanOptionalText(input.court),
    caseNumber: cleanOptionalText(input.caseNumber),
    judgmentDate: cleanOptionalText(input.judgmentDate),
    source: cleanOptionalText(input.source),
    url: cleanOptionalText(input.url),
    summary: cleanOptionalText(input.summary),
    relevance: cleanOptionalText(input.relevance),
    quote: cleanOptionalText(input.quote),
    tagsJson: JSON.stringify(cleanTagList(input.tags)),
  }
}
