// Numbers as people write them: 1,250.50, 二十万, 20万3千5, 壹佰贰拾, 二〇二六. All are read here, whatever they count.

/** Chinese keyboards write 50，000. But 100，200 are two numbers, and at the beginning of a line or clause 1，200 is the first
 *  point of a list. */
const GROUPS =
  '\\d{1,3}(?:,\\d{3})+|\\d{2}(?:，\\d{3})+|\\d{3}(?:，\\d{3})*，000|' +
  '\\d(?:，\\d{3}){2,}|(?<!(?:^|[\\n；;。])[ \\t]?)\\d，\\d{3}'
/** The beginning of a number that is grouped otherwise is none. */
const FIGURES = `(?:${GROUPS}|\\d+)(?!\\d|[,，'’] ?\\d{3}(?!\\d))(?:\\.\\d+)?`
export const DIGIT_WORD = '[〇零○一二两三四五六七八九壹贰叁肆伍陆柒捌玖]'
export const UNIT_WORD = '[十百千万亿拾佰仟]'

/** A whole number as a pattern: the end of one, such as the 000 of 1, 250, 000, is none. */
export const NUMBER =
  `(?:(?<!\\d|\\d[.,，'’]|\\d[,，] (?=\\d{3}(?!\\d))|${UNIT_WORD}零?)${FIGURES}|(?<!\\d|${DIGIT_WORD}|${UNIT_WORD})(?:${DIGIT_WORD}+|(?<![几数])(?=[十拾])))` +
  `(?:[^\\S\\n]?${UNIT_WORD}(?:零?${FIGURES}|${DIGIT_WORD}+)?)*`

/** NaN for what says no number, such as 三五万. */
export function readNumber(written: string): number {
  const [whole = '', decimals] = written.split('点')
  if (decimals) return Number(`${readNumber(whole)}.${spellDigits(decimals)}`)
  let [total, section, last, unit] = [0, 0, Number.NaN, 1]
  let isCut = false
  for (const [part] of written.replace(/[,， ]/g, '').matchAll(PARTS)) {
    const value = UNIT_VALUES.get(part)
    if (value === undefined) {
      last = Number(spellDigits(part))
      // People leave out the last unit: 三万五 is 35,000.
      isCut = part.length === 1 && last > 0
      continue
    }
    // 三五万 is anything from three to five.
    if (last > 9 && !/\d/.test(written)) return Number.NaN
    if (value < 1e4) section += (last || 1) * value
    else if (value === 1e4) total += (section + (last || 0)) * value
    else total = (total + section + (last || 0)) * value
    if (value >= 1e4) section = 0
    last = 0
    unit = value
  }
  const rest = isCut && unit > 10 ? (last * unit) / 10 : last
  return Number((total + section + rest).toPrecision(15))
}

/** The first number of the text in figures, to two decimals; NaN without one. It reads figures alone: 20万 is 20. */
export function parseAmount(value: string): number {
  const [number = 'NaN'] = /(?:\d{1,3}(?:,\d{3})+|\d+)(?:\.\d{1,2})?/.exec(value.replace(/\s/g, '')) ?? []
  return Number(number.replaceAll(',', ''))
}

/** All digits, without exponent or separators. */
export function formatNumber(value: number): string {
  // The first is sixty times as fast.
  return Math.abs(value) < 1e21 ? String(value) : value.toLocaleString('en-US', { useGrouping: false })
}

const PARTS = new RegExp(`[\\d.]+|${DIGIT_WORD}+|${UNIT_WORD}`, 'g')
const UNIT_VALUES = new Map(
  Array.from('十百千万亿拾佰仟', (unit, index) => [unit, [10, 100, 1e3, 1e4, 1e8][index % 5] ?? 0]),
)

/** 二〇二六 has a digit for each place. */
function spellDigits(words: string): string {
  return words.replace(/[^\d.]/g, (word) => String('○一二三四五六七八九〇壹贰叁肆伍陆柒捌玖零 两'.indexOf(word) % 10))
}
