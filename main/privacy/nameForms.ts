// How names stand in a text: what is left out of a company's name, how a person's name is printed, and which pseudonym
// each would get.

import { assignBrandForms, brandOf, companyAliases, isTakenFrom } from './companyForms'
import type { MaskTerm } from './maskTerms'
import { EVERYDAY_SURNAMES } from './nameCharacters'
import { COMPANY_NAME_HINT, COMPOUND_SURNAMES, GENERIC_CORE, SURNAMES } from './partyWords'
import { hasClearEdges, isOrdinaryWord } from './personShape'
import { companyPseudonym } from './pseudonyms'
import { STATUTE_WORDS } from './statuteWords'
import { findWords } from './wordSearch'

export type FoundName = {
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
  const words = candidates.flatMap(({ forms, brandForms }) => [...forms, ...brandForms])
  const present = new Set(findWords(corpus, words).map(({ word }) => word))
  const listed = new Set(terms.map((term) => term.value.trim()))
  const taken = new Set(known.keys())
  let companyIndex = 0
  return candidates.flatMap(({ value, forms, brandForms, kind, ordinal }) => {
    if (taken.has(value)) return []
    // 建设工程有限公司 may be the end of a name that was not seen whole. 中国银行 stands in statutes and is somebody.
    const isLegalTerm = (form: string) => !listed.has(form) && !form.startsWith('中国') && isStatuteVocabulary(form)
    const own = [...forms, ...brandForms].filter(
      (form) => !taken.has(form) && !(kind === 'company' && present.has(form) && isLegalTerm(form)),
    )
    const written = own.filter((form) => present.has(form))
    if (corpus && !written.length) return []
    for (const form of own) taken.add(form)
    if (kind === 'person') return { value, forms: own, base: `${surnameOf(value)}某` }
    const place = ordinal !== undefined && Number.isInteger(ordinal) && ordinal >= 0 ? ordinal : companyIndex++
    // Another company may be called 鼎川公司 too: an answer doesn't say more than the text.
    const isSure = !corpus || written.some((form) => forms.includes(form))
    return { value: isSure ? value : (written[0] ?? value), forms: own, base: companyPseudonym(place) }
  })
}

type Candidate = MaskTerm & { forms: string[]; brandForms: string[] }

function listCandidates(terms: MaskTerm[], corpus: string): Candidate[] {
  const spacedNames = findSpacedNames(corpus)
  const agreedNames = findAgreedNames(corpus)
  const persons = terms.flatMap(({ kind, value }) => (kind === 'person' ? value.trim() : []))
  const candidates = terms.flatMap((term): Candidate[] => {
    const value = term.value.trim()
    if (value.length < 2) return []
    const agreed = agreedNames.filter(({ before, name }) => before.endsWith(value) && isShortened(name, value))
    const others =
      term.kind === 'company'
        ? [...companyAliases(value), ...agreed.map(({ name }) => name)]
        : [...(spacedNames.get(value) ?? []), ...listGivenName(value, persons, corpus)]
    return [{ ...term, value, forms: [value, ...others], brandForms: [] }]
  })
  const companies = candidates.filter(({ kind }) => kind === 'company')
  const brandForms = findBrandForms(companies, persons, corpus)
  const ownerOf = new Map([...brandForms].flatMap(([owner, forms]) => forms.map((form) => [form, owner] as const)))
  const byValue = new Map(candidates.map((candidate) => [candidate.value, candidate]))
  return candidates.map((candidate) => {
    // The longer name takes the place, and so the letter, of the short one.
    const owner = candidate.kind === 'company' && byValue.get(ownerOf.get(candidate.value) ?? '')
    const whole = owner ? { ...owner, ordinal: owner.ordinal ?? candidate.ordinal } : candidate
    return { ...whole, brandForms: brandForms.get(whole.value) ?? [] }
  })
}

