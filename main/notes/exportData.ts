// What the exports need of notes beyond their own rows: the articles that they are about and their case references. Each kind
// is read at once, since an export can hold thousands of notes.

import type { Database } from 'better-sqlite3'
import type { NotesExportItem } from '../../shared/documents/exportData'
import { articleStatus } from '../../shared/library/lawStatus'
import { LAST_CHANGED_FIRST, queryCaseReferences } from './caseReferences'
import { queryNotes } from './noteRows'

/** In the order of the ids; notes in the trash count like live ones. Throws for an unknown id. */
export function getNotesExportData(db: Database, noteIds: string[]): NotesExportItem[] {
  const wanted = JSON.stringify(noteIds)
  const notes = new Map(queryNotes(db, `WHERE id ${IS_WANTED}`, wanted).map((note) => [note.id, note]))
  const articles = groupByNote(findLinkedArticles(db, wanted))
  const cases = groupByNote(queryCaseReferences(db, `WHERE note_id ${IS_WANTED} ${LAST_CHANGED_FIRST}`, wanted))
  return noteIds.map((noteId) => {
    const note = notes.get(noteId)
    if (!note) throw new Error(`Note not found: ${noteId}`)
    const linkedArticles = (articles.get(noteId) ?? []).map(({ noteId: _, ...article }) => article)
    return { note, linkedArticles, caseReferences: cases.get(noteId) ?? [] }
  })
}

const IS_WANTED = 'IN (SELECT value FROM json_each(?))'

/** By law title, then in the order of the law. */
function findLinkedArticles(db: Database, noteIds: string) {
  const rows = db.prepare<[string], LinkedArticleRow>(`
    SELECT note_id AS noteId, laws.title AS lawTitle, display_number AS displayNumber, path_json AS pathJson,
      articles.status, laws.status AS lawStatus
    FROM note_article_links JOIN articles ON articles.id = article_id JOIN laws ON laws.id = law_id
    WHERE note_id ${IS_WANTED} ORDER BY laws.title, laws.id, articles.sort_order`)
  return rows.all(noteIds).map(({ pathJson, status, lawStatus, ...article }) => ({
    ...article,
    path: JSON.parse(pathJson) as string[],
    status: articleStatus(status, lawStatus),
  }))
}

type LinkedArticleRow = {
  noteId: string
  lawTitle: string
  displayNumber: string
  pathJson: string
  status: string
  lawStatus: string
}

function groupByNote<Row extends { noteId: string }>(rows: Row[]): Map<string, Row[]> {
  const groups = new Map<string, Row[]>()
  for (const row of rows) {
    const group = groups.get(row.noteId)
    if (group) group.push(row)
    else groups.set(row.noteId, [row])
  }
  return groups
}
