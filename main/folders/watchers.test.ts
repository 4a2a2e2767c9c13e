import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pushEventToAll } from '../base/appWindows'
import { useTestDatabase } from '../database/testDatabase'
import {
  bindFolderDir,
  countNewFolderFiles,
  listFolderDirs,
  listIndexedFolderFiles,
  newFolderFiles,
} from './directories'
import { createFolder } from './folders'
import { refreshFolderWatchers, syncFolderWatchers } from './watchers'

vi.mock('../base/appWindows', () => ({ pushEventToAll: vi.fn() }))

let root: string

beforeEach(() => {
  root = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-'))
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
})
afterEach(async () => {
  await syncFolderWatchers([], () => {})
  vi.useRealTimers()
  vi.restoreAllMocks()
  fs.rmSync(root, { recursive: true, force: true })
})

test('files that came before the watch are found, and those copied in later by one scan, which the windows hear of', async () => {
  const db = useTestDatabase()
  const { id } = createFolder(db, { name: '案件' })
  await bindFolderDir(db, id, root)
  fs.writeFileSync(path.join(root, '判决书.pdf'), '') // While the program was closed.
  refreshFolderWatchers()
  await vi.waitFor(() => expect(newFolderFiles(db, id)).toHaveLength(1), 10_000)
  expect(pushEventToAll).toHaveBeenCalledExactlyOnceWith('onDataChanged')

  fs.mkdirSync(path.join(root, '证据'))
  for (let count = 0; count < 20; count++) fs.writeFileSync(path.join(root, `${count}.pdf`), 'text')
  await passQuietPeriod()
  await vi.waitFor(() => expect(countNewFolderFiles(db, id)).toBe(21), 10_000)
  expect(pushEventToAll).toHaveBeenCalledTimes(2)

  fs.appendFileSync(path.join(root, '0.pdf'), 'more')
  await passQuietPeriod()
  await vi.waitFor(
    () => expect(listIndexedFolderFiles(db).find(({ name }) => name === '0.pdf')?.byteSize).toBe(8),
    10_000,
  )
  expect(pushEventToAll).toHaveBeenCalledTimes(2)
})

test('only the given directories are watched, a missing one once it exists', async () => {
  const onChanged = vi.fn()
  const first = { folderId: 'one', path: root }
  const second = { folderId: 'two', path: path.join(root, 'later') }
  await syncFolderWatchers([first, second], onChanged)
  expect(onChanged.mock.calls).toEqual([[first]])
  fs.mkdirSync(second.path)
  await passQuietPeriod()
  expect(onChanged.mock.calls).toEqual([[first], [first]])

  await syncFolderWatchers([second], onChanged)
  fs.writeFileSync(path.join(second.path, 'a.pdf'), '')
  await passQuietPeriod()
  expect(onChanged.mock.calls.slice(2)).toEqual([[second], [second]])
})

test('a directory that was removed and made anew is scanned and watched again', async () => {
  const onChanged = vi.fn()
  const target = { folderId: 'one', path: path.join(root, '卷宗') }
  fs.mkdirSync(target.path)
  await syncFolderWatchers([target], onChanged)
  fs.rmdirSync(target.path)
  fs.mkdirSync(target.path)
  await syncFolderWatchers([target], onChanged)
  expect(onChanged).toHaveBeenCalledTimes(2)
  fs.writeFileSync(path.join(target.path, 'a.pdf'), '')
  await passQuietPeriod()
  expect(onChanged).toHaveBeenCalledTimes(3)
})

test('on Windows no directory is held open, and each check notices what has changed', async () => {
  vi.stubGlobal('process', Object.create(process, { platform: { value: 'win32' } }))
  const watch = vi.spyOn(fs, 'watch')
  const onChanged = vi.fn()
  const target = { folderId: 'one', path: root }
  for (const name of ['a.pdf', 'a.pdf', 'b.pdf']) {
    if (!fs.existsSync(path.join(root, name))) fs.writeFileSync(path.join(root, name), '')
    await syncFolderWatchers([target], onChanged)
  }
  expect(onChanged).toHaveBeenCalledTimes(2)
  expect(watch).not.toHaveBeenCalled()
  vi.unstubAllGlobals()
})

test('for a share nobody waits: the pages hear what the last check has found', async () => {
  const db = useTestDatabase()
  const { id } = createFolder(db, { name: '案件' })
  const share = `/${root}` // Begins like a share's path, and can be read here.
  const isThere = () => listFolderDirs(db, id)[0]?.exists
  await bindFolderDir(db, id, share)
  expect(isThere()).toBe(true)
  vi.mocked(pushEventToAll).mockClear()
  const exists = vi.spyOn(fs, 'existsSync')
  fs.rmSync(root, { recursive: true })
  expect(isThere()).toBe(true)
  await syncFolderWatchers([{ folderId: id, path: share }], () => {})
  expect(isThere()).toBe(false)
  expect(pushEventToAll).toHaveBeenCalledExactlyOnceWith('onDataChanged')
  expect(exists).not.toHaveBeenCalled()
})

test('unreachable shares hold back few of the threads that all file access goes through', async () => {
  const answers: (() => void)[] = []
  const stat = vi.spyOn(fs.promises, 'stat').mockImplementation((() => {
    return new Promise((_, reject) => answers.push(() => reject(new Error('ETIMEDOUT'))))
  }) as never)
  const targets = ['a', 'b', 'c', 'd'].map((name) => ({ folderId: 'one', path: `//server/${name}` }))
  const checks = [syncFolderWatchers(targets, () => {}), syncFolderWatchers(targets, () => {})]
  expect(stat).toHaveBeenCalledTimes(2)
  while (answers.length > 0) {
    answers.shift()?.()
    await new Promise(setImmediate)
  }
  await Promise.all(checks)
  expect(stat.mock.calls.map(([directory]) => directory)).toEqual(targets.map((target) => target.path))
})

test('on Linux one watch covers the top level, and the next check finds what lies deeper', async () => {
  vi.stubGlobal('process', Object.create(process, { platform: { value: 'linux' } }))
  const watch = vi.spyOn(fs, 'watch')
  const onChanged = vi.fn()
  const target = { folderId: 'one', path: root }
  fs.mkdirSync(path.join(root, '证据'))
  await syncFolderWatchers([target], onChanged)
  expect(watch).toHaveBeenCalledExactlyOnceWith(root, { recursive: false, persistent: false })
  fs.writeFileSync(path.join(root, '证据', 'a.pdf'), '')
  for (const _ of ['found', 'known']) await syncFolderWatchers([target], onChanged)
  expect(onChanged).toHaveBeenCalledTimes(2)
  vi.unstubAllGlobals()
})

test('a failed scan is logged, and the next change is noticed again', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const onChanged = vi.fn().mockImplementationOnce(() => {
    throw new Error('disk full')
  })
  await syncFolderWatchers([{ folderId: 'one', path: root }], onChanged)
  fs.writeFileSync(path.join(root, 'a.pdf'), '')
  await passQuietPeriod()
  expect(log).toHaveBeenCalledExactlyOnceWith('Folder rescan failed:', root, expect.any(Error))
  expect(onChanged).toHaveBeenCalledTimes(2)
})

/** Waits until the system's real notices are in, then lets the time pass after which a scan begins. */
async function passQuietPeriod(): Promise<void> {
  while (vi.getTimerCount() === 0) await new Promise(setImmediate)
  // Notices of one change come close together, but not all at once.
  for (const end = Date.now() + 50; Date.now() < end; ) await new Promise(setImmediate)
  vi.advanceTimersByTime(2000)
}
