// The directories on disk that belong to a case, and the index of their file names. A file that vanished from the disk
// stays indexed until its directory is unbound, so that it isn't new when it comes back, but no list or count has it.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import { type FolderDir, type FolderFile, type IndexedFolderFile, MAX_FOUND_FILES } from '../../shared/folders/folders'
import { containsPattern, ftsPhrase } from '../base/sql'
import { changeFolder, getFolder } from './folderRows'
import { isDirectoryThere, isOnOtherHost, lookAtDirectory } from './otherHosts'
import { type FoundFiles, pathPrefix, walkDirectory } from './walkDirectory'

export type WatchedDir = { folderId: string; path: string }
/** How many files there are, and how many of them the folder didn't know. */
export type DirIndexResult = { indexed: number; added: number }
export type IndexedFilesQuery = { folderId?: string; onlyNew?: boolean }

/** The oldest binding first. */
export function listFolderDirs(db: Database, folderId: string): FolderDir[] {
  const countFiles = db
    .prepare<[string, string], number>(
      'SELECT COUNT(*) FROM folder_files WHERE folder_id = ? AND instr(path, ?) = 1 AND is_gone = 0',
    )
    .pluck()
  return db
    .prepare<[string], DirRow>(
      `SELECT path, watch, created_at AS createdAt, unread_folders AS unreadFolders
      FROM folder_dirs WHERE folder_id = ? ORDER BY created_at, rowid`,
    )
    .all(folderId)
    .map((dir) => ({
      ...dir,
      watch: dir.watch === 1,
      exists: isDirectoryThere(dir.path),
      fileCount: countFiles.get(folderId, pathPrefix(dir.path)) ?? 0,
    }))
}

type DirRow = Pick<FolderDir, 'path' | 'createdAt' | 'unreadFolders'> & { watch: 0 | 1 }

/** Binding a directory again moves it to the end of the list. */
export async function bindFolderDir(
  db: Database,
  folderId: string,
  dirPath: string,
  watch = true,
): Promise<FolderDir[]> {
  getFolder(db, folderId)
  if (!(await lookAtDirectory(dirPath))?.isDirectory())
    throw new Error(`这个路径不是一个能打开的文件夹：${dirPath}。换一个目录再试。`)
  const found = await walkDirectory(dirPath)
  changeFolder(db, folderId, () => {
    // Replaced, not updated: among bindings of the same moment the new row must be the last.
    db.prepare('INSERT OR REPLACE INTO folder_dirs (folder_id, path, watch, created_at) VALUES (?, ?, ?, ?)').run(
      folderId,
      dirPath,
      Number(watch),
      new Date().toISOString(),
    )
    indexFiles(db, folderId, dirPath, found)
  })
  return listFolderDirs(db, folderId)
}

/** Files that lie in another bound directory too stay indexed. */
export function unbindFolderDir(db: Database, folderId: string, dirPath: string): FolderDir[] {
  changeFolder(db, folderId, () => {
    db.prepare('DELETE FROM folder_dirs WHERE folder_id = ? AND path = ?').run(folderId, dirPath)
    const bound = JSON.stringify(listBoundPaths(db, folderId).map(pathPrefix))
    const unbound = db
      .prepare<[string, string, string], string>(
        `SELECT id FROM folder_files WHERE folder_id = ? AND instr(path, ?) = 1
          AND NOT EXISTS (SELECT 1 FROM json_each(?) WHERE instr(folder_files.path, value) = 1)`,
      )
      .pluck()
      .all(folderId, pathPrefix(dirPath), bound)
    const ids = JSON.stringify(unbound)
    db.prepare('DELETE FROM folder_files_fts WHERE file_id IN (SELECT value FROM json_each(?))').run(ids)
    db.prepare('DELETE FROM folder_files WHERE id IN (SELECT value FROM json_each(?))').run(ids)
  })
  return listFolderDirs(db, folderId)
}

export async function indexFolderDir(db: Database, folderId: string, dirPath: string): Promise<DirIndexResult> {
  const found = await walkDirectory(dirPath)
  // It may have been unbound meanwhile.
  const isBound = listBoundPaths(db, folderId).includes(dirPath)
  return isBound ? indexFiles(db, folderId, dirPath, found) : { indexed: 0, added: 0 }
}

