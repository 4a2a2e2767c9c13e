// The file that brings notes to another installation.

import { randomUUID } from 'node:crypto'
import fs from 'node:fs'
import type { Database } from 'better-sqlite3'
import { asRecord } from '../../shared/base/asRecord'
import { parseJson } from '../../shared/base/parseJson'
import { KESTRANE_FILE_VERSION, NOTES_FILE_KIND, wrongKindMessage } from '../../shared/documents/fileKinds'
import type { NoteInput } from '../../shared/notes/notes'
import { isWrittenLink, type WrittenLink, writeLinks } from './articleLinks'
import { queryWholeNotes } from './noteRows'

export type ImportedNote = {
  id: string
  input: NoteInput
  createdAt: string
  updatedAt: string
  /** What the linked articles said where the note comes from. Files of older versions don't tell. */
  links?: WrittenLink[]
}

/** Every note outside the trash, the last changed first, and the articles that they are about. Images stay here. */
export function exportNotes(db: Database): string {
  const notes = queryWholeNotes(db, 'WHERE notes.is_deleted = 0 ORDER BY notes.updated_at DESC')
  const articles = writeLinks(db)
  const exportedAt = new Date().toISOString()
  const file = { kind: NOTES_FILE_KIND, version: KESTRANE_FILE_VERSION, exportedAt, notes, articles }
  return JSON.stringify(file, null, 2)
}

/** Each note as the JSON of an `ImportedNote`. Throws for another file, in words for the user. */
export function readNotesFile(filePath: string): { notes: string[]; skippedCount: number } {
  // Some editors write a byte order mark first.
  const file = parseJson(fs.readFileSync(filePath, 'utf8').replace(/^\uFEFF/, ''))
  const list = Array.isArray(file) ? file : asRecord(file).notes
  if (file === undefined) throw new Error('笔记 JSON 格式无效')
  if (!Array.isArray(list)) throw new Error(wrongKindMessage(file, NOTES_FILE_KIND))
  const { articles } = asRecord(file)
  const written = Array.isArray(articles) ? articles.filter(isWrittenLink) : []
  const links = new Map(written.map((link) => [link.articleId, link]))
  const notes = list.flatMap((item) => {
    const note = parseImportedNote(item)
    return note ? { ...note, links: note.input.articleIds.flatMap((articleId) => links.get(articleId) ?? []) } : []
  })
  return { notes: notes.map((note) => JSON.stringify(note)), skippedCount: list.length - notes.length }
}

/** Null for what holds no text. A field of the wrong type counts as absent. */
function parseImportedNote(item: unknown): ImportedNote | null {
  const fields = asRecord(item)
  const readText = (field: string) => {
    const value = fields[field]
    return typeof value === 'string' ? value : undefined
  }
  const content = readText('content')
  if (!content?.trim()) return null
  const offset = fields.anchorStartOffset
  const input: NoteInput = {
    title: readText('title') ?? '',
    content,
    contentRich: readText('contentRich') ?? null,
    anchorText: readText('anchorText') ?? null,
    anchorStartOffset: typeof offset === 'number' ? offset : null,
    isStarred: Boolean(fields.isStarred),
    tags: readTexts(fields.tags) ?? [],
    articleIds: readTexts(fields.linkedArticleIds) ?? readTexts(fields.articleIds) ?? [],
  }
  const now = new Date().toISOString()
  return {
    id: readText('id') || randomUUID(),
    input,
    createdAt: readText('createdAt') ?? now,
    updatedAt: readText('updatedAt') ?? now,
  }
}

export function readTexts(value: unknown): string[] | undefined {
  return Array.isArray(value) ? value.filter((item) => typeof item === 'string') : undefined
}
