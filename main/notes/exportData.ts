// What the exports need of notes beyond their own rows: the articles that they are about and their case references.

import type { Database } from 'better-sqlite3'
import type { NotesExportItem } from '../../shared/documents/exportData'
import { caseReferencesForNote } from './caseReferences'
import { getNote } from './noteRows'

/** In the order of the ids; notes in the trash count like live ones. */
export function getNotesExportData(db: Database, noteIds: string[]): NotesExportItem[] {
  return noteIds.map((noteId) => ({
    note: getNote(db, noteId),
    linkedArticles: findLinkedArticles(db, noteId),
    caseReferences: caseReferencesForNote(db, noteId),
  }))
}

/** By law title, then in the order of the law. */
function findLinkedArticles(db: Database, noteId: string): NotesExportItem['linkedArticles'] {
  const rows = db.prepare<[string], { lawTitle: string; displayNumber: string; pathJson: string }>(`
    SELECT laws.title AS lawTitle, display_number AS displayNumber, path_json AS pathJson
    FROM note_article_links JOIN articles ON articles.id = article_id JOIN laws ON laws.id = law_id
    WHERE note_id = ? ORDER BY laws.title, laws.id, articles.sort_order`)
  return rows.all(noteId).map(({ pathJson, ...article }) => ({ ...article, path: JSON.parse(pathJson) }))
}
