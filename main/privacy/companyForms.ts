// What people leave out of a company's name. 北京鼎川机电有限公司 is 鼎川机电, 北京鼎川 and 鼎川公司 to all who write of it.

import { FIRM_ENDING } from './partyLabels'
import { CITY_PREFIXES, COMPANY_SUFFIX, GENERIC_CORE, ORG_TRADES, TRAILING_TRADES } from './partyWords'
import { isOrdinaryWord, splitWords } from './personShape'

/** Without the legal form, then without the place in brackets or the city too, and all with the other kind of brackets. */
export function companyAliases(name: string): string[] {
  const forms = FIRM.test(withoutPartnership(name)) ? firmAliases(name) : listAliases(name)
  return [...new Set([...forms, ...[name, ...forms].map(swapBrackets)])].filter((form) => form !== name)
}

function listAliases(name: string): string[] {
  const { base } = cutLegalForm(name)
  // What has no legal form has no short form either: 广州市人民政府 would turn each 市人民政府 into itself.
  if (base === name) return []
  const { place, rest } = cutPlace(base)
  const placed = place && rest.length >= 3 ? [place + rest, shortPlace(place) + rest, rest] : []
  // 青屿建材（宁波）有限公司 is 青屿建材 to all who write of it.
  return [...[base, withoutBrackets(base)].filter((form) => form.length >= 4), ...placed, ...shortestForms(name)]
}

/** 宁波市晨光五金厂（普通合伙） without its place and its bracket. Without 厂 it would be anything. */
function firmAliases(name: string): string[] {
  const firm = withoutPartnership(name)
  return [firm, cutPlace(firm).rest].filter((form) => form.length >= 4)
}

function withoutPartnership(name: string): string {
  return name.replace(/[（(](?:[^（()）]*合伙|个体工商户)[）)]$/, '')
}

/** 鼎川机电有限公司 for 北京鼎川机电有限公司. */
export function withoutPlace(name: string): string {
  return cutPlace(name).rest
}

/**
 * What names a company by its first characters alone, 鼎川公司 or 北京鼎川, and each of `companies` whose core lies in its
 * name. Of all `companies`, only one may have such a form.
 */
export function assignBrandForms(companies: readonly string[]): Map<string, string[]> {
  // The first of two that differ in their brackets.
  const distinct = [
    ...new Map(companies.toReversed().map((name) => [name.replace(/[（）]/g, swapBracket), name])).values(),
  ]
  const ownersOf = new Map<string, Set<string>>()
  const addOwner = (form: string, company: string) => {
    ownersOf.set(form, (ownersOf.get(form) ?? new Set()).add(company))
  }
  for (const company of distinct) for (const form of brandForms(company)) addOwner(form, company)
  const byPair = groupByPairs(distinct)
  for (const name of distinct) {
    for (const company of byPair.get(name.slice(0, 2)) ?? []) if (isShortFor(name, company)) addOwner(name, company)
  }
  const formsOf = new Map<string, string[]>()
  for (const [form, owners] of ownersOf) {
    // 鼎川公司 itself, and a branch, are no other company.
    const others = [...owners].filter(
      (name) =>
        ![...owners].some((owner) => owner !== name && (ownersOf.get(name)?.has(owner) || parentOf(name) === owner)),
    )
    const [owner = ''] = others
    if (others.length === 1 && form !== owner) formsOf.set(owner, [...(formsOf.get(owner) ?? []), form])
  }
  return formsOf
}

/** By each two characters that stand together in them: a roster may hold thousands. */
function groupByPairs(companies: readonly string[]): Map<string, Set<string>> {
  const groups = new Map<string, Set<string>>()
  for (const company of companies) {
    const whole = withoutBrackets(company)
    for (let index = 0; index < whole.length - 1; index++) {
      const pair = whole.slice(index, index + 2)
      groups.set(pair, (groups.get(pair) ?? new Set()).add(company))
    }
  }
  return groups
}

/** 鼎川公司 for 北京鼎川机电有限公司, but not for 鼎川集团: a parent and its daughter may both be parties. */
function isShortFor(name: string, company: string): boolean {
  const { base, suffix } = cutLegalForm(name)
  const isPlain = suffix === '公司' || FIRM.test(suffix) || (/^集团(?:公司)?$/.test(suffix) && company.includes('集团'))
  if (!isPlain || name.length >= company.length || base.length < 2 || ANY_BRAND.has(base)) return false
  const whole = withoutBrackets(company)
  return (
    whole.includes(base.slice(0, 2)) && isTakenFrom(base, whole) && (!FIRM.test(suffix) || company.includes(suffix))
  )
}

/** 云岭农商行 leaves out some characters of 云岭农村商业银行, and adds none. */
export function isTakenFrom(name: string, company: string): boolean {
  let found = -1
  return [...name].every((character) => {
    found = company.indexOf(character, found + 1)
    return found >= 0
  })
}

