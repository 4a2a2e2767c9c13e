// Sums of money in the capital words of bank bills: 壹佰零壹元伍角.

import { readNumeral } from '../base/chineseNumerals'
import { formatNumber } from '../base/numbers'

/** By the digit's value. */
export const CAPITAL_DIGITS = '零壹贰叁肆伍陆柒捌玖'
/** By the digit's place in a section of four, from the right. */
export const CAPITAL_UNITS = ['', '拾', '佰', '仟']
/** By the place of a section, from the right. Beyond the last they begin anew, each time with 亿亿 more. */
export const CAPITAL_SECTIONS = ['', '万', '亿', '万亿']

/** Rounded to whole 分. */
export function amountToChineseCapital(amount: number): string {
  const cents = Math.round(amount * 100)
  if (amount < 0 || !Number.isFinite(cents)) throw new Error('金额必须是非负有限数')
  const yuan = Math.floor(cents / 100)
  const jiao = Math.floor((cents % 100) / 10)
  const fen = cents % 10
  const words = `${yuan === 0 ? '零' : integerToCapital(yuan)}元`
  if (jiao === 0 && fen === 0) return `${words}整`
  return `${words}${jiao === 0 ? '零' : `${CAPITAL_DIGITS[jiao]}角`}${fen === 0 ? '' : `${CAPITAL_DIGITS[fen]}分`}`
}

/** For a positive whole number; without 元. */
export function integerToCapital(value: number): string {
  const digits = formatNumber(value)
  const sections = digits.padStart(Math.ceil(digits.length / 4) * 4, '0').match(/\d{4}/g) ?? []
  return sections.reduce((words, section, index) => {
    if (section === '0000') return words
    const gap = words && section.startsWith('0') ? '零' : ''
    return words + gap + sectionToCapital(section) + sectionLabel(sections.length - 1 - index)
  }, '')
}

/** The sum that capital words state; NaN for what can't be read. */
export function parseChineseCapitalAmount(text: string): number {
  const [integer = '', rest = ''] = text.replace(/\s|人民币|元整|整/g, '').split('元')
  const jiao = /([零壹贰叁肆伍陆柒捌玖])角/.exec(rest)?.[1] ?? '零'
  const fen = /([零壹贰叁肆伍陆柒捌玖])分/.exec(rest)?.[1] ?? '零'
  const cents = CAPITAL_DIGITS.indexOf(jiao) * 10 + CAPITAL_DIGITS.indexOf(fen)
  // Bills don't know 两.
  return integer.includes('两') ? Number.NaN : (readNumeral(integer) * 100 + cents) / 100
}

/** Gaps between digits are one 零; before the first and behind the last digit there is none. */
function sectionToCapital(section: string): string {
  const words = [...section].map((digit, index) =>
    digit === '0' ? '零' : `${CAPITAL_DIGITS[Number(digit)]}${CAPITAL_UNITS[3 - index]}`,
  )
  return words
    .join('')
    .replace(/^零+|零+$/g, '')
    .replace(/零+/g, '零')
}

function sectionLabel(place: number): string {
  return `${CAPITAL_SECTIONS[place % 4]}${'亿亿'.repeat(Math.floor(place / 4))}`
}
