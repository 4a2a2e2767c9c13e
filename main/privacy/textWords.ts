// Divides a text into words, and tells of what kind each is: in 希望钟山软件付款, 希望 is a verb and 钟山 a place. The words, their
// kinds and how usual they are come from the dictionary of jieba (MIT licence); `npm run words` makes data/words.br of it.

import fs from 'node:fs'
import { brotliDecompressSync } from 'node:zlib'
import { findResource } from '../base/resources'

/** For each character of the text, what is known of the word that it stands in. */
export type TextWords = {
  starts: Int32Array
  ends: Int32Array
  /** The same number for the same word. */
  ids: Int32Array
  /** Below `KINDS_OF_WORDS`: verbs, places, persons … 0 is none that the dictionary has. */
  kinds: Uint8Array
  /** Below `PLACES_IN_WORD`: whether the character begins it, ends it, or both. */
  places: Uint8Array
}

export const KINDS_OF_WORDS = 32
export const PLACES_IN_WORD = 16

/** Of all ways to divide it, the one that takes the most usual words. */
export function divideIntoWords(text: string): TextWords {
  const { slots, costs, kinds: kindsOfSlots, longest } = loadWords()
  const found = {
    starts: new Int32Array(text.length),
    ends: new Int32Array(text.length),
    ids: new Int32Array(text.length),
    kinds: new Uint8Array(text.length),
    places: new Uint8Array(text.length),
  }
  /** What the text costs from each character on. */
  const rest = new Uint32Array(text.length + 1)
  for (let start = text.length - 1; start >= 0; start--) {
    const last = Math.min(text.length, start + Math.max(1, longest[text.charCodeAt(start)] ?? 0))
    let least = Infinity
    let id = 0
    for (let end = start + 1; end <= last; end++) {
      id = mix(id, text.charCodeAt(end - 1))
      const slot = findSlot(slots, id)
      const isKnown = slots[slot] === id
      const cost = (isKnown ? (costs[slot] ?? 0) : UNKNOWN_COST) + (rest[end] ?? 0)
      if (cost >= least || (!isKnown && end > start + 1)) continue
      least = cost
      found.ends[start] = end
      found.ids[start] = id
      found.kinds[start] = isKnown ? (kindsOfSlots[slot] ?? 0) : 0
    }
    rest[start] = least
  }
  for (let start = 0; start < text.length; ) {
    const end = found.ends[start] ?? 0
    found.starts.fill(start, start, end)
    found.ends.fill(end, start, end)
    found.ids.fill(found.ids[start] ?? 0, start, end)
    found.kinds.fill(found.kinds[start] ?? 0, start, end)
    for (let at = start; at < end; at++) found.places[at] = Math.min(at - start, 3) * 4 + Math.min(end - 1 - at, 3)
    start = end
  }
  return found
}

/** 古树, but neither 晓英 nor 鼎川, though books speak of the one. */
export function isDictionaryWord(word: string): boolean {
  const kind = kindOfWord(word)
  return ![KIND.none, KIND.person, KIND.organisation, KIND.other].includes(kind)
}

/** As data/words.br numbers them. */
export const KIND = { none: 0, common: 14, person: 15, place: 16, organisation: 17, other: 18 }

export function kindOfWord(word: string): number {
  const { slots, kinds } = loadWords()
  const slot = findSlot(slots, idOf(word))
  return slots[slot] === 0 ? 0 : (kinds[slot] ?? 0)
}

/** One number out of two, so that others hardly give the same. */
export function mix(one: number, other: number): number {
  let hash = Math.imul(one ^ Math.imul(other, 0x9e3779b1), 0x85ebca6b)
  hash = Math.imul(hash ^ (hash >>> 15), 0x2c1b3c6d)
  return hash ^ (hash >>> 13)
}

/** A character that is no word. */
const UNKNOWN_COST = 18 * 16

type Words = {
  /** The ids of all words, each where `findSlot` looks for it. */
  slots: Int32Array
  /** The less, the more usual. */
  costs: Uint16Array
  kinds: Uint8Array
  /** How long words get that begin with a character. */
  longest: Uint8Array
}

function idOf(word: string): number {
  let id = 0
  for (let index = 0; index < word.length; index++) id = mix(id, word.charCodeAt(index))
  return id
}

function findSlot(slots: Int32Array, id: number): number {
  let slot = id & (slots.length - 1)
  while (slots[slot] !== 0 && slots[slot] !== id) slot = (slot + 1) & (slots.length - 1)
  return slot
}

let known: Words | undefined

/** Each line of the file has a kind, a cost, and all words of both. */
function loadWords(): Words {
  if (known) return known
  const size = 1 << 19
  known = {
    slots: new Int32Array(size),
    costs: new Uint16Array(size),
    kinds: new Uint8Array(size),
    longest: new Uint8Array(0x10000),
  }
  for (const line of brotliDecompressSync(fs.readFileSync(findResource('data/words.br')))
    .toString()
    .split('\n')) {
    const [kind, cost, ...words] = line.split(' ')
    for (const word of words) {
      const id = idOf(word)
      const slot = findSlot(known.slots, id)
      known.slots[slot] = id
      known.costs[slot] = Number(cost)
      known.kinds[slot] = Number(kind)
      const first = word.charCodeAt(0)
      known.longest[first] = Math.max(known.longest[first] ?? 0, word.length)
    }
  }
  return known
}
