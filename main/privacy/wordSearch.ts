// Finds many words in one pass over a text. One search for each word would read a long text some hundred times.

import { reachesIntoNextWord } from './personShape'
import { rememberTexts } from './remember'

export type Place = { word: string; start: number }

/** True for a word that is looked for whatever the sentence says there, as one that is never sent. */
type IsEverywhere = (word: string) => boolean
const NOWHERE: IsEverywhere = () => false

/** All places of all words, those within longer words too, in the order of the text. Single characters are no words. */
export function findWords(text: string, words: readonly string[], isEverywhere = NOWHERE): Place[] {
  if (words.length === 0) return []
  // Most pairs of characters begin no word, and are passed by without a look into the map.
  const begins = new Uint8Array(PAIRS)
  const all: Beginning = { word: '', longer: undefined }
  for (const word of words) {
    if (word.length < 2) continue
    begins[pairAt(word, 0)] = 1
    let beginning = all
    for (let index = 0; index < word.length; index++) beginning = stepTo(beginning, word.charCodeAt(index))
    beginning.word = word
  }
  const places: Place[] = []
  const pairs = readPairs(text)
  for (let start = 0; start < pairs.length; start++) {
    if (!begins[pairs[start] ?? 0]) continue
    let beginning: Beginning | undefined = all
    let shorter = ''
    for (let next = start; beginning; next++) {
      const { word, longer }: Beginning = beginning
      if (word) {
        const isWhole = isEverywhere(word) || !reachesIntoNextWord(text, word, start, shorter)
        if (isWhole && !cutsLatinWord(text, word, start)) places.push({ word, start })
        shorter ||= word
      }
      beginning = longer?.get(text.charCodeAt(next))
    }
  }
  return places
}

/** What a word may begin with: the word itself, if it ends here, and those that go on, by their next character. */
type Beginning = { word: string; longer: Map<number, Beginning> | undefined }

function stepTo(beginning: Beginning, code: number): Beginning {
  beginning.longer ??= new Map()
  const known = beginning.longer.get(code)
  if (known) return known
  const longer = { word: '', longer: undefined }
  beginning.longer.set(code, longer)
  return longer
}

/** Des is not in Design, but Vivian in HRVivian. */
function cutsLatinWord(text: string, word: string, start: number): boolean {
  const end = start + word.length
  return (
    (joinsLetters(text.charCodeAt(start - 1), text.charCodeAt(start)) &&
      !POST_AND_NAME.test(text.slice(Math.max(0, start - 2), start + 2))) ||
    joinsLetters(text.charCodeAt(end - 1), text.charCodeAt(end))
  )
}

function joinsLetters(one: number, other: number): boolean {
  return isLatinLetter(one) && isLatinLetter(other)
}

const POST_AND_NAME = /^[A-Z]{3}[a-z]$/

/** ü and ệ too. */
function isLatinLetter(code: number): boolean {
  return (
    (code >= 0x41 && code <= 0x5a) ||
    (code >= 0x61 && code <= 0x7a) ||
    (code >= 0xc0 && code <= 0x24f && code !== 0xd7 && code !== 0xf7) ||
    (code >= 0x1e00 && code <= 0x1eff)
  )
}

/** The places that don't overlap. A longer word goes first, and what it covers is closed to the shorter ones. */
export function findSeparateWords(text: string, words: readonly string[], isEverywhere = NOWHERE): Place[] {
  const places = findWords(text, words, isEverywhere)
  // The length of each word where it starts, and 1 at its other characters.
  const covered = new Uint32Array(text.length)
  for (const { word, start } of places.toSorted((a, b) => b.word.length - a.word.length)) {
    const end = start + word.length
    // What covers a part of it is no shorter, and so covers an end.
    if (covered[start] || covered[end - 1]) continue
    covered.fill(1, start, end)
    covered[start] = word.length
  }
  return places.filter(({ word, start }) => covered[start] === word.length)
}

/** The words are looked for in `searched`, which may write the text otherwise, character by character. */
export function replaceWords(
  text: string,
  words: readonly string[],
  replace: (word: string, written: string) => string,
  searched = text,
  isEverywhere = NOWHERE,
): string {
  let result = ''
  let position = 0
  for (const { word, start } of findSeparateWords(searched, words, isEverywhere)) {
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
  const { first, next } = linkPairs(text)
  for (let start = first[pairAt(word, 0)] ?? -1; start >= 0; start = next[start] ?? -1) {
    if (text.startsWith(word, start)) yield start
  }
}

const pairOf = (first: number, second: number) => (first * 8191 + second) & (PAIRS - 1)
const pairAt = (text: string, start: number) => pairOf(text.charCodeAt(start), text.charCodeAt(start + 1))
const PAIRS = 1 << 16

/** The pair of characters that begins at each place. */
const readPairs = rememberTexts((text) => {
  const pairs = new Uint16Array(Math.max(text.length - 1, 0))
  let next = text.charCodeAt(0)
  for (let start = 0; start < pairs.length; start++) {
    const code = next
    next = text.charCodeAt(start + 1)
    pairs[start] = pairOf(code, next)
  }
  return pairs
})

/** Where each pair stands first, and for each place where its pair stands next. */
const linkPairs = rememberTexts((text) => {
  const pairs = readPairs(text)
  const first = new Int32Array(PAIRS).fill(-1)
  const next = new Int32Array(pairs.length)
  for (let start = pairs.length - 1; start >= 0; start--) {
    const pair = pairs[start] ?? 0
    next[start] = first[pair] ?? -1
    first[pair] = start
  }
  return { first, next }
})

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
