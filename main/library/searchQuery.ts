// How a typed query becomes what the statements of the search take.

import { writeInnerTitlesAsStored } from '../../shared/library/lawCitations'
import { containsPattern, ftsPhrase } from '../base/sql'
import { brandOf } from '../privacy/companyForms'

/** Abbreviation and full name. The longer abbreviations come first: only the first that applies is used. */
const LAW_TITLE_ALIASES = [
  ['民诉法', '民事诉讼法'],
  ['刑诉法', '刑事诉讼法'],
  ['行诉法', '行政诉讼法'],
  ['个保法', '个人信息保护法'],
  ['电商法', '电子商务法'],
  ['道交法', '道路交通安全法'],
  ['未保法', '未成年人保护法'],
  ['消法', '消费者权益保护法'],
  ['民诉', '民事诉讼法'],
  ['刑诉', '刑事诉讼法'],
  ['行诉', '行政诉讼法'],
] as const

/** Without what copied words bring along: invisible characters, and the blanks, quotation marks, title marks and stops around
 *  them. */
export function cleanQuery(query: string): string {
  const visible = query.replace(/\p{Cf}/gu, '').trim()
  const words = visible.replace(/[。，；：、,;:]+$/, '')
  return (WITHIN_MARKS.test(words) ? words.slice(1, -1).trim() : words) || visible
}
const WITHIN_MARKS = /^(?:“[^”]+”|"[^"]+"|「[^」]+」|《(?:[^《》]|《[^《》]*》)+》)$/

/** False for a text that no record can hold: nothing, U+0000, or more than SQLite takes as a pattern. */
export function isSearchable(query: string): boolean {
  return query !== '' && containsPattern(query) !== null
}

/** The trigram indexes find nothing shorter than three characters. */
export function isShortQuery(query: string): boolean {
  return [...query].length < 3
}

/** The query itself, the same with the full name where it abbreviates a statute's, both with a title's inner marks as the library
 *  has them, and a case number as some courts write it. */
export function expandQueryVariants(query: string): string[] {
  const alias = LAW_TITLE_ALIASES.find(([short, full]) => query.includes(short) && !query.includes(full))
  const variants = alias ? [query, query.replaceAll(alias[0], alias[1])] : [query]
  return [...new Set([...variants, ...variants.map(writeInnerTitlesAsStored), writeWithBlanks(query)])]
}

/** （2024）浙0106民初123号 stands in many judgments as （2024）浙 0106 民初 123 号. */
function writeWithBlanks(query: string): string {
  return CASE_NUMBER.test(query) ? query.replace(DIGITS_BESIDE_WORDS, ' ') : query
}
const CASE_NUMBER = /[民刑行执破][初终申再监辖特保异恢复撤督催]?\d+/
const DIGITS_BESIDE_WORDS = /(?<=\p{Script=Han})(?=\d)|(?<=\d)(?=\p{Script=Han})/gu

/** A full-text expression that finds any of the texts, each taken literally. Only brackets may be wide or narrow: case numbers
 *  are typed (2023) and printed （2023）. */
export function makeFtsQuery(variants: string[]): string {
  const texts = variants.flatMap((text) => [
    text,
    text.replaceAll('(', '（').replaceAll(')', '）'),
    text.replaceAll('（', '(').replaceAll('）', ')'),
  ])
  return [...new Set(texts)].map(ftsPhrase).join(' OR ')
}

/** What a query holds between its blanks. */
export function splitWords(query: string): string[] {
  return [...new Set(query.split(/\s+/))]
}

/** The numbers in 指导案例24号, 指导性案例第24号 and 24号指导案例, as a JSON list. */
export function readGuidingCaseNumbers(words: string): string {
  const named = words.matchAll(/指导性?案例第?(\d+)号|(\d+)号指导性?案例/g)
  return JSON.stringify(Array.from(named, ([, behind, before]) => Number(behind ?? before)))
}

/** Notes and cases say 临川置业 for 杭州临川置业有限公司: of a company's registered name the part that all of them have. Empty for
 *  other words. */
export function shortenCompany(word: string): string {
  const brand = /有限(?:责任)?公司$/.test(word) ? brandOf(word) : ''
  return brand.length > 1 ? brand : ''
}

/** Every stretch of the text that is so many characters long. */
export function listRuns(text: string, length: number): string[] {
  const characters = [...text]
  return characters.slice(length - 1).map((_, start) => characters.slice(start, start + length).join(''))
}

export type Condition = { sql: string; values: (string | null)[] }

/** Holds when the columns contain each of the words. */
export function containsWords(columns: string[], words: string[]): Condition {
  const conditions = words.map((word) => containsAny(columns, expandQueryVariants(word)))
  return {
    sql: conditions.map(({ sql }) => sql).join(' AND '),
    values: conditions.flatMap(({ values }) => values),
  }
}

/** A condition that holds when any of the columns contains any of the texts. */
export function containsAny(columns: string[], variants: string[]): Condition {
  const patterns = variants.map(containsPattern)
  const condition = columns.map((column) => `${column} LIKE ? ESCAPE '\\'`).join(' OR ')
  return {
    sql: `(${patterns.map(() => condition).join(' OR ')})`,
    values: patterns.flatMap((pattern) => columns.map(() => pattern)),
  }
}

/** The passage around the first place of the query or of one of its words, or the beginning of the text. */
export function makeSnippet(text: string, query: string): string {
  const found = [query, ...splitWords(query)].find((words) => text.includes(words))
  if (found === undefined) return text.slice(0, 120)
  const position = text.indexOf(found)
  return text.slice(Math.max(0, position - 36), position + found.length + 84)
}
