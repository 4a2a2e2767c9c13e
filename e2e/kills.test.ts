// A machine that loses its power in the midst of the work.

import { createHash } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import Database from 'better-sqlite3'
import { expect, onTestFinished, test } from 'vitest'
import type { Bridge } from '../shared/operations'
import { makeTemporaryFolder, startProgram, until } from './program'

declare const kestrane: Bridge

const KILLS = 10
const LONGEST_WORK_MS = 150

/** `KILL_SEED=N npx vitest run --project=e2e kills` repeats the moments of an earlier run. */
const seed = process.env.KILL_SEED ?? String(Date.now())

test(`${KILLS} kills in the midst of writes lose no setting and damage nothing`, async () => {
  console.log(`KILL_SEED=${seed}`)
  const userDataDir = makeTemporaryFolder()
  let confirmed = 0
  for (let round = 0; round < KILLS; round++) {
    const program = startProgram({ userDataDir })
    const page = await program.page()
    if (round === 0) {
      await page.evaluate(() => kestrane.setAppLockPassword('', '1234'))
      await page.evaluate(() => kestrane.setPreferences({ aiLocalOnly: true }))
    } else {
      expect(await page.evaluate(() => kestrane.getAppLockStatus())).toMatchObject({ enabled: true, locked: true })
      expect(await page.evaluate(() => kestrane.unlockAppLock('1234'))).toBe(true)
      const preferences = await page.evaluate(() => kestrane.getPreferences())
      expect(preferences.aiLocalOnly).toBe(true)
      expect(Number(preferences.aiDefaultTier)).toBeGreaterThanOrEqual(confirmed)
    }
    await page.evaluate(writeWithoutEnd, confirmed)
    await until('the first write', () => page.evaluate(`confirmed > ${confirmed}`))
    await wait(momentOf(round))
    confirmed = await page.evaluate<number>('confirmed')
    await program.kill()
  }
  const db = new Database(path.join(userDataDir, 'kestrane.db'), { readonly: true })
  onTestFinished(() => void db.close())
  expect(db.pragma('integrity_check', { simple: true })).toBe('ok')
  expect(db.pragma('foreign_key_check')).toEqual([])
  const lastNote = db.prepare('SELECT max(CAST(title AS INTEGER)) FROM notes').pluck().get()
  expect(lastNote).toBeGreaterThanOrEqual(confirmed)
}, 300_000)

const RESTORES = 6
const LONGEST_RESTORE_MS = 600

test(`${RESTORES} kills in the midst of a restore leave the old library or the restored one, whole`, async () => {
  const userDataDir = makeTemporaryFolder()
  const backup = path.join(userDataDir, 'backup.db')
  const first = startProgram({ userDataDir })
  const start = await first.page()
  const write = (title: string) => kestrane.createNote({ title, content: '正文', articleIds: [], tags: [] })
  await start.evaluate(write, '备份里的')
  first.answerSaveDialog(backup)
  expect(await start.evaluate(() => kestrane.backupDatabase())).toMatchObject({ status: 'success' })
  await start.evaluate(write, '后来的')
  await first.kill()
  for (let round = 0; round < RESTORES; round++) {
    const program = startProgram({ userDataDir })
    const page = await program.page()
    const titles = await page.evaluate(async () => (await kestrane.listNotes()).map(({ title }) => title).sort())
    expect([['备份里的'], ['后来的', '备份里的'].sort()]).toContainEqual(titles)
    if (titles.length === 1) await page.evaluate(write, '后来的')
    program.answerOpenDialog(backup)
    page.evaluate(() => kestrane.restoreDatabase()).catch(() => {})
    await wait(momentOf(round) * (LONGEST_RESTORE_MS / LONGEST_WORK_MS))
    await program.kill()
    // For a moment the old library lies under another name, and the next start puts it back.
    const file =
      ['kestrane.db', 'kestrane.db.old.tmp'].find((name) => fs.existsSync(path.join(userDataDir, name))) ?? ''
    // What was half written is undone in a copy: in the library the next start does it.
    const copies = makeTemporaryFolder()
    for (const name of [file, `${file}-journal`, `${file}-wal`]) {
      if (fs.existsSync(path.join(userDataDir, name))) {
        fs.copyFileSync(path.join(userDataDir, name), path.join(copies, name))
      }
    }
    const db = new Database(path.join(copies, file))
    expect(db.pragma('integrity_check', { simple: true })).toBe('ok')
    db.close()
  }
}, 300_000)

/** Drawn at random, and the same for the same seed. */
function momentOf(round: number): number {
  const drawn = createHash('sha256').update(`${seed} ${round}`).digest().readUInt32LE() / 2 ** 32
  return drawn * LONGEST_WORK_MS
}

/** Runs in the page. Each number that it confirms is stored as a preference and as a note. */
function writeWithoutEnd(first: number): void {
  const page = globalThis as unknown as { confirmed: number }
  page.confirmed = first
  async function write() {
    for (let next = first + 1; ; next++) {
      await kestrane.setPreferences({ aiDefaultTier: String(next) })
      await kestrane.setAppLockIdleMinutes(next % 2 ? 5 : 15)
      await kestrane.createNote({ title: String(next), content: '正文', articleIds: [], tags: [] })
      page.confirmed = next
    }
  }
  void write()
}
