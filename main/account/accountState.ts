// What this computer knows of the account: a small file in the home folder, and what is kept only while the program runs.
// The phone number, the sync password, the recovery code and the master key are never written.

import path from 'node:path'
import { app } from 'electron'
import { asRecord } from '../../shared/base/asRecord'
import { lockSecret, unlockSecret } from '../base/secrets'
import { type SettingsFile, settingsFile } from '../base/settingsFile'
import { asUserError } from '../base/userMessages'
import type { SyncKeyWraps } from './syncCrypto'

export type AccountState = {
  /** Empty when signed out. */
  refresh: string
  deviceId: string
  syncEnabled: boolean
  /** When all notes were last the same here and at the service. */
  lastSyncedAt: string | null
  cursors: { note?: string }
  /** The service's version of each object that this computer holds, by "note:" and the id. */
  versions: Record<string, number>
  wraps?: SyncKeyWraps

  /** Hashes, by the keys of `versions`: the text on which this computer and the service last agreed. */
  texts: Record<string, string>
  /** Texts that were sent without an answer: the service may have them. */
  sent: Record<string, string>
  /** Newer versions at the service that this computer has yet to take in. */
  seen: Record<string, number>
  /** Versions at the service that don't open with this computer's key: they are told of until they do. */
  unopened: Record<string, number>
  /** The database that `cursors`, `versions` and the hashes speak of bears this mark, or the next one. */
  mark?: string
  nextMark?: string
  /** The salt of a key that the user gave up: what it locked may be replaced. */
  givenUpSalt?: string
  /** The master key under a new recovery code that was sent without an answer: the service may have it, but the old code is
   *  still the valid one. */
  unansweredCode?: string
  /** Since the last sign-in nobody has looked whose key lies at the service: it may be another account. */
  isKeyUnchecked?: boolean
}

/** As if nothing had ever been synced. */
export const NO_BOOKS = { cursors: {}, versions: {}, texts: {}, sent: {}, seen: {}, unopened: {} }

export const EMPTY_STATE: AccountState = {
  refresh: '',
  deviceId: '',
  syncEnabled: false,
  lastSyncedAt: null,
  ...NO_BOOKS,
}

/** What this computer knows of each note at the service. */
export type SyncBooks = Pick<AccountState, keyof typeof NO_BOOKS>

export type StateFile = Pick<SettingsFile<AccountState>, 'read' | 'change'>

/** Refresh tokens that can't be locked here, by device. They are gone with the program. */
const sessionTokens = new Map<string, string>()

/** Its refresh token is locked. */
const file = settingsFile('account.json', overEmptyState, {
  indent: 2,
  folder: () => path.join(app.getPath('home'), '.kestrane'),
})

export const stateFile: StateFile = {
  read: () => unlockToken(file.read()),
  change(edit) {
    try {
      return unlockToken(file.change((stored) => lockToken(edit(unlockToken(stored)))))
    } catch (error) {
      throw asUserError(error, '账号的状态没能写进这台电脑。检查磁盘空间后再试一次；笔记不受影响。')
    }
  },
}

function unlockToken(stored: AccountState): AccountState {
  // An earlier version stored it as it came.
  const refresh = /^(?:enc|plain):/.test(stored.refresh) ? unlockSecret(stored.refresh) : stored.refresh
  return { ...stored, refresh: refresh || (sessionTokens.get(stored.deviceId) ?? '') }
}

function lockToken(state: AccountState): AccountState {
  const refresh = lockSecret(state.refresh)
  if (refresh === undefined) sessionTokens.set(state.deviceId, state.refresh)
  return { ...state, refresh: refresh ?? '' }
}

/** A file that can't be read counts as signed out; it is never written over. */
export function readState(): AccountState {
  try {
    return stateFile.read()
  } catch (error) {
    console.error('The account file could not be read:', error)
    return EMPTY_STATE
  }
}

function overEmptyState(stored: unknown): AccountState {
  return { ...EMPTY_STATE, ...asRecord(stored) }
}

/** Gone when the program ends. */
export const held: {
  /** Empty when there is none. */
  accessToken: string
  masterKey: Buffer | null
  /** Aborted when the sign-in ends: what still runs for it must stop. */
  signIn: AbortController
} = { accessToken: '', masterKey: null, signIn: new AbortController() }

export function endSignIn(): void {
  held.accessToken = ''
  held.signIn.abort()
  held.signIn = new AbortController()
}
