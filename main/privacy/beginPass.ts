// One pass over all texts of a request, or of a copy for others: what is never sent is hidden, and every party gets its
// pseudonym, whoever told of it.

import { findAddresses, readAddress } from './addresses'
import { joinBrokenNames } from './brokenNames'
import { withoutInvisible } from './cleanName'
import { brandOf, listPartsOf } from './companyForms'
import { findDoubtfulNames, findSharedAddresses } from './doubtfulNames'
import { listKnownIdentifiers, listKnownNames } from './knownIdentifiers'
import { withoutMarksInNames } from './markedNames'
import { createMaskState, type MaskState, seedMaskTerms, seedRedactions } from './masking'
import type { MaskRules, MaskTerm } from './maskTerms'
import { findHeard, soundsLikeGivenName } from './misspelt'
import { findNames, listCalledPersons } from './nameForms'
import { type Discovery, discoverNames, hideNames } from './partyDiscovery'
import { isOrdinaryWord } from './personShape'
import { isTown } from './places'
import { asWritten, toSimplified } from './simplified'
import { readHeadedCells } from './tables'
import { replaceWords } from './wordSearch'

/** Each text of the pass comes through here first: a line end within a name would hide it, also within a short one. */
export function joinNames(
  written: string,
  { force, redact, isStatuteVocabulary }: MaskRules,
  callersTerms: MaskTerm[] = [],
): string {
  const text = withoutInvisible(written)
  if (!text.includes('\n')) return text
  const told = [...callersTerms, ...force]
  const oneLine = text.replace(/(?<=[A-Za-z])\r?\n(?=[A-Za-z])/g, ' ').replace(/\r?\n/g, '')
  // Only of these: where 鲍国梁 signs above 国梁牛肉面, 梁国梁 is nobody.
  const values = new Set(told.map(({ value }) => value.trim()))
  const names = findNames(told, oneLine, new Map(), isStatuteVocabulary).filter(({ value }) => values.has(value))
  return joinBrokenNames(text, [...redact, ...names.flatMap(({ forms }) => forms)], isStatuteVocabulary)
}

/**
 * `corpus` is all text of the pass. The first pseudonyms go to the caller's parties, then to those that the user has listed.
 * Others are looked for in `material`: our own instructions name nobody.
 */
