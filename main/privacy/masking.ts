// Replaces names, never-send words and identifiers in all texts of one request or one export, and puts them back into
// the answer. Persons and companies get the names that published judgments give them, since a model reads 张某 and 甲公司
// as parties. The table of pseudonyms lives in memory, for this one pass.
//
// Order matters: seed the never-send words, then all names in one call, then mask the texts.

import type { ChatContent } from '../../shared/ai/chat'
import type { MaskCounters } from '../../shared/privacy/egress'
import { anyWord } from './anyWord'
import { RULES } from './identifierRules'
import { createMarks, markPart, readMarks } from './marks'
import type { MaskTerm } from './maskTerms'
import { findNames, isCompanyName } from './nameForms'
import { createDraft } from './outgoingDraft'
import { findWords, replaceWords } from './wordSearch'

export type MaskState = {
  /** What each real text is replaced by. */
  byValue: Map<string, string>
  /** What an answer gets back. Never-send words are not in it, and of a company only its full name. */
  byToken: Map<string, string>
  /** Names count each place, identifiers each value once. */
  counters: MaskCounters
  /** The part of `byValue` that is replaced wherever it stands: names and never-send words. */
  terms: Map<string, string>
  /** How many places held a never-send word. */
  redactions: number
  /** Labels such as 【身份证1】 that the material brought along: they belong to somebody else. */
  foreignLabels: Set<string>
}

export function createMaskState(): MaskState {
  return {
    byValue: new Map(),
    byToken: new Map(),
    counters: {},
    terms: new Map(),
    redactions: 0,
    foreignLabels: new Set(),
  }
}

/** Terms for plain names. A name that sounds like an organisation's, or is long, counts as a company. */
export function maskTermsForNames(names: string[]): MaskTerm[] {
  const values = new Set(names.map((name) => name.trim()).filter((name) => name.length >= 2))
  return [...values].map((value) => ({ value, kind: isCompanyName(value) ? 'company' : 'person' }))
}

/** `corpus` is all text of the pass: words that it lacks are left out. */
export function seedRedactions(state: MaskState, values: string[], corpus: string): void {
  noteForeignLabels(state, corpus)
  const words = values.map((value) => value.trim()).filter((value) => value.length >= 2)
  const present = new Set(findWords(corpus, words).map(({ word }) => word))
  let count = 0
  for (const word of words) {
    if (state.byValue.has(word) || !present.has(word)) continue
    count++
    register(
      state,
      word,
      pickToken(state, `【已隐去${count}】`, (token) => corpus.includes(token)),
    )
  }
}

/**
 * Gives each name in `corpus` its pseudonym; of two entries for one name the first holds. With an empty corpus all get
 * one. A short form that `isStatuteVocabulary` confirms stays as it is: 融资租赁 is in many a statute.
 */
export function seedMaskTerms(
  state: MaskState,
  terms: MaskTerm[],
  corpus: string,
  isStatuteVocabulary: (term: string) => boolean = () => false,
): void {
  noteForeignLabels(state, corpus)
  const names = findNames(terms, corpus, state.byValue, isStatuteVocabulary)
  const forms = new Map(names.flatMap(({ value, forms }) => forms.map((form) => [form, value] as const)))
  const draft = createDraft(corpus, state.terms, forms)
  // Companies first, persons with two-character surnames last: so each sees the pseudonyms it could be read into.
  for (const { value, forms, base } of names.toSorted((a, b) => pickingRank(a.base) - pickingRank(b.base))) {
    const token = pickToken(state, base, draft.holds)
    draft.fillIn(value, token)
    state.byToken.set(token, value)
    for (const form of forms) register(state, form, token)
  }
}

export function maskText(text: string, state: MaskState): string {
  const marks = createMarks(text)
  let masked = replaceWords(text, [...state.terms.keys()], (word) => {
    const token = state.terms.get(word) ?? word
    const isName = state.byToken.has(token)
    countUp(state, isName ? '当事人' : '永不发送')
    if (!isName) state.redactions++
    // A never-send word stays hidden in an address that an answer gets back.
    return markPart(marks, isName ? word : token, token)
  })
  masked = masked.replace(RECORD_ID, (id) => markPart(marks, id, id))
  for (const { tag, pattern, validate } of RULES) {
    masked = masked.replace(pattern, (match: string, ...rest: unknown[]) => {
      const before = readGroup(rest, 'before')
      const value = readMarks(marks, match.slice(before.length), 'value')
      if (validate && !validate(value)) return match
      return before + markPart(marks, value, labelIdentifier(state, tag, value))
    })
  }
  return maskRepeats(readMarks(marks, masked, 'token'), state)
}

/** An address is known by the word before it. Elsewhere it stands without one: with its house number it is replaced there
 *  too. */
function maskRepeats(text: string, state: MaskState): string {
  const addresses = [...state.byToken].filter(([label, value]) => label.startsWith('【地址') && /\d/.test(value))
  const pattern = anyWord(
    addresses.map(([, value]) => value),
    () => '(?!\\d)',
  )
  return text.replace(pattern, (value) => state.byValue.get(value) ?? value)
}

export function maskContent(content: ChatContent, state: MaskState): ChatContent {
  return mapText(content, (text) => maskText(text, state))
}

/** Images pass unchanged. */
export function mapText(content: ChatContent, change: (text: string) => string): ChatContent {
  if (typeof content === 'string') return change(content)
  return content.map((part) => (part.type === 'text' ? { ...part, text: change(part.text) } : part))
}

