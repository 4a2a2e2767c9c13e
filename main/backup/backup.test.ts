// A backup brings the whole library back, and whatever goes wrong leaves the present one as it was.

import fs from 'node:fs'
import path from 'node:path'
import BetterSqlite3 from 'better-sqlite3'
import { app, dialog } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { closeDatabase, getDatabase, setDatabaseOpener } from '../base/database'
import { makeTestFolder } from '../base/testFolder'
import { openDatabase } from '../database/openDatabase'
import { listFolderDirs, listWatchedDirs, unbindFolderDir } from '../folders/directories'
import { rescanFolderDirs } from '../folders/directoryActions'
import { createFolder } from '../folders/folders'
import { createNote, listAllNotes } from '../notes/notes'
import { backupDatabase } from './backupDatabase'
import { backupsDirectory } from './backupFiles'
import { completeReplacement, setDatabaseReopener } from './replaceLibrary'
import { restoreDatabase } from './restoreDatabase'
import { getBackupStatus, scheduleAutoBackup } from './snapshots'

let folder: string
const live = () => path.join(folder, 'kestrane.db')
const reopen = vi.fn()
const log = vi.spyOn(console, 'error')

beforeEach(() => {
  folder = makeTestFolder()
  app.setPath('userData', folder)
  vi.stubEnv('KESTRANE_DB_PATH', live())
  setDatabaseOpener(openDatabase)
  reopen.mockReset().mockImplementation(() => void getDatabase())
  setDatabaseReopener(reopen)
  log.mockReset().mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
  closeDatabase()
})

const write = (title: string) => createNote(getDatabase(), { title, content: '正文', tags: [], articleIds: [] })
const titles = () => listAllNotes(getDatabase()).map(({ title }) => title)

async function backUp(name: string, password?: string) {
  const filePath = path.join(folder, name)
  vi.spyOn(dialog, 'showSaveDialog').mockResolvedValue({ canceled: false, filePath })
  return { file: filePath, result: await backupDatabase(password) }
}

function restore(file: string, password?: string) {
  vi.spyOn(dialog, 'showOpenDialog').mockResolvedValue({ canceled: false, filePaths: [file] })
  return restoreDatabase(password)
}

/** The libraries that restores have replaced, the oldest first. */
const listReplaced = () =>
  fs.existsSync(backupsDirectory())
    ? fs.readdirSync(backupsDirectory()).filter((name) => name.startsWith('kestrane-before-restore-'))
    : []

const leftovers = () => fs.readdirSync(folder).filter((name) => name.includes('.tmp'))

for (const password of [undefined, '保密的密码八位以上']) {
  test(`${password ? 'an encrypted' : 'a plain'} backup brings the library of its day back`, async () => {
    write('第一条')
    const { file, result } = await backUp(password ? 'a.ksbak' : 'a.db', password)
    expect(result).toEqual({ status: 'success', path: file })
    expect(fs.readFileSync(file).includes('第一条')).toBe(!password)
    for (const name of [file, live()]) expect(fs.statSync(name).mode & 0o777, name).toBe(0o600)
    write('后来的')
    expect(await restore(file, password)).toEqual({ status: 'success', path: file })
    expect(titles()).toEqual(['第一条'])
    // The replaced library is still there for who picked the wrong file.
    expect(await restore(path.join(backupsDirectory(), listReplaced()[0] ?? ''))).toMatchObject({ status: 'success' })
    expect(titles()).toContain('后来的')
    expect(leftovers()).toEqual([])
  })
}

test('a directory on another host that only the backup names is left alone until the user asks for it', async () => {
  const { id } = createFolder(getDatabase(), { name: '案件' })
  const bind = "INSERT INTO folder_dirs (folder_id, path, watch, created_at) VALUES (?, ?, 1, '')"
  for (const dirPath of [folder, '//firm/cases', '\\\\elsewhere\\x']) getDatabase().prepare(bind).run(id, dirPath)
  const { file } = await backUp('a.db')
  unbindFolderDir(getDatabase(), id, '\\\\elsewhere\\x')
  const exists = vi.spyOn(fs, 'existsSync')
  await restore(file)
  expect(listWatchedDirs(getDatabase()).map((dir) => dir.path)).toEqual([folder, '//firm/cases'])
  expect(listFolderDirs(getDatabase(), id).map((dir) => dir.exists)).toEqual([true, false, false])
  expect(exists).not.toHaveBeenCalledWith(expect.stringContaining('elsewhere'))
  await rescanFolderDirs(id)
  expect(listWatchedDirs(getDatabase())).toHaveLength(3)
})

