// Two weeks in the life of a library, drawn from a seed: each night something befalls its files, each day the user answers
// whatever the program asks, works, restores, and may lose the power at any step. For tests of what is left of the work.

import { createHash } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'
import BetterSqlite3 from 'better-sqlite3'
import { app, dialog } from 'electron'
import { vi } from 'vitest'
import { DAILY_COPIES_KEPT } from '../../shared/backup/operations'
import { backupsDirectory } from '../backup/backupFiles'
import { findBestCopy, findProvenCopy } from '../backup/copies'
import { setDatabaseReopener } from '../backup/replaceLibrary'
import { restoreFrom } from '../backup/restoreDatabase'
import { getBackupStatus, runAutoBackup } from '../backup/snapshots'
import { closeDatabase, getDatabase, setDatabaseOpener } from '../base/database'
import { openDatabase } from '../database/openDatabase'
import { createNote, listAllNotes } from '../notes/notes'
import { openLibraryWithUser } from './failedDatabase'

const DAYS = 14
const DAY_MS = 86_400_000
const MOST_STEPS_TO_KILL = 60

type Draw = <Item>(items: Item[]) => Item
/** What befalls the files while the program is closed. A function that it answers ends the trouble on the next evening. */
export type Nights = Record<string, (draw: Draw) => unknown>

type Life = {
  draw: Draw
  /** The user's data. */
  folder: string
  /** For copies to look at, which lie on a disk without trouble. */
  scratch: string
  /** What happened, one entry a day. */
  story: string[]
  /** What should not have been possible. */
  faults: string[]
}

/** Both folders begin empty. Who may mount disks can add `nights` after which one is full or read-only. */
export async function liveThroughFortnight(seed: string, folder: string, scratch: string, nights = usualNights) {
  const life: Life = { draw: drawFrom(seed), folder, scratch, story: ['the first day'], faults: [] }
  prepare(folder)
  await openLibraryWithUser(open)
  for (let number = 0; number < 10; number++) write()
  await runAutoBackup()
  closeDatabase()
  for (let day = 1; day <= DAYS; day++) await liveThroughDay(life, nights)
  life.story.push('the end')
  await restoreBestCopy(life)
  closeDatabase()
  return life
}

async function liveThroughDay(life: Life, nights: Nights): Promise<void> {
  const { draw, folder, scratch } = life
  const night = draw(Object.keys(nights))
  const endTrouble = sparingTheLastCopy(life, () => nights[night]?.(draw))
  const kept = countMost(life, [...listCopyFiles(), ...libraryFiles()])
  vi.advanceTimersByTime(DAY_MS)
  const power = draw([true, false, false]) ? losePower(folder, scratch, draw) : null
  const deeds = [night, ...(power ? ['the power will fail'] : [])]
  const answers = answerAs(draw)
  const isOpen = await openLibraryWithUser(open)
  deeds.push(...answers)
  if (isOpen) await work(draw, deeds)
  life.story.push(deeds.join(', '))
  claim(life, Boolean(endTrouble) || !answers.slice(0, -1).includes('恢复这份备份'), 'the offered copy did not restore')
  if (isOpen && !power?.isLost()) await checkPage(life, Boolean(endTrouble))
  closeDatabase()
  endTrouble?.()
  power?.restart()
  const left = countMost(life, [...listCopyFiles(), ...libraryFiles()])
  // Behind seven whole copies an older one may go, unless it holds far more.
  const daily = listCopyFiles().filter((file) => file.includes('kestrane-auto-') && countNotes(life, file) !== null)
  claim(life, left >= (daily.length < DAILY_COPIES_KEPT ? kept : kept / 2), `of ${kept} notes ${left} are left`)
  claim(life, countMost(life, listCopyFiles()) >= 0, 'no copy restores')
}

function claim(life: Life, isTrue: boolean, fault: string): void {
  if (!isTrue) life.faults.push(`day ${life.story.length - 1}, ${life.story.at(-1)}: ${fault}`)
}

/** Against the loss of all files at once there is no help on the same machine. */
function sparingTheLastCopy(life: Life, happen: () => unknown): (() => void) | undefined {
  const before = path.join(life.scratch, 'before')
  copyFolder(life.folder, before)
  const answer = happen()
  const endTrouble = typeof answer === 'function' ? () => void answer() : undefined
  if (countMost(life, listCopyFiles()) >= 0) return endTrouble
  endTrouble?.()
  copyFolder(before, life.folder)
  return undefined
}

