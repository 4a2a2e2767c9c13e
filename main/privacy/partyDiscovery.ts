// Finds the names of companies and persons in Chinese legal text by fixed rules, so that they can be replaced by
// pseudonyms although nobody has listed them. Pseudonyms are given out in the order of the result.

import type { MaskTerm } from './maskTerms'
import {
  COMPANY_NAME_HINT,
  COMPOUND_SURNAMES,
  GENERIC_CORE,
  NAME_FOLLOWER,
  NAME_LABELS,
  NOT_IN_NAME,
  NOT_IN_ORG_NAME,
  ORG_LEADING_WORDS,
  ORG_STOP_CHAR,
  ORG_SUFFIX,
  ORG_TRADE_NAMES,
  ORG_TRADES,
  PERSON_ROLE_WORDS,
  PUBLIC_BODY,
  ROLE_FOLLOWING_TERM,
  SURNAMES,
} from './partyWords'
import { remember } from './remember'
import { STATUTE_WORDS } from './statuteWords'
import { findSeparateWords, replaceWords } from './wordSearch'

const MAX_TERMS = 60

/** Companies come first, then persons, each name once. A term that `isStatuteVocabulary` confirms is no party. */
export function discoverMaskTerms(text: string, isStatuteVocabulary?: (term: string) => boolean): MaskTerm[] {
  const isVocabulary = remember(isStatuteVocabulary ?? (() => false))
  const companies = findCompanies(text, isVocabulary)
  const claimed = new Uint8Array(text.length)
  for (const { start, end } of companies) claimed.fill(1, start, end)
  const isClaimed: SpanTest = (start, end) => claimed.subarray(start, end).includes(1)
  const persons = [...findPersonsAfterRoles(text, isClaimed), ...findPersonsBeforeMarks(text, isClaimed)]
  const candidates: MaskTerm[] = [
    ...companies.map(({ value }) => ({ value, kind: 'company' as const })),
    ...persons.map((value) => ({ value, kind: 'person' as const })),
  ]
  const offered = new Set<string>()
  const terms: MaskTerm[] = []
  for (const term of candidates) {
    if (terms.length === MAX_TERMS) break
    if (offered.has(term.value)) continue
    offered.add(term.value)
    if (!isVocabulary(term.value)) terms.push(term)
  }
  return terms
}

type Company = { value: string; start: number; end: number }
/** True when a company's name lies on these characters: no person is looked for there. */
type SpanTest = (start: number, end: number) => boolean

const CJK = '\\u4e00-\\u9fa5'
const ORG_CHARACTER = `[${CJK}A-Za-z0-9（）()·&-]`
// The longer word first, so that 被告人 isn't read as 被告.
const PERSON_ROLE = `(?:${longestFirst(PERSON_ROLE_WORDS).join('|')})`
/** A role word, or another word that a colon follows. */
const PARTY_LABEL = `(?:${PERSON_ROLE}|(?:${NAME_LABELS.join('|')})(?=\\s*[:：]))`
const BRACKETED_NOTE = '(?:\\s*[（(][^）)]{0,24}[）)])?'
/** 被告一：, 第三人2： */
const ROLE_NUMBER = '(?:(?:[一二三四五六七八九十]|\\d{1,2})(?=\\s*[:：（(]))?'
/** The quotes and bars of JSON and tables count as blanks. */
const BLANKS = '[\\s"“”|]*'

/**
 * Right behind a role word and a colon a name may hold any character, up to its legal form: 甲方：恒通数据（北京）有限公司.
 * The last part keeps out 王海涛持有鼎川公司股份.
 */
