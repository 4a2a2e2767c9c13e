// How the notes' key comes to be, is opened after a start, and reaches the user's other computers. For them the master key,
// locked by the recovery code, lies at the service like a note, under an id of its own.

import { randomUUID } from 'node:crypto'
import type { SyncUnlock } from '../../shared/account/account'
import { asRecord } from '../../shared/base/asRecord'
import { sha256 } from '../base/hash'
import { pause } from '../base/pause'
import { AccountError, callApi, RefusedError, SIGN_IN_LOST } from './accountClient'
import { type AccountState, held, NO_BOOKS, readState, stateFile } from './accountState'
import {
  countWrap,
  createMasterKey,
  generateRecoveryCode,
  parseEnvelope,
  type RecoveryWrap,
  readWrapCount,
  unwrapWithPassword,
  unwrapWithRecoveryCode,
  wrapWithPassword,
  wrapWithRecoveryCode,
} from './syncCrypto'

/** The same on every computer, for ever. No note has such an id. */
export const SHARED_KEY_ID = 'kestrane-sync-key'
/** Its name in the account file. */
export const SHARED_KEY = `note:${SHARED_KEY_ID}`

type SharedKey = { wrap: RecoveryWrap | null; version: number }

/** No object ever has this version: the service answers with what it holds, and keeps it. */
const NO_VERSION = -1

async function readSharedKey(): Promise<SharedKey> {
  const answer = await pushSharedKey('', NO_VERSION)
  if (answer.status !== 'conflict') return { wrap: null, version: Number(answer.version) || 0 }
  return { wrap: parseEnvelope(answer.serverCiphertext), version: Number(answer.serverVersion) || 0 }
}

async function pushSharedKey(ciphertext: string, version: number): Promise<Record<string, unknown>> {
  const body = { ciphertext, version }
  const answer = await callApi(`/v1/sync/note/${SHARED_KEY_ID}`, { method: 'PUT', body, tolerate409: true })
  return asRecord(answer)
}

/** A service that takes no such object: each computer has a key of its own then. */
function isNotOffered(error: unknown): boolean {
  return error instanceof RefusedError && [400, 403, 404, 405, 413, 422].includes(error.status)
}

/** The salt of the key that the user was last asked the recovery code for. */
let askedSalt: string | undefined

export async function findSharedSyncKey(): Promise<boolean> {
  try {
    const { wrap } = await readSharedKey()
    askedSalt = wrap?.salt
    return wrap !== null
  } catch (error) {
    if (isNotOffered(error)) return false
    throw error
  }
}

/** Makes a new key, which takes the place of an older one. Sync stays off until the user has noted the code. */
export async function prepareSync(password: string): Promise<string> {
  const { master, recoveryCode, wraps } = await createMasterKey(password)
  const byRecovery = countWrap(wraps.byRecovery, 1, master)
  stateFile.change((state) => ({
    ...state,
    wraps: { ...wraps, byRecovery },
    syncEnabled: false,
    // Every note is to be locked anew.
    texts: {},
    // Who goes on without the code that he was asked for gives up what it opens.
    givenUpSalt: askedSalt ?? state.givenUpSalt,
  }))
  held.masterKey = master
  return recoveryCode
}

/** Once the user has noted the code. A code that takes the place of an older one must also have reached the service. */
export async function confirmSyncEnabled(notedCode: string): Promise<void> {
  const { wraps } = readState()
  if (!wraps) throw new AccountError('同步还没有准备好，请重新点一次「开启同步」。')
  const { salt } = wraps
  const replacement = newCode?.salt === salt ? newCode : null
  if (!opensWith(notedCode, { salt, byRecovery: replacement ?? wraps.byRecovery })) throw new AccountError(OTHER_CODE)
  if (replacement) {
    await adoptNewCode(replacement)
    newCode = null
    return
  }
  stateFile.change((state) => ({ ...state, syncEnabled: true }))
  await shareSoon()
}

const OTHER_CODE = '另一个窗口后来又生成了一串恢复码，所以这一串没有启用，不要留着它。关掉这里，重新生成一次。'

