// Replaces names, never-send words and identifiers in all texts of one request or one export. Persons and companies get the
// names that published judgments give them, since a model reads 张某 and 甲公司 as parties. The table of pseudonyms lives in
// memory, for this one pass.
//
// Order matters: seed the never-send words, then all names in one call, then mask the texts.

import type { ChatContent } from '../../shared/ai/chat'
import type { MaskCounters, MaskRisk } from '../../shared/privacy/egress'
import { normalizeIdentifier } from '../../shared/privacy/identifiers'
import { readKind } from './caseTitles'
import { surnameOf } from './givenNames'
import { findIdentifiers, findMatches, RULES } from './identifierRules'
import { isBank } from './judgedNames'
import { findLetterNumbers } from './letterNumbers'
import { createMarks, markPart, readMarks, writeTokens } from './marks'
import type { MaskTerm } from './maskTerms'
import { type FoundName, type Frame, findNames } from './nameForms'
import { listCaseNumbers } from './otherCases'
import { createDraft } from './outgoingDraft'
import { isTown } from './places'
import { callsFirm, createPersonCount, createPseudonyms } from './pseudonyms'
import { withoutPublicParties } from './publicCases'
import { houseOf, isRemembered, RECORD_ID, replaceRepeats } from './repeats'
import { isSign, placeKey } from './restoring'
import { toSimplified } from './simplified'
import { findHiddenSpellings } from './spellings'
import { findToldCharacters } from './toldCharacters'
import { findSeparateWords, findWords, type Place, replaceWords } from './wordSearch'

export type MaskState = {
  /** What each real text is replaced by. */
  byValue: Map<string, string>
  /** What an answer gets back. Never-send words are not in it, and of a company only its full name. */
  byToken: Map<string, string>
  /** Names count each place, identifiers each value once. */
  counters: MaskCounters
  /** The part of `byValue` that is replaced wherever it stands: names and never-send words. */
  terms: Map<string, string>
  /** What stays of a form around its pseudonym. */
  frames: Map<string, Frame>
  /** All that the user has listed, also what no text of the pass has. */
  neverSent: Set<string>
  /** How many places held a never-send word. */
  redactions: number
  /** Where each pseudonym went out, and what was written there. By `placeKey`. */
  places: Map<string, WrittenPlace[]>
  /** What each company puts on its goods, by pseudonym: the 岚谷 of “岚谷”商标. */
  signs: Map<string, string>
  /** Identifiers with their categories: those of this pass, and those that an earlier one has replaced. */
  identifiers: Map<string, string>
  /** 国庆节, where 国庆 is somebody. */
  keptWords: Set<string>
  /** Words that may name somebody whom the user has told, and that stayed. */
  doubts: MaskRisk[]
  /** Labels such as 【身份证1】 that the material brought along: they belong to somebody else. */
  foreignLabels: Set<string>
  /** By `listCaseNumbers`. An answer with any other cites another case. */
  caseNumbers: Set<string>
}

/** `after` belongs to the name, `next` to the sentence. */
export type WrittenPlace = { before: string; value: string; after: string; next: string }

/** `known` are identifiers that are replaced although nothing beside them tells what they are. */
export function createMaskState(known: ReadonlyMap<string, string> = new Map()): MaskState {
  return {
    identifiers: new Map(known),
    byValue: new Map(),
    byToken: new Map(),
    counters: {},
    terms: new Map(),
    frames: new Map(),
    neverSent: new Set(),
    redactions: 0,
    places: new Map(),
    signs: new Map(),
    keptWords: new Set(),
    doubts: [],
    foreignLabels: new Set(),
    caseNumbers: new Set(),
  }
}

/** Terms for plain names. */
export function maskTermsForNames(names: string[]): MaskTerm[] {
  const values = new Set(names.map((name) => name.trim()).filter((name) => name.length >= 2))
  return [...values].map((value) => ({ value, kind: readKind(value) }))
}

