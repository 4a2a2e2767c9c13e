// Calendar dates as texts "YYYY-MM-DD".

/** The calendar date that a clock on the user's wall shows at this moment. */
export function localDateString(moment: Date | number): string {
  const date = new Date(moment)
  const year = String(date.getFullYear()).padStart(4, '0')
  const month = String(date.getMonth() + 1).padStart(2, '0')
  const day = String(date.getDate()).padStart(2, '0')
  return `${year}-${month}-${day}`
}
