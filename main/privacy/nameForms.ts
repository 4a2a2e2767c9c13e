// How names stand in a text: what is left out of a company's name, how a person's name is printed, and which pseudonym
// each would get.

import type { SubjectKind } from '../../shared/folders/folders'
import { findCompanyForms } from './companyForms'
import type { MaskTerm } from './maskTerms'
import { EVERYDAY_SURNAMES } from './nameCharacters'
import { COMPANY_NAME_HINT, COMPOUND_SURNAMES, SURNAMES } from './partyWords'
import { hasTypicalGivenName, isOrdinaryWord, readPersonName } from './personShape'
import { companyPseudonym } from './pseudonyms'
import { STATUTE_WORDS } from './statuteWords'
import { createPairFilter, findWords } from './wordSearch'

export type FoundName = {
  kind: SubjectKind
  /** As it is listed: an answer gets this. */
  value: string
  /** All forms that the text may have, the listed one too. */
  forms: string[]
  /** The pseudonym, if it is still free. */
  base: string
}

/** The names that `corpus` holds in some form, or all when it is empty. Names in `known` have their replacement. */
export function findNames(
  terms: MaskTerm[],
  corpus: string,
  known: ReadonlyMap<string, string>,
  isStatuteVocabulary: (term: string) => boolean,
): FoundName[] {
  const candidates = listCandidates(terms, corpus)
  const present = new Set(
    findWords(
      corpus,
      candidates.flatMap(({ forms }) => forms),
    ).map(({ word }) => word),
  )
  const listed = new Set(terms.map((term) => term.value.trim()))
  const told = new Set(terms.flatMap((term) => (term.isFound ? [] : term.value.trim())))
  const taken = new Set(known.keys())
  let companyIndex = 0
  return candidates.flatMap(({ value, forms, kind, ordinal }) => {
    if (taken.has(value)) return []
    const isTold = told.has(value)
    // 建设工程有限公司 may be the end of a name that was not seen whole. 中国银行 stands in statutes and is somebody, and so does
    // the 人和物业 of 物业使用人和物业服务企业.
    const isSomebody = (form: string) =>
      listed.has(form) || form.startsWith('中国') || (isTold && !isOrdinaryWord(form.slice(0, 2)))
    const isLegalTerm = (form: string) => !isSomebody(form) && isStatuteVocabulary(form)
    const own = forms.filter(
      (form) => !taken.has(form) && !(kind === 'company' && present.has(form) && isLegalTerm(form)),
    )
    const written = own.filter((form) => present.has(form))
    if (corpus && !written.length) return []
    for (const form of own) taken.add(form)
    // Somebody else may be called 鼎川公司 or 云鹤 too: of a name that the user hasn't told, an answer says no more than the text.
    const answered = !isTold && written.every((form) => form.length < value.length) ? (written[0] ?? value) : value
    if (kind === 'person') return { kind, value: answered, forms: own, base: `${surnameOf(value)}某` }
    const place = ordinal !== undefined && Number.isInteger(ordinal) && ordinal >= 0 ? ordinal : companyIndex++
    return { kind, value: answered, forms: own, base: companyPseudonym(place) }
  })
}

type Candidate = MaskTerm & { forms: string[] }

