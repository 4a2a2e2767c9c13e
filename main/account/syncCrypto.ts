// Keys and envelopes of the note sync. One random master key locks every note. It is stored only locked itself: by the sync
// password, and by the recovery code. The service gets neither, and sees no note.

import {
  createCipheriv,
  createDecipheriv,
  createHmac,
  hkdfSync,
  randomBytes,
  randomInt,
  randomUUID,
  type ScryptOptions,
  scrypt,
} from 'node:crypto'
import { promisify } from 'node:util'
import { MIN_SYNC_PASSWORD_LENGTH, type SyncResolution } from '../../shared/account/account'
import { asRecord } from '../../shared/base/asRecord'
import { parseJson } from '../../shared/base/parseJson'

export type SyncEnvelope = {
  v: number
  kdf: string
  /** Of the keys that lock the master key. */
  salt: string
  iv: string
  tag: string
  data: string
}

/** The master key, locked by a recovery code: what the user's computers share. Each new code has a higher count than the ones
 *  before, and the proof shows that the count comes from a computer with the master key. `account` is drawn when the key first
 *  comes to an account: a computer that signs in to another one notices it by that. */
export type RecoveryWrap = SyncEnvelope & { count?: number; proof?: string; account?: string }

/** The master key, locked twice. */
export type SyncKeyWraps = { salt: string; kdf: string; byPassword: SyncEnvelope; byRecovery: RecoveryWrap }

const CURRENT_KDF = 'scrypt'
const KEY_LENGTH = 32
const SCRYPT_PARAMS = { N: 2 ** 17, r: 8, p: 1, maxmem: 256 * 1024 * 1024 }
const CIPHER = 'aes-256-gcm'
/** Without it a tag cut down to four bytes would pass, and four bytes can be guessed. */
const TAG = { authTagLength: 16 }

/** Nothing that a reader could take for something else. */
const RECOVERY_ALPHABET = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789'
const RECOVERY_PREFIX = 'KESTRANE'
const GROUPS = 5
const GROUP_LENGTH = 4
/** The same on every computer, for ever. */
const RECOVERY_INFO = 'kestrane sync recovery'

export function createSyncSalt(): string {
  return randomBytes(16).toString('base64')
}

/** Takes half a second, beside the main process's own work. Blanks at the ends belong to the password. */
export async function deriveSyncKey(password: string, salt: string, kdf = CURRENT_KDF): Promise<Buffer> {
  if (password.length < MIN_SYNC_PASSWORD_LENGTH) {
    throw new Error('同步口令至少 8 位。这把口令锁着你的数据，太短等于没锁。')
  }
  if (kdf !== CURRENT_KDF) throw new Error(`这份数据用的是 ${kdf} 派生的密钥，当前版本还不支持。升级后再同步。`)
  const derive = promisify<string, Buffer, number, ScryptOptions, Buffer>(scrypt)
  return derive(password, Buffer.from(salt, 'base64'), KEY_LENGTH, SCRYPT_PARAMS)
}

export function generateRecoveryCode(): string {
  const draw = () => RECOVERY_ALPHABET[randomInt(RECOVERY_ALPHABET.length)]
  return formatRecoveryCode(Array.from({ length: GROUPS * GROUP_LENGTH }, draw).join(''))
}

/** The one form of a code, however it was typed. */
export function normalizeRecoveryCode(raw: string): string {
  const typed = raw.toUpperCase().replace(/[^A-Z0-9]/g, '')
  const letters = typed.startsWith(RECOVERY_PREFIX) ? typed.slice(RECOVERY_PREFIX.length) : typed
  if (letters.length !== GROUPS * GROUP_LENGTH) throw new Error('恢复码应当是 5 组 4 位字符。核对一下抄下来的那一串。')
  return formatRecoveryCode(letters)
}

function formatRecoveryCode(letters: string): string {
  return [RECOVERY_PREFIX, ...(letters.match(/.{4}/g) ?? [])].join('-')
}

/** At once: the code is random enough to need no slow derivation. */
export function deriveKeyFromRecoveryCode(code: string, salt: string): Buffer {
  const secret = normalizeRecoveryCode(code)
  return Buffer.from(hkdfSync('sha256', secret, Buffer.from(salt, 'base64'), RECOVERY_INFO, KEY_LENGTH))
}

export async function createMasterKey(
  password: string,
): Promise<{ master: Buffer; recoveryCode: string; wraps: SyncKeyWraps }> {
  const master = randomBytes(KEY_LENGTH)
  const salt = createSyncSalt()
  const recoveryCode = generateRecoveryCode()
  const byPassword = await wrapWithPassword(master, password, salt)
  const wraps = { salt, kdf: CURRENT_KDF, byPassword, byRecovery: wrapWithRecoveryCode(master, recoveryCode, salt) }
  return { master, recoveryCode, wraps }
}

