// Dates that no calendar has, and periods that end before they begin.

import { daysInMonth } from '../../shared/base/dates'
import type { ContractClause } from '../../shared/review/contract'
import { type ContractRuleResult, excerpt, makeResult } from './ruleResult'

type FoundDate = { text: string; start: number; end: number; year: number; month: number; day: number }

/** The second form may not be part of a longer number, such as that of a contract. */
const DATE =
  /(\d{4})\s*年\s*(\d{1,2})\s*月\s*(\d{1,2})\s*日|(?<![\w/-])(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?![\w/-]|\s*号)/g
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

export function findDates(text: string): FoundDate[] {
  return [...text.matchAll(DATE)].map((match) => {
    const [year = 0, month = 0, day = 0] = match.slice(1).filter(Boolean).map(Number)
    return { text: match[0], start: match.index, end: match.index + match[0].length, year, month, day }
  })
}

function findReversedPeriods(clause: ContractClause, dates: FoundDate[]): ContractRuleResult[] {
  return dates.flatMap((start, index) => {
    const end = dates[index + 1]
    if (!end || end.start - start.end > LONGEST_JOINT) return []
    const isPeriod = PERIOD.test(clause.text.slice(start.end, end.start))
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

function isRealDate({ year, month, day }: FoundDate): boolean {
  return month >= 1 && month <= 12 && day >= 1 && day <= daysInMonth(year, month)
}

/** For comparison alone. */
function dayNumber({ year, month, day }: FoundDate): number {
  return (year * 100 + month) * 100 + day
}