/** 云鹤 is 尚云鹤, where he has been named in full, nobody else is called so, and it is no word. */
function listGivenName(name: string, persons: readonly string[], corpus: string): string[] {
  const given = name.slice(surnameOf(name).length)
  const isClear = given.length === 2 && corpus.includes(name) && !isOrdinaryWord(given) && !STATUTE_WORDS.has(given)
  if (!isClear || persons.some((other) => other !== name && other.endsWith(given))) return []
  for (let place = corpus.indexOf(given); place >= 0; place = corpus.indexOf(given, place + 1)) {
    const before = corpus.charAt(place - 1)
    if (before !== name.at(-3) && SURNAMES.has(before) && !EVERYDAY_SURNAMES.has(before)) return []
  }
  return [given]
}

/** 鼎川公司 is the company of that name in this text. Only where there is none, those of other cases count. */
function findBrandForms(companies: Candidate[], persons: readonly string[], corpus: string): Map<string, string[]> {
  const words = companies.flatMap(({ forms }) => forms)
  const present = new Set(findWords(corpus, words).map(({ word }) => word))
  const isPresent = ({ forms }: Candidate) => forms.some((form) => present.has(form))
  const listForms = (some: Candidate[]) => assignBrandForms(some.map(({ value }) => value))
  const own = listForms(companies.filter(isPresent))
  const ownForms = new Set([...own.values()].flat())
  for (const [company, forms] of listForms(companies)) {
    const free = forms.filter((form) => !ownForms.has(form))
    own.set(company, [...(own.get(company) ?? []), ...free])
  }
  const named = companies.filter(isPresent).map(({ value }) => value)
  for (const company of named) {
    const brand = brandOf(company)
    // 贺喜快递服务部 is called after its owner.
    const isShared =
      persons.some((person) => person.includes(brand)) ||
      named.some((other) => other.includes(brand) && other !== company && !own.get(company)?.includes(other))
    if (brand && !isShared && isClearBrand(brand, corpus)) own.set(company, [...(own.get(company) ?? []), brand])
  }
  return own
}

/** So many places show whether a word is somebody's name all through a text. */
const MAX_PLACES = 30

function isClearBrand(brand: string, corpus: string): boolean {
  if (STATUTE_WORDS.has(brand)) return false
  let place = corpus.indexOf(brand)
  for (let count = 0; place >= 0 && count < MAX_PLACES; count++) {
    if (!hasClearEdges(corpus, place, place + brand.length)) return false
    place = corpus.indexOf(brand, place + 1)
  }
  return true
}

/** True for a name that sounds like an organisation's, or is long. 阿依古丽·买买提 is a person. */
export function isCompanyName(name: string): boolean {
  return (name.length >= 5 && !/[·•]/.test(name)) || COMPANY_NAME_HINT.some((hint) => name.includes(hint))
}

/** The names that the text itself gives a company: 青岛海韵物流有限公司（以下简称“海韵”或“海韵物流”）. */
function findAgreedNames(corpus: string): { before: string; name: string }[] {
  return [...corpus.matchAll(AGREED_NAMES)].flatMap(({ index, 1: names = '' }) => {
    const before = corpus.slice(Math.max(0, index - 40), index)
    return names.split(/[、,，或\s"“”'‘’「」]+/).map((name) => ({ before, name }))
  })
}

/** 海韵物流 is taken from the company's name. 出租方 and 目标公司 are not, and 物业公司 is any. */
function isShortened(name: string, company: string): boolean {
  const core = name.replace(/(?:公司|集团)$/, '')
  return isTakenFrom(name, company) && core.length >= 2 && !GENERIC_CORE.includes(core)
}

const AGREED_NAMES = /[（(](?:以下|下)?(?:统|合)?(?:简称|称)[为:：]?\s*([^（()）\n]{2,40})[）)]/g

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

function surnameOf(name: string): string {
  return COMPOUND_SURNAMES.includes(name.slice(0, 2)) ? name.slice(0, 2) : name.slice(0, 1)
}
