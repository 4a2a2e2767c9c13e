// Puts real text back into an answer, whole or piece by piece. A name comes back as it is listed, and in a quotation as it was
// written there. Never-send words stay hidden.

import { anyWord } from './anyWord'
import { ENGLISH_REACH, findLettered, isMeant, listEnglishForms } from './englishPseudonyms'
import { CONTEXT_LENGTH } from './marks'
import type { MaskState, WrittenPlace } from './masking'
import { type CaseReader, createCaseReader, TITLE_REACH } from './otherCases'
import { toSimplified } from './simplified'

export function restoreText(text: string, state: MaskState): string {
  return putBack(text, createSearch(state))
}

export type StreamRestorer = {
  push: (delta: string) => void
  /** Hands out the rest, when the answer has come to its end. */
  flush: () => void
}

/** Puts real text back into an answer that comes in pieces. What may be half a pseudonym waits for the next piece. */
export function createStreamRestorer(state: MaskState, emit: (text: string) => void): StreamRestorer {
  const search = createSearch(state)
  const { pattern, cases, english } = search
  const tokens = [...state.byToken.keys(), ...english.keys()]
  const beginnings = new Set(tokens.flatMap((token) => Array.from(token, (_, length) => token.slice(0, length))))
  const holdWidth = Math.max(12, ...tokens.map((token) => token.length))
  let buffer = ''
  let before = ''
  let start = ''
  const release = (end: number) => {
    start = (start + buffer.slice(0, end)).trimStart().slice(0, MAX_JSON_START)
    const text = putBack(buffer.slice(0, end), search, { before, start, rest: toSimplified(buffer.slice(end)) })
    before = (before + toSimplified(buffer.slice(0, end))).slice(-REACH_BEFORE)
    buffer = buffer.slice(end)
    if (text) emit(text)
  }

  /** The first place from which on the buffer may be the beginning of something. */
  function findHoldPoint(): number {
    const read = toSimplified(buffer)
    const bracket = buffer.lastIndexOf('【')
    const isOpen = bracket >= 0 && !buffer.includes('】', bracket) && buffer.length - bracket <= holdWidth
    const end = isOpen ? bracket : buffer.length
    const whole = [...read.matchAll(pattern)]
    for (let start = Math.max(0, buffer.length - holdWidth - TITLE_REACH); start < end; start++) {
      // 王某 may end with the beginning of 某公司, and is never cut.
      if (whole.some(({ index, 0: token }) => index < start && start < index + token.length)) continue
      const found = whole.find(({ index }) => index === start)
      if (found && decidesLater(found[0], read.slice(start + found[0].length))) return start
      if (beginnings.has(read.slice(start))) return start
    }
    return end
  }

  /** What stands behind a name tells how it comes back: 商标, or whom he sues. */
  const decidesLater = (token: string, behind: string): boolean =>
    english.has(token) ? behind.length < ENGLISH_REACH : !token.startsWith('【') && cases.decidesLater(behind)

  return {
    push: (delta) => {
      buffer += delta
      release(findHoldPoint())
    },
    flush: () => release(buffer.length),
  }
}

/** What it takes to put the names of one pass back. */
type Search = {
  state: MaskState
  cases: CaseReader
  /** Whom Li Moujia and Company A stand for. */
  english: ReadonlyMap<string, string>
  pattern: RegExp
}

function createSearch(state: MaskState): Search {
  const cases = createCaseReader(state)
  const tokens = [...state.byToken.keys()]
  const isLettered = [...state.caseNumbers].some((mark) => findLettered(mark).length > 0)
  const english = listEnglishForms(tokens, isLettered)
  return { state, cases, english, pattern: tokenPattern([...tokens, ...english.keys()]) }
}

/** More than most paragraphs have. */
const REACH_BEFORE = 500

/** Less tells no quotation, unless a text begins there. */
const MIN_QUOTED = 5

/** Places whose last words differ are none of the same quotation. */
export function placeKey(token: string, before: string): string {
  return `${token}|${before.slice(-MIN_QUOTED)}`
}

