// Pages of clients' documents lie in the system's temporary folder while they are recognised or printed, the whole library
// does while it is encrypted, and a half-written file lies beside the chosen one. Whoever makes them removes them; after a
// crash the next start does, since each place is noted before anything is written there.

import { randomUUID } from 'node:crypto'
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { REMOVE_PATIENTLY } from './heldFiles'
import { settingsFile } from './settingsFile'

const notedPlaces = settingsFile('unfinished.json', asPlaces)

/** Nothing else is ever removed, whatever the list says. */
const OWN_NAME = /^\.?kestrane-[a-z]+-[\da-f-]{36}(?:\.tmp)?$/
/** SQLite's own files beside a database that is being written. */
const SUFFIXES = ['', '-journal', '-wal', '-shm']

/** A folder that only this user can read, for as long as `use` takes. */
export function withTemporaryFolder<Result>(
  purpose: string,
  use: (folder: string) => Promise<Result>,
): Promise<Result> {
  return withTemporaryPlace(path.join(os.tmpdir(), `kestrane-${purpose}-${randomUUID()}`), async (folder) => {
    await fs.promises.mkdir(folder, { mode: 0o700 })
    return use(folder)
  })
}

/** A name beside the file `target`, on the same disk. What `use` leaves there is removed. */
export function withFileBeside<Result>(target: string, use: (file: string) => Promise<Result>): Promise<Result> {
  return withTemporaryPlace(path.join(path.dirname(target), `.kestrane-file-${randomUUID()}.tmp`), use)
}

async function withTemporaryPlace<Result>(place: string, use: (place: string) => Promise<Result>): Promise<Result> {
  change((places) => [...places, place])
  try {
    return await use(place)
  } finally {
    // What can't be removed is no failure of the work: it stays noted, and the next start removes it.
    const files = SUFFIXES.map((suffix) => place + suffix)
    const isGone = await Promise.all(files.map((file) => fs.promises.rm(file, REMOVE_PATIENTLY))).then(
      () => true,
      () => false,
    )
    if (isGone) change((places) => places.filter((other) => other !== place))
  }
}

/** For the program's start: it runs once for each user-data folder, so whatever is noted belongs to none that lives. */
export function removeLeftovers(): void {
  if (notedPlaces.read().length > 0) notedPlaces.change((places) => places.filter((place) => !removeLeftover(place)))
}

/** False when it must wait: the disk on which it lies isn't there. */
function removeLeftover(place: string): boolean {
  if (!OWN_NAME.test(path.basename(place))) return true
  if (!fs.existsSync(path.dirname(place))) return false
  try {
    for (const suffix of SUFFIXES) fs.rmSync(place + suffix, REMOVE_PATIENTLY)
    return true
  } catch (error) {
    console.error('A temporary file could not be removed:', error)
    return false
  }
}

function change(edit: (places: string[]) => string[]): void {
  try {
    notedPlaces.change(edit)
  } catch {
    // The work itself needs no list: without it only a crash would leave something behind.
  }
}

function asPlaces(stored: unknown): string[] {
  return Array.isArray(stored) ? stored.filter((place) => typeof place === 'string') : []
}