function opensWith(code: string, wraps: Parameters<typeof unwrapWithRecoveryCode>[0]): boolean {
  try {
    unwrapWithRecoveryCode(wraps, code)
    return true
  } catch {
    return false
  }
}

/** On a further computer: opens the account's key, and locks it for this computer with a sync password. */
export async function joinSync(recoveryCode: string, password: string): Promise<void> {
  const { wrap, version } = await readSharedKey()
  if (!wrap) throw new AccountError('云端还没有别的电脑的钥匙，请重新点一次「开启同步」。')
  const { salt } = wrap
  const master = unwrapWithRecoveryCode({ salt, byRecovery: wrap }, recoveryCode)
  const byPassword = await wrapWithPassword(master, password, salt)
  stateFile.change((state) => ({
    ...state,
    wraps: { salt, kdf: byPassword.kdf, byPassword, byRecovery: wrap },
    syncEnabled: true,
    // All notes are compared anew, and what a key of this computer's own has locked is locked again with this one.
    ...NO_BOOKS,
    versions: { [SHARED_KEY]: version },
    texts: { [SHARED_KEY]: hashWrap(wrap) },
    givenUpSalt: state.wraps?.salt === salt ? state.givenUpSalt : state.wraps?.salt,
    isKeyUnchecked: false,
  }))
  held.masterKey = master
}

/** The key as a new recovery code opens it. The old code stays the valid one until the user has noted this one. */
let newCode: RecoveryWrap | null = null

export async function regenerateRecoveryCode(password: string): Promise<string> {
  const { wraps } = readState()
  if (!wraps) throw new AccountError('同步还没有开启，先开启同步。')
  const master = await unwrapWithPassword(wraps, password)
  const recoveryCode = generateRecoveryCode()
  newCode = wrapWithRecoveryCode(master, recoveryCode, wraps.salt)
  held.masterKey = master
  return recoveryCode
}

const OTHER_KEY = '云端的笔记换了一把钥匙。'

async function adoptNewCode(code: RecoveryWrap): Promise<void> {
  const { masterKey: master } = held
  try {
    if (!master) throw new AccountError(SIGN_IN_LOST)
    if (!(await shareRecoveryWrap())) throw new AccountError(OTHER_KEY)
    await replaceCode(code, master)
  } catch (error) {
    if (!(error instanceof AccountError)) throw error
    const message = `新恢复码还没有生效，旧的那串继续有效。两串都先留着，稍后再点一次。（${error.message}）`
    throw new AccountError(message, { cause: error })
  }
}

async function replaceCode(code: RecoveryWrap, master: Buffer): Promise<void> {
  const take = (state: AccountState, byRecovery: RecoveryWrap): AccountState => ({
    ...state,
    syncEnabled: true,
    ...(state.wraps && { wraps: { ...state.wraps, byRecovery } }),
  })
  try {
    const { wrap: old, version } = await readSharedKey()
    // Another computer may have begun anew since the last sync.
    if (old && old.salt !== code.salt) throw new AccountError(OTHER_KEY)
    const byRecovery = putAbove(code, old, master)
    stateFile.change((state) => ({ ...state, unansweredCode: code.data }))
    const answer = await pushSharedKey(JSON.stringify(byRecovery), version)
    if (answer.status === 'conflict') throw new AccountError('另一台电脑刚刚也换了恢复码。')
    stateFile.change((state) => noteShared(take(state, byRecovery), byRecovery, Number(answer.version)))
  } catch (error) {
    if (!isNotOffered(error)) throw error
    stateFile.change((state) => take(state, code))
  }
}

export async function unlockSync({ password = '', recoveryCode }: SyncUnlock): Promise<void> {
  const { wraps } = readState()
  if (!wraps) throw new AccountError('这台电脑上还没有开启过同步。')
  held.masterKey = recoveryCode
    ? unwrapWithRecoveryCode(wraps, recoveryCode)
    : await unwrapWithPassword(wraps, password)
}

export function isSyncUnlocked(): boolean {
  return held.masterKey !== null
}

/** So long the user waits for his recovery code, though the service is silent. */
const SHARE_PATIENCE_MS = 3000

