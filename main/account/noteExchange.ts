// How the notes of this computer and those at the service come together. Nothing is ever merged, and no text is replaced
// that exists nowhere else: it stays as a copy in the trash, or the user is asked.

import { setImmediate as nextTurn } from 'node:timers/promises'
import type { Database } from 'better-sqlite3'
import type { SyncConflictSummary, SyncResolution, SyncResult } from '../../shared/account/account'
import type { SyncedNote } from '../../shared/notes/notes'
import { sha256 } from '../base/hash'
import { applySyncedNote, deleteNote, keepTextInTrash, permanentlyDeleteNotes } from '../notes/notes'
import {
  AccountError,
  type CallApi,
  RefusedError,
  SIGN_IN_LOST,
  SignInLostError,
  UnansweredError,
  unanswered,
} from './accountClient'
import type { StateFile, SyncBooks } from './accountState'
import { openBooks, saveBooks } from './syncBooks'
import { applyResolution, decryptSyncObject, encryptSyncObject, parseEnvelope } from './syncCrypto'
import { SHARED_KEY_ID, takeSharedWrap } from './syncKeys'

export type Exchange = {
  db: Database
  file: StateFile
  master: Buffer
  /** Of the master key's wraps. */
  salt: string
  callApi: CallApi
  /** Aborted when the sign-in ends. */
  signal: AbortSignal
}

type SyncObject = Required<SyncedNote>
export type PendingConflict = {
  local: SyncObject
  remote: SyncObject
  remoteVersion: number
  /** The note that holds the service's text, once the user has chosen both and the answer was lost. */
  copyId?: string
}
export type PendingConflicts = Map<string, PendingConflict>

type Run = Exchange & {
  books: SyncBooks
  conflicts: PendingConflicts
  result: SyncResult
  hasWritten: boolean
}

/** Without an answer this many times in a row, no further note is sent. */
const MAX_UNANSWERED = 3
/** How often one note is sent again because the service's copy is older than what is known here. */
const MAX_ATTEMPTS = 4
/** So that a kill in a long first sync costs little. */
const SAVE_INTERVAL_MS = 10_000
/** Notes that are written in one go: the windows' requests come in between. */
const NOTES_A_TURN = 25

/** Fails only when the database or the account file can't be written. */
export async function exchangeNotes(
  exchange: Exchange,
): Promise<{ result: SyncResult; conflicts: PendingConflicts; hasWritten: boolean }> {
  const books = openBooks(exchange.db, exchange.file.read())
  const run: Run = { ...exchange, books, conflicts: new Map(), result: { ...NOTHING_DONE }, hasWritten: false }
  // What the service holds already needn't be sent to learn it.
  if (!books.cursors.note) await pullNotes(run)
  await pushNotes(run)
  await pullNotes(run)
  const { conflicts, hasWritten } = run
  return { result: { ...run.result, conflicts: [...conflicts.values()].map(summarize) }, conflicts, hasWritten }
}

export const NOTHING_DONE: SyncResult = {
  pushed: 0,
  pulled: 0,
  conflicts: [],
  failed: 0,
  unreadable: 0,
  pullFailure: null,
  hasOtherKey: false,
}

async function pushNotes(run: Run): Promise<void> {
  const { db, books, result, signal } = run
  const ids = db.prepare<[], string>('SELECT id FROM notes WHERE is_deleted = 0').pluck().all()
  let unansweredCount = 0
  let isEnded = false
  let savedAt = Date.now()
  for (const [index, id] of ids.entries()) {
    if (index % NOTES_A_TURN === 0) await nextTurn()
    // As it is now: the user goes on writing.
    const note = readNote(db, id)
    if (!note || note.isDeleted || !hasNews(books, note)) continue
    if (isEnded || signal.aborted) {
      result.failed++
      continue
    }
    try {
      if (!(await pushNote(run, note))) result.failed++
      unansweredCount = 0
    } catch (error) {
      if (!(error instanceof AccountError)) throw error
      result.failed++
      // The service may have it all the same.
      books.sent[keyOf(id)] = hashText(note)
      unansweredCount = isOutOfService(error) ? unansweredCount + 1 : 0
      isEnded = isSignedOut(error) || unansweredCount === MAX_UNANSWERED
    }
    if (Date.now() - savedAt > SAVE_INTERVAL_MS) {
      saveBooks(db, run.file, run.salt, books)
      savedAt = Date.now()
    }
  }
}

