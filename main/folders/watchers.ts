// Notices files that are dropped into a case's directories. Any change leads to one new scan of the whole directory.

import fs, { type FSWatcher } from 'node:fs'
import { pushEventToAll } from '../base/appWindows'
import { getDatabase } from '../base/database'
import type { WatchedDir } from './directories'
import { indexFolderDir, listWatchedDirs } from './directories'

/** Copying a directory tree brings hundreds of notices: the scan waits until they have ended. */
const DEBOUNCE_MS = 2000

type Watch = { watcher: FSWatcher; timer?: NodeJS.Timeout }

const watches = new Map<string, Watch>()

/** Call it whenever directories were bound or unbound, a folder was deleted, or a backup was restored. */
export function refreshFolderWatchers(): void {
  try {
    syncFolderWatchers(listWatchedDirs(getDatabase()), ({ folderId, path }) => {
      const { added } = indexFolderDir(getDatabase(), folderId, path)
      if (added > 0) pushEventToAll('onDataChanged')
    })
  } catch (error) {
    // The folders work without watchers: the user can scan by hand.
    console.error('Folder watchers unavailable:', error)
  }
}

/** Afterwards exactly the targets are watched, except those that don't exist now. */
export function syncFolderWatchers(targets: WatchedDir[], onChanged: (target: WatchedDir) => void): void {
  const targetKeys = new Set(targets.map(watchKey))
  for (const key of [...watches.keys()]) {
    if (!targetKeys.has(key)) stopWatching(key)
  }
  for (const target of targets) {
    if (!watches.has(watchKey(target)) && fs.existsSync(target.path)) startWatching(target, onChanged)
  }
}

function startWatching(target: WatchedDir, onChanged: (target: WatchedDir) => void): void {
  const key = watchKey(target)
  try {
    const watch: Watch = { watcher: watchDirectory(target.path) }
    watch.watcher.on('change', () => {
      clearTimeout(watch.timer)
      watch.timer = setTimeout(() => rescan(target, onChanged), DEBOUNCE_MS).unref()
    })
    watch.watcher.on('error', (error) => {
      console.error('Folder watch error:', target.path, error)
      stopWatching(key)
    })
    watches.set(key, watch)
  } catch (error) {
    console.error('Folder watch unavailable:', target.path, error)
  }
}

/** Where the system can't watch a whole tree, the top level still covers where users drop their files. */
function watchDirectory(directory: string): FSWatcher {
  try {
    return fs.watch(directory, { recursive: true, persistent: false })
  } catch {
    return fs.watch(directory, { persistent: false })
  }
}

function rescan(target: WatchedDir, onChanged: (target: WatchedDir) => void): void {
  try {
    onChanged(target)
  } catch (error) {
    console.error('Folder rescan failed:', target.path, error)
  }
}

function stopWatching(key: string): void {
  const watch = watches.get(key)
  clearTimeout(watch?.timer)
  watch?.watcher.close()
  watches.delete(key)
}

/** One directory may belong to two folders. No path holds U+0000. */
function watchKey({ folderId, path }: WatchedDir): string {
  return `${folderId}\0${path}`
}
