// Days that a text tells without writing their date, and those that follow from others: 8/27, 下周二, 月底, the end of a term.

import { isValidIsoDate } from '../../shared/base/dates'
import { NUMBER, readNumber } from '../../shared/base/numbers'
import { isNoDay } from '../../shared/documents/facts'

/** What a text tells in passing. All of it is read generously: a day that may follow is no invention. */
export type LooseDays = {
  /** As "MM-DD", without a year: 8月27早上, 元旦. */
  open: string[]
  near: NearDay[]
  /** In days: 一个礼拜 and 半个月. */
  spans: string[]
  /** 去年9月: nobody knows which. */
  hasOpenYear: boolean
}

/** A day that one finds from another: 下周二, 10号, and 昨天, which has neither number. */
type NearDay = { weekday?: number; monthDay?: number; isRepeated?: boolean }

export function readLooseDays(text: string): LooseDays {
  const spans = Array.from(text.matchAll(WEEKS), ([, weeks]) => (weeks ? `${readNumber(weeks) * 7}日` : '15日'))
  return { open: readOpenDays(text), near: readNearDays(text), spans, hasOpenYear: /[今去前明]年/.test(text) }
}

const OPEN_DAY =
  /(?<![\d./-]|\d年)(\d{1,2}|[一二三四五六七八九十]{1,2})\s*[月./-]\s*(\d{1,2}|[一二三四五六七八九十]{1,3})(?!\d)/g
const FEASTS: [RegExp, string][] = [
  [/元旦/, '01-01'],
  [/五一/, '05-01'],
  [/国庆|十一(?=[前后长假])/, '10-01'],
  [/年[底末]/, '12-31'],
]

/** 7月第三周（15日起） */
const PARTED_DAY = /(\d{1,2})月(?!\d)[^\d。；\n]{1,6}(\d{1,2})[日号](?!内)/g

function readOpenDays(text: string): string[] {
  const feasts = FEASTS.flatMap(([name, day]) => (name.test(text) ? day : []))
  return [...findOpenDays(text).map(({ day }) => day), ...feasts]
}

/** 12.18, 12/18 and 8月27早上, each as "MM-DD" with its place. Some are other numbers: 月租3.5. */
export function findOpenDays(text: string): { day: string; start: number; end: number }[] {
  const days = [...text.matchAll(OPEN_DAY)].filter(
    ({ 0: written, index }) => !isNoDay(written, text.slice(index + written.length, index + written.length + 3)),
  )
  return [...days, ...text.matchAll(PARTED_DAY)]
    .map(({ 0: written, 1: month = '', 2: date = '', index: start }) => {
      const day = [month, date].map((part) => String(readNumber(part)).padStart(2, '0')).join('-')
      return { day, start, end: start + written.length }
    })
    .filter(({ day }) => isValidIsoDate(`${LEAP_YEAR}-${day}`))
}

const LEAP_YEAR = 2024
const NEAR_DAY = new RegExp(
  `[昨今明前后当]天|[昨今当]晚|[次当]日|第二天|(?:周|星期|礼拜)([一二三四五六日天])|(${NUMBER})号|(月[底末])`,
  'g',
)
const LAST_OF_MONTH = 0

export function readNearDays(text: string): NearDay[] {
  const isRepeated = /每[^，。；\n]{0,3}[月季年]|[按分][月季期]/.test(text)
  return Array.from(text.matchAll(NEAR_DAY), ([, weekday, monthDay, monthEnd]) => {
    if (monthEnd) return { monthDay: LAST_OF_MONTH, isRepeated }
    if (weekday) return { weekday: '日一二三四五六'.indexOf(weekday.replace('天', '日')) }
    return monthDay ? { monthDay: readNumber(monthDay), isRepeated } : {}
  })
}

const WEEKS = new RegExp(`(${NUMBER})\\s*(?:周(?![岁年])|个?(?:星期|礼拜))|半个月`, 'g')

type Ways = {
  /** Of terms. */
  spans: readonly string[]
  near: readonly NearDay[]
  /** Something runs from the day on, as interest does from the one behind a term. */
  isBeginning: boolean
}

/** Whether one finds the day from one of the others: by what the texts tell in passing, or as the end of a term. Where both
 *  lack their year, it is one of these. */
export function followsFromDays(
  day: string,
  others: readonly string[],
  { spans, near, isBeginning }: Ways,
  years: readonly number[],
): boolean {
  return others.some((other) =>
    listYears(other, day, years).some((year) => {
      const [from, to] = [other, day].map((one) => Date.parse(hasYear(one) ? one : `${year}-${one}`))
      if (from === undefined || to === undefined) return false
      return (
        near.some((nearDay) => isNear(nearDay, from, to)) ||
        spans.some((span) => isEndOf(span, from, to, isBeginning) || isEndOf(span, to, from, isBeginning))
      )
    }),
  )
}

const DAY_MS = 86_400_000

/** In which a day without its year may lie. */
function listYears(other: string, day: string, years: readonly number[]): readonly number[] {
  const year = Number.parseInt(day, 10)
  if (hasYear(other)) return [Number.parseInt(other, 10)]
  // 1 January follows the end of another year.
  if (hasYear(day)) return [year, year - 1]
  const now = new Date().getFullYear()
  return years.length > 0 ? years : [now, now - 1, now - 2]
}

/** Of "YYYY-MM-DD" or "MM-DD". */
export function hasYear(day: string): boolean {
  return day.length > 5
}

function isNear({ weekday, monthDay, isRepeated }: NearDay, from: number, to: number): boolean {
  const distance = Math.abs(to - from) / DAY_MS
  if (weekday !== undefined) return distance < 14 && new Date(to).getUTCDay() === weekday
  if (monthDay === LAST_OF_MONTH) return (isRepeated || distance < 32) && new Date(to + DAY_MS).getUTCDate() === 1
  if (monthDay !== undefined) return (isRepeated || distance < 32) && new Date(to).getUTCDate() === monthDay
  return distance < 3
}

/** Or the day before, on which one had better act. A term that ends at a weekend goes on to Monday; who is told any other later day
 *  is late. */
function isEndOf(span: string, from: number, to: number, isBeginning: boolean): boolean {
  const end = addSpan(from, span)
  const daysLate = (to - end) / DAY_MS
  return [-1, 0, countRestDays(end), ...(isBeginning ? [1] : [])].includes(daysLate)
}

/** The Monday behind a last day "YYYY-MM-DD" that is a Saturday or Sunday; else the day itself. */
export function movePastWeekend(day: string): string {
  const end = Date.parse(day)
  return new Date(end + countRestDays(end) * DAY_MS).toISOString().slice(0, 10)
}

function countRestDays(end: number): number {
  return [1, 0, 0, 0, 0, 0, 2][new Date(end).getUTCDay()] ?? 0
}

/** NaN for what is no time. */
function addSpan(from: number, span: string): number {
  const count = Number.parseFloat(span)
  const day = new Date(from)
  if (span.endsWith('日')) return from + count * DAY_MS
  return /[年岁月]$/.test(span)
    ? day.setUTCMonth(day.getUTCMonth() + count * (span.endsWith('月') ? 1 : 12))
    : Number.NaN
}
