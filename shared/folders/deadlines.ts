// The deadline engine: from what happened on which day to the statutory deadlines, each with its article and every step
// of the computation. No other code computes a deadline. Where the law's answer isn't sure, the earlier date is given.
//
// Dates are texts "YYYY-MM-DD", computed as midnights in UTC, so that no time zone can shift a day.

import { daysInMonth, isValidIsoDate, splitDate } from '../base/dates'
import { findFacts } from '../documents/facts'
import { EXCEPTIONAL_RULES, explainExceptions, findException, isExceptional, rulesOf } from './deadlineExceptions'
import { DEADLINE_RULES } from './deadlineRules'
import {
  type ComputedDeadline,
  type Confidence,
  type ContractDeadline,
  DEADLINE_REMINDER_DAYS,
  type DeadlineAnchor,
  type DeadlineRule,
  type DeadlineTone,
  type Interruption,
  type LawReference,
  OWN_PERIOD,
  type Period,
  UNIT_LABEL,
} from './deadlineTypes'
import { hasVerifiedCalendar, isRestDay, isSurelyOff, mayBeRestDay, solarHolidayLabel } from './holidays'
import { ownRule, readPeriod, readSetPeriod, readSpan, setPeriod } from './ownPeriods'

const DAY_MS = 86_400_000
/** 关于人民法院办理财产保全案件若干问题的规定第十八条 */
const RENEWAL_LEAD_DAYS = 7
const MAX_ROLL_OVER_DAYS = 30
const CONTRACT_CONFIDENCE = { high: 1, medium: 0.9, low: 0.6 }

const UNVERIFIED_NOTE =
  '本机没有该年度的放假安排，这里按不顺延取较早的日期。期限最后一日若是法定休假日，依法顺延到休假日后的第一个工作日，以法院通知为准。'
const ROLL_OVER_BASIS =
  '依据：民事诉讼法第八十五条第三款「期间届满的最后一日是法定休假日的，以法定休假日后的第一日为期间届满的日期」'

/** The earliest first. An anchor without a real date, of a kind that starts no period, or with a period that leaves the
 *  calendar is skipped. */
export function computeDeadlines(anchors: DeadlineAnchor[]): ComputedDeadline[] {
  return anchors
    .filter((anchor) => isValidIsoDate(anchor.date) && endsWithinCalendar(anchor))
    .flatMap((anchor) => rulesForAnchor(anchor).map((rule) => ({ rule, deadline: computeOne(rule, anchor) })))
    .sort((a, b) => daysUntil(a.deadline.due, b.deadline.due) || tableOrder(a.rule) - tableOrder(b.rule))
    .map(({ deadline }) => deadline)
}

/** Whether all periods that the anchor starts end before the year 10000, as far as dates go. */
export function endsWithinCalendar(anchor: DeadlineAnchor): boolean {
  return rulesForAnchor(anchor).every((rule) => isValidIsoDate(applyPeriod(anchor.date, rule)))
}

/** The same deadlines in the flat shape of the assistant's tools. */
export function computeDeadlinesByContract(anchors: DeadlineAnchor[]): ContractDeadline[] {
  return computeDeadlines(anchors).map((deadline) => ({
    rule: `${deadline.ruleLabel}（${deadline.rule}）`,
    due: deadline.due,
    lawRef: deadline.lawRef.articleId,
    confidence: CONTRACT_CONFIDENCE[deadline.confidence],
    explain: explanationLines(deadline).join('\n'),
  }))
}

/** The steps of the computation, then the cautions. */
export function explanationLines({ explain, notes }: ComputedDeadline): string[] {
  return [...explain, ...notes.map((note) => `注意：${note}`)]
}

/** The last step of each computation. */
export function dueStep(due: string): string {
  return `期限届满日：${due}`
}

/** How the step begins that says what the law gives now for a deadline that the lawyer had moved: another day, or none. */
export const RECOMPUTED = '注意：按现在的'

export function findRecomputed(explain: string[]): string | undefined {
  return explain.find((step) => step.startsWith(RECOMPUTED))
}

export function lawReferenceText({ lawTitle, displayNumber, paragraph }: LawReference): string {
  return `${lawTitle}${displayNumber}${paragraph ? `第${paragraph}款` : ''}`
}

/** Undefined for a rule that the tables no longer have. */
export function findRule(ruleId: string): DeadlineRule | undefined {
  return ALL_RULES.find(({ id }) => id === ruleId)
}

export const ALL_RULES: readonly DeadlineRule[] = [...DEADLINE_RULES, ...EXCEPTIONAL_RULES]

