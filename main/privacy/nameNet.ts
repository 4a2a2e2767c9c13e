// Reads a second time what the table of weights isn't sure of. A small neural net sees further to both sides, and the two err
// less together than each alone. scripts/names/net.py has learnt it from the same texts.

import fs from 'node:fs'
import { findResource, unpackResource } from '../base/resources'
import { LABEL, LABELS } from './nameModel'
import { WORD_PLACES } from './textWords'

/** Where the table is surer than this, it reads alone. */
const CLEAR = 0.97
/** Nothing further from a character changes what the net says of it. */
const REACH = 11
/** So many characters are read at once, beside `REACH` to both sides. */
const PIECE = 2000

/** Makes `shares`, as `weighLabels` gives them, the mean of both where they aren't clear. */
export function readAgain(text: string, wordPlaces: Uint16Array, shares: Float32Array): void {
  for (let start = 0; start < text.length; start += PIECE) {
    const end = Math.min(text.length, start + PIECE)
    const first = Math.max(0, start - REACH)
    const unclear = new Uint8Array(Math.min(text.length, end + REACH) - first)
    for (let place = start; place < end; place++) if (!isClear(shares, place * LABELS)) unclear[place - first] = 1
    if (!unclear.includes(1)) continue
    const layer = readPiece(text.slice(first, first + unclear.length), wordPlaces.subarray(first), unclear)
    for (let place = start; place < end; place++) {
      if (unclear[place - first]) joinShares(shares, place * LABELS, layer, place - first)
    }
  }
}

function isClear(shares: Float32Array, start: number): boolean {
  for (let label = 0; label < LABELS; label++) if ((shares[start + label] ?? 0) > CLEAR) return true
  return false
}

/** A name that slips through is worse than a word that is asked about. */
const NOTHING = 0.6

/** The geometric mean. */
function joinShares(shares: Float32Array, start: number, layer: Int16Array, place: number): void {
  weighLayer(layer, place)
  let highest = -Infinity
  for (let label = 0; label < LABELS; label++) highest = Math.max(highest, speaks[label] ?? 0)
  let total = 0
  for (let label = 0; label < LABELS; label++) {
    // Neither rules out alone what the other sees.
    const both = Math.exp(((speaks[label] ?? 0) - highest) / 2) * Math.sqrt((shares[start + label] ?? 0) + 1e-6)
    const mean = label === LABEL.nothing ? both * NOTHING : both
    shares[start + label] = mean
    total += mean
  }
  for (let label = 0; label < LABELS; label++) shares[start + label] = (shares[start + label] ?? 0) / total
}

/** So many numbers describe a character, its word, the pair that it begins, and each character in the layers. */
const [CHARACTER, WORD, PAIR, WIDTH] = [64, 16, 24, 96]
const SEEN = CHARACTER + WORD + PAIR
/** The first layer sees two characters to each side, and the others go so far beyond. */
const TAPS = 5
const DISTANCES = [1, 2, 4, 1]
/** Each character has as many ids: its own, that of its place in a word, and that of the pair. */
const IDS = 3
/** What 1 is among the weights, and in the layers. */
const [WEIGHT_UNIT, LAYER_UNIT] = [1024, 256]
/** What is beside the text, and all characters that the net doesn't know. */
const [BESIDE, UNKNOWN] = [0, 1]

