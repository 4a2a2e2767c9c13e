// How a dated event stands today, and which events matter most. The home page, the cards, the reminders, the summary of the week
// and the assistant all ask here.

import { addDays, daysUntil, deadlineDaysLabel, findRule, firstWorkingDay } from './deadlines'
import { type DeadlineTone, OWN_PERIOD } from './deadlineTypes'
import type { FolderEvent } from './folders'
import { isUsuallyOff } from './holidays'

type DatedEvent = Pick<FolderEvent, 'kind' | 'date' | 'daysLeft'> & Partial<Pick<FolderEvent, 'rule' | 'isNamedDay'>>

type DueState =
  | { status: 'ahead' | 'today' | 'over' }
  /** Its last day was a day off, and the working day after it isn't over. */
  | { status: 'runsOn' }
  | { status: 'overdue'; days: number }

/** Of an open deadline or a hearing, which nobody has to close. */
export function dueState(event: DatedEvent): DueState {
  const { kind, date, daysLeft } = event
  if (daysLeft > 0) return { status: 'ahead' }
  if (daysLeft === 0) return { status: 'today' }
  if (kind === 'anchor') return { status: 'over' }
  const lastDay = standsOnDayOff(event) ? date : firstWorkingDay(date, isUsuallyOff)
  const days = -daysLeft - daysUntil(lastDay, date)
  return days > 0 ? { status: 'overdue', days } : { status: 'runsOn' }
}

/** Its last day is named by a paper, or what it keeps is lost with that day. */
function standsOnDayOff({ rule = '', isNamedDay }: Omit<DatedEvent, 'daysLeft'>): boolean {
  return isNamedDay || findRule(rule)?.lapses === true
}

export function dueLabel(event: DatedEvent): string {
  const state = dueState(event)
  switch (state.status) {
    case 'ahead':
      return deadlineDaysLabel(event.daysLeft)
    case 'today':
      return event.kind === 'anchor' ? '今天开庭' : deadlineDaysLabel(0)
    case 'runsOn':
      return describeRunningOn(event)
    case 'overdue':
      return deadlineDaysLabel(-state.days)
    case 'over':
      return '已开庭'
  }
}

export function dueTone({ kind, daysLeft }: DatedEvent): DeadlineTone {
  if (daysLeft <= 0) return kind === 'anchor' && daysLeft < 0 ? 'normal' : 'danger'
  return daysLeft <= 7 ? 'warning' : 'normal'
}

function describeRunningOn({ date, daysLeft }: DatedEvent): string {
  const until = firstWorkingDay(date)
  const days = daysUntil(until, addDays(date, -daysLeft))
  if (days === 0) return '可能顺延至今天'
  return days > 0 ? `可能顺延至 ${until}` : '可能还在顺延'
}

/** Where the last day is a day off: until when the period may run. Of a long holiday only the notice of the year tells the end.
 *  Empty for other days, for hearings, and for a day that stands whatever it is. */
export function restDayNote(event: Omit<DatedEvent, 'daysLeft'>): string {
  const { kind, date, rule } = event
  if (kind === 'anchor' || standsOnDayOff(event) || !isUsuallyOff(date)) return ''
  const until = firstWorkingDay(date)
  const authority = rule === OWN_PERIOD ? '当事人约定的期间按约定' : '以法院通知为准'
  if (until === firstWorkingDay(date, isUsuallyOff)) return `${date} 是休息日，可能顺延至 ${until}，${authority}。`
  const order = `具体看当年放假通知，${authority}。`
  return until === date
    ? `${date} 往年放假，可能顺延到假期后第一个工作日。${order}`
    : `${date} 是休息日，可能顺延到假期后第一个工作日，最早 ${until}。${order}`
}

/** What is still to be done or attended. */
export function isOpen({ kind, status, anchorType, daysLeft }: FolderEvent): boolean {
  return kind === 'deadline' ? status === 'open' : anchorType === 'hearing' && daysLeft >= 0
}

/** Of deadlines that were just computed: one that is over is missed, or its date is wrong. Empty when none is. */
export function warnOfOverdue(computed: readonly FolderEvent[]): string {
  const overdue = computed.filter((event) => isOpen(event) && dueState(event).status === 'overdue').length
  if (overdue === 0) return ''
  const which = overdue === computed.length ? '算出的期限' : `算出的 ${computed.length} 条期限里有 ${overdue} 条`
  return `${which}已经过去，请核对日期`
}

const MAX_OVERDUE = 2

/** The events that matter most, in their order: what ends or happens today, what is to come, and what is overdue, the latest
 *  first. Today's all have a place, however few there are; while others wait, forgotten deadlines have two. */
export function pickUrgent<Event extends DatedEvent>(events: readonly Event[], count: number): Event[] {
  const byDate = [...events].sort((a, b) => a.daysLeft - b.daysLeft)
  const isIn = (...statuses: DueState['status'][]) =>
    byDate.filter((event) => statuses.includes(dueState(event).status))
  const today = isIn('runsOn', 'today')
  const ahead = isIn('ahead')
  const overdue = isIn('overdue', 'over').reverse()
  const places = Math.max(count - today.length, 0)
  const kept = Math.min(overdue.length, MAX_OVERDUE, Math.floor(places / 2))
  const shownAhead = ahead.slice(0, places - kept)
  return [...today, ...shownAhead, ...overdue.slice(0, places - shownAhead.length)]
}

/** What a list leaves out, in numbers: "另有 12 条（3 条已过期）". Empty when it leaves out nothing. */
export function describeRest<Event extends DatedEvent>(events: readonly Event[], shown: readonly Event[]): string {
  const rest = events.filter((event) => !shown.includes(event))
  const overdue = rest.filter((event) => dueState(event).status === 'overdue').length
  const detail = overdue === rest.length ? '，都已过期' : `，其中 ${overdue} 条已过期`
  return rest.length > 0 ? `另有 ${rest.length} 条${overdue > 0 ? detail : ''}` : ''
}
