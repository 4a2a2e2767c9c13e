// One sync at a time: a second call joins the running one, and a choice about a conflict waits for its end.

import type { Database } from 'better-sqlite3'
import { SYNC_RESOLUTIONS, type SyncResolution, type SyncResult } from '../../shared/account/account'
import { pushEventToAll } from '../base/appWindows'
import { asUserError } from '../base/userMessages'
import { track } from '../statistics/telemetry'
import { AccountError, callApi, UnansweredError } from './accountClient'
import { held, readState, stateFile } from './accountState'
import { CONFLICT_GONE, type PendingConflicts, settleConflict } from './noteConflicts'
import { exchangeNotes, NOTHING_DONE } from './noteExchange'
import type { Exchange } from './noteTexts'
import { shareRecoveryWrap } from './syncKeys'

/** What the last sync found, until the next one begins. A restored database has others. */
let pending: { db?: Database; conflicts: PendingConflicts } = { conflicts: new Map() }
let running: Promise<SyncResult> | null = null
/**
 * The end of the queue that syncs and choices share. It never rejects, see inTurn.
 */
let lastTurn: Promise<unknown> = Promise.resolve()

export async function syncNow(db: Database): Promise<SyncResult> {
  const exchange = readState().syncEnabled && openExchange(db)
  if (!exchange) throw new AccountError('同步还没有开启，或者需要先用口令解锁一次。')
  // Nothing is awaited before this assignment, so two calls in a row can't both start a run. A
  // failed run clears it too, and the next call starts afresh.
  running ??= inTurn(() => runSync(exchange)).finally(() => {
    running = null
  })
  return running
}

async function runSync(exchange: Exchange): Promise<SyncResult> {
  // Emptied without a db, so that after a failed sync a choice is refused instead of working on
  // old conflicts.
  pending = { conflicts: new Map() }
  let silence: string | null = null
  try {
    // False means the service holds another key: no note is sent or fetched.
    if (!(await shareRecoveryWrap())) return { ...NOTHING_DONE, hasOtherKey: true }
  } catch (error) {
    if (!(error instanceof AccountError)) throw error
    // After a refusal the notes have their own tries, and their own words.
    if (error instanceof UnansweredError) silence = error.message
  }
  const { result, conflicts, hasWritten } = await exchangeNotes(exchange, silence).catch((error) => {
    throw asUserError(error, '同步没有做完，笔记都还在。再点一次「立即同步」。')
  })
  pending = { db: exchange.db, conflicts }
  if (hasWritten) pushEventToAll('onDataChanged')
  if (result.pushed > 0) track('sync_push', { kind: 'note' })
  if (result.pulled > 0) track('sync_pull', { kind: 'note' })
  return result
}

export async function resolveSyncConflict(db: Database, objectId: string, resolution: SyncResolution): Promise<void> {
  if (!SYNC_RESOLUTIONS.includes(resolution)) throw new Error('这条冲突没有处理：选择无效。刷新设置页后重试。')
  await inTurn(async () => {
    const exchange = openExchange(db)
    // Checked inside the turn, because a sync that was still running may have replaced pending in
    // the meantime.
    if (!exchange || pending.db !== db) throw new AccountError(CONFLICT_GONE)
    await settleConflict(exchange, pending.conflicts, objectId, resolution)
    pushEventToAll('onDataChanged')
  })
}

/** Null without the key. */
function openExchange(db: Database): Exchange | null {
  const { wraps } = readState()
  const { masterKey, signIn } = held
  if (!masterKey || !wraps) return null
  // The signal belongs to the sign-in of this moment, so an exchange can't carry on under a later
  // one.
  return { db, file: stateFile, master: masterKey, salt: wraps.salt, callApi, signal: signIn.signal }
}

function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
  const turn = lastTurn.then(work)
  // The caller gets the failure through turn. The queue keeps a version with the error swallowed,
  // or one failed sync would block all later work.
  lastTurn = turn.catch(() => {})
  return turn
}
