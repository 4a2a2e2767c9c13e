// Two computers of one user, whatever happens to them: connections that break, kills, restarts, restored backups, notes in the
// trash, clocks that are wrong, and a user who writes on while a sync runs or has an editor open for days. Each edit adds a word of its own to a note, and every
// word must stay to be found.

import { randomBytes } from 'node:crypto'
import BetterSqlite3, { type Database } from 'better-sqlite3'
import fc from 'fast-check'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { SYNC_RESOLUTIONS, type SyncResolution } from '../../shared/account/account'
import { migrateDatabase } from '../database/migrate'
import { openTestDatabase } from '../database/testDatabase'
import { getNote } from '../notes/noteRows'
import { createNote, deleteNote, editNote, permanentlyDeleteNotes, restoreNote, updateNote } from '../notes/notes'
import { AccountError, type CallApi, unanswered } from './accountClient'
import { type AccountState, EMPTY_STATE, type StateFile } from './accountState'
import { type PendingConflicts, settleConflict } from './noteConflicts'
import { exchangeNotes } from './noteExchange'
import type { Exchange } from './noteTexts'
import type { SyncKeyWraps } from './syncCrypto'
import { TestService } from './testService'

/** A few seconds' worth. With `SYNC_SCHEDULES=5000` and `--testTimeout=900000` it looks harder; `SYNC_SEED` repeats a run. */
const EFFORT = process.env.SYNC_SCHEDULES
  ? { numRuns: Number(process.env.SYNC_SCHEDULES) }
  : { numRuns: 150, interruptAfterTimeLimit: 8000 }
const SEED = process.env.SYNC_SEED ? { seed: Number(process.env.SYNC_SEED) } : {}

const master = randomBytes(32)
const emptyDatabase = openTestDatabase().serialize()

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-01T00:00:00.000Z') })
})
afterEach(() => {
  vi.useRealTimers()
})

type TestNote = { id: string; title: string; content: string }
const pickText = ({ title, content }: Omit<TestNote, 'id'>) => ({ title, content })
class Killed extends Error {}
type Trouble = {
  /** At the how manieth step of the computer, or the how manieth request. */
  at: number
  kind: 'none' | 'kill' | 'lost' | 'dropped' | 'writing'
}

class Computer {
  db = openCopy(emptyDatabase)
  state: AccountState = { ...EMPTY_STATE, syncEnabled: true, wraps: { salt: 'salt' } as SyncKeyWraps }
  conflicts: PendingConflicts = new Map()
  backup = emptyDatabase
  /** The library that the last restore has replaced. */
  replaced: Database | undefined
  /** A note as it was when its editor last read or wrote it. */
  editor: (TestNote & { updatedAt: string }) | undefined
  /** Notes whose text the user has changed here since the last sync that met no trouble. */
  changedHere = new Set<string>()
  /** After a restore, a kill or a lost answer nobody knows which texts the service had from here. */
  isUnsure = false
  readonly #service: TestService

  constructor(service: TestService) {
    this.#service = service
  }

  /** Runs a piece of the sync until its end or the kill. */
  async run(trouble: Trouble, writeOn: () => void, work: (exchange: Exchange) => Promise<void>): Promise<void> {
    let steps = 0
    let calls = 0
    const step = () => {
      if (trouble.kind === 'kill' && ++steps > trouble.at) throw new Killed()
    }
    const callApi: CallApi = async (path, options) => {
      step()
      const isTroubled = ++calls === trouble.at
      if (isTroubled && trouble.kind === 'writing') writeOn()
      if (isTroubled && trouble.kind === 'dropped') throw unanswered('dropped')
      const body = structuredClone(options?.body) as { ciphertext: string; version: number }
      const answer = options?.method === 'PUT' ? this.#service.put(path, body) : this.#service.pull(path)
      step()
      if (isTroubled && trouble.kind === 'lost') throw unanswered('lost')
      return answer.body
    }
    const file: StateFile = {
      read: () => this.state,
      change: (edit) => {
        step()
        this.state = edit(this.state)
        return this.state
      },
    }
    const db = new Proxy(this.db, {
      get: (target, name) => {
        step()
        const member = Reflect.get(target, name, target)
        return typeof member === 'function' ? member.bind(target) : member
      },
    })
    const signal = new AbortController().signal
    await work({ db, file, master, salt: 'salt', callApi, signal }).catch((error) => {
      if (error instanceof Killed) this.conflicts = new Map()
      else if (!(error instanceof AccountError)) throw error
    })
  }

