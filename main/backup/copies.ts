// The copies of the library in the backups folder: which there are, what each of them brings back, and which may go. A copy
// counts only once it was seen to be whole, and the program removes none in any other place than here.

import fs from 'node:fs'
import path from 'node:path'
import { app } from 'electron'
import {
  type BackupFile,
  DAILY_COPIES_KEPT,
  describeLibrary,
  holdsMuchLess,
  isDailyCopy,
  isReplacedLibrary,
  type LibraryContent,
  REPLACED_DAYS_KEPT,
} from '../../shared/backup/operations'
import { asRecord } from '../../shared/base/asRecord'
import { localTimeString } from '../../shared/base/dates'
import { runJob } from '../base/runJob'
import { settingsFile } from '../base/settingsFile'
import { backupsDirectory, removeDatabaseFiles } from './backupFiles'

/** By file, as it stood when it was examined. Another version of the program may judge otherwise and examines anew. */
type Findings = { version: string; files: Record<string, LibraryContent | null> }

const findingsFile = settingsFile<Findings>('copies.json', asFindings, { folder: backupsDirectory })

let lastListing: Promise<unknown> = Promise.resolve()

/** The newest first. Files that the program doesn't know yet are examined, one at a time. */
export function listCopies(): Promise<BackupFile[]> {
  const listing = lastListing.then(examineCopies)
  lastListing = listing.catch(() => {})
  return listing
}

/** The newest that can be restored. One that holds much less than another was made after something was lost. */
export function findBestCopy(copies: BackupFile[]): BackupFile | undefined {
  const contents = copies.flatMap(({ content }) => content ?? [])
  return copies.find(({ content }) => content && !contents.some((other) => isOfLoss(content, other)))
}

/** Whoever has cleared nothing but his AI records has lost nothing. */
function isOfLoss(content: LibraryContent, other: LibraryContent): boolean {
  const measure = ({ noteCount, folderCount }: LibraryContent) => noteCount + folderCount
  return holdsMuchLess(content, other) && measure(content) * 2 <= measure(other)
}

/** What is known of the best copy is looked at again: it may have gone bad since, without a sign on the outside. */
export async function findProvenCopy(): Promise<BackupFile | undefined> {
  const best = findBestCopy(await listCopies())
  if (!best) return undefined
  forget((file) => file.startsWith(`${best.fileName} `))
  const proven = findBestCopy(await listCopies())
  return proven?.fileName === best.fileName ? proven : findProvenCopy()
}

/** "2026-03-05 14:30（612 条笔记、8 个案件夹，含回收站）" */
export function describeCopy({ modifiedAt, content }: BackupFile): string {
  const time = localTimeString(new Date(modifiedAt))
  return content ? `${time}（${describeLibrary(content)}）` : time
}

/** Call it when `made` has just come in. */
export async function removeSuperfluousCopies(made: string): Promise<void> {
  const { newest, superfluous } = await sortOut(made)
  const isMuchFuller = ({ content }: BackupFile) => content && newest?.content && holdsMuchLess(newest.content, content)
  // It may go only behind another that is whole to this day.
  if (superfluous.some(isMuchFuller)) examineCopiesAnew()
  for (const { fileName } of (await sortOut(made)).superfluous) {
    removeDatabaseFiles(path.join(backupsDirectory(), fileName))
  }
}

async function sortOut(made: string) {
  const copies = await listCopies()
  // By its name it is the oldest when the clock was set back.
  const newest = copies.find(({ fileName }) => fileName === made)
  const others = copies.filter((copy) => copy !== newest)
  return { newest, superfluous: findSuperfluous(newest ? [newest, ...others] : others, new Date()) }
}

/** Of copies that begin with the newest. A damaged one takes the place of none, nor does one that holds much less. */
export function findSuperfluous(copies: BackupFile[], now: Date): BackupFile[] {
  const whole = copies.filter(({ content }) => content)
  const daily = copies.filter(isDailyCopy)
  const lastKept = whole.filter(isDailyCopy)[DAILY_COPIES_KEPT - 1]
  const tooMany = lastKept ? daily.slice(daily.indexOf(lastKept) + 1) : []
  const expiry = new Date(now.getTime() - REPLACED_DAYS_KEPT * 86_400_000).toISOString()
  const expired = copies.filter((copy) => isReplacedLibrary(copy) && dateOf(copy) < expiry.slice(0, 10))
  // What can't be read at the moment may hold more than all others.
  const known = copies.filter(({ content }) => content !== undefined)
  const superfluous = known.filter((copy) => tooMany.includes(copy) || expired.includes(copy))
  const kept = whole.filter((copy) => !superfluous.includes(copy))
  return superfluous.filter((copy) => {
    const { content } = copy
    const isFullest = content && kept.every((other) => other.content && holdsMuchLess(other.content, content))
    if (isFullest) kept.push(copy)
    return !isFullest
  })
}

async function examineCopies(): Promise<BackupFile[]> {
  const directory = backupsDirectory()
  const { files: known } = readFindings()
  const found: Findings['files'] = {}
  const copies: BackupFile[] = []
  for (const fileName of listFiles(directory)) {
    const stats = fs.statSync(path.join(directory, fileName), { throwIfNoEntry: false })
    if (!stats?.isFile()) continue
    const state = { fileName, sizeBytes: stats.size, modifiedAt: stats.mtime.toISOString() }
    const key = Object.values(state).join(' ')
    const content = known[key] === undefined ? await examine(path.join(directory, fileName)) : known[key]
    if (content !== undefined) found[key] = content
    copies.push({ ...state, content })
  }
  if (Object.keys(found).join() !== Object.keys(known).join()) keepFindings(found)
  return copies.sort((one, other) => order(other).localeCompare(order(one)))
}

/** A missing folder, or one that can't be read, holds none. */
function listFiles(directory: string): string[] {
  try {
    return fs.readdirSync(directory).filter((fileName) => fileName.endsWith('.db'))
  } catch {
    return []
  }
}

/** Undefined for a file that can't be read at the moment. */
async function examine(file: string): Promise<LibraryContent | null | undefined> {
  try {
    return await runJob('examineCopy', { file })
  } catch (error) {
    console.error('A copy could not be examined:', error)
    return undefined
  }
}

/** By the day in its name: whoever copies the folder may give all files the time of that moment. */
const order = (copy: BackupFile) => `${dateOf(copy)} ${copy.modifiedAt}`
const dateOf = ({ fileName, modifiedAt }: BackupFile) =>
  /\d{4}-\d\d-\d\d/.exec(fileName)?.[0] ?? modifiedAt.slice(0, 10)

export function examineCopiesAnew(): void {
  forget(() => true)
}

function forget(isMeant: (file: string) => boolean): void {
  keepFindings(Object.fromEntries(Object.entries(readFindings().files).filter(([file]) => !isMeant(file))))
}

function readFindings(): Findings {
  try {
    return findingsFile.read()
  } catch {
    return asFindings(undefined)
  }
}

function keepFindings(files: Findings['files']): void {
  try {
    findingsFile.change(() => ({ version: app.getVersion(), files }))
  } catch (error) {
    // They are examined anew then.
    console.error('What is known of the copies was not stored:', error)
  }
}

function asFindings(stored: unknown): Findings {
  const version = app.getVersion()
  const { files, ...rest } = asRecord(stored)
  // What this program has written itself, in the folder that only it writes to.
  return { version, files: rest.version === version ? (asRecord(files) as Findings['files']) : {} }
}
