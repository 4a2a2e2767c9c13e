/*
 * Cuts a save off between its two writes to the account file, using an in-memory state file that
 * throws once its allowance of writes is used up.
 */
import { expect, test } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import { type AccountState, EMPTY_STATE, NO_BOOKS, type StateFile } from './accountState'
import { openBooks, saveBooks } from './syncBooks'
import type { SyncKeyWraps } from './syncCrypto'

test('a kill in the first sync after a restore leaves no books of the library before', () => {
  let state: AccountState = { ...EMPTY_STATE, wraps: { salt: 'salt' } as SyncKeyWraps }
  let writesLeft = Number.POSITIVE_INFINITY
  const file: StateFile = {
    read: () => state,
    change(edit) {
      if (writesLeft-- === 0) throw new Error('killed')
      state = edit(state)
      return state
    },
  }
  saveBooks(openTestDatabase(), file, 'salt', { ...NO_BOOKS, texts: { 'note:1': 'newer text' } })
  const restored = openTestDatabase()
  // One write passes: the first edit finds no matching mark in this database, so it empties the
  // books and stores `nextMark`. The mark then reaches the database, and the second edit throws.
  writesLeft = 1
  expect(() => saveBooks(restored, file, 'salt', structuredClone(NO_BOOKS))).toThrow('killed')
  // With them the old text would pass for an edit of the newer one, and replace it everywhere.
  expect(openBooks(restored, state).texts).toEqual({})
})
