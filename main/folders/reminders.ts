// Reminds the lawyer of deadlines and hearings by system notifications: on each reminder day, and every day once a deadline is
// overdue, until it is marked done. Nothing is shown twice on one day, restarts of the program included, and nothing to an
// empty office: what nobody could see comes when somebody is there again.

import { isValidIsoDate, localDateString } from '../../shared/base/dates'
import { addDays } from '../../shared/folders/deadlines'
import { describeRest, dueLabel, dueState, pickUrgent } from '../../shared/folders/dueState'
import type { UpcomingEvent } from '../../shared/folders/folders'
import { pushEventToAll } from '../base/appWindows'
import { getDatabase } from '../base/database'
import { showNotification } from '../base/notify'
import { getPreferences, setPreferences } from '../base/preferences'
import { whenSomebodyIsThere } from '../base/presence'
import { dueReminders } from './dueDates'
import { refreshAndCompare } from './refreshedDeadlines'

const FIRST_SWEEP_DELAY_MS = 8000
const SWEEP_INTERVAL_MS = 3_600_000
/** A computer that slept over its hour sweeps soon after it wakes. */
const CLOCK_CHECK_MS = 60_000
const MAX_SENT_RECORDS = 500
export const REMINDER_SENT_PREF_KEY = 'deadlineRemindersSent'
const MAX_INDIVIDUAL_NOTIFICATIONS = 3
/** In the one notification of many. What is overdue comes again every day and takes no place from what is told once. */
const MAX_NAMED = 5

type ReminderPlan = {
  deadline: UpcomingEvent
  title: string
  body: string
  /** Names the deadline and the day: what was shown under it today isn't shown again. */
  sentKey: string
}

type ReminderOptions = {
  /** While the program is locked, a notification names neither case nor client. */
  isLocked(): boolean
  /** Shows a page when the user clicks on a notification. */
  openPage(route: string): void
}

export function startDeadlineReminders(options: ReminderOptions): void {
  let sweptAt = Date.now()
  const sweep = () => sweepReminders(options)
  // Neither timer keeps the program from ending.
  setTimeout(() => {
    refreshStoredDeadlines(options)
    whenSomebodyIsThere(sweep)
  }, FIRST_SWEEP_DELAY_MS).unref()
  setInterval(() => {
    if (Date.now() - sweptAt < SWEEP_INTERVAL_MS) return
    sweptAt = Date.now()
    whenSomebodyIsThere(sweep)
  }, CLOCK_CHECK_MS).unref()
}

/** The reminders to show today, the most urgent first. */
export function planReminders(options: { deadlines: UpcomingEvent[]; sent: string[]; today?: string }): ReminderPlan[] {
  const { deadlines, sent, today = localDateString(Date.now()) } = options
  const alreadySent = new Set(sent)
  const open = deadlines.filter(({ status }) => status === 'open')
  // More than the record can hold would be shown every hour: the longest forgotten make room.
  return pickUrgent(open, MAX_SENT_RECORDS)
    .map((deadline) => ({ deadline, ...wordReminder(deadline), sentKey: `${deadline.id}@${today}` }))
    .filter(({ sentKey }) => !alreadySent.has(sentKey))
}

/** The newest keys stay. */
export function mergeSentRecords(previous: string[], added: string[]): string[] {
  return [...previous, ...added].slice(-MAX_SENT_RECORDS)
}

/** One notification in place of many. It names what ends today first; of a locked program it only tells how many there are. */
export function summarizeReminders(plans: ReminderPlan[], isLocked = false): { title: string; body: string } {
  const events = plans.map(({ deadline }) => deadline)
  const hearingCount = events.filter(({ kind }) => kind === 'anchor').length
  const title =
    hearingCount === events.length
      ? `${hearingCount} 场开庭临近`
      : `${events.length} 条期限${hearingCount > 0 ? '和开庭' : ''}需要处理`
  if (isLocked) return { title, body: `${countReminders(events)}。点开看是哪些案件。` }
  const overdue = events.filter((event) => dueState(event).status === 'overdue')
  const current = pickUrgent(
    events.filter((event) => !overdue.includes(event)),
    MAX_NAMED,
  )
  const named = [...current, ...pickUrgent(overdue, Math.max(MAX_INDIVIDUAL_NOTIFICATIONS - current.length, 0))]
  const lines = named.map((event) => `${dueLabel(event)}：${event.folderName} · ${event.title}`)
  return { title, body: [...lines, describeRest(events, named)].filter(Boolean).join('\n') }
}