/** `corpus` is all text of the pass: words that it lacks get no label. */
export function seedRedactions(state: MaskState, values: string[], corpus: string): void {
  noteForeignLabels(state, corpus)
  const text = toSimplified(corpus)
  const words = values.map((value) => toSimplified(value.trim())).filter((value) => value.length >= 2)
  const spellings = findHiddenSpellings(words, text)
  const present = new Set(findWords(text, [...spellings.values()].flat(), () => true).map(({ word }) => word))
  for (const word of words) {
    state.neverSent.add(word)
    const written = spellings.get(word)?.filter((spelling) => present.has(spelling)) ?? []
    if (state.byValue.has(word) || written.length === 0) continue
    const label = pickHiddenLabel(state, corpus)
    for (const spelling of [word, ...written]) register(state, spelling, label)
  }
}

function pickHiddenLabel(state: MaskState, corpus: string): string {
  const labels = new Set(state.terms.values())
  let count = labels.size
  let label: string
  do label = `【已隐去${++count}】`
  while (labels.has(label) || corpus.includes(label))
  return label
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
  numberPersons = createPersonCount(),
): void {
  noteForeignLabels(state, corpus)
  for (const number of listCaseNumbers(corpus)) state.caseNumbers.add(number)
  const parties = withoutPublicParties(terms, corpus, isStatuteVocabulary)
  const found = findNames(parties, corpus, state.byValue, isStatuteVocabulary)
  // Whose whole name is never sent leaves by no other form of it: 海涛 goes as 王海涛 does, and so does 王总, who may be he.
  const findHidden = ({ value, wish }: FoundName) =>
    [...state.neverSent].find((name) => name === value || (wish.isUnclear && `${surnameOf(name)}某` === value))
  const names = found.filter((name) => {
    const hidden = findHidden(name)
    if (hidden === undefined) return true
    const label = state.terms.get(hidden) ?? pickHiddenLabel(state, corpus)
    for (const form of name.forms) register(state, form, label, name.frames.get(form))
    return false
  })
  // All at once, which is one write.
  numberPersons(
    names.flatMap(({ value, wish: { stem, isUnclear } }) => (stem && !isUnclear ? { stem, name: value } : [])),
  )
  const forms = new Map(found.flatMap(({ value, forms }) => forms.map((form) => [form, value] as const)))
  const draft = createDraft(corpus, state.terms, forms)
  const pickPseudonym = createPseudonyms(numberPersons, (name) => state.byToken.has(name) || draft.holds(name))
  // 李某 first, then companies, and persons with two-character surnames last: so each sees the pseudonyms it could be read into.
  const rank = ({ wish: { stem, isUnclear } }: FoundName) => (isUnclear ? -1 : stem.length)
  for (const { value, answer, forms, frames, wish } of names.toSorted((a, b) => rank(a) - rank(b))) {
    const token = pickPseudonym(value, wish)
    draft.fillIn(value, token)
    // 甲村 is 上坪村, and 甲村委会 its committee.
    const committee = callsFirm(token) ? (frames.get(value)?.after ?? '') : ''
    state.byToken.set(token, answer.slice(0, answer.length - committee.length))
    for (const form of forms) {
      const frame = frames.get(form)
      register(state, form, token, frame)
      if (!frame) continue
      // 刘某甲总 is 刘总 in an answer, but 陆 is called by his name there, and so is 大海.
      if (!frame.before !== !frame.after) state.byToken.set(frame.before + token + frame.after, form)
    }
  }
  joinNeighbours(state, corpus)
  // 临商支行 belongs to 临商银行.
  const places = [...forms].flatMap(([form, owner]) => (isBank(owner) ? [] : form))
  // But 郑明派出所笔录 is what 郑明 has told there.
  const persons = new Set(places.filter((form) => forms.get(form) === form && !callsFirm(state.terms.get(form) ?? '')))
  for (const office of findOffices(places, persons, corpus)) {
    if (![...state.neverSent].some((part) => office.includes(part))) state.keptWords.add(office)
  }
}

/** 国网 and 衡阳供电公司 side by side are one name of one company. */
function joinNeighbours(state: MaskState, corpus: string): void {
  const companies = listFirms(state)
  const places = findSeparateWords(corpus, companies)
  for (const [index, { word, start }] of places.entries()) {
    const next = places[index + 1]
    const token = state.terms.get(word) ?? ''
    const isOne = next?.start === start + word.length && state.terms.get(next.word) === token
    if (next && isOne) register(state, word + next.word, token)
  }
}