export function beginPass(
  written: string,
  { force, redact, isStatuteVocabulary }: MaskRules,
  callersTerms: MaskTerm[] = [],
  identifiers: ReadonlyMap<string, string> = listKnownIdentifiers(),
  material = written,
): MaskState {
  const corpus = toSimplified(written)
  const state = createMaskState(new Map([...identifiers, ...findHeadedNumbers(corpus)]))
  // First, so that a word on both lists is hidden.
  seedRedactions(state, redact, corpus)
  const told = [...callersTerms, ...force].map((term) => ({ ...term, value: toSimplified(term.value) }))
  const before = listKnownNames(corpus)
  const found = discoverNames(withoutMarksInNames(toSimplified(material)), isStatuteVocabulary, told)
  for (const [value, tag] of found.identifiers) if (!state.identifiers.has(value)) state.identifiers.set(value, tag)
  const heard = [
    ...findHeard([...told, ...found.terms], corpus).map(([value]) => value),
    ...found.unsure.filter((word) => told.some(({ value }) => soundsLikeGivenName(value, word))),
  ].map((value): MaskTerm => ({ value, kind: 'person' }))
  const others = [...heard, ...found.terms, ...found.called].map((term) => ({ ...term, isFound: true }))
  const known = [...told, ...before, ...others]
  const doubtful = findDoubtfulNames(known, corpus, isStatuteVocabulary)
  // 祝福 is the owner of 祝福烧烤店.
  const persons = new Set(told.flatMap(({ kind, value }) => (kind === 'person' ? value.trim() : [])))
  const mayMean = [...doubtful.map(({ text, kind }) => ({ value: text, kind })), ...listWordNicknames(told)].filter(
    ({ value }) => !persons.has(value),
  )
  const weights = found.weigh(mayMean.map(({ value }) => value))
  const meant = mayMean.flatMap((term) => ((weights.get(term.value) ?? 0) > MEANT ? [{ ...term, isFound: true }] : []))
  const all = [...known, ...meant, ...findLoneSurnames(found.surnames, known, corpus)]
  const addressed = findCalledPersons(corpus, all, isStatuteVocabulary)
  const likelihoods = found.weigh(addressed.map(({ value }) => value))
  const called = addressed.filter(({ value }) => {
    // 刘工 is an engineer, and 漆工 anybody who paints.
    const least = /^.工$/.test(value) ? 0.5 : POSSIBLE
    return /(?:先生|女士)$/.test(value) || (likelihoods.get(value) ?? 1) > least
  })
  seedMaskTerms(state, [...all, ...called], corpus, isStatuteVocabulary)
  const always = new Set(told.flatMap(({ value, isAlwaysName }) => (isAlwaysName ? value : [])))
  const toldTokens = new Set(told.map(({ value }) => state.terms.get(value)))
  const words = [...state.terms].filter(([word]) => isWordToo(word) && !always.has(word))
  const toldWords = words.flatMap(([word, token]) => (toldTokens.has(token) ? word : []))
  const foundWords = words.flatMap(([word, token]) => (toldTokens.has(token) || !state.byToken.has(token) ? [] : word))
  // 早高峰 is a word of statutes, and 高峰 somebody.
  const isTerm = (place: string) => [place, place.slice(1), place.slice(0, -1)].some(isStatuteVocabulary)
  // 于欣然＿＿＿ is signed by somebody, though 欣然 is a word.
  const names = [...state.terms.keys()].filter((name) => !isWordToo(name))
  for (const place of [
    ...found.findPlain(toldWords, CERTAIN),
    ...found.findPlain(toldWords, VERY_LIKELY).filter(isTerm),
    ...found.findPlain(foundWords, LIKELY),
  ]) {
    if (!names.some((name) => place.includes(name))) state.keptWords.add(place)
  }
  // 于崇武 lives in 崇武镇.
  for (const [town] of corpus.matchAll(/\p{Script=Han}{2}(?:镇|街道|乡(?![下里亲]))/gu)) {
    if (state.terms.has(town.slice(0, 2))) state.keptWords.add(town)
  }
  const plain = [
    ...doubtful,
    ...found.unsure.map((text) => ({ text, reason: UNSURE_NAME, canAddTerm: true })),
    ...[...found.surnames].flatMap(([text, { likelihood }]) =>
      likelihood > 0.7 ? [{ text, reason: LONE_SURNAME, canAddTerm: false }] : [],
    ),
  ]
  // 红叶 stands in 杭州红叶设计有限公司 alone.
  const rest = replaceWords(corpus, [...state.terms.keys()], () => ' ')
  const shared = findSharedAddresses([...found.called, ...called], told, corpus)
  state.doubts = [...plain.filter(({ text }) => rest.includes(text)), ...shared].map((risk) => ({
    ...risk,
    text: asWritten(risk.text, corpus, written),
  }))
  for (const [token, name] of state.byToken) state.byToken.set(token, asWritten(name, corpus, written))
  // An answer gets a name as the user has listed it.
  for (const { value } of [...force, ...callersTerms].toReversed()) {
    const token = state.terms.get(toSimplified(value)) ?? ''
    if (toSimplified(value) !== value && state.byToken.has(token)) state.byToken.set(token, value)
  }
  return state
}

/** 招商经理 calls nobody 商经理. */
const POSSIBLE = 0.02
/** How likely a word is a name that the user has told of somebody: he has, so that little more is needed. */
const MEANT = 0.2
/**
 * From which likelihood on a word stays where it is none, though it is somebody elsewhere: a witness is called 高兴, and 大家都不高兴.
 * More is asked for where he is on a roster.
 */
