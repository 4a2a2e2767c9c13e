// What a model makes of pseudonyms where it joins, shortens or extends them: 王某甲、乙二人, 甲、乙两公司, 甲科技有限公司,
// 【手机号1、2】, Companies A and B.

import { anyWord } from './anyWord'
import { COMPANY_ORDINALS } from './partyWords'
import { callsFirm } from './pseudonyms'

export type Rewritings = {
  /** Finds what may be one. */
  source: string
  /** As it went out: 王某甲、王某乙, 甲公司、乙公司. What may mean anybody else between these texts stays. */
  spellOut: (found: string, before: string, behind: string) => string
}

type Rule = { source: string; spellOut: Rewritings['spellOut'] }

/** `byToken` tells whom each pseudonym stands for. */
export function readRewritings(byToken: ReadonlyMap<string, string>): Rewritings {
  const tokens = [...byToken.keys()]
  const persons = tokens.filter((token) => /[某小].$/.test(token) && !callsFirm(token))
  const labels = tokens.filter((token) => token.startsWith('【'))
  const companies = new Map(tokens.flatMap((token) => (COMPANY.test(token) ? [[token.charAt(0), token]] : [])))
  const insurers = [...companies].flatMap(([letter, token]) => (token.endsWith('保险公司') ? letter : []))
  const rules = [
    ...(persons.length > 1 ? [joinPersons(persons, tokens.filter(callsFirm))] : []),
    joinCompanies(companies),
    extendCompanies(companies, byToken),
    ...(insurers.length > 0 ? [shortenInsurers(insurers)] : []),
    ...(labels.length > 0 ? [joinLabels(labels), bareLabels(labels)] : []),
    ...ENGLISH,
  ].map((rule) => ({ ...rule, pattern: new RegExp(`^(?:${rule.source})`) }))
  return {
    source: rules.map(({ source }) => source).join('|'),
    spellOut: (found, before, behind) =>
      rules.find(({ pattern }) => pattern.exec(found + behind)?.[0] === found)?.spellOut(found, before, behind) ??
      found,
  }
}

const LETTER = `[${COMPANY_ORDINALS.join('')}]`
const LETTERS = new RegExp(LETTER, 'g')
const BETWEEN_LETTERS = new RegExp(`(?<=${LETTER})(?=${LETTER})`, 'g')
const AND = '(?:以?及|[、和与/])'
/** 丙、甲公司 with a 丙 whom nobody knows, and 自己 */
const BEHIND_LETTER = new RegExp(`(?<!某)${LETTER}${AND}?$|[某自]$`)

/** What may become 甲、乙公司 or 甲科技有限公司. */
export const mayGoOn = (end: string) => OPEN.test(end)
const OPEN = new RegExp(`^${LETTER}(?!方)(?:${AND}?${LETTER})*${AND}?[\\u4e00-\\u9fa5]{0,9}$`)

/** Who stands before it is no firm. */
const PEOPLE = '(?:[两二三四五六七八九十\\d]{1,2}(?:人|位|名|被告)|等.?人|夫[妇妻]|兄[弟妹]|姐[弟妹]|[父母][子女])'
const BEFORE_PEOPLE = new RegExp(`^${PEOPLE}`)

/** 王某甲、乙 are two called 王, unless 乙 may be 乙公司. */
function joinPersons(persons: readonly string[], firms: readonly string[]): Rule {
  const letters = new Set(firms.map((firm) => firm.charAt(0)))
  const noPerson = ['公司', '[方某类级]', ...new Set(firms.map((firm) => firm.slice(1)))].join('|')
  const first = anyWord(persons).source
  return {
    source: `(?:${first})(?:(?:${AND}${LETTER})+(?!${AND}?${LETTER}|${noPerson})|${LETTER}+(?=${PEOPLE}))`,
    spellOut: (found, _, behind) => {
      const stem = persons.find((person) => found.startsWith(person))?.slice(0, -1) ?? ''
      const list = found.slice(stem.length).replace(BETWEEN_LETTERS, '、')
      const named = list.match(LETTERS) ?? []
      const isSure = BEFORE_PEOPLE.test(behind) || named.slice(1).some((letter) => !letters.has(letter))
      const areKnown = new Set(named).size === named.length && named.every((letter) => persons.includes(stem + letter))
      return isSure && areKnown ? list.replace(LETTERS, (letter) => stem + letter) : found
    },
  }
}

const COMPANY = new RegExp(`^${LETTER}(?:保险)?公司$`)

