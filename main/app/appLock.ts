// The app lock. The pages' lock screen is only a picture; the gate before every request asks `isAppLocked`. The lock
// keeps others from looking through the program, it does not encrypt the files.

import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'
import { app, powerMonitor } from 'electron'
import type { AppLockResult, AppLockStatus } from '../../shared/app/app'
import { pushEventToAll } from '../base/appWindows'
import { readSettingsFile, writeSettingsFile } from '../base/settingsFile'

/** `salt` and `hash` are hexadecimal texts, `n` is the cost with which the hash was made. */
type PasswordHash = { salt: string; hash: string; n: number }
type AppLockRecord = PasswordHash & { idleMinutes: number }

const SCRYPT_COST = 16_384
const MIN_PASSWORD_LENGTH = 4
const IDLE_MINUTES = [0, 5, 15, 30]
const IDLE_CHECK_MS = 30_000

let isLocked = false
let isInitialized = false
let idleTimer: NodeJS.Timeout | undefined

/** A program with a password starts locked. Later calls do nothing: a new window does not lock the program again. */
export function initAppLock(): void {
  if (isInitialized) return
  isInitialized = true
  isLocked = readRecord() !== null
  restartIdleWatcher()
}

export function isAppLocked(): boolean {
  return isLocked
}

export function getAppLockStatus(): AppLockStatus {
  const record = readRecord()
  return { enabled: record !== null, locked: isLocked, idleMinutes: record?.idleMinutes ?? 0 }
}

/** False when there is no password to unlock with. */
export function lockApp(): boolean {
  if (!readRecord()) return false
  setLocked(true)
  return true
}

export function unlockApp(password: string): boolean {
  const record = readRecord()
  if (record && !verifyAppLockPassword(password, record)) return false
  setLocked(false)
  return true
}

/** The first password needs no current one. */
export function setAppLockPassword(currentPassword: string, newPassword: string): AppLockResult {
  const record = readRecord()
  if (record && !verifyAppLockPassword(currentPassword, record)) return WRONG_PASSWORD
  if (newPassword.length < MIN_PASSWORD_LENGTH) return { ok: false, message: '密码至少 4 位' }
  writeRecord({ ...hashAppLockPassword(newPassword), idleMinutes: record?.idleMinutes ?? 0 })
  restartIdleWatcher()
  return { ok: true }
}

/** Any other number of minutes than those offered means never. */
export function setAppLockIdleMinutes(minutes: number): AppLockStatus {
  const record = readRecord()
  if (record) {
    writeRecord({ ...record, idleMinutes: IDLE_MINUTES.includes(minutes) ? minutes : 0 })
    restartIdleWatcher()
  }
  return getAppLockStatus()
}

export function disableAppLock(currentPassword: string): AppLockResult {
  const record = readRecord()
  if (!record) return { ok: true }
  if (!verifyAppLockPassword(currentPassword, record)) return WRONG_PASSWORD
  fs.rmSync(recordPath(), { force: true })
  restartIdleWatcher()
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

/** The idle time is the whole system's: work in another program keeps this one open. */
function restartIdleWatcher(): void {
  clearInterval(idleTimer)
  const idleMinutes = readRecord()?.idleMinutes ?? 0
  if (idleMinutes <= 0) return
  idleTimer = setInterval(() => {
    if (!isLocked && powerMonitor.getSystemIdleTime() >= idleMinutes * 60) lockApp()
  }, IDLE_CHECK_MS)
}

/** Null when no password is set, which a damaged file means as well. */
function readRecord(): AppLockRecord | null {
  const stored = readSettingsFile(recordPath()) as Partial<AppLockRecord> | null | undefined
  if (typeof stored?.salt !== 'string' || typeof stored.hash !== 'string' || !stored.salt || !stored.hash) return null
  const { salt, hash, n, idleMinutes } = stored
  return { salt, hash, n: Number(n) || SCRYPT_COST, idleMinutes: Number(idleMinutes) || 0 }
}

function writeRecord(record: AppLockRecord): void {
  writeSettingsFile(recordPath(), JSON.stringify(record))
}

function recordPath(): string {
  return path.join(app.getPath('userData'), 'applock.json')
}