const LABELLED_ORG_PATTERN = new RegExp(
  `${PARTY_LABEL}${ROLE_NUMBER}${BRACKETED_NOTE}${BLANKS}[:：]${BLANKS}` +
    `((?![（(])${ORG_CHARACTER}{2,40}?(?:${longestFirst([...ORG_SUFFIX, ...COMPANY_NAME_HINT, '合伙企业']).join('|')})` +
    `(?:[（(](?:有限|普通|特殊普通)合伙[）)])?)(?=[^${CJK}]|$|法定代表人|住所|地址|统一社会信用代码)`,
  'g',
)
const ORG_PART = `(?:${[...ORG_TRADES, ...ORG_TRADE_NAMES].join('|')}|(?![${[...ORG_STOP_CHAR].join('')}])${ORG_CHARACTER})`
const ORG_PATTERN = new RegExp(
  `(?:${ORG_TRADE_NAMES.join('|')}|${ORG_PART}{2})${ORG_PART}{0,22}?(?:${ORG_SUFFIX.join('|')})`,
  'g',
)
const HOUR_BEFORE = /(?:^|[\s日，,；;。])(?:[01]?\d|2[0-3])[:：]$/
const LEADING_MINUTES = new RegExp(`^[0-5]\\d(?=[${CJK}A-Za-z])`)
/** "Your company" and the like. The n, r or t is left of a written-out line break. */
const COMPANY_AS_PRONOUN =
  /(?:[且与向由为是或]贵|[个说]|目标|关联|相关|有关|上述)公司$|^[nrt]?(?:就|现就|致|向|请|烦请|敬请|感谢|关于)?(?:贵|本|我|你|该|双方|对方)公司$/
const STATUTE_NAME = '人民共和国'
/** 有限公司法定代表人: the legal form is the beginning of another word. */
const SUFFIX_FOLLOWER = /[法制则类间内外]/
const ORG_LEADING_NOISE = new RegExp(`^(?:[\\s，。、；：！？（）()《》…—·"']|${ORG_LEADING_WORDS.join('|')})+`)
const LEADING_PARTS = [
  /^[于在]?(?:\d{4}年\d{1,2}月\d{1,2}日|\d{4}[-/]\d{1,2}[-/]\d{1,2})\s*/,
  new RegExp(`^${PERSON_ROLE}${BRACKETED_NOTE}\\s*[:：]?\\s*`),
  /^(?:用于|用以|以便|以)(?:确认|佐证|核实|核对|证明)/,
  // No part of a name, and nor is what stands before it: 原告2021年7月入职远景公司.
  new RegExp(`^.*(?:\\d(?:年|月|日|[十百千万亿]*元|%)|${NOT_IN_ORG_NAME.join('|')})`),
  ORG_LEADING_NOISE,
]
const LONGEST_SUFFIX = new RegExp(`(?:${ORG_SUFFIX.join('|')})$`)
const ORG_CORE = new RegExp(`^[${CJK}A-Za-z0-9·&-]{2,}$`)
const ANY_COMPANY = [...GENERIC_CORE, ...ORG_TRADES]
const ONLY_GENERIC_WORDS = new RegExp(`^(?:${ANY_COMPANY.join('|')})+$`)

function findCompanies(text: string, isVocabulary: (term: string) => boolean): Company[] {
  const labelled = findLabelledCompanies(text)
  // They are taken out, since some of their characters would end a name for the search below.
  const rest = replaceWords(text, labelled, (name) => ' '.repeat(name.length))
  const others = [...rest.matchAll(ORG_PATTERN)].flatMap((match) => {
    const end = match.index + match[0].length
    const start = match.index + countForeignLead(rest, match.index)
    if (end - start < 4) return []
    const found = rest.slice(start, end)
    if (isNobody(found)) return []
    const value = trimOrgName(found, rest.charAt(end))
    return value ? [{ value, start: end - value.length, end }] : []
  })
  const places = findSeparateWords(text, labelled).map(({ word, start }) => ({
    value: word,
    start,
    end: start + word.length,
  }))
  return [...places, ...withoutLeadingVerbs(others, isVocabulary)].sort((a, b) => a.start - b.start)
}

/** Names that stand behind a role word and a colon at one place at least. */
function findLabelledCompanies(text: string): string[] {
  const names = new Set([...text.matchAll(LABELLED_ORG_PATTERN)].map(([, name = '']) => name))
  return [...names].filter((name) => !isNobody(name) && !ANY_COMPANY.includes(name.replace(LONGEST_SUFFIX, '')))
}

function isNobody(name: string): boolean {
  return PUBLIC_BODY.some((word) => name.includes(word)) || COMPANY_AS_PRONOUN.test(name)
}

