// A sync with a service that plays tricks, and what the user may do while it runs.

import { randomBytes } from 'node:crypto'
import BetterSqlite3, { type Database } from 'better-sqlite3'
import { app } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { makeTestFolder } from '../base/testFolder'
import { openTestDatabase } from '../database/testDatabase'
import { createNote, listAllNotes, listDeletedNotes, updateNote } from '../notes/notes'
import { login, logout, requestDeletion } from './account'
import { EMPTY_STATE, endSignIn, held, readState, stateFile } from './accountState'
import { resolveSyncConflict, syncNow } from './noteSync'
import { encryptSyncObject, wrapWithRecoveryCode } from './syncCrypto'
import { TestService } from './testService'

const master = randomBytes(32)
const salt = randomBytes(16).toString('base64')
/**
 * One wrap fills both places in the state below. The master key is put into held by hand, so no
 * test has to unlock with a password first.
 */
const byRecovery = wrapWithRecoveryCode(master, 'AAAABBBBCCCCDDDDEEEE', salt)

let service: TestService
let db: Database

beforeEach(async () => {
  const home = makeTestFolder()
  app.setPath('home', home)
  app.setPath('userData', home)
  service = new TestService()
  vi.stubEnv('KESTRANE_API_BASE', await service.listen())
  endSignIn()
  await login('13800138000', '123456')
  const wraps = { salt, kdf: 'scrypt', byPassword: byRecovery, byRecovery }
  // syncNow refuses unless syncEnabled, the wraps and the held key are all there, so the three are
  // set here rather than by going through the setup.
  stateFile.change((state) => ({ ...state, syncEnabled: true, wraps }))
  held.masterKey = master
  db = openTestDatabase()
})

const addNote = (title: string) => createNote(db, { title, content: title, tags: [], articleIds: [] }).id
/**
 * Sealed with the same key and salt as this computer's, so that it opens here like a note written
 * on another device.
 */
const seal = (value: unknown) => JSON.stringify(encryptSyncObject(value, master, salt))
/**
 * Uploads of keys are PUTs too and are left out by their path. The count runs on over all syncs of
 * a test until the log is emptied.
 */
const countPushes = () => service.log.filter(({ method, path }) => method === 'PUT' && !path.includes('key')).length
const titles = () => listAllNotes(db).map(({ title }) => title)

test('only what changed is sent, and a locked or offline sync changes nothing', async () => {
  const ids = ['甲', '乙', '丙'].map(addNote)
  expect(await syncNow(db)).toMatchObject({ pushed: 3, failed: 0, pullFailure: null })
  updateNote(db, ids[0] ?? '', { title: '甲', content: '改', tags: [], articleIds: [] })
  expect(await syncNow(db)).toMatchObject({ pushed: 1 })
  // Three first uploads and one for the edit. The other two notes still match the hash kept in the
  // books and are skipped without a request.
  expect(countPushes()).toBe(4)

  for (let index = 0; index < 6; index++) addNote(`新 ${index}`)
  const before = readState()
  service.log.length = 0
  let requests = 0
  service.fault = ({ method, path }) => {
    if (method === 'PUT' && !path.includes('key')) requests++
    return 'dropped'
  }
  const result = await syncNow(db)
  // The first note goes unanswered and sets the silence. The other five are counted as failed
  // without being sent, 1 + 5 = 6, and the closing pull fails with the same message.
  expect(result).toMatchObject({ pushed: 0, pulled: 0, failed: 6, pullFailure: expect.stringContaining('连不上服务') })
  // A dead network isn't asked again in this run.
  expect(requests).toBe(1)
  const { versions, cursors, lastSyncedAt } = before
  // Only these three are compared: the hash of the unanswered note is added to sent, since the
  // service may have stored it.
  expect(readState()).toMatchObject({ versions, cursors, lastSyncedAt })

  held.masterKey = null
  await expect(syncNow(db)).rejects.toThrow('同步还没有开启，或者需要先用口令解锁一次。')
})

test('the time of the last sync is that of a whole one, and whoever was signed out elsewhere is told so', async () => {
  await syncNow(db)
  const { lastSyncedAt } = readState()
  expect(lastSyncedAt).not.toBeNull()
  addNote('甲')
  service.fault = ({ method }) => (method === 'PUT' ? { status: 503, body: {} } : undefined)
  expect(await syncNow(db)).toMatchObject({ failed: 1, pullFailure: null })
  // The pull worked, but one failed note makes the run incomplete, so the time stays that of the
  // sync before.
  expect(readState().lastSyncedAt).toBe(lastSyncedAt)
  service.fault = () => undefined
  service.devices = []
  expect(await syncNow(db)).toMatchObject({ failed: 1, pullFailure: expect.stringContaining('请重新登录') })
})

