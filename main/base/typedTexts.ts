// Typed text that no record holds yet: a note that is being composed, an open dialog, the last words before a lock. Chromium
// writes its pages' own storage only once a minute, so each text has a file here. It belongs to the window that has it open.
// Once that is gone, the next window that opens the same place goes on with it. On a full disk it waits here. A restored library
// leaves it alone, and no backup takes it along.

import fs from 'node:fs'
import path from 'node:path'
import { app } from 'electron'
import type { TypedText } from '../../shared/app/typedTexts'
import { asRecord } from '../../shared/base/asRecord'
import { listAppWindows } from './appWindows'
import { settingsFile } from './settingsFile'

type Stored = TypedText & { begunAt: number; changedAt: number }

/** What a text was begun beside may have moved since, as an article does whose law gets another text. */
type PlaceFinder = (place: string, begunAt: Date) => string
let findPresentPlace: PlaceFinder = (place) => place

export function setPlaceFinder(find: PlaceFinder): void {
  findPresentPlace = find
}

/** All of them, read from the disk once. */
let texts: Map<string, Stored> | undefined
/** Those for which the disk had no room. */
const unwrittenIds = new Set<string>()
/** The window that has it open, by text. */
const holders = new Map<string, number>()

export function keepTyped(windowId: number, { id, place, value }: TypedText): void {
  if (value === null) {
    forget(id)
    return
  }
  const now = Date.now()
  holders.set(id, windowId)
  store({ id, place, value, begunAt: readTexts().get(id)?.begunAt ?? now, changedAt: now })
}

/** Throws while it can't be written. */
function store(text: Stored): void {
  const file = fileOf(text.id)
  readTexts().set(text.id, text)
  unwrittenIds.add(text.id)
  try {
    file.change(() => text)
  } catch (error) {
    // The page has words of its own for it.
    throw new Error(`Not written yet: ${text.id}`, { cause: error })
  }
  unwrittenIds.delete(text.id)
}

/** Before the program ends. False when texts would be lost with it. */
export function writeWaitingTexts(): boolean {
  try {
    for (const id of unwrittenIds) {
      const text = readTexts().get(id)
      if (text) store(text)
    }
    return true
  } catch (error) {
    console.error('Typed texts are still to be written:', error)
    return false
  }
}

/** The newest of the place that nobody has open. */
export function takeTyped(windowId: number, place: string, heldIds: string[]): TypedText | null {
  const free = listFree(windowId, heldIds).filter((text) => text.place === place)
  const text = free.at(-1)
  if (text) holders.set(text.id, windowId)
  return text ?? null
}

/** Those of all places that begin so, the newest last. */
export function takeAllTyped(windowId: number, beginning: string, heldIds: string[]): TypedText[] {
  const free = listFree(windowId, heldIds).filter(({ place }) => place.startsWith(beginning))
  for (const { id } of free) holders.set(id, windowId)
  return free
}

/** For the next composer, in whatever window. */
export function letGoTyped(id: string): void {
  holders.delete(id)
}

/** Those that another window has open are its own affair. */
export function listTypedPlaces(windowId: number, beginning: string): string[] {
  const places = listFree(windowId, []).map(({ place }) => place)
  return [...new Set(places.filter((place) => place.startsWith(beginning)))]
}

/** What was typed beside a record that is deleted goes with it: its place ends with the record's id. */
export function forgetTypedOf(recordId: string): void {
  for (const { id, place } of [...readTexts().values()]) if (place.endsWith(recordId)) forget(id)
}

function forget(id: string): void {
  holders.delete(id)
  unwrittenIds.delete(id)
  fileOf(id).remove()
  readTexts().delete(id)
}

/** The newest last. */
function listFree(windowId: number, heldIds: string[]): Stored[] {
  const windowIds = listAppWindows().map(({ id }) => id)
  function isHeld({ id }: Stored): boolean {
    const holder = holders.get(id)
    // A page that was loaded again has forgotten what it held.
    return holder === windowId ? heldIds.includes(id) : holder !== undefined && windowIds.includes(holder)
  }
  const free = [...readTexts().values()].filter((text) => !isHeld(text)).map(moveToPresentPlace)
  return free.sort((one, other) => one.changedAt - other.changedAt)
}

function moveToPresentPlace(text: Stored): Stored {
  const place = findPresentPlace(text.place, new Date(text.begunAt))
  if (place === text.place) return text
  const moved = { ...text, place, begunAt: Date.now() }
  store(moved)
  return moved
}

const folder = () => path.join(app.getPath('userData'), 'typed')

function readTexts(): Map<string, Stored> {
  texts ??= new Map(
    listIds().flatMap((id) => {
      const text = fileOf(id).read()
      return text ? [[id, text]] : []
    }),
  )
  return texts
}

function listIds(): string[] {
  const names = fs.existsSync(folder()) ? fs.readdirSync(folder()) : []
  return names.flatMap((name) => /^([\w-]+)\.json$/.exec(name)?.[1] ?? [])
}

/** Null for a file that holds something else. */
function fileOf(id: string) {
  // It becomes a file's name, and a page has chosen it.
  if (!/^[\w-]+$/.test(id)) throw new Error(`Not the id of a text: ${id}`)
  return settingsFile<Stored | null>(
    `${id}.json`,
    (stored) => {
      const { place, value, begunAt, changedAt } = asRecord(stored)
      if (typeof place !== 'string') return null
      return { id, place, value, begunAt: Number(begunAt), changedAt: Number(changedAt) }
    },
    { folder },
  )
}
