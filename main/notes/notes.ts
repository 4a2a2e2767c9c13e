// The user's notes: writing them, and the trash. Whatever one call writes is one transaction, so that a failure leaves the
// note as it was.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import { ATTACHMENT_PROTOCOL } from '../../shared/base/markdown'
import { markdownToNoteDoc } from '../../shared/notes/noteDocument'
import {
  type EditedNote,
  type LinkedArticle,
  NEWEST_NOTES,
  type Note,
  type NoteBase,
  type NoteInput,
  type SyncedNote,
  type WholeNote,
} from '../../shared/notes/notes'
import { writeAsNote } from '../../shared/notes/writeAsNote'
import { nextTurn } from '../base/pause'
import { containsPattern, forgetDeletedWords, prepareOnce } from '../base/sql'
import { cleanAnchorStartOffset, cleanAnchorText } from '../base/textInput'
import { keepWaitingLinks, type LinkSearch, prepareLinkSearch } from './articleLinks'
import { reindexCaseReferencesOfNote, removeCaseReferencesFromIndex } from './caseReferences'
import { joinEdits } from './joinEdits'
import { reindexNote, removeNoteFromIndex } from './noteIndex'
import { getNote, queryNoteBeginnings, queryNotes, queryWholeNotes } from './noteRows'
import type { ImportedNote } from './notesFile'
import { removeUnusedTags, replaceNoteTags } from './tags'

const LIVE = 'notes.is_deleted = 0'
const STARRED_FIRST = 'ORDER BY notes.is_starred DESC, notes.updated_at DESC'

/** Starred notes first, then the ones changed last. With a law id only the notes on its articles. */
export function listAllNotes(db: Database, lawId?: string): Note[] {
  return queryNotes(
    db,
    `WHERE ${LIVE} AND (@lawId IS NULL OR notes.id IN (
      SELECT note_id FROM note_article_links JOIN articles ON articles.id = article_id WHERE law_id = @lawId))
    ${STARRED_FIRST}`,
    { lawId: lawId ?? null },
  )
}

/** All notes in the same order, of whose texts only the beginning is there. They are read bit by bit: with thousands of
 *  them the requests of all windows would wait. */
export async function listNoteBeginnings(db: Database): Promise<Note[]> {
  const ids = db.prepare<[], string>(`SELECT id FROM notes WHERE ${LIVE} ${STARRED_FIRST}`).pluck().all()
  const notes: Note[] = []
  for (let start = 0; start < ids.length; start += NOTES_AT_ONCE) {
    if (start > 0) await nextTurn()
    const wanted = JSON.stringify(ids.slice(start, start + NOTES_AT_ONCE))
    notes.push(
      ...queryNoteBeginnings(db, `JOIN json_each(?) AS wanted ON wanted.value = notes.id ORDER BY wanted.key`, wanted),
    )
  }
  return notes
}

const NOTES_AT_ONCE = 500

/** Of these the ones changed last, for the time until thousands have arrived. */
export function listNewestNotes(db: Database): Note[] {
  return queryNoteBeginnings(
    db,
    `WHERE id IN (SELECT id FROM notes WHERE ${LIVE} ORDER BY updated_at DESC LIMIT ${NEWEST_NOTES})
    ORDER BY updated_at DESC`,
  )
}

/** The ids of the notes outside the trash that hold all words of the text, in any letter case, in their title, body, passage
 *  or tags. They are looked for in the text as the user reads it: half of a phrase may be bold. */
