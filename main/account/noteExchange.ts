// How the notes of this computer and those at the service come together. Nothing is ever merged, and no text is replaced
// that exists nowhere else: it stays as a copy in the trash, or the user is asked.

import type { SyncConflictSummary, SyncResult } from '../../shared/account/account'
import { asRecord } from '../../shared/base/asRecord'
import { nextTurn } from '../base/pause'
import { applySyncedNote } from '../notes/notes'
import { AccountError, RefusedError, SIGN_IN_LOST, SignInLostError, UnansweredError, unanswered } from './accountClient'
import type { SyncBooks } from './accountState'
import type { PendingConflict, PendingConflicts } from './noteConflicts'
import { type Exchange, hashText, openNote, pushText, readNote, replaceText, type SyncObject } from './noteTexts'
import { keyOf, noteSeen, openBooks, saveBooks, settle } from './syncBooks'
import { parseEnvelope } from './syncCrypto'
import { SHARED_KEY_ID, takeSharedWrap } from './syncKeys'

type Run = Exchange & {
  books: SyncBooks
  conflicts: PendingConflicts
  result: SyncResult
  hasWritten: boolean
  /** Once a request went unanswered, why: each further one could take as long, so the run asks for nothing more. */
  silence: string | null
}

/** Refused as overloaded this many times in a row, no further note is sent. */
const MAX_OVERLOADED = 3
/** So that a kill in a long first sync costs little. */
const SAVE_INTERVAL_MS = 10_000
/** Notes that are written in one go: the windows' requests come in between. */
const NOTES_A_TURN = 25

/** Fails only when the database or the account file can't be written. With a `silence` it counts what waits to be sent. */
export async function exchangeNotes(
  exchange: Exchange,
  silence: string | null = null,
): Promise<{ result: SyncResult; conflicts: PendingConflicts; hasWritten: boolean }> {
  const books = openBooks(exchange.db, exchange.file.read())
  const run: Run = { ...exchange, books, conflicts: new Map(), result: { ...NOTHING_DONE }, hasWritten: false, silence }
  // What the service holds already needn't be sent to learn it. And a note that it never answers may end every run.
  const pullsFirst = !books.cursors.note || Object.keys(books.sent).length > 0
  if (pullsFirst) await pullNotes(run)
  const hasPulled = pullsFirst && run.result.pullFailure === null
  await pushNotes(run)
  if (run.silence && hasPulled) saveBooks(exchange.db, exchange.file, exchange.salt, books)
  else await pullNotes(run, { isLast: true })
  const { conflicts, hasWritten, result } = run
  const unreadable = result.unreadable + Object.keys(books.unopened).length
  return {
    result: { ...result, unreadable, conflicts: [...conflicts.values()].map((conflict) => summarize(conflict, books)) },
    conflicts,
    hasWritten,
  }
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
  // One that the service never answers must not hold up the others for ever.
  const isUnanswered = (id: string) => Number(keyOf(id) in books.sent)
  ids.sort((one, other) => isUnanswered(one) - isUnanswered(other))
  let overloadedCount = 0
  let isEnded = false
  let savedAt = Date.now()
  for (const [index, id] of ids.entries()) {
    if (index % NOTES_A_TURN === 0) await nextTurn()
    // As it is now: the user goes on writing.
    const note = readNote(db, id)
    if (!note || note.isDeleted || !hasNews(books, note)) continue
    if (run.silence || isEnded || signal.aborted) {
      result.failed++
      continue
    }
    try {
      if (!(await pushNote(run, note))) result.failed++
      overloadedCount = 0
    } catch (error) {
      if (!(error instanceof AccountError)) throw error
      result.failed++
      // The service may have it all the same.
      books.sent[keyOf(id)] = hashText(note)
      if (error instanceof UnansweredError) run.silence = error.message
      overloadedCount = isOverloaded(error) ? overloadedCount + 1 : 0
      isEnded = isSignedOut(error) || overloadedCount === MAX_OVERLOADED
    }
    if (Date.now() - savedAt > SAVE_INTERVAL_MS) {
      saveBooks(db, run.file, run.salt, books)
      savedAt = Date.now()
    }
  }
}

function isOverloaded(error: AccountError): boolean {
  return error instanceof RefusedError && (error.status >= 500 || error.status === 429)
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

async function pullNotes(run: Run, { isLast = false } = {}): Promise<void> {
  const { books, callApi, conflicts, db, file, result, salt, signal } = run
  let answer: { items: unknown[]; cursor: string }
  try {
    if (run.silence) throw new UnansweredError(run.silence)
    const path = `/v1/sync/note?since=${encodeURIComponent(books.cursors.note ?? '')}`
    answer = readPullAnswer(await callApi(path, { isLong: true }))
    // Whoever has signed in meanwhile may have another account.
    if (signal.aborted) throw new SignInLostError(SIGN_IN_LOST)
    result.pullFailure = null
  } catch (error) {
    if (!(error instanceof AccountError)) throw error
    result.pullFailure = error.message
    if (error instanceof UnansweredError) run.silence = error.message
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
    // The settings go on showing this time when they no longer tell what stayed behind.
    const isComplete = isLast && result.failed === 0 && conflicts.size === 0
    const synced = isComplete ? { ...state, lastSyncedAt: new Date().toISOString() } : state
    return shared && wrap ? takeSharedWrap(synced, wrap, shared.version, run.master) : synced
  })
}

type PulledItem = { id: string; ciphertext: unknown; version: number }

function readPullAnswer(answer: unknown): { items: unknown[]; cursor: string } {
  const { items, cursor } = asRecord(answer)
  if (Array.isArray(items) && typeof cursor === 'string') return { items, cursor }
  throw unanswered('No items in the answer')
}

function isItem(value: unknown): value is PulledItem {
  const { id, version } = asRecord(value)
  return typeof id === 'string' && typeof version === 'number'
}

function takeItem(run: Run, { id, ciphertext, version }: PulledItem): void {
  if (id === SHARED_KEY_ID) return
  const { books, conflicts, file, master, result } = run
  const remote = openNote(ciphertext, id, master)
  if (!remote) {
    // What the user gave up with its key needs no second word.
    const { givenUpSalt } = file.read()
    if (givenUpSalt && parseEnvelope(ciphertext)?.salt === givenUpSalt) result.unreadable++
    else books.unopened[keyOf(id)] = version
    return
  }
  delete books.unopened[keyOf(id)]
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

function summarize({ local, remote }: PendingConflict, { texts }: SyncBooks): SyncConflictSummary {
  return {
    hasSharedVersion: keyOf(local.id) in texts,
    kind: 'note',
    objectId: local.id,
    localTitle: local.title,
    localContent: local.content,
    localUpdatedAt: local.updatedAt,
    remoteTitle: remote.title,
    remoteContent: remote.content,
    remoteUpdatedAt: remote.updatedAt,
  }
}