/** A known file keeps its id, and whether it is new. */
function indexFiles(
  db: Database,
  folderId: string,
  dirPath: string,
  { files, unreadFolders }: FoundFiles,
): DirIndexResult {
  const knownPaths = new Set(
    db.prepare<[string], string>('SELECT path FROM folder_files WHERE folder_id = ?').pluck().all(folderId),
  )
  const saveFile = db.prepare(
    `INSERT INTO folder_files (id, folder_id, path, name, ext, byte_size, modified_at, is_new, indexed_at)
    VALUES (@id, @folderId, @path, @name, @ext, @byteSize, @modifiedAt, 1, @now)
    ON CONFLICT (folder_id, path) DO UPDATE SET
      byte_size = excluded.byte_size, modified_at = excluded.modified_at, indexed_at = excluded.indexed_at, is_gone = 0`,
  )
  // What the scan hasn't looked at may be there, and another bound directory may have found it.
  const markGone = db.prepare(
    `UPDATE folder_files SET is_gone = 1
    WHERE folder_id = @folderId AND is_gone = 0 AND instr(path, @directory) = 1
      AND path NOT IN (SELECT value FROM json_each(@found))
      AND NOT EXISTS (SELECT 1 FROM json_each(@unread) WHERE instr(folder_files.path, value) = 1)`,
  )
  const indexName = db.prepare(
    'INSERT INTO folder_files_fts (file_id, folder_id, name, ext) VALUES (@id, @folderId, @name, @ext)',
  )
  db.transaction(() => {
    const now = new Date().toISOString()
    for (const file of files) {
      const row = { ...file, id: randomUUID(), folderId, now }
      saveFile.run(row)
      if (!knownPaths.has(file.path)) indexName.run(row)
    }
    markGone.run({
      folderId,
      directory: pathPrefix(dirPath),
      found: JSON.stringify(files.map((file) => file.path)),
      unread: JSON.stringify(unreadFolders.map(pathPrefix)),
    })
    db.prepare('UPDATE folder_dirs SET unread_folders = ? WHERE folder_id = ? AND path = ?').run(
      unreadFolders.length,
      folderId,
      dirPath,
    )
  })()
  return { indexed: files.length, added: files.filter((file) => !knownPaths.has(file.path)).length }
}

/** The files that the user has neither filed nor dismissed, the most recently modified first. */
export function newFolderFiles(db: Database, folderId: string, limit = 20): FolderFile[] {
  return db
    .prepare<[string, number], FileRow>(
      `SELECT ${FILE_COLUMNS} FROM folder_files WHERE folder_id = ? AND is_new = 1 AND is_gone = 0
      ORDER BY modified_at DESC, id LIMIT ?`,
    )
    .all(folderId, limit)
    .map(toFolderFile)
}

export function countNewFolderFiles(db: Database, folderId: string): number {
  const count = db.prepare<[string], number>(
    'SELECT COUNT(*) FROM folder_files WHERE folder_id = ? AND is_new = 1 AND is_gone = 0',
  )
  return count.pluck().get(folderId) ?? 0
}

/** Answers the new files that are left. */
export function markFolderFilesSeen(db: Database, folderId: string, fileIds: string[]): FolderFile[] {
  db.prepare('UPDATE folder_files SET is_new = 0 WHERE folder_id = ? AND id IN (SELECT value FROM json_each(?))').run(
    folderId,
    JSON.stringify(fileIds),
  )
  return newFolderFiles(db, folderId)
}

/** The files of one folder or of all, the most recently modified first. */
export function listIndexedFolderFiles(
  db: Database,
  { folderId, onlyNew = false }: IndexedFilesQuery = {},
): IndexedFolderFile[] {
  return queryIndexedFiles(
    db,
    '(@folderId IS NULL OR folder_id = @folderId) AND (is_new = 1 OR NOT @onlyNew) ORDER BY modified_at DESC, folder_files.id',
    { folderId: folderId ?? null, onlyNew: Number(onlyNew) },
  )
}

