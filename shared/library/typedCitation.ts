// What people type or paste to reach an article: 民法典 577, 刑法264条, 《劳动合同法》第三十九条第（二）项, or the sentence of a
// judgment that cites several.

import { listRange, numberArticle } from './lawCitations'

export type TypedCitation = {
  /** Empty for an article of the law at hand. */
  lawTitle: string
  articleNumber: number
  /** As it is written, 之 included. */
  numeral: string
  /** Articles of the same law that are cited behind it. */
  furtherNumbers: number[]
}

const NUMERAL = '(?:\\d+|[零〇一二两三四五六七八九十百千]+)'
/** 第692、693条 names two. */
const FURTHER = `(?:[、,，和及至到~-]+第?${NUMERAL})*`
const ADDITION = `(?:之(${NUMERAL}))?`
const ARTICLE = new RegExp(`^(.*?)第?((${NUMERAL})(${FURTHER})条${ADDITION})(.*)$`, 's')
/** 民法典577, where the number ends the query. */
const BARE_NUMBER = new RegExp(`^(.*?)第?((${NUMERAL})(${FURTHER})${ADDITION})([a-z]?(?:第?${NUMERAL}[款项])*)$`, 'is')
/** 公司法解释三 is a law. */
const COUNTED_TEXT = /(?:解释|规定|修正案)[一二三四五六七八九十]+$/

/** Null for a query that says more, or less: 三年 is no article. */
export function readTypedCitation(query: string): TypedCitation | null {
  const typed = query
    .replace(/[\s“”"「」【】]/g, '')
    .replace(/[０-９]/g, (digit) => digit.normalize('NFKC'))
    .replace('§', '第')
    .replaceAll('條', '条')
    .replaceAll('<', '〈')
    .replaceAll('>', '〉')
  const match = ARTICLE.exec(typed) ?? (COUNTED_TEXT.test(typed) ? null : BARE_NUMBER.exec(typed))
  const [, before = '', numeral = '', main = '', listed = '', addition, rest = ''] = match ?? []
  const lawTitle = readTitle(before)
  const articleNumber = numberArticle(main, addition)
  if (!articleNumber || !(CLAUSES.test(rest) || isLawName(lawTitle))) return null
  const [ofSameLaw = ''] = rest.split('《')
  const further = [...listed.matchAll(NUMBER), ...ofSameLaw.matchAll(NUMBER_OF_ARTICLE)]
  let last = articleNumber
  const furtherNumbers = further.flatMap(([, to, number = '', added]) => {
    const first = last
    last = numberArticle(number, added) ?? first
    return to ? listRange(first, last) : last
  })
  return { lawTitle, articleNumber, numeral, furtherNumbers }
}

const NUMBER = new RegExp(`([至到~-])?第?(${NUMERAL})`, 'g')
const NUMBER_OF_ARTICLE = new RegExp(`${NUMBER.source}条${ADDITION}`, 'g')
/** What may follow where no law is named. */
const CLAUSES = new RegExp(`^[a-z]?(?:第?[（(]?${NUMERAL}[）)]?[款项目条]?|[、,，和及。])*$`, 'i')

/** Whether a text reads like the name of a law, short or in full. */
export function isLawName(text: string): boolean {
  return LAW_NAME.test(text.replace(/[（(][^）)]*[）)]|[《》〈〉]/g, ''))
}
const LAW_NAME = /(?:法|典|条例|规定|办法|细则|规则|解释|通则|决定|意见|批复|编)[一二三四五六七八九十]*$/

/** Out of 依照《民法典》总则编 the words 民法典总则编. */
function readTitle(before: string): string {
  const text = before
    .replace(/[（(]以?下?简称[^）)]*[）)]/, '')
    .replace(/^(?:依照|依据|根据|按照|参照)|[:：,，.·-]$/g, '')
  const [, marked, behind = ''] = MARKED_TITLE.exec(text) ?? []
  // In 关于适用《民法典》合同编通则若干问题的解释 the marks hold only a part of the title.
  return marked && (behind.endsWith('编') || !isLawName(behind)) ? marked + behind : text.replace(/^《/, '')
}
const MARKED_TITLE = /《((?:[^《》]|《[^《》]*》)+)》([^《》]*)$/