const [CERTAIN, VERY_LIKELY, LIKELY] = [0.995, 0.95, 0.9]

const UNSURE_NAME = '这里像是姓名或名称，也可能只是常用词，自动识别不敢认'
const LONE_SURNAME = '这里像是只写了姓，没有替换'

const isWordToo = (name: string) => /^\p{Script=Han}/u.test(name) && (isOrdinaryWord(name) || isTown(name))

/** 小费 may be 费宁, and 兴隆 a company or a town. Nobody is asked about each hour and each town. */
function listWordNicknames(told: readonly MaskTerm[]): MaskTerm[] {
  return told.flatMap(({ value, kind }): MaskTerm[] => {
    if (kind === 'company') {
      const parts = [...(isTown(brandOf(value)) ? [brandOf(value)] : []), ...listPartsOf(value)]
      return parts.map((part) => ({ value: part, kind }))
    }
    return ['老', '小']
      .map((before) => ({ value: before + value.charAt(0), kind }))
      .filter((term) => isOrdinaryWord(term.value))
  })
}

/** 綦第一次笔录, where 綦小军 is the only 綦, and 答（坚）for 冼志坚. Where the user has told of one who isn't named here, it may be either. */
function findLoneSurnames(surnames: Discovery['surnames'], known: readonly MaskTerm[], corpus: string): MaskTerm[] {
  const persons = new Set(known.flatMap(({ kind, value }) => (kind === 'person' && !readAddress(value) ? value : [])))
  return [...surnames].flatMap(([value, { address }]) => {
    const bySurname = listCalledPersons(address, [...persons])
    const [person = '', other] =
      bySurname.length > 0 ? bySurname : [...persons].filter((name) => name.slice(1).endsWith(address.core))
    return person && !other && corpus.includes(person)
      ? [{ value, kind: 'person' as const, isFound: true, address }]
      : []
  })
}

/** 刘总 and 琳姐, whoever they are. */
function findCalledPersons(
  corpus: string,
  names: MaskTerm[],
  isStatuteVocabulary: MaskRules['isStatuteVocabulary'],
): MaskTerm[] {
  const persons = names.flatMap(({ kind, value }) => (kind === 'person' ? value.trim() : []))
  // 素珍女士 is no 珍女士.
  const given = persons.flatMap((name): MaskTerm[] =>
    /^\p{Script=Han}{3}$/u.test(name) && !isOrdinaryWord(name.slice(1))
      ? [{ value: name.slice(1), kind: 'person' }]
      : [],
  )
  const called = findAddresses(hideNames(corpus, [...given, ...names]), persons, isStatuteVocabulary)
  return [...new Set(called)].map((value) => ({ value, kind: 'person', isFound: true }))
}

/** In a table only the heading tells what a number is. */
function findHeadedNumbers(text: string): [value: string, tag: string][] {
  const isHeading = (cell: string) => NUMBER_COLUMNS.some(({ heading }) => heading.test(cell))
  return readHeadedCells(text, isHeading, (cell, title) => {
    const tag = NUMBER_COLUMNS.find(({ heading }) => heading.test(title))?.tag ?? ''
    // Some banks print 6217****8820.
    const isNumber =
      /^[A-Za-z]{0,4}[\d -]{3,30}[\d *-]{3,30}[\dXx]$/.test(cell) ||
      (tag === '账号' && /^\d{4}$/.test(cell)) ||
      (tag === '编号' && /^[A-Z]{1,4}\d{3,8}$/.test(cell))
    return isNumber ? [[cell, tag]] : []
  })
}

const NUMBER_COLUMNS = [
  { heading: /(?:账号|帐号|卡号|账户)$/, tag: '账号' },
  { heading: /尾号$/, tag: '账号' },
  { heading: /发票号码?$|发票代码$/, tag: '发票号' },
  { heading: /(?:证件?|身份证)(?:号码?|编号)$/, tag: '证件号' },
  { heading: /[^型标批文期字序信符楼房门条款项几案第件栋]号$/, tag: '编号' },
]
