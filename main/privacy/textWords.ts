// Divides a text into words, tells of what kind each is, and what tells names apart: in 希望钟山软件付款, 希望 is a verb and 钟山 a place.
// The words, their kinds and how usual they are come from the dictionary of jieba (MIT licence); `npm run words` makes
// data/words.br of it. What is computed for each character, scripts/names/reader explains.

import fs from 'node:fs'
import { findResource, unpackResource } from '../base/resources'

/** So many traits has each character. */
export const TRAITS = 21
/** Each is a number below it. */
export const TRAIT_RANGE = 1 << 21
/** So many numbers belong to each trait: what it speaks for, and one to spare. */
export const STRIDE = 8
/** The kinds of words, and the places in one. */
export const WORD_PLACES = 32 * 16

/** As data/words.br numbers them. */
export const KIND = {
  none: 0,
  quality: 1,
  /** 陆续 */
  manner: 4,
  /** 东侧 */
  direction: 6,
  abbreviation: 10,
  common: 14,
  person: 15,
  place: 16,
  organisation: 17,
  other: 18,
  /** 江边 */
  somewhere: 23,
  time: 24,
  verb: 26,
}

/** Each stands for a name that is known already. */
export const KNOWN = { person: '\ue000', company: '\ue001', other: '\ue002' }

/** Of all ways to divide the text, the one that takes the most usual words. */
export function divideIntoWords(text: string): string[] {
  const { words } = divide(text)
  const numbers = new Int32Array(loadReader().memory.buffer, words, text.length * 4)
  const found: string[] = []
  for (let start = 0; start < text.length; ) {
    const end = numbers[start * 4 + 1] ?? text.length
    found.push(text.slice(start, end))
    start = end
  }
  return found
}

/** False for 来叔 in 后来叔公家. */
export function isBetweenWords(text: string, start: number, end: number): boolean {
  const from = Math.max(0, start - 4)
  const edges = new Set<number>()
  let place = from
  for (const word of divideIntoWords(text.slice(from, end + 4))) {
    edges.add(place)
    place += word.length
  }
  edges.add(place)
  return edges.has(start) && edges.has(end)
}

/** 古树, but neither 晓英 nor 鼎川, though books speak of the one. */
export function isDictionaryWord(word: string): boolean {
  const kind = kindOfWord(word)
  return ![KIND.none, KIND.person, KIND.organisation, KIND.other].includes(kind)
}

/** One of `KIND`, or another. */
export function kindOfWord(word: string): number {
  const { kindOf } = loadReader()
  return kindOf(write(word, TABLES.end), word.length)
}

export type TextTraits = {
  /** `TRAITS` numbers for each character, one after another. */
  traits: Int32Array
  /** For each character the kind of its word, and where it stands there: a number below `WORD_PLACES`. */
  wordPlaces: Uint16Array
}

export function readTraits(text: string): TextTraits {
  const traits = new Int32Array(text.length * TRAITS)
  const wordPlaces = readPieces(text, (start, end) => {
    const found = new Int32Array(loadReader().memory.buffer, TABLES.traits, (end - start) * TRAITS)
    traits.set(found, start * TRAITS)
  })
  return { traits, wordPlaces }
}

/** What all traits of each character speak for: `STRIDE` numbers. */
export function addUpTraits(text: string): { sums: Int16Array; wordPlaces: Uint16Array } {
  const sums = new Int16Array(text.length * STRIDE)
  const { memory, addUp } = loadReader()
  loadWeights()
  const wordPlaces = readPieces(text, (start, end) => {
    addUp(TABLES.traits, TABLES.weights, end - start, TABLES.sums)
    sums.set(new Int16Array(memory.buffer, TABLES.sums, (end - start) * STRIDE), start * STRIDE)
  })
  return { sums, wordPlaces }
}

/** Nothing looks further to the sides. */
const PADDING = '\n\n\n'
/** So many characters are read at once: their traits stay where the processor has them at hand. */
const PIECE = 4096

/** Calls `take` for each piece whose traits are in the memory. Returns the places in words. */
function readPieces(text: string, take: (start: number, end: number) => void): Uint16Array {
  const { memory, compare, readTraits } = loadReader()
  const { count, codes, words, kinds, places } = divide(PADDING + text + PADDING)
  compare(codes, count, kinds, TABLES.counts)
  for (let start = 0; start < text.length; start += PIECE) {
    const end = Math.min(start + PIECE, text.length)
    const [first, last] = [start + PADDING.length, end + PADDING.length]
    readTraits(codes, count, words, kinds, first, last, TABLES.traits, places + start * 2)
    take(start, end)
  }
  return new Uint16Array(memory.buffer, places, text.length).slice()
}