/** What stands between the name of a place and its court, police or bank. Behind a party it can't stand. */
const OFFICE_END =
  /(?=((?:(?:经济|高新|新)技术(?:产业)?开发区|(?:自治)?[省市区县旗州盟])(?:\p{Script=Han}{1,3}[市区县旗])?(?:高级|中级|第.)*人民法院|派出所|[支分]行))/gu

/** 临川区人民法院 is a court, also where 临川 is short for 临川置业有限公司. */
function findOffices(names: readonly string[], persons: ReadonlySet<string>, text: string): string[] {
  // A judgment names its court a hundred times.
  const offices = new Set(
    Array.from(text.matchAll(/人民法院|派出所|[支分]行/g), ({ index, 0: office }) =>
      text.slice(Math.max(0, index - 24), index + office.length),
    ),
  )
  return [...[...offices].join('\n').matchAll(OFFICE_END)].flatMap(({ index, input, 1: end = '' }) => {
    const before = names.filter((name) => input.startsWith(name, index - name.length))
    return before.some((name) => persons.has(name) && !isTown(name) && !/^[省市县区旗州盟]/.test(end))
      ? []
      : before.map((name) => name + end)
  })
}

export function maskText(written: string, state: MaskState): string {
  const marks = createMarks(written)
  const told = findToldCharacters(toSimplified(written), state).flatMap(({ start, end }) => {
    const value = written.slice(start, end)
    if (holdsNeverSent(value, state)) return []
    return { start, end, mark: markPart(marks, value, labelIdentifier(state, '写法', value)) }
  })
  const text = putMarks(written, told)
  // A firm's name within one would hide it from the search for addresses.
  const addresses = new Map([
    ...findAddressesWithNames(text, state),
    ...findMailAddresses(text, state),
    ...findLetterNumbers(toSimplified(text), () => listFirms(state)).map((number) => [number, '编号'] as const),
  ])
  const replace = (word: string, written: string) => {
    const tag = addresses.get(word)
    if (tag) return markPart(marks, written, labelIdentifier(state, tag, written))
    const token = state.terms.get(word)
    if (!token) return markPart(marks, written, written)
    const isName = state.byToken.has(token)
    countUp(state, isName ? '当事人' : '永不发送')
    if (!isName) state.redactions++
    // A never-send word stays hidden in an address that an answer gets back.
    const { before = '', after = '' } = state.frames.get(word) ?? {}
    // 李明方 goes out as 李某甲一方.
    if (!word.endsWith(after)) return markPart(marks, written, before + token + after)
    const end = written.length - after.length
    const [core, behind] = [written.slice(before.length, end), written.slice(end)]
    return written.slice(0, before.length) + markPart(marks, isName ? core : token, token, behind) + behind
  }
  const words = [...state.terms.keys(), ...state.keptWords, ...addresses.keys()]
  let masked = replaceWords(text, words, replace, toSimplified(text), (word) => isHidden(word, state))
  masked = masked.replace(RECORD_ID, (id) => markPart(marks, id, id))
  const blocks = cutAtSentences(masked).map((written) => ({ written, narrow: toNarrow(written) }))
  for (const { tag, pattern, needs, validate } of RULES) {
    for (const block of blocks) {
      const { written, narrow } = block
      if (needs && !needs.test(narrow)) continue
      const found = findMatches(narrow, pattern).flatMap(({ index, 0: match, groups }) => {
        // What the group `before` has caught stays.
        const [start, end] = [index + (groups?.before?.length ?? 0), index + match.length]
        if (validate && !validate(readMarks(marks, narrow.slice(start, end), 'value'))) return []
        const value = readMarks(marks, written.slice(start, end), 'value')
        return { start, end, mark: markPart(marks, value, labelIdentifier(state, tag, value)) }
      })
      block.written = putMarks(written, found)
      block.narrow = written === narrow ? block.written : putMarks(narrow, found)
    }
  }
  masked = blocks.map(({ written }) => written).join('')
  masked = maskRepeats(masked, state, (value, label) => markPart(marks, value, label))
  return writeTokens(marks, masked, ({ value: written, token, after }, ...around) => {
    const [before = '', behind = ''] = around.map(toSimplified)
    // In JSON.
    const value = written.replaceAll('\\"', '"')
    // A number comes back in other groups only where it had them.
    const known = state.byToken.get(token)
    if (!known || (token.startsWith('【') && known === value)) return
    if (isSign(before, behind) && callsFirm(token) && !value.endsWith('公司')) state.signs.set(token, value)
    const key = placeKey(token, before)
    const places = state.places.get(key) ?? []
    const last = places.at(-1)
    const next = behind.slice(0, 1).replace(/[\ue000-\uf8ff]/, '')
    // A long table may say the same a thousand times.
    if (last?.before !== before || last.value !== value || last.next !== next) {
      places.push({ before, value, after: toSimplified(after), next })
    }
    state.places.set(key, places)
  })
}

