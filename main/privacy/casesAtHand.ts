// An office has hundreds of clients, and a text is about one case or two. Whom these don't know is called by his whole name there:
// 晓燕 is the 秦晓燕 of this case, whoever else has a client 白晓燕.

import { readAddress } from './addresses'
import { brandOf, listWordBrands } from './companyForms'
import { surnameOf } from './givenNames'
import { isWholeInLetters } from './latinForms'
import type { MaskTerm } from './maskTerms'
import { findNames } from './nameForms'
import { readNames } from './nameReader'
import { isOrdinaryWord } from './personShape'
import { findPlaceEnds, isTown } from './places'
import { createPairFilter, findEach, findFirst, findWords } from './wordSearch'

export type Parties = {
  /** Whom the text may mean by any form of their names. */
  told: MaskTerm[]
  /** What parties of other cases are called too. Here it may be anybody, or no name at all. */
  namesakes: MaskTerm[]
}

export function selectParties(
  known: readonly MaskTerm[],
  text: string,
  isStatuteVocabulary: (term: string) => boolean,
): Parties {
  const atHand = findCasesAtHand(known, text)
  if (!atHand) {
    const likely = listLikely(known, text)
    const only = findByTrade(likely, text, isStatuteVocabulary)
    return { told: likely.filter(({ value }) => !only.has(value)), namesakes: [] }
  }
  const isElsewhere = ({ cases }: MaskTerm) => cases?.every((one) => !atHand.has(one)) === true
  const headOf = ({ kind, value }: MaskTerm) => (kind === 'company' ? brandOf(value).slice(0, 2) : '')
  const own = new Set(known.flatMap((term) => (isElsewhere(term) ? [] : [term.value, headOf(term)])))
  // 仁济 is the 仁济骨科医院 of this case, and no 仁济门诊部.
  const isOwn = (term: MaskTerm) => own.has(term.value) || (headOf(term) !== '' && own.has(headOf(term)))
  const others = known.flatMap((term) => (isElsewhere(term) && !isOwn(term) ? { ...term, isLikely: true } : []))
  const named = new Set<string>()
  const firms = others.flatMap(({ kind, value }) => (kind === 'company' ? value : []))
  // 锦绣花园 is where somebody lives, though another case is about 锦绣兰庭.
  const words = [...listWordBrands(firms).keys()].filter((word) =>
    Array.from(findEach(text, word)).some(
      (start) => !ESTATE.test(text.slice(start + word.length, start + word.length + 2)),
    ),
  )
  const called = new Map(words.map((value): [string, MaskTerm] => [value, { value, kind: 'company' }]))
  for (const { kind, value, forms } of findNames(others, text, new Map(), isStatuteVocabulary)) {
    const written = forms.filter((form) => findFirst(text, form) >= 0)
    const isClear = (form: string) => (kind === 'person' ? isWhole(value, form) : isOwnForm(value, form))
    if (written.some(isClear)) named.add(value)
    else for (const form of written) called.set(form, { value: form, kind })
  }
  return {
    told: known.filter((term) => !isElsewhere(term) || named.has(term.value)),
    namesakes: [...called.values()],
  }
}

/** Of two who are called 晓燕, or 小何, it is rather the one whose case was worked on last. */
function listLikely(known: readonly MaskTerm[], text: string): MaskTerm[] {
  // 白　晓燕, 白*燕 and Bai Xiaoyan are whole names.
  const mayHoldNames = /[A-Z*＊]|\p{Script=Han}[ \u3000]+\p{Script=Han}/u.test(text)
  const taken = new Set<string>()
  return known.flatMap((term): MaskTerm[] => {
    if (!term.cases) return [term]
    const short = shortestForm(term)
    const surname = surnameOf(term.value)
    const isFirst = !taken.has(findFirst(text, short) < 0 ? surname : short)
    // Whose surname *志强 hides, nobody knows.
    const isHidden = text.includes(`*${short}`)
    if (term.kind === 'person' && (isHidden || !(isFirst || mayHoldNames))) return []
    taken.add(surname).add(short)
    return [{ ...term, isLikely: true }]
  })
}

/** Of whom the text has only what they do: 母婴护理 may be done by anybody. */
function findByTrade(
  known: readonly MaskTerm[],
  text: string,
  isStatuteVocabulary: (term: string) => boolean,
): Set<string> {
  const companies = known.filter(({ kind, isLikely }) => kind === 'company' && isLikely)
  const found = findNames(companies, text, new Map(), isStatuteVocabulary)
  return new Set(
    found.flatMap(({ value, forms }) => {
      return forms.every((form) => findFirst(text, form) < 0 || isTradeOf(value, form)) ? value : []
    }),
  )
}

/** 张　三, 冼*坤 and Zhao Wenbin are whole names. But 志强, 戴总 and Kevin may be anybody, and 麻晓东 is no 马晓东. */
function isWhole(name: string, form: string): boolean {
  if (/^\p{Script=Latin}/u.test(form) && !/^\p{Script=Latin}/u.test(name)) return isWholeInLetters(form, name)
  const letters = (text: string) => text.replace(/\P{L}/gu, '')
  return letters(form) === letters(name) || /[*＊]/.test(form)
}

const ESTATE = /^(?:[花家]园|小区|[苑府邸湾庭])/

/** 母婴护理 of 喜孕来母婴护理, whose brand stands before it. */
const isTradeOf = (company: string, form: string) =>
  brandOf(company) !== '' && company.indexOf(form) > company.indexOf(brandOf(company))