/** The rules that a key date starts: the general ones, and what holds in its exception. */
export function rulesForAnchor(anchor: DeadlineAnchor): DeadlineRule[] {
  const period = readPeriod(anchor.kind) ?? readSetPeriod(anchor) ?? readSetEnd(anchor)
  if (anchor.type === OWN_PERIOD) return period ? [ownRule(anchor, period)] : []
  const { exception, isSure } = findException(anchor)
  const replaced = exception && isSure && !exception.isBeside ? exception.rules : []
  const general = DEADLINE_RULES.filter(({ id, anchor: type }) => type === anchor.type && !replaced.includes(id))
  return [...general, ...rulesOf(exception)].map((rule) => setPeriod(rule, period))
}

/** 举证期限至2026年12月20日, as the period that ends then. Notes often leave out the year. */
function readSetEnd({ type, date, basis = '' }: DeadlineAnchor): Period | undefined {
  if (type !== 'evidence_period_start') return undefined
  const clauses = basis.split(/[，。；\n]/).filter((clause) => /举证|证据/.test(clause))
  const [end] = listNamedEnds(clauses.join('；'), ['date', 'day'])
    .map((value) => (isValidIsoDate(value) ? value : nextDay(value, date)))
    // A notice of 12-19 that is served on 12-21 names no day of the next year.
    .filter((day) => isValidIsoDate(day) && date < day && day < addMonths(date, 6))
    .sort()
  return end ? { amount: daysUntil(end, date), unit: 'day' } : undefined
}

/** The days of a text that it calls the last ones. */
function listNamedEnds(text: string, kinds: ('date' | 'day')[] = ['date']): string[] {
  const ends = findFacts(text, kinds).filter(({ start, end }) => {
    const behind = text.slice(end)
    const isLabelled =
      /(?:[至到]|截止(?:日期?|时间)?|期限|最迟|届满日?|最后一[日天]|[-—~～])[为是于在：:\s]*$/.test(
        text.slice(0, start),
      ) && !/^\s*(?:[起至到]|[-—~～])/.test(behind)
    return isLabelled || /^\s*(?:为?止|届满|到期|[之以]?前|[为是][^，。；]{0,8}最后一[日天])/.test(behind)
  })
  return ends.map(({ value }) => value)
}

/** The first 12-20 after a date. */
function nextDay(day: string, date: string): string {
  const sameYear = `${date.slice(0, 4)}-${day}`
  return sameYear > date ? sameYear : `${addMonths(date, 12).slice(0, 4)}-${day}`
}

/** Moves a deadline off rest days, but only on an answer that is sure. */
export function resolveDueDate(rawDue: string): { due: string; rolled: boolean; steps: string[]; notes: string[] } {
  if (!isVerifiedDate(rawDue)) return { due: rawDue, rolled: false, steps: [], notes: [UNVERIFIED_NOTE] }
  const steps: string[] = []
  let due = rawDue
  while (steps.length < MAX_ROLL_OVER_DAYS && isCertainRestDay(due)) {
    const next = addDays(due, 1)
    steps.push(`${due} 是${solarHolidayLabel(due) ?? '法定休假日'}，顺延至 ${next}`)
    due = next
  }
  if (steps.length > 0) steps.push(ROLL_OVER_BASIS)
  return { due, rolled: due !== rawDue, steps, notes: isVerifiedDate(due) ? [] : [UNVERIFIED_NOTE] }
}

/** The last day itself, or after days off the first working day. By law alone unless `isOff` tells otherwise. */
export function firstWorkingDay(date: string, isOff = mayBeRestDay): string {
  return isValidIsoDate(date) && isOff(date) ? firstWorkingDay(addDays(date, 1), isOff) : date
}

export function addDays(date: string, days: number): string {
  return new Date(toUtcMidnight(date) + days * DAY_MS).toISOString().slice(0, 10)
}

/** The same day of the target month, or its last day when that month is shorter. */
export function addMonths(date: string, months: number): string {
  const [year, month, day] = splitDate(date)
  const monthCount = year * 12 + month - 1 + months
  const targetYear = Math.floor(monthCount / 12)
  const targetMonth = monthCount - targetYear * 12 + 1
  const targetDay = Math.min(day, daysInMonth(targetYear, targetMonth))
  return [String(targetYear).padStart(4, '0'), twoDigits(targetMonth), twoDigits(targetDay)].join('-')
}

/** Negative when the deadline has passed. */
export function daysUntil(due: string, today: string): number {
  return (toUtcMidnight(due) - toUtcMidnight(today)) / DAY_MS
}

