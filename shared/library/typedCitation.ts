// What people type or paste to reach an article: 民法典 577, 刑法264条, 《劳动合同法》第三十九条第二项, 577条2款.

import { numberArticle } from './lawCitations'

export type TypedCitation = {
  /** Empty for an article of the law at hand. */
  lawTitle: string
  articleNumber: number
  /** As it is written, 之 included. */
  numeral: string
}

const NUMERAL = '(?:\\d+|[零〇一二三四五六七八九十百千两]+)'
const CITATION = new RegExp(
  `^(?:《(.+)》|(.*?))第?((${NUMERAL})条?(?:之(${NUMERAL}))?)[a-z]?(?:第?${NUMERAL}[款项])*$`,
  'i',
)

/** Null for a query that says more, or less: 三年 is no article. */
export function readTypedCitation(query: string): TypedCitation | null {
  const typed = query.replace(/\s/g, '').replace(/[０-９]/g, (digit) => digit.normalize('NFKC'))
  const [, marked, plain, numeral = '', main = '', addition] = CITATION.exec(typed) ?? []
  const articleNumber = numberArticle(main, addition)
  return articleNumber ? { lawTitle: marked ?? plain ?? '', articleNumber, numeral } : null
}
