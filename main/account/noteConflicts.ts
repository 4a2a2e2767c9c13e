// Notes that were changed on two computers, and what the user decides about them.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import type { SyncResolution } from '../../shared/account/account'
import { applySyncedNote, deleteNote, permanentlyDeleteNotes, restoreNote } from '../notes/notes'
import { AccountError, RefusedError } from './accountClient'
import type { SyncBooks } from './accountState'
import {
  type Exchange,
  hashText,
  type PushOutcome,
  pushText,
  readNote,
  replaceText,
  type SyncObject,
} from './noteTexts'
import { keyOf, openBooks, saveBooks, settle } from './syncBooks'
import { applyResolution } from './syncCrypto'

export type PendingConflict = {
  local: SyncObject
  remote: SyncObject
  remoteVersion: number
  /** The note that holds the service's text, once the user has chosen his own or both and the answer was lost. */
  copyId?: string
}
export type PendingConflicts = Map<string, PendingConflict>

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
  // Before the service's only copy of it is replaced.
  if (plan.push.length > 0) keepRemote(db, conflict, plan.keepLocalAs)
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
    if (conflict.copyId) {
      // An earlier choice had no answer. If the service has taken this computer's text, the next sync puts the other one back.
      books.sent[keyOf(objectId)] = hashText(local)
      removeCopy(db, conflict)
    } else settle(books, objectId, remoteVersion, hashText(remote))
  }
  if (conflict.copyId) await sendCopy(exchange, books, conflict.copyId)
  saveBooks(db, file, salt, books)
  conflicts.delete(objectId)
}

/** As a note of its own. Without an `id` the user goes on with his text alone, and finds the other one in the trash. */
function keepRemote(db: Database, conflict: PendingConflict, id?: string): void {
  const copyId = conflict.copyId ?? id ?? randomUUID()
  conflict.copyId = copyId
  db.transaction(() => {
    if (!readNote(db, copyId)) applySyncedNote(db, makeCopy(conflict.remote, copyId))
    if (!id) deleteNote(db, copyId)
    // Since the last try, which had no answer, the user has chosen both.
    else if (readNote(db, copyId)?.isDeleted) restoreNote(db, copyId)
  })()
}

/** The other computers are about to replace this text, and then only this one has it. A failure waits for the next sync. */
async function sendCopy(exchange: Exchange, books: SyncBooks, id: string): Promise<void> {
  const copy = readNote(exchange.db, id)
  if (!copy || copy.isDeleted) return
  const { isDeleted: _, ...note } = copy
  try {
    const outcome = await pushText(exchange, note, 0, () => false)
    if (outcome.status === 'stored') settle(books, id, outcome.version, hashText(note))
  } catch (error) {
    if (!(error instanceof AccountError)) throw error
  }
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