/** 临川 is 临川置业 in all cases. But each town has a 中心医院. */
function isOwnForm(company: string, form: string): boolean {
  const place = company.slice(0, findPlaceEnds(company)[0]).slice(0, 2)
  return !isOrdinaryWord(form) && (brandOf(company) === '' ? form.includes(place) : !isTradeOf(company, form))
}

type Case = {
  id: string
  parties: MaskTerm[]
  /** Whose whole names the text has, or their brands. */
  named: string[]
}

/** As few as explain all such names in the text; where it has none, the one that explains most of the others. Null where one word alone
 *  tells of a case. */
function findCasesAtHand(known: readonly MaskTerm[], text: string): Set<string> | null {
  const beginning = text.slice(0, READ_CHARS)
  const read = readNames(beginning, SURE).names.flatMap(({ kind, word }): MaskTerm[] =>
    kind === 'person' || kind === 'company' ? [{ value: word, kind, isFound: true }] : [],
  )
  const cases = listCases(known, text, read)
  if (cases.length < 2) return new Set(cases.map(({ id }) => id))
  const isAnyNamed = cases.some(({ id, named }) => id === ASKING || named.length > 0)
  const ranked = rankCases(
    cases.filter(({ named }) => !isAnyNamed || named.length > 0),
    read,
    beginning,
  )
  if (!isAnyNamed) {
    const [{ id, rank } = { id: '', rank: 0 }] = ranked
    return rank > A_PARTY + 1 ? new Set([id]) : null
  }
  // A bank is a party of many cases: of those that tell equally much, each may be meant.
  const rankOf = new Map<string, number>()
  const atHand = new Set([ASKING])
  for (const { id, named, rank } of ranked) {
    for (const name of named) {
      if (!rankOf.has(name)) rankOf.set(name, rank)
      if (rankOf.get(name) === rank) atHand.add(id)
    }
  }
  return atHand
}

/** Those worked on last come first. */
function listCases(known: readonly MaskTerm[], text: string, read: readonly MaskTerm[]): Case[] {
  const values = known.flatMap(({ value }) => (isOrdinaryWord(value) ? [] : value))
  const present = new Set(findWords(text, values).map(({ word }) => word))
  const readName = (term: MaskTerm) => {
    if (present.has(term.value)) return term.value
    const brand = term.kind === 'company' ? brandOf(term.value) : ''
    const isClear = brand.length > 1 && !isOrdinaryWord(brand) && !isTown(brand)
    return isClear && read.some(({ value }) => value.startsWith(brand)) ? brand : ''
  }
  const cases = new Map<string, Case>()
  for (const term of known) {
    for (const id of term.isAlwaysName ? [] : (term.cases ?? [ASKING])) {
      const one = cases.get(id) ?? { id, parties: [], named: [] }
      cases.set(id, one)
      one.parties.push(term)
      const name = readName(term)
      if (name) one.named.push(name)
    }
  }
  return [...cases.values()]
}

function rankCases(cases: readonly Case[], read: readonly MaskTerm[], text: string): (Case & { rank: number })[] {
  const mayStand = createPairFilter(text)
  const mayBeCalled = (party: MaskTerm) =>
    mayStand(shortestForm(party)) ||
    // 费阿姨 and 宏图驾校
    read.some(({ kind, value }) =>
      party.kind === 'person'
        ? kind === 'person' && value.includes(party.value.charAt(0))
        : party.value.includes(value.slice(0, 2)),
    )
  return cases
    .map((one) => {
      const rank = one.parties.some(mayBeCalled) ? weighForms(one.parties, read, text) : 0
      return { ...one, rank: one.named.length * READ_CHARS + rank }
    })
    .toSorted((one, other) => other.rank - one.rank)
}

/** The more of the parties the text calls, and in the more ways, the higher. */
function weighForms(parties: readonly MaskTerm[], read: readonly MaskTerm[], text: string): number {
  const formsOf = new Map(parties.map((party) => [party.value, [shortestForm(party)]]))
  for (const { value, forms } of findNames([...parties, ...read], text, new Map(), () => false))
    formsOf.get(value)?.push(...forms)
  const written = [...formsOf.values()].map((forms) => forms.filter((form) => findFirst(text, form) >= 0))
  const all = [...new Set(written.flat())]
  // 长海叔 is called so once.
  const ways = all.filter((form) => !all.some((other) => other !== form && other.includes(form)))
  // 欢欢 is 左欢, where the text tells of her aunt 左立萍.
  const surnames = read.flatMap(({ kind, value }) =>
    kind === 'person' && value.length === 3 && !readAddress(value) ? value.charAt(0) : [],
  )
  const hasFamily = parties.some(
    ({ kind, value }, index) =>
      kind === 'person' && (written[index]?.length ?? 0) > 0 && surnames.includes(value.charAt(0)),
  )
  return written.filter((forms) => forms.length > 0).length * A_PARTY + ways.length + (hasFamily ? 1 : 0)
}

/** The case of the parties that come with a request. */
const ASKING = ''
/** So much tells what a text is about. */
const READ_CHARS = 5000
const SURE = 0.5
/** Nobody is called in more ways. */
const A_PARTY = 20

/** Notes say 临川置业 for 杭州临川置业有限公司, and 明远 for 欧阳明远. */
export function shortestForm({ value, kind }: Pick<MaskTerm, 'value' | 'kind'>): string {
  const form = kind === 'company' ? brandOf(value) : value.slice(surnameOf(value).length)
  return form.length > 1 ? form : value
}