/** What the settings tell, against what SQLite finds in the files. */
async function checkPage(life: Life, isDiskInTrouble: boolean): Promise<void> {
  const { backups, failure } = await getBackupStatus()
  const best = findBestCopy(backups)
  for (const copy of backups) {
    const file = path.join(backupsDirectory(), copy.fileName)
    const found = countNotes(life, file)
    const told = copy.content ? copy.content.noteCount : copy.content
    const isUntold = told === undefined && isDiskInTrouble
    // Only the best one is looked at each day.
    const isUnnoticed = wentBadInSilence.has(file) && copy !== best
    claim(life, found === told || isUntold || isUnnoticed, `${copy.fileName} has ${found} notes, not ${told}`)
  }
  const today = `kestrane-auto-${new Date().toISOString().slice(0, 10)}.db`
  const isCopied = backups.some(({ fileName, content }) => fileName === today && content)
  claim(life, isCopied === (failure === null), `copied today: ${isCopied}, but told: ${failure}`)
}

async function restoreBestCopy(life: Life): Promise<void> {
  vi.mocked(dialog.showMessageBox).mockResolvedValue({ response: 0, checkboxChecked: false })
  claim(life, await openLibraryWithUser(open), 'the library does not open')
  const most = countMost(life, listCopyFiles())
  const best = await findProvenCopy()
  const { status } = await restoreFrom(path.join(backupsDirectory(), best?.fileName ?? ''))
  claim(life, status === 'success', 'the best copy does not restore')
  const count = listAllNotes(getDatabase()).length
  claim(life, count === best?.content?.noteCount && count * 2 >= most, `the best copy holds ${count} of ${most} notes`)
}

function prepare(folder: string): void {
  app.setPath('userData', folder)
  vi.stubEnv('KESTRANE_DB_PATH', path.join(folder, 'kestrane.db'))
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-02T09:00:00Z') })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(dialog, 'showErrorBox').mockImplementation(() => {})
  vi.spyOn(dialog, 'showMessageBox').mockResolvedValue({ response: 0, checkboxChecked: false })
  setDatabaseOpener(openDatabase)
  setDatabaseReopener(open)
}

const open = () => void getDatabase()
const write = () => createNote(getDatabase(), { title: '笔记', content: '正文', tags: [], articleIds: [] })
const library = () => path.join(app.getPath('userData'), 'kestrane.db')
/** A kill may leave it under its second name. */
const libraryFiles = () => [library(), `${library()}.old.tmp`]

function listCopyFiles(): string[] {
  if (!fs.existsSync(backupsDirectory())) return []
  const names = fs.readdirSync(backupsDirectory()).filter((name) => name.endsWith('.db'))
  return names.sort().map((name) => path.join(backupsDirectory(), name))
}

/** The answers fill up while the program asks. */
function answerAs(draw: Draw): string[] {
  const answers: string[] = []
  vi.mocked(dialog.showMessageBox).mockImplementation(async (...args: unknown[]) => {
    const { buttons = [] } = args.at(-1) as Electron.MessageBoxOptions
    // Most take what stands first. Whoever has been asked often enough ends the program.
    const answer = answers.length > 5 ? (buttons.at(-1) ?? '') : draw([...buttons, ...Array(4).fill(buttons[0])])
    answers.push(answer)
    return { response: buttons.indexOf(answer), checkboxChecked: false }
  })
  vi.spyOn(dialog, 'showOpenDialog').mockImplementation(async () => {
    return { canceled: false, filePaths: [draw(listCopyFiles())] }
  })
  return answers
}

async function work(draw: Draw, deeds: string[]): Promise<void> {
  const usual: Record<string, () => unknown> = {
    'wrote a note': write,
    'backed up': runAutoBackup,
    'restored a copy': () => restoreFrom(draw(listCopyFiles())),
    'restored the best copy': async () => {
      const best = findBestCopy((await getBackupStatus()).backups)
      if (best) await restoreFrom(path.join(backupsDirectory(), best.fileName))
    },
  }
  const drawn = [draw(Object.keys(usual)), draw(Object.keys(usual))]
  for (const name of ['wrote a note', 'backed up', ...drawn, 'wrote a note']) {
    deeds.push(name)
    try {
      await usual[name]?.()
    } catch (error) {
      // A full disk or a damaged page: the user is told.
      deeds.push(`failed (${error instanceof Error ? error.message : error})`)
    }
  }
}