function isOutOfService(error: AccountError): boolean {
  return (
    error instanceof UnansweredError || (error instanceof RefusedError && (error.status >= 500 || error.status === 429))
  )
}

function isSignedOut(error: AccountError): boolean {
  return error instanceof SignInLostError || (error instanceof RefusedError && error.status === 401)
}

/** A text that the service doesn't have, or a newer one there that waits. */
function hasNews({ texts, versions, seen }: SyncBooks, note: SyncObject): boolean {
  const key = keyOf(note.id)
  return texts[key] !== hashText(note) || (seen[key] ?? 0) > (versions[key] ?? 0)
}

/** False when the service's copy can't be opened. */
async function pushNote(run: Run, { id, title, content, contentRich, updatedAt }: SyncObject): Promise<boolean> {
  const { books, conflicts, result } = run
  const note = { id, title, content, contentRich, updatedAt }
  const key = keyOf(id)
  const hash = hashText(note)
  const ownTexts = [books.texts[key], books.sent[key]]
  const isAgreed = books.texts[key] === hash
  // The service's text is news when this one is not.
  const outcome = await pushText(run, note, books.versions[key] ?? 0, (text) => !isAgreed && ownTexts.includes(text))
  if (outcome.status === 'unreadable') return false
  if (outcome.status === 'stored') {
    settle(books, id, outcome.version, hash)
    if (outcome.isNews) result.pushed++
  } else if (isAgreed) {
    takeNote(run, outcome.remote, outcome.version)
  } else {
    conflicts.set(id, { local: note, remote: outcome.remote, remoteVersion: outcome.version })
    noteSeen(books, id, outcome.version)
  }
  return true
}

type PushOutcome =
  | { status: 'stored'; version: number; isNews: boolean }
  | { status: 'differs'; remote: SyncObject; version: number }
  | { status: 'unreadable' }

/** `isOutdated` tells which texts at the service this one may replace. */
async function pushText(
  { master, salt, callApi, file }: Exchange,
  note: SyncObject,
  knownVersion: number,
  isOutdated: (hash: string) => boolean,
): Promise<PushOutcome> {
  const hash = hashText(note)
  let version = knownVersion
  for (let attempt = 0; attempt < MAX_ATTEMPTS; attempt++) {
    const ciphertext = JSON.stringify(encryptSyncObject(note, master, salt))
    const path = `/v1/sync/note/${encodeURIComponent(note.id)}`
    const answer = Object(await callApi(path, { method: 'PUT', body: { ciphertext, version }, tolerate409: true }))
    if (answer.status !== 'conflict') return { status: 'stored', version: readVersion(answer.version), isNews: true }
    version = readVersion(answer.serverVersion)
    // The service has no such note, whatever was known of it.
    if (!answer.serverCiphertext) continue
    const remote = openNote(answer.serverCiphertext, note.id, master)
    if (!remote) {
      const { givenUpSalt } = file.read()
      if (givenUpSalt && parseEnvelope(answer.serverCiphertext)?.salt === givenUpSalt) continue
      return { status: 'unreadable' }
    }
    const remoteHash = hashText(remote)
    if (remoteHash === hash) return { status: 'stored', version, isNews: false }
    if (!isOutdated(remoteHash)) return { status: 'differs', remote, version }
  }
  return { status: 'unreadable' }
}

function readVersion(value: unknown): number {
  if (typeof value === 'number') return value
  throw unanswered('No version in the answer')
}

