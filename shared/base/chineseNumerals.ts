// Article numbers as Chinese statutes write them. There are two readers: citations in free text are read strictly and
// up to thousands, the headings of a statute up to ten thousands.

const DIGIT_CHARS = '零一二三四五六七八九'
const CHINESE_DIGITS = new Map([
  ...[...DIGIT_CHARS].map((char, value): [string, number] => [char, value]),
  ['〇', 0],
  ['两', 2],
])
const SMALL_UNITS = new Map([
  ['十', 10],
  ['百', 100],
  ['千', 1000],
])

/** 五七七 is 577, as figures are read out: null for a numeral with units, and for a single digit. */
function readDigitByDigit(value: string): number | null {
  const digits = [...value].map((char) => CHINESE_DIGITS.get(char))
  return digits.length > 1 && !digits.includes(undefined) ? Number(digits.join('')) : null
}

/** The number in a citation, written in Arabic or in Chinese digits; null when the text is no such number. */
export function chineseNumeralToNumber(value: string): number | null {
  if (/^[0-9]+$/.test(value)) return Number(value)
  const readOut = readDigitByDigit(value)
  if (readOut !== null) return readOut || null
  let sum = 0
  let digit = 0
  for (const char of value) {
    const unit = SMALL_UNITS.get(char)
    if (unit) {
      sum += (digit || 1) * unit
      digit = 0
    } else {
      const next = CHINESE_DIGITS.get(char)
      if (next === undefined) return null
      digit = next
    }
  }
  return sum + digit || null
}

/** The number of a statute's own 第…条. Throws when the text holds anything but numerals. */
export function chineseNumeralToInt(value: string): number {
  const readOut = readDigitByDigit(value)
  if (readOut !== null) return readOut
  let total = 0
  let section = 0
  let digit = 0
  for (const char of value) {
    const unit = SMALL_UNITS.get(char)
    const next = CHINESE_DIGITS.get(char)
    if (next !== undefined) {
      digit = next
    } else if (unit) {
      section += (digit || 1) * unit
      digit = 0
    } else if (char === '万') {
      total += (section + digit) * 10_000
      section = 0
      digit = 0
    } else {
      throw new Error(`Unsupported Chinese numeral: ${value}`)
    }
  }
  return total + section + digit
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
  const written = digits.map((digit, index) => (digit ? `${DIGIT_CHARS[digit]}${['千', '百', '十', ''][index]}` : '零'))
  const text = written
    .join('')
    .replace(/^零+|零+$/g, '')
    .replace(/零+/g, '零')
  return value < 20 ? text.replace('一十', '十') : text
}