test('a note that the service never answers holds up no other, here or there', async () => {
  // This sets the cursor. Without one the next run would begin with a pull instead of going
  // straight to the pushes.
  await syncNow(db)
  const [stuck = ''] = ['甲', '乙', '丙'].map(addNote)
  service.fault = ({ path }) => (path.endsWith(stuck) ? 'dropped' : undefined)
  // Nothing marks the stuck note yet, so it is tried first, and its silence keeps back the other
  // two as well.
  expect(await syncNow(db)).toMatchObject({ pushed: 0, failed: 3 })
  // Now the note is in sent: the run pulls first and sorts it to the end. Two get through before
  // the silence, and pullFailure stays null because the pull came earlier.
  expect(await syncNow(db)).toMatchObject({ pushed: 2, failed: 1, pullFailure: null })
  const note = { id: 'there', title: '丁', content: '', contentRich: null, updatedAt: '2026-03-05T08:00:00.000Z' }
  service.put('/there', { ciphertext: seal(note), version: 0 })
  expect(await syncNow(db)).toMatchObject({ failed: 1, pullFailure: null })
  expect(titles()).toContain('丁')
})

test('odd objects and exchanged texts are passed over, and what lies behind them arrives', async () => {
  const id = addNote('甲')
  await syncNow(db)
  const note = { content: '', contentRich: null, updatedAt: '2026-03-05T08:00:00.000Z' }
  const items: [string, string][] = [
    ['no title', seal({ ...note, id: 'no title' })],
    ['no envelope', 'null'],
    ['no object', seal(null)],
    // Another note's text under this one's name.
    [id, seal({ ...note, id: 'other', title: '乙' })],
    ['sound', seal({ ...note, id: 'sound', title: '丙' })],
  ]
  for (const [name, ciphertext] of items) {
    // The version names the one being replaced: 0 for a new object, the current one for the note
    // that was synced above.
    service.put(`/${name}`, { ciphertext, version: service.notes.get(name)?.version ?? 0 })
  }
  // Four of the five can't be opened as the note they are listed under and go into unopened. Only
  // the sound one counts as pulled.
  expect(await syncNow(db)).toMatchObject({ pulled: 1, unreadable: 4 })
  // An empty title is valid, a missing one is not. Once this opens, its entry leaves unopened and
  // 4 becomes 3, although the other three aren't sent again.
  service.put('/no title', { ciphertext: seal({ ...note, id: 'no title', title: '' }), version: 1 })
  // Told of until they open.
  expect(await syncNow(db)).toMatchObject({ pulled: 1, unreadable: 3 })
  expect(titles().sort()).toEqual(['', '丙', '甲'])

  // A 200 without items counts as no answer. It must end up in pullFailure instead of being taken
  // for an empty list.
  service.fault = ({ method }) => (method === 'GET' ? { status: 200, body: { cursor: 'x' } } : undefined)
  expect((await syncNow(db)).pullFailure).toContain('连不上服务')
})

test('a service that plays back an old text leaves the newer one in the trash', async () => {
  const id = addNote('甲')
  await syncNow(db)
  const old = service.notes.get(id)?.ciphertext ?? ''
  updateNote(db, id, { title: '甲', content: '更新的正文', tags: [], articleIds: [] })
  await syncNow(db)
  // The old text is sealed correctly and gets a higher version, so neither the key nor the version
  // gives it away.
  service.put(`/${id}`, { ciphertext: old, version: 2 })
  await syncNow(db)
  // The local text had been sent and would normally be replaced without a copy. It is kept because
  // its updatedAt is later than that of the text coming in.
  expect(listDeletedNotes(db)).toMatchObject([{ content: '更新的正文' }])
})

test('a restored backup gets back what it lacks, and never replaces newer texts at the service', async () => {
  const id = addNote('甲')
  // The two backups differ in whether the database has been through a sync. Both lack the later
  // edit and the second note.
  const beforeFirstSync = db.serialize()
  await syncNow(db)
  const afterIt = db.serialize()
  updateNote(db, id, { title: '甲', content: '更新的正文', tags: [], articleIds: [] })
  addNote('乙')
  await syncNow(db)
  for (const backup of [beforeFirstSync, afterIt]) {
    db = new BetterSqlite3(backup)
    updateNote(db, id, { title: '甲', content: '旧正文上的改动', tags: [], articleIds: [] })
    // hasSharedVersion is false because the books hold no agreed text for this note. The edit made
    // on the old text therefore becomes a conflict instead of a push.
    expect(await syncNow(db)).toMatchObject({ pushed: 0, conflicts: [{ objectId: id, hasSharedVersion: false }] })
    expect(titles().sort()).toEqual(['乙', '甲'])
  }
})

