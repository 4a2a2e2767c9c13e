// Finds the names of companies and persons in Chinese legal text by fixed rules, so that they can be replaced by
// pseudonyms although nobody has listed them. Pseudonyms are given out in the order of the result.

import type { MaskTerm } from './maskTerms'
import {
  COMPOUND_SURNAMES,
  GENERIC_CORE,
  NAME_FOLLOWER,
  NOT_IN_NAME,
  ORG_LEADING_WORDS,
  ORG_STOP_CHAR,
  ORG_SUFFIX,
  PERSON_ROLE_WORDS,
  PUBLIC_BODY,
  ROLE_FOLLOWING_TERM,
  SURNAMES,
} from './partyWords'

const MAX_TERMS = 60

/** Companies come first, then persons, each name once. A term that `isStatuteVocabulary` confirms is no party. */
export function discoverMaskTerms(text: string, isStatuteVocabulary?: (term: string) => boolean): MaskTerm[] {
  const companies = findCompanies(text)
  const isClaimed: SpanTest = (start, end) => companies.some((company) => start < company.end && company.start < end)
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
    if (!isStatuteVocabulary?.(term.value)) terms.push(term)
  }
  return terms
}

/** True when a company's name lies on these characters: no person is looked for there. */
type SpanTest = (start: number, end: number) => boolean

const CJK = '\\u4e00-\\u9fa5'
// The longer word first, so that 被告人 isn't read as 被告.
const PERSON_ROLE = `(?:${PERSON_ROLE_WORDS.toSorted((a, b) => b.length - a.length).join('|')})`
const BRACKETED_NOTE = '(?:\\s*[（(][^）)]{0,24}[）)])?'

const ORG_PATTERN = new RegExp(
  `(?:(?![${[...ORG_STOP_CHAR].join('')}])[${CJK}A-Za-z0-9（）()·&-]){2,24}?(?:${ORG_SUFFIX.join('|')})`,
  'g',
)
const HOUR_BEFORE = /(?:^|[\s日，,；;。])(?:[01]?\d|2[0-3])[:：]$/
const LEADING_MINUTES = new RegExp(`^[0-5]\\d(?=[${CJK}A-Za-z])`)
/** "Your company" and the like. The n, r or t is left of a written-out line break. */
const COMPANY_AS_PRONOUN =
  /[且与向由为是或]贵公司$|^[nrt]?(?:就|现就|致|向|请|烦请|敬请|感谢|关于)?(?:贵|本|我|你|该|双方|对方)公司$/
const STATUTE_NAME = '人民共和国'
/** 有限公司法定代表人: the legal form is the beginning of another word. */
const SUFFIX_FOLLOWER = /[法制则类间内外]/
const ORG_LEADING_NOISE = new RegExp(`^(?:[\\s，。、；：！？（）()《》…—·"']|${ORG_LEADING_WORDS.join('|')})+`)
const LEADING_PARTS = [
  /^[于在]?(?:\d{4}年\d{1,2}月\d{1,2}日|\d{4}[-/]\d{1,2}[-/]\d{1,2})\s*/,
  new RegExp(`^${PERSON_ROLE}${BRACKETED_NOTE}\\s*[:：]?\\s*`),
  /^(?:用于|用以|以便|以)(?:确认|佐证|核实|核对|证明)/,
  ORG_LEADING_NOISE,
]
const LONGEST_SUFFIX = new RegExp(`(?:${ORG_SUFFIX.join('|')})$`)
const ORG_CORE = new RegExp(`^[${CJK}A-Za-z0-9·&-]{2,}$`)

const PERSON_PATTERN = new RegExp(`${PERSON_ROLE}${BRACKETED_NOTE}\\s*(?:[:：为是、,，]\\s*)?([${CJK}]{2,4})`, 'g')
const HONORIFIC_PATTERN = /先生|女士|同志/g
const TRAILING_ROLE_PATTERN = new RegExp(`[（(](?:以下)?(?:简称|称)?\\s*["“”'‘’]?${PERSON_ROLE}["“”'‘’]?\\s*[）)]`, 'g')
const ONLY_CJK = new RegExp(`^[${CJK}]+$`)

function findCompanies(text: string): { value: string; start: number; end: number }[] {
  return [...text.matchAll(ORG_PATTERN)].flatMap((match) => {
    const end = match.index + match[0].length
    const isAfterHour = HOUR_BEFORE.test(text.slice(Math.max(0, match.index - 4), match.index))
    const found = isAfterHour ? match[0].replace(LEADING_MINUTES, '') : match[0]
    if (PUBLIC_BODY.some((word) => found.includes(word)) || COMPANY_AS_PRONOUN.test(found)) return []
    const value = trimOrgName(found, text.charAt(end))
    return value ? [{ value, start: end - value.length, end }] : []
  })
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
  const isNamed = name.length >= 4 && ORG_CORE.test(core) && !GENERIC_CORE.includes(core)
  return isNamed ? name : null
}

function findPersonsAfterRoles(text: string, isClaimed: SpanTest): string[] {
  return [...text.matchAll(PERSON_PATTERN)].flatMap((match) => {
    const candidate = match[1] ?? ''
    const end = match.index + match[0].length
    const start = end - candidate.length
    if (isClaimed(start, end) || ROLE_FOLLOWING_TERM.includes(candidate.slice(0, 2))) return []
    return narrowPersonName(text, start, candidate) ?? []
  })
}

/** Finds where the name ends in the run of characters after a role word. */
function narrowPersonName(text: string, start: number, candidate: string): string | null {
  const maxLength = hasCompoundSurname(candidate) ? 4 : 3
  let fallback: string | null = null
  for (let length = Math.min(maxLength, candidate.length); length >= 2; length--) {
    const name = candidate.slice(0, length)
    const end = start + length
    // 张三支付: the third character already belongs to the next word.
    if (ROLE_FOLLOWING_TERM.includes(text.slice(end - 1, end + 1)) || !looksLikeName(name)) continue
    if (isNameBoundary(text.charAt(end))) return name
    fallback ??= name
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
    if (looksLikeName(name)) return name
  }
  return null
}

function looksLikeName(name: string): boolean {
  const hasSurname = hasCompoundSurname(name) || SURNAMES.has(name.charAt(0))
  return hasSurname && ![...name].some((character) => NOT_IN_NAME.has(character))
}

function hasCompoundSurname(name: string): boolean {
  return COMPOUND_SURNAMES.includes(name.slice(0, 2))
}

/** True at the end of the text too. */
function isNameBoundary(next: string): boolean {
  return !ONLY_CJK.test(next) || NAME_FOLLOWER.has(next)
}
