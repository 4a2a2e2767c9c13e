// The identifiers and names that this run of the program has replaced in what left the machine. In a follow-up question, or where
// only a line of a note goes along, nothing beside them may tell what they are. They live in memory only.

import { readAddress } from './addresses'
import type { MaskTerm } from './maskTerms'
import { isOrdinaryWord, readPersonName } from './personShape'
import { isRemembered } from './repeats'
import { findFirst } from './wordSearch'

/** With their categories, the latest last. */
const known = new Map<string, string>()
const MAX_KNOWN = 5000

export function listKnownIdentifiers(): ReadonlyMap<string, string> {
  return known
}

export function keepIdentifiers(identifiers: ReadonlyMap<string, string>): void {
  // 3栋 is anybody's in the next text.
  for (const [value, tag] of identifiers) if (isRemembered(value)) known.set(value, tag)
  for (const value of known.keys()) {
    if (known.size <= MAX_KNOWN) break
    known.delete(value)
  }
}

const names = new Set<string>()

/** Those that stand in the text. */
export function listKnownNames(text: string): MaskTerm[] {
  return [...names].flatMap((value) =>
    findFirst(text, value) >= 0 ? { value, kind: value.endsWith('公司') ? 'company' : 'person', isFound: true } : [],
  )
}

/** Only whole ones that are no words: 刘总 may be somebody else in the next text, and 田野 a field. */
export function keepNames(values: Iterable<string>): void {
  for (const value of values) {
    const isPerson =
      /^..?.$/.test(value) && readPersonName(value) === value && !readAddress(value) && !isOrdinaryWord(value)
    if (isPerson || (value.length > 5 && value.endsWith('公司'))) names.add(value)
  }
  for (const value of names) {
    if (names.size <= MAX_KNOWN) break
    names.delete(value)
  }
}
