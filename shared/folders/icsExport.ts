// The text of a calendar file (iCalendar, RFC 5545) with the deadlines and hearings of a case folder. The calendar reminds the lawyer
// even when the program isn't running.

import { isValidIsoDate } from '../base/dates'
import { addDays, lawReferenceText } from './deadlines'
import type { Confidence, LawReference } from './deadlineTypes'
import { DEADLINE_REMINDER_DAYS, OWN_PERIOD } from './deadlineTypes'
import { restDayNote } from './dueState'
import type { FolderEvent } from './folders'
import { nameAct } from './nameAct'

/** Never change it: by its UID a calendar knows a deadline again and moves it instead of adding a second one. */
export const ICS_UID_DOMAIN = 'deadlines.kestrane'

const MAX_LINE_OCTETS = 75

const CONFIDENCE_NOTE: Record<Confidence, string> = {
  high: '',
  medium: '期限最后一日若为法定休假日可顺延，以法院通知为准。',
  low: '该期限由法院指定，这里是法定下限提示，以法院通知为准。',
}

export type IcsDeadline = {
  id: string
  rule: string
  ruleLabel: string
  due: string
  rawDue: string
  rolled: boolean
  anchorDate: string
  /** Which act it runs from. */
  act: string
  isNamedDay: boolean
  overtaken: string
  basis: string
  confidence: Confidence
  lawRef: LawReference
  lawQuote: string
  explain: string[]
  /** A hearing rests on no rule. */
  isHearing?: boolean
  /** The lawyer has set its day. */
  isUserEdited?: boolean
}

type CalendarOptions = {
  folderName: string
  deadlines: IcsDeadline[]
  /** The moment of the export. */
  now: Date
  reminderOffsets?: readonly number[]
}

export function icsDeadlinesFromEvents(events: FolderEvent[]): IcsDeadline[] {
  return events.map((event) => ({
    id: event.id,
    rule: event.rule,
    ruleLabel: event.title || event.rule,
    due: event.date,
    rawDue: event.date,
    rolled: false,
    anchorDate: event.startDate,
    act: event.kind === 'anchor' ? '' : nameAct(event),
    isNamedDay: event.isNamedDay,
    overtaken: event.overtaken,
    basis: event.basis,
    confidence: event.confidence || 'medium',
    lawRef: { lawTitle: event.lawRef, displayNumber: '', articleId: event.lawArticleId },
    lawQuote: event.lawQuote,
    explain: event.explain,
    isHearing: event.kind === 'anchor',
    isUserEdited: event.isUserEdited,
  }))
}

export function buildFolderIcs(options: CalendarOptions): string {
  const lines = [
    'BEGIN:VCALENDAR',
    'VERSION:2.0',
    'PRODID:-//Kestrane//Case Deadlines//CN',
    'CALSCALE:GREGORIAN',
    'METHOD:PUBLISH',
    `X-WR-CALNAME:${escapeText(`${options.folderName} 期限`)}`,
    ...options.deadlines.flatMap((deadline) => eventLines(deadline, options)),
    'END:VCALENDAR',
  ]
  return lines.map((line) => `${foldLine(line)}\r\n`).join('')
}

function eventLines(deadline: IcsDeadline, options: CalendarOptions): string[] {
  const { id, due } = deadline
  const { folderName, now, reminderOffsets = DEADLINE_REMINDER_DAYS } = options
  const dayAfter = addDays(due, 1)
  return [
    'BEGIN:VEVENT',
    `UID:${id}@${ICS_UID_DOMAIN}`,
    `DTSTAMP:${formatStamp(now)}`,
    `DTSTART;VALUE=DATE:${formatDate(due)}`,
    // 9999-12-31 has no day after it. Without an end the event lasts its one day all the same.
    ...(isValidIsoDate(dayAfter) ? [`DTEND;VALUE=DATE:${formatDate(dayAfter)}`] : []),
    `SUMMARY:${escapeText(`${nameEvent(deadline)} · ${folderName}`)}`,
    `DESCRIPTION:${escapeText(describe(deadline, folderName))}`,
    'TRANSP:OPAQUE',
    'CATEGORIES:法律期限',
    ...reminderOffsets.flatMap((days) => alarmLines(deadline, days)),
    'END:VEVENT',
  ]
}

