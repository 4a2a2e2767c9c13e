import { formatLocalTime, omitThisYear } from '../ui/localTime'

/** Month, day and time; with the year unless it is this one. Empty for a text that is no time. */
export function formatNoteTime(timestamp: string): string {
  return omitThisYear(formatLocalTime(timestamp))
}
