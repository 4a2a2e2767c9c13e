// What the user types to find an article of the law being read: 577, 第577条, 五百七十七 or words of its text.

import { chineseNumeralToNumber } from '../../shared/base/chineseNumerals'
import type { Article } from '../../shared/library/laws'
import { readTypedCitation } from '../../shared/library/typedCitation'

/** As typed on any keyboard: digits of full width and blanks make no difference. */
export function normalizeArticleRef(ref: string): string {
  return ref.normalize('NFKC').replaceAll(/\s/g, '')
}

const ADDITION = '(?:条?之(\\d+|[一二三四五六七八九十]+))?'
const DIGITS = new RegExp(`(\\d+)${ADDITION}`)
const NUMERALS = new RegExp(`([零〇一二两三四五六七八九十百千]+)${ADDITION}`)

/** A whole display number is meant as it stands, else the first number in the text decides. 133之一 was inserted behind 133,
 *  and means that where the law has nothing inserted. */
export function findArticleByRef(articles: readonly Article[], ref: string): Article | undefined {
  const wanted = normalizeArticleRef(ref)
  const sameNumber = articles.find((article) => article.displayNumber === wanted)
  const [, numeral, addition] = (!sameNumber && (DIGITS.exec(wanted) ?? NUMERALS.exec(wanted))) || []
  if (!numeral) return sameNumber
  const find = (number: number) => articles.find((article) => article.articleNumber === number)
  const number = chineseNumeralToNumber(numeral) ?? 0
  return (addition && find(number * 1000 + (chineseNumeralToNumber(addition) ?? 0))) || find(number)
}

const NUMBER = '(?:\\d+|[零〇一二两三四五六七八九十百千]+)'
const NAMED_ARTICLE = new RegExp(`第${NUMBER}条(?:之${NUMBER})?`)

/** A numeral is an article number when it is the whole query, with or without this law's name, or stands in 第…条. */
export function findNamedArticle(articles: readonly Article[], query: string): Article | undefined {
  const wanted = normalizeArticleRef(query)
  const typed = readTypedCitation(wanted)
  const isOfThisLaw = typed && articles[0]?.lawTitle.endsWith(typed.lawTitle.replace('中华人民共和国', ''))
  const ref = isOfThisLaw ? typed.numeral : NAMED_ARTICLE.exec(wanted)?.[0]
  return ref ? findArticleByRef(articles, ref) : articles.find((article) => article.displayNumber === wanted)
}

/** Those that have the query as it stands, else those that have all of its words, which blanks part. */
export function findArticlesByText(articles: readonly Article[], query: string): Article[] {
  const findAll = (words: string[]) =>
    articles.filter(({ displayNumber, text }) =>
      words.every((word) => text.includes(word) || displayNumber.includes(word)),
    )
  const whole = findAll([query])
  const words = query.split(/\s+/).filter(Boolean)
  return whole.length > 0 || words.length < 2 ? whole : findAll(words)
}
