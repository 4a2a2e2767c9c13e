// Divides a text into words, and tells what the reader of names sees of each character: itself and its neighbours, alone and in
// pairs, what kinds of characters they are, which pairs come again in the text, and the words that it stands in and between.
// Each such trait is a number below `TRAIT_RANGE`, and speaks for or against each label.

/** So many has each character. */
const TRAITS: usize = 21
const TRAIT_RANGE: i32 = 1 << 21
const SLOTS: i32 = 1 << 19
const PAIRS: i32 = 1 << 18
const KINDS_OF_WORDS: i32 = 32
const HAN: i32 = 1
/** A character that is no word. */
const UNKNOWN_COST: u32 = 18 * 16

/** The ids of all words, each where `findSlot` looks for it, how seldom each is used, and of what kind it is. */
let slots: usize = 0
let costs: usize = 0
let kindsOfSlots: usize = 0
/** How long words get that begin with two characters: one byte for each of `PAIRS`. */
let longest: usize = 0
/** Of what kind each character is. */
let kindsOfCodes: usize = 0

export function setTables(ids: usize, seldom: usize, kinds: usize, lengths: usize, characters: usize): void {
  slots = ids
  costs = seldom
  kindsOfSlots = kinds
  longest = lengths
  kindsOfCodes = characters
}

/** One number out of two, so that others hardly give the same. */
// @ts-ignore: AssemblyScript has decorators for functions.
@inline
function mix(one: i32, other: i32): i32 {
  let hash = (one ^ (other * 0x9e3779b1)) * 0x85ebca6b
  hash = (hash ^ (hash >>> 15)) * 0x2c1b3c6d
  return hash ^ (hash >>> 13)
}

function findSlot(id: i32): usize {
  let slot = id & (SLOTS - 1)
  while (true) {
    const found = load<i32>(slots + (usize(slot) << 2))
    if (found === 0 || found === id) return slot
    slot = (slot + 1) & (SLOTS - 1)
  }
}

// @ts-ignore
@inline
function lengthOf(codes: usize, start: i32): usize {
  return longest + (mix(codeAt(codes, start), codeAt(codes, start + 1)) & (PAIRS - 1))
}

/** Takes up words with blanks between them. */
export function addWords(codes: usize, count: i32, kind: i32, cost: i32): void {
  for (let start = 0, end = 0; start < count; start = end + 1) {
    let id = 0
    for (end = start; end < count && codeAt(codes, end) !== 0x20; end++) id = mix(id, codeAt(codes, end))
    const slot = findSlot(id)
    store<i32>(slots + (slot << 2), id)
    store<u16>(costs + (slot << 1), cost)
    store<u8>(kindsOfSlots + slot, kind)
    if (end < start + 2) continue
    const length = lengthOf(codes, start)
    store<u8>(length, max(load<u8>(length), u8(end - start)))
  }
}

/** 0 for what is no word. */
export function kindOf(codes: usize, count: i32): i32 {
  let id = 0
  for (let index = 0; index < count; index++) id = mix(id, codeAt(codes, index))
  const slot = findSlot(id)
  return load<i32>(slots + (slot << 2)) === id ? load<u8>(kindsOfSlots + slot) : 0
}

// @ts-ignore
@inline
function codeAt(codes: usize, index: i32): i32 {
  return load<u16>(codes + (usize(index) << 1))
}

// What is known of the word that each character stands in, 16 bytes for each.
const START: usize = 0
const END: usize = 4
const ID: usize = 8
const KIND: usize = 12
const PLACE: usize = 13

/** Of all ways to divide the text, the one that takes the most usual words. `rest` is room for one number more than it has characters. */
export function divide(codes: usize, count: i32, words: usize, rest: usize): void {
  store<u32>(rest + (usize(count) << 2), 0)
  for (let start = count - 1; start >= 0; start--) {
    const last = start + 1 < count ? min(count, start + max(1, i32(load<u8>(lengthOf(codes, start))))) : count
    const word = words + (usize(start) << 4)
    let least = u32.MAX_VALUE
    let id = 0
    for (let end = start + 1; end <= last; end++) {
      id = mix(id, codeAt(codes, end - 1))
      const slot = findSlot(id)
      const isKnown = load<i32>(slots + (slot << 2)) === id
      const cost = (isKnown ? u32(load<u16>(costs + (slot << 1))) : UNKNOWN_COST) + load<u32>(rest + (usize(end) << 2))
      if (cost >= least || (!isKnown && end > start + 1)) continue
      least = cost
      store<i32>(word, end, END)
      store<i32>(word, id, ID)
      store<u8>(word, isKnown ? load<u8>(kindsOfSlots + slot) : 0, KIND)
    }
    store<u32>(rest + (usize(start) << 2), least)
  }
  for (let start = 0; start < count; ) {
    const first = words + (usize(start) << 4)
    const end = load<i32>(first, END)
    for (let at = start; at < end; at++) {
      const word = words + (usize(at) << 4)
      store<i32>(word, start, START)
      store<i32>(word, end, END)
      store<i32>(word, load<i32>(first, ID), ID)
      store<u8>(word, load<u8>(first, KIND), KIND)
      store<u8>(word, min(at - start, 3) * 4 + min(end - 1 - at, 3), PLACE)
    }
    start = end
  }
}

/** The sign that a number stands for is none of the dictionary's. */
// @ts-ignore
@inline
function kindOfWord(kinds: usize, words: usize, index: i32): i32 {
  const kind = i32(load<u8>(kinds + index))
  return kind === HAN ? load<u8>(words + (usize(index) << 4), KIND) : KINDS_OF_WORDS + kind
}