  async sync(trouble: Trouble = CALM, writeOn = () => {}): Promise<void> {
    this.conflicts = new Map()
    await this.run(trouble, writeOn, async (exchange) => {
      this.conflicts = (await exchangeNotes(exchange)).conflicts
      const isFalse = (id: string) => !this.isUnsure && !this.changedHere.has(id)
      expect([...this.conflicts.keys()].filter(isFalse), 'conflicts over notes that only others changed').toEqual([])
      for (const { local, remote } of this.conflicts.values()) expect(local).not.toMatchObject(pickText(remote))
      if (trouble.kind !== 'none') return
      this.changedHere = new Set(this.conflicts.keys())
      this.isUnsure = false
    })
    this.isUnsure ||= trouble.kind === 'kill' || trouble.kind === 'lost'
  }

  /** What a start does to the library. */
  restart(): void {
    this.db = openCopy(this.db.serialize())
    migrateDatabase(this.db)
    this.conflicts = new Map()
    this.editor = undefined
  }

  async settle(id: string, resolution: SyncResolution, trouble: Trouble = CALM, writeOn = () => {}): Promise<void> {
    await this.run(trouble, writeOn, (exchange) => settleConflict(exchange, this.conflicts, id, resolution))
  }

  notes(isDeleted: 0 | 1): TestNote[] {
    return this.db.prepare<[number], TestNote>(SELECT_NOTES).all(isDeleted)
  }

  words(): string {
    return [this.db, this.replaced].map((db) => db?.prepare(SELECT_WORDS).pluck().get() ?? '').join(' ')
  }
}

const CALM: Trouble = { at: 0, kind: 'none' }
const SELECT_NOTES = 'SELECT id, title, content FROM notes WHERE is_deleted = ? ORDER BY created_at, id'
const COPY = /（另一台设备的版本）$/
const SELECT_COPIES = "SELECT content FROM notes WHERE title LIKE '%（另一台设备的版本）'"
const SELECT_WORDS = "SELECT group_concat(content, ' ') FROM notes"

function openCopy(file: Buffer): Database {
  const db = new BetterSqlite3(file)
  db.pragma('foreign_keys = ON')
  return db
}

const trouble = fc.record<Trouble>({
  at: fc.integer({ min: 1, max: 60 }),
  kind: fc.constantFrom('none', 'none', 'kill', 'lost', 'dropped', 'writing'),
})
const ACTIONS = [
  ...['create', 'edit', 'edit', 'edit', 'edit', 'rename', 'trash', 'untrash', 'delete'],
  ...['sync', 'sync', 'sync', 'sync', 'sync', 'sync', 'settle', 'settle', 'backup', 'restore', 'restore'],
  ...['restart', 'restart', 'open', 'type', 'type'],
] as const
const schedule = fc.array(
  fc.record({
    computer: fc.nat(1),
    action: fc.constantFrom(...ACTIONS),
    pick: fc.nat(),
    resolution: fc.constantFrom(...SYNC_RESOLUTIONS),
    trouble,
  }),
  { maxLength: 60, size: 'max' },
)

