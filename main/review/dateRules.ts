// Dates that no calendar has, periods that end before they begin, and those that last longer than it says.

import { daysInMonth } from '../../shared/base/dates'
import { readNumber } from '../../shared/base/numbers'
import type { ContractClause } from '../../shared/review/contract'
import { type ContractRuleResult, excerpt, makeResult } from './ruleResult'

/** A date without a year has the year 0. */
type FoundDate = { text: string; start: number; end: number; year: number; month: number; day: number }

const NUMERAL = '(?:\\d{1,2}|[一二三四五六七八九十]{1,3})'
/** Forms are filled in between blanks: __2024__年. */
const AIR = '[ _]{0,6}'
/** The second form may not be part of a longer number, nor the number of a contract: 合同编号：2025-15-02. */
const DATE = new RegExp(
  `(?:(\\d{4}|[〇○零一二三四五六七八九]{4})${AIR}年${AIR})?(?<!\\d)(${NUMERAL})${AIR}月${AIR}(${NUMERAL})${AIR}日|` +
    '(?<![\\w/.-]|(?:[号码]|No\\.?) ?[：:]? ?)((?:19|20)\\d{2})[-/.](\\d{1,2})[-/.](\\d{1,2})(?![\\w/-]|\\.\\d| ?号)',
  'gi',
)
/** 上午9时30分, 24:00. */
const CLOCK =
  /(?:上午|下午|中午|晚上?)? ?(?:\d{1,2}|[零一二三四五六七八九十]{1,3}) ?(?:[：:]\d{2}|[时点])(?: ?\d{1,2}分|整|半)?/g
/** 自2025年3月1日起至2026年2月28日止. Two dates of a clause without such a word are no period. */
const PERIOD = /^[\s_]*(?:[（(][^（）()]{0,12}[）)])?\s*(?:起|开始)?\s*[，,]?\s*(?:至|到|[-—–－―~～]{1,2})[\s_]*$/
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
  return [...impossible, ...checkPeriods(clause, dates)]
}

function findDates(text: string): FoundDate[] {
  return [...text.matchAll(DATE)].map((match) => {
    const [year = 0, month = 0, day = 0] = match[4]
      ? match.slice(4).map(Number)
      : match.slice(1, 4).map((part = '0') => readNumber(part))
    return { text: match[0], start: match.index, end: match.index + match[0].length, year, month, day }
  })
}

function checkPeriods(clause: ContractClause, dates: FoundDate[]): ContractRuleResult[] {
  return dates.flatMap((start, index) => {
    const end = dates[index + 1]
    if (!end?.year || !start.year || end.start - start.end > LONGEST_JOINT) return []
    const isPeriod = PERIOD.test(clause.text.slice(start.end, end.start).replace(CLOCK, ''))
    if (!isPeriod || !isRealDate(start) || !isRealDate(end)) return []
    const originalText = excerpt(clause.text, start.start, start.text.length)
    if (dayNumber(end) < dayNumber(start)) {
      const analysis = `结束日期「${end.text}」早于开始日期「${start.text}」，该期限约定无法执行。`
      return makeResult(clause, { key: 'date', severity: 'high', title: '起止日期颠倒', analysis, originalText })
    }
    const length = findStatedLength(clause.text, start, end)
    if (!length || isAsLong(length, start, end)) return []
    const analysis = `「${start.text}」至「${end.text}」与写明的「${length.text}」对不上。请核对后统一。`
    return makeResult(clause, { key: 'date', severity: 'medium', title: '起止日期与期限不符', analysis, originalText })
  })
}

type Length = { text: string; count: number; unit: string }

const LENGTH = '((\\d{1,4}|[一二三四五六七八九十两]{1,3})[ _]*(年|个月|日历天|天))'
/** 期限三年，自 … and … 止，共36个月. A length farther away may be that of something else. */
const LENGTH_BEFORE = new RegExp(
  `(?:期限?|共计?)[^，。；\\n\\d一二三四五六七八九十两]{0,8}${LENGTH}[ _，,、（(：:即从自由]*$`,
)
const LENGTH_BEHIND = new RegExp(`^[ _止，,（(]*(?:[一-龥]?期限?|共计?|合计|总计|为期|即)[ _为共：:]*${LENGTH}`)
/** Behind such a period stands the length of the whole: 免租期自 … 至 … ，租期五年. */
const WITHIN_ANOTHER = /(?:免租|装修|试用)期/

function findStatedLength(text: string, start: FoundDate, end: FoundDate): Length | null {
  const before = text.slice(Math.max(0, start.start - LONGEST_JOINT), start.start)
  const behind = text.slice(end.end, end.end + LONGEST_JOINT).replace(CLOCK, '')
  const length = LENGTH_BEFORE.exec(before) ?? (WITHIN_ANOTHER.test(before) ? null : LENGTH_BEHIND.exec(behind))
  const [, stated = '', count = '', unit = ''] = length ?? []
  return stated ? { text: stated, count: readNumber(count), unit } : null
}

const DAY_MS = 86_400_000
/** 期限一年 from the 15th to the end of a month is usual. */
const MONTH_SLACK = 16

/** Whether the last day is counted or not. */
function isAsLong({ count, unit }: Length, start: FoundDate, end: FoundDate): boolean {
  const days = (Date.UTC(end.year, end.month - 1, end.day) - Date.UTC(start.year, start.month - 1, start.day)) / DAY_MS
  if (unit.endsWith('天')) return days === count || days + 1 === count
  const months = unit === '年' ? count * 12 : count
  const stated =
    Date.UTC(start.year, start.month - 1 + months, start.day) - Date.UTC(start.year, start.month - 1, start.day)
  return Math.abs(days - stated / DAY_MS) < MONTH_SLACK
}

const LEAP_YEAR = 2000

function isRealDate({ year, month, day }: FoundDate): boolean {
  return month >= 1 && month <= 12 && day >= 1 && day <= daysInMonth(year || LEAP_YEAR, month)
}

/** For comparison alone. */
function dayNumber({ year, month, day }: FoundDate): number {
  return (year * 100 + month) * 100 + day
}
