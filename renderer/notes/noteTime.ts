import { formatLocalTime } from '../ui/localTime'

/** Month, day and time; with the year unless it is this one. Empty for a text that is no time. */
export function formatNoteTime(timestamp: string): string {
  const time = formatLocalTime(timestamp)
  return time.startsWith(`${new Date().getFullYear()}-`) ? time.slice(5) : time
}
