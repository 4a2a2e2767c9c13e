// Finds names by what stands around them, as a reader does: 石头 is somebody in 石头垫了两万, and a stone elsewhere.

import { type Address, isSurnameTold } from './addresses'
import { LABEL, LABELS, weighLabels } from './nameModel'
import { readAgain } from './nameNet'
import { startsWord } from './personShape'
import { remember } from './remember'
import { addUpTraits } from './textWords'
import { findWords } from './wordSearch'

export type ReadName = {
  kind: 'person' | 'company' | 'address' | 'identifier'
  word: string
  /** How likely it is a name where that is clearest, between 0 and 1. */
  most: number
  /** And where it is least so: 高兴 may be somebody and a mood in one text. */
  least: number
}

export type Reading = {
  /** All words that are a name with a likelihood of `least` at one place. */
  names: ReadName[]
  /** Each that stands alone, with what is beside it: 问骆意, 骆：. */
  surnames: ReadonlyMap<string, LoneSurname>
  /** How likely each word belongs to a name where that is clearest. Only those that the text has. */
  weigh: (words: readonly string[]) => ReadonlyMap<string, number>
  /** The same, but where it only goes on a name, as 锅炉 does in 龙江锅炉, doesn't count. */
  weighBegun: (words: readonly string[]) => ReadonlyMap<string, number>
  /** Where each word is no name by a likelihood of `least`, with the characters beside it: 没方向了. */
  findPlain: (words: readonly string[], least: number) => string[]
}

export type LoneSurname = { address: Address; likelihood: number }

/** Characters of `KNOWN` stand for names that are known already. */
export function readNames(text: string, least: number): Reading {
  const { sums, wordPlaces } = addUpTraits(text)
  const shares = weighLabels(sums)
  readAgain(text, wordPlaces, shares)
  joinLetters(text, shares)
  const { kinds, surnames } = findCandidates(text, shares, least)
  const places = new Map([...kinds.keys()].map((word) => [word, [] as number[]]))
  for (const { word, start } of findWords(text, [...kinds.keys()])) places.get(word)?.push(start)
  return {
    names: Array.from(kinds, ([word, kind]) => joinPlaces(word, places.get(word) ?? [], kind, shares)).filter(
      ({ most }) => most > 0,
    ),
    surnames,
    weigh: (words) => weighWords(text, shares, words, () => true),
    weighBegun: (words) => weighWords(text, shares, words, (place) => !goesOn(shares, place)),
    findPlain: (words, least) => findPlainPlaces(text, shares, words, least),
  }
}

type Kind = { name: ReadName['kind']; first: number; rest: number }
const PERSON: Kind = { name: 'person', first: LABEL.person, rest: LABEL.restOfPerson }
const COMPANY: Kind = { name: 'company', first: LABEL.company, rest: LABEL.restOfCompany }
const KINDS: readonly Kind[] = [
  PERSON,
  COMPANY,
  { name: 'address', first: LABEL.address, rest: LABEL.address },
  { name: 'identifier', first: LABEL.identifier, rest: LABEL.identifier },
]

const shareOf = (shares: Float32Array, place: number, label: number) => shares[place * LABELS + label] ?? 0

/** That the character belongs to a name of this kind. */
function likelihoodOf({ first, rest }: Kind, shares: Float32Array, place: number): number {
  return first === rest ? shareOf(shares, place, first) : shareOf(shares, place, first) + shareOf(shares, place, rest)
}

