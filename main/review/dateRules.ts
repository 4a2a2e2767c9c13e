// Dates that no calendar has, and periods that end before they begin.

import { chineseNumeralToNumber } from '../../shared/base/chineseNumerals'
import { daysInMonth } from '../../shared/base/dates'
import type { ContractClause } from '../../shared/review/contract'
import { type ContractRuleResult, excerpt, makeResult } from './ruleResult'

/** A date without a year has the year 0. */
type FoundDate = { text: string; start: number; end: number; year: number; month: number; day: number }

const NUMERAL = '(?:\\d{1,2}|[一二三四五六七八九十]{1,3})'
/** The second form may not be part of a longer number, nor the number of a contract: 合同编号：2025-15-02. */
const DATE = new RegExp(
  `(?:(\\d{4}|[〇○零一二三四五六七八九]{4}) ?年 ?)?(?<!\\d)(${NUMERAL}) ?月 ?(${NUMERAL}) ?日|` +
    '(?<![\\w/.-]|(?:[号码]|No\\.?) ?[：:]? ?)(\\d{4})[-/.](\\d{1,2})[-/.](\\d{1,2})(?![\\w/-]|\\.\\d| ?号)',
  'gi',
)
/** 上午9时30分, 24:00. */
const CLOCK =
  /(?:上午|下午|中午|晚上?)? ?(?:\d{1,2}|[零一二三四五六七八九十]{1,3}) ?(?:[：:]\d{2}|[时点])(?: ?\d{1,2}分|整|半)?/g
/** 自2025年3月1日起至2026年2月28日止. Two dates of a clause without such a word are no period. */
const PERIOD = /^\s*(?:[（(][^（）()]{0,12}[）)])?\s*(?:起|开始)?\s*[，,]?\s*(?:至|到|[-—–－―~～]{1,2})\s*$/
const LONGEST_JOINT = 30

export function checkDates(clause: ContractClause): ContractRuleResult[] {
  const dates = findDates(clause.text)
  const impossible = dates
    .filter((date) => !isRealDate(date))
    .map((date) =>
      makeResult(clause, {
        key: 'date',
        severity: 'high',
        title: '日期不存在',
        analysis: `「${date.text}」不是一个真实存在的日期，请核对后更正。`,
        originalText: excerpt(clause.text, date.start, date.text.length),
      }),
    )
  return [...impossible, ...findReversedPeriods(clause, dates)]
}

function findDates(text: string): FoundDate[] {
  return [...text.matchAll(DATE)].map((match) => {
    const [year = 0, month = 0, day = 0] = match[4] ? match.slice(4).map(Number) : match.slice(1, 4).map(readNumeral)
    return { text: match[0], start: match.index, end: match.index + match[0].length, year, month, day }
  })
}

/** 二〇二五 is read digit by digit. */
function readNumeral(text = '0'): number {
  if (text.length < 4) return chineseNumeralToNumber(text) ?? 0
  return Number([...text].map((digit) => (/\d/.test(digit) ? digit : (chineseNumeralToNumber(digit) ?? 0))).join(''))
}

function findReversedPeriods(clause: ContractClause, dates: FoundDate[]): ContractRuleResult[] {
  return dates.flatMap((start, index) => {
    const end = dates[index + 1]
    if (!end?.year || !start.year || end.start - start.end > LONGEST_JOINT) return []
    const isPeriod = PERIOD.test(clause.text.slice(start.end, end.start).replace(CLOCK, ''))
    if (!isPeriod || !isRealDate(start) || !isRealDate(end) || dayNumber(end) >= dayNumber(start)) return []
    return makeResult(clause, {
      key: 'date',
      severity: 'high',
      title: '起止日期颠倒',
      analysis: `结束日期「${end.text}」早于开始日期「${start.text}」，该期限约定无法执行。`,
      originalText: excerpt(clause.text, start.start, start.text.length),
    })
  })
}

const LEAP_YEAR = 2000

function isRealDate({ year, month, day }: FoundDate): boolean {
  return month >= 1 && month <= 12 && day >= 1 && day <= daysInMonth(year || LEAP_YEAR, month)
}

/** For comparison alone. */
function dayNumber({ year, month, day }: FoundDate): number {
  return (year * 100 + month) * 100 + day
}