/** 甲、乙两公司 and 甲乙公司 */
const COMPANIES = `(?<!某)${LETTER}(?:${AND}?${LETTER})+(?:[这两二三四五六七八九]{1,2}家?)?(?:保险)?公司`
const ALL_COMPANIES = new RegExp(COMPANIES, 'g')

/** With 甲公司、乙公司 for 甲、乙两公司, be they clients or not. */
export const spellOutCompanies = (text: string) =>
  text.replace(ALL_COMPANIES, (found) =>
    found
      .replace(new RegExp(`(?<=${LETTER})(?!.*${LETTER}).*`), '')
      .replace(BETWEEN_LETTERS, '、')
      .replace(LETTERS, '$&公司'),
  )

/** `companies` tells the pseudonym of each letter. */
function joinCompanies(companies: ReadonlyMap<string, string>): Rule {
  return {
    source: COMPANIES,
    spellOut: (found, before) => {
      const areKnown = (found.match(LETTERS) ?? []).every((letter) => companies.has(letter))
      return areKnown && !BEHIND_LETTER.test(before)
        ? spellOutCompanies(found).replace(ONE_COMPANY, (company) => companies.get(company.charAt(0)) ?? company)
        : found
    },
  }
}

const ONE_COMPANY = new RegExp(`${LETTER}公司`, 'g')

/** 甲公司 for 甲保险公司 */
function shortenInsurers(letters: readonly string[]): Rule {
  return {
    source: `(?<!某)[${letters.join('')}](?:公司|保险(?!公司))`,
    spellOut: (found, before) => (BEHIND_LETTER.test(before) ? found : `${found.charAt(0)}保险公司`),
  }
}

const LEGAL_FORM = '(?:集团|股份){0,2}有限(?:责任)?公司'

/** 甲有限公司 and 甲公司有限公司, but 甲科技有限公司 only for who has that name. */
function extendCompanies(companies: ReadonlyMap<string, string>, byToken: ReadonlyMap<string, string>): Rule {
  return {
    source: `${LETTER}(?:公司|(?!公司)[\\u4e00-\\u9fa5]{2,4}?)?${LEGAL_FORM}`,
    spellOut: (found, before) => {
      const company = companies.get(found.charAt(0)) ?? ''
      const rest = found.slice(1).replace(/^公司/, '')
      const isOwn = new RegExp(`^${LEGAL_FORM}$`).test(rest) || byToken.get(company)?.endsWith(rest)
      return company && isOwn && !BEHIND_LETTER.test(before) ? company : found
    },
  }
}

/** 【手机号1、2】, 【手机号 1】 and [手机号1] */
function joinLabels(labels: readonly string[]): Rule {
  const label = '[^\\s\\d【】[\\]、]{2,4} ?\\d+'
  return {
    source: `[【[]${label}(?:${AND}(?:${label}|\\d+))*[】\\]]`,
    spellOut: (found) => {
      let last = ''
      const written = found.slice(1, -1).replace(/([^\s\d、和与及以/]*) ?(\d+)/g, (_, tag, serial) => {
        last = tag || last
        return `【${last}${serial}】`
      })
      return (written.match(/【.*?】/g) ?? []).every((one) => labels.includes(one)) ? written : found
    },
  }
}

/** 电话：手机号1, but neither the 手机号1 of 手机号1：… nor 身份证1份 */
function bareLabels(labels: readonly string[]): Rule {
  const source = `(?:${anyWord(labels.map((label) => label.slice(1, -1))).source})(?!\\d)`
  const isBehind = new RegExp(`[：:（(“"]\\s*(?:${source}[、和与或])*$`)
  return {
    source,
    spellOut: (found, before, behind) =>
      isBehind.test(before) && /^(?:[^\p{L}\d：:]|[和与或]|$)/u.test(behind) ? `【${found}】` : found,
  }
}

/** Companies A and B, Company A Ltd. */
const ENGLISH: readonly Rule[] = [
  {
    source: 'Compan(?:y|ies) [A-J](?:, [A-J])*,? (?:and|&) [A-J](?![A-Za-z])',
    spellOut: (found) => found.replace(/^Companies/, 'Company').replace(/(?<=(?:,|and|&) )[A-J]/g, 'Company $&'),
  },
  {
    source: 'Company [A-J],?(?: Co\\.,?)? (?:Ltd|Limited|Inc|LLC)(?![A-Za-z])(?:\\.(?=,| [a-z]))?',
    spellOut: (found) => found.slice(0, 'Company A'.length),
  },
]
