// The names, sizes and times of the files in a directory of the case. File contents are never opened.

import fs, { type Dirent } from 'node:fs'
import path from 'node:path'

const MAX_FILES = 5000
/** What the system and open Word documents leave among the files. */
const IGNORED = /^(?:\.|~\$|~WR[A-Z]\d+\.tmp$|desktop\.ini$|thumbs\.db$)/i

export type FoundFile = { path: string; name: string; ext: string; byteSize: number; modifiedAt: string }
/** `unreadFolders` came behind too many files, or were closed to the user. */
export type FoundFiles = { files: FoundFile[]; unreadFolders: string[] }

/** The beginning of every path below the directory. With its separator, 案件A doesn't own the files of 案件A2. It isn't that of this
 *  system where the directory came with a backup from another. */
export function pathPrefix(directory: string): string {
  const separator = directory.startsWith('/') ? '/' : '\\'
  return directory.endsWith(separator) ? directory : directory + separator
}

/** The nearest files first. Hidden entries, links and the lock files of open Word documents are left out. Past the limit no
 *  further directory is entered. No window waits for it, and a thread of its own would cost more than most directories. */
export async function walkDirectory(directory: string): Promise<FoundFiles> {
  const files: FoundFile[] = []
  const directories = [directory]
  const unreadFolders: string[] = []
  for (const parent of directories) {
    const entries = files.length < MAX_FILES ? await readEntries(parent) : null
    if (!entries) unreadFolders.push(parent)
    for (const entry of entries ?? []) {
      if (IGNORED.test(entry.name)) continue
      const entryPath = pathPrefix(parent) + entry.name
      if (entry.isDirectory()) directories.push(entryPath)
      else if (entry.isFile()) files.push(...(await describeFile(entryPath, entry.name)))
    }
  }
  return { files, unreadFolders }
}

/** Other files or directories give another text. Cheap enough for every minute, and no window waits for it. */
export async function describeNames(directory: string): Promise<string> {
  const names: string[] = []
  const parents = [directory]
  for (const parent of parents) {
    const entries = await fs.promises.readdir(parent, { withFileTypes: true }).catch(() => [])
    for (const entry of entries.filter(({ name }) => !IGNORED.test(name))) {
      const entryPath = pathPrefix(parent) + entry.name
      names.push(entryPath)
      if (entry.isDirectory() && names.length < MAX_FILES) parents.push(entryPath)
    }
  }
  return names.join('\n')
}

/** Null for a directory that can't be read: the rest of the case is still worth showing. */
function readEntries(directory: string): Promise<Dirent[] | null> {
  return fs.promises.readdir(directory, { withFileTypes: true }).catch(() => null)
}

/** None for a file that has vanished meanwhile or can't be looked at. */
async function describeFile(filePath: string, name: string): Promise<FoundFile[]> {
  try {
    const { size, mtime } = await fs.promises.stat(filePath)
    const ext = path.extname(name).slice(1).toLowerCase()
    return [{ path: filePath, name, ext, byteSize: size, modifiedAt: mtime.toISOString() }]
  } catch {
    return []
  }
}
