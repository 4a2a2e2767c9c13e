// Chinese numerals of a text written in figures, so that two texts can be compared: judgments are dated 二〇二六年十二月十九日,
// and a chat speaks of 五万元. Only for comparing: places and wording of the text change.

import { formatNumber } from './amounts'
import { capitalIntegerToNumber } from './capitalAmounts'

export function writeNumeralsInFigures(text: string): string {
  return text
    .replace(/[０-９]/g, (digit) => String('０１２３４５６７８９'.indexOf(digit)))
    .replace(/[Ｏ○]/g, '〇')
    .replace(SHARE, (_, whole: string, part: string) => `${readNumeral(part)}${SHARE_SIGNS.get(whole)}`)
    .replace(THOUSANDS, (_, thousands: string, hundreds = '0') => `${thousands}${hundreds}00`)
    .replace(/(\d\s*万\s*)([1-9])(?![\d.,千百])/g, (_, head: string, thousands: string) => `${head}${thousands}000`)
    .replace(MIXED_SUM, (_, figures: string, unit: string, rest: string) => {
      return figures + unit + (rest.length > 1 ? readNumeral(rest) : `${readNumeral(rest)}000`)
    })
    .replace(NUMERAL, (numeral, at: number, whole: string) => {
      // 三 alone is a number only where something is counted: 三方 and 万一 are none.
      const isCounted =
        whole[at - 1] === '第' || COUNTED.test(whole.slice(at + numeral.length, at + numeral.length + 4))
      return isCounted || numeral.length > 2 ? readNumeral(numeral) : numeral
    })
    .replace(/(\d)\s*圆/g, '$1元')
}

/** How a piece of the text in figures is written in the text itself: 五万元 for 50000元. */
export function findWording(inFigures: string, text: string): string {
  if (text.includes(inFigures)) return inFigures
  // It has as many numbers, with the same words before the first and behind the last.
  const count = inFigures.match(/\d+/g)?.length ?? 1
  const before = inFigures.search(/\d/)
  const behind = /\D*$/.exec(inFigures)?.[0].length ?? 0
  const numbers = [...text.matchAll(/[\d〇零一二两三四五六七八九十百千万亿壹贰叁肆伍陆柒捌玖拾佰仟０-９]+/g)]
  const places = numbers.map(({ index }, place) => {
    const last = numbers[place + count - 1]
    return last ? text.slice(Math.max(index - before, 0), last.index + last[0].length + behind) : ''
  })
  return places.find((wording) => writeNumeralsInFigures(wording) === inFigures) ?? inFigures
}

const SHARE = /([百千万])分之([零〇一二两三四五六七八九十百点]+|\d+(?:\.\d+)?)/g
const SHARE_SIGNS = new Map([...'百千万'].map((whole, index) => [whole, '%‰‱'[index]]))
/** 6千, 3千5 and 3千5百, but no 5千克. */
const THOUSANDS = /(?<![\d.])([1-9])千(?:([1-9])百?)?(?![\d克米瓦卡])/g
const COUNTED = /^\s*(?:[年月日号天元圆角件份期次条款项周时点分级岁倍]|个月)/

const DIGITS = '〇零一二三四五六七八九'
const NUMERAL = /[〇零一二两三四五六七八九十百千万亿壹贰叁肆伍陆柒捌玖拾佰仟]+/g
/** 3万五 and 3万五千. */
const MIXED_SUM = /(\d)(\s*万\s*)([一二两三四五六七八九十百千壹贰叁肆伍陆柒捌玖拾佰仟]+)/g

/** The numeral itself when it can't be read. */
function readNumeral(numeral: string): string {
  const plain = numeral.replaceAll('两', '二')
  const [whole = '', decimals] = plain.split('点')
  if (decimals) return `${readNumeral(whole)}.${spellDigits(decimals)}`
  // 二〇二六 has a digit for each place, 二千零二十六 has units.
  if (new RegExp(`^[${DIGITS}]+$`).test(plain)) return spellDigits(plain)
  const value = capitalIntegerToNumber(writeLastUnit(plain.replaceAll('〇', '零')))
  return Number.isFinite(value) ? formatNumber(value) : numeral
}

function spellDigits(numeral: string): string {
  return Array.from(numeral, (char) => Math.max(DIGITS.indexOf(char) - 1, 0)).join('')
}

/** People leave out the last unit: 三万五 is 35,000. */
function writeLastUnit(numeral: string): string {
  const [, head = '', unit = '', digit = ''] = /^(.*)([百千万亿])([一二三四五六七八九])$/.exec(numeral) ?? []
  const below = { 百: '十', 千: '百', 万: '千', 亿: '千万' }[unit]
  return below ? head + unit + digit + below : numeral
}
