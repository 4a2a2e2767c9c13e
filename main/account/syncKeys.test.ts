// The keys of the note sync: what opens them, what no longer does, and how a second computer gets them.

import type { Database } from 'better-sqlite3'
import { app } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { asRecord } from '../../shared/base/asRecord'
import { makeTestFolder } from '../base/testFolder'
import { openTestDatabase } from '../database/testDatabase'
import { createNote, listAllNotes } from '../notes/notes'
import { login, logout } from './account'
import { endSignIn, held, readState, stateFile } from './accountState'
import { syncNow } from './noteSync'
import {
  confirmSyncEnabled,
  findSharedSyncKey,
  joinSync,
  prepareSync,
  regenerateRecoveryCode,
  SHARED_KEY_ID,
  unlockSync,
} from './syncKeys'
import { TestService } from './testService'

// At its real cost a password takes seconds on a busy machine.
vi.mock('node:crypto', async (importOriginal) => {
  const crypto = await importOriginal<typeof import('node:crypto')>()
  const scrypt = (...[password, salt, length, options, callback]: Parameters<typeof crypto.scrypt>) =>
    crypto.scrypt(password, salt, length, { ...options, N: 1024 }, callback)
  return { ...crypto, scrypt }
})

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

test('password and recovery code open the key after a start, and a new code takes over once it is noted and sent', async () => {
  await expect(unlockSync({ password: PASSWORD })).rejects.toThrow('这台电脑上还没有开启过同步。')
  await expect(confirmSyncEnabled('')).rejects.toThrow('同步还没有准备好')
  await expect(prepareSync('1234567')).rejects.toThrow('同步口令至少 8 位')
  const dropped = await prepareSync(PASSWORD)
  const first = await prepareSync(PASSWORD)
  // Two windows: the user would have noted one that opens nothing.
  await expect(confirmSyncEnabled(dropped)).rejects.toThrow('这一串没有启用')
  await confirmSyncEnabled(first)
  const { masterKey } = held
  logout()
  expect(held.masterKey).toBeNull()

  await expect(unlockSync({ password: PASSWORD.trim() })).rejects.toThrow(WRONG_PASSWORD)
  await expect(unlockSync({ recoveryCode: dropped })).rejects.toThrow(WRONG_CODE)
  await unlockSync({ recoveryCode: first.toLowerCase() })
  expect(held.masterKey).toEqual(masterKey)
  await expect(regenerateRecoveryCode('wrong password')).rejects.toThrow(WRONG_PASSWORD)
  await unlockSync({ recoveryCode: first })
  await login('13800138000', '123456')
  const second = await regenerateRecoveryCode(PASSWORD)
  for (const fault of ['dropped', 'lost'] as const) {
    service.fault = ({ path }) => (path.endsWith(SHARED_KEY_ID) ? fault : undefined)
    await expect(confirmSyncEnabled(second)).rejects.toThrow('旧的那串继续有效')
    await unlockSync({ recoveryCode: first })
  }
  service.fault = () => undefined
  await expect(confirmSyncEnabled(first)).rejects.toThrow('这一串没有启用')
  await confirmSyncEnabled(second)
  await expect(unlockSync({ recoveryCode: first })).rejects.toThrow(WRONG_CODE)
  await unlockSync({ recoveryCode: second })
  expect(held.masterKey).toEqual(masterKey)

  stateFile.change((state) => ({ ...state, wraps: state.wraps && { ...state.wraps, kdf: 'argon2id' } }))
  await expect(unlockSync({ password: PASSWORD })).rejects.toThrow('这份数据用的是 argon2id 派生的密钥')
  await unlockSync({ recoveryCode: second })
})