export function deadlineTone(daysLeft: number): DeadlineTone {
  if (daysLeft <= 0) return 'danger'
  return daysLeft <= 7 ? 'warning' : 'normal'
}

export function deadlineDaysLabel(daysLeft: number): string {
  if (daysLeft < 0) return `已过期 ${-daysLeft} 天`
  return daysLeft === 0 ? '今天届满' : `还有 ${daysLeft} 天`
}

/** Days that have passed are among them. */
export function reminderDates(due: string): string[] {
  return DEADLINE_REMINDER_DAYS.map((days) => addDays(due, -days))
}

function computeOne(rule: DeadlineRule, anchor: DeadlineAnchor): ComputedDeadline {
  const interruptions = rule.allowsInterruption ? effectiveInterruptions(rule, anchor) : []
  const start = interruptions.at(-1)?.date ?? anchor.date
  const lastDay = applyPeriod(start, rule)
  const named = rule.lapses ? findNamedEnd(rule, anchor) : undefined
  const end = named && named < lastDay ? named : lastDay
  const rawDue = rule.lapses ? addDays(end, -RENEWAL_LEAD_DAYS) : end
  const isFixed = rule.anchor === OWN_PERIOD || rule.lapses
  const { due, rolled, steps, notes } = isFixed ? keepDueDate(rawDue) : resolveDueDate(rawDue)
  return {
    rule: rule.id,
    ruleLabel: rule.label,
    anchorType: anchor.type,
    anchorDate: anchor.date,
    basis: anchor.basis ?? '',
    due,
    rawDue,
    rolled,
    lawRef: rule.lawRef,
    lawQuote: rule.lawQuote,
    confidence: judgeConfidence(rule, notes),
    explain: [
      `起算点：${rule.anchorLabel} ${anchor.date}${anchor.basis ? `（依据：${anchor.basis}）` : ''}`,
      ...explainInterruptions(interruptions, rule),
      ...explainPeriod(rule, start, lastDay),
      ...(named ? [`按依据里写明的日期，到 ${named} 为止，两个日期取较早的一个`] : []),
      ...(rule.lapses ? [`申请续行要在届满 ${RENEWAL_LEAD_DAYS} 日前提出：${rawDue}`] : []),
      ...steps,
      dueStep(due),
    ],
    notes: [...rule.extraNotes, ...listExceptions(rule, anchor), ...notes],
  }
}

/** The end that the ruling itself names, as its basis tells: 至2027年12月16日止, 一年，自2026年12月17日起, or 冻结期限六个月. Of
 *  several the first. What is to be done until some day, such as 补交担保, tells no end. */
function findNamedEnd(rule: DeadlineRule, { basis = '', date }: DeadlineAnchor): string | undefined {
  const text = basis
    .split(/[，。；\n]/)
    .filter((clause) => /冻结|查封|扣押/.test(clause) || !/复议|起诉|仲裁|举证|开庭|担保|缴|利息/.test(clause))
    .join('；')
  const starts = findFacts(text, ['date', 'day'])
    .filter(({ end }) => /^\s*(?:起(?!诉|\s*[至到])|(?:已|实际)?冻结)/.test(text.slice(end)))
    .flatMap(({ value }) => (isValidIsoDate(value) ? value : findShortlyBefore(value, date)))
  const spans = findFacts(text, ['date', 'span']).filter(
    ({ kind, start, end }) =>
      kind === 'span' &&
      /(?:冻结|查封|扣押|期限?)[为是：\s]*$/.test(text.slice(0, start)) &&
      !/^[之以]?[内后前]/.test(text.slice(end)),
  )
  return [
    ...listNamedEnds(text),
    ...starts.map((day) => applyPeriod(day, rule)),
    ...spans.flatMap(({ value }) => [date, ...starts].map((day) => applyPeriod(day, { ...rule, ...readSpan(value) }))),
  ]
    .filter((day) => day > date)
    .sort()[0]
}

/** 12月8日已冻结, without its year, is a day of the months before the service. One that came after it tells no earlier end. */
function findShortlyBefore(day: string, date: string): string[] {
  const last = nextDay(day, addMonths(date, -12))
  return isValidIsoDate(last) && last > addMonths(date, -6) ? [last] : []
}

/** The parties may have agreed on it, and then no holiday moves it. Where a law or a court is behind it, `restDayNote` tells. */
function keepDueDate(due: string): ReturnType<typeof resolveDueDate> {
  return { due, rolled: false, steps: [], notes: [] }
}