/** How many characters at `index` still belong to what stands before a name. */
function countForeignLead(text: string, index: number): number {
  // The n of a line break as JSON writes it.
  if (text.charAt(index - 1) === '\\' && /[nrt]/.test(text.charAt(index))) return 1
  // 10:30
  const isAfterHour = HOUR_BEFORE.test(text.slice(Math.max(0, index - 4), index))
  if (isAfterHour && LEADING_MINUTES.test(text.slice(index, index + 3))) return 2
  // 诉 ends a name, so that a search begins at the 人 of 上诉人.
  const from = Math.max(0, index - 6)
  const roles = [...text.slice(from, index + 6).matchAll(ROLE_PATTERN)]
  const across = roles.find((role) => from + role.index < index && from + role.index + role[0].length > index)
  return across ? from + across.index + across[0].length - index : 0
}

/** Null when what remains names no organisation. `follower` is the character behind the match. */
function trimOrgName(found: string, follower: string): string | null {
  if (found.includes(STATUTE_NAME) || SUFFIX_FOLLOWER.test(follower)) return null
  let name = found
  let before: string
  do {
    before = name
    for (const part of LEADING_PARTS) name = name.replace(part, '')
  } while (name !== before)
  const core = name.replace(LONGEST_SUFFIX, '')
  const isNamed = name.length >= 4 && ORG_CORE.test(core) && !ANY_COMPANY.includes(core)
  return isNamed ? name : null
}

/** 合同签订后远景公司 is 远景公司, when that is named elsewhere. */
function withoutLeadingVerbs(companies: Company[], isVocabulary: (term: string) => boolean): Company[] {
  const names = [...new Set(companies.map(({ value }) => value))].sort((a, b) => a.length - b.length)
  const isParty = remember((name) => !ONLY_GENERIC_WORDS.test(name.replace(LONGEST_SUFFIX, '')) && !isVocabulary(name))
  const properName = remember((value) =>
    names.find((name) => value.endsWith(name) && (name === value || isParty(name))),
  )
  return companies.map(({ value, end }) => {
    const name = properName(value) ?? value
    return { value: name, start: end - name.length, end }
  })
}

const ROLE_PATTERN = new RegExp(PERSON_ROLE, 'g')
const ROLE_AT_START = new RegExp(`^${PERSON_ROLE}`)
/** 罗某租赁合同: a judgment's own pseudonym has ended before. */
const BEYOND_PSEUDONYM = /^.{1,2}某[^某甲乙丙丁]/
const PERSON_PATTERN = new RegExp(
  // 张　三 is how print sets two characters as wide as three.
  `(?<role>${PARTY_LABEL})${ROLE_NUMBER}${BRACKETED_NOTE}${BLANKS}(?:[:：为是、,，]${BLANKS})?` +
    `(?:(?<run>[${CJK}]{2,4})|(?<wide>[${CJK}][ \\u3000]{1,4}[${CJK}])(?![${CJK}]))`,
  'g',
)
const HONORIFIC_PATTERN = /先生|女士|同志/g
const TRAILING_ROLE_PATTERN = new RegExp(`[（(](?:以下)?(?:简称|称)?\\s*["“”'‘’]?${PERSON_ROLE}["“”'‘’]?\\s*[）)]`, 'g')
const ONLY_CJK = new RegExp(`^[${CJK}]+$`)

function findPersonsAfterRoles(text: string, isClaimed: SpanTest): string[] {
  const names: PersonName[] = []
  const pattern = new RegExp(PERSON_PATTERN)
  for (let match = pattern.exec(text); match; match = pattern.exec(text)) {
    const { role = '', run = '', wide = '' } = match.groups ?? {}
    const start = pattern.lastIndex - run.length - wide.length
    const name = isClaimed(start, pattern.lastIndex)
      ? null
      : wide
        ? readWideName(wide)
        : narrowPersonName(text, start, run)
    if (name) names.push(name)
    // The next role may follow at once: 原告张三被告李四, 甲方联系人：李四.
    pattern.lastIndex = name && !wide ? start + name.value.length : match.index + role.length
  }
  const whole = new Set(names.filter(({ isWhole }) => isWhole).map(({ value }) => value))
  // 池勇酒后 names 池勇, when he stands alone elsewhere.
  return names.map(({ value }) => (!whole.has(value) && whole.has(value.slice(0, -1)) ? value.slice(0, -1) : value))
}

