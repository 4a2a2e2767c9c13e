// Puts real text back into an answer, whole or piece by piece. A name comes back as it is listed, and in a quotation as it was
// written there. Never-send words stay hidden.

import { frameOf, readAddress } from './addresses'
import { anyWord } from './anyWord'
import { ENGLISH_REACH, findLettered, isMeant, listEnglishForms } from './englishPseudonyms'
import { CONTEXT_LENGTH } from './marks'
import type { MaskState, WrittenPlace } from './masking'
import { type CaseReader, createCaseReader, TITLE_REACH } from './otherCases'
import { callsFirm } from './pseudonyms'
import { mayGoOn, type Rewritings, readRewritings, spellOutCompanies } from './rewrittenPseudonyms'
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
  const sent = [...search.state.byToken.keys()]
  const tokens = [...sent, ...sent.map((token) => token.replace(/^【(.*)】$/, '$1')), ...english.keys()]
  const beginnings = new Set(tokens.flatMap((token) => Array.from(token, (_, length) => token.slice(0, length))))
  const holdWidth = Math.max(24, ...tokens.map((token) => token.length))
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
    const bracket = buffer.search(/[【[][^【】[\]]*$/)
    const isOpen = bracket >= 0 && buffer.length - bracket <= holdWidth
    const end = isOpen ? bracket : buffer.length
    const whole = [...read.matchAll(pattern)]
    for (let start = Math.max(0, buffer.length - holdWidth - TITLE_REACH); start < end; start++) {
      // 王某 may end with the beginning of 某公司, and is never cut.
      if (whole.some(({ index, 0: token }) => index < start && start < index + token.length)) continue
      const found = whole.find(({ index }) => index === start)
      const past = (before + read.slice(0, start)).slice(-REACH_BEFORE)
      if (found && decidesLater(found[0], past, read.slice(start + found[0].length))) return start
      if (beginnings.has(read.slice(start)) || mayGoOn(read.slice(start))) return start
    }
    return end
  }

  /** What stands behind a name tells how it comes back: 商标, or whom he sues. */
  const decidesLater = (token: string, past: string, behind: string): boolean =>
    /^[A-Z]/i.test(token) ? behind.length < ENGLISH_REACH : !/^[【[]/.test(token) && cases.decidesLater(past, behind)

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
  rewritings: Rewritings
  /** Finds these too. */
  pattern: RegExp
  /** Finds only what stands as it went out, or in English. */
  plain: RegExp
}

function createSearch(pass: MaskState): Search {
  // 鼎川 has a pseudonym too, though the text may name only 北京鼎川机电有限公司 and 天津鼎川贸易有限公司.
  const sent = new Set([...pass.places.keys()].map((key) => key.slice(0, key.indexOf('|'))))
  const byToken = new Map([...pass.byToken].filter(([token]) => !callsFirm(token) || sent.has(token)))
  const state = { ...pass, byToken }
  const tokens = [...byToken.keys()]
  const isLettered = [...state.caseNumbers].some((mark) => findLettered(mark).length > 0)
  const english = listEnglishForms(tokens, isLettered)
  const plain = anyWord([...tokens, ...english.keys()])
  const rewritings = readRewritings(byToken)
  const named = anyWord(tokens).source
  const pattern = new RegExp(`(?:${named})${DEFINES}(?:${named})${DEFINED}|${rewritings.source}|${plain.source}`, 'g')
  return { state, cases: createCaseReader(state), english, rewritings, pattern, plain }
}

/** More than most paragraphs have. */
const REACH_BEFORE = 1000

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
function putBack(text: string, search: Search, { before = '', start = text, rest = '' } = {}): string {
  const { state, pattern, plain, cases, english, rewritings } = search
  const { byToken, signs } = state
  // 上海"蓝鲸"贸易有限公司 would end the words around it.
  const write = JSON_START.test(start)
    ? (value: string) => JSON.stringify(value).slice(1, -1)
    : (value: string) => value
  // An answer to a client in Hong Kong says 張某甲 for 张某甲.
  const read = toSimplified(text)
  const readName = (found: string, index: number): string => {
    const typed = text.slice(index, index + found.length)
    const past = (before + read.slice(Math.max(0, index - REACH_BEFORE), index)).slice(-REACH_BEFORE)
    const context = past.slice(-CONTEXT_LENGTH)
    const behind = read.slice(index + found.length) + rest
    if (pattern !== plain && !byToken.has(found) && !english.has(found))
      return readRewritten(typed, found, past, behind)
    const translated = english.get(found)
    if (translated) return isMeant(found, past, behind, english) ? write(byToken.get(translated) ?? typed) : typed
    const written = findWrittenAt(typed, { token: found, before: context, behind }, state)
    if (written !== null) return write(written)
    if (found.startsWith('【')) return write(byToken.get(found) ?? typed)
    if (LINK.test(past) || cases.isOther(found, spellOutCompanies(past), spellOutCompanies(behind))) return typed
    const name = byToken.get(found) ?? typed
    return write((isSign(context, behind) && signs.get(found)) || withoutTitle(name, found, behind))
  }
  const readRewritten = (typed: string, found: string, past: string, behind: string): string => {
    const spelt = isQuoted(found, past, behind, search) ? found : rewritings.spellOut(found, past, behind)
    const asSent = spelt === found ? typed : spelt
    const restored = putBack(asSent, { ...search, pattern: plain }, { before: past, start, rest: behind })
    return restored === asSent ? typed : restored.replace(TWICE, '$1')
  }
  let result = ''
  let position = 0
  for (const { index, 0: found } of read.matchAll(pattern)) {
    result += text.slice(position, index) + readName(found, index)
    position = index + found.length
  }
  return result + text.slice(position)
}

/** The text itself may say 指甲 before 乙公司, or 甲公司有限公司. */
function isQuoted(found: string, past: string, behind: string, { state, plain }: Search): boolean {
  return [...found.matchAll(plain)].some(({ index, 0: token }) => {
    const before = (past + found.slice(0, index)).slice(-CONTEXT_LENGTH)
    const next = found.slice(index + token.length)
    // 王某甲、乙 isn't the 王某甲、王某乙 of the text.
    return !/^[、和与及]/.test(next) && findWrittenAt(token, { token, before, behind: next + behind }, state) !== null
  })
}

/** Between them stands 以下简称, and behind it a pseudonym once more. */
const DEFINES = '\\**[（(](?:以?下文?)?[统均合]?(?:简?称)?[为：:]?\\s?\\\\?["“「『]?\\**'
const DEFINED = '\\**\\\\?["”」』]?[）)]'
/** 北京鼎川机电有限公司（以下简称“北京鼎川机电有限公司”） */
const TWICE = new RegExp(`^((.+)\\**)${DEFINES}\\2${DEFINED}$`)

/** A click would send the name out. */
const LINK = /(?:https?:\/\/|www\.)[^\s）)，。；、“”"'<>|`]*[/=?&#+_-][^\s）)，。；、“”"'<>|`]*$/

/** 尊敬的赵某甲先生 is 赵先生, where only 赵总 or 老赵 is known. */
function withoutTitle(name: string, token: string, behind: string): string {
  const known = TITLED.test(behind) && !callsFirm(token) ? readAddress(name) : null
  if (!known?.isSurname) return name
  const { after } = frameOf(known)
  // 赵某甲总经理 is 赵总经理, and 水生 has no title.
  return (after && !token.endsWith(after)) || /^[老小]$/.test(known.before) ? known.core : name
}

const TITLED = /^(?:先生|女士|小姐|同志|老师|律师|师傅|老板|董事长|主任|副?总?经理)/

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