/** With their category. Without those that hold a never-send word, which stays hidden also in an answer. */
function findMailAddresses(text: string, state: MaskState): [address: string, tag: string][] {
  if (!text.includes('@')) return []
  const found = RULES.flatMap(({ tag, pattern }) => (tag === '邮箱' ? (text.match(pattern) ?? []) : []))
  return found.filter((address) => !holdsNeverSent(address, state)).map((address) => [address, '邮箱'])
}

const holdsNeverSent = (address: string, { terms, byToken }: MaskState) =>
  [...terms].some(([word, token]) => !byToken.has(token) && address.includes(word))

const listFirms = ({ terms }: MaskState) => [...terms].flatMap(([word, token]) => (callsFirm(token) ? word : []))

/** 诸暨市大唐街道轻纺路15号, where 大唐 is a party too. */
function findAddressesWithNames(written: string, state: MaskState): [address: string, tag: string][] {
  const simplified = toSimplified(written)
  const places = findWords(simplified, [...state.terms.keys(), ...state.keptWords])
  const text = withoutOwners(
    simplified,
    places.filter(({ word }) => state.terms.has(word) && !callsFirm(state.terms.get(word) ?? '')),
  )
  return places.flatMap(({ word, start }): [string, string][] => {
    if (!text.startsWith(word, start)) return []
    const [before = ''] = /[^\s，。；：:,;|｜]*$/.exec(text.slice(Math.max(0, start - PLACE_REACH), start)) ?? []
    const [behind = ''] = /^[^\n，。；：:,;|｜]*/.exec(text.slice(start + word.length, start + PLACE_REACH)) ?? []
    // Up to its house no address goes on without a number.
    if (!/[\d一二三四五六七八九十]/.test(before.slice(-10) + behind.slice(0, 20))) return []
    if (!/[省市县区镇乡村路街巷弄道园苑号]/.test(before + word + behind)) return []
    // 下河村三组 tells of the village that is a party, but 里水镇大冲村工业区 and the 大唐 of 大唐镇 of a place.
    const isPlace = /[省市县区镇乡]\p{Script=Han}/u.test(word) || /^(?:[省市县区镇乡]|街道)/.test(behind)
    const last = before.length - (isPlace || state.keptWords.has(word) ? 0 : 1)
    const place = findIdentifiers(before + word + behind, ['地址']).find(
      (found) => found.start <= last && found.end > before.length + word.length,
    )
    const address = place && (before + word + behind).slice(place.start, place.end)
    return address && !holdsNeverSent(address, state) ? [[address, '地址']] : []
  })
}

/** No address goes over the name of somebody who is there: 88号王伟家3楼. But 88号恒泰3栋 is a place. */
function withoutOwners(text: string, places: readonly Place[]): string {
  let [result, position] = ['', 0]
  for (const { word, start } of places) {
    const isOwner =
      /[\d号楼层室栋幢座元]/.test(text.charAt(start - 1)) && /[家的\d]/.test(text.charAt(start + word.length))
    if (start < position || !isOwner) continue
    result += text.slice(position, start) + '，'.repeat(word.length)
    position = start + word.length
  }
  return result + text.slice(position)
}

const PLACE_REACH = 40

/** Many an identifier is known only by the word before it. Elsewhere it stands without one, and is replaced there too. */
function maskRepeats(text: string, state: MaskState, write = (_value: string, label: string) => label): string {
  return replaceRepeats(text, [...state.identifiers.keys()], (value) =>
    write(value, labelIdentifier(state, state.identifiers.get(toSimplified(value)) ?? '', value)),
  )
}

