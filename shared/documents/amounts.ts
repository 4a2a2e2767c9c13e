// Sums of money written in figures.

const GROUPED_OR_PLAIN = '(?:\\d{1,3}(?:,\\d{3})+|\\d+)'
const NUMBER = `${GROUPED_OR_PLAIN}(?:\\.\\d{1,2})?`
/** Before 万 and 亿 all decimals count: 12.3456万. */
const LONG_NUMBER = `${GROUPED_OR_PLAIN}(?:\\.\\d+)?`

/** A sum and the blanks behind it as a pattern: 300, 2万3000, 1.5亿. Its groups are the number before 亿, the one before
 *  万, and the rest. */
export const SUM =
  `(?=\\d)(?:(${LONG_NUMBER})\\s*亿\\s*(?:零\\s*)?)?(?:(${LONG_NUMBER})\\s*万\\s*(?:零\\s*)?)?` + `(?:(${NUMBER})\\s*)?`

/** The first number of the text, to two decimals; NaN without one. It reads figures alone: 20万 is 20. */
export function parseAmount(value: string): number {
  const [number] = new RegExp(NUMBER).exec(value.replace(/\s/g, '')) ?? []
  return number === undefined ? Number.NaN : readNumber(number)
}

/** The first sum of the text, with 万 and 亿 counted; NaN without one. */
export function parseSum(value: string): number {
  const match = new RegExp(SUM).exec(value)
  if (!match) return Number.NaN
  const [, hundredMillions, tenThousands, rest] = match
  const sum = readNumber(hundredMillions) * 1e8 + readNumber(tenThousands) * 1e4 + readNumber(rest)
  return Math.round(sum * 100) / 100
}

/** All digits, without exponent or separators. */
export function formatNumber(value: number): string {
  return value.toLocaleString('en-US', { useGrouping: false, maximumFractionDigits: 20 })
}

function readNumber(text = '0'): number {
  return Number(text.replaceAll(',', ''))
}
