// The open deadlines and the hearings of all cases, for whatever speaks of what is due.

import type { Database } from 'better-sqlite3'
import { localDateString } from '../../shared/base/dates'
import { addDays, daysUntil, firstWorkingDay } from '../../shared/folders/deadlines'
import { DEADLINE_REMINDER_DAYS } from '../../shared/folders/deadlineTypes'
import type { UpcomingEvent } from '../../shared/folders/folders'
import { isUsuallyOff } from '../../shared/folders/holidays'
import { EVENT_COLUMNS, type EventRow, eventReader } from './eventRows'

type DueDatesQuery = {
  /** The present local day unless given. */
  today?: string
  /** However far ahead when left out. */
  withinDays?: number
  /** Of all cases when left out. */
  folderId?: string | null
  /** Nobody closes a hearing: those held before this day are left out. Today when left out. */
  hearingsSince?: string
}

/** By date. The overdue are among them, however old: `pickUrgent` chooses where not all can be shown. */
export function upcomingDeadlines(db: Database, query: DueDatesQuery = {}): UpcomingEvent[] {
  const { today = localDateString(Date.now()), withinDays, folderId = null, hearingsSince = today } = query
  const toEvent = eventReader(db, today)
  return db
    .prepare<[object], EventRow & { folderName: string }>(
      `SELECT ${EVENT_COLUMNS}, folders.name AS folderName
      FROM folder_events JOIN folders ON folders.id = folder_id
      WHERE status <> 'done' AND date <= @horizon AND (@folderId IS NULL OR folder_id = @folderId)
        AND (kind = 'deadline' OR (anchor_type = 'hearing' AND date >= @hearingsSince))
      ORDER BY date, folders.name, folder_events.rowid`,
    )
    .all({ folderId, hearingsSince, horizon: withinDays === undefined ? '9999-12-31' : addDays(today, withinDays) })
    .map((row) => ({ ...toEvent(row), folderId: row.folderId, folderName: row.folderName }))
}

/** What to remind of today: whatever has a reminder day after `since`, up to today, and all that is overdue. On the eve of days
 *  off also what ends before anybody works again, or on that day. */
export function dueReminders(db: Database, today: string, since = addDays(today, -1)): UpcomingEvent[] {
  const tomorrow = addDays(today, 1)
  const nextWork = isUsuallyOff(today) ? tomorrow : firstWorkingDay(tomorrow, isUsuallyOff)
  const isEve = nextWork !== tomorrow
  const withinDays = Math.max(...DEADLINE_REMINDER_DAYS, daysUntil(nextWork, today))
  return upcomingDeadlines(db, { today, withinDays }).filter(
    ({ date, remindAt, daysLeft }) =>
      daysLeft < 0 || (isEve && date <= nextWork) || remindAt.some((day) => since < day && day <= today),
  )
}
