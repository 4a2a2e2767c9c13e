// The machine's own record of what left it: sizes and counts, never content. Requests to models and all others have room
// of their own, since the uploads of usage statistics would push the requests to models out.

import type { EgressEntry } from '../../shared/privacy/egress'
import { settingsFile } from '../base/settingsFile'

/** This many entries with a model are kept, and as many without. */
export const MAX_ENTRIES = 500

const ledgerFile = settingsFile('egress-log.json', soundEntries)
/** What the file holds, oldest first. Only this process writes it, so it is read once. */
let written: EgressEntry[] | undefined
/** Entries that could not be written yet. The next one takes them along. */
let unwritten: EgressEntry[] = []

/** Never fails: a request goes on when the ledger can't be written. */
export function recordEgressEntry(record: Omit<EgressEntry, 'at'>): void {
  unwritten.push({ at: new Date().toISOString(), ...record, masked: { ...record.masked } })
  try {
    written = ledgerFile.change((stored) => keepNewest([...stored, ...unwritten]))
    unwritten = []
  } catch (error) {
    console.error('Failed to write egress log:', error)
  }
}

/** Newest first. While the file can't be read, these are the entries of this run. */
export function listEgressEntries(limit = Number.POSITIVE_INFINITY): EgressEntry[] {
  try {
    return readEgressEntries().slice(0, limit)
  } catch (error) {
    console.error('Failed to read egress log:', error)
    return unwritten.toReversed().slice(0, limit)
  }
}

/** Newest first. Throws when the file can't be read. */
export function readEgressEntries(): EgressEntry[] {
  written ??= ledgerFile.read()
  return keepNewest([...written, ...unwritten]).reverse()
}

/** Answers how many entries there were. Throws when the file can't be written: then they are all still there. */
export function clearEgressEntries(): number {
  const count = readEgressEntries().length
  if (count === 0) return 0
  written = ledgerFile.change(() => [])
  unwritten = []
  return count
}

function keepNewest(entries: EgressEntry[]): EgressEntry[] {
  const room = { models: MAX_ENTRIES, others: MAX_ENTRIES }
  return entries
    .toReversed()
    .filter(({ model }) => room[model ? 'models' : 'others']-- > 0)
    .reverse()
}

/** Entries of another shape, which only a hand or another program can have written, are left out. */
function soundEntries(stored: unknown): EgressEntry[] {
  return Array.isArray(stored) ? stored.filter(isEntry) : []
}

function isEntry(value: Partial<EgressEntry> | null): value is EgressEntry {
  return (
    typeof value?.at === 'string' &&
    typeof value.feature === 'string' &&
    typeof value.host === 'string' &&
    typeof value.model === 'string' &&
    typeof value.bytes === 'number' &&
    typeof value.masked === 'object' &&
    value.masked !== null
  )
}
