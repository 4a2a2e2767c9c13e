// The facts of a case that rules find in a text: numbers, dates and sums, each with the words in which it stands. No
// model takes part. Positions and lengths count UTF-16 code units, as the pages do.

import { isValidIsoDate } from '../base/dates'
import { isPlausibleMobile, isValidIdCard, isValidUscc } from '../privacy/identifiers'
import { formatNumber, parseSum, SUM } from './amounts'

export type ExtractedValue = {
  field: string
  /** In its normal form, and never empty: a fact that wasn't found has no entry. */
  value: string
  /** What matched, character for character. */
  sourceText?: string
  /** The sentence around it; empty without a source. */
  sourceQuote: string
  /** Where the match begins; -1 without a place. */
  sourceOffset: number
  confidence: number
  method: 'rule' | 'llm'
}

/** In the order of the text. A fact that is told twice comes twice, and so does a number that fits two rules. */
export function extractByRules(text: string): ExtractedValue[] {
  return RULES.flatMap((rule) => applyRule(rule, text)).sort((left, right) => left.sourceOffset - right.sourceOffset)
}

/** The sentence around a stretch of the text, or the first 200 characters of a longer one. */
export function quoteAround(text: string, offset: number, length: number): string {
  // A mark at the beginning of the stretch ends the sentence before.
  let start = offset + 1
  while (start > 0 && !isSentenceMark(text[start - 1])) start--
  let end = offset + length
  while (end < text.length && !isSentenceMark(text[end])) end++
  return text.slice(start, Math.min(end + 1, start + MAX_QUOTE_LENGTH)).trim()
}

/** "YYYY-MM-DD" from the first date of the text; without one, the text itself. */
export function normalizeChineseDate(value: string): string {
  const [, year, month, day] = DATE.exec(value) ?? []
  return year && month && day ? `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}` : value
}

const MAX_QUOTE_LENGTH = 200

function isSentenceMark(char: string | undefined): boolean {
  return char === '\n' || char === '。' || char === '；' || char === ';'
}

const DATE = /(\d{4})\s*[年./-]\s*(\d{1,2})\s*[月./-]\s*(\d{1,2})(?:\s*日)?/

/** Blanks before a match belong to it. Taken from the first one on, so that a long run of them is read only once. */
const LEADING_BLANKS = '(?<!\\s)\\s+'
/** What stands behind these is the rest of a longer sum: 000元 of 1，250，000元, or 500元 of 3千500元. */
const NOT_WITHIN_SUM = '(?<!\\d|\\d[.,，]|[十百千万亿拾佰仟]零?)'

/** The 5 of 1分5 and the 5厘 of 1分5厘, but neither the 3 of 2分3个月 nor that of 2分3月起. */
const REST_OF_RATE = '\\d(?:厘|(?![\\d.,，]*\\s*[\\d年月日天个期次号元万%％]))'

type Rule = {
  field: string
  pattern: RegExp
  normalize?: (match: string) => string
  accepts?: (value: string) => boolean
}

/** Values at the same place keep the order of this table. */
const RULES: Rule[] = [
  {
    field: 'idCard',
    pattern: /(?<![\dXx])\d{17}[\dXx](?![\dXx])/g,
    normalize: (match) => match.toUpperCase(),
    accepts: isValidIdCard,
  },
  { field: 'uscc', pattern: /(?<![\dA-Z])[\dA-HJ-NPQRTUWXY]{18}(?![\dA-Z])/g, accepts: isValidUscc },
  { field: 'phone', pattern: /(?<!\d)1[3-9]\d{9}(?!\d)/g, accepts: isPlausibleMobile },
  {
    field: 'caseNumber',
    pattern: /[（(]\d{4}[）)]\s*(?:[一-龥]{1,8}\d{0,6}|\d{2,6})\s*[一-龥]{1,4}\s*\d{1,7}\s*号/g,
    normalize: (match) => withoutBlanks(match).replace('(', '（').replace(')', '）'),
  },
  { field: 'date', pattern: new RegExp(DATE, 'g'), normalize: normalizeChineseDate, accepts: isValidIsoDate },
  {
    field: 'amount',
    pattern: new RegExp(`(?:(?:人民币|[¥￥])\\s*|${LEADING_BLANKS})?${NOT_WITHIN_SUM}${SUM}元`, 'g'),
    normalize: writeInFigures,
  },
  {
    field: 'interestRate',
    pattern: new RegExp(
      `(?:[年月日]\\s*|${LEADING_BLANKS})?(?:逾期利率|利率|利息|违约金)` +
        `\\s*(?:[为按是]\\s*)?(?:[:：]\\s*)?\\d+(?:\\.\\d+)?\\s*(?:分${REST_OF_RATE}|[%％分厘])`,
      'g',
    ),
    normalize: withoutBlanks,
  },
]

function applyRule({ field, pattern, normalize, accepts }: Rule, text: string): ExtractedValue[] {
  return [...text.matchAll(pattern)].flatMap(({ 0: sourceText, index }) => {
    const value = normalize?.(sourceText) ?? sourceText
    if (accepts?.(value) === false) return []
    const sourceQuote = quoteAround(text, index, sourceText.length)
    return { field, value, sourceText, sourceQuote, sourceOffset: index, confidence: 1, method: 'rule' }
  })
}

function withoutBlanks(text: string): string {
  return text.replace(/\s/g, '')
}

/** A sum in 万 or 亿 with all its digits: whoever reads the value on would take 20万元 for 20. */
function writeInFigures(match: string): string {
  const amount = withoutBlanks(match)
  return /[万亿]/.test(amount) ? amount.replace(/\d.*元/, `${formatNumber(parseSum(amount))}元`) : amount
}
