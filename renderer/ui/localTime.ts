// Moments, such as the time of a change, on the user's own clock. A calendar date is a text "YYYY-MM-DD" and stays as
// it is.

import { localDateString, localTimeString } from '../../shared/base/dates'

/** "2026-03-05 14:30"; empty for a time that can't be read. */
export function formatLocalTime(timestamp: string): string {
  const moment = new Date(timestamp)
  return Number.isNaN(moment.getTime()) ? '' : localTimeString(moment)
}

/** "2026-03-05"; empty for a time that can't be read. */
export function formatLocalDate(timestamp: string): string {
  return formatLocalTime(timestamp).slice(0, 10)
}

/** Of a date or a time: month and day suffice where the year is this one. */
export function omitThisYear(date: string): string {
  return date.startsWith(today().slice(0, 5)) ? date.slice(5) : date
}

export function today(): string {
  return localDateString(Date.now())
}