/** `WIDTH` numbers for each character that is wanted. */
function readPiece(text: string, wordPlaces: Uint16Array, wanted: Uint8Array): Int16Array {
  const net = loadNet()
  const { numbers, places, begin, goOn } = net
  const count = text.length
  // Each layer needs somewhat more of the one before.
  const wantedOfLayers = [wanted]
  for (const distance of DISTANCES.toReversed()) {
    wantedOfLayers.unshift(widen(wantedOfLayers[0] ?? wanted, distance))
  }
  const tables = new Uint32Array(numbers.buffer, places.wantedTables, (count + TAPS - 1) * IDS).fill(BESIDE)
  const seen = widen(widen(wantedOfLayers[0] ?? wanted, 1), 1)
  for (let index = 0; index < count; index++) {
    if (!seen[index]) continue
    const at = (index + (TAPS >> 1)) * IDS
    tables[at] = findTable(net, net.idsOfCodes[text.charCodeAt(index)] ?? UNKNOWN)
    tables[at + 1] = findTable(net, net.firstWord + (wordPlaces[index] ?? 0))
    tables[at + 2] = findTable(net, net.idsOfPairs.get(pairAt(text, index)) ?? net.firstPair)
  }
  // Beside the text is nothing, though a longer piece may have been there.
  for (const layer of places.layers) numbers.fill(0, layer / 2 + count * WIDTH, layer / 2 + (count + 4) * WIDTH)
  const bytes = new Uint8Array(numbers.buffer)
  let [input = 0, output = 0] = places.layers
  bytes.set(wantedOfLayers[0] ?? wanted, places.wanted)
  begin(places.wantedTables, places.tables, FIRST_BIAS, input, count, TAPS, places.wanted)
  for (const [index, distance] of DISTANCES.entries()) {
    bytes.set(wantedOfLayers[index + 1] ?? wanted, places.wanted)
    goOn(input, distance, index * LAYER_SIZE, output, count, places.found, places.wanted)
    ;[input, output] = [output, input]
  }
  return numbers.subarray(input / 2, input / 2 + count * WIDTH)
}

const pairAt = (text: string, index: number) => text.charCodeAt(index) * 0x10000 + (text.charCodeAt(index + 1) || 0)

/** With the characters `distance` before and behind. */
function widen(wanted: Uint8Array, distance: number): Uint8Array {
  const wide = wanted.slice()
  for (let index = 0; index < wanted.length; index++) {
    if (!wanted[index]) continue
    if (index >= distance) wide[index - distance] = 1
    if (index + distance < wide.length) wide[index + distance] = 1
  }
  return wide
}

/** What speaks for each label of the character that was weighed last, as powers of e. */
const speaks = new Float64Array(LABELS)

function weighLayer(layer: Int16Array, place: number): void {
  const { last, lastBias } = loadNet()
  for (let label = 0; label < LABELS; label++) speaks[label] = (lastBias[label] ?? 0) / WEIGHT_UNIT
  for (let index = 0; index < WIDTH; index++) {
    const number = (layer[place * WIDTH + index] ?? 0) / LAYER_UNIT / WEIGHT_UNIT
    if (number === 0) continue
    for (let label = 0; label < LABELS; label++) {
      speaks[label] = (speaks[label] ?? 0) + number * (last[index * LABELS + label] ?? 0)
    }
  }
}

/** In bytes: for each further layer its weights and what its sums begin with, and then that of the first. */
const LAYER_SIZE = 3 * WIDTH * WIDTH * 2 + WIDTH * 4
const FIRST_BIAS = DISTANCES.length * LAYER_SIZE
const ROW = WIDTH * 2

type Compute = (...numbers: number[]) => void
type Net = {
  /** The memory of the functions, which scripts/names/reader explains. */
  numbers: Int16Array
  describe: Compute
  begin: Compute
  goOn: Compute
  /** Where in the memory they find what they need. */
  places: { first: number; tables: number; layers: number[]; wantedTables: number; found: number; wanted: number }
  idsOfCodes: Uint16Array
  idsOfPairs: ReadonlyMap<number, number>
  /** Behind the ids of all characters come those of the places in words, and then those of pairs, of which the first
   *  is any that the net doesn't know. */
  firstWord: number
  firstPair: number
  /** The number of each id's table, or 0 where none is there yet. They stand in the order in which texts have asked for them: a
   *  text needs a third of them, and side by side they take as much less memory. */
  tableOfId: Uint32Array
  tableCount: number
  kinds: readonly { begin: number; rows: number; length: number; offset: number }[]
  last: Int16Array
  lastBias: Int16Array
}

