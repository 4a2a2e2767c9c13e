// What the user types to jump to an article: 577, 第577条, 五百七十七 or 第五百七十七条.

import { chineseNumeralToNumber } from '../../shared/base/chineseNumerals'
import type { Article } from '../../shared/library/laws'

/** As typed on any keyboard: digits of full width and blanks make no difference. */
export function normalizeArticleRef(ref: string): string {
  return ref.normalize('NFKC').replaceAll(/\s/g, '')
}

/** The first number in the text decides; without one the whole display number must match. */
export function findArticleByRef(articles: readonly Article[], ref: string): Article | undefined {
  const wanted = normalizeArticleRef(ref)
  const numeral = /\d+/.exec(wanted)?.[0] ?? /[零一二两三四五六七八九十百千]+/.exec(wanted)?.[0]
  if (!numeral) return wanted ? articles.find((article) => article.displayNumber === wanted) : undefined
  const articleNumber = chineseNumeralToNumber(numeral) ?? 0
  return articles.find((article) => article.articleNumber === articleNumber)
}