test('no word that was ever written gets lost, and in the end both computers have the same notes', async () => {
  const property = fc.asyncProperty(schedule, async (steps) => {
    const service = new TestService()
    const computers = [new Computer(service), new Computer(service)]
    const written = new Set<string>()
    const clocks = [0, 7_000_000]
    let lastWord = 0
    const newWord = () => {
      const word = `w${++lastWord}.`
      written.add(word)
      return word
    }
    const edit = ({ db, changedHere }: Computer, note?: TestNote, basedOn?: string) => {
      const content = `${note?.content ?? ''} ${newWord()}`
      const input = { title: note?.title ?? '', content, tags: [], articleIds: [] }
      const update = (id: string) => (basedOn ? editNote(db, id, input, basedOn) : updateNote(db, id, input))
      const stored = note ? update(note.id) : createNote(db, input)
      changedHere.add(stored.id)
      return stored
    }

    for (const { computer: index, action, pick, resolution, trouble } of steps) {
      const computer = computers[index] as Computer
      vi.setSystemTime(Date.now() + 1000 + (clocks[index] ?? 0))
      const choose = <Item>(items: Item[]) => items[pick % items.length]
      const [live, trashed] = [choose(computer.notes(0)), choose(computer.notes(1))]
      const writeOn = () => {
        const note = choose(computer.notes(0))
        edit(computer, note)
        if (note && pick % 3 === 0) deleteNote(computer.db, note.id)
      }
      if (action === 'create') edit(computer)
      if (action === 'edit') edit(computer, live)
      // A text can come back to what it was.
      if (action === 'rename' && live) {
        updateNote(computer.db, live.id, { ...live, title: live.title ? '' : '标题', tags: [], articleIds: [] })
        computer.changedHere.add(live.id)
      }
      if (action === 'open' && live) computer.editor = getNote(computer.db, live.id)
      const { editor } = computer
      if (action === 'type' && editor && [live, ...computer.notes(0)].some((note) => note?.id === editor.id)) {
        // It has read nothing since, whatever a sync has brought.
        const stored = getNote(computer.db, editor.id).content
        computer.editor = edit(computer, editor, editor.updatedAt)
        const inSight = computer.notes(0).map(({ content }) => content)
        for (const word of stored.split(' ')) expect(inSight.join(' '), 'beside an open editor').toContain(word)
      }
      if (action === 'restart') computer.restart()
      if (action === 'trash' && live) deleteNote(computer.db, live.id)
      if (action === 'untrash' && trashed) {
        restoreNote(computer.db, trashed.id)
        // No conflict is told of a note in the trash, and it may have one.
        computer.changedHere.add(trashed.id)
      }
      if (action === 'delete' && trashed) {
        // The other text of a conflict: the user has chosen his own, and now throws this one away for all computers.
        if (COPY.test(trashed.title)) for (const word of trashed.content.split(' ')) written.delete(word)
        permanentlyDeleteNotes(computer.db, [trashed.id])
      }
      if (action === 'sync') await computer.sync(trouble, writeOn)
      if (action === 'settle') {
        const id = choose([...computer.conflicts.keys()])
        if (id) await computer.settle(id, resolution, trouble, writeOn)
      }
      if (action === 'backup') computer.backup = computer.db.serialize()
      if (action === 'restore') {
        // A text that the user kept beside his own, and threw away with two libraries before any other sync.
        const copies = computer.replaced?.prepare<[], string>(SELECT_COPIES).pluck().all() ?? []
        for (const word of copies.join(' ').split(' ')) written.delete(word)
        computer.replaced = computer.db
        computer.db = openCopy(computer.backup)
        computer.conflicts = new Map()
        computer.editor = undefined
        computer.isUnsure = true
      }
      vi.setSystemTime(Date.now() - (clocks[index] ?? 0))
      const found = computers.map((each) => each.words()).join(' ')
      const lost = [...written].filter((word) => !found.includes(word))
      // What was left only in the trash, or in a library that was replaced twice, the user has thrown away.
      if (action === 'delete' || action === 'restore') for (const word of lost) written.delete(word)
      else expect(lost, `after ${action}`).toEqual([])
    }

    await quieten(computers)
    const [one, other] = computers.map((each) => new Map(each.notes(0).map((note) => [note.id, note])))
    for (const [id, note] of one ?? []) expect(other?.get(id) ?? note).toEqual(note)
  })
  await fc.assert(property, { ...EFFORT, ...SEED })
})

/** The user goes on until nothing is left to be said. */
async function quieten(computers: Computer[]): Promise<void> {
  for (let round = 0; round < 4; round++) {
    for (const computer of computers) {
      await computer.sync()
      for (const id of [...computer.conflicts.keys()]) await computer.settle(id, 'keepBoth')
    }
  }
  for (const computer of computers) {
    await computer.sync()
    expect(computer.conflicts.size).toBe(0)
  }
}
