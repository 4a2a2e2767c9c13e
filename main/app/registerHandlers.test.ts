// The gate that every request passes, with windows that only take note of what they are told.

import { EventEmitter } from 'node:events'
import type { BrowserWindow } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { task } from '../../shared/base/operations'
import { operations } from '../../shared/operations'
import { addAppWindow } from '../base/appWindows'
import type { Task } from '../base/serve'
import { stopAllTasks, stopTask } from '../base/tasks'
import { isAppLocked } from './appLock'
import { appPageUrl } from './appPage'
import { passGate } from './registerHandlers'

vi.mock('./appLock', () => ({ isAppLocked: vi.fn() }))

const page = appPageUrl('/laws')
const told: string[] = []

function openFakeWindow(id: number, { isGone = false } = {}) {
  const webContents = Object.assign(new EventEmitter(), {
    id,
    isDestroyed: () => isGone,
    send: (channel: string) => told.push(`${id} ${channel}`),
  })
  const window = Object.assign(new EventEmitter(), { id, webContents, isDestroyed: () => false })
  addAppWindow(window as unknown as BrowserWindow)
  return window
}

openFakeWindow(1)
openFakeWindow(2)
openFakeWindow(3, { isGone: true })
openFakeWindow(4)

beforeEach(() => {
  told.length = 0
  vi.mocked(isAppLocked).mockReturnValue(false)
})

const ask = (operation: keyof typeof operations, serve: () => unknown = () => 'served', sender = 1, url = page) =>
  passGate(operations[operation], { sender: { id: sender }, senderFrame: { url } }, serve)

test('a successful change is told to every other living window, a read to none', async () => {
  await expect(ask('createNote')).resolves.toBe('served')
  expect(told).toEqual(['2 data:changed', '4 data:changed'])
  await ask('listNotes')
  await ask('unlockAppLock')
  expect(told).toHaveLength(2)
})

test('a failure reaches the page unchanged and is told to nobody', async () => {
  const failure = new Error('Law not found: law-1')
  await expect(ask('updateLaw', () => Promise.reject(failure))).rejects.toBe(failure)
  expect(told).toEqual([])
})

test('a full disk is called that, whatever was to be stored', async () => {
  const failure = Object.assign(new Error('database or disk is full'), { code: 'SQLITE_FULL' })
  await expect(ask('createNote', () => Promise.reject(failure))).rejects.toThrow('磁盘空间不足')
})

test('while locked only the lock screen is served', async () => {
  vi.mocked(isAppLocked).mockReturnValue(true)
  const serve = vi.fn()
  await expect(ask('listLaws', serve)).rejects.toThrow('Kestrane已锁定，请先解锁')
  await expect(ask('getPreferences', serve)).rejects.toThrow('Kestrane已锁定，请先解锁')
  expect(serve).not.toHaveBeenCalled()
  await expect(ask('getAppLockStatus')).resolves.toBe('served')
  await expect(ask('unlockAppLock')).resolves.toBe('served')
})

test('only the app page in a window of the program is served', async () => {
  const serve = vi.fn()
  await expect(ask('listLaws', serve, 9)).rejects.toThrow()
  await expect(ask('listLaws', serve, 1, 'file:///home/user/index.html')).rejects.toThrow()
  await expect(ask('listLaws', serve, 1, `${page.replace('index', 'index.html/../other')}`)).rejects.toThrow()
  expect(serve).not.toHaveBeenCalled()
})

const review = task<(contract: string) => void>('review:start')
const chat = task<(id: string) => void>('ai:chat', { taskKey: (id) => id })

let nextId = 10

/** Starts a task that runs until its signal ends it. */
function startTask(operation: typeof review, argument: string, { webContents } = openFakeWindow(nextId++)) {
  let begun!: Task
  const handler = (given: unknown) => {
    begun = given as Task
    return new Promise((resolve) => begun.signal.addEventListener('abort', () => resolve('stopped')))
  }
  const ended = passGate(operation, { sender: webContents, senderFrame: { url: page } }, handler, [argument])
  return { task: begun, ended }
}

const endings: [string, (window: ReturnType<typeof openFakeWindow>) => void][] = [
  ['the user stops it', () => stopTask(review)],
  ['it is started anew', () => startTask(review, 'another contract')],
  ['its page loads again', ({ webContents }) => webContents.emit('did-navigate')],
  ['its page crashes', ({ webContents }) => webContents.emit('render-process-gone')],
  ['its window closes', (window) => window.emit('closed')],
  ['a backup is restored', () => stopAllTasks()],
]
for (const [why, end] of endings) {
  test(`a long task ends when ${why}, and tells its page nothing more`, async () => {
    const window = openFakeWindow(nextId++)
    const { task, ended } = startTask(review, 'contract', window)
    task.push('onDataChanged')
    end(window)
    await expect(ended).resolves.toBe('stopped')
    task.push('onDataChanged')
    expect(told).toEqual([`${window.webContents.id} data:changed`])
  })
}

test('a download goes on when its page closes, and tells nobody any more', async () => {
  const download = task<(file: string) => void>('file:download', { outlivesPage: true, taskKey: (file) => file })
  const window = openFakeWindow(nextId++)
  const downloads = [startTask(download, 'a', window), startTask(download, 'b', window)]
  window.emit('closed')
  expect(downloads.map(({ task: { signal } }) => signal.aborted)).toEqual([false, false])
  downloads[0]?.task.push('onDataChanged')
  expect(told).toEqual([])
  stopTask(download)
  await expect(Promise.all(downloads.map(({ ended }) => ended))).resolves.toEqual(['stopped', 'stopped'])
})

test('a window starts its task anew, and leaves those of other windows alone', async () => {
  const own = task<(contract: string) => void>('review:start', { isOfWindow: true })
  const [window, other] = [openFakeWindow(nextId++), openFakeWindow(nextId++)]
  const [first, elsewhere, second] = [window, other, window].map((one) => startTask(own, 'contract', one))
  await expect(first?.ended).resolves.toBe('stopped')
  expect([elsewhere, second].map((begun) => begun?.task.signal.aborted)).toEqual([false, false])
  stopTask(own, String(window.id))
  await expect(second?.ended).resolves.toBe('stopped')
  expect(elsewhere?.task.signal.aborted).toBe(false)
})

test('tasks with keys of their own run side by side, and a lock ends none', async () => {
  const [first, second] = [startTask(chat, 'a'), startTask(chat, 'b')]
  vi.mocked(isAppLocked).mockReturnValue(true)
  stopTask(chat, 'b')
  await expect(second.ended).resolves.toBe('stopped')
  expect(first.task.signal.aborted).toBe(false)
  stopTask(chat, 'a')
  await expect(first.ended).resolves.toBe('stopped')
})
