// The names, sizes and times of the files in a directory of the case. File contents are never opened.

import fs, { type Dirent } from 'node:fs'
import path from 'node:path'

const MAX_DEPTH = 4
const MAX_FILES = 5000
/** What the system and open Word documents leave among the files. */
const IGNORED = /^(?:\.|~\$|~WR[A-Z]\d+\.tmp$|desktop\.ini$|thumbs\.db$)/i

export type FoundFile = { path: string; name: string; ext: string; byteSize: number; modifiedAt: string }

/** The beginning of every path below the directory. With its separator, 案件A doesn't own the files of 案件A2. */
export function pathPrefix(directory: string): string {
  return directory.endsWith(path.sep) ? directory : directory + path.sep
}

/** Hidden entries, links and the lock files of open Word documents are left out. Past the limits of depth and number no
 *  further directory is entered. */
export function walkDirectory(directory: string): FoundFile[] {
  const files: FoundFile[] = []
  enter(directory, 0)
  return files

  function enter(parent: string, depth: number): void {
    if (depth > MAX_DEPTH || files.length >= MAX_FILES) return
    for (const entry of readEntries(parent)) {
      if (IGNORED.test(entry.name)) continue
      const entryPath = pathPrefix(parent) + entry.name
      if (entry.isDirectory()) enter(entryPath, depth + 1)
      else if (entry.isFile()) files.push(...describeFile(entryPath, entry.name))
    }
  }
}

/** Other files or directories give another text. Cheap enough for every minute, and no window waits for it. */
export async function describeNames(directory: string): Promise<string> {
  const names: string[] = []
  const parents = [{ path: directory, depth: 0 }]
  for (const parent of parents) {
    const entries = await fs.promises.readdir(parent.path, { withFileTypes: true }).catch(() => [])
    for (const entry of entries.filter(({ name }) => !IGNORED.test(name))) {
      const entryPath = pathPrefix(parent.path) + entry.name
      names.push(entryPath)
      const isWalked = entry.isDirectory() && parent.depth < MAX_DEPTH && names.length < MAX_FILES
      if (isWalked) parents.push({ path: entryPath, depth: parent.depth + 1 })
    }
  }
  return names.join('\n')
}

/** None for a directory that can't be read: the rest of the case is still worth showing. */
function readEntries(directory: string): Dirent[] {
  try {
    return fs.readdirSync(directory, { withFileTypes: true })
  } catch {
    return []
  }
}

/** None for a file that has vanished meanwhile or can't be looked at. */
function describeFile(filePath: string, name: string): FoundFile[] {
  try {
    const { size, mtime } = fs.statSync(filePath)
    const ext = path.extname(name).slice(1).toLowerCase()
    return [{ path: filePath, name, ext, byteSize: size, modifiedAt: mtime.toISOString() }]
  } catch {
    return []
  }
}
