// Which days are rest days. The fixed holidays and the weekends are known for every year; what the yearly notice adds, and
// the weekends that it turns into working days, only for a year whose arrangement has been verified.

import { HOLIDAY_ARRANGEMENTS } from './holidayArrangements'

const SOLAR_HOLIDAYS: Partial<Record<string, string>> = {
  '01-01': '元旦',
  '05-01': '劳动节',
  '05-02': '劳动节',
  '10-01': '国庆节',
  '10-02': '国庆节',
  '10-03': '国庆节',
}

const verifiedArrangements = new Map(
  HOLIDAY_ARRANGEMENTS.filter((arrangement) => arrangement.verified).map((arrangement) => [
    arrangement.year,
    arrangement,
  ]),
)

export function hasVerifiedCalendar(year: number): boolean {
  return verifiedArrangements.has(year)
}

export function verifiedYears(): number[] {
  return [...verifiedArrangements.keys()].sort((a, b) => a - b)
}

/** Complete only for a verified year: ask `hasVerifiedCalendar` before you move a deadline on this answer. */
export function isRestDay(date: string): boolean {
  const arrangement = verifiedArrangements.get(Number(date.slice(0, 4)))
  if (arrangement?.holidays.includes(date)) return true
  if (arrangement?.workdays.includes(date)) return false
  return solarHolidayLabel(date) !== undefined || isWeekend(date)
}

/** Whether the day may be a rest day, as far as can be told without the notice of its year: the days off that follow the old
 *  calendar count too. Never move a deadline on this answer. */
export function mayBeRestDay(date: string): boolean {
  const year = Number(date.slice(0, 4))
  return isRestDay(date) || (!hasVerifiedCalendar(year) && LUNAR_HOLIDAYS[year]?.includes(date.slice(5)) === true)
}

/** Whether the day may be off in truth: the yearly notices make the three long holidays longer than the law does. */
export function isUsuallyOff(date: string): boolean {
  const year = Number(date.slice(0, 4))
  if (mayBeRestDay(date) || hasVerifiedCalendar(year)) return mayBeRestDay(date)
  const newYearsEve = LUNAR_HOLIDAYS[year]?.slice(0, 5)
  const longHolidays = { '05-01': 5, '10-01': 8, ...(newYearsEve && { [newYearsEve]: 8 }) }
  return Object.entries(longHolidays).some(([first, length]) => {
    const days = (Date.parse(date) - Date.parse(`${date.slice(0, 4)}-${first}`)) / 86_400_000
    return days >= 0 && days < length
  })
}

/** Whether nobody has to work on the day, whatever the notice of its year will say: the weekends around a holiday may be turned into
 *  working days, most of them around the long ones. */
export function isSurelyOff(date: string): boolean {
  const year = Number(date.slice(0, 4))
  if (hasVerifiedCalendar(year) || !isWeekend(date)) return mayBeRestDay(date)
  const lunar = LUNAR_HOLIDAYS[year]?.split(' ') ?? []
  const isNear = (maxDays: number) => (holiday: string) =>
    Math.abs(Date.parse(date) - Date.parse(`${date.slice(0, 4)}-${holiday}`)) <= maxDays * 86_400_000
  const holidays = [...Object.keys(SOLAR_HOLIDAYS), ...lunar]
  const longOnes = ['05-01', '10-01', ...lunar.slice(0, 1)]
  return holidays.includes(date.slice(5)) || !(holidays.some(isNear(4)) || longOnes.some(isNear(14)))
}

/** 除夕 to 正月初三, 清明, 端午 and 中秋. */
const LUNAR_HOLIDAYS: Partial<Record<number, string>> = {
  2026: '02-16 02-17 02-18 02-19 04-05 06-19 09-25',
  2027: '02-05 02-06 02-07 02-08 04-05 06-09 09-15',
  2028: '01-25 01-26 01-27 01-28 04-04 05-28 10-03',
  2029: '02-12 02-13 02-14 02-15 04-04 06-16 09-22',
  2030: '02-02 02-03 02-04 02-05 04-05 06-05 09-12',
  2031: '01-22 01-23 01-24 01-25 04-05 06-24 10-01',
  2032: '02-10 02-11 02-12 02-13 04-04 06-12 09-19',
  2033: '01-30 01-31 02-01 02-02 04-04 06-01 09-08',
  2034: '02-18 02-19 02-20 02-21 04-05 06-20 09-27',
  2035: '02-07 02-08 02-09 02-10 04-05 06-10 09-16',
}

/** Undefined for weekends and for days off that only a yearly notice gives. */
export function solarHolidayLabel(date: string): string | undefined {
  return SOLAR_HOLIDAYS[date.slice(5)]
}

function isWeekend(date: string): boolean {
  const weekday = new Date(`${date}T00:00:00Z`).getUTCDay()
  return weekday === 0 || weekday === 6
}
