// A note's links to articles, written so that they lead to the same words in another library: there the law may be of another
// day, with other numbers, or come only later.

import type { Database } from 'better-sqlite3'
import { asRecord } from '../../shared/base/asRecord'
import { findByWords } from '../../shared/library/successors'
import type { ArchivedLink } from '../../shared/notes/notes'
import { sha256 } from '../base/hash'
import { prepareOnce } from '../base/sql'
import { parseArchivedLinks } from './archivedLinks'

export type WrittenLink = ArchivedLink & { articleId: string; text: string }

export function isWrittenLink(value: unknown): value is WrittenLink {
  const { articleId, lawTitle, displayNumber, text } = asRecord(value)
  return [articleId, lawTitle, displayNumber, text].every((part) => typeof part === 'string')
}

/** Of all notes, each article once. */
export function writeLinks(db: Database): WrittenLink[] {
  return db
    .prepare<[], WrittenLink>(`
    SELECT articles.id AS articleId, laws.title AS lawTitle, display_number AS displayNumber, text
    FROM articles JOIN laws ON laws.id = law_id WHERE articles.id IN (SELECT article_id FROM note_article_links)`)
    .all()
}

export type LinkSearch = (link: WrittenLink) => string | undefined

/** Answers the id of the article that has the link's words now. The function knows the texts of the moment in which it was
 *  made: make one for each batch. */
export function prepareLinkSearch(db: Database): LinkSearch {
  const findLaw = prepareOnce<[WrittenLink], string>(
    db,
    `SELECT id FROM laws WHERE title = @lawTitle AND is_deleted = 0 OR id = (SELECT law_id FROM articles WHERE id = @articleId)
    ORDER BY id = (SELECT law_id FROM articles WHERE id = @articleId) DESC, status = 'effective' DESC, effective_date DESC`,
  ).pluck()
  // Where an update has brought the words to another number, their history went with them.
  const findText = prepareOnce<[{ lawId: string; articleId: string; hash: string }], string>(
    db,
    `SELECT articles.id FROM articles JOIN article_versions ON article_id = articles.id
    WHERE law_id = @lawId AND source_hash = @hash
    ORDER BY articles.id = @articleId DESC, article_versions.text = articles.text DESC`,
  ).pluck()
  const readArticles = prepareOnce<[string], { id: string; text: string }>(
    db,
    "SELECT id, text FROM articles WHERE law_id = ? AND status <> 'repealed' ORDER BY sort_order",
  )
  const lawSearches = new Map<string, (text: string) => string | undefined>()
  const searchLaw = (lawId: string) => {
    const articles = readArticles.all(lawId)
    const findPlace = findByWords(articles.map(({ text }) => text))
    const search = (text: string) => articles[findPlace(text) ?? -1]?.id
    lawSearches.set(lawId, search)
    return search
  }
  return (link) => {
    const lawId = findLaw.get(link)
    if (lawId === undefined) return undefined
    const { articleId, text } = link
    return findText.get({ lawId, articleId, hash: sha256(text) }) ?? (lawSearches.get(lawId) ?? searchLaw(lawId))(text)
  }
}

/** Keeps links that lead nowhere for the day on which their law comes. */
export function keepWaitingLinks(db: Database, noteId: string, links: WrittenLink[]): void {
  const keep = prepareOnce(
    db,
    `INSERT OR REPLACE INTO waiting_article_links (note_id, article_id, law_title, display_number, text)
    VALUES (?, ?, ?, ?, ?)`,
  )
  for (const { articleId, lawTitle, displayNumber, text } of links) {
    keep.run(noteId, articleId, lawTitle, displayNumber, text)
  }
}

/** Runs in the transaction that has brought the law or an article of it: notes whose articles were gone hang on them again. */
export function relinkNotes(db: Database, lawTitle: string): void {
  const waiting = prepareOnce<[string], WrittenLink & { noteId: string }>(
    db,
    `SELECT note_id AS noteId, article_id AS articleId, law_title AS lawTitle, display_number AS displayNumber, text
    FROM waiting_article_links WHERE law_title = ?`,
  ).all(lawTitle)
  if (waiting.length === 0) return
  const findArticle = prepareLinkSearch(db)
  const readArchive = db.prepare<[string], string>('SELECT archived_links_json FROM notes WHERE id = ?').pluck()
  const writeArchive = db.prepare('UPDATE notes SET archived_links_json = ? WHERE id = ?')
  const link = db.prepare('INSERT OR IGNORE INTO note_article_links (note_id, article_id) VALUES (?, ?)')
  const forget = db.prepare('DELETE FROM waiting_article_links WHERE note_id = ? AND article_id = ?')
  for (const { noteId, ...written } of waiting) {
    const articleId = findArticle(written)
    if (articleId === undefined) continue
    link.run(noteId, articleId)
    forget.run(noteId, written.articleId)
    const archive = parseArchivedLinks(readArchive.get(noteId)).filter(
      ({ lawTitle, displayNumber }) => lawTitle !== written.lawTitle || displayNumber !== written.displayNumber,
    )
    writeArchive.run(JSON.stringify(archive), noteId)
  }
}
