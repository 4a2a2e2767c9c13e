// One case folder as a record, and the frame of every change to what it holds.

import type { Database } from 'better-sqlite3'
import type { Folder } from '../../shared/folders/folders'

/** `condition` is what follows `FROM folders`, as fixed text with bound values. */
export function queryFolders(db: Database, condition: string, ...values: unknown[]): Folder[] {
  return db.prepare<unknown[], Folder>(`${SELECT_FOLDER} ${condition}`).all(...values)
}

export function hasFolder(db: Database, folderId: string): boolean {
  return db.prepare('SELECT 1 FROM folders WHERE id = ?').get(folderId) !== undefined
}

export function getFolder(db: Database, folderId: string): Folder {
  const [folder] = queryFolders(db, 'WHERE id = ?', folderId)
  if (!folder) throw new Error(`Folder not found: ${folderId}`)
  return folder
}

/** Runs the write and marks the folder as updated, both or neither. */
export function changeFolder(db: Database, folderId: string, write: () => void): void {
  db.transaction(() => {
    write()
    touchFolder(db, folderId)
  })()
}

/** The moment for a new entry, by which lists are ordered: later than that of any other, also of those stored together. */
export function momentAtEnd(db: Database, table: 'folder_facts' | 'folder_subjects', folderId: string): string {
  const last = db
    .prepare<[string], string | null>(`SELECT max(created_at) FROM ${table} WHERE folder_id = ?`)
    .pluck()
    .get(folderId)
  return new Date(Math.max(Date.now(), (Date.parse(last ?? '') || 0) + 1)).toISOString()
}

/** The folder last touched comes first in the lists, and its parties get the first pseudonyms. */
function touchFolder(db: Database, folderId: string): void {
  db.prepare('UPDATE folders SET updated_at = ? WHERE id = ?').run(new Date().toISOString(), folderId)
}

const SELECT_FOLDER = `
  SELECT id, name, description, created_at AS createdAt, updated_at AS updatedAt, (
    SELECT COUNT(*) FROM folder_items WHERE folder_id = folders.id AND target_type = 'article'
  ) AS articleCount, (
    SELECT COUNT(*) FROM folder_items JOIN notes ON notes.id = target_id
    WHERE folder_id = folders.id AND target_type = 'note' AND is_deleted = 0
  ) AS noteCount,
  (SELECT COUNT(*) FROM folder_facts WHERE folder_id = folders.id) AS factCount,
  (SELECT COUNT(*) FROM folder_events WHERE folder_id = folders.id) AS dateCount,
  (SELECT COUNT(*) FROM folder_files WHERE folder_id = folders.id AND is_gone = 0) AS fileCount
  FROM folders`