/** How many new files the folders of each name have, the one with the most recently modified file first. */
export function countNewFiles(db: Database): { folderName: string; count: number }[] {
  return db
    .prepare<[], { folderName: string; count: number }>(
      `SELECT folders.name AS folderName, COUNT(*) AS count FROM folder_files JOIN folders ON folders.id = folder_id
      WHERE is_new = 1 AND is_gone = 0 GROUP BY folders.name ORDER BY MAX(modified_at) DESC, MIN(folder_files.id)`,
    )
    .all()
}

/** Names the set of all new files: another set has another key. */
export function newFilesKey(db: Database): string {
  const key = db.prepare<[], string | null>(
    `SELECT group_concat(id, '|' ORDER BY id) FROM folder_files WHERE is_new = 1 AND is_gone = 0`,
  )
  return key.pluck().get() ?? ''
}

type FileSearch = { folderId?: string; limit?: number }

/** Looks through the file names of one folder, or of all. */
export function searchFolderFiles(db: Database, query: string, options: FileSearch = {}): IndexedFolderFile[] {
  const { folderId = null, limit = folderId === null ? 20 : MAX_FOUND_FILES } = options
  const text = query.replaceAll('"', '').trim()
  if (text.length < 2) return []
  // The trigram index finds nothing shorter than three characters.
  const isIndexed = [...text].length >= 3
  const condition = isIndexed
    ? 'folder_files.id IN (SELECT file_id FROM folder_files_fts WHERE folder_files_fts MATCH @term)'
    : `folder_files.name LIKE @term ESCAPE '\\'`
  return queryIndexedFiles(
    db,
    `${condition} AND (@folderId IS NULL OR folder_files.folder_id = @folderId)
    ORDER BY modified_at DESC, folder_files.id LIMIT @limit`,
    { term: isIndexed ? ftsPhrase(text) : containsPattern(text), folderId, limit },
  )
}

/** The directories bound to a folder, or to any when null. */
export function listBoundPaths(db: Database, folderId: string | null): string[] {
  return db
    .prepare<[object], string>('SELECT path FROM folder_dirs WHERE @folderId IS NULL OR folder_id = @folderId')
    .pluck()
    .all({ folderId })
}

/** What a restore has set aside is looked at again. */
export function watchFolderDirs(db: Database, folderId: string): void {
  db.prepare('UPDATE folder_dirs SET watch = 1 WHERE folder_id = ?').run(folderId)
}

/** For a backup before it is restored: whoever made it may have named a host of his own, which a first look would tell who the
 *  user is. `known` are the directories of the present library. */
export function setForeignHostsAside(db: Database, known: string[]): void {
  const setAside = db.prepare('UPDATE folder_dirs SET watch = 0 WHERE path = ?')
  for (const dirPath of listBoundPaths(db, null)) {
    if (isOnOtherHost(dirPath) && !known.includes(dirPath)) setAside.run(dirPath)
  }
}

export function listWatchedDirs(db: Database): WatchedDir[] {
  return db.prepare<[], WatchedDir>('SELECT folder_id AS folderId, path FROM folder_dirs WHERE watch = 1').all()
}

/** `condition` is what follows of the files that are there, as fixed text. */
function queryIndexedFiles(db: Database, condition: string, values: Record<string, unknown>): IndexedFolderFile[] {
  return db
    .prepare<[Record<string, unknown>], FileRow & { folderId: string; folderName: string }>(
      `SELECT ${FILE_COLUMNS}, folder_id AS folderId, folders.name AS folderName
      FROM folder_files JOIN folders ON folders.id = folder_id
      WHERE is_gone = 0 AND ${condition}`,
    )
    .all(values)
    .map((row) => ({ ...toFolderFile(row), folderId: row.folderId, folderName: row.folderName }))
}

const FILE_COLUMNS = `
  folder_files.id, path, folder_files.name, ext, byte_size AS byteSize, modified_at AS modifiedAt, is_new AS isNew`

type FileRow = Omit<FolderFile, 'isNew'> & { isNew: 0 | 1 }

function toFolderFile({ id, path, name, ext, byteSize, modifiedAt, isNew }: FileRow): FolderFile {
  return { id, path, name, ext, byteSize, modifiedAt, isNew: isNew === 1 }
}
