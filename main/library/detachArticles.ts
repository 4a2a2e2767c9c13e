// What the user has attached to articles, before these are deleted for good. Notes stay and keep a readable reference;
// highlights, relations and versions go with the article by the schema's cascades.

import type { Database } from 'better-sqlite3'
import type { ArchivedLink } from '../../shared/notes/notes'
import { parseArchivedLinks } from '../notes/archivedLinks'
import { keepWaitingLinks, type WrittenLink } from '../notes/articleLinks'
import type { ArticleCondition } from './articleRows'

/** Runs in the transaction that deletes the articles, before they go. */
export function detachArticles(db: Database, condition: ArticleCondition, id: string): void {
  archiveNoteLinksForArticles(db, condition, id)
  for (const table of ['folder_items', 'favorites']) {
    const remove = db.prepare(`
      DELETE FROM ${table}
      WHERE target_type = 'article' AND target_id IN (SELECT id FROM articles WHERE ${condition})`)
    remove.run(id)
  }
}

function archiveNoteLinksForArticles(db: Database, condition: ArticleCondition, id: string): void {
  const links = db.prepare<[string], WrittenLink & { noteId: string }>(`
    SELECT note_id AS noteId, articles.id AS articleId, laws.title AS lawTitle, display_number AS displayNumber, text
    FROM articles JOIN laws ON laws.id = law_id JOIN note_article_links ON article_id = articles.id
    WHERE ${condition} ORDER BY sort_order`)
  const linksByNote = new Map<string, ArchivedLink[]>()
  for (const { noteId, ...link } of links.all(id)) {
    keepWaitingLinks(db, noteId, [link])
    const { lawTitle, displayNumber } = link
    linksByNote.set(noteId, [...(linksByNote.get(noteId) ?? []), { lawTitle, displayNumber }])
  }
  const readArchive = db.prepare<[string], string>('SELECT archived_links_json FROM notes WHERE id = ?').pluck()
  const writeArchive = db.prepare('UPDATE notes SET archived_links_json = ? WHERE id = ?')
  for (const [noteId, added] of linksByNote) {
    writeArchive.run(JSON.stringify(mergeLinks(parseArchivedLinks(readArchive.get(noteId)), added)), noteId)
  }
}

function mergeLinks(archive: ArchivedLink[], added: ArchivedLink[]): ArchivedLink[] {
  const merged = [...archive]
  for (const link of added) {
    const isThere = merged.some((old) => old.lawTitle === link.lawTitle && old.displayNumber === link.displayNumber)
    if (!isThere) merged.push(link)
  }
  return merged
}