/** What was written between the same words. Null when no place has them, or when it differs. */
function findWritten(places: readonly WrittenPlace[], before: string, behind: string): string | null {
  let longest = 0
  let written: string | null = null
  for (const place of places) {
    const goesOn = behind.startsWith(place.next) || QUOTATION_END.test(behind)
    if (!goesOn || !behind.startsWith(place.after)) continue
    const isWhole = before.length < CONTEXT_LENGTH && before === place.before
    const length = isWhole ? CONTEXT_LENGTH : countCommonEnd(before, place.before)
    if (length < Math.max(MIN_QUOTED, longest)) continue
    written = length > longest || written === place.value ? place.value : null
    longest = length
  }
  return written
}

const QUOTATION_END = /^$|^\\?["”’」』…]/

function countCommonEnd(one: string, other: string): number {
  let length = 0
  while (length < one.length && one.at(-1 - length) === other.at(-1 - length)) length++
  return length
}

/** An answer that programs read begins so. */
const JSON_START = /^\s*(?:```(?:json)?\s*)?[{[]\s*["{[]/i
/** More than JSON_START reads, unless a model writes blanks without end. */
const MAX_JSON_START = 40

/** `before` are the last characters that went before the text, `rest` what is there behind it, and `start` the first characters of
 *  the whole answer. */
function putBack(
  text: string,
  { state, pattern, cases, english }: Search,
  { before = '', start = text, rest = '' } = {},
): string {
  // 上海"蓝鲸"贸易有限公司 would end the words around it.
  const write = JSON_START.test(start)
    ? (value: string) => JSON.stringify(value).slice(1, -1)
    : (value: string) => value
  // An answer to a client in Hong Kong says 張某甲 for 张某甲.
  const read = toSimplified(text)
  const readName = (found: string, index: number): string => {
    const token = found.replace(/ (?=\d+】$)/, '')
    const typed = text.slice(index, index + found.length)
    const past = (before + read.slice(Math.max(0, index - REACH_BEFORE), index)).slice(-REACH_BEFORE)
    const context = past.slice(-CONTEXT_LENGTH)
    const behind = read.slice(index + found.length) + rest
    const translated = english.get(found)
    if (translated) return isMeant(found, past, behind, english) ? write(state.byToken.get(translated) ?? typed) : typed
    const written = findWrittenAt(typed, { token, before: context, behind }, state)
    if (written !== null) return write(written)
    if (!token.startsWith('【') && cases.isOther(token, past, behind)) return typed
    return write((isSign(context, behind) && state.signs.get(token)) || (state.byToken.get(token) ?? typed))
  }
  let result = ''
  let position = 0
  for (const { index, 0: found } of read.matchAll(pattern)) {
    result += text.slice(position, index) + readName(found, index)
    position = index + found.length
  }
  return result + text.slice(position)
}

/** Between quotation marks, which JSON writes with a backslash, or as in 岚谷牌炉具 a name is a trademark and no party. */
export function isSign(before: string, behind: string): boolean {
  const isQuoted = /[“"‘「『]$/.test(before) && /^\\?[”"’」』]/.test(behind)
  // {"原告":"甲公司"} quotes nobody.
  const isMember = /[[{,:]\s*\\?"$/.test(before) && /^\\?"\s*(?:[\]},:]|$)/.test(behind)
  return (isQuoted && !isMember) || /^(?:牌|(?:注册)?商标|品牌|标识|字样)/.test(behind)
}

/** 谈志鹏主任 and 谈主任 go out alike, as 谈某甲主任. */
function findWrittenAt(
  typed: string,
  { token, before, behind }: { token: string; before: string; behind: string },
  { places, byToken }: MaskState,
): string | null {
  for (let length = token.length; length > 1; length--) {
    const name = token.slice(0, length)
    const samePlaces = (byToken.has(name) && places.get(placeKey(name, before))) || []
    const written = findWritten(samePlaces, before, token.slice(length) + behind)
    if (written !== null) return written + typed.slice(length)
  }
  return null
}

/** Some models part figures from Chinese characters: 【手机号 1】. */
function tokenPattern(tokens: readonly string[]): RegExp {
  const { source, flags } = anyWord(tokens)
  return new RegExp(source.replace(/(?=\d+】)(?<!\d)/g, ' ?'), flags)
}