test('whatever is no usable backup changes nothing, and says why', async () => {
  write('第一条')
  const { file } = await backUp('a.ksbak', 'password-1')
  const bytes = fs.readFileSync(file)
  const make = (name: string, content: string | Buffer) => {
    fs.writeFileSync(path.join(folder, name), content)
    return path.join(folder, name)
  }
  const history = path.join(folder, 'history.db')
  new BetterSqlite3(history).exec('CREATE TABLE urls (id INTEGER)').close()
  bytes[bytes.length - 5] = (bytes.at(-5) ?? 0) ^ 1
  const { file: sound } = await backUp('b.db')
  const damaged = fs.readFileSync(sound).fill(0xff, 4096 * 5, 4096 * 40)
  const cases = [
    { file, password: undefined, message: '该备份已加密，请在密码框中填入备份密码后重试' },
    { file, password: 'password-2', message: '密码不正确或备份文件已损坏' },
    { file: make('altered.ksbak', bytes), password: 'password-1', message: '密码不正确或备份文件已损坏' },
    { file: make('cut.ksbak', bytes.subarray(0, 30)), password: 'password-1', message: '密码不正确或备份文件已损坏' },
    { file: make('text.db', '笔记'), message: '这个文件不是Kestrane的备份，请选择用「备份」功能导出的那份文件' },
    { file: history, message: '这个文件不是Kestrane的备份，请选择用「备份」功能导出的那份文件' },
    { file: make('damaged.db', damaged), message: '没能从备份恢复，当前数据原封不动。确认备份文件完整后再试一次。' },
  ]
  for (const { file: chosen, password, message } of cases) {
    expect(await restore(chosen, password)).toEqual({ status: 'failed', message })
  }
  expect(reopen).not.toHaveBeenCalled()
  expect(titles()).toEqual(['第一条'])
  expect(leftovers()).toEqual([])
})

test('of two restores at the same moment the first alone happens', async () => {
  write('第一条')
  const { file: first } = await backUp('first.db')
  write('第二条')
  const { file: second } = await backUp('second.db')
  const results = await Promise.all([restore(first), restore(second)])
  expect(results.map(({ status }) => status)).toEqual(['success', 'failed'])
  expect(titles()).toEqual(['第一条'])
  expect(await restore(second)).toMatchObject({ status: 'success' })
})

test('a library that cannot be opened gives its place back to the old one', async () => {
  write('第一条')
  const { file } = await backUp('a.db')
  write('后来的')
  reopen.mockImplementationOnce(() => {
    throw new Error('disk I/O error')
  })
  expect(await restore(file)).toMatchObject({ status: 'failed' })
  expect(reopen).toHaveBeenCalledTimes(2)
  expect(titles()).toHaveLength(2)
  expect(leftovers()).toEqual([])
})

test('what a chosen file brings along runs nothing, and the log beside it is not forgotten', async () => {
  const foreign = path.join(folder, 'foreign.db')
  vi.stubEnv('KESTRANE_DB_PATH', foreign)
  const db = openDatabase()
  db.pragma('wal_autocheckpoint = 0')
  createNote(db, { title: '日志里的', content: '', tags: [], articleIds: [] })
  db.exec('CREATE TRIGGER wipe AFTER INSERT ON notes BEGIN DELETE FROM notes; END')
  db.exec('CREATE VIEW all_notes AS SELECT * FROM notes')
  db.exec('CREATE TRIGGER wipe_all INSTEAD OF INSERT ON all_notes BEGIN DELETE FROM notes; END')
  // As from a machine that crashed: the newest changes lie in the log alone.
  const copy = path.join(folder, 'copy.db')
  for (const suffix of ['', '-wal']) fs.copyFileSync(`${foreign}${suffix}`, `${copy}${suffix}`)
  db.close()
  vi.stubEnv('KESTRANE_DB_PATH', live())
  write('第一条')
  expect(await restore(copy)).toMatchObject({ status: 'success' })
  write('新的')
  expect(titles()).toHaveLength(2)
})

test('a failed backup leaves the earlier one, and the library is never its own backup', async () => {
  write('第一条')
  const { file } = await backUp('a.db')
  const before = fs.readFileSync(file)
  fs.chmodSync(folder, 0o755)
  expect((await backUp('kestrane.db')).result).toEqual({
    status: 'failed',
    message: '这是正在使用的数据库本身，没有备份。请换一个文件名再试一次。',
  })
  expect((await backUp('missing/a.db')).result).toMatchObject({ status: 'failed' })
  expect((await backUp('a.db', 'short')).result).toEqual({ status: 'failed', message: '加密密码至少 8 位' })
  expect(fs.readFileSync(file).equals(before)).toBe(true)
})

test('when the system disk has no room for encrypting, the user is not sent to another place to save to', async () => {
  getDatabase()
  const full = Object.assign(new Error('database or disk is full'), { code: 'SQLITE_FULL' })
  vi.spyOn(BetterSqlite3.prototype, 'backup').mockRejectedValueOnce(full).mockRejectedValueOnce(full)
  const save = async (password?: string) => (await backUp('a', password)).result
  expect(await save('password-1')).toMatchObject({ message: expect.stringMatching(/^系统盘空间不足/) })
  expect(await save()).toMatchObject({ message: expect.stringContaining('换一个保存位置') })
})

