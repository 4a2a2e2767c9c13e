// How names stand in a text: what is left out of a company's name, how a person's name is printed, and which pseudonym
// each would get.

import type { MaskTerm } from './maskTerms'
import {
  CITY_PREFIXES,
  COMPANY_NAME_HINT,
  COMPANY_ORDINALS,
  COMPANY_SUFFIX,
  COMPOUND_SURNAMES,
  GENERIC_CORE,
  TRAILING_TRADES,
} from './partyWords'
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
  const spacedNames = findSpacedNames(corpus)
  const agreedNames = findAgreedNames(corpus)
  const candidates = terms.flatMap(({ value: listed, kind, ordinal }) => {
    const value = listed.trim()
    if (value.length < 2) return []
    const agreed = agreedNames
      .filter(({ before, name }) => before.endsWith(value) && isShortened(name, value))
      .map(({ name }) => name)
    const others = kind === 'company' ? [...companyAliases(value), ...agreed] : (spacedNames.get(value) ?? [])
    return [{ value, kind, ordinal, forms: [value, ...others] }]
  })
  const present = new Set(
    findWords(
      corpus,
      candidates.flatMap(({ forms }) => forms),
    ).map(({ word }) => word),
  )
  const taken = new Set(known.keys())
  let companyIndex = 0
  return candidates.flatMap(({ value, forms, kind, ordinal }) => {
    if (taken.has(value)) return []
    // 建设工程有限公司 may be the end of a name that was not seen whole. 中国银行 stands in statutes and is somebody.
    const isLegalTerm = (form: string) => form !== value && !form.startsWith('中国') && isStatuteVocabulary(form)
    const own = forms.filter(
      (form) => !taken.has(form) && !(kind === 'company' && present.has(form) && isLegalTerm(form)),
    )
    if (corpus && !own.some((form) => present.has(form))) return []
    for (const form of own) taken.add(form)
    if (kind === 'person') return { value, forms: own, base: `${surnameOf(value)}某` }
    const place = ordinal !== undefined && Number.isInteger(ordinal) && ordinal >= 0 ? ordinal : companyIndex++
    return { value, forms: own, base: `${COMPANY_ORDINALS[place] ?? '某'}公司` }
  })
}

/** True for a name that sounds like an organisation's, or is long. */
export function isCompanyName(name: string): boolean {
  return name.length >= 5 || COMPANY_NAME_HINT.some((hint) => name.includes(hint))
}

/** Without the legal form, then without the place in brackets or the city too, and all with the other kind of brackets. */
function companyAliases(name: string): string[] {
  const forms: string[] = []
  const suffix = COMPANY_SUFFIX.find((ending) => name.endsWith(ending))
  // What has no legal form has no short form either: 广州市人民政府 would turn each 市人民政府 into itself.
  if (suffix) {
    const base = name.slice(0, -suffix.length)
    // 青屿建材（宁波）有限公司 is 青屿建材 to all who write of it.
    const unplaced = base.replace(/[（(][^（）()]*[）)]/g, '')
    forms.push(...[base, unplaced].filter((form) => form.length >= 4))
    const city = CITY_PREFIXES.find((prefix) => base.startsWith(prefix))
    const local = city ? base.slice(city.length).replace(/^[市省]/, '') : ''
    if (local.length >= 3) forms.push(`${city}${local}`, local)
    forms.push(...shortestForms(name))
  }
  return [...new Set([...forms, ...[name, ...forms].map(swapBrackets)])].filter((form) => form !== name)
}

/** 麦浪餐饮 for 成都麦浪餐饮管理有限公司锦江分公司. None when too little remains to be a name. */
function shortestForms(name: string): string[] {
  const parent = name.replace(/公司[^公司]{1,8}分公司$/, '公司').replace(/[（(][^（）()]*[）)]/g, '')
  const suffix = COMPANY_SUFFIX.find((ending) => parent.endsWith(ending)) ?? ''
  const base = parent.slice(0, parent.length - suffix.length)
  const city = CITY_PREFIXES.find((prefix) => base.startsWith(prefix)) ?? ''
  const form = withoutTrades(base.slice(city.length).replace(/^[市省]/, ''))
  return form.length >= 4 && !form.startsWith('中国') ? [form, `${form}公司`] : []
}

function withoutTrades(name: string): string {
  const trade = TRAILING_TRADES.find((word) => name.endsWith(word) && name.length - word.length >= 4)
  return trade ? withoutTrades(name.slice(0, -trade.length)) : name
}

function swapBrackets(name: string): string {
  const [from, to] = name.includes('（') ? ['（）', '()'] : ['()', '（）']
  return name.replace(/[（()）]/g, (bracket) => to.charAt(from.indexOf(bracket)) || bracket)
}

/** The names that the text itself gives a company: 青岛海韵物流有限公司（以下简称海韵物流）. */
function findAgreedNames(corpus: string): { before: string; name: string }[] {
  return [...corpus.matchAll(AGREED_NAME)].map(({ index, 1: name = '' }) => {
    return { before: corpus.slice(Math.max(0, index - 40), index), name }
  })
}

/** 海韵物流 is taken from the company's name. 出租方 and 目标公司 are not, and 物业公司 is any. */
function isShortened(name: string, company: string): boolean {
  let found = -1
  const isTaken = [...name].every((character) => {
    found = company.indexOf(character, found + 1)
    return found >= 0
  })
  return isTaken && !GENERIC_CORE.includes(name.replace(/公司$/, ''))
}

const AGREED_NAME = /[（(](?:以下|下)?(?:简称|称)[为:：]?\s*["“'‘「]?([\u4e00-\u9fa5]{3,10})["”'’」]?\s*[）)]/g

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
