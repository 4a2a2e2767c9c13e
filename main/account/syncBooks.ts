// The books of the sync lie in the account file, the notes in the database. A restored backup or another database would
// make them lie, and old texts would replace new ones at the service. So each save puts the same new mark into both.

import { randomUUID } from 'node:crypto'
import type { Database } from 'better-sqlite3'
import { AccountError } from './accountClient'
import { type AccountState, NO_BOOKS, type StateFile, type SyncBooks } from './accountState'
import { SHARED_KEY } from './syncKeys'

/** Empty when the account file speaks of another database, or of an earlier state of this one. */
export function openBooks(db: Database, state: AccountState): SyncBooks {
  const { cursors, versions, texts, sent, seen, unopened, mark, nextMark } = structuredClone(state)
  const found = readMark(db)
  const isOfDatabase = mark === undefined || (found !== undefined && [mark, nextMark].includes(found))
  if (isOfDatabase) return { cursors, versions, texts, sent, seen, unopened }
  // The key at the service has nothing to do with the database.
  return { ...structuredClone(NO_BOOKS), versions: pickKey(versions), texts: pickKey(texts) }
}

/** `salt` is that of the key in use: once the user has left the account or its key, nothing is written any more. */
export function saveBooks(
  db: Database,
  file: StateFile,
  salt: string,
  books: SyncBooks,
  change: (state: AccountState) => AccountState = (state) => state,
): void {
  const nextMark = randomUUID()
  function edit(changeState: (state: AccountState) => AccountState) {
    file.change((state) => {
      if (state.wraps?.salt !== salt) throw new AccountError('同步已经停下：账号或钥匙刚刚换过。笔记都在这台电脑上。')
      return changeState(state)
    })
  }
  // A kill after any of the three leaves books that fit the database, if older ones. Those of another must not get its mark.
  edit((state) => ({ ...state, ...openBooks(db, state), nextMark }))
  writeMark(db, nextMark)
  edit((state) => change({ ...state, ...books, mark: nextMark, nextMark: undefined }))
}

/** This computer and the service have the same text. */
export function settle(
  { versions, texts, sent, seen, unopened }: SyncBooks,
  id: string,
  version: number,
  hash: string,
): void {
  const key = keyOf(id)
  versions[key] = version
  texts[key] = hash
  delete sent[key]
  delete unopened[key]
  if ((seen[key] ?? 0) <= version) delete seen[key]
}

export function noteSeen({ seen }: SyncBooks, id: string, version: number): void {
  seen[keyOf(id)] = Math.max(seen[keyOf(id)] ?? 0, version)
}

export const keyOf = (id: string) => `note:${id}`

function pickKey<Value>(entries: Record<string, Value>): Record<string, Value> {
  const value = entries[SHARED_KEY]
  return value === undefined ? {} : { [SHARED_KEY]: value }
}

function readMark(db: Database): string | undefined {
  return db.prepare<[], string>('SELECT mark FROM note_sync').pluck().get()
}

function writeMark(db: Database, mark: string): void {
  db.prepare('INSERT INTO note_sync VALUES (1, ?) ON CONFLICT DO UPDATE SET mark = excluded.mark').run(mark)
}
