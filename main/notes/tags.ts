// Tags are shared by name: every note with the tag 合同 links to the same row, which goes with the last of them.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import { prepareOnce } from '../base/sql'

/** Trimmed, each once and in the order entered. */
export function cleanTagList(tags: string[]): string[] {
  return [...new Set(tags.map((tag) => tag.trim()).filter(Boolean))]
}

/** Runs in the transaction that writes the note. */
export function replaceNoteTags(db: Database, noteId: string, tags: string[]): void {
  const findTagIds = prepareOnce<[string], { id: string }>(db, 'SELECT tag_id AS id FROM note_tags WHERE note_id = ?')
  const oldTags = findTagIds.all(noteId)
  prepareOnce(db, 'DELETE FROM note_tags WHERE note_id = ?').run(noteId)
  const addTag = prepareOnce(
    db,
    'INSERT INTO tags (id, name, created_at) VALUES (?, ?, ?) ON CONFLICT (name) DO NOTHING',
  )
  const link = prepareOnce(db, 'INSERT INTO note_tags (note_id, tag_id) SELECT ?, id FROM tags WHERE name = ?')
  for (const tag of cleanTagList(tags)) {
    addTag.run(randomUUID(), tag, new Date().toISOString())
    link.run(noteId, tag)
  }
  const tagIds = findTagIds.all(noteId).map(({ id }) => id)
  // Only then: a look at all tags with each note would hold up an import of thousands.
  if (oldTags.some(({ id }) => !tagIds.includes(id))) removeUnusedTags(db)
}

export function removeUnusedTags(db: Database): void {
  db.prepare('DELETE FROM tags WHERE id NOT IN (SELECT tag_id FROM note_tags)').run()
}
