// What a lawyer waits for after twenty years of work, in the running program. `npm run bench -- FILE.db COUNT` measures it in
// a copy of the database, to which it adds COUNT notes and all that goes with them.

import fs from 'node:fs'
import path from 'node:path'
import BetterSqlite3 from 'better-sqlite3'
import type { Locator, Page } from 'playwright-core'
import { chooseFiles } from '../e2e/files'
import { type Program, test } from '../e2e/program'
import { migrateDatabase } from '../main/database/migrate'
import type { Bridge } from '../shared/operations'
import { addLongWork } from './longLibrary'

/**
 * This exists in the page alone. Functions that use it are sent there to run, so they can't reach
 * the variables of this module and get what they need as arguments.
 */
declare const kestrane: Bridge

const library = process.env.LIBRARY ?? ''
/**
 * Must be at least 1951, since the first test saves notes up to bench-note-1950.
 */
const count = Number(process.env.NOTES)
const folder = path.resolve(import.meta.dirname, '../out/bench')
const database = path.join(folder, 'longWork.db')

/** In milliseconds. Half as much is wanted with a quarter of the notes. */
const AIMS = { save: 5, import: 30_000, wait: 300, page: 1000 }
const share = count > 5000 ? 1 : 0.5
const lines: { operation: string; ms: number; aim?: number }[] = []

/** By then all that comes late has been drawn. */
const SETTLED_MS = 4000

// Just the path is set here. The file itself is made in beforeAll.
test.override('options', { scope: 'file' }, { database })

test.beforeAll(() => {
  fs.mkdirSync(folder, { recursive: true })
  // Files left by a run that broke off must go first, or an old write-ahead log would lie beside
  // the new copy.
  removeDatabase()
  fs.copyFileSync(library, database)
  // The copy can take over the mode of a library that is read-only, and the next steps write to
  // it.
  fs.chmodSync(database, 0o600)
  const db = new BetterSqlite3(database)
  // Before the notes are added, because the inserts name columns of the current schema.
  migrateDatabase(db)
  addLongWork(db, count)
  db.close()
})

test.afterAll(() => {
  removeDatabase()
  console.table(lines)
})

test('a note is saved', async ({ program }) => {
  const times = await program.ask(async () => {
    const taken: number[] = []
    for (let number = 0; number < 40; number += 1) {
      // 40 notes, from 0 to 1950 in steps of 50. Reading one isn't timed.
      const { id, title, content, tags, linkedArticleIds } = await kestrane.getNote(`bench-note-${number * 50}`)
      const startedAt = performance.now()
      // One more character makes each save a real change. Tags and links are handed back as they
      // were read.
      await kestrane.updateNote(id, { title, content: `${content}。`, tags, articleIds: linkedArticleIds })
      taken.push(performance.now() - startedAt)
    }
    return taken.sort((one, other) => one - other)
  })
  // The times came back sorted, so the one at index 20 of 40 is their upper median.
  report('saving a note', times[20], AIMS.save)
})

for (const number of [188, 577, 1165]) {
  test(`article ${number} of the Civil Code stays where it opened`, async ({ program }) => {
    const page = await program.open('/settings')
    // For 188 this is civil-code-0188, and it matches once the page has marked the article as the
    // current one.
    const article = page.locator(`[id=civil-code-${String(number).padStart(4, '0')}][aria-current]`)
    await timeUntil(
      page,
      `/article/civil-code-${String(number).padStart(4, '0')}`,
      article,
      `opening article ${number}`,
    )
    await page.waitForTimeout(SETTLED_MS)
    const place = await article.boundingBox()
    // The top edge must lie within the first 400 pixels of the window. An article that isn't drawn
    // has no box and fails too.
    if (!place || place.y < 0 || place.y > 400) throw new Error(`Article ${number} has moved to ${place?.y}`)
  })
}

test('all notes are listed', async ({ program }) => {
  const page = await program.open('/settings')
  await timeUntil(page, '/notes', page.getByText('办案笔记').first(), 'opening all notes')
  // Goes on from the long list, so the time includes taking it down.
  await timeUntil(page, '/folders', page.getByText('号案件').first(), 'leaving them for the cases')
})

test('notes leave and come in while others work', async ({ program }) => {
  const page = await program.open('/settings')
  const json = path.join(program.userDataDir, 'notes.json')
  for (const format of ['markdown', 'docx'] as const) {
    program.answerSaveDialog(path.join(program.userDataDir, `notes.${format}`))
    await timeBesideOthers(program, `exporting as ${format}`, () =>
      page.evaluate(
        async ([format, count]) => {
          const noteIds = Array.from({ length: count }, (_, number) => `bench-note-${number}`)
          await kestrane.exportNotesDocument(noteIds, format)
        },
        [format, count] as const,
      ),
    )
  }
  program.answerSaveDialog(json)
  await timeBesideOthers(program, 'exporting as JSON', () => page.evaluate(() => kestrane.exportNotesJsonFile()))
  // With new ids the notes don't meet those they were exported from. The quote in the pattern
  // limits the change to strings that begin with the old id.
  fs.writeFileSync(json, fs.readFileSync(json, 'utf8').replaceAll('"bench-note', '"new-note'))
  await page.goto(`${page.url().split('#')[0]}#/notes`)
  await timeBesideOthers(
    program,
    'importing as many notes',
    async () => {
      await chooseFiles(page, '[aria-label=笔记迁移文件]', [json])
      // The ten minutes are far above the aim, so that a slow import is reported instead of ending
      // the test.
      await page.getByText(`已导入 ${count} 条笔记`).waitFor({ timeout: 600_000 })
    },
    AIMS.import,
  )
})

/** From the click on a link to the moment when the user sees what he wants. */
async function timeUntil(page: Page, route: string, wanted: Locator, operation: string): Promise<void> {
  const startedAt = performance.now()
  await page.evaluate(`location.hash = ${JSON.stringify(route)}`)
  await wanted.waitFor()
  report(operation, performance.now() - startedAt, AIMS.page)
}

/** Another window reads a note again and again meanwhile. */
async function timeBesideOthers(program: Program, operation: string, run: () => Promise<unknown>, aim?: number) {
  const other = await program.open('/settings')
  // Asks every 50 ms, whether or not the last answer has come: when the program is blocked for a
  // second, about 20 requests wait, and the longest wait counts.
  await other.evaluate(`
    globalThis.longestWait = 0
    globalThis.asking = setInterval(async () => {
      const startedAt = performance.now()
      await kestrane.getNote('bench-note-1')
      longestWait = Math.max(longestWait, performance.now() - startedAt)
    }, 50)`)
  const startedAt = performance.now()
  await run()
  report(operation, performance.now() - startedAt, aim)
  // The expression stops the timer and yields the longest wait.
  report('  others wait at most', await other.evaluate<number>('clearInterval(asking), longestWait'), AIMS.wait)
  await other.close()
}

function report(operation: string, ms = Number.NaN, aim?: number): void {
  // An aim that is missed fails no test, it is just printed beside the time. With 5000 notes or
  // fewer it is halved, so 300 ms becomes 150. Where none was given, none is shown.
  lines.push({ operation, ms: Math.round(ms), aim: aim && aim * share })
}

function removeDatabase(): void {
  for (const suffix of ['', '-wal', '-shm']) fs.rmSync(database + suffix, { force: true })
}