/** `isWhole` is false when more characters follow: the next word may have begun within the name. */
type PersonName = { value: string; isWhole: boolean }

function readWideName(printed: string): PersonName | null {
  const value = printed.replace(/\s/g, '')
  return looksLikeName(value) && !ROLE_FOLLOWING_TERM.includes(value) ? { value, isWhole: true } : null
}

/** Finds where the name ends in the run of characters after a role word. */
function narrowPersonName(text: string, start: number, run: string): PersonName | null {
  // 丁方 and 经手人 begin with a surname too, and 乙方于签约当日 names nobody.
  const isOther = ROLE_AT_START.test(run) || NOT_IN_ORG_NAME.includes(run.slice(1, 3))
  if (isOther || ROLE_FOLLOWING_TERM.includes(run.slice(0, 2))) return null
  const maxLength = hasCompoundSurname(run) ? 4 : 3
  // 原告：李和平， holds a character that elsewhere ends a name.
  const isAlone = run.length <= maxLength && !ONLY_CJK.test(text.charAt(start + run.length)) && isLabelled(text, start)
  if (isAlone && hasSurname(run)) return { value: run, isWhole: true }
  let fallback: PersonName | null = null
  for (let length = Math.min(maxLength, run.length); length >= 2; length--) {
    const value = run.slice(0, length)
    const end = start + length
    // 张三支付: the third character already belongs to the next word.
    if (ROLE_FOLLOWING_TERM.includes(text.slice(end - 1, end + 1)) || !looksLikeName(value)) continue
    if (isCommonWord(text, start, value)) continue
    const next = text.charAt(end)
    if (isNameBoundary(next)) return { value, isWhole: !ONLY_CJK.test(next) }
    // 代表：全体股东
    if (!(isLabelled(text, start) && STATUTE_WORDS.has(value.slice(0, 2)))) fallback ??= { value, isWhole: false }
  }
  return fallback
}

/** Persons before an honorific, then those before their role in brackets: 陈平（以下简称“乙方”）. */
function findPersonsBeforeMarks(text: string, isClaimed: SpanTest): string[] {
  return [HONORIFIC_PATTERN, TRAILING_ROLE_PATTERN]
    .flatMap((pattern) => [...text.matchAll(pattern)])
    .flatMap((mark) => findNameBefore(text, mark.index, isClaimed) ?? [])
}

function findNameBefore(text: string, end: number, isClaimed: SpanTest): string | null {
  for (let length = Math.min(4, end); length >= 2; length--) {
    const name = text.slice(end - length, end)
    if (!ONLY_CJK.test(name) || isClaimed(end - length, end)) continue
    if (length === 4 && !hasCompoundSurname(name)) continue
    if (looksLikeName(name) && !isCommonWord(text, end - length, name)) return name
  }
  return null
}

/** 当事人、金额 and 当事人、时间线 name nobody. Right behind a colon stands a name all the same: 被告：黄河. */
function isCommonWord(text: string, start: number, name: string): boolean {
  if (isLabelled(text, start)) return false
  return STATUTE_WORDS.has(name) || (text.charAt(start - 1) === '、' && STATUTE_WORDS.has(name.slice(0, 2)))
}

function isLabelled(text: string, start: number): boolean {
  return /[:：][\s"“”|]*$/.test(text.slice(Math.max(0, start - 8), start))
}

function looksLikeName(name: string): boolean {
  return hasSurname(name) && !BEYOND_PSEUDONYM.test(name) && ![...name].some((character) => NOT_IN_NAME.has(character))
}

function hasSurname(name: string): boolean {
  return hasCompoundSurname(name) || SURNAMES.has(name.charAt(0))
}

function hasCompoundSurname(name: string): boolean {
  return COMPOUND_SURNAMES.includes(name.slice(0, 2))
}

/** True at the end of the text too. */
function isNameBoundary(next: string): boolean {
  return !ONLY_CJK.test(next) || NAME_FOLLOWER.has(next)
}

function longestFirst(words: readonly string[]): string[] {
  return words.toSorted((a, b) => b.length - a.length)
}