let known: Net | undefined

function loadNet(): Net {
  if (known) return known
  const file = unpackResource('data/net.br')
  const lineEnd = file.indexOf('\n')
  // The characters that the net knows, and the pairs, each as one number.
  const [codes, pairCodes]: [number[], number[]] = JSON.parse(file.toString('utf8', 0, lineEnd))
  const stored = new Int16Array(Uint8Array.from(file.subarray(lineEnd + 1)).buffer)
  let size = 0
  const reserve = (bytes: number) => {
    size += bytes
    return size - bytes
  }
  // As they stand in the file.
  reserve(FIRST_BIAS + ROW)
  const last = reserve(WIDTH * LABELS * 2)
  const lastBias = reserve(LABELS * 2)
  const first = reserve(TAPS * SEEN * ROW)
  const characters = reserve((codes.length + 2) * CHARACTER * 2)
  const words = reserve(WORD_PLACES * WORD * 2)
  const pairCount = pairCodes.length + 1
  const pairs = reserve(pairCount * PAIR * 2)
  if (size !== stored.byteLength) throw new Error('data/net.br is damaged')
  // Ids have four bytes.
  reserve(size % 4)

  const firstWord = codes.length + 2
  const firstPair = firstWord + WORD_PLACES
  const idCount = firstPair + pairCount
  const tables = reserve(idCount * TAPS * ROW)
  const longest = PIECE + 2 * REACH
  // Beside the text are rows of zeros.
  const places = {
    first,
    tables,
    layers: [0, 1].map(() => reserve((longest + 8) * ROW) + 4 * ROW),
    wantedTables: reserve((longest + TAPS) * IDS * 4),
    found: reserve(3 * WIDTH * 4),
    wanted: reserve(longest),
  }
  const memory = new WebAssembly.Memory({ initial: Math.ceil(size / 0x10000) })
  const numbers = new Int16Array(memory.buffer)
  numbers.set(stored)

  const module = new WebAssembly.Module(fs.readFileSync(findResource('data/reader.wasm')))
  const { describe, begin, goOn } = new WebAssembly.Instance(module, { env: { memory } }).exports as Record<
    string,
    Compute
  >
  if (!describe || !begin || !goOn) throw new Error('data/reader.wasm is damaged')
  const idsOfCodes = new Uint16Array(0x10000).fill(UNKNOWN)
  for (const [index, code] of codes.entries()) idsOfCodes[code] = index + 2
  const idsOfPairs = new Map(pairCodes.map((pair, index) => [pair, firstPair + 1 + index]))
  // What each id is described by.
  const kinds = [
    { begin: firstPair, rows: pairs, length: PAIR, offset: CHARACTER + WORD },
    { begin: firstWord, rows: words, length: WORD, offset: CHARACTER },
    { begin: 0, rows: characters, length: CHARACTER, offset: 0 },
  ]
  known = {
    numbers,
    describe,
    begin,
    goOn,
    places,
    idsOfCodes,
    idsOfPairs,
    firstWord,
    firstPair,
    tableOfId: new Uint32Array(idCount),
    // That of `BESIDE` has only zeros.
    tableCount: 1,
    kinds,
    last: numbers.subarray(last / 2, lastBias / 2),
    lastBias: numbers.subarray(lastBias / 2, first / 2),
  }
  return known
}

/** The number of the table that has what an id tells the first layer of the characters around it: added up once for all texts. */
function findTable(net: Net, id: number): number {
  const known = net.tableOfId[id]
  if (known) return known
  const { describe, places, kinds } = net
  const { begin = 0, rows = 0, length = 0, offset = 0 } = kinds.find((kind) => id >= kind.begin) ?? {}
  const table = net.tableCount++
  const weights = places.first + offset * ROW
  describe(rows + (id - begin) * length * 2, length, weights, SEEN * ROW, TAPS, places.tables + table * TAPS * ROW)
  net.tableOfId[id] = table
  return table
}
