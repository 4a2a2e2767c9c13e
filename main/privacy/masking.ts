// Replaces names, never-send words and identifiers in all texts of one request or one export, and puts them back into
// the answer. Persons and companies get the names that published judgments give them, since a model reads 张某 and 甲公司
// as parties. The table of pseudonyms lives in memory, for this one pass.
//
// Order matters: seed the never-send words, then all names in one call, then mask the texts.

import type { ChatContent } from '../../shared/ai/chat'
import type { MaskCounters } from '../../shared/privacy/egress'
import { RULES } from './identifierRules'
import { createMarks, markPart, readMarks } from './marks'
import type { MaskTerm } from './maskTerms'
import { companyForms, findSpacedNames, isCompanyName, surnameOf } from './nameForms'
import { COMPANY_ORDINALS } from './partyWords'

export type MaskState = {
  /** What each real text is replaced by. */
  byValue: Map<string, string>
  /** What an answer gets back. Never-send words are not in it, and of a company only its full name. */
  byToken: Map<string, string>
  /** Names count each place, identifiers each value once. */
  counters: MaskCounters
  /** Real text and replacement, the longest text first. */
  terms: [value: string, token: string][]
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
    terms: [],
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
  let count = 0
  for (const value of values.map((word) => word.trim())) {
    if (value.length < 2 || state.byValue.has(value) || !corpus.includes(value)) continue
    count++
    register(state, value, pickToken(state, `【已隐去${count}】`, corpus))
  }
  sortLongestFirst(state.terms)
}

/**
 * Gives each name in `corpus` its pseudonym; of two entries for one name the first holds. With an empty corpus all get
 * one. A short form without its city that `isStatuteVocabulary` confirms stays as it is: 融资租赁 is in many a statute.
 */
export function seedMaskTerms(
  state: MaskState,
  terms: MaskTerm[],
  corpus: string,
  isStatuteVocabulary?: (term: string) => boolean,
): void {
  noteForeignLabels(state, corpus)
  const names = chooseNames(state, terms, corpus, isStatuteVocabulary)
  const draft = createDraft(corpus, [...state.terms.map(([value]) => value), ...names.flatMap(({ forms }) => forms)])
  for (const [value, token] of state.terms) draft.fillIn(value, token)
  for (const { forms, base } of names.toSorted((a, b) => pickingRank(a.base) - pickingRank(b.base))) {
    const token = pickToken(state, base, draft.text())
    state.byToken.set(token, forms[0])
    for (const form of forms) {
      register(state, form, token)
      draft.fillIn(form, token)
    }
  }
  sortLongestFirst(state.terms)
}

export function maskText(text: string, state: MaskState): string {
  const marks = createMarks(text)
  let masked = text
  for (const [value, token] of state.terms) {
    const pieces = masked.split(value)
    if (pieces.length === 1) continue
    const isName = state.byToken.has(token)
    countUp(state, isName ? '当事人' : '永不发送', pieces.length - 1)
    if (!isName) state.redactions += pieces.length - 1
    // A never-send word stays hidden in an address that an answer gets back.
    masked = pieces.join(markPart(marks, isName ? value : token, token))
  }
  masked = masked.replace(RECORD_ID, (id) => markPart(marks, id, id))
  for (const { tag, pattern, validate } of RULES) {
    masked = masked.replace(pattern, (match: string, ...rest: unknown[]) => {
      const before = readGroup(rest, 'before')
      const value = readMarks(marks, match.slice(before.length), 'value')
      if (validate && !validate(value)) return match
      return before + markPart(marks, value, labelIdentifier(state, tag, value))
    })
  }
  return readMarks(marks, masked, 'token')
}

/** Images pass unchanged. */
export function maskContent(content: ChatContent, state: MaskState): ChatContent {
  if (typeof content === 'string') return maskText(content, state)
  return content.map((part) => (part.type === 'text' ? { ...part, text: maskText(part.text, state) } : part))
}