/** 蝶梦 writes three times, and sounds like a firm once: all places together tell who it is. */
function joinPlaces(word: string, starts: readonly number[], kind: Kind, shares: Float32Array): ReadName {
  const leastOf = (start: number, weigh: (place: number) => number) => {
    let least = 1
    for (let place = start; place < start + word.length; place++) least = Math.min(least, weigh(place))
    return least
  }
  const weighAs = (one: Kind) => {
    const weights = starts.map((start) => leastOf(start, (place) => likelihoodOf(one, shares, place)))
    const [most, sum] = [weights.reduce((a, b) => Math.max(a, b), 0), weights.reduce((a, b) => a + b, 0)]
    return { kind: one.name, most, sum }
  }
  const [person, company] = [weighAs(PERSON), weighAs(COMPANY)]
  const party = person.most > CLEARLY_SOMEBODY || person.sum >= company.sum ? person : company
  const { kind: name, most } = kind === PERSON || kind === COMPANY ? party : weighAs(kind)
  // In 莽哥钵钵鸡 the shop has the name of 莽哥, and is no plain word.
  const isName = (place: number) => 1 - shareOf(shares, place, LABEL.nothing)
  const least = starts.reduce((sofar, start) => Math.min(sofar, leastOf(start, isName)), 1)
  return { kind: name, word, most, least }
}

/** 阿强 is somebody, however often the text has his 阿强织造厂. */
const CLEARLY_SOMEBODY = 0.9

/** What seems to go on without end, as encoded data, is read in pieces. */
const MAX_LENGTH = 100

function findCandidates(text: string, shares: Float32Array, least: number) {
  const kinds = new Map<string, Kind>()
  const surnames = new Map<string, LoneSurname>()
  for (let start = skipNothing(shares, 0, least); start < text.length; start = skipNothing(shares, start + 1, least)) {
    const kind = KINDS.find((one) => likelihoodOf(one, shares, start) >= least)
    if (!kind) continue
    const likelihoods = [likelihoodOf(kind, shares, start)]
    const end = start + MAX_LENGTH
    for (let place = start + 1; place < end && likelihoodOf(kind, shares, place) >= least; place++) {
      // Two names may touch.
      if (kind.first !== kind.rest && shareOf(shares, place, kind.first) > 0.5) break
      likelihoods.push(likelihoodOf(kind, shares, place))
    }
    const [from, to] = trim(likelihoods)
    kinds.set(trimSigns(text.slice(start + from, start + to)), kind)
    const address = kind.name === 'person' && likelihoods.length === 1 ? readLoneSurname(text, start, shares) : null
    if (address) {
      const { before, core, after } = address
      surnames.set(before + core + after, { address, likelihood: likelihoodOf(kind, shares, start) })
    }
    start += likelihoods.length - 1
  }
  return { kinds, surnames }
}

/** The next character that may belong to a name. */
function skipNothing(shares: Float32Array, start: number, least: number): number {
  let place = start
  while (shareOf(shares, place, LABEL.nothing) > 1 - least) place++
  return place
}

const trimSigns = remember((word) => word.replace(SIGNS_AROUND, '').replace(HALF_BRACKET, '$1'), 30_000)
/** -春风 */
const SIGNS_AROUND = /^[^\p{L}\d]+|[^\p{L}\d）)]+$/gu
/** Brightlane Ltd), but not 亮程（香港） */
const HALF_BRACKET = /^([^（(]*)[）)]$/

/** In letters a whole word is a name or none, and of one kind: Porter is no firm for half of its letters. */
function joinLetters(text: string, shares: Float32Array): void {
  for (const { index, 0: word } of text.matchAll(WORD_IN_LETTERS)) {
    const places = Array.from(word, (_, place) => index + place)
    const means = Array.from(
      { length: LABELS },
      (_, label) => places.reduce((sum, place) => sum + shareOf(shares, place, label), 0) / word.length,
    )
    const { person, restOfPerson, company, restOfCompany } = LABEL
    const weigh = (...labels: number[]) => labels.reduce((sum, label) => sum + (means[label] ?? 0), 0)
    const isPerson = weigh(person, restOfPerson) >= weigh(company, restOfCompany)
    const [first, rest] = isPerson ? [person, restOfPerson] : [company, restOfCompany]
    const begins = !goesOn(shares, index)
    const name = weigh(person, restOfPerson, company, restOfCompany)
    // The Carbon of a ThinkPad X1 Carbon Gen 11
    if (weigh(LABEL.address, LABEL.identifier) > name) continue
    for (const label of [person, restOfPerson, company, restOfCompany]) means[label] = 0
    for (const place of places) {
      shares.set(means, place * LABELS)
      shares[place * LABELS + (begins && place === index ? first : rest)] = name
    }
  }
}
const WORD_IN_LETTERS = /(?<![\p{Script=Latin}\d_.@/-])\p{Lu}\p{Ll}{2,}(?![\p{Script=Latin}\d_@])/gu

