// Recognised pages and pasted PDFs end their lines at the edge of the paper, also in the middle of a name or a number. Such
// a line end would let it pass every search, so it is taken out first.

import { isPlausibleMobile, isValidIdCard, isValidLuhn, isValidUscc } from '../../shared/privacy/identifiers'
import { discoverMaskTerms } from './partyDiscovery'
import { findWords } from './wordSearch'

/** A line end between two characters that may belong to one word. */
const LINE_END = /(?<=[\p{L}\d（）()-])\r?\n(?=[\p{L}\d（）()-])/gu
/** Lines of running text are at least as long as this; shorter ones are lists and forms, whose lines stand for themselves. */
const MIN_FULL_LINE = 20
/** As many digits as the shortest number that names somebody. */
const MIN_DIGITS = 11

type LineEnd = { start: number; length: number; isFullLine: boolean; joinedAt: number }

/** `names` are the known ones: within them every line end goes. Found ones and numbers are joined in running text alone. */
export function joinBrokenNames(
  text: string,
  names: readonly string[],
  isStatuteVocabulary?: (term: string) => boolean,
): string {
  const lineEnds = findLineEnds(text)
  if (lineEnds.length === 0) return text
  const joined = dropLineEnds(text, lineEnds)
  const isInKnownName = coverPlaces(joined, names)
  const found = discoverMaskTerms(joined, isStatuteVocabulary).map(({ value }) => value)
  const isInFoundName = coverPlaces(joined, found)
  const broken = lineEnds.filter(({ joinedAt, isFullLine }) => {
    return isInKnownName(joinedAt) || (isFullLine && (isInFoundName(joinedAt) || breaksNumber(joined, joinedAt)))
  })
  return dropLineEnds(text, broken)
}

function findLineEnds(text: string): LineEnd[] {
  let dropped = 0
  return [...text.matchAll(LINE_END)].map(({ index, 0: { length } }) => {
    const joinedAt = index - dropped
    dropped += length
    const lineStart = text.lastIndexOf('\n', index - 1) + 1
    return { start: index, length, isFullLine: index - lineStart >= MIN_FULL_LINE, joinedAt }
  })
}

function dropLineEnds(text: string, lineEnds: readonly LineEnd[]): string {
  let result = ''
  let position = 0
  for (const { start, length } of lineEnds) {
    result += text.slice(position, start)
    position = start + length
  }
  return result + text.slice(position)
}

/** Tells whether one of the words goes on over a place of the text. */
function coverPlaces(text: string, words: readonly string[]): (place: number) => boolean {
  const covered = new Uint8Array(text.length + 1)
  for (const { word, start } of findWords(text, words)) covered.fill(1, start + 1, start + word.length)
  return (place) => covered[place] === 1
}

/** Two whole numbers below each other are none that is broken. */
function breaksNumber(text: string, place: number): boolean {
  const before = /[\dA-Z](?:[ -]?[\dA-Z])*$/.exec(text.slice(Math.max(0, place - 30), place))?.[0] ?? ''
  const after = /^[\dA-Zx](?:[ -]?[\dA-Zx])*/.exec(text.slice(place, place + 30))?.[0] ?? ''
  const digits = (before + after).replace(/\D/g, '')
  return before !== '' && after !== '' && digits.length >= MIN_DIGITS && ![before, after].some(isWholeNumber)
}

function isWholeNumber(written: string): boolean {
  const value = written.replace(/[ -]/g, '')
  const isCard = /^\d{16,19}$/.test(value) && isValidLuhn(value)
  return isCard || isPlausibleMobile(value) || isValidIdCard(value) || isValidUscc(value)
}