async function pullNotes(run: Run): Promise<void> {
  const { books, callApi, db, file, result, salt, signal } = run
  let answer: { items: unknown[]; cursor: string }
  try {
    const path = `/v1/sync/note?since=${encodeURIComponent(books.cursors.note ?? '')}`
    answer = readPullAnswer(await callApi(path, { isLong: true }))
    // Whoever has signed in meanwhile may have another account.
    if (signal.aborted) throw new SignInLostError(SIGN_IN_LOST)
    result.pullFailure = null
  } catch (error) {
    if (!(error instanceof AccountError)) throw error
    result.pullFailure = error.message
    saveBooks(db, file, salt, books)
    return
  }
  const items = answer.items.filter(isItem)
  for (let start = 0; start < items.length; start += NOTES_A_TURN) {
    await nextTurn()
    db.transaction(() => {
      for (const item of items.slice(start, start + NOTES_A_TURN)) takeItem(run, item)
    })()
  }
  books.cursors.note = answer.cursor
  const shared = items.find(({ id }) => id === SHARED_KEY_ID)
  const wrap = parseEnvelope(shared?.ciphertext)
  if (wrap && wrap.salt !== salt) result.hasOtherKey = true
  saveBooks(db, file, salt, books, (state) => {
    const synced = { ...state, lastSyncedAt: new Date().toISOString() }
    return shared && wrap ? takeSharedWrap(synced, wrap, shared.version) : synced
  })
}

type PulledItem = { id: string; ciphertext: unknown; version: number }

function readPullAnswer(answer: unknown): { items: unknown[]; cursor: string } {
  const { items, cursor } = Object(answer)
  if (Array.isArray(items) && typeof cursor === 'string') return { items, cursor }
  throw unanswered('No items in the answer')
}

function isItem(value: unknown): value is PulledItem {
  const { id, version } = Object(value)
  return typeof id === 'string' && typeof version === 'number'
}

function takeItem(run: Run, { id, ciphertext, version }: PulledItem): void {
  if (id === SHARED_KEY_ID) return
  const { books, conflicts, master, result } = run
  const remote = openNote(ciphertext, id, master)
  if (!remote) {
    result.unreadable++
    return
  }
  result.pulled++
  if ((books.versions[keyOf(id)] ?? 0) >= version) return
  const conflict = conflicts.get(id)
  if (conflict) conflicts.set(id, { local: conflict.local, remote, remoteVersion: version })
  takeNote(run, remote, version)
}

/** Text that was not sent yet stays: the next push finds out whether it is a conflict. */
function takeNote(run: Run, remote: SyncObject, version: number): void {
  const { db, books } = run
  const local = readNote(db, remote.id)
  const hash = hashText(remote)
  if (local && hashText(local) !== hash) {
    const isSent = hashText(local) === books.texts[keyOf(remote.id)]
    if (!isSent && !local.isDeleted) {
      noteSeen(books, remote.id, version)
      return
    }
    replaceText(db, remote, { keepsOld: !isSent || local.updatedAt > remote.updatedAt })
    run.hasWritten = true
  } else if (!local) {
    applySyncedNote(db, remote)
    run.hasWritten = true
  }
  settle(books, remote.id, version, hash)
}

function replaceText(db: Database, note: SyncObject, { keepsOld }: { keepsOld: boolean }): void {
  db.transaction(() => {
    if (keepsOld) keepTextInTrash(db, note.id)
    applySyncedNote(db, note)
  })()
}

/** This computer and the service have the same text. */
function settle({ versions, texts, sent, seen }: SyncBooks, id: string, version: number, hash: string): void {
  const key = keyOf(id)
  versions[key] = version
  texts[key] = hash
  delete sent[key]
  if ((seen[key] ?? 0) <= version) delete seen[key]
}

function noteSeen({ seen }: SyncBooks, id: string, version: number): void {
  seen[keyOf(id)] = Math.max(seen[keyOf(id)] ?? 0, version)
}