export async function wrapWithPassword(master: Buffer, password: string, salt: string): Promise<SyncEnvelope> {
  return encryptWithKey(master.toString('base64'), await deriveSyncKey(password, salt), salt)
}

export function wrapWithRecoveryCode(master: Buffer, code: string, salt: string): SyncEnvelope {
  return encryptWithKey(master.toString('base64'), deriveKeyFromRecoveryCode(code, salt), salt)
}

export function countWrap(wrap: RecoveryWrap, count: number, master: Buffer): RecoveryWrap {
  return { ...wrap, count, proof: proveCount(wrap, count, master) }
}

/** 0 without a proof: anybody could have put the wrap there. */
export function readWrapCount(wrap: RecoveryWrap, master: Buffer): number {
  const { count, proof } = wrap
  return typeof count === 'number' && proof === proveCount(wrap, count, master) ? count : 0
}

function proveCount({ salt, iv, tag, data }: SyncEnvelope, count: number, master: Buffer): string {
  const content = JSON.stringify(['recovery wrap', salt, iv, tag, data, count])
  return createHmac('sha256', master).update(content).digest('base64')
}

type PasswordWraps = Pick<SyncKeyWraps, 'salt' | 'kdf' | 'byPassword'>

export async function unwrapWithPassword({ salt, kdf, byPassword }: PasswordWraps, password: string): Promise<Buffer> {
  const key = await deriveSyncKey(password, salt, kdf)
  return openWrap(byPassword, key, '口令不对，这份同步数据没有打开。核对口令，或用恢复码。')
}

type RecoveryWraps = Pick<SyncKeyWraps, 'salt' | 'byRecovery'>

export function unwrapWithRecoveryCode({ salt, byRecovery }: RecoveryWraps, code: string): Buffer {
  const key = deriveKeyFromRecoveryCode(code, salt)
  return openWrap(byRecovery, key, '恢复码不对，这份同步数据没有打开。核对抄下来的那一串字符。')
}

function openWrap(wrap: SyncEnvelope, key: Buffer, refusal: string): Buffer {
  try {
    return Buffer.from(decryptWithKey(wrap, key), 'base64')
  } catch (error) {
    throw new Error(refusal, { cause: error })
  }
}

export function encryptWithKey(plaintext: string, key: Buffer, salt: string): SyncEnvelope {
  const iv = randomBytes(12)
  const cipher = createCipheriv(CIPHER, key, iv, TAG)
  const data = Buffer.concat([cipher.update(plaintext, 'utf8'), cipher.final()])
  const [ivText, tag, dataText] = [iv, cipher.getAuthTag(), data].map((bytes) => bytes.toString('base64'))
  return { v: 1, kdf: CURRENT_KDF, salt, iv: ivText ?? '', tag: tag ?? '', data: dataText ?? '' }
}

/** Throws for a wrong key and for an envelope that was changed. */
export function decryptWithKey({ iv, tag, data }: SyncEnvelope, key: Buffer): string {
  const decipher = createDecipheriv(CIPHER, key, Buffer.from(iv, 'base64'), TAG)
  decipher.setAuthTag(Buffer.from(tag, 'base64'))
  return Buffer.concat([decipher.update(data, 'base64'), decipher.final()]).toString('utf8')
}

export function encryptSyncObject(value: unknown, master: Buffer, salt: string): SyncEnvelope {
  return encryptWithKey(JSON.stringify(value), master, salt)
}

export function decryptSyncObject(envelope: SyncEnvelope, master: Buffer): unknown {
  return JSON.parse(decryptWithKey(envelope, master))
}

/** Null for anything that can't be one. Whether it opens is another question. */
export function parseEnvelope(text: unknown): SyncEnvelope | null {
  const value = asRecord(parseJson(String(text)))
  return isEnvelope(value) ? value : null
}

function isEnvelope(value: Record<string, unknown>): value is SyncEnvelope {
  return ['kdf', 'salt', 'iv', 'tag', 'data'].every((member) => typeof value[member] === 'string')
}

type Conflict<Value> = { objectId: string; local: Value; remoteVersion: number }
type ResolutionPlan<Value> = {
  push: { objectId: string; value: Value; version: number }[]
  /** The id under which the service's copy becomes a note of its own. */
  keepLocalAs?: string
}

/** What a choice means. A push on top of the service's version replaces it. */
export function applyResolution<Value>(conflict: Conflict<Value>, resolution: SyncResolution): ResolutionPlan<Value> {
  const { objectId, local, remoteVersion } = conflict
  if (resolution === 'keepRemote') return { push: [] }
  const push = [{ objectId, value: local, version: remoteVersion }]
  return resolution === 'keepBoth' ? { push, keepLocalAs: randomUUID() } : { push }
}
