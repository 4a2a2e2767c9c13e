// Which copies stay, and which go.

import fs from 'node:fs'
import path from 'node:path'
import { app, dialog } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { closeDatabase, getDatabase, setDatabaseOpener } from '../base/database'
import { makeTestFolder } from '../base/testFolder'
import { openDatabase } from '../database/openDatabase'
import { createNote } from '../notes/notes'
import { backupsDirectory } from './backupFiles'
import { findBestCopy, findSuperfluous } from './copies'
import { setDatabaseReopener } from './replaceLibrary'
import { restoreFrom } from './restoreDatabase'
import { getBackupStatus, runAutoBackup } from './snapshots'

const DAY_MS = 86_400_000
const NOTES = 20

let folder: string
const live = () => path.join(folder, 'kestrane.db')
const inBackups = (name = '') => path.join(backupsDirectory(), name)

beforeEach(() => {
  folder = makeTestFolder()
  app.setPath('userData', folder)
  vi.stubEnv('KESTRANE_DB_PATH', live())
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-02T09:00:00Z') })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(dialog, 'showMessageBox').mockResolvedValue({ response: 0, checkboxChecked: false })
  setDatabaseOpener(openDatabase)
  setDatabaseReopener(() => void getDatabase())
  for (let number = 1; number <= NOTES; number++) write(`第 ${number} 条`)
})

afterEach(() => closeDatabase())

const write = (title: string) => createNote(getDatabase(), { title, content: '正文', tags: [], articleIds: [] })

const newestCopy = () => inBackups(fs.readdirSync(backupsDirectory()).filter(isDaily).sort().at(-1))
const isDaily = (name: string) => name.startsWith('kestrane-auto-') && name.endsWith('.db')

test('a day has one copy, the first one with work in it', async () => {
  closeDatabase()
  fs.rmSync(live())
  getDatabase()
  const countNotes = async () => {
    await runAutoBackup()
    return (await getBackupStatus()).backups.map(({ content }) => content?.noteCount)
  }
  expect(await countNotes()).toEqual([0])
  write('第一天写的')
  expect(await countNotes()).toEqual([1])
  write('后来写的')
  expect(await countNotes()).toEqual([1])
})

test('whoever goes on with an empty library keeps the last full copy, however long', async () => {
  await runAutoBackup()
  closeDatabase()
  fs.rmSync(live())
  for (let day = 0; day < 40; day++) {
    vi.advanceTimersByTime(DAY_MS)
    getDatabase()
    await runAutoBackup()
  }
  const { backups } = await getBackupStatus()
  expect(backups.map(({ content }) => content?.noteCount)).toEqual([0, 0, 0, 0, 0, 0, 0, NOTES])
  expect(findBestCopy(backups)?.fileName).toBe('kestrane-auto-2026-03-02.db')
})

test('whoever has cleared his AI records is offered the newest copy all the same', () => {
  const copy = (fileName: string, noteCount: number, recordCount: number) => ({
    fileName,
    sizeBytes: 1,
    modifiedAt: '2026-03-20T09:00:00.000Z',
    content: { noteCount, folderCount: 0, recordCount },
  })
  const old = copy('old', 30, 120)
  expect(findBestCopy([copy('cleared', 29, 0), old])?.fileName).toBe('cleared')
  expect(findBestCopy([copy('begun anew', 3, 1), old])?.fileName).toBe('old')
  expect(findBestCopy([copy('begun anew', 0, 1), copy('old', 0, 120)])?.fileName).toBe('old')
})

test('replaced libraries go after thirty days, and the copy just made stays when the clock was set back', async () => {
  await runAutoBackup()
  await restoreFrom(newestCopy())
  await restoreFrom(newestCopy())
  for (let day = 0; day < 31; day++) {
    vi.advanceTimersByTime(DAY_MS)
    await runAutoBackup()
  }
  expect(fs.readdirSync(backupsDirectory()).filter((name) => name.endsWith('.db'))).toHaveLength(7)
  vi.setSystemTime(new Date('2020-01-01T09:00:00Z'))
  await runAutoBackup()
  expect((await getBackupStatus()).backups.at(-1)?.fileName).toBe('kestrane-auto-2020-01-01.db')
})

test('a copy that cannot be read at the moment stays, since it may be the last full one', () => {
  const copies = Array.from({ length: 9 }, (_, day) => ({
    fileName: `kestrane-auto-2026-03-1${9 - day}.db`,
    sizeBytes: 1,
    modifiedAt: '2026-03-20T09:00:00.000Z',
    content: day === 8 ? undefined : { noteCount: 1, folderCount: 0, recordCount: 0 },
  }))
  expect(findSuperfluous(copies, new Date()).map(({ fileName }) => fileName)).toEqual(['kestrane-auto-2026-03-12.db'])
})