/** With a character on each side, since 常说 alone is in 经常说 too. */
function readLoneSurname(text: string, start: number, shares: Float32Array): Address | null {
  const isBeside = (place: number) =>
    /[\p{Script=Han}，。、；：:,;（()）]/u.test(text.charAt(place)) && shareOf(shares, place, LABEL.nothing) > 0.5
  const before = start > 0 && isBeside(start - 1) ? text.charAt(start - 1) : ''
  const isHan = (place: number) => /\p{Script=Han}/u.test(text.charAt(place))
  // 骆：小陈, where 小陈 is another name.
  const isLong = !before && isHan(start + 1) && isHan(start + 2) && isBeside(start + 2)
  const after = isBeside(start + 1) ? text.slice(start + 1, start + (isLong ? 3 : 2)) : ''
  const isLast = before !== '' && /^[\n]?$/.test(text.charAt(start + 1))
  // The 翁 of 主人翁 names nobody, and 谭家 is a whole family.
  const isName =
    isHan(start) &&
    (after || isLast) &&
    !isSurnameTold(text, start) &&
    !/[老小大阿]/.test(text.charAt(start)) &&
    text.charAt(start + 1) !== '家' &&
    startsWord(text, start)
  return isName ? { before, core: text.charAt(start), after, isSurname: true } : null
}

/** The character belongs to a name that began before it. */
const goesOn = (shares: Float32Array, place: number) =>
  shareOf(shares, place, LABEL.restOfCompany) > 0.5 || shareOf(shares, place, LABEL.restOfPerson) > 0.5

function weighWords(
  text: string,
  shares: Float32Array,
  words: readonly string[],
  counts: (place: number) => boolean,
): ReadonlyMap<string, number> {
  const weights = new Map<string, number>()
  for (const { word, start } of findWords(text, words)) {
    if (!counts(start)) continue
    let nothing = 0
    for (let place = start; place < start + word.length; place++) nothing += shareOf(shares, place, LABEL.nothing)
    weights.set(word, Math.max(weights.get(word) ?? 0, 1 - nothing / word.length))
  }
  return weights
}

function findPlainPlaces(text: string, shares: Float32Array, words: readonly string[], least: number): string[] {
  const isPlain = (place: number) => shareOf(shares, place, LABEL.nothing) > least
  const names = new Set<string>()
  const others = new Set<string>()
  let lastEnd = 0
  for (const { word, start } of findWords(text, words)) {
    const end = start + word.length
    // Two places share no character: 早高峰和高峰期.
    const from = start > lastEnd && isPlain(start - 1) ? start - 1 : start
    const to = end < text.length && isPlain(end) ? end + 1 : end
    const isName = Array.from(word, (_, index) => start + index).some((place) => !isPlain(place))
    lastEnd = to
    const list = isName ? names : others
    list.add(text.slice(from, to))
  }
  return [...others].filter((found) => ![...names].some((name) => name.includes(found)))
}

/** Where it begins and ends without what is much less likely than the rest. */
function trim(likelihoods: readonly number[]): [start: number, end: number] {
  const enough = Math.max(...likelihoods) * 0.65
  return [
    likelihoods.findIndex((likelihood) => likelihood >= enough),
    likelihoods.findLastIndex((likelihood) => likelihood >= enough) + 1,
  ]
}