test('a second computer opens the notes with the newest recovery code and a password of its own', async () => {
  expect(await findSharedSyncKey()).toBe(false)
  await startSync(openTestDatabase())
  const old = await renewCode()
  const code = await renewCode()
  // Never noted: the one before stays the valid one, also where the service has taken it in without an answer.
  const unnoted = await regenerateRecoveryCode(PASSWORD)
  service.fault = ({ body }) => (asRecord(body).ciphertext ? 'lost' : undefined)
  await expect(confirmSyncEnabled(unnoted)).rejects.toThrow('新恢复码还没有生效')
  service.fault = () => undefined
  await syncNow(openTestDatabase())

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

test('the service can neither void the newest recovery code nor bring an older one back', async () => {
  const db = openTestDatabase()
  await startSync(db)
  const readShared = () => service.notes.get(SHARED_KEY_ID)?.ciphertext ?? ''
  const old = readShared()
  const code = await renewCode()
  const newest = readShared()
  await syncNow(db)

  const [note = ''] = [...service.notes.keys()].filter((id) => id !== SHARED_KEY_ID)
  const forged = [service.notes.get(note)?.ciphertext ?? '', old, JSON.stringify({ ...JSON.parse(old), count: 99 })]
  for (const ciphertext of forged) {
    service.put(`/${SHARED_KEY_ID}`, { ciphertext, version: service.notes.get(SHARED_KEY_ID)?.version ?? 0 })
    await syncNow(db)
    await unlockSync({ recoveryCode: code })
    await syncNow(db)
    expect(JSON.parse(readShared()).data).toBe(JSON.parse(newest).data)
  }

  // On the other computer the code is taken over as before.
  const firstHome = app.getPath('home')
  const other = await startComputer()
  const otherHome = app.getPath('home')
  await joinSync(code, PASSWORD)
  await syncNow(other)
  let newer = await renewCode()
  app.setPath('home', firstHome)
  await syncNow(db)
  await unlockSync({ recoveryCode: newer })
  await expect(unlockSync({ recoveryCode: code })).rejects.toThrow(WRONG_CODE)

  // Also when this one has tried to make a code of its own before, and had no answer.
  for (const fault of ['dropped', 'lost'] as const) {
    service.fault = ({ body }) => (asRecord(body).ciphertext ? fault : undefined)
    await expect(renewCode()).rejects.toThrow('旧的那串继续有效')
    service.fault = () => undefined
    app.setPath('home', otherHome)
    newer = await renewCode()
    app.setPath('home', firstHome)
    await syncNow(db)
    await unlockSync({ recoveryCode: newer })
  }
})

test('who has no code starts anew, and the first computer is told instead of mixing two keys', async () => {
  const db = openTestDatabase()
  await startSync(db)
  const firstHome = app.getPath('home')
  const firstKey = held.masterKey

  const other = await startComputer()
  expect(await findSharedSyncKey()).toBe(true)
  const code = await prepareSync('a new beginning')
  await confirmSyncEnabled(code)
  createNote(other, { title: '定金', content: '', tags: [], articleIds: [] })
  expect(await syncNow(other)).toMatchObject({ pushed: 1, hasOtherKey: false })

  app.setPath('home', firstHome)
  held.masterKey = firstKey
  endSignIn()
  // Its next code would put the old key in the place of the new one.
  await expect(renewCode()).rejects.toThrow(
    '旧的那串继续有效。两串都先留着，稍后再点一次。（云端的笔记换了一把钥匙。）',
  )
  expect(await syncNow(db)).toMatchObject({ unreadable: 1, hasOtherKey: true })
  createNote(db, { title: '违约金', content: '', tags: [], articleIds: [] })
  expect(await syncNow(db)).toMatchObject({ pushed: 0, hasOtherKey: true })
  await joinSync(code, PASSWORD)
  expect(await syncNow(db)).toMatchObject({ pushed: 2, hasOtherKey: false, conflicts: [] })
  expect(listAllNotes(db)).toHaveLength(3)
})

test('who takes both computers to a new phone number, and one back again, finds all notes in each account', async () => {
  const one = openTestDatabase()
  await startSync(one)
  const code = await renewCode()
  const firstHome = app.getPath('home')
  const other = await startComputer()
  const otherHome = app.getPath('home')
  await joinSync(code, PASSWORD)
  await syncNow(other)
  const addNote = (db: Database, title: string) => createNote(db, { title, content: '', tags: [], articleIds: [] })
  // Only the old account has it from here.
  addNote(other, '定金')
  await syncNow(other)

  const newAccount = new TestService()
  const [oldAddress, newAddress] = [process.env.KESTRANE_API_BASE, await newAccount.listen()]
  async function signIn(home: string, address?: string) {
    app.setPath('home', home)
    logout()
    vi.stubEnv('KESTRANE_API_BASE', address)
    await login('13900139000', '123456')
    await unlockSync({ password: PASSWORD })
  }
  await signIn(firstHome, newAddress)
  addNote(one, '违约金')
  await syncNow(one)
  const newest = await renewCode()
  await signIn(otherHome, newAddress)
  expect(await syncNow(other)).toMatchObject({ pushed: 1, conflicts: [] })
  expect(listAllNotes(other)).toHaveLength(3)
  await unlockSync({ recoveryCode: newest })
  await signIn(otherHome, oldAddress)
  expect(await syncNow(other)).toMatchObject({ pushed: 1, conflicts: [] })
  expect([service, newAccount].map(({ notes }) => notes.size)).toEqual([4, 4])
})

async function renewCode(): Promise<string> {
  const code = await regenerateRecoveryCode(PASSWORD)
  await confirmSyncEnabled(code)
  return code
}

/** With one note. */
async function startSync(db: Database): Promise<void> {
  await confirmSyncEnabled(await prepareSync(PASSWORD))
  createNote(db, { title: '押金', content: '', tags: [], articleIds: [] })
  expect(await syncNow(db)).toMatchObject({ pushed: 1 })
}