/** Where the memory has what is known of a text. */
type Places = Record<'count' | 'codes' | 'words' | 'kinds' | 'places', number>

function divide(text: string): Places {
  const { memory, divide } = loadReader()
  const count = text.length
  const codes = TABLES.end
  const words = align(codes + count * 2)
  const rest = words + count * 16
  const kinds = rest + (count + 1) * 4
  const places = align(kinds + count * 2)
  const missing = places + count * 2 - memory.buffer.byteLength
  if (missing > 0) memory.grow(Math.ceil(missing / PAGE))
  divide(write(text, codes), count, words, rest)
  return { count, codes, words, kinds, places }
}

const PAGE = 0x10000
const align = (place: number) => Math.ceil(place / 16) * 16

/** The dictionary has room for so many words. */
const SLOTS = 1 << 19
/** What the memory has before the text, in bytes. */
const TABLES = layOut({
  ids: SLOTS * 4,
  costs: SLOTS * 2,
  kinds: SLOTS,
  longest: 1 << 18,
  characters: 0x10000,
  counts: 1 << 18,
  traits: PIECE * TRAITS * 4,
  sums: PIECE * STRIDE * 2,
  weights: TRAIT_RANGE * STRIDE,
  end: 0,
})

function layOut<Name extends string>(sizes: Record<Name, number>): Record<Name, number> {
  let end = 0
  const places = { ...sizes }
  for (const name in sizes) {
    places[name] = end
    end += sizes[name]
  }
  return places
}

/** Returns the place, at which there is enough room. */
function write(text: string, place: number): number {
  const characters = new Uint16Array(loadReader().memory.buffer, place, text.length)
  for (let index = 0; index < text.length; index++) characters[index] = text.charCodeAt(index)
  return place
}

type Functions = Record<
  'setTables' | 'addWords' | 'divide' | 'compare' | 'readTraits' | 'addUp',
  (...numbers: number[]) => void
> & { kindOf: (codes: number, count: number) => number }
/** The types of Node.js don't know how a memory grows. */
type Memory = WebAssembly.Memory & { grow: (pages: number) => number }
type Reader = Functions & { memory: Memory }

let known: Reader | undefined

function loadReader(): Reader {
  if (known) return known
  const memory = new WebAssembly.Memory({ initial: Math.ceil(TABLES.end / PAGE) + SPARE_PAGES }) as Memory
  const module = new WebAssembly.Module(fs.readFileSync(findResource('data/reader.wasm')))
  known = { memory, ...(new WebAssembly.Instance(module, { env: { memory } }).exports as Functions) }
  new Uint8Array(memory.buffer).set(listCharacters(), TABLES.characters)
  known.setTables(TABLES.ids, TABLES.costs, TABLES.kinds, TABLES.longest, TABLES.characters)
  // Each line has a kind, a cost, and all words of both.
  for (const line of unpackResource('data/words.br').toString().split('\n')) {
    const [kind = '', cost = ''] = line.split(' ', 2)
    const words = line.slice(kind.length + cost.length + 2)
    known.addWords(write(words, TABLES.end), words.length, Number(kind), Number(cost))
  }
  return known
}

/** The longest line of data/words.br fits in. */
const SPARE_PAGES = 32

let hasWeights = false

/** `npm run names` makes the file. */
function loadWeights(): void {
  if (hasWeights) return
  const weights = unpackResource('data/names.br')
  if (weights.length !== TRAIT_RANGE * STRIDE) throw new Error('data/names.br is damaged')
  new Uint8Array(loadReader().memory.buffer).set(weights, TABLES.weights)
  hasWeights = true
}

/** Of what kind each character is. */
function listCharacters(): Uint8Array {
  const [han, letter] = [1, 2]
  const kinds = new Uint8Array(0x10000)
  // With the halves of rare characters.
  kinds.fill(han, 0x3400, 0xa000).fill(han, 0xd800, 0xe000)
  // Latin with its accents, Greek, Cyrillic, Vietnamese, kana, Korean.
  kinds.fill(letter, 0x61, 0x7b).fill(letter, 0xc0, 0x530).fill(letter, 0x1e00, 0x1f00)
  kinds.fill(letter, 0x3041, 0x3100).fill(letter, 0xac00, 0xd7b0)
  const groups =
    '0123456789 ABCDEFGHIJKLMNOPQRSTUVWXYZ \n \t \u3000 ，,、 。！？!?；;… ：: （(【[ ）)】] “"「‘《 ”」’》 @ -_—–/·•'
  const others = [' ', ...groups.split(' '), KNOWN.person, KNOWN.company, KNOWN.other]
  for (const [index, group] of others.entries()) {
    for (const character of group) kinds[character.charCodeAt(0)] = letter + 1 + index
  }
  return kinds
}
