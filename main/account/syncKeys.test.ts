// The keys of the note sync: what opens them, what no longer does, and how a second computer gets them.

import type { Database } from 'better-sqlite3'
import { app } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { makeTestFolder } from '../base/testFolder'
import { openTestDatabase } from '../database/testDatabase'
import { createNote, listAllNotes } from '../notes/notes'
import { login, logout } from './account'
import { endSignIn, held, readState, stateFile } from './accountState'
import { syncNow } from './noteSync'
import { decryptSyncObject, encryptSyncObject, normalizeRecoveryCode } from './syncCrypto'
import {
  confirmSyncEnabled,
  findSharedSyncKey,
  joinSync,
  prepareSync,
  regenerateRecoveryCode,
  unlockSync,
} from './syncKeys'
import { TestService } from './testService'

let service: TestService

beforeEach(async () => {
  service = new TestService()
  vi.stubEnv('KESTRANE_API_BASE', await service.listen())
  await startComputer()
})

/** Another computer of the same user: nothing of this one is there. */
async function startComputer() {
  const home = makeTestFolder()
  app.setPath('home', home)
  app.setPath('userData', home)
  endSignIn()
  held.masterKey = null
  await login('13800138000', '123456')
  return openTestDatabase()
}

const PASSWORD = ' 口令 两端有空格 '
const WRONG_PASSWORD = '口令不对，这份同步数据没有打开。核对口令，或用恢复码。'
const WRONG_CODE = '恢复码不对，这份同步数据没有打开。核对抄下来的那一串字符。'

test('a recovery code is read however it was typed', () => {
  const code = 'KESTRANE-ABCD-EFGH-2345-6789-WXYZ'
  for (const typed of [code, 'abcd efgh 2345 6789 wxyz', `  ${code.toLowerCase().replaceAll('-', ' ')}。`]) {
    expect(normalizeRecoveryCode(typed)).toBe(code)
  }
  for (const typed of ['', code.slice(0, -1), `${code}A`])
    expect(() => normalizeRecoveryCode(typed)).toThrow('5 组 4 位')
})

test('an envelope opens only whole', () => {
  const key = Buffer.alloc(32, 1)
  const envelope = encryptSyncObject({ title: '笔记' }, key, 'salt')
  expect(decryptSyncObject(envelope, key)).toEqual({ title: '笔记' })
  expect(encryptSyncObject({ title: '笔记' }, key, 'salt').data).not.toBe(envelope.data)
  // Four bytes of a tag could be guessed.
  const cutTag = Buffer.from(envelope.tag, 'base64').subarray(0, 4).toString('base64')
  const changes = [{ tag: cutTag }, { iv: envelope.tag }, { data: `AAAA${envelope.data.slice(4)}` }]
  for (const change of changes) expect(() => decryptSyncObject({ ...envelope, ...change }, key)).toThrow()
})

test('password and recovery code open the key after a start, and a new code voids the old one', async () => {
  await expect(unlockSync({ password: PASSWORD })).rejects.toThrow('这台电脑上还没有开启过同步。')
  await expect(confirmSyncEnabled()).rejects.toThrow('同步还没有准备好')
  await expect(prepareSync('1234567')).rejects.toThrow('同步口令至少 8 位')
  const dropped = await prepareSync(PASSWORD)
  const first = await prepareSync(PASSWORD)
  await confirmSyncEnabled()
  const { masterKey } = held
  logout()
  expect(held.masterKey).toBeNull()

  await expect(unlockSync({ password: PASSWORD.trim() })).rejects.toThrow(WRONG_PASSWORD)
  await expect(unlockSync({ recoveryCode: dropped })).rejects.toThrow(WRONG_CODE)
  await unlockSync({ recoveryCode: first.toLowerCase() })
  expect(held.masterKey).toEqual(masterKey)
  await expect(regenerateRecoveryCode('wrong password')).rejects.toThrow(WRONG_PASSWORD)
  await unlockSync({ recoveryCode: first })
  const second = await regenerateRecoveryCode(PASSWORD)
  await expect(unlockSync({ recoveryCode: first })).rejects.toThrow(WRONG_CODE)
  await unlockSync({ recoveryCode: second })
  expect(held.masterKey).toEqual(masterKey)

  stateFile.change((state) => ({ ...state, wraps: state.wraps && { ...state.wraps, kdf: 'argon2id' } }))
  await expect(unlockSync({ password: PASSWORD })).rejects.toThrow('这份数据用的是 argon2id 派生的密钥')
  await unlockSync({ recoveryCode: second })
})

test('a second computer opens the notes with the newest recovery code and a password of its own', async () => {
  expect(await findSharedSyncKey()).toBe(false)
  await prepareSync(PASSWORD)
  await startSync(openTestDatabase())
  const old = await regenerateRecoveryCode(PASSWORD)
  const code = await regenerateRecoveryCode(PASSWORD)

  const db = await startComputer()
  expect(await findSharedSyncKey()).toBe(true)
  await expect(joinSync(old, 'another password')).rejects.toThrow(WRONG_CODE)
  await joinSync(code, 'another password')
  expect(await syncNow(db)).toMatchObject({ pulled: 1, unreadable: 0 })
  expect(listAllNotes(db)).toMatchObject([{ title: '押金' }])
  const masterKey = held.masterKey?.toString('base64') ?? ''
  held.masterKey = null
  await unlockSync({ password: 'another password' })
  expect(readState().syncEnabled).toBe(true)
  // Neither the key nor what opens it is ever sent.
  const sent = JSON.stringify(service.log)
  for (const secret of [PASSWORD, code, masterKey]) expect(sent).not.toContain(secret)
})

test('who has no code starts anew, and the first computer is told instead of mixing two keys', async () => {
  const db = openTestDatabase()
  await prepareSync(PASSWORD)
  await startSync(db)
  const firstHome = app.getPath('home')
  const firstKey = held.masterKey

  const other = await startComputer()
  expect(await findSharedSyncKey()).toBe(true)
  const code = await prepareSync('a new beginning')
  await confirmSyncEnabled()
  createNote(other, { title: '定金', content: '', tags: [], articleIds: [] })
  expect(await syncNow(other)).toMatchObject({ pushed: 1, hasOtherKey: false })

  app.setPath('home', firstHome)
  held.masterKey = firstKey
  endSignIn()
  expect(await syncNow(db)).toMatchObject({ unreadable: 1, hasOtherKey: true })
  createNote(db, { title: '违约金', content: '', tags: [], articleIds: [] })
  expect(await syncNow(db)).toMatchObject({ pushed: 0, hasOtherKey: true })
  await joinSync(code, PASSWORD)
  expect(await syncNow(db)).toMatchObject({ pushed: 2, hasOtherKey: false, conflicts: [] })
  expect(listAllNotes(db)).toHaveLength(3)
})

/** With one note. */
async function startSync(db: Database): Promise<void> {
  await confirmSyncEnabled()
  createNote(db, { title: '押金', content: '', tags: [], articleIds: [] })
  expect(await syncNow(db)).toMatchObject({ pushed: 1 })
}
