// The present week, for whatever speaks of this week: the assistant's tools and the weekly routine.

import { localDateString } from '../base/dates'
import { addDays } from '../folders/deadlines'

/** From Monday to Sunday, by the local calendar. */
export function agentWeekRange(now: Date): { today: string; start: string; end: string } {
  const today = localDateString(now)
  const start = addDays(today, -((now.getDay() + 6) % 7))
  return { today, start, end: addDays(start, 6) }
}