/** Fails when the service doesn't answer, or was given yet another text meanwhile: the conflict stays then. */
export async function settleConflict(
  exchange: Exchange,
  conflicts: PendingConflicts,
  objectId: string,
  resolution: SyncResolution,
): Promise<void> {
  const conflict = conflicts.get(objectId)
  if (!conflict) throw new AccountError(CONFLICT_GONE)
  const { db, file, salt } = exchange
  const { local, remote, remoteVersion } = conflict
  const books = openBooks(db, file.read())
  const plan = applyResolution({ objectId, local, remoteVersion }, resolution)
  if (plan.keepLocalAs) {
    // Before the service's only copy of it is replaced.
    conflict.copyId ??= plan.keepLocalAs
    if (!readNote(db, conflict.copyId)) applySyncedNote(db, makeCopy(remote, conflict.copyId))
  }
  for (const { value, version } of plan.push) {
    const outcome = await pushChosen(exchange, conflict, value, version)
    if (outcome.status !== 'stored') {
      removeCopy(db, conflict)
      if (outcome.status === 'differs') {
        conflicts.set(objectId, { local, remote: outcome.remote, remoteVersion: outcome.version })
      } else conflicts.delete(objectId)
      throw new AccountError('你选的时候云端那份又更新了。本机这份没动；再点一次「立即同步」，看最新的两份再选。')
    }
    settle(books, objectId, outcome.version, hashText(value))
  }
  if (resolution === 'keepRemote') {
    const stored = readNote(db, objectId)
    replaceText(db, remote, { keepsOld: stored !== undefined && hashText(stored) !== hashText(remote) })
    settle(books, objectId, remoteVersion, hashText(remote))
  }
  saveBooks(db, file, salt, books)
  conflicts.delete(objectId)
}

export const CONFLICT_GONE =
  '这条冲突已经不在了（可能处理过，或应用重启过）。点一次「立即同步」，还在的冲突会重新列出来。'

/** Only a clear refusal says that the service's copy still stands. */
async function pushChosen(
  exchange: Exchange,
  conflict: PendingConflict,
  value: SyncObject,
  version: number,
): Promise<PushOutcome> {
  try {
    // The text that the user has seen and decided about.
    return await pushText(exchange, value, version, (hash) => hash === hashText(conflict.remote))
  } catch (error) {
    if (error instanceof RefusedError && error.status < 500) removeCopy(exchange.db, conflict)
    throw error
  }
}

function makeCopy(remote: SyncObject, id: string): SyncObject {
  return { ...remote, id, title: `${remote.title}（另一台设备的版本）` }
}

/** Unless the user has written on it already. */
function removeCopy(db: Database, conflict: PendingConflict): void {
  const { copyId, remote } = conflict
  if (!copyId) return
  const copy = readNote(db, copyId)
  if (copy && hashText(copy) === hashText(makeCopy(remote, copyId))) {
    deleteNote(db, copyId)
    permanentlyDeleteNotes(db, [copyId])
  }
  conflict.copyId = undefined
}

type StoredNote = SyncObject & { isDeleted: 0 | 1 }

function readNote(db: Database, id: string): StoredNote | undefined {
  return db
    .prepare<[string], StoredNote>(`
      SELECT id, title, content, content_rich AS contentRich, updated_at AS updatedAt, is_deleted AS isDeleted
      FROM notes WHERE id = ?`)
    .get(id)
}

/** Null for what doesn't open, for another note's text and for anything that is no note. */
function openNote(ciphertext: unknown, id: string, master: Buffer): SyncObject | null {
  const envelope = parseEnvelope(ciphertext)
  if (!envelope) return null
  try {
    const value = Object(decryptSyncObject(envelope, master))
    const isSound = ['title', 'content', 'updatedAt'].every((member) => typeof value[member] === 'string')
    const contentRich = typeof value.contentRich === 'string' ? value.contentRich : null
    const { title, content, updatedAt } = value
    return isSound && value.id === id ? { id, title, content, contentRich, updatedAt } : null
  } catch {
    return null
  }
}

/** Of what the sync carries of a note, without its time. */
function hashText({ title, content, contentRich }: SyncObject): string {
  return sha256(JSON.stringify([title.trim(), content, contentRich ?? null]))
}

const keyOf = (id: string) => `note:${id}`

function summarize({ local, remote }: PendingConflict): SyncConflictSummary {
  return {
    kind: 'note',
    objectId: local.id,
    localTitle: local.title,
    localUpdatedAt: local.updatedAt,
    remoteTitle: remote.title,
    remoteUpdatedAt: remote.updatedAt,
  }
}
