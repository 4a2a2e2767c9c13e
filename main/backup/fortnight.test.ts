// Two weeks in which everything happens to the library and its copies. After each start one copy brings all of the work back,
// and what the settings say of the copies is true.

import fs from 'node:fs'
import path from 'node:path'
import BetterSqlite3 from 'better-sqlite3'
import { app, dialog } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { closeDatabase, getDatabase, setDatabaseOpener } from '../base/database'
import { makeTestFolder } from '../base/testFolder'
import { openDatabase } from '../database/openDatabase'
import { createNote, listAllNotes } from '../notes/notes'
import { backupsDirectory } from './backupFiles'
import { findBestCopy } from './copies'
import { completeReplacement, isLibraryMissing, setDatabaseReopener } from './replaceLibrary'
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

/** As after a bad sector: the program still opens the library. */
function zeroPage(file: string): void {
  const db = new BetterSqlite3(file, { readonly: true })
  const page = Number(db.prepare("SELECT rootpage FROM sqlite_schema WHERE name = 'article_versions'").pluck().get())
  const size = Number(db.pragma('page_size', { simple: true }))
  db.close()
  const descriptor = fs.openSync(file, 'r+')
  fs.writeSync(descriptor, Buffer.alloc(size), 0, size, (page - 1) * size)
  fs.closeSync(descriptor)
}

const newestCopy = () => inBackups(fs.readdirSync(backupsDirectory()).filter(isDaily).sort().at(-1))
const isDaily = (name: string) => name.startsWith('kestrane-auto-') && name.endsWith('.db')

/** What happens in the night before each day, with the program closed. */
const nights: Record<string, () => void> = {
  nothing: () => {},
  'a sector of the library goes bad': () => zeroPage(live()),
  'it is still bad': () => {},
  'the library vanishes': () => fs.rmSync(live()),
  'a cleaning tool empties the library': () => fs.truncateSync(live()),
  'the newest copy is cut off': () => fs.truncateSync(newestCopy(), 50_000),
  'a sector of the newest copy goes bad': () => zeroPage(newestCopy()),
  'a foreign file gets among the copies': () =>
    void new BetterSqlite3(inBackups('kestrane-auto-2026-03-09.db')).exec('CREATE TABLE urls (id)').close(),
  'a kill leaves half a copy': () => fs.writeFileSync(inBackups('.kestrane-file-1.tmp'), 'half'),
  'half of the copies vanish': () => {
    const names = fs.readdirSync(backupsDirectory()).filter(isDaily)
    for (const name of names.slice(0, names.length / 2)) fs.rmSync(inBackups(name))
  },
  'the library vanishes again': () => fs.rmSync(live()),
}

test('on each of fourteen days one copy brings all notes back, and the settings know which', async () => {
  await runAutoBackup()
  for (const [night, happen] of [...Object.entries(nights), ...Object.entries(nights).slice(0, 3)]) {
    closeDatabase()
    happen()
    vi.advanceTimersByTime(DAY_MS)
    completeReplacement()
    const before = await getBackupStatus()
    const best = findBestCopy(before.backups)
    expect(best?.content?.noteCount, night).toBe(NOTES)
    if (isLibraryMissing()) {
      expect(await restoreFrom(inBackups(best?.fileName)), night).toMatchObject({ status: 'success' })
    }
    await runAutoBackup()
    const { backups, failure } = await getBackupStatus()
    expect(failure, night).toEqual(
      night.includes('bad') && !night.includes('copy') ? expect.stringContaining('损坏') : null,
    )
    expect(backups.filter(({ fileName, content }) => isDaily(fileName) && content).length).toBeLessThanOrEqual(7)
    for (const { fileName, content } of backups) expect(canBeRead(inBackups(fileName)), fileName).toBe(content !== null)
  }
  const best = findBestCopy((await getBackupStatus()).backups)
  expect(await restoreFrom(inBackups(best?.fileName))).toMatchObject({ status: 'success' })
  expect(listAllNotes(getDatabase())).toHaveLength(NOTES)
})

function canBeRead(file: string): boolean {
  const copy = path.join(folder, 'looked-at.db')
  fs.copyFileSync(file, copy)
  const db = new BetterSqlite3(copy)
  try {
    return (
      db.pragma('integrity_check', { simple: true }) === 'ok' &&
      db.prepare('SELECT count(*) FROM notes').get() !== undefined
    )
  } catch {
    return false
  } finally {
    db.close()
  }
}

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