export function maskMessages<Message extends { content: ChatContent }>(
  messages: readonly Message[],
  state: MaskState,
): Message[] {
  const masked = messages.map((message) => ({ ...message, content: maskContent(message.content, state) }))
  // What only a later message gave away.
  return masked.map((message) => ({
    ...message,
    content: mapText(message.content, (text) => maskRepeats(text, state)),
  }))
}

/** True too when the pass has only hidden never-send words. */
export function hasReplacements(state: MaskState): boolean {
  return state.byToken.size > 0 || state.redactions > 0
}

/** Never-send words stay hidden. */
export function restoreText(text: string, state: MaskState): string {
  return putBack(text, tokenPattern(state), state)
}

export type StreamRestorer = {
  push: (delta: string) => void
  /** Hands out the rest, when the answer has come to its end. */
  flush: () => void
}

/** Puts real text back into an answer that comes in pieces. What may be half a pseudonym waits for the next piece. */
export function createStreamRestorer(state: MaskState, emit: (text: string) => void): StreamRestorer {
  const tokens = [...state.byToken.keys()]
  const pattern = tokenPattern(state)
  const holdWidth = Math.max(12, ...tokens.map((token) => token.length + LONGEST_YEAR_REST))
  let buffer = ''
  const release = (end: number) => {
    const text = putBack(buffer.slice(0, end), pattern, state)
    buffer = buffer.slice(end)
    if (text) emit(text)
  }

  /** The first place from which on the buffer may be the beginning of something. */
  function findHoldPoint(): number {
    const bracket = buffer.lastIndexOf('【')
    const isOpen = bracket >= 0 && !buffer.includes('】', bracket) && buffer.length - bracket <= holdWidth
    const end = isOpen ? bracket : buffer.length
    const whole = [...buffer.matchAll(pattern)]
    for (let start = Math.max(0, buffer.length - holdWidth); start < end; start++) {
      // 王某 may end with the beginning of 某公司, and is never cut.
      if (whole.some(({ index, 0: token }) => index < start && start < index + token.length)) continue
      const tail = buffer.slice(start)
      if (tokens.some((token) => mayGrow(token, tail))) return start
    }
    return end
  }

  return {
    push: (delta) => {
      buffer += delta
      release(findHoldPoint())
    },
    flush: () => release(buffer.length),
  }
}

/** An attachment's address or a record's id: one in some thousands contains what looks like a mobile number. */
const RECORD_ID = /[\da-f]{8}-[\da-f]{4}-[\da-f]{4}-[\da-f]{4}-[\da-f]{12}/gi
const FOREIGN_LABEL = /【[^【】]{1,12}】/g

/** In 甲公司2023年 the 2 belongs to the year, although there is a 甲公司2 too. */
const YEAR_REST = '0\\d\\d(?:年|[-./]\\d{1,2}[-./])'
const YEAR_REST_BEGUN = /^(?:0(?:\d(?:\d(?:[-./]\d{0,2})?)?)?)?$/
const LONGEST_YEAR_REST = 7

function pickingRank(base: string): number {
  return base.endsWith('公司') ? 0 : base.length
}

/** The first pseudonym that is free and that the outgoing text doesn't hold. */
function pickToken(state: MaskState, base: string, isInText: (token: string) => boolean): string {
  let token = base
  for (let serial = 2; state.byToken.has(token) || isInText(token); serial++) token = `${base}${serial}`
  return token
}

function labelIdentifier(state: MaskState, tag: string, value: string): string {
  const known = state.byValue.get(value)
  if (known) return known
  let serial = countUp(state, tag)
  while (state.foreignLabels.has(`【${tag}${serial}】`) || state.byToken.has(`【${tag}${serial}】`)) serial++
  const label = `【${tag}${serial}】`
  state.byValue.set(value, label)
  state.byToken.set(label, value)
  return label
}

function noteForeignLabels(state: MaskState, corpus: string): void {
  for (const [label] of corpus.matchAll(FOREIGN_LABEL)) state.foreignLabels.add(label)
}

function register(state: MaskState, value: string, token: string): void {
  state.terms.set(value, token)
  state.byValue.set(value, token)
}

/** Returns the new count. */
function countUp(state: MaskState, category: string): number {
  const count = (state.counters[category] ?? 0) + 1
  state.counters[category] = count
  return count
}

/** The named groups are the last argument of a replacer. */
function readGroup(rest: unknown[], name: string): string {
  const groups = rest.at(-1)
  return typeof groups === 'object' ? ((groups as Record<string, string | undefined>)[name] ?? '') : ''
}

function putBack(text: string, pattern: RegExp, state: MaskState): string {
  return text.replace(pattern, (token) => state.byToken.get(token) ?? token)
}

/** All pseudonyms and labels. */
function tokenPattern(state: MaskState): RegExp {
  return anyWord([...state.byToken.keys()], (token) => (endsLikeYear(token) ? `(?!${YEAR_REST})` : ''))
}

function endsLikeYear(token: string): boolean {
  return /[某司]2$/.test(token)
}

function mayGrow(token: string, tail: string): boolean {
  if (token.length > tail.length) return token.startsWith(tail)
  return endsLikeYear(token) && tail.startsWith(token) && YEAR_REST_BEGUN.test(tail.slice(token.length))
}
