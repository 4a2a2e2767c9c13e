import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import BetterSqlite3 from 'better-sqlite3'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const app = vi.hoisted(() => ({ isPackaged: true, userData: '', getPath: () => app.userData }))
vi.mock('electron', () => ({ app }))

import { closeDatabase, getDatabase, replaceDatabase, setDatabaseOpener } from '../base/database'
import { createFolder, deleteFolder } from '../folders/folders'
import { createCaseReference } from '../notes/caseReferences'
import { createNote, deleteNote, permanentlyDeleteNotes, updateNote } from '../notes/notes'
import { getDatabasePath, openDatabase } from './openDatabase'

let folder: string
let file: string
let seed: string

beforeEach(() => {
  setDatabaseOpener(openDatabase)
  folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-database-'))
  app.isPackaged = true
  app.userData = path.join(folder, 'user', 'data')
  file = path.join(app.userData, 'kestrane.db')
  seed = path.join(folder, 'kestrane.db')
  vi.stubEnv('KESTRANE_DB_PATH', undefined)
  Object.assign(process, { resourcesPath: folder })
  // What ships with the program knows words and names.
  fs.symlinkSync(path.resolve('data'), path.join(folder, 'data'), 'junction')
})

afterEach(() => {
  closeDatabase()
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
  fs.rmSync(folder, { recursive: true })
})

/** A database whose one table tells where it came from. */
function writeDatabase(target: string, name: string): void {
  fs.mkdirSync(path.dirname(target), { recursive: true })
  new BetterSqlite3(target).exec(`CREATE TABLE ${name} (id)`).close()
}

const holdsTable = (name: string) =>
  getDatabase().prepare('SELECT 1 FROM sqlite_master WHERE name = ?').get(name) !== undefined

test('the path: the environment first, then the project folder or the user-data folder', () => {
  expect(getDatabasePath()).toBe(file)
  app.isPackaged = false
  expect(getDatabasePath()).toBe(path.resolve('data/app/kestrane.db'))
  vi.stubEnv('KESTRANE_DB_PATH', 'elsewhere.db')
  expect(getDatabasePath()).toBe('elsewhere.db')
})

test('one connection with its settings and the whole schema, opened anew after it was closed', () => {
  const db = getDatabase()
  expect(getDatabase()).toBe(db)
  expect(db.pragma('busy_timeout', { simple: true })).toBe(15_000)
  expect(db.pragma('journal_mode', { simple: true })).toBe('wal')
  expect(db.pragma('foreign_keys', { simple: true })).toBe(1)
  expect(holdsTable('laws')).toBe(true)
  closeDatabase()
  closeDatabase()
  expect(getDatabase()).not.toBe(db)
})

test('an installed program starts from the seed database, and never replaces a file by it', () => {
  writeDatabase(seed, 'from_seed')
  expect(holdsTable('from_seed')).toBe(true)
  closeDatabase()

  vi.stubEnv('KESTRANE_DB_PATH', path.join(folder, 'own.db'))
  writeDatabase(path.join(folder, 'own.db'), 'from_user')
  expect(holdsTable('from_user')).toBe(true)
  expect(holdsTable('from_seed')).toBe(false)
})

test('what a lost database left in its write-ahead log does not get into the seed', () => {
  const lost = new BetterSqlite3(path.join(folder, 'lost.db'))
  lost.pragma('journal_mode = WAL')
  lost.exec('CREATE TABLE from_lost (id)')
  fs.mkdirSync(app.userData, { recursive: true })
  fs.copyFileSync(path.join(folder, 'lost.db-wal'), `${file}-wal`)
  lost.close()
  writeDatabase(seed, 'from_seed')
  const seedDatabase = new BetterSqlite3(seed)
  seedDatabase.pragma('journal_mode = WAL')
  seedDatabase.close()

  expect(holdsTable('from_seed')).toBe(true)
  expect(holdsTable('from_lost')).toBe(false)
})

test('what a killed first start left of its copy goes with a later start, what is still written stays', () => {
  getDatabase()
  const [old, growing] = [`${file}.seed-1-1.tmp`, `${file}.seed-2-2.tmp`]
  for (const copy of [old, growing]) fs.writeFileSync(copy, 'half')
  const longAgo = Date.now() / 1000 - 4000
  fs.utimesSync(old, longAgo, longAgo)
  closeDatabase()
  getDatabase()
  expect(fs.readdirSync(app.userData).filter((name) => name.endsWith('.tmp'))).toEqual([path.basename(growing)])
})

test('a seed that cannot be copied leaves the start with an empty database', () => {
  fs.mkdirSync(seed)
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(holdsTable('laws')).toBe(true)
  expect(log).toHaveBeenCalledOnce()
})

test('a connection whose migration failed is closed and forgotten', () => {
  fs.mkdirSync(app.userData, { recursive: true })
  fs.writeFileSync(file, 'this is no database, and far too long to pass for a new one')
  const close = vi.spyOn(BetterSqlite3.prototype, 'close')
  expect(() => getDatabase()).toThrow('file is not a database')
  expect(close).toHaveBeenCalledOnce()
  fs.rmSync(file)
  expect(holdsTable('laws')).toBe(true)
})

test('while the file is being replaced nobody opens it, whether that succeeds or not', async () => {
  getDatabase().exec('CREATE TABLE old (id)')
  await replaceDatabase(async () => {
    await expect(replaceDatabase(() => {})).rejects.toThrow('数据库正在替换')
    expect(() => getDatabase()).toThrow('数据库正在替换')
    fs.rmSync(file)
    writeDatabase(file, 'restored')
  })
  expect([holdsTable('restored'), holdsTable('old')]).toEqual([true, false])
  await expect(replaceDatabase(() => Promise.reject(new Error('no such backup')))).rejects.toThrow('no such backup')
  expect(holdsTable('restored')).toBe(true)
})

test('of what was deleted for good nothing can be read from the file', () => {
  const db = getDatabase()
  const words = ['和解底线', '八十万元', '王建国', '临川置业', '证人动摇', '青屿建材']
  const note = { title: '和解底线', content: '八十万元'.repeat(1000), tags: ['王建国'], articleIds: [] }
  for (let index = 0; index < 50; index++)
    createNote(db, { ...note, title: `别的 ${index}`, content: '别的', tags: [] })
  const { id } = createNote(db, note)
  createCaseReference(db, { noteId: id, title: '临川置业案', tags: [] })
  updateNote(db, id, { ...note, content: `${note.content}证人动摇` })
  const folder = createFolder(db, { name: '青屿建材诉临川置业', description: '王建国' })
  const read = () => fs.readFileSync(file, 'latin1')
  const isFound = (word: string) => read().includes(Buffer.from(word).toString('latin1'))
  db.pragma('wal_checkpoint(TRUNCATE)')
  expect(words.filter(isFound)).toEqual(words)

  deleteNote(db, id)
  permanentlyDeleteNotes(db, [id])
  deleteFolder(db, folder.id)
  closeDatabase()
  expect(words.filter(isFound)).toEqual([])
  // Three letters are one entry of the index.
  expect(['八十万', '和解底', '青屿建'].filter(isFound)).toEqual([])
})
