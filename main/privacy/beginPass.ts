// One pass over all texts of a request, or of a copy for others: what is never sent is hidden, and every party gets its
// pseudonym, whoever told of it.

import { hasFormats, moveFormatsOutOf, withoutFormats } from '../../shared/base/markdown'
import type { MaskRisk } from '../../shared/privacy/egress'
import { joinAcrossPages, joinBrokenNames, joinSpacedNames, partRepeatedNames, withoutLineEnds } from './brokenNames'
import { selectParties } from './casesAtHand'
import { asSeen } from './cleanName'
import { isTakenFrom } from './companyForms'
import { findHeadedNumbers } from './headedNumbers'
import { isPublic, withNeighbours } from './judgedNames'
import { listKnownIdentifiers } from './knownIdentifiers'
import { isPlaceInLetters } from './latinPlaces'
import { findShips } from './latinShips'
import { withoutMarksInNames } from './markedNames'
import { createMaskState, type MaskState, seedMaskTerms, seedRedactions } from './masking'
import type { MaskRules, MaskTerm } from './maskTerms'
import { findMeantNames, type MeantNames, type PassNames } from './meantNames'
import { EVERYDAY_SURNAMES } from './nameCharacters'
import { findNames } from './nameForms'
import { discoverMaskTerms, discoverNames } from './partyDiscovery'
import { keepPlainWords, PLACE } from './plainWords'
import { asWritten, toSimplified } from './simplified'
import { isDictionaryWord } from './textWords'
import { isSomePlace } from './townships'
import { findFirst, findSeparateWords, replaceWords } from './wordSearch'

/** Each text of the pass comes through here first: a line end within a name would hide it, also within a short one, and so would
 *  asterisks around half of it. */
export const joinNames = (text: string, rules: MaskRules, callersTerms: MaskTerm[] = []): string =>
  joinNamesOfAll([text], rules, callersTerms)[0] ?? ''

/** Where names may leave: never-send words are looked for alone. */
export function joinNeverSent(written: string, { redact, isStatuteVocabulary }: MaskRules): string {
  const text = asSeen(written)
  return joinBrokenNames(hasFormats(text) ? moveFormatsOutOfWords(redact, text) : text, redact, isStatuteVocabulary)
}

/** **138**00138000 and 1380013**8000**, but neither **2023**2024 nor a masked number such as 6222**1234. */
function joinHalfBold(text: string): string {
  return text.replace(HALF_BOLD, (written) => {
    const number = written.replaceAll('*', '')
    return number.length < MIN_NUMBER ? written : number
  })
}

const HALF_BOLD = /\*\*\d{1,17}\*\*\d{4,17}(?!\*)|(?<!\*)\d{4,17}\*\*\d{1,17}\*\*(?![\d*])/g
/** A telephone's. */
const MIN_NUMBER = 11

/** The known names are looked for in all texts at once: each search begins with all that a case has. */
export function joinNamesOfAll(
  written: readonly string[],
  { force, redact, isStatuteVocabulary }: MaskRules,
  callersTerms: MaskTerm[],
): string[] {
  const told = [...callersTerms, ...force].map((term) => ({ ...term, value: toSimplified(term.value.trim()) }))
  const values = new Set(told.map(({ value }) => value))
  const texts = written.map((text) => partRepeatedNames(joinSpacedNames(joinHalfBold(asSeen(text)), [...values])))
  const oneLines = texts
    .filter((text) => text.includes('\n') || hasFormats(text))
    .map((text) => withoutLineEnds(hasFormats(text) ? withoutFormats(text) : text))
  if (oneLines.length === 0) return texts
  const corpus = toSimplified(oneLines.join('\n'))
  // Only of these: where 鲍国梁 signs above 国梁牛肉面, 梁国梁 is nobody.
  const names = findNames(told, corpus, new Map(), isStatuteVocabulary)
  // Nor is 桥, a line above 小琴, part of any 谯小琴, whatever it sounds like.
  const isWritten = (form: string, name: string) =>
    isTakenFrom(form, name) || texts.some((text) => toSimplified(text).includes(form))
  const known = [
    ...redact.map(toSimplified),
    ...names.flatMap(({ value, forms }) => (values.has(value) ? forms.filter((form) => isWritten(form, value)) : [])),
  ]
  return texts.map((text) => {
    // 陈**静** too, of whom only the text tells.
    const divided = text.split('\n').filter((line) => DIVIDED.test(line))
    const found = divided.length > 0 ? discoverMaskTerms(divided.join('\n'), isStatuteVocabulary) : []
    const whole = hasFormats(text) ? moveFormatsOutOfWords([...known, ...found.map(({ value }) => value)], text) : text
    return joinBrokenNames(joinAcrossPages(whole, [...values, ...known]), known, isStatuteVocabulary)
  })
}

/** Half of a word may be bold. */
const DIVIDED = /[\p{L}\d](?:\*\*|~~|<\/?[uc][^>]*>)[\p{L}\d]/u

/** So that each word stands whole, in simplified characters or others. */
export function moveFormatsOutOfWords(words: readonly string[], markdown: string): string {
  const find = (text: string) =>
    findSeparateWords(toSimplified(text), words).map(({ word, start }) => ({ start, end: start + word.length }))
  return moveFormatsOutOf(find, markdown)
}