/** Of several deadlines with one name each tells its act. */
function nameEvent({ ruleLabel, isHearing, act, overtaken }: IcsDeadline): string {
  if (isHearing) return ruleLabel
  const details = [act, overtaken && '可能已被取代'].filter(Boolean).join('，')
  return `${nameTerm(ruleLabel)}届满${details && `（${details}）`}`
}

/** Some names say themselves that it ends: 举证期限届满. */
function nameTerm(ruleLabel: string): string {
  return ruleLabel.replace(/届满$/, '')
}

function alarmLines({ ruleLabel, isHearing }: IcsDeadline, days: number): string[] {
  const today = isHearing ? `今天${ruleLabel}` : `今天是${nameTerm(ruleLabel)}最后一日`
  const text = days === 0 ? today : `${ruleLabel}还有 ${days} 天`
  return [
    'BEGIN:VALARM',
    'ACTION:DISPLAY',
    `DESCRIPTION:${escapeText(text)}`,
    `TRIGGER:${days === 0 ? 'PT0S' : `-P${days}D`}`,
    'END:VALARM',
  ]
}

function describe(deadline: IcsDeadline, folderName: string): string {
  const { anchorDate, basis, rolled, rawDue } = deadline
  if (deadline.isHearing) return [`案件：${folderName}`, basis].filter(Boolean).join('\n')
  const lines = [
    `案件：${folderName}`,
    `规则：${deadline.ruleLabel}`,
    deadline.overtaken,
    anchorDate && `起算：${anchorDate}${basis ? `（${basis}）` : ''}`,
    deadline.lawRef.lawTitle && `依据：${lawReferenceText(deadline.lawRef)}`,
    deadline.lawQuote && `原文：${deadline.lawQuote}`,
    rolled ? `顺延前为 ${rawDue}` : '',
    deadline.isUserEdited ? '' : CONFIDENCE_NOTE[deadline.confidence],
    restDayNote({ ...deadline, kind: 'deadline', date: deadline.due }),
    ...deadline.explain.map((step) => `· ${step}`),
    describeOrigin(deadline),
  ]
  return lines.filter((line) => line !== '').join('\n')
}

function describeOrigin({ isUserEdited, isNamedDay, rule }: IcsDeadline): string {
  if (isNamedDay) return '日期由律师填写。'
  if (isUserEdited) return '日期由律师指定，请以法院通知为准。'
  return rule === OWN_PERIOD ? '由Kestrane按律师填写的期间推算。' : '由Kestrane按法条推算，请以法院通知为准。'
}

/** Backslashes first: those that mask the other characters must not be doubled. */
function escapeText(text: string): string {
  return text.replaceAll('\\', '\\\\').replace(/[;,]/g, '\\$&').replace(/\r?\n/g, '\\n')
}

/** A line holds at most 75 octets, counting the blank that begins its continuation, and never breaks in a character. */
function foldLine(line: string): string {
  let folded = ''
  let octets = 0
  for (const character of line) {
    const size = utf8Size(character)
    if (octets + size > MAX_LINE_OCTETS) {
      folded += '\r\n '
      octets = 1
    }
    folded += character
    octets += size
  }
  return folded
}

function utf8Size(character: string): number {
  const codePoint = character.codePointAt(0) ?? 0
  if (codePoint < 0x80) return 1
  if (codePoint < 0x800) return 2
  return codePoint < 0x10000 ? 3 : 4
}

/** 2026-11-24 becomes 20261124. */
function formatDate(date: string): string {
  return date.replaceAll('-', '')
}

/** 2026-11-20T08:15:30.123Z becomes 20261120T081530Z. */
function formatStamp(moment: Date): string {
  return moment.toISOString().replace(/\.\d+/, '').replace(/[-:]/g, '')
}
