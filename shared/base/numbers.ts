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

/** What is counted: a small number before it is its own, as in 20万三个月. But 一万二月薪 is a wage. */
export const COUNTED =
  '\\s?(?:[年月日](?![薪租息供])|人(?!民币)|[天号周季个次期笔份名位家套台辆张件处审方成分倍折岁点时度%％‰]|星期|礼拜|小时)'
/** Behind 百 or more, the numeral that begins the next word: 20万一直没还, 12万两年, 3.5万5天内, 20万2026年还. In 20万五, 3万5 and
 *  一万二 it belongs to the sum. */
const NEXT_WORD =
  '(?<=[百千万亿佰仟][^\\S\\n]?)(?:' +
  `两(?!${UNIT_WORD})|一(?=[一-龥])(?![元圆块的多左]|${UNIT_WORD})|[一二两三四五六七八九]{2}|` +
  `(?:[二三四五六七八九]|\\d{1,2}(?:\\.\\d+)?)${COUNTED}|\\d{4}\\s?[年./-]|` +
  `(?<=[千万亿仟][^\\S\\n]?)[一二三四五六七八九]?十[一二三四五六七八九]?${COUNTED})`
/** 20万千万别借 and 20万百分之五: behind a larger unit a smaller one has its digit before it. */
const NEXT_UNIT = `(?:(?<![千万亿仟][^\\S\\n]?)[十百千拾佰仟]|(?<!万[^\\S\\n]?)万|亿)`

/** A whole number as a pattern: the end of one, such as the 000 of 1, 250, 000, is none. */
export const NUMBER =
  `(?:(?:(?<!\\d|\\d[.,，'’]|\\d[,，] (?=\\d{3}(?!\\d))|${UNIT_WORD}零?)|(?=${NEXT_WORD}))${FIGURES}|` +
  `(?:(?<!\\d|${DIGIT_WORD}|${UNIT_WORD})|(?=${NEXT_WORD}))(?:${DIGIT_WORD}+|(?<![几数])(?=[十拾])))` +
  `(?:[^\\S\\n]?${NEXT_UNIT}(?!${NEXT_WORD})(?:零?${FIGURES}|${DIGIT_WORD}+)?|[^\\S\\n]?${NEXT_UNIT}(?=${NEXT_WORD}))*`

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
