// The lock's life with a real record in a real folder. The module keeps the state of one process, so every test loads it
// anew, as a start of the program does.

import { scryptSync } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { makeTestFolder } from '../base/testFolder'

type AppLock = typeof import('./appLock')

const pushed = vi.fn()
let folder: string
let idleSeconds: number

vi.mock('../base/appWindows', () => ({ pushEventToAll: (...event: unknown[]) => pushed(...event) }))
vi.mock('electron', () => ({
  app: { getPath: () => folder },
  powerMonitor: { getSystemIdleTime: () => idleSeconds },
}))

beforeEach(() => {
  folder = makeTestFolder()
  vi.useFakeTimers()
  pushed.mockClear()
})

afterEach(() => void vi.useRealTimers())

async function start(): Promise<AppLock> {
  vi.resetModules()
  const lock = await import('./appLock')
  lock.initAppLock()
  return lock
}

test('a password set in one run locks the next start until it is given', async () => {
  const first = await start()
  expect(first.setAppLockPassword('', '123')).toEqual({ ok: false, message: '密码至少 4 位' })
  expect(first.setAppLockPassword('', '1234')).toEqual({ ok: true })
  expect(first.getAppLockStatus()).toEqual({ enabled: true, locked: false, idleMinutes: 0 })
  expect(pushed).not.toHaveBeenCalled()

  const next = await start()
  expect(next.isAppLocked()).toBe(true)
  expect(next.unlockApp('4321')).toBe(false)
  expect(pushed).not.toHaveBeenCalled()
  expect(next.unlockApp('1234')).toBe(true)
  expect(pushed).toHaveBeenCalledWith('onAppLockChanged', { enabled: true, locked: false, idleMinutes: 0 })
  next.initAppLock()
  expect(next.isAppLocked()).toBe(false)
})

test('changing and disabling ask for the current password first', async () => {
  const lock = await start()
  lock.setAppLockPassword('', '1234')
  const refusal = { ok: false, message: '当前密码不正确' }
  expect(lock.setAppLockPassword('4321', '1')).toEqual(refusal)
  expect(lock.disableAppLock('4321')).toEqual(refusal)
  expect(lock.setAppLockPassword('1234', '5678')).toEqual({ ok: true })
  lock.lockApp()
  expect(lock.disableAppLock('5678')).toEqual({ ok: true })
  expect(fs.existsSync(path.join(folder, 'applock.json'))).toBe(false)
  expect(lock.getAppLockStatus()).toEqual({ enabled: false, locked: false, idleMinutes: 0 })
  expect(lock.lockApp()).toBe(false)
})

test('the program locks itself once the whole system has been idle for long enough', async () => {
  idleSeconds = 299
  const lock = await start()
  expect(lock.setAppLockIdleMinutes(5).idleMinutes).toBe(0)
  lock.setAppLockPassword('', '1234')
  lock.setAppLockIdleMinutes(5)
  vi.advanceTimersByTime(30_000)
  expect(lock.isAppLocked()).toBe(false)
  idleSeconds = 300
  vi.advanceTimersByTime(30_000)
  expect(lock.isAppLocked()).toBe(true)

  lock.unlockApp('1234')
  expect(lock.setAppLockIdleMinutes(10).idleMinutes).toBe(0)
  vi.advanceTimersByTime(600_000)
  expect(lock.isAppLocked()).toBe(false)
})

test('a machine that wakes from sleep is locked, although the key that woke it ended the idle time', async () => {
  idleSeconds = 0
  const lock = await start()
  lock.setAppLockPassword('', '1234')
  lock.setAppLockIdleMinutes(5)
  vi.advanceTimersByTime(30_000)
  expect(lock.isAppLocked()).toBe(false)
  vi.setSystemTime(Date.now() + 300_000)
  vi.advanceTimersByTime(30_000)
  expect(lock.isAppLocked()).toBe(true)

  // Asleep while locked: the user who unlocks it then is not locked out again.
  vi.setSystemTime(Date.now() + 300_000)
  lock.unlockApp('1234')
  vi.advanceTimersByTime(30_000)
  expect(lock.isAppLocked()).toBe(false)
})

test('while the password file is busy no password opens the program, not even at its start', async () => {
  const first = await start()
  first.setAppLockPassword('', '1234')
  first.setAppLockIdleMinutes(5)
  const read = vi.spyOn(fs, 'readFileSync').mockImplementation(() => {
    throw Object.assign(new Error('EBUSY'), { code: 'EBUSY' })
  })
  const next = await start()
  expect(next.getAppLockStatus()).toMatchObject({ enabled: true, locked: true })
  expect(() => next.unlockApp('1234')).toThrow('应用锁的密码文件暂时读不出来')
  read.mockRestore()
  expect(next.unlockApp('4321')).toBe(false)
  expect(next.unlockApp('1234')).toBe(true)
  idleSeconds = 300
  vi.advanceTimersByTime(30_000)
  expect(next.isAppLocked()).toBe(true)
})

test('the salt is the hexadecimal text, and a record that cannot be computed verifies nothing', async () => {
  const { verifyAppLockPassword } = await start()
  const salt = '00112233445566778899aabbccddeeff'
  const hashWith = (key: string | Buffer) => scryptSync('密码1234', key, 32, { N: 16384, r: 8, p: 1 }).toString('hex')
  expect(verifyAppLockPassword('密码1234', { salt, hash: hashWith(salt), n: 16384 })).toBe(true)
  expect(verifyAppLockPassword('密码1234', { salt, hash: hashWith(Buffer.from(salt, 'hex')), n: 16384 })).toBe(false)
  expect(verifyAppLockPassword('密码1234', { salt, hash: hashWith(salt), n: 2 ** 24 })).toBe(false)
  expect(verifyAppLockPassword('密码1234', { salt, hash: 'zz', n: 16384 })).toBe(false)
})
