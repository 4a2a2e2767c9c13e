// What the reader of names sees of each character: itself and its neighbours, alone and in pairs, what kinds of characters
// they are, which pairs come again in the text, and the words that it stands in and between. Each such trait is a number below
// `TRAIT_RANGE`.

import { divideIntoWords, KINDS_OF_WORDS, mix, PLACES_IN_WORD } from './textWords'

/** So many has each character. */
export const TRAITS = 21
export const TRAIT_RANGE = 1 << 21

/** Each stands for a name that is known already. */
export const KNOWN = { person: '\ue000', company: '\ue001', other: '\ue002' }

export type TextTraits = {
  /** `TRAITS` numbers for each character, one after another. */
  traits: Int32Array
  /** For each character the kind of its word, and where it stands there: a number below `WORD_PLACES`. */
  wordPlaces: Uint16Array
}

export const WORD_PLACES = KINDS_OF_WORDS * PLACES_IN_WORD

export function readTraits(text: string): TextTraits {
  const padded = PADDING + text + PADDING
  const codes = new Uint16Array(padded.length)
  const kinds = new Uint8Array(padded.length)
  const singles = new Int32Array(padded.length)
  for (let index = 0; index < padded.length; index++) {
    const code = padded.charCodeAt(index)
    codes[index] = code
    kinds[index] = KINDS[code] ?? 0
    singles[index] = mix(code, 1)
  }
  const pairs = new Int32Array(padded.length)
  for (let index = 0; index < padded.length; index++) pairs[index] = mix(singles[index] ?? 0, codes[index + 1] ?? 0)
  const repeats = findRepeats(pairs, kinds)
  const { starts, ends, ids, kinds: wordKinds, places } = divideIntoWords(padded)
  // The dictionary knows no signs and figures.
  const kindOfWord = (index: number) =>
    kinds[index] === HAN ? (wordKinds[index] ?? 0) : KINDS_OF_WORDS + (kinds[index] ?? 0)
  const traits = new Int32Array(text.length * TRAITS)
  const wordPlaces = new Uint16Array(text.length)
  for (let index = PADDING.length, start = 0; start < traits.length; index++, start += TRAITS) {
    const code = codes[index] ?? 0
    traits[start] = singles[index - 2] ?? 0
    traits[start + 1] = singles[index - 1] ?? 0
    traits[start + 2] = singles[index] ?? 0
    traits[start + 3] = singles[index + 1] ?? 0
    traits[start + 4] = singles[index + 2] ?? 0
    traits[start + 5] = pairs[index - 2] ?? 0
    traits[start + 6] = pairs[index - 1] ?? 0
    traits[start + 7] = pairs[index] ?? 0
    traits[start + 8] = pairs[index + 1] ?? 0
    traits[start + 9] = mix(singles[index - 1] ?? 0, codes[index + 1] ?? 0)
    traits[start + 10] = mix(joinBits(repeats, index - 2, 4, 1), 3)
    traits[start + 11] = mix(joinBits(kinds, index - 2, 5, 5), 4)
    traits[start + 12] = mix(joinBits(repeats, index - 1, 2, 1), code)
    const [wordStart, wordEnd] = [starts[index] ?? 0, ends[index] ?? 0]
    const [before, behind] = [Math.max(wordStart - 1, 0), Math.min(wordEnd, padded.length - 1)]
    const [beforeThat, behindThat] = [
      Math.max((starts[before] ?? 0) - 1, 0),
      Math.min(ends[behind] ?? 0, padded.length - 1),
    ]
    const place = places[index] ?? 0
    const kind = mix(kindOfWord(index), place)
    const [kindBefore, kindBehind] = [kindOfWord(before), kindOfWord(behind)]
    traits[start + 13] = mix(ids[index] ?? 0, place)
    traits[start + 14] = mix(ids[before] ?? 0, place)
    traits[start + 15] = mix(ids[behind] ?? 0, place)
    traits[start + 16] = mix(mix(ids[before] ?? 0, ids[behind] ?? 0), place)
    traits[start + 17] = kind
    traits[start + 18] = mix(mix(kind, kindBefore), kindBehind)
    traits[start + 19] = mix(mix(kindOfWord(beforeThat), kindBefore), place)
    traits[start + 20] = mix(mix(kindBehind, kindOfWord(behindThat)), place)
    wordPlaces[index - PADDING.length] = (wordKinds[index] ?? 0) * PLACES_IN_WORD + place
    // The same character is one trait before the name and another behind it.
    for (let trait = 0; trait < TRAITS; trait++) {
      traits[start + trait] = ((traits[start + trait] ?? 0) ^ (SALTS[trait] ?? 0)) & (TRAIT_RANGE - 1)
    }
  }
  return { traits, wordPlaces }
}

/** Nothing looks further to the sides. */
const PADDING = '\n\n\n'

/** One number out of several that have `bits` each. */
function joinBits(numbers: Uint8Array, start: number, count: number, bits: number): number {
  let joined = 0
  for (let index = start; index < start + count; index++) joined = (joined << bits) | (numbers[index] ?? 0)
  return joined
}

/** Marks each pair of Chinese characters that stands in the text more than once. */
function findRepeats(pairs: Int32Array, kinds: Uint8Array): Uint8Array {
  const counts = new Uint8Array(1 << 18)
  const slotOf = (index: number) => (pairs[index] ?? 0) & (counts.length - 1)
  const isHan = (index: number) => kinds[index] === HAN && kinds[index + 1] === HAN
  for (let index = 0; index < pairs.length; index++) {
    if (isHan(index)) counts[slotOf(index)] = Math.min((counts[slotOf(index)] ?? 0) + 1, 2)
  }
  return kinds.map((_, index) => (isHan(index) && (counts[slotOf(index)] ?? 0) > 1 ? 1 : 0))
}

const SALTS = Int32Array.from({ length: TRAITS }, (_, index) => mix(index + 1, 4))

const HAN = 1
const LETTER = 2
const KINDS = listKinds()

function listKinds(): Uint8Array {
  const kinds = new Uint8Array(0x10000)
  // With the halves of rare characters.
  kinds.fill(HAN, 0x3400, 0xa000).fill(HAN, 0xd800, 0xe000)
  // Latin with its accents, Greek, Cyrillic, Vietnamese, kana, Korean.
  kinds.fill(LETTER, 0x61, 0x7b).fill(LETTER, 0xc0, 0x530).fill(LETTER, 0x1e00, 0x1f00)
  kinds.fill(LETTER, 0x3041, 0x3100).fill(LETTER, 0xac00, 0xd7b0)
  const groups =
    '0123456789 ABCDEFGHIJKLMNOPQRSTUVWXYZ \n \t \u3000 ，,、 。！？!?；;… ：: （(【[ ）)】] “"「‘《 ”」’》 @ -_—–/·•'
  const others = [' ', ...groups.split(' '), KNOWN.person, KNOWN.company, KNOWN.other]
  for (const [index, group] of others.entries()) {
    for (const character of group) kinds[character.charCodeAt(0)] = LETTER + 1 + index
  }
  return kinds
}