function listCandidates(terms: MaskTerm[], corpus: string): Candidate[] {
  // 张　三 is printed with a blank.
  const mayStand = corpus ? createPairFilter(`${corpus}\n${corpus.replace(/[ \u3000]/g, '')}`) : () => true
  const names = terms
    .map((term) => ({ ...term, value: term.value.trim() }))
    .filter(({ value }) => value.length > 1 && mayStand(value))
  const persons = names.filter(({ kind, value }) => kind === 'person' && isPerson(value)).map(({ value }) => value)
  const companies = names.filter(({ kind }) => kind === 'company')
  const others = names.filter(({ value }) => !persons.includes(value)).map(({ value }) => value)
  const companyForms = findCompanyForms(companies, others, corpus)
  const ownerOf = new Map([...companyForms].flatMap(([owner, forms]) => forms.map((form) => [form, owner] as const)))
  const spacedNames = findSpacedNames(corpus)
  const shortNames = findShortNames(
    names.flatMap(({ kind, value }) => (kind === 'person' ? value : [])),
    corpus,
  )
  const candidates = names.map((term): Candidate => {
    const owner = persons.includes(term.value) ? undefined : ownerOf.get(term.value)
    if (!owner && term.kind === 'person') {
      const { value } = term
      const otherDot = value.replace(/[·•]/g, (dot) => (dot === '·' ? '•' : '·'))
      return { ...term, forms: [value, otherDot, ...(spacedNames.get(value) ?? []), shortNames.get(value) ?? value] }
    }
    // The longer name takes the place, and so the letter, of the short one.
    const value = owner ?? term.value
    const ordinal = names.find((other) => other.value === value)?.ordinal ?? term.ordinal
    // 贺喜快递服务部 is called after its owner.
    const short = (companyForms.get(value) ?? []).filter((form) => !persons.some((person) => person.includes(form)))
    return { value, kind: 'company', ordinal, forms: [...new Set([value, swapBrackets(value), ...short])] }
  })
  const unclear = [...companyForms.keys()].filter((form) => !companies.some(({ value }) => value === form))
  return [...candidates, ...unclear.map((value) => ({ value, kind: 'company' as const, forms: [value] }))]
}

/** 云鹤 is 尚云鹤, and 努尔兰 is 努尔兰·哈力克, where nobody else is called so, and it is no word. */
function findShortNames(persons: readonly string[], corpus: string): Map<string, string> {
  const owners = new Map<string, string>()
  const shared = new Set<string>()
  for (const name of new Set(persons)) {
    const short = shortenPerson(name)
    if (owners.has(short)) shared.add(short)
    owners.set(short, name)
  }
  const places = findWords(corpus, [...owners.keys()].filter(Boolean)).map(({ word, start }) => {
    const name = owners.get(word) ?? ''
    const isWhole = corpus.startsWith(name, start - name.indexOf(word))
    return { word, name, before: corpus.charAt(start - 1), isWhole }
  })
  const named = new Set(places.flatMap(({ name, isWhole }) => (isWhole ? name : [])))
  for (const { word, name, before, isWhole } of places) {
    // 陈云鹤 is somebody else.
    const isOther = SURNAMES.has(before) && !(named.has(name) && EVERYDAY_SURNAMES.has(before))
    if (isOther && !isWhole) shared.add(word)
  }
  return new Map([...owners].flatMap(([short, name]) => (short && !shared.has(short) ? [[name, short]] : [])))
}

/** Empty when what is left could be any word. */
function shortenPerson(name: string): string {
  const [first = '', second] = name.split(/[·•]/)
  const short = second ? first : name.slice(surnameOf(name).length)
  const isLong = short.length > (second ? 2 : 1) && short.length < name.length
  return isLong && !isOrdinaryWord(short) && !STATUTE_WORDS.has(short) ? short : ''
}

/** True for a name that sounds like an organisation's, or is long. 阿依古丽·买买提 is a person. */
export function isCompanyName(name: string): boolean {
  return (name.length >= 5 && !/[·•]/.test(name)) || COMPANY_NAME_HINT.some((hint) => name.includes(hint))
}

/** Two characters that stand apart, as in print: 张　三. The key is the name without its blanks. */
function findSpacedNames(corpus: string): Map<string, string[]> {
  const names = new Map<string, string[]>()
  for (const [, first = '', blanks = '', second = ''] of corpus.matchAll(SPACED_PAIR)) {
    const forms = names.get(first + second) ?? []
    const form = first + blanks + second
    if (!forms.includes(form)) names.set(first + second, [...forms, form])
  }
  return names
}

const SPACED_PAIR = /([\u4e00-\u9fa5])(?=([ \u3000]{1,4})([\u4e00-\u9fa5]))/g

function isPerson(value: string): boolean {
  return readPersonName(value) === value && hasTypicalGivenName(value)
}

/** Both kinds of brackets are in use. */
function swapBrackets(name: string): string {
  return name.replace(/[（()）]/g, (bracket) => ({ '（': '(', '）': ')', '(': '（', ')': '）' })[bracket] ?? bracket)
}

function surnameOf(name: string): string {
  return COMPOUND_SURNAMES.includes(name.slice(0, 2)) ? name.slice(0, 2) : name.slice(0, 1)
}