/**
 * `written` is all text of the pass. The first pseudonyms go to the caller's parties, then to those that the user has listed.
 * Others are looked for in `material`: our own instructions name nobody.
 */
export function beginPass(
  written: string,
  { force, redact, isStatuteVocabulary, numberPersons }: MaskRules,
  callersTerms: MaskTerm[] = [],
  identifiers: ReadonlyMap<string, string> = listKnownIdentifiers(),
  material = written,
): MaskState {
  const corpus = withLineBreaks(toSimplified(written))
  const ships = findShips(corpus)
  const state = createMaskState(new Map([...identifiers, ...findHeadedNumbers(corpus), ...ships]))
  // First, so that a word on both lists is hidden.
  seedRedactions(state, redact, corpus)
  const listed = [...callersTerms, ...force]
  const known = listed.map((term) => ({ ...term, value: toSimplified(term.value) }))
  const parties = selectParties(known, corpus, isStatuteVocabulary)
  const isGuess = ({ isFound, isAlwaysName }: MaskTerm) => isFound === true && !isAlwaysName
  const told = parties.told.filter((term) => !isGuess(term))
  const found = discoverNames(withoutMarksInNames(withLineBreaks(toSimplified(material))), isStatuteVocabulary, told)
  for (const [value, tag] of found.identifiers) if (!state.identifiers.has(value)) state.identifiers.set(value, tag)
  // Whom a case is called after may be anybody: the text knows better.
  const read = new Set(found.terms.map(({ value }) => value))
  const titles = parties.told.filter((term) => isGuess(term) && !read.has(term.value))
  const names = { corpus, told, namesakes: [...parties.namesakes, ...titles], found, isStatuteVocabulary }
  const meant = findMeantNames(names)
  const isShip = ({ value, isFound }: MaskTerm) => isFound && ships.some(([name]) => value.startsWith(name))
  const terms = meant.terms.filter((term) => !isShip(term))
  seedMaskTerms(state, terms, corpus, isStatuteVocabulary, numberPersons)
  keepPlainWords(state, names)
  state.doubts = listDoubts(state, names, meant).map((risk) => ({
    ...risk,
    text: asWritten(risk.text, corpus, written),
  }))
  for (const [token, name] of state.byToken) state.byToken.set(token, asWritten(name, corpus, written))
  // An answer gets a name as the user has listed it.
  for (const { value } of [...force, ...callersTerms].toReversed()) {
    const token = state.terms.get(toSimplified(value)) ?? ''
    if (toSimplified(value) !== value && state.byToken.get(token) === toSimplified(value))
      state.byToken.set(token, value)
  }
  return state
}

/** What the assistant's tools tell is JSON, where \n注意： begins a line, and n注意 is nobody. As long as the text. */
const withLineBreaks = (text: string) => text.replace(/\\[nrt]/g, ' \n')

const UNSURE_NAME = '这里像是姓名或名称，也可能只是常用词，自动识别不敢认'
/** So sure the reader is of hardly anything but a name. */
const HARDLY_DOUBTED = 0.97
const LONE_SURNAME = '这里像是只写了姓，没有替换'
/** Below it hardly one of them is somebody. */
const LEAST_OF_SURNAME = 0.7

/** 符家 of ，符家. A single character tells the user nothing. */
const withoutSigns = (text: string) => /^\P{L}*(\p{L}{2,})\P{L}*$/u.exec(text)?.[1] ?? text

/** 农行, 绵阳, 商量 and 柯某 */
const isNobodys = (word: string) =>
  word.length < 2 ||
  word.includes('某') ||
  [isPublic, isSomePlace, isPlaceInLetters, isDictionaryWord].some((isAnybodys) => isAnybodys(word))

/** What the user is asked about: it may name somebody, and stays. */
function listDoubts(
  { terms, keptWords }: MaskState,
  { corpus, found, isStatuteVocabulary }: PassNames,
  { doubtful }: MeantNames,
): MaskRisk[] {
  const surnames = [...found.surnames].flatMap(([text, { address, likelihood }]) =>
    // 钱当时是打到她卡上的
    likelihood > LEAST_OF_SURNAME && !EVERYDAY_SURNAMES.has(address.core) ? withoutSigns(text) : [],
  )
  const plain = [
    ...doubtful,
    ...found.unsure.map((text) => ({ text, reason: UNSURE_NAME, canAddTerm: true })),
    // Whatever spoke against 迟浩 and 禾木牙科: a question too many is better than a name that leaves unseen.
    ...found.names.flatMap(({ kind, word, most }) =>
      most > HARDLY_DOUBTED &&
      (kind === 'person' || kind === 'company') &&
      !isNobodys(word) &&
      !isStatuteVocabulary(withNeighbours(corpus, word))
        ? { text: word, reason: UNSURE_NAME, canAddTerm: true }
        : [],
    ),
    ...surnames.map((text) => ({ text, reason: LONE_SURNAME, canAddTerm: false })),
  ]
  // 红叶 stands in 杭州红叶设计有限公司 alone, and 东阳 in 东阳法院.
  const rest = replaceWords(corpus, [...terms.keys(), ...keptWords], () => ' ').replace(PLACE, ' ')
  return plain.filter(({ text }) => findFirst(rest, text) >= 0)
}
