// The gate that every request passes, with windows that only take note of what they are told.

import { pathToFileURL } from 'node:url'
import type { BrowserWindow } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { operations } from '../../shared/operations'
import { addAppWindow } from '../base/appWindows'
import { isAppLocked } from './appLock'
import { APP_PAGE } from './appPage'
import { passGate } from './registerHandlers'

vi.mock('./appLock', () => ({ isAppLocked: vi.fn() }))

const page = `${pathToFileURL(APP_PAGE).href}#/laws`
const told: string[] = []

function openFakeWindow(id: number, { isGone = false } = {}): void {
  const webContents = { id, isDestroyed: () => isGone, send: (channel: string) => told.push(`${id} ${channel}`) }
  addAppWindow({ webContents, isDestroyed: () => false, once: () => {} } as unknown as BrowserWindow)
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
  await ask('saveFolderFact')
  expect(told).toHaveLength(2)
})

test('a failure reaches the page unchanged and is told to nobody', async () => {
  const failure = new Error('Law not found: law-1')
  await expect(ask('updateLaw', () => Promise.reject(failure))).rejects.toBe(failure)
  expect(told).toEqual([])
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
