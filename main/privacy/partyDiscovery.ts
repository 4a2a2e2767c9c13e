// Finds the names of companies and persons in Chinese legal text by fixed rules, so that they can be replaced by
// pseudonyms although nobody has listed them. Pseudonyms are given out in the order of the result.

import { findCompanies } from './companyNames'
import { findLabelled } from './labelledNames'
import { findLatinNames } from './latinNames'
import type { MaskTerm } from './maskTerms'
import { findMinorityPersons } from './minorityNames'
import { EVERYDAY_SURNAMES } from './nameCharacters'
import { findNames } from './nameForms'
import { blankEmoji } from './partyLabels'
import { SURNAMES } from './partyWords'
import {
  findCompoundPersons,
  findDottedPersons,
  findNicknames,
  findPersonsAfterKin,
  findPersonsAfterRoles,
  findPersonsBeforeMarks,
  findPersonsBeforePeoples,
  findPersonsInBrackets,
} from './personNames'
import { hasTypicalGivenName, readPersonName, startsWord } from './personShape'
import { remember } from './remember'
import { findSpeakers } from './speakers'
import { findShortNamedPersons, findUnmistakablePersons } from './unmarkedPersons'
import { findWords, replaceWords } from './wordSearch'

/** More than a long file of a case names. */
const MAX_TERMS = 400
const PERSON_SEARCHES = [
  findPersonsAfterRoles,
  findPersonsBeforePeoples,
  findPersonsBeforeMarks,
  findDottedPersons,
  findMinorityPersons,
  findCompoundPersons,
  findPersonsAfterKin,
  findSpeakers,
  findNicknames,
  findPersonsInBrackets,
]

/**
 * Companies come first, then persons, each name once. A term that `isStatuteVocabulary` confirms is no party. The names that
 * the user has `told` are known, and so is what stands behind a label: no guess takes a word from them.
 */
export function discoverMaskTerms(
  written: string,
  isStatuteVocabulary?: (term: string) => boolean,
  told: MaskTerm[] = [],
): MaskTerm[] {
  const text = blankEmoji(written)
  const isVocabulary = remember(isStatuteVocabulary ?? (() => false))
  const namesakes = findLongerNames(text, told)
  const open = hideNames(text, [...told, ...namesakes, ...findToldCompanies(text, told, isVocabulary)])
  const labelled: MaskTerm[] = [...namesakes, ...findLabelled(open), ...findLatinNames(open)]
  const labelledCompanies = labelled.flatMap(({ kind, value }) => (kind === 'company' ? value : []))
  const companies = findCompanies(open, labelledCompanies, isVocabulary)
  const foundCompanies = [...companies.map(({ value }) => value), ...labelledCompanies]
  const known: MaskTerm[] = [
    ...foundCompanies.map((value) => ({ value, kind: 'company' as const, isFound: true })),
    ...labelled.flatMap((term) => (term.kind === 'person' ? { ...term, isFound: true } : [])),
  ]
  const names = findNames([...told, ...known], text, new Map(), isVocabulary)
  const hidden = names.flatMap(({ forms, kind }) => forms.map((value): MaskTerm => ({ value, kind })))
  const owners = findOwners(text, hidden)
  known.push(...owners)
  const rest = hideNames(text, [...hidden, ...owners])
  const guessed = new Set([
    ...PERSON_SEARCHES.flatMap((find) => find(rest)),
    ...findUnmistakablePersons(rest),
    ...findShortNamedPersons(rest, isVocabulary),
  ])
  // 给杜磊发函, where 杜磊 is somebody, names no 杜磊发.
  const persons = [...guessed].filter((name) => !guessed.has(name.slice(0, -1)) || standsWhole(rest, name))
  const offered = new Set<string>()
  const terms: MaskTerm[] = []
  for (const term of [...known, ...persons.map((value) => ({ value, kind: 'person' as const }))]) {
    if (terms.length === MAX_TERMS) break
    if (offered.has(term.value)) continue
    offered.add(term.value)
    const isStandIn = !text.includes(term.value) && Object.values(STAND_INS).some((name) => term.value.includes(name))
    if (!isStandIn && !isVocabulary(term.value)) terms.push(term)
  }
  return terms
}

/** 澜圃公司 is known where 杭州澜圃供应链管理有限公司 is: 入职澜圃公司 names no 职澜圃公司. 澜圃 alone may begin another name. */
function findToldCompanies(text: string, told: MaskTerm[], isVocabulary: (term: string) => boolean): MaskTerm[] {
  const companies = told.filter(({ kind }) => kind === 'company')
  return findNames(companies, text, new Map(), isVocabulary).flatMap(({ forms, kind }) =>
    forms.flatMap((value) => (value.endsWith('公司') ? { value, kind } : [])),
  )
}

/** 李明华 is somebody else than the 李明 whom the user has told. */
function findLongerNames(text: string, told: MaskTerm[]): MaskTerm[] {
  const names = told.flatMap(({ kind, value }) => (kind === 'person' ? value.trim() : []))
  const pairs = names.filter((name) => name.length === 2)
  const readName = remember(readPersonName)
  return findWords(text, pairs).flatMap(({ word, start }) => {
    const value = readName(text.slice(start, start + MAX_NAME_READ)) ?? word
    const isLonger =
      value !== word && hasTypicalGivenName(value) && !NO_GIVEN_NAME.test(text.slice(start + 2, start + 4))
    return isLonger ? [{ value, kind: 'person' as const }] : []
  })
}

/** 冯天衡 of 天衡纺织: a company is often called by the given name of its owner. */
function findOwners(text: string, hidden: MaskTerm[]): MaskTerm[] {
  const brands = hidden.flatMap(({ kind, value }) => (kind === 'company' && value.length === 2 ? value : []))
  const names = findWords(text, brands).flatMap(({ word, start }) => {
    const name = text.charAt(start - 1) + word
    const isName = SURNAMES.has(name.charAt(0)) && !EVERYDAY_SURNAMES.has(name.charAt(0))
    return isName && hasTypicalGivenName(name) && startsWord(text, start - 1) ? [name] : []
  })
  return [...new Set(names)].map((value) => ({ value, kind: 'person', isFound: true }))
}

const MAX_NAME_READ = 12
/** 李明正在服刑, 李明先付定金 */
const NO_GIVEN_NAME = /正[在式好]|先[付后行]|[建工农中]行/

/** At one place at least no other character goes on behind it. */
function standsWhole(text: string, name: string): boolean {
  return text
    .split(name)
    .slice(1)
    .some((rest) => !/^[\u4e00-\u9fa5]/.test(rest))
}

/** Each stays a name to the searches, and no word of it is left. */
export function hideNames(text: string, names: MaskTerm[]): string {
  const kinds = new Map(names.map(({ value, kind }) => [value.trim(), kind]))
  const words = [...kinds.keys()].filter((word) => word.length > 1)
  return replaceWords(text, words, (word) => STAND_INS[kinds.get(word) ?? 'person'])
}

const STAND_INS = { person: '王某', company: '某某公司' }
