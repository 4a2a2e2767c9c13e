// Dates and large sums of English contracts and letters, written so that whoever looks for facts finds them.

const MONTHS = ['January', 'February', 'March', 'April', 'May', 'June', 'July', 'August', 'September', 'October']
  .concat('November', 'December')
  .map((name) => ({ name, short: name.slice(0, 3) }))
/** In capitals too. Without them may is a verb. */
const MONTH = `(${MONTHS.flatMap(({ name, short }) => [name, name.toUpperCase(), short, short.toUpperCase()]).join('|')})`
const DAY = '(\\d{1,2})(?:st|nd|rd|th)?'
const YEAR = '(?:,?\\s+(\\d{4}))?(?!\\d)'
const DAY_FIRST = new RegExp(`(?<!\\d)${DAY}(?: day)?(?: of)?[\\s-]+${MONTH}\\b\\.?${YEAR}`, 'g')
const MONTH_FIRST = new RegExp(`\\b${MONTH}\\b\\.?\\s+${DAY}${YEAR}`, 'g')

const LARGE = new Map([
  ['thousand', 1e3],
  ['million', 1e6],
  ['billion', 1e9],
])
const LARGE_NUMBER = new RegExp(`(\\d+(?:\\.\\d+)?)\\s+(${[...LARGE.keys()].join('|')})\\b`, 'gi')

/** March 1, 2025 is 2025年3月1日, 18 Dec is 12月18日, and 1.2 million is 1200000. */
export function readEnglish(text: string): string {
  return text
    .replace(DAY_FIRST, (_, day: string, month: string, year?: string) => writeDay(day, month, year))
    .replace(MONTH_FIRST, (_, month: string, day: string, year?: string) => writeDay(day, month, year))
    .replace(LARGE_NUMBER, (_, number: string, unit: string) =>
      String(Math.round(Number(number) * (LARGE.get(unit.toLowerCase()) ?? 1))),
    )
}

function writeDay(day: string, written: string, year?: string): string {
  const month = MONTHS.findIndex(({ short }) => short.toLowerCase() === written.slice(0, 3).toLowerCase()) + 1
  return `${year ? `${year}年` : ''}${month}月${day}日`
}