/** Where another period holds than that of the rule; of an exception, why it was taken. */
function listExceptions(rule: DeadlineRule, anchor: DeadlineAnchor): string[] {
  const { exception, isSure } = findException(anchor)
  if (!exception || !isExceptional(rule.id)) return [explainExceptions(rule)].filter(Boolean)
  return isSure
    ? [`按「${exception.name}」推算，不对的话在「关键日期」里改。`]
    : [`依据、案件名称或案号提到这种情形，但不能确定，所以一并列出「${exception.name}」的期限，不适用可以删除。`]
}

/** Those that met a running period: once it has ended, the claim is lapsed and no later event restarts it. */
function effectiveInterruptions(rule: DeadlineRule, anchor: DeadlineAnchor): Interruption[] {
  // A model's answer may hold anything here.
  const given: (Interruption | null)[] = Array.isArray(anchor.interruptions) ? anchor.interruptions : []
  const candidates = given
    .filter((interruption) => interruption !== null)
    .filter(({ date }) => isValidIsoDate(date) && date >= anchor.date && isValidIsoDate(applyPeriod(date, rule)))
    .sort((a, b) => daysUntil(a.date, b.date))
  const effective: Interruption[] = []
  let start = anchor.date
  for (const interruption of candidates) {
    if (interruption.date > resolveDueDate(applyPeriod(start, rule)).due) break
    effective.push(interruption)
    start = interruption.date
  }
  return effective
}

const CIVIL_CODE_BASIS = '民法典第一百九十五条：从中断、有关程序终结时起，诉讼时效期间重新计算'

function explainInterruptions(interruptions: Interruption[], { interruptionBasis }: DeadlineRule): string[] {
  const last = interruptions.at(-1)
  if (!last) return []
  return [
    ...interruptions.map(({ date, reason }) => `时效中断：${date}${reason ? ` ${reason}` : ''}`),
    `从最后一次中断之日 ${last.date} 起重新计算（${interruptionBasis ?? CIVIL_CODE_BASIS}）`,
    ...(/起诉|诉讼|仲裁/.test(last.reason ?? '')
      ? ['因起诉、申请仲裁中断的，自程序终结时起才重新计算；程序还没有终结或者终结更晚的，实际届满日比这里晚']
      : []),
  ]
}

function explainPeriod({ amount, unit, lapses }: DeadlineRule, start: string, rawDue: string): string[] {
  if (amount === 0) return ['这一天由文书、通知或合同写明，不用推算']
  if (lapses) return [`期间：${amount}${UNIT_LABEL[unit]}，当日计入，最后一日为 ${rawDue}`]
  const firstDay = addDays(start, 1)
  return [
    `期间：${amount}${UNIT_LABEL[unit]}，开始的当日不计入，自 ${firstDay} 起算（民法典第二百零一条、民事诉讼法第八十五条第二款）`,
    unit === 'workday'
      ? `周末和法定节假日不计入，可能调休上班的周末计入，第 ${amount} 个工作日为 ${rawDue}`
      : unit === 'day'
        ? `第 ${amount} 日为 ${rawDue}`
        : `按${unit === 'year' ? '年' : '月'}计算取到期月的对应日，没有对应日取月末日（民法典第二百零二条）：${rawDue}`,
  ]
}

/** The day of the start doesn't count: 15 days from the 9th end on the 24th. */
function applyPeriod(start: string, { amount, unit, lapses }: DeadlineRule): string {
  if (unit === 'workday') return addWorkingDays(start, amount)
  const end = unit === 'day' ? addDays(start, amount) : addMonths(start, unit === 'year' ? amount * 12 : amount)
  return lapses ? addDays(end, -1) : end
}

function addWorkingDays(start: string, days: number): string {
  let date = start
  for (let count = 0; count < days && isValidIsoDate(date); ) {
    date = addDays(date, 1)
    if (!isSurelyOff(date)) count++
  }
  return date
}

function judgeConfidence(rule: DeadlineRule, rollOverNotes: string[]): Confidence {
  if (rule.courtDetermined) return 'low'
  return rollOverNotes.length > 0 ? 'medium' : 'high'
}

/** A roll-over can reach a year without a verified arrangement. There a weekend may be a working day by notice. */
function isCertainRestDay(date: string): boolean {
  return isRestDay(date) && (isVerifiedDate(date) || solarHolidayLabel(date) !== undefined)
}

function isVerifiedDate(date: string): boolean {
  return hasVerifiedCalendar(Number(date.slice(0, 4)))
}

function tableOrder({ id }: DeadlineRule): number {
  return ALL_RULES.findIndex((rule) => rule.id === id)
}

function toUtcMidnight(date: string): number {
  return Date.parse(`${date}T00:00:00Z`)
}

function twoDigits(value: number): string {
  return String(value).padStart(2, '0')
}
