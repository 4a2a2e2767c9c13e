// Finds the names of companies and persons in Chinese legal text by fixed rules, so that they can be replaced by
// pseudonyms although nobody has listed them. Pseudonyms are given out in the order of the result.

import { findCompanies } from './companyNames'
import { findLabelled } from './labelledNames'
import type { MaskTerm } from './maskTerms'
import { blankEmoji } from './partyLabels'
import {
  findCalledPersons,
  findCompoundPersons,
  findDottedPersons,
  findOpponents,
  findPersonsAfterKin,
  findPersonsAfterRoles,
  findPersonsBeforeMarks,
  findPersonsBeforeProfessions,
  findPersonsInBrackets,
  findSpeakers,
  type SpanTest,
} from './personNames'
import { remember } from './remember'
import { findRecurringPersons, findUnmistakablePersons } from './unmarkedPersons'

/** More than a long file of a case names. */
const MAX_TERMS = 400
const PERSON_SEARCHES = [
  findPersonsAfterRoles,
  findPersonsInBrackets,
  findPersonsBeforeMarks,
  findPersonsBeforeProfessions,
  findOpponents,
  findDottedPersons,
  findCompoundPersons,
  findPersonsAfterKin,
  findSpeakers,
  findCalledPersons,
]

/** Companies come first, then persons, each name once. A term that `isStatuteVocabulary` confirms is no party. */
export function discoverMaskTerms(written: string, isStatuteVocabulary?: (term: string) => boolean): MaskTerm[] {
  const text = blankEmoji(written)
  const isVocabulary = remember(isStatuteVocabulary ?? (() => false))
  const labelled = findLabelled(text)
  const labelledCompanies = labelled.flatMap(({ kind, value }) => (kind === 'company' ? value : []))
  const companies = findCompanies(text, labelledCompanies, isVocabulary)
  const claimed = new Uint8Array(text.length)
  for (const { start, end } of companies) claimed.fill(1, start, end)
  const isClaimed: SpanTest = (start, end) => claimed.subarray(start, end).includes(1)
  // 张榜公布: the library finds nothing shorter than three characters.
  const isInStatutes = (start: number) => isVocabulary(text.slice(start, start + 3))
  const persons = PERSON_SEARCHES.flatMap((find) => find(text, isClaimed))
  const candidates: MaskTerm[] = [
    ...companies.map(({ value }) => ({ value, kind: 'company' as const })),
    ...persons.map((value) => ({ value, kind: 'person' as const })),
    ...labelled.filter(({ kind }) => kind === 'person'),
    ...[...findUnmistakablePersons(text), ...findRecurringPersons(text).filter(({ start }) => !isInStatutes(start))]
      .filter(({ value, start }) => !isClaimed(start, start + value.length))
      .map(({ value }) => ({ value, kind: 'person' as const })),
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
