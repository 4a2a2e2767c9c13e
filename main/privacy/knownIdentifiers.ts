// The identifiers that this run of the program has replaced in what left the machine. In a follow-up question, or in a note
// that the assistant has written of them, nothing beside them may tell what they are. They live in memory only.

/** With their categories, the latest last. */
const known = new Map<string, string>()
const MAX_KNOWN = 5000

export function listKnownIdentifiers(): ReadonlyMap<string, string> {
  return known
}

export function keepIdentifiers(identifiers: ReadonlyMap<string, string>): void {
  // A street without its house is anybody's in the next text.
  for (const [value, tag] of identifiers) if (/\d/.test(value)) known.set(value, tag)
  for (const value of known.keys()) {
    if (known.size <= MAX_KNOWN) break
    known.delete(value)
  }
}
