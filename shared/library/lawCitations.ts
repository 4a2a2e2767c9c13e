// Citations in judgments and model answers: a law's title in book-title marks, directly followed by article numbers, as
// in 《民法典》第五百七十七条、第五百八十四条.

import { chineseNumeralToNumber, numberToChineseNumeral } from '../base/chineseNumerals'

/** A number cited twice is listed twice. */
export type LawCitation = { lawTitle: string; articleNumbers: number[] }

/** For `matchAll`; the first group is the title. */
export const CITE_TITLE = /《([^《》\n]{2,40})》/g

const NUMERAL = '[0-9零〇一二三四五六七八九十百千两]{1,12}'

/** For `matchAll`; `readArticleNumber` reads a match. */
export const ARTICLE_NUMBER = new RegExp(`第(${NUMERAL})条(?:之([一二三四五六七八九十]+))?`, 'g')

const ARTICLE_AT = new RegExp(`^${ARTICLE_NUMBER.source}`)

/** Clauses and items may follow an article; only a joiner leads on to the next one. */
const CITE_CONTINUATION = new RegExp(`^(?:第${NUMERAL}[款项])*(?:、|和|以及|及)`)

/** As the library numbers the article: 第X条之N, which was inserted behind X, is X * 1000 + N. Null for what is no number. */
export function readArticleNumber([, numeral = '', addition]: RegExpMatchArray): number | null {
  return numberArticle(numeral, addition)
}

/** The same for the numerals of 第X条之N. */
export function numberArticle(numeral: string, addition?: string): number | null {
  const number = chineseNumeralToNumber(numeral)
  if (number === null || !addition) return number
  return number * 1000 + (chineseNumeralToNumber(addition) ?? 0)
}

/** What 至 adds to the first number in 第585条至第588条. Of a whole part of a law only the last one. */
export function listRange(first: number, last: number): number[] {
  const count = last - first
  return count > 0 && count <= MAX_RANGE ? Array.from({ length: count }, (_, index) => first + index + 1) : [last]
}
const MAX_RANGE = 30

/** 第一百三十三条之一 for 133001. No law has two thousand articles. */
export function printArticleNumber(articleNumber: number): string {
  const main = articleNumber < 2000 ? articleNumber : Math.floor(articleNumber / 1000)
  const addition = main === articleNumber ? '' : `之${numberToChineseNumeral(articleNumber % 1000)}`
  return `第${numberToChineseNumeral(main)}条${addition}`
}

/** Titles without an article number are left out. */
export function extractLawCitations(text: string): LawCitation[] {
  const citations: LawCitation[] = []
  for (const match of text.matchAll(CITE_TITLE)) {
    const articleNumbers = readArticleNumbers(text.slice(match.index + match[0].length))
    if (match[1] && articleNumbers.length > 0) citations.push({ lawTitle: match[1], articleNumbers })
  }
  return citations
}

/** The titles under which the library may hold a cited law, to be compared whole and in this order. */
export function citedTitleCandidates(cited: string): string[] {
  const bases = [...new Set([cited, writeInnerTitlesAsStored(cited)])]
  return [...bases, ...bases.flatMap((base) => [`中华人民共和国${base}`, `最高人民法院${base}`])]
}

/** A title inside a title is cited in 〈〉, and the library stores it in 《》. */
export function writeInnerTitlesAsStored(text: string): string {
  return text.replaceAll('〈', '《').replaceAll('〉', '》')
}

/** `lookup` must compare whole titles: 《保险法》 never means 社会保险法. */
export function resolveCitedLaw<Item>(cited: string, lookup: (title: string) => Item | undefined): Item | undefined {
  for (const title of citedTitleCandidates(cited)) {
    const law = lookup(title)
    if (law) return law
  }
  return undefined
}

/** The articles cited at the very beginning of the text. */
function readArticleNumbers(text: string): number[] {
  const numbers: number[] = []
  let rest = text
  for (;;) {
    const article = ARTICLE_AT.exec(rest)
    if (!article) return numbers
    const number = readArticleNumber(article)
    if (number !== null) numbers.push(number)
    rest = rest.slice(article[0].length)
    const continuation = CITE_CONTINUATION.exec(rest)
    if (!continuation) return numbers
    rest = rest.slice(continuation[0].length)
  }
}