export function maskMessages<Message extends { content: ChatContent }>(
  messages: readonly Message[],
  state: MaskState,
): Message[] {
  return messages.map((message) => ({ ...message, content: maskContent(message.content, state) }))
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

type Name = {
  /** The listed name, then the other forms in which the text may have it. An answer gets the first. */
  forms: [string, ...string[]]
  /** The pseudonym, if it is still free. */
  base: string
}

function chooseNames(
  state: MaskState,
  terms: MaskTerm[],
  corpus: string,
  isStatuteVocabulary?: (term: string) => boolean,
): Name[] {
  const spacedNames = findSpacedNames(corpus)
  const seen = new Set<string>()
  const isNew = (value: string) => !seen.has(value) && !state.byValue.has(value)
  let companyIndex = 0
  return terms.flatMap(({ value: listed, kind, ordinal }) => {
    const value = listed.trim()
    if (value.length < 2 || !isNew(value)) return []
    const others = kind === 'company' ? companyForms(value, isStatuteVocabulary) : (spacedNames.get(value) ?? [])
    if (corpus && ![value, ...others].some((form) => corpus.includes(form))) return []
    const forms: Name['forms'] = [value, ...others.filter(isNew)]
    for (const form of forms) seen.add(form)
    if (kind === 'person') return { forms, base: `${surnameOf(value)}某` }
    const isPlaced = ordinal !== undefined && Number.isInteger(ordinal) && ordinal >= 0
    return { forms, base: `${COMPANY_ORDINALS[isPlaced ? ordinal : companyIndex++] ?? '某'}公司` }
  })
}

/**
 * The corpus as it will go out, while pseudonyms are given out: a number behind a name can turn 甲公司 into 甲公司2, a
 * character before it 某公司 into 张某.
 */
function createDraft(corpus: string, forms: string[]) {
  const marks = createMarks(corpus)
  const markOf = new Map<string, string>()
  let text = corpus
  for (const form of forms.toSorted((a, b) => b.length - a.length)) {
    if (!text.includes(form)) continue
    const mark = markPart(marks, form, form)
    markOf.set(form, mark)
    text = text.split(form).join(mark)
  }
  return {
    text: () => text,
    fillIn: (form: string, token: string) => {
      const mark = markOf.get(form)
      if (mark) text = text.split(mark).join(token)
    },
  }
}

/** Companies first, persons with two-character surnames last: so each pseudonym sees those that it could be read into. */
function pickingRank(base: string): number {
  return base.endsWith('公司') ? 0 : base.length
}

/** A pseudonym that the outgoing text doesn't hold yet. */
function pickToken(state: MaskState, base: string, draft: string): string {
  let token = base
  for (let serial = 2; state.byToken.has(token) || draft.includes(token); serial++) token = `${base}${serial}`
  return token
}

function labelIdentifier(state: MaskState, tag: string, value: string): string {
  const known = state.byValue.get(value)
  if (known) return known
  countUp(state, tag, 1)
  let serial = state.counters[tag] ?? 1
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
  state.terms.push([value, token])
  state.byValue.set(value, token)
}

function sortLongestFirst(terms: MaskState['terms']): void {
  terms.sort(([a], [b]) => b.length - a.length)
}

function countUp(state: MaskState, category: string, count: number): void {
  state.counters[category] = (state.counters[category] ?? 0) + count
}

/** The named groups are the last argument of a replacer. */
function readGroup(rest: unknown[], name: string): string {
  const groups = rest.at(-1)
  return typeof groups === 'object' ? ((groups as Record<string, string | undefined>)[name] ?? '') : ''
}

function putBack(text: string, pattern: RegExp, state: MaskState): string {
  return text.replace(pattern, (token) => state.byToken.get(token) ?? token)
}

/** All pseudonyms and labels, the longest first, so that 张某2 isn't read as 张某. */
function tokenPattern(state: MaskState): RegExp {
  if (state.byToken.size === 0) return /(?!)/g
  const tokens = [...state.byToken.keys()].sort((a, b) => b.length - a.length)
  return new RegExp(
    tokens.map((token) => escapeForPattern(token) + (endsLikeYear(token) ? `(?!${YEAR_REST})` : '')).join('|'),
    'g',
  )
}

function endsLikeYear(token: string): boolean {
  return /[某司]2$/.test(token)
}

function mayGrow(token: string, tail: string): boolean {
  if (token.length > tail.length) return token.startsWith(tail)
  return endsLikeYear(token) && tail.startsWith(token) && YEAR_REST_BEGUN.test(tail.slice(token.length))
}

function escapeForPattern(text: string): string {
  return text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')
}
