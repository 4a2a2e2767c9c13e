/** Month, day and time; with the year unless it is this one. Empty for a text that is no time. */
export function formatNoteTime(timestamp: string): string {
  const time = new Date(timestamp)
  if (Number.isNaN(time.getTime())) return ''
  const [month, day, hour, minute] = [time.getMonth() + 1, time.getDate(), time.getHours(), time.getMinutes()].map(
    (part) => String(part).padStart(2, '0'),
  )
  const year = time.getFullYear() === new Date().getFullYear() ? '' : `${String(time.getFullYear()).padStart(4, '0')}-`
  return `${year}${month}-${day} ${hour}:${minute}`
}
