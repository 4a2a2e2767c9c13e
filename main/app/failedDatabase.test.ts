// A start without its library. Wrong advice would cost the user data: an older backup put over a file that is whole.

import fs from 'node:fs'
import path from 'node:path'
import { app, dialog } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { setDatabaseReopener } from '../backup/replaceLibrary'
import { runAutoBackup } from '../backup/snapshots'
import { closeDatabase, getDatabase, setDatabaseOpener } from '../base/database'
import { makeTestFolder } from '../base/testFolder'
import { NewerLibraryError } from '../database/migrate'
import { openDatabase } from '../database/openDatabase'
import { createNote, listAllNotes } from '../notes/notes'
import { adviceFor, openLibraryWithUser } from './failedDatabase'

const cases = [
  { code: 'SQLITE_BUSY', advice: /请关闭所有Kestrane窗口后重试/ },
  { code: 'EBUSY', advice: /请关闭所有Kestrane窗口后重试/ },
  { code: 'SQLITE_FULL', advice: /^磁盘空间不足/ },
  { code: 'SQLITE_IOERR_SHMSIZE', advice: /^磁盘空间不足/ },
  { code: 'ENOSPC', advice: /^磁盘空间不足/ },
  { code: 'SQLITE_READONLY_DIRECTORY', advice: /不允许写入/ },
  { code: 'EACCES', advice: /不允许写入/ },
  { code: 'SQLITE_CORRUPT', advice: null },
  { code: 'SQLITE_NOTADB', advice: null },
]

test.each(cases)('$code', ({ code, advice }) => {
  const found = adviceFor(Object.assign(new Error('failed'), { code }))
  if (advice) expect(found).toMatch(advice)
  else expect(found).toBeNull()
})

test('a library of a newer program is no reason for an older backup', () => {
  expect(adviceFor(new NewerLibraryError())).toMatch('最新版本')
})

const live = () => path.join(app.getPath('userData'), 'kestrane.db')
const open = vi.fn(() => void getDatabase())
const [RESTORE, BEGIN_ANEW, QUIT] = [0, 2, 3]
const showBox = vi.spyOn(dialog, 'showMessageBox')

beforeEach(async () => {
  const folder = makeTestFolder()
  app.setPath('userData', folder)
  vi.stubEnv('KESTRANE_DB_PATH', path.join(folder, 'kestrane.db'))
  vi.spyOn(console, 'error').mockImplementation(() => {})
  showBox.mockReset()
  setDatabaseOpener(openDatabase)
  setDatabaseReopener(open)
  closeDatabase()
  expect(await openLibraryWithUser(open), 'a first start asks nothing').toBe(true)
  createNote(getDatabase(), { title: '和解底线', content: '八十万元', tags: [], articleIds: [] })
  await runAutoBackup()
  closeDatabase()
  expect(showBox).not.toHaveBeenCalled()
})

const choose = (response: number) => showBox.mockResolvedValueOnce({ response, checkboxChecked: false })
const countNotes = () => listAllNotes(getDatabase()).length
const losses: [string, () => void][] = [
  ['missing', () => fs.rmSync(live())],
  ['empty', () => fs.truncateSync(live())],
  ['damaged', () => fs.writeFileSync(live(), Buffer.alloc(4096, 7))],
  [
    'damaged, with the log of a crash beside it',
    () => {
      fs.writeFileSync(live(), Buffer.alloc(4096, 7))
      fs.writeFileSync(`${live()}-wal`, Buffer.alloc(4096, 7))
    },
  ],
]

test.each(losses)('a library that is %s comes back from the box that says so', async (_state, lose) => {
  lose()
  choose(QUIT)
  expect(await openLibraryWithUser(open)).toBe(false)
  expect(fs.existsSync(live()) && fs.statSync(live()).size > 4096, 'nothing was made').toBe(false)
  expect(showBox.mock.lastCall).toMatchObject([{ detail: expect.stringContaining('1 条笔记') }])
  choose(RESTORE)
  expect(await openLibraryWithUser(open)).toBe(true)
  expect(countNotes()).toBe(1)
})

test('a whole library that the program itself fails on is not offered an older copy', async () => {
  const failure = vi.spyOn(dialog, 'showErrorBox').mockImplementation(() => {})
  open.mockImplementationOnce(() => {
    throw new TypeError('undefined is not a function')
  })
  expect(await openLibraryWithUser(open)).toBe(false)
  expect(showBox).not.toHaveBeenCalled()
  expect(failure.mock.lastCall?.[1]).toContain('是完好的')
})

test('whoever begins anew keeps the copies and the file that did not open', async () => {
  fs.writeFileSync(live(), 'no database, and far too long to pass for a new one')
  choose(BEGIN_ANEW)
  expect(await openLibraryWithUser(open)).toBe(true)
  expect(countNotes()).toBe(0)
  const kept = fs.readdirSync(path.join(app.getPath('userData'), 'backups')).filter((name) => name.endsWith('.db'))
  expect(kept).toEqual([expect.stringMatching(/^kestrane-auto-/), expect.stringMatching(/^kestrane-before-restore-/)])
})
