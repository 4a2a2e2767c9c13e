// Calendar dates as texts "YYYY-MM-DD".

/** The calendar date that a clock on the user's wall shows at this moment. */
export function localDateString(moment: Date | number): string {
  const date = new Date(moment)
  const year = String(date.getFullYear()).padStart(4, '0')
  const month = String(date.getMonth() + 1).padStart(2, '0')
  const day = String(date.getDate()).padStart(2, '0')
  return `${year}-${month}-${day}`
}

/** The same with the time of day: "2026-03-05 14:30". */
export function localTimeString(moment: Date | number): string {
  const date = new Date(moment)
  const [hours, minutes] = [date.getHours(), date.getMinutes()].map((part) => String(part).padStart(2, '0'))
  return `${localDateString(date)} ${hours}:${minutes}`
}

/** True for a text "YYYY-MM-DD" that names a day of the calendar. */
export function isValidIsoDate(value: unknown): value is string {
  if (typeof value !== 'string' || !/^\d{4}-\d{2}-\d{2}$/.test(value)) return false
  const [year, month, day] = splitDate(value)
  return month >= 1 && month <= 12 && day >= 1 && day <= daysInMonth(year, month)
}

/** From Sunday on. */
export const WEEKDAYS = ['周日', '周一', '周二', '周三', '周四', '周五', '周六']

/** Of a text "YYYY-MM-DD". */
export function weekdayOf(date: string): string {
  return WEEKDAYS[new Date(`${date}T00:00:00Z`).getUTCDay()] ?? ''
}

/** For a text "YYYY-MM-DD". */
export function splitDate(date: string): [year: number, month: number, day: number] {
  return [Number(date.slice(0, 4)), Number(date.slice(5, 7)), Number(date.slice(8, 10))]
}

/** `month` counts from 1. */
export function daysInMonth(year: number, month: number): number {
  return new Date(Date.UTC(year, month, 0)).getUTCDate()
}