/** While masking is switched off, what is never sent still stays here. */
export function hideNeverSent(text: string, state: MaskState): string {
  const hide = (word: string) => {
    const label = state.terms.get(word)
    if (!label) return word
    countUp(state, '永不发送')
    state.redactions++
    const { before = '', after = '' } = state.frames.get(word) ?? {}
    return before + label + after
  }
  const words = [...state.terms.keys(), ...state.keptWords]
  return replaceWords(text, words, hide, toSimplified(text), (word) => isHidden(word, state))
}

/** By a label that no answer gets back. */
function isHidden(word: string, { terms, byToken }: MaskState): boolean {
  const token = terms.get(word)
  return token !== undefined && !byToken.has(token)
}

/** What a pass hides, without its pseudonyms. */
export function withoutPseudonyms({ terms, byToken, frames, keptWords }: MaskState): MaskState {
  const hidden = [...terms].filter(([, token]) => !byToken.has(token))
  return { ...createMaskState(), terms: new Map(hidden), frames, keptWords }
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

const FOREIGN_LABEL = /【[^【】]{1,12}】/g

function labelIdentifier(state: MaskState, tag: string, value: string): string {
  const simplified = toSimplified(value)
  // A number may be written in groups elsewhere. Of an address each sign counts.
  const spelling = tag === '地址' ? simplified : normalizeIdentifier(simplified)
  const known =
    state.byValue.get(simplified) ??
    state.byValue.get(spelling) ??
    (tag === '地址' ? findLabelOfHome(state, simplified) : undefined)
  if (known) return known
  let serial = countUp(state, tag)
  while (state.foreignLabels.has(`【${tag}${serial}】`) || state.byToken.has(`【${tag}${serial}】`)) serial++
  const label = `【${tag}${serial}】`
  const parts = [...(isRemembered(value) ? [simplified] : []), ...(tag === '地址' ? houseOf(simplified) : [])]
  for (const part of parts) state.identifiers.set(part, tag)
  state.byValue.set(simplified, label)
  state.byValue.set(spelling, label)
  state.byToken.set(label, value)
  return label
}

/** 中山路10号 is the only home that ends so, 南京市鼓楼区中山路10号. */
function findLabelOfHome({ byToken }: MaskState, address: string): string | undefined {
  if (!/^\p{Script=Han}{3,}\d/u.test(address)) return
  const homes = [...byToken].filter(([token, value]) => {
    const whole = token.startsWith('【地址') ? toSimplified(value) : ''
    return whole.endsWith(address) && /(?:[市县区镇乡]|街道)$/.test(whole.slice(0, -address.length))
  })
  return homes.length === 1 ? homes[0]?.[0] : undefined
}

function noteForeignLabels(state: MaskState, corpus: string): void {
  for (const [label] of corpus.matchAll(FOREIGN_LABEL)) state.foreignLabels.add(label)
}

function register(state: MaskState, value: string, token: string, frame?: Frame): void {
  state.terms.set(value, token)
  state.byValue.set(value, token)
  if (frame) state.frames.set(value, frame)
}

/** Returns the new count. */
function countUp(state: MaskState, category: string): number {
  const count = (state.counters[category] ?? 0) + 1
  state.counters[category] = count
  return count
}

const BLOCK_LENGTH = 8000

/** No identifier goes over the end of a sentence. Each find writes its block anew, which costs much in a long text. */
function cutAtSentences(text: string): string[] {
  const blocks: string[] = []
  for (let start = 0, end = 0; start < text.length; start = end) {
    end = text.indexOf('。', start + BLOCK_LENGTH) + 1 || text.length
    blocks.push(text.slice(start, end))
  }
  return blocks
}

type FoundPart = { start: number; end: number; mark: string }

function putMarks(text: string, parts: readonly FoundPart[]): string {
  if (parts.length === 0) return text
  let result = ''
  let position = 0
  for (const { start, end, mark } of parts) {
    result += text.slice(position, start) + mark
    position = end
  }
  return result + text.slice(position)
}

/** As the rules read it, character by character: ０１０－６５５５１２３４ and 010—65551234 are numbers too. */
function toNarrow(text: string): string {
  return toSimplified(text)
    .replace(/[０-９Ａ-Ｚａ-ｚ－＠．＿]/g, (character) => String.fromCharCode(character.charCodeAt(0) - 0xfee0))
    .replace(/(?<=\d)[—–](?=\d)/g, '-')
    .replace(/(?<=\d)\u3000(?=\d)/g, ' ')
}