test('a second call joins the first, and a deleted account is not filled again by a sync that still runs', async () => {
  for (let index = 0; index < 20; index++) addNote(`${index}`)
  const [one, other] = await Promise.all([syncNow(db), syncNow(db)])
  // An async function hands each caller its own promise, but both must settle with the very same
  // result object.
  expect(one).toBe(other)
  expect(countPushes()).toBe(20)

  for (let index = 0; index < 20; index++) addNote(`新 ${index}`)
  const running = syncNow(db)
  // The expectation is attached before the deletion is awaited, as the sync may reject during that
  // time and would otherwise count as an unhandled rejection.
  const ended = expect(running).rejects.toThrow('同步已经停下')
  await requestDeletion()
  await ended
  // A save of the books by the stopped run would show up here as leftover versions or cursors.
  expect(readState()).toEqual(EMPTY_STATE)
})

test('who signs in to another account brings all notes there', async () => {
  addNote('甲')
  await syncNow(db)
  logout()
  service = new TestService()
  vi.stubEnv('KESTRANE_API_BASE', await service.listen())
  await login('13900139000', '123456')
  held.masterKey = master
  // The note's text hasn't changed, so with the books of the first account it would be skipped and
  // pushed would be 0.
  expect(await syncNow(db)).toMatchObject({ pushed: 1 })
})

test('a conflict is settled as the user chose, and unknown choices and conflicts are refused', async () => {
  const id = addNote('甲')
  await syncNow(db)
  const edit = (content: string) => updateNote(db, id, { title: '甲', content, tags: ['标签'], articleIds: [] })
  const editElsewhere = (content: string) => {
    const value = { id, title: '甲', content, contentRich: null, updatedAt: '2026-03-05T08:00:00.000Z' }
    service.put(`/${id}`, { ciphertext: seal(value), version: service.notes.get(id)?.version ?? 0 })
  }
  edit('这里')
  editElsewhere('那里')
  expect((await syncNow(db)).conflicts).toMatchObject([
    { objectId: id, hasSharedVersion: true, localTitle: '甲', remoteTitle: '甲' },
  ])
  await expect(resolveSyncConflict(db, id, 'merge' as never)).rejects.toThrow('选择无效')
  await expect(resolveSyncConflict(db, 'unknown', 'keepLocal')).rejects.toThrow('这条冲突已经不在了')

  editElsewhere('那里，又改')
  // The version seen by the sync is no longer the one at the service. The choice is refused before
  // anything is written, as the user hasn't seen the newer text.
  await expect(resolveSyncConflict(db, id, 'keepBoth')).rejects.toThrow('云端那份又更新了')
  expect(listAllNotes(db)).toMatchObject([{ content: '这里' }])
  // The answer is lost: the choice can be made again, and the copy is there once.
  service.fault = ({ method }) => (method === 'PUT' ? 'lost' : undefined)
  await expect(resolveSyncConflict(db, id, 'keepBoth')).rejects.toThrow('连不上服务')
  service.fault = () => undefined
  await resolveSyncConflict(db, id, 'keepBoth')
  expect(titles().sort()).toEqual(['甲', '甲（另一台设备的版本）'])

  edit('再改')
  editElsewhere('那里再改')
  await syncNow(db)
  edit('看过冲突以后写的')
  await resolveSyncConflict(db, id, 'keepRemote')
  // Tags aren't part of the synced text, so taking the remote one leaves those of this computer in
  // place.
  expect(listAllNotes(db).find((note) => note.id === id)).toMatchObject({ content: '那里再改', tags: ['标签'] })
  // This text was written after the conflict was found, so the user never weighed it against the
  // other. It goes to the trash instead of being lost.
  expect(listDeletedNotes(db)).toMatchObject([{ content: '看过冲突以后写的' }])
  expect(await syncNow(db)).toMatchObject({ conflicts: [], failed: 0 })
  // A choice without an answer may have reached the service: the user's last word holds all the same.
  for (const first of ['keepLocal', 'keepBoth'] as const) {
    edit(`这里，${first}`)
    editElsewhere(`那里，${first}`)
    await syncNow(db)
    service.fault = ({ method }) => (method === 'PUT' ? 'lost' : undefined)
    await expect(resolveSyncConflict(db, id, first)).rejects.toThrow('连不上服务')
    service.fault = () => undefined
    // Counted after the lost attempt, so for keepBoth the copy is already included. Choosing
    // keepRemote then removes it, a difference of 1. After keepLocal there is no copy and the
    // difference is 0.
    const countBefore = listAllNotes(db).length
    await resolveSyncConflict(db, id, 'keepRemote')
    await syncNow(db)
    expect(listAllNotes(db).find((note) => note.id === id)?.content).toBe(`那里，${first}`)
    expect(countBefore - listAllNotes(db).length).toBe(first === 'keepBoth' ? 1 : 0)
  }
})
