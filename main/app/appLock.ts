// The app lock. The pages' lock screen is only a picture; the gate before every request asks `isAppLocked`. The lock
// keeps others from looking through the program, it does not encrypt the files.

import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import { powerMonitor } from 'electron'
import type { AppLockResult, AppLockStatus } from '../../shared/app/app'
import { pushEventToAll } from '../base/appWindows'
import { settingsFile } from '../base/settingsFile'

/** `salt` and `hash` are hexadecimal texts, `n` is the cost with which the hash was made. */
type PasswordHash = { salt: string; hash: string; n: number }
type AppLockRecord = PasswordHash & { idleMinutes: number }

const SCRYPT_COST = 16_384
const MIN_PASSWORD_LENGTH = 4
const IDLE_MINUTES = [0, 5, 15, 30]
const IDLE_CHECK_MS = 30_000

/** Null when no password is set, which a damaged file means as well. */
const recordFile = settingsFile<AppLockRecord | null>('applock.json', toRecord)

let isLocked = false
let isInitialized = false
let idleTimer: NodeJS.Timeout | undefined

/** A program with a password starts locked. Later calls do nothing: a new window does not lock the program again. */
export function initAppLock(): void {
  if (isInitialized) return
  isInitialized = true
  isLocked = hasPassword()
}

export function isAppLocked(): boolean {
  return isLocked
}

export function getAppLockStatus(): AppLockStatus {
  return { enabled: hasPassword(), locked: isLocked, idleMinutes: readIdleMinutes() }
}

/** False when there is no password to unlock with. */
export function lockApp(): boolean {
  if (!hasPassword()) return false
  setLocked(true)
  return true
}

export function unlockApp(password: string): boolean {
  const record = readRecord()
  if (record && !verifyAppLockPassword(password, record)) return false
  restartIdleWatcher(record)
  setLocked(false)
  return true
}

/** The first password needs no current one. */
export function setAppLockPassword(currentPassword: string, newPassword: string): AppLockResult {
  const record = readRecord()
  if (record && !verifyAppLockPassword(currentPassword, record)) return WRONG_PASSWORD
  if (newPassword.length < MIN_PASSWORD_LENGTH) return { ok: false, message: '密码至少 4 位' }
  restartIdleWatcher(
    recordFile.change((old) => ({ ...hashAppLockPassword(newPassword), idleMinutes: old?.idleMinutes ?? 0 })),
  )
  return { ok: true }
}

/** Any other number of minutes than those offered means never. */
export function setAppLockIdleMinutes(minutes: number): AppLockStatus {
  if (readRecord()) {
    const idleMinutes = IDLE_MINUTES.includes(minutes) ? minutes : 0
    restartIdleWatcher(recordFile.change((record) => record && { ...record, idleMinutes }))
  }
  return getAppLockStatus()
}

export function disableAppLock(currentPassword: string): AppLockResult {
  const record = readRecord()
  if (!record) return { ok: true }
  if (!verifyAppLockPassword(currentPassword, record)) return WRONG_PASSWORD
  recordFile.remove()
  restartIdleWatcher(null)
  setLocked(false)
  return { ok: true }
}

export function hashAppLockPassword(password: string): PasswordHash {
  const salt = randomBytes(16).toString('hex')
  return { salt, hash: deriveKey(password, salt, SCRYPT_COST).toString('hex'), n: SCRYPT_COST }
}

/** A record that cannot be computed verifies no password. */
export function verifyAppLockPassword(password: string, record: PasswordHash): boolean {
  try {
    const expected = Buffer.from(record.hash, 'hex')
    return timingSafeEqual(deriveKey(password, record.salt, record.n || SCRYPT_COST), expected)
  } catch {
    return false
  }
}

const WRONG_PASSWORD: AppLockResult = { ok: false, message: '当前密码不正确' }

/** The salt is the hexadecimal text itself, not the bytes that it spells: stored records rely on it. */
function deriveKey(password: string, salt: string, cost: number): Buffer {
  return scryptSync(password, salt, 32, { N: cost, r: 8, p: 1, maxmem: 64 * 1024 * 1024 })
}

function setLocked(locked: boolean): void {
  isLocked = locked
  pushEventToAll('onAppLockChanged', getAppLockStatus())
}

/** Begins with each unlock, so that no time before it counts. The idle time is the whole system's: work in another
 *  program keeps this one open. */
function restartIdleWatcher(record: AppLockRecord | null): void {
  clearInterval(idleTimer)
  const idleMs = (record?.idleMinutes ?? 0) * 60_000
  if (idleMs <= 0) return
  let checkedAt = Date.now()
  idleTimer = setInterval(() => {
    // The key that wakes a sleeping machine has already ended its idle time.
    const unwatchedMs = Date.now() - checkedAt
    checkedAt = Date.now()
    if (!isLocked && Math.max(unwatchedMs, powerMonitor.getSystemIdleTime() * 1000) >= idleMs) lockApp()
  }, IDLE_CHECK_MS)
}

/** Throws while the file can't be read: no password may then pass for the right one. */
function readRecord(): AppLockRecord | null {
  try {
    return recordFile.read()
  } catch (error) {
    throw new Error('应用锁的密码文件暂时读不出来，什么都没有改变。请稍后再试一次。', { cause: error })
  }
}

/** A file that can't be read holds one. */
function hasPassword(): boolean {
  try {
    return readRecord() !== null
  } catch {
    return true
  }
}

function readIdleMinutes(): number {
  try {
    return readRecord()?.idleMinutes ?? 0
  } catch {
    return 0
  }
}

function toRecord(stored: unknown): AppLockRecord | null {
  const { salt, hash, n, idleMinutes } = (stored ?? {}) as Partial<AppLockRecord>
  if (typeof salt !== 'string' || typeof hash !== 'string' || !salt || !hash) return null
  return { salt, hash, n: Number(n) || SCRYPT_COST, idleMinutes: Number(idleMinutes) || 0 }
}