/** At one of the program's next steps on the disk all files are kept as they stand. `restart` goes on from there. */
function losePower(folder: string, scratch: string, draw: Draw) {
  const kept = path.join(scratch, 'killed')
  let stepsLeft = draw(Array.from({ length: MOST_STEPS_TO_KILL }, (_, index) => index + 1))
  const step = () => {
    stepsLeft -= 1
    if (stepsLeft === 0) copyFolder(folder, kept)
  }
  const spies = [
    ...(['renameSync', 'rmSync', 'copyFileSync', 'openSync'] as const).map((name) => before(fs, name, step)),
    ...(['rename', 'rm', 'copyFile', 'open'] as const).map((name) => before(fs.promises, name, step)),
  ]
  return {
    isLost: () => stepsLeft <= 0,
    restart: () => {
      for (const spy of spies) spy.mockRestore()
      if (stepsLeft <= 0) copyFolder(kept, folder)
    },
  }
}

function before<Name extends string>(target: Record<Name, unknown>, name: Name, step: () => void) {
  const real = target[name] as (...args: unknown[]) => unknown
  const spy = vi.spyOn(target as Record<string, (...args: unknown[]) => unknown>, name)
  return spy.mockImplementation((...args) => {
    step()
    return real.apply(target, args)
  })
}

function copyFolder(from: string, to: string): void {
  fs.mkdirSync(to, { recursive: true })
  for (const name of fs.readdirSync(to)) fs.rmSync(path.join(to, name), { recursive: true })
  fs.cpSync(from, to, { recursive: true, preserveTimestamps: true })
}

/** The most that any of the files brings back, -1 for nothing. */
const countMost = (life: Life, files: string[]) => Math.max(-1, ...files.map((file) => countNotes(life, file) ?? -1))

/** By SQLite alone. Null for what is no whole library. */
function countNotes({ scratch }: Life, file: string): number | null {
  const copy = path.join(scratch, 'looked-at.db')
  for (const suffix of ['', '-wal', '-shm']) fs.rmSync(`${copy}${suffix}`, { force: true })
  for (const suffix of ['', '-wal']) {
    if (fs.existsSync(`${file}${suffix}`)) fs.copyFileSync(`${file}${suffix}`, `${copy}${suffix}`)
  }
  const db = new BetterSqlite3(copy)
  try {
    if (db.pragma('integrity_check(1)', { simple: true }) !== 'ok') return null
    return Number(db.prepare('SELECT count(*) FROM notes').pluck().get())
  } catch {
    return null
  } finally {
    db.close()
  }
}

/** The same for the same seed. */
function drawFrom(seed: string): Draw {
  let turn = 0
  return (items) => {
    turn += 1
    const drawn = createHash('sha256').update(`${seed} ${turn}`).digest().readUInt32LE()
    // No list is empty here.
    return items[drawn % items.length] as (typeof items)[number]
  }
}

const wentBadInSilence = new Set<string>()

export const usualNights: Nights = {
  'nothing happened': () => undefined,
  'a page of the library went bad': (draw) => zeroPage(library(), draw),
  'the library vanished': () => fs.rmSync(library(), { force: true }),
  'the library was emptied': () => cutOff(library(), 0),
  'the library was cut off': () => cutOff(library(), 50_000),
  'a copy was cut off': (draw) => cutOff(draw(listCopyFiles()), 50_000),
  'a page of a copy went bad': (draw) => zeroPage(draw(listCopyFiles()), draw),
  'a page of a copy went bad without a sign': (draw) => {
    const file = draw(listCopyFiles())
    const { atime, mtime } = fs.statSync(file)
    zeroPage(file, draw)
    fs.utimesSync(file, atime, mtime)
    wentBadInSilence.add(file)
  },
  'half of the copies vanished': () => {
    const files = listCopyFiles()
    for (const file of files.slice(files.length / 2)) fs.rmSync(file)
  },
  'a foreign file came among the copies': () => {
    const file = path.join(backupsDirectory(), 'kestrane-auto-2026-03-09.db')
    fs.rmSync(file, { force: true })
    new BetterSqlite3(file).exec('CREATE TABLE urls (id)').close()
  },
}

function cutOff(file: string, size: number): void {
  if (fs.existsSync(file)) fs.truncateSync(file, size)
}

/** As a bad sector does. */
function zeroPage(file: string, draw: Draw): void {
  if (!fs.existsSync(file)) return
  const pageBytes = 4096
  const pages = Math.floor(fs.statSync(file).size / pageBytes)
  if (pages === 0) return
  const page = draw(Array.from({ length: pages }, (_, index) => index))
  const descriptor = fs.openSync(file, 'r+')
  fs.writeSync(descriptor, Buffer.alloc(pageBytes), 0, pageBytes, page * pageBytes)
  fs.closeSync(descriptor)
}
