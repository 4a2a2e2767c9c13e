// Notices files that are dropped into a case's directories. Any change leads to one new scan of the whole directory.

import fs, { type FSWatcher } from 'node:fs'
import { pushEventToAll } from '../base/appWindows'
import { getDatabase } from '../base/database'
import { sha256 } from '../base/hash'
import type { WatchedDir } from './directories'
import { indexFolderDir, listWatchedDirs } from './directories'
import { isDirectoryThere, isOnOtherHost, lookAtDirectory } from './otherHosts'
import { describeNames } from './walkDirectory'

/** Copying a directory tree brings hundreds of notices: the scan waits until they have ended. */
const DEBOUNCE_MS = 2000
/** After that a share that was away, or a directory that was made anew, is watched again. */
const CHECK_INTERVAL_MS = 60_000
/** An unreachable share keeps its check waiting for minutes, on one of the four threads that all the program's reading of
 *  files and looking up of hosts goes through. */
const MAX_CHECKS = 2

/** On Windows none: it would keep the disk from being ejected, and every folder above the directory from being renamed. */
type Watch = { watcher: FSWatcher | null; identity: string; timer?: NodeJS.Timeout }

const watches = new Map<string, Watch>()
let wantedKeys = new Set<string>()
let unchecked: WatchedDir[] = []
const checkedNow = new Set<string>()
let announceNewFiles = () => {}

/** `onNewFiles` hears of them before the pages do. */
export function startFolderWatchers(onNewFiles: () => void = () => {}): void {
  announceNewFiles = onNewFiles
  refreshFolderWatchers()
  setInterval(refreshFolderWatchers, CHECK_INTERVAL_MS).unref()
}

/** Call it whenever directories were bound or unbound, a folder was deleted, or a backup was restored. */
export function refreshFolderWatchers(): void {
  try {
    void syncFolderWatchers(listWatchedDirs(getDatabase()), async ({ folderId, path }) => {
      const { added } = await indexFolderDir(getDatabase(), folderId, path)
      if (added === 0) return
      announceNewFiles()
      pushEventToAll('onDataChanged')
    })
  } catch (error) {
    // The folders work without watchers: the user can scan by hand.
    console.error('Folder watchers unavailable:', error)
  }
}

type OnChanged = (target: WatchedDir) => void | Promise<void>

/** Afterwards exactly the targets are watched, except those that don't exist now and those that an earlier call still
 *  waits for. Where a watch begins, `onChanged` is called too: nobody saw what came before. */
export async function syncFolderWatchers(targets: WatchedDir[], onChanged: OnChanged): Promise<void> {
  wantedKeys = new Set(targets.map(watchKey))
  for (const key of [...watches.keys()]) {
    if (!wantedKeys.has(key)) stopWatching(key)
  }
  unchecked = targets.filter((target) => !checkedNow.has(watchKey(target)))
  await Promise.all(Array.from({ length: MAX_CHECKS - checkedNow.size }, () => followDirectories(onChanged)))
}

async function followDirectories(onChanged: OnChanged): Promise<void> {
  for (let target = unchecked.shift(); target; target = unchecked.shift()) {
    const key = watchKey(target)
    checkedNow.add(key)
    const identity = await identifyDirectory(target.path)
    checkedNow.delete(key)
    if (followDirectory(target, identity, onChanged)) await rescan(target, onChanged)
  }
}

/** Null for a directory that isn't there. A new one often gets the number that a removed one had. Where no watch covers the whole
 *  tree each check compares the names in it too: others count as another directory. */
async function identifyDirectory(directory: string): Promise<string | null> {
  const wasThere = isOnOtherHost(directory) && isDirectoryThere(directory)
  const stats = await lookAtDirectory(directory)
  // The pages that show the directory know no more than this check.
  if (isOnOtherHost(directory) && wasThere !== Boolean(stats)) pushEventToAll('onDataChanged')
  if (!stats) return null
  const names = process.platform === 'darwin' ? '' : sha256(await describeNames(directory))
  return process.platform === 'win32' ? names : `${stats.ino} ${stats.birthtimeMs} ${names}`
}

/** Whether a watch has begun. It also does for another directory under the name of one that is gone. */
function followDirectory(target: WatchedDir, identity: string | null, onChanged: OnChanged): boolean {
  const key = watchKey(target)
  const watch = watches.get(key)
  if (watch && watch.identity === identity) return false
  stopWatching(key)
  if (identity && wantedKeys.has(key)) startWatching(target, identity, onChanged)
  return watches.has(key)
}

function startWatching(target: WatchedDir, identity: string, onChanged: OnChanged): void {
  const key = watchKey(target)
  try {
    const watch: Watch = { watcher: watchDirectory(target.path), identity }
    watch.watcher?.on('change', () => {
      clearTimeout(watch.timer)
      watch.timer = setTimeout(() => void rescan(target, onChanged), DEBOUNCE_MS).unref()
    })
    watch.watcher?.on('error', (error) => {
      console.error('Folder watch error:', target.path, error)
      stopWatching(key)
    })
    watches.set(key, watch)
  } catch (error) {
    console.error('Folder watch unavailable:', target.path, error)
  }
}

/** Linux knows no watch of a whole tree. Node would make one of a watch for each file, and stop the program for seconds when a
 *  thousand are copied in. The top level covers where users drop their files. */
function watchDirectory(directory: string): FSWatcher | null {
  if (process.platform === 'win32') return null
  return fs.watch(directory, { recursive: process.platform === 'darwin', persistent: false })
}

async function rescan(target: WatchedDir, onChanged: OnChanged): Promise<void> {
  try {
    await onChanged(target)
  } catch (error) {
    console.error('Folder rescan failed:', target.path, error)
  }
}

function stopWatching(key: string): void {
  const watch = watches.get(key)
  clearTimeout(watch?.timer)
  watch?.watcher?.close()
  watches.delete(key)
}

/** One directory may belong to two folders. No path holds U+0000. */
function watchKey({ folderId, path }: WatchedDir): string {
  return `${folderId}\0${path}`
}
