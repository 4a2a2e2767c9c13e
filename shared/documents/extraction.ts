// The facts of a case that rules find in a text: numbers, dates and sums, each with the words in which it stands. No model
// takes part. Positions and lengths count UTF-16 code units, as the pages do.

import { holdsBirthday, isValidUscc } from '../privacy/identifiers'
import { type Fact, type FactKind, FOREIGN_MONEY, findFacts } from './facts'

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

const FIELDS: FactKind[] = ['idCard', 'uscc', 'phone', 'landline', 'caseNumber', 'date', 'interestRate', 'amount']

/** In the order of the text. A fact that is told twice comes twice, and so does a number that fits two rules. */
export function extractByRules(text: string): ExtractedValue[] {
  return findFacts(text, FIELDS).flatMap((fact) => {
    const { kind, start, end } = fact
    if (kind === 'amount' && isForeign(text, fact)) return []
    const sourceText = text.slice(start, end)
    const value = kind === 'amount' ? writeSum(fact, sourceText.replace(/\s/g, '')) : fact.value
    const sourceQuote = quoteAround(text, start, sourceText.length)
    const found = {
      field: kind === 'landline' ? 'phone' : kind,
      value,
      sourceText,
      sourceQuote,
      sourceOffset: start,
      confidence: 1,
      method: 'rule',
    } as const
    return kind === 'idCard' && isValidUscc(value) && !holdsBirthday(value)
      ? [found, { ...found, field: 'uscc' }]
      : [found]
  })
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
  return findFacts(value, ['date'])[0]?.value ?? value
}

const MAX_QUOTE_LENGTH = 200

/** 港币30万元 and 30万元港币 would be read on as so many yuan. */
function isForeign(text: string, { start, end }: Fact): boolean {
  return CURRENCY_BEFORE.test(text.slice(Math.max(start - 10, 0), start)) || CURRENCY_BEHIND.test(text.slice(end))
}
const CURRENCY_BEFORE = new RegExp(`(?:${FOREIGN_MONEY})[\\s：:]*$`)
const CURRENCY_BEHIND = new RegExp(`^\\s*整?\\s*(?:${FOREIGN_MONEY})`)

function isSentenceMark(char: string | undefined): boolean {
  return char === '\n' || char === '。' || char === '；' || char === ';'
}

/** As it is written, but with all its digits: whoever reads the value on would take 20万元 for 20. */
function writeSum({ value }: Fact, written: string): string {
  const [, currency = '', rest = ''] = /^(人民币|[¥￥])?(.*)$/.exec(written) ?? []
  return /^[\d,.]+元?$/.test(rest) ? written : `${currency}${value}元`
}
