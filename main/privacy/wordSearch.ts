// Finds many words in one pass over a text. One search for each word would read a long text some hundred times.

export type Place = { word: string; start: number }

/** All places of all words, those within longer words too, in the order of the text. A word has two characters at least. */
export function findWords(text: string, words: readonly string[]): Place[] {
  if (words.length === 0) return []
  // By the first two characters, then by length: ten thousand telephone numbers begin alike, and all have eleven figures.
  const byPair = new Map<number, Map<number, Set<string>>>()
  // Most characters and pairs begin no word, and are passed by without a look into the map.
  const [begins, pairs] = [new Uint8Array(0x10000), new Uint8Array(0x10000)]
  for (const word of new Set(words)) {
    const [first, second] = [word.charCodeAt(0), word.charCodeAt(1)]
    const pair = first * 0x10000 + second
    const byLength = byPair.get(pair) ?? new Map<number, Set<string>>()
    byPair.set(pair, byLength.set(word.length, (byLength.get(word.length) ?? new Set()).add(word)))
    begins[first] = 1
    pairs[pairAt(word, 0)] = 1
  }
  const places: Place[] = []
  for (let start = 0; start < text.length; start++) {
    const first = text.charCodeAt(start)
    if (!begins[first]) continue
    if (!pairs[pairAt(text, start)]) continue
    for (const [length, alike] of byPair.get(first * 0x10000 + text.charCodeAt(start + 1)) ?? []) {
      const word = text.slice(start, start + length)
      if (alike.has(word) && !cutsLatinWord(text, word, start)) places.push({ word, start })
    }
  }
  return places
}

/** Des is not in Design. */
function cutsLatinWord(text: string, word: string, start: number): boolean {
  const end = start + word.length
  return (
    joinsLetters(text.charCodeAt(start - 1), text.charCodeAt(start)) ||
    joinsLetters(text.charCodeAt(end - 1), text.charCodeAt(end))
  )
}

function joinsLetters(one: number, other: number): boolean {
  return isLatinLetter(one) && isLatinLetter(other)
}

function isLatinLetter(code: number): boolean {
  return (code >= 0x41 && code <= 0x5a) || (code >= 0x61 && code <= 0x7a)
}

/** The places that don't overlap. A longer word goes first, and what it covers is closed to the shorter ones. */
export function findSeparateWords(text: string, words: readonly string[]): Place[] {
  const covered = new Uint8Array(text.length)
  return findWords(text, words)
    .sort((a, b) => b.word.length - a.word.length || a.start - b.start)
    .filter(({ word, start }) => {
      const end = start + word.length
      if (covered.subarray(start, end).includes(1)) return false
      covered.fill(1, start, end)
      return true
    })
    .sort((a, b) => a.start - b.start)
}

/** The words are looked for in `searched`, which may write the text otherwise, character by character. */
export function replaceWords(
  text: string,
  words: readonly string[],
  replace: (word: string, written: string) => string,
  searched = text,
): string {
  let result = ''
  let position = 0
  for (const { word, start } of findSeparateWords(searched, words)) {
    result += text.slice(position, start) + replace(word, text.slice(start, start + word.length))
    position = start + word.length
  }
  return result + text.slice(position)
}

/** As `text.indexOf(word)`, for a long text that is asked for thousands of words. */
export function findFirst(text: string, word: string): number {
  if (word.length < 2) return text.indexOf(word)
  for (const start of findEach(text, word)) return start
  return -1
}

/** The places of one word, for a long text that is asked for thousands of words. It has two characters at least. */
export function* findEach(text: string, word: string): Generator<number> {
  const { first, next } = listPairs(text)
  for (let start = first[pairAt(word, 0)] ?? -1; start >= 0; start = next[start] ?? -1) {
    if (text.startsWith(word, start)) yield start
  }
}

/** Where each pair of characters stands first, and for each place where its pair stands next. */
type Pairs = { text: string; first: Int32Array; next: Int32Array }

function listPairs(text: string): Pairs {
  const known = lastPairs.find((pairs) => pairs.text === text)
  if (known) {
    // Two long texts are compared character by character, unless they are one and the same.
    known.text = text
    return known
  }
  const first = new Int32Array(1 << 16).fill(-1)
  const next = new Int32Array(text.length)
  for (let start = text.length - 2; start >= 0; start--) {
    const pair = pairAt(text, start)
    next[start] = first[pair] ?? -1
    first[pair] = start
  }
  const pairs = { text, first, next }
  lastPairs = [pairs, ...lastPairs.slice(0, MAX_TEXTS - 1)]
  return pairs
}

const pairAt = (text: string, start: number) => (text.charCodeAt(start) * 8191 + text.charCodeAt(start + 1)) & 0xffff
/** A text and what is left of it without some names are asked in turns. */
let lastPairs: readonly Pairs[] = []
const MAX_TEXTS = 4

/** False for a word of which no two characters stand together in any of the texts: so a long roster costs next to nothing. */
export function createPairFilter(...texts: string[]): (word: string) => boolean {
  // One bit for each pair.
  const pairs = new Uint8Array(1 << 17)
  const keyOf = (letters: string, index: number) =>
    (letters.charCodeAt(index) * 8191 + letters.charCodeAt(index + 1)) & 0xfffff
  for (const text of texts) {
    for (let index = 0; index < text.length - 1; index++) {
      const key = keyOf(text, index)
      pairs[key >> 3] = (pairs[key >> 3] ?? 0) | (1 << (key & 7))
    }
  }
  return (word) => {
    for (let index = 0; index < word.length - 1; index++) {
      const key = keyOf(word, index)
      if ((pairs[key >> 3] ?? 0) & (1 << (key & 7))) return true
    }
    return false
  }
}
