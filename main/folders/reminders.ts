// Reminds the lawyer of deadlines by system notifications: on each reminder date, and every day once one is overdue,
// until it is marked done. No deadline is shown twice on one day, restarts of the program included.

import { localDateString } from '../../shared/base/dates'
import { deadlineDaysLabel } from '../../shared/folders/deadlines'
import type { UpcomingEvent } from '../../shared/folders/folders'
import { pushEventToAll } from '../base/appWindows'
import { getDatabase } from '../base/database'
import { showNotification } from '../base/notify'
import { getPreferences, setPreferences } from '../base/preferences'
import { dueReminders } from './events'

const FIRST_SWEEP_DELAY_MS = 8000
const SWEEP_INTERVAL_MS = 3_600_000
const MAX_SENT_RECORDS = 500
export const REMINDER_SENT_PREF_KEY = 'deadlineRemindersSent'
const MAX_INDIVIDUAL_NOTIFICATIONS = 3

type ReminderPlan = {
  deadline: UpcomingEvent
  title: string
  body: string
  /** Names the deadline and the day: what was shown under it today isn't shown again. */
  sentKey: string
}

/** While the program is locked, a notification names neither case nor client. */
export function startDeadlineReminders(isLocked: () => boolean): void {
  const sweep = () => sweepReminders(isLocked)
  // Neither timer keeps the program from ending.
  setTimeout(sweep, FIRST_SWEEP_DELAY_MS).unref()
  setInterval(sweep, SWEEP_INTERVAL_MS).unref()
}

/** The reminders to show today, the most urgent first. */
export function planReminders(options: { deadlines: UpcomingEvent[]; sent: string[]; today?: string }): ReminderPlan[] {
  const { deadlines, sent, today = localDateString(Date.now()) } = options
  const alreadySent = new Set(sent)
  return deadlines
    .filter(({ status, daysLeft, remindAt }) => status === 'open' && (daysLeft < 0 || remindAt.includes(today)))
    .map((deadline) => ({ deadline, ...wordReminder(deadline), sentKey: `${deadline.id}@${today}` }))
    .filter(({ sentKey }) => !alreadySent.has(sentKey))
    .sort((a, b) => a.deadline.daysLeft - b.deadline.daysLeft)
}

/** The newest keys stay. */
export function mergeSentRecords(previous: string[], added: string[]): string[] {
  return [...previous, ...added].slice(-MAX_SENT_RECORDS)
}

/** One notification in place of many. */
export function summarizeReminders(plans: ReminderPlan[]): { title: string; body: string } {
  const overdue = plans.filter(({ deadline }) => deadline.daysLeft < 0).length
  const dueToday = plans.filter(({ deadline }) => deadline.daysLeft === 0).length
  const later = plans.length - overdue - dueToday
  const parts = [
    overdue > 0 && `${overdue} 条已过期`,
    dueToday > 0 && `${dueToday} 条今天届满`,
    later > 0 && `${later} 条即将到期`,
  ]
  return { title: `${plans.length} 条期限需要处理`, body: `${parts.filter(Boolean).join('，')}。点开看是哪些案件。` }
}

/** A failed sweep records nothing as shown, so that the next one tries again. */
function sweepReminders(isLocked: () => boolean): void {
  try {
    // Read once: at midnight the two would speak of different days.
    const today = localDateString(Date.now())
    const plans = planReminders({ deadlines: dueReminders(getDatabase(), today), sent: readSentRecords(), today })
    if (plans.length === 0) return
    showReminders(plans, isLocked())
    const sentKeys = plans.map(({ sentKey }) => sentKey)
    setPreferences({ [REMINDER_SENT_PREF_KEY]: mergeSentRecords(readSentRecords(), sentKeys) })
    pushEventToAll('onDataChanged')
  } catch (error) {
    console.error('Deadline reminder sweep failed:', error)
  }
}

/** A file edited by hand may hold anything here, and that must not silence the reminders. */
function readSentRecords(): string[] {
  const stored: unknown = getPreferences()[REMINDER_SENT_PREF_KEY]
  return Array.isArray(stored) ? stored : []
}

function showReminders(plans: ReminderPlan[], isLocked: boolean): void {
  const notifications = isLocked || plans.length > MAX_INDIVIDUAL_NOTIFICATIONS ? [summarizeReminders(plans)] : plans
  for (const { title, body } of notifications) showNotification({ title, body })
}

function wordReminder({ title, daysLeft, folderName, date, lawRef }: UpcomingEvent): { title: string; body: string } {
  return {
    title: `${title}·${deadlineDaysLabel(daysLeft)}`,
    body: `${folderName} · ${date} 届满${lawRef ? ` · 依据 ${lawRef}` : ''}`,
  }
}