function brandForms(name: string): string[] {
  const { base, suffix } = cutLegalForm(withoutBrackets(parentOf(name)))
  const { place, rest } = cutPlace(base)
  if (!suffix) return []
  const brands = Array.from({ length: Math.max(0, rest.length - 1) }, (_, index) => rest.slice(0, index + 2))
  const isFirm = FIRM.test(suffix)
  const endings = isFirm ? [suffix] : name.includes('集团') ? ['公司', '集团', '集团公司'] : ['公司']
  // 中禾（北京）能源有限公司 is 北京中禾 too.
  const [, bracketed = ''] = /[（(]([^（()）]{2,4})[）)]/.exec(name) ?? []
  const places = [...new Set([place, shortPlace(place), CITY_PREFIXES.includes(bracketed) ? bracketed : ''])].filter(
    Boolean,
  )
  const forms = brands
    .filter((brand) => !ANY_BRAND.has(brand))
    .flatMap((brand) => [
      ...endings.map((ending) => brand + ending),
      ...places.flatMap((city) => [...(isFirm ? [] : ['']), ...endings].map((ending) => city + brand + ending)),
    ])
  return [...new Set([...forms, rest + suffix, ...tradeForms(rest, brandOf(name))])]
}

/** 鼎川 of 北京鼎川机电有限公司: what is no word of the language. Empty where it is one, as in 光明乳业. */
export function brandOf(name: string): string {
  const found = splitWords(cutPlace(withoutBrackets(cutLegalForm(parentOf(name)).base)).rest)
  const end = found.findIndex((word, index) => index > 0 && word.length > 1)
  const brand = found.slice(0, end < 0 ? found.length : end).join('')
  return brand.length < 2 || brand.length > 4 || isOrdinaryWord(brand) || ANY_BRAND.has(brand) ? '' : brand
}

const ANY_BRAND: ReadonlySet<string> = new Set([
  ...GENERIC_CORE,
  ...ORG_TRADES,
  ...CITY_PREFIXES,
  '中国',
  '中华',
  '国家',
])
const PLACE = new RegExp(
  `^(?:(?:${CITY_PREFIXES.join('|')})(?:省|市|自治区)?)*(?:[\\u4e00-\\u9fa5]{2,3}?(?<![超城门都小社园])[市县区](?=..))*`,
)

/** 晨光五金厂 has no legal form, yet is called 晨光厂. */
const FIRM = new RegExp(`${FIRM_ENDING}$`)

function cutLegalForm(name: string): { base: string; suffix: string } {
  const suffix = COMPANY_SUFFIX.find((ending) => name.endsWith(ending)) ?? FIRM.exec(name)?.[0] ?? ''
  return { base: name.slice(0, name.length - suffix.length), suffix }
}

function cutPlace(name: string): { place: string; rest: string } {
  const place = PLACE.exec(name)?.[0] ?? ''
  return { place, rest: name.slice(place.length) }
}

/** 浙江省杭州市 is 浙江省杭州 too. */
function shortPlace(place: string): string {
  return place.replace(/(?<=..)[省市县区]$/, '')
}

/** 成都麦浪餐饮管理有限公司 for its 锦江分公司. */
function parentOf(name: string): string {
  return name.replace(/公司[^公司]{1,8}分公司$/, '公司')
}

/** 麦浪餐饮 for 成都麦浪餐饮管理有限公司. None when too little remains to be a name. */
function shortestForms(name: string): string[] {
  const { rest } = cutPlace(cutLegalForm(withoutBrackets(parentOf(name))).base)
  const form = withoutTrades(rest)
  return form.length >= 4 && !form.startsWith('中国') ? [form, `${form}公司`] : []
}

/** 云舟文化 and 云舟传媒 for 云舟文化传媒: the brand with some of its trades. */
function tradeForms(rest: string, brand: string): string[] {
  if (brand === '' || !rest.startsWith(brand)) return []
  const trades = splitWords(rest.slice(brand.length))
  return trades
    .flatMap((trade, index) => [brand + trades.slice(0, index + 1).join(''), brand + trade])
    .filter((form) => form.length >= 4 && form !== rest)
}

function withoutTrades(name: string): string {
  const trade = TRAILING_TRADES.find((word) => name.endsWith(word) && name.length - word.length >= 4)
  return trade ? withoutTrades(name.slice(0, -trade.length)) : name
}

function withoutBrackets(name: string): string {
  return name.replace(/[（(][^（）()]*[）)]/g, '')
}

function swapBrackets(name: string): string {
  return name.includes('（') ? name.replace(/[（）]/g, swapBracket) : name.replace(/[()]/g, swapBracket)
}

function swapBracket(bracket: string): string {
  return { '（': '(', '）': ')', '(': '（', ')': '）' }[bracket] ?? bracket
}
