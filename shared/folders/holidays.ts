// Which days are rest days. The fixed holidays and the weekends are known for every year; the lunar holidays and the
// weekends turned into working days only for a year whose arrangement has been verified.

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

/** Undefined for weekends and for days off that only a yearly notice gives. */
export function solarHolidayLabel(date: string): string | undefined {
  return SOLAR_HOLIDAYS[date.slice(5)]
}

function isWeekend(date: string): boolean {
  const weekday = new Date(`${date}T00:00:00Z`).getUTCDay()
  return weekday === 0 || weekday === 6
}