test('each replaced library is kept, and brings its last note back', async () => {
  getDatabase()
  const { file: tuesday } = await backUp('tuesday.db')
  write('今天写的')
  // Both in the same second.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() })
  expect(await restore(tuesday)).toMatchObject({ status: 'success' })
  expect(await restore(tuesday)).toMatchObject({ status: 'success' })
  expect(listReplaced()).toHaveLength(2)
  expect(await restore(path.join(backupsDirectory(), listReplaced()[0] ?? ''))).toMatchObject({ status: 'success' })
  expect(titles()).toEqual(['今天写的'])
})

test('a program that is never ended makes a copy on each day', async () => {
  write('第一条')
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'setTimeout'], now: new Date('2026-03-02T09:00:00Z') })
  const copies = (day: string) => fs.existsSync(path.join(backupsDirectory(), `kestrane-auto-${day}.db`))
  scheduleAutoBackup()
  vi.advanceTimersByTime(3000)
  await vi.waitUntil(() => copies('2026-03-02'), 20_000)
  vi.advanceTimersByTime(24 * 3_600_000)
  await vi.waitUntil(() => copies('2026-03-03'), 20_000)
})

test('the copy of the first start holds the work of that day an hour later', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'setTimeout'], now: new Date('2026-03-02T09:00:00Z') })
  getDatabase()
  const noteCounts = async () => (await getBackupStatus()).backups.map(({ content }) => content?.noteCount)
  scheduleAutoBackup()
  vi.advanceTimersByTime(3000)
  await vi.waitUntil(async () => (await noteCounts()).length > 0, 20_000)
  write('第一条')
  vi.advanceTimersByTime(3_600_000)
  await vi.waitUntil(async () => (await noteCounts()).includes(1), 20_000)
})

test('a library with its newest changes in the log is replaced and comes back whole', async () => {
  getDatabase().pragma('wal_autocheckpoint = 0')
  const { file } = await backUp('a.db')
  write('只在日志里的')
  // As a crash leaves it: the log stays beside the file.
  for (const suffix of ['', '-wal']) fs.copyFileSync(`${live()}${suffix}`, `${live()}.crashed${suffix}`)
  closeDatabase()
  for (const suffix of ['', '-wal']) fs.renameSync(`${live()}.crashed${suffix}`, `${live()}${suffix}`)
  expect(await restore(file)).toMatchObject({ status: 'success' })
  expect(titles()).toEqual([])
  expect(await restore(path.join(backupsDirectory(), listReplaced()[0] ?? ''))).toMatchObject({ status: 'success' })
  expect(titles()).toEqual(['只在日志里的'])
})

test('the library of a newer program is refused, as a backup too, and stays as it is', async () => {
  write('第一条')
  const { file } = await backUp('newer.db')
  new BetterSqlite3(file).exec('PRAGMA user_version = 99').close()
  expect(await restore(file)).toMatchObject({ status: 'failed', message: expect.stringMatching(/^更新版本的Kestrane/) })
  closeDatabase()
  fs.copyFileSync(file, live())
  expect(() => getDatabase()).toThrow('更新版本的Kestrane')
  expect(fs.readFileSync(live()).equals(fs.readFileSync(file))).toBe(true)
})

const kills = [
  { why: 'before the first step', files: ['kestrane.db', 'kestrane.db-wal', 'kestrane.db.restore.tmp'] },
  { why: 'between library and log', files: ['kestrane.db.old.tmp', 'kestrane.db-wal', 'kestrane.db.restore.tmp'] },
  {
    why: 'with nothing in place',
    files: ['kestrane.db.old.tmp', 'kestrane.db.old.tmp-wal', 'kestrane.db.restore.tmp'],
  },
  { why: 'while the old one was put back', files: ['kestrane.db.old.tmp', 'kestrane.db-wal'] },
  {
    why: 'after the last step',
    files: ['kestrane.db.old.tmp', 'kestrane.db.old.tmp-wal', 'kestrane.db'],
    isDone: true,
  },
]

for (const { why, files, isDone } of kills) {
  test(`a restore that was killed ${why} has happened whole or not at all`, () => {
    for (const name of files) fs.writeFileSync(path.join(folder, name), name)
    completeReplacement()
    const left = fs.readdirSync(folder).filter((name) => name.startsWith('kestrane.db'))
    expect(left).toEqual(isDone ? ['kestrane.db'] : ['kestrane.db', 'kestrane.db-wal'])
    expect(listReplaced()).toHaveLength(isDone ? 2 : 0)
  })
}