/** The same trait is one thing of the character itself and another of the next. */
// @ts-ignore
@inline
function salt(trait: i32, index: i32): i32 {
  return (trait ^ mix(index + 1, 4)) & (TRAIT_RANGE - 1)
}

/** Writes for each character of what kind it is, and behind all of them whether its pair stands elsewhere too. `counts` is room for 256 kB. */
export function compare(codes: usize, count: i32, kinds: usize, counts: usize): void {
  memory.fill(counts, 0, 1 << 18)
  for (let index = 0; index < count; index++) {
    store<u8>(kinds + index, load<u8>(kindsOfCodes + codeAt(codes, index)))
  }
  for (let index = 0; index < count - 1; index++) {
    const slot = slotOfPair(codes, kinds, counts, index)
    if (slot) store<u8>(slot, min(load<u8>(slot) + 1, 2))
  }
  for (let index = 0; index < count; index++) {
    const slot = index < count - 1 ? slotOfPair(codes, kinds, counts, index) : 0
    store<u8>(kinds + count + index, slot && load<u8>(slot) > 1 ? 1 : 0)
  }
}

/** `TRAITS` numbers for each character from `start` to `end`. To `places` goes of what kind its word is, and where it stands there. */
export function readTraits(codes: usize, count: i32, words: usize, kinds: usize, start: i32, end: i32, traits: usize, places: usize): void {
  const repeats = kinds + count
  for (let index = start; index < end; index++, traits += TRAITS * 4, places += 2) {
    const at = codes + (usize(index) << 1)
    const two = i32(load<u16>(at - 4))
    const one = i32(load<u16>(at - 2))
    const code = i32(load<u16>(at))
    const next = i32(load<u16>(at, 2))
    const third = i32(load<u16>(at, 4))
    const word = words + (usize(index) << 4)
    const place = i32(load<u8>(word, PLACE))
    const before = max(load<i32>(word, START) - 1, 0)
    const behind = min(load<i32>(word, END), count - 1)
    const beforeThat = max(load<i32>(words + (usize(before) << 4), START) - 1, 0)
    const behindThat = min(load<i32>(words + (usize(behind) << 4), END), count - 1)
    const idBefore = load<i32>(words + (usize(before) << 4), ID)
    const idBehind = load<i32>(words + (usize(behind) << 4), ID)
    const kindBefore = kindOfWord(kinds, words, before)
    const kindBehind = kindOfWord(kinds, words, behind)
    const kind = mix(kindOfWord(kinds, words, index), place)
    const repeat = repeats + index
    const near = (i32(load<u8>(repeat - 1)) << 1) | i32(load<u8>(repeat))
    const far = (i32(load<u8>(repeat - 2)) << 3) | (near << 1) | i32(load<u8>(repeat, 1))
    let shape = 0
    for (let side = -2; side < 3; side++) shape = (shape << 5) | i32(load<u8>(kinds + index + side))
    const single = mix(one, 1)
    store<i32>(traits, salt(mix(two, 1), 0))
    store<i32>(traits, salt(single, 1), 4)
    store<i32>(traits, salt(mix(code, 1), 2), 8)
    store<i32>(traits, salt(mix(next, 1), 3), 12)
    store<i32>(traits, salt(mix(third, 1), 4), 16)
    store<i32>(traits, salt(mix(mix(two, 1), one), 5), 20)
    store<i32>(traits, salt(mix(single, code), 6), 24)
    store<i32>(traits, salt(mix(mix(code, 1), next), 7), 28)
    store<i32>(traits, salt(mix(mix(next, 1), third), 8), 32)
    store<i32>(traits, salt(mix(single, next), 9), 36)
    store<i32>(traits, salt(mix(far, 3), 10), 40)
    store<i32>(traits, salt(mix(shape, 4), 11), 44)
    store<i32>(traits, salt(mix(near, code), 12), 48)
    store<i32>(traits, salt(mix(load<i32>(word, ID), place), 13), 52)
    store<i32>(traits, salt(mix(idBefore, place), 14), 56)
    store<i32>(traits, salt(mix(idBehind, place), 15), 60)
    store<i32>(traits, salt(mix(mix(idBefore, idBehind), place), 16), 64)
    store<i32>(traits, salt(kind, 17), 68)
    store<i32>(traits, salt(mix(mix(kind, kindBefore), kindBehind), 18), 72)
    store<i32>(traits, salt(mix(mix(kindOfWord(kinds, words, beforeThat), kindBefore), place), 19), 76)
    store<i32>(traits, salt(mix(mix(kindBehind, kindOfWord(kinds, words, behindThat)), place), 20), 80)
    store<u16>(places, load<u8>(word, KIND) * 16 + place)
  }
}

/** Where the pair that begins at `index` is counted, or 0 if it isn't made of Chinese characters. */
function slotOfPair(codes: usize, kinds: usize, counts: usize, index: i32): usize {
  if (load<u8>(kinds + index) !== HAN || load<u8>(kinds + index + 1) !== HAN) return 0
  const at = codes + (usize(index) << 1)
  return counts + (mix(mix(load<u16>(at), 1), load<u16>(at, 2)) & ((1 << 18) - 1))
}

/** What all traits of each character speak for: eight numbers of a byte each in `weights` for a trait, added up in 16 bits. */
export function addUp(traits: usize, weights: usize, count: usize, sums: usize): void {
  for (let place: usize = 0; place < count; place++, sums += 16) {
    let sum = i16x8.splat(0)
    for (const end = traits + TRAITS * 4; traits < end; traits += 4) {
      const row = weights + (usize(load<u32>(traits)) << 3)
      sum = i16x8.add(sum, i16x8.extend_low_i8x16_s(v128.load64_zero(row)))
    }
    v128.store(sums, sum)
  }
}
