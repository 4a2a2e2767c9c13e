// Numbers in Chinese words. Of article numbers, citations in free text are read strictly and up to thousands, the headings of a
// statute up to ten thousands.

import { DIGIT_WORD, readNumber, UNIT_WORD } from './numbers'

const WORD = `(?:${DIGIT_WORD}|[十百千拾佰仟])`
const NUMERAL = new RegExp(`^(?:(?:${WORD}|万)+亿)?(?:${WORD}+万)?${WORD}*$`)
const DIGITS = '零一二三四五六七八九'
const LAST_DIGIT = new RegExp(`(?<=${UNIT_WORD})${DIGIT_WORD}$`)

/** The number that Chinese words write: 五百七十七, 伍佰柒拾柒, or read out 五七七. A bare unit counts as one of it. NaN for any
 *  other text, and for a number with two 亿. */
export function readNumeral(text: string): number {
  if (text === '') return 0
  // In a chat 二百五 is 250, here it is 205.
  return NUMERAL.test(text) ? readNumber(text.replace(LAST_DIGIT, '零$&')) : Number.NaN
}

/** The number in a citation, written in Arabic or in Chinese digits; null when the text is no such number. */
export function chineseNumeralToNumber(value: string): number | null {
  if (/^[0-9]+$/.test(value)) return Number(value)
  return /[万亿]/.test(value) ? null : readNumeral(value) || null
}

/** The number of a statute's own 第…条. Throws when the text holds anything but numerals. */
export function chineseNumeralToInt(value: string): number {
  const number = readNumeral(value)
  if (Number.isNaN(number)) throw new Error(`Unsupported Chinese numeral: ${value}`)
  return number
}

/** Throws for what is no article number: anything but an integer from 1 to 99999. */
export function numberToChineseNumeral(value: number): string {
  if (!Number.isInteger(value) || value < 1 || value > 99_999) throw new Error(`Unsupported article number: ${value}`)
  if (value < 10_000) return smallNumberToChinese(value)
  const rest = value % 10_000
  const tenThousands = `${smallNumberToChinese(Math.floor(value / 10_000))}万`
  if (rest === 0) return tenThousands
  return `${tenThousands}${rest < 1000 ? '零' : ''}${smallNumberToChinese(rest)}`
}

/** From 1 to 9999. Ten to nineteen have no leading 一; a gap between two digits is one 零. */
function smallNumberToChinese(value: number): string {
  const digits = [1000, 100, 10, 1].map((unit) => Math.floor(value / unit) % 10)
  const written = digits.map((digit, index) => (digit ? `${DIGITS[digit]}${['千', '百', '十', ''][index]}` : '零'))
  const text = written
    .join('')
    .replace(/^零+|零+$/g, '')
    .replace(/零+/g, '零')
  return value < 20 ? text.replace('一十', '十') : text
}