function countReminders(events: UpcomingEvent[]): string {
  const count = (status: string, wanted: UpcomingEvent['kind'] = 'deadline') =>
    events.filter((event) => event.kind === wanted && dueState(event).status === status).length
  const parts = [
    { number: count('overdue'), words: '条已过期' },
    { number: count('today'), words: '条今天届满' },
    { number: count('runsOn'), words: '条可能顺延' },
    { number: count('today', 'anchor'), words: '场今天开庭' },
    { number: count('ahead'), words: '条即将到期' },
    { number: count('ahead', 'anchor'), words: '场即将开庭' },
  ]
  return parts
    .filter(({ number }) => number > 0)
    .map(({ number, words }) => `${number} ${words}`)
    .join('，')
}

/** After an update. */
function refreshStoredDeadlines({ isLocked, openPage }: ReminderOptions): void {
  try {
    const changes = refreshAndCompare(getDatabase())
    if (changes) pushEventToAll('onDataChanged')
    if (!changes || changes.length === 0) return
    const title = `程序更新后，${changes.length} 条期限有变`
    const rest = changes.length > MAX_NAMED ? [`另有 ${changes.length - MAX_NAMED} 条`] : []
    whenSomebodyIsThere(() => {
      const lines = isLocked() ? [] : [...changes.slice(0, MAX_NAMED), ...rest]
      showNotification({ title, body: [...lines, '请核对，导出过日历的请重新导出。'].join('\n') }, () => openPage('/'))
    })
  } catch (error) {
    console.error('Stored deadlines could not be computed anew:', error)
  }
}

/** A failed sweep records nothing as shown, so that the next one tries again. */
function sweepReminders(options: ReminderOptions): void {
  try {
    // Read once: at midnight the two would speak of different days.
    const today = localDateString(Date.now())
    const sent = readSentRecords()
    const plans = planReminders({
      deadlines: dueReminders(getDatabase(), today, lastSeenDay(sent, today)),
      sent,
      today,
    })
    if (plans.length > 0) showReminders(plans, options)
    const news = [...plans.map(({ sentKey }) => sentKey), seenKey(today)].filter((key) => !sent.includes(key))
    if (news.length > 0) setPreferences({ [REMINDER_SENT_PREF_KEY]: mergeSentRecords(readSentRecords(), news) })
    if (plans.length > 0) pushEventToAll('onDataChanged')
  } catch (error) {
    console.error('Deadline reminder sweep failed:', error)
  }
}

/** Among the sent records: on this day somebody could see what was due. */
function seenKey(day: string): string {
  return `@${day}`
}

/** Reminder days after it are caught up. Yesterday at the latest, so that today's own count. */
function lastSeenDay(sent: string[], today: string): string {
  const yesterday = addDays(today, -1)
  const last = sent.findLast((key) => String(key).startsWith(seenKey('')))?.slice(1)
  return isValidIsoDate(last) && last < yesterday ? last : yesterday
}

/** A file edited by hand may hold anything here, and that must not silence the reminders. */
function readSentRecords(): string[] {
  const stored: unknown = getPreferences()[REMINDER_SENT_PREF_KEY]
  return Array.isArray(stored) ? stored : []
}

function showReminders(plans: ReminderPlan[], { isLocked, openPage }: ReminderOptions): void {
  if (isLocked() || plans.length > MAX_INDIVIDUAL_NOTIFICATIONS) {
    showNotification(summarizeReminders(plans, isLocked()), () => openPage('/'))
    return
  }
  for (const { title, body, deadline } of plans) {
    showNotification({ title, body }, () => openPage(`/folder/${deadline.folderId}?tab=deadlines`))
  }
}

function wordReminder(event: UpcomingEvent): { title: string; body: string } {
  const { kind, title, folderName, date, lawRef, basis, overtaken } = event
  const facts = kind === 'anchor' ? [`${date} 开庭`, basis] : [`${date} 届满`, lawRef && `依据 ${lawRef}`, overtaken]
  return { title: `${title}·${dueLabel(event)}`, body: [folderName, ...facts].filter(Boolean).join(' · ') }
}