export function findNotesWithText(db: Database, text: string): string[] {
  // A tag is shown as #租赁.
  const wanted = text
    .trim()
    .toLowerCase()
    .split(/\s+/)
    .map((word) => word.replace(/^#(?=.)/, ''))
  const columns = ['title', 'body', 'tags']
  // SQLite is ten times as fast, but knows the letter cases of ASCII alone.
  if (!/(?!\p{ASCII})\p{Changes_When_Casemapped}/u.test(text)) {
    const holdsWord = `(${columns.map((column) => `${column} LIKE ? ESCAPE '\\'`).join(' OR ')})`
    const find = db.prepare<(string | null)[], string>(
      `SELECT note_id FROM notes_fts WHERE ${wanted.map(() => holdsWord).join(' AND ')}`,
    )
    return find.pluck().all(...wanted.flatMap((word) => columns.map(() => containsPattern(word))))
  }
  const rows = db.prepare<[], { id: string; text: string }>(
    `SELECT note_id AS id, concat_ws(char(10), ${columns}) AS text FROM notes_fts`,
  )
  return Array.from(rows.iterate()).flatMap(({ id, text }) => {
    const lower = text.toLowerCase()
    return wanted.every((word) => lower.includes(word)) ? id : []
  })
}

/** The trash, the note deleted last first. */
export function listDeletedNotes(db: Database): Note[] {
  return queryNotes(db, 'WHERE notes.is_deleted = 1 ORDER BY notes.updated_at DESC')
}

/** In the order of the passages that they are about, then the notes on the article as a whole. */
export function notesForArticle(db: Database, articleId: string): Note[] {
  return queryNotes(
    db,
    `JOIN note_article_links ON note_id = notes.id WHERE article_id = ? AND notes.is_deleted = 0
    ORDER BY notes.anchor_start_offset IS NULL, notes.anchor_start_offset, notes.created_at`,
    articleId,
  )
}

/** The articles that notes outside the trash are about, and those with highlights. */
export function listLinkedArticles(db: Database): LinkedArticle[] {
  return db
    .prepare<[], LinkedArticle>(`
      SELECT articles.id, laws.title AS lawTitle, display_number AS displayNumber
      FROM articles JOIN laws ON laws.id = law_id
      WHERE articles.id IN (
        SELECT article_id FROM note_article_links JOIN notes ON notes.id = note_id WHERE notes.is_deleted = 0
        UNION SELECT article_id FROM highlights)`)
    .all()
}

export function createNote(db: Database, input: NoteInput): WholeNote {
  const id = randomUUID()
  const insert = db.prepare(`
    INSERT INTO notes
      (id, title, content, content_rich, anchor_text, anchor_start_offset, is_starred, created_at, updated_at)
    VALUES (@id, @title, @content, @contentRich, @anchorText, @anchorStartOffset, @isStarred, @now, @now)`)
  db.transaction(() => {
    insert.run(cleanInput(id, input))
    writeBelongings(db, id, input)
  })()
  return getNote(db, id)
}

/** Null when a note outside the trash has this very text. */
export function createNoteOnce(db: Database, input: NoteInput): WholeNote | null {
  const { title, content } = cleanInput('', input)
  const findSame = db.prepare('SELECT 1 FROM notes WHERE title = ? AND content = ? AND is_deleted = 0')
  return findSame.get(title, content) ? null : createNote(db, input)
}

/** Replaces the tags and links by the input's. An input without a star takes the note's star away. */
export function updateNote(db: Database, noteId: string, input: NoteInput): WholeNote {
  const update = db.prepare(`
    UPDATE notes SET title = @title, content = @content, content_rich = @contentRich, anchor_text = @anchorText,
      anchor_start_offset = @anchorStartOffset, is_starred = @isStarred, updated_at = @now
    WHERE id = @id`)
  db.transaction(() => {
    update.run(cleanInput(noteId, input))
    writeBelongings(db, noteId, input)
  })()
  return getNote(db, noteId)
}

/** Stores what was written on a note. `basedOn` is the `updatedAt` of the text that the user began from, which is `base`. A text
 *  that was stored since is joined with his; where that can't be, it becomes a note of its own. Passage, star and links may
 *  have changed meanwhile and stay as they are. A note that was deleted meanwhile, even for good, comes back with the new
 *  words. */
export function editNote(db: Database, noteId: string, input: NoteInput, basedOn: string, base?: NoteBase): EditedNote {
  return db.transaction(() => {
    const [stored] = queryWholeNotes(db, 'WHERE notes.id = ?', noteId)
    if (!stored) {
      const now = new Date().toISOString()
      storeImportedNote(db, { id: noteId, input, createdAt: now, updatedAt: now })
      return getNote(db, noteId)
    }
    // Not only a later one: a synced text carries another machine's clock.
    const joined = stored.updatedAt === basedOn || !base ? null : joinEdits(base, stored, input)
    const otherVersion = joined || stored.updatedAt === basedOn ? undefined : keepOtherVersion(db, stored, input)
    if (stored.isDeleted) restoreNote(db, noteId)
    const { anchorText, anchorStartOffset, isStarred, linkedArticleIds } = stored
    const kept = { anchorText, anchorStartOffset, isStarred, articleIds: linkedArticleIds }
    const edited = updateNote(db, noteId, { ...(joined ?? input), ...kept })
    return { ...edited, isJoined: joined !== null && joined !== input, ...(otherVersion && { otherVersion }) }
  })()
}

/** Moves the note to the trash with everything that belongs to it. */
export function deleteNote(db: Database, noteId: string): void {
  db.transaction(() => {
    setDeleted(db, noteId, 1)
    removeNoteFromIndex(db, noteId)
    removeCaseReferencesFromIndex(db, noteId)
  })()
}

export function restoreNote(db: Database, noteId: string): void {
  db.transaction(() => {
    setDeleted(db, noteId, 0)
    reindexNote(db, noteId)
    reindexCaseReferencesOfNote(db, noteId)
  })()
}

/** Only notes that are in the trash: another window may have restored one. Answers how many went. Their links, tags, case
 *  references and images go with them by the schema's cascades. */
export function permanentlyDeleteNotes(db: Database, noteIds: string[]): number {
  return db.transaction(() => {
    const find = db.prepare<[string], string>(
      'SELECT id FROM notes WHERE is_deleted = 1 AND id IN (SELECT value FROM json_each(?))',
    )
    const trashedIds = JSON.stringify(find.pluck().all(JSON.stringify(noteIds)))
    db.prepare(`
      DELETE FROM folder_items WHERE target_type = 'note' AND target_id IN (SELECT value FROM json_each(?))`).run(
      trashedIds,
    )
    handOverImages(db, trashedIds)
    const { changes } = db.prepare('DELETE FROM notes WHERE id IN (SELECT value FROM json_each(?))').run(trashedIds)
    removeUnusedTags(db)
    if (changes > 0) for (const table of ['notes_fts', 'case_references_fts'] as const) forgetDeletedWords(db, table)
    return changes
  })()
}

/** Answers whether the note is starred now. */
export function toggleNoteStar(db: Database, noteId: string): boolean {
  const toggle = db.prepare<[string, string], 0 | 1>(
    'UPDATE notes SET is_starred = IIF(is_starred = 1, 0, 1), updated_at = ? WHERE id = ? RETURNING is_starred',
  )
  const isStarred = toggle.pluck().get(new Date().toISOString(), noteId)
  if (isStarred === undefined) throw new Error(`Note not found: ${noteId}`)
  return isStarred === 1
}

/** What only this machine knows of the note stays: tags, links, star, anchor and trash. */
export function applySyncedNote(db: Database, note: SyncedNote): void {
  const write = db.prepare(`
    INSERT INTO notes (id, title, content, content_rich, created_at, updated_at)
    VALUES (@id, @title, @content, @contentRich, @updatedAt, @updatedAt)
    ON CONFLICT (id) DO UPDATE SET title = excluded.title, content = excluded.content,
      content_rich = excluded.content_rich, updated_at = excluded.updated_at`)
  db.transaction(() => {
    write.run({ ...note, title: note.title.trim(), contentRich: note.contentRich ?? null })
    reindexNote(db, note.id)
  })()
}

/** Runs in the transaction of the import. Links lead to where their words stand in this library, and wait for the law that it
 *  lacks. Answers whether the note's text here was replaced: it lies in the trash then. The computer that the file comes from
 *  may know nothing of what hangs on the note here, so that stays. */
export function storeImportedNote(
  db: Database,
  { id, input, createdAt, updatedAt, links = [] }: ImportedNote,
  findArticle: LinkSearch = prepareLinkSearch(db),
): boolean {
  const [stored] = queryWholeNotes(db, 'WHERE notes.id = ?', id)
  const isNewerHere = stored !== undefined && !stored.isDeleted && stored.updatedAt > updatedAt
  const { title, content, contentRich } = cleanInput(id, input)
  const hasSameWords = stored?.title === title && stored.content === content
  if (isNewerHere && hasSameWords) return false
  const isReplaced = stored !== undefined && !(hasSameWords && stored.contentRich === contentRich)
  if (isReplaced) keepTextInTrash(db, id)
  const places = new Map(links.map((link) => [link.articleId, findArticle(link)]))
  const articleIds = input.articleIds.flatMap((articleId) =>
    places.has(articleId) ? (places.get(articleId) ?? []) : articleId,
  )
  const found = { ...input, articleIds: filterExistingArticleIds(db, articleIds) }
  const note = stored ? joinBelongings(stored, found, isNewerHere) : found
  const write = prepareOnce(
    db,
    `INSERT INTO notes
      (id, title, content, content_rich, anchor_text, anchor_start_offset, is_starred, created_at, updated_at)
    VALUES (@id, @title, @content, @contentRich, @anchorText, @anchorStartOffset, @isStarred, @createdAt, @updatedAt)
    ON CONFLICT (id) DO UPDATE SET title = excluded.title, content = excluded.content,
      content_rich = excluded.content_rich, anchor_text = excluded.anchor_text,
      anchor_start_offset = excluded.anchor_start_offset, is_starred = excluded.is_starred, is_deleted = 0,
      updated_at = excluded.updated_at`,
  )
  write.run({ ...cleanInput(id, note), createdAt, updatedAt })
  writeBelongings(db, id, note)
  const waiting = links.filter(({ articleId }) => !places.get(articleId))
  if (!isNewerHere) keepWaitingLinks(db, id, waiting)
  reindexCaseReferencesOfNote(db, id)
  return isReplaced
}

/** The text of `found` with what hangs on the note here. Only to an older note the file adds its own. */
function joinBelongings(stored: WholeNote, found: NoteInput, isNewerHere: boolean): NoteInput {
  const added: Partial<NoteInput> = isNewerHere ? {} : found
  const { anchorText, anchorStartOffset } = added.anchorText ? added : stored
  return {
    ...found,
    anchorText,
    anchorStartOffset,
    isStarred: stored.isStarred || Boolean(added.isStarred),
    tags: [...stored.tags, ...(added.tags ?? [])],
    articleIds: [...stored.linkedArticleIds, ...(added.articleIds ?? [])],
  }
}

/** Each once, in the order given. */
export function filterExistingArticleIds(db: Database, articleIds: string[]): string[] {
  const find = prepareOnce(db, 'SELECT 1 FROM articles WHERE id = ?')
  return [...new Set(articleIds)].filter((articleId) => find.get(articleId) !== undefined)
}

/** A text that came while the note was being written on, from another window or another computer, becomes a note beside it:
 *  unlike the trash it reaches all of the user's computers. Answers its title, if there was one. */
function keepOtherVersion(db: Database, stored: WholeNote, input: NoteInput): string | undefined {
  const { title: newTitle, content } = cleanInput(stored.id, input)
  if (stored.title === newTitle && content.includes(stored.content)) return undefined
  const title = `${stored.title}（另一个版本）`
  createNote(db, { ...stored, title, isStarred: false, articleIds: stored.linkedArticleIds })
  return title
}

/** Puts a copy of the note into the trash, with all that hangs on it, before its text is replaced. */
export function keepTextInTrash(db: Database, noteId: string): void {
  const copy = { noteId, copyId: randomUUID(), now: new Date().toISOString() }
  for (const sql of [
    `INSERT INTO notes (id, title, content, content_rich, anchor_text, anchor_start_offset, archived_links_json,
      is_starred, is_deleted, created_at, updated_at)
    SELECT @copyId, title, content, content_rich, anchor_text, anchor_start_offset, archived_links_json,
      is_starred, 1, created_at, @now FROM notes WHERE id = @noteId`,
    'INSERT INTO note_tags (note_id, tag_id) SELECT @copyId, tag_id FROM note_tags WHERE note_id = @noteId',
    `INSERT INTO note_article_links (note_id, article_id)
    SELECT @copyId, article_id FROM note_article_links WHERE note_id = @noteId`,
    `INSERT INTO waiting_article_links (note_id, article_id, law_title, display_number, text)
    SELECT @copyId, article_id, law_title, display_number, text FROM waiting_article_links WHERE note_id = @noteId`,
  ]) {
    prepareOnce(db, sql).run(copy)
  }
}

function setDeleted(db: Database, noteId: string, isDeleted: 0 | 1): void {
  const update = db.prepare('UPDATE notes SET is_deleted = ?, updated_at = ? WHERE id = ?')
  update.run(isDeleted, new Date().toISOString(), noteId)
}

/** An image belongs to the note that was saved with it last, yet others may show it: one of them takes it over, a live
 *  one before one in the trash. Only images that no other note names stay to be deleted. */
function handOverImages(db: Database, noteIds: string): void {
  db.prepare(`
    WITH others AS MATERIALIZED (
      SELECT id, is_deleted, updated_at, concat(content, content_rich) AS body FROM notes
      WHERE id NOT IN (SELECT value FROM json_each(@noteIds)) AND instr(body, @protocol)
    )
    UPDATE note_attachments SET note_id = COALESCE((
      SELECT id FROM others WHERE instr(body, @protocol || note_attachments.id)
      ORDER BY is_deleted, updated_at DESC LIMIT 1
    ), note_id)
    WHERE note_id IN (SELECT value FROM json_each(@noteIds))`).run({ noteIds, protocol: ATTACHMENT_PROTOCOL })
}

/** A text without the editor's document comes from a model, a calculator or a file. */
function cleanInput(id: string, input: NoteInput) {
  const content = (input.contentRich ? input.content : writeAsNote(input.content)).trim()
  return {
    id,
    title: input.title.trim(),
    content,
    contentRich: input.contentRich || JSON.stringify(markdownToNoteDoc(content)),
    anchorText: cleanAnchorText(input.anchorText),
    anchorStartOffset: cleanAnchorStartOffset(input.anchorStartOffset),
    isStarred: input.isStarred ? 1 : 0,
    now: new Date().toISOString(),
  }
}

function writeBelongings(db: Database, noteId: string, input: NoteInput): void {
  replaceNoteLinks(db, noteId, input.articleIds)
  replaceNoteTags(db, noteId, input.tags)
  reindexNote(db, noteId)
}

/** An id that names no article fails, and the whole write with it. */
function replaceNoteLinks(db: Database, noteId: string, articleIds: string[]): void {
  prepareOnce(db, 'DELETE FROM note_article_links WHERE note_id = ?').run(noteId)
  const link = prepareOnce(db, 'INSERT INTO note_article_links (note_id, article_id) VALUES (?, ?)')
  for (const articleId of new Set(articleIds.filter(Boolean))) link.run(noteId, articleId)
}