/** Without a connection the next sync does it. */
async function shareSoon(): Promise<void> {
  const log = (error: unknown) => console.error('The recovery wrap waits for the next sync:', error)
  await Promise.race([shareRecoveryWrap().catch(log), pause(SHARE_PATIENCE_MS)])
}

/**
 * Brings the key that the recovery code opens to the service, for the user's other computers. False when another key lies
 * there, which this computer can't open.
 */
export async function shareRecoveryWrap(): Promise<boolean> {
  const state = readState()
  const { wraps } = state
  const { masterKey: master } = held
  if (!wraps || !master || (isShared(state) && !state.isKeyUnchecked)) return true
  try {
    const { wrap, version } = await readSharedKey()
    if (wrap && wrap.salt !== wraps.salt && wrap.salt !== state.givenUpSalt) return false
    // The key was brought there apart, or not yet: the books speak of the account before.
    const isOtherAccount = isShared(state) && (!wrap || wrap.account !== wraps.byRecovery.account)
    if (wrap?.salt === wraps.salt && isShared(state) && !isOtherAccount) {
      stateFile.change((newest) => ({ ...takeSharedWrap(newest, wrap, version, master), isKeyUnchecked: false }))
      return true
    }
    const own = wraps.byRecovery
    // Made on another computer since.
    const isNewerThere =
      wrap && wrap.data !== state.unansweredCode && readWrapCount(wrap, master) > readWrapCount(own, master)
    const byRecovery = putAbove(isNewerThere ? wrap : own, wrap, master)
    const answer = await pushSharedKey(JSON.stringify(byRecovery), version)
    // Another computer was faster: the next sync looks again.
    if (answer.status === 'conflict') return true
    stateFile.change((newest) => {
      const books = isOtherAccount ? { ...newest, ...NO_BOOKS } : newest
      // A still newer code waits for the next sync.
      const isNewest = newest.wraps?.byRecovery.data === own.data
      const shared = noteShared(books, byRecovery, Number(answer.version))
      return { ...shared, wraps: isNewest ? { ...wraps, byRecovery } : newest.wraps, isKeyUnchecked: false }
    })
  } catch (error) {
    if (!isNotOffered(error)) throw error
  }
  return true
}

/** Takes the place of what lies at the service: the other computers take it over by its count. */
function putAbove(wrap: RecoveryWrap, old: RecoveryWrap | null, master: Buffer): RecoveryWrap {
  const count = Math.max(readWrapCount(wrap, master), old ? readWrapCount(old, master) + 1 : 1)
  return countWrap({ ...wrap, account: old?.account ?? randomUUID() }, count, master)
}

/** Another computer has made a new recovery code: the old one is void here too. After a new key the next sync asks. */
export function takeSharedWrap(state: AccountState, wrap: RecoveryWrap, version: number, master: Buffer): AccountState {
  const { wraps } = state
  if (wraps && wrap.salt !== wraps.salt) return { ...state, isKeyUnchecked: true }
  const isNews = version > (state.versions[SHARED_KEY] ?? 0)
  // A code that was made here and is not at the service yet is newer still.
  if (!wraps || !isNews || !isShared(state)) return state
  if (readWrapCount(wrap, master) > readWrapCount(wraps.byRecovery, master)) {
    return noteShared({ ...state, wraps: { ...wraps, byRecovery: wrap } }, wrap, version)
  }
  if (hashWrap(wrap) === hashWrap(wraps.byRecovery)) return noteShared(state, wrap, version)
  // No computer of the user has put this there, or long ago: the next sync brings the valid one back.
  const { [SHARED_KEY]: _, ...texts } = state.texts
  return { ...state, texts }
}

function noteShared(state: AccountState, wrap: RecoveryWrap, version: number): AccountState {
  return {
    ...state,
    versions: { ...state.versions, [SHARED_KEY]: version },
    texts: { ...state.texts, [SHARED_KEY]: hashWrap(wrap) },
    unansweredCode: undefined,
  }
}

function isShared({ wraps, texts, unansweredCode }: AccountState): boolean {
  return wraps !== undefined && unansweredCode === undefined && texts[SHARED_KEY] === hashWrap(wraps.byRecovery)
}

function hashWrap(wrap: RecoveryWrap): string {
  return sha256(JSON.stringify(wrap))
}
