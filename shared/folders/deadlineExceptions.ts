// Which period holds for a key date where the general rule doesn't. The engine, the choice in the dialog, the card and the
// explanation all ask here.

import { DEADLINE_RULES } from './deadlineRules'
import { type DeadlineAnchor, type DeadlineRule, type Period, UNIT_LABEL } from './deadlineTypes'
import { DEADLINE_EXCEPTIONS, type DeadlineException } from './exceptionalPeriods'

/** The lawyer's word that the general rule holds, whatever basis and case say. */
export const GENERAL_KIND = 'general'

/** For which cases the general rules are made, as a choice names them. */
export const GENERAL_NAMES: Partial<Record<string, string>> = {
  complaint_served: '民事起诉状副本',
  judgment_served: '民事一审判决',
  ruling_served: '不予受理、驳回起诉',
  evidence_period_start: '一审普通程序',
  judgment_effective: '民事案件',
}

/** The rules of all exceptions in which a period runs. */
export const EXCEPTIONAL_RULES: readonly DeadlineRule[] = DEADLINE_EXCEPTIONS.flatMap(({ id, anchor, period }) => {
  if ('none' in period) return []
  const { notes: extraNotes = [], ...rule } = period
  const { anchorLabel = '' } = DEADLINE_RULES.find((general) => general.anchor === anchor) ?? {}
  return [{ anchorLabel, ...rule, extraNotes, id, anchor }]
})

export function isExceptional(ruleId: string): boolean {
  return EXCEPTIONAL_RULES.some(({ id }) => id === ruleId)
}

/** Those that one can choose. */
export function exceptionsOf(anchorType: string): DeadlineException[] {
  return DEADLINE_EXCEPTIONS.filter(({ anchor, name }) => anchor === anchorType && name !== '')
}

/** The rules that compute in such a case. */
export function rulesOf(exception: DeadlineException | undefined): DeadlineRule[] {
  return EXCEPTIONAL_RULES.filter(({ id }) => id === exception?.id || exception?.also?.includes(id))
}

/** Which exception a key date falls under: by the lawyer's choice, else by its basis, else by what the case says. `isSure` is
 *  false where the general period may hold as well: only the case tells the exception, or something speaks against it. */
export function findException(keyDate: Omit<DeadlineAnchor, 'date'>): {
  exception?: DeadlineException
  isSure: boolean
} {
  const { type, kind, basis = '', matter = '' } = keyDate
  if (kind) return { exception: exceptionsOf(type).find(({ id }) => id === kind), isSure: true }
  const told = basis + matter
  const exceptions = exceptionsOf(type).filter(({ needs }) => needs?.test(told) !== false)
  const signs = exceptions.filter(({ sign }) => sign?.test(basis))
  const isSure = ({ unless }: DeadlineException) => !unless?.test(told)
  const sure = signs.find((exception) => isSure(exception) && !exception.isBeside)
  if (sure) return { exception: sure, isSure: true }
  const likely = exceptions.find(
    ({ sign, isToldByCase, unless }) => isToldByCase && sign?.test(matter) && !unless?.test(basis),
  )
  const isLikelySure = likely?.unless !== undefined && !likely.unless.test(matter)
  // In a criminal case 判决书收到，怕二审维持 tells of a criminal judgment, and only perhaps of a final one.
  const [possible] = signs
  if (possible && !isLikelySure) return { exception: possible, isSure: isSure(possible) }
  return { exception: likely, isSure: isLikelySure }
}

/** Whether a key date of the same kind and day is another event: 责令限期拆除 and 复议决定 each start a period of their own, though
 *  both may arrive on one day. */
export function isOtherEvent(
  stored: Pick<DeadlineAnchor, 'basis' | 'kind' | 'matter'>,
  type: string,
  basis = '',
): boolean {
  // What says nothing of itself adds to what is there.
  if (!findException({ type, basis }).exception || !(stored.basis || stored.kind)) return false
  const told = findException({ type, basis, matter: stored.matter }).exception
  const known = findException({ ...stored, type }).exception
  // 仲裁裁决书 may be that of 北京仲裁委员会.
  return told !== known && !rulesOf(told).some((rule) => rulesOf(known).includes(rule))
}

/** What holds in such a case: " 10 日" or "不能上诉", to follow its name. */
export function describePeriod(period: DeadlineException['period']): string {
  return 'none' in period ? period.none : ` ${period.amount} ${UNIT_LABEL[period.unit]}`
}

/** Its article, in short. */
export function describeLaw(period: DeadlineException['period']): string {
  if ('none' in period) return period.law
  const { lawTitle, displayNumber } = period.lawRef
  const [, title = lawTitle] = /《(.+)》/.exec(lawTitle) ?? []
  return `${title.replace('中华人民共和国', '')}${title === lawTitle ? '' : '解释'}${displayNumber}`
}

/** For the card of a general rule: in which cases its period would be too long, or there is none. Empty where that can't be. */
export function describeExceptions(ruleId: string): string {
  const general = DEADLINE_RULES.find(({ id }) => id === ruleId)
  if (!general) return ''
  const shorter = exceptionsFrom(ruleId).filter(
    ({ period }) => 'none' in period || countDays(period) < countDays(general),
  )
  return joinExceptions(shorter.map(({ name, period }) => name + describePeriod(period)))
}

/** For its explanation: all of them with their articles, but for what the rule's notes tell already. */
export function explainExceptions({ id, extraNotes }: DeadlineRule): string {
  const others = exceptionsFrom(id).filter(
    ({ period }) => !extraNotes.some((note) => note.includes(describeLaw(period))),
  )
  return joinExceptions(others.map(({ name, period }) => `${name}${describePeriod(period)}（${describeLaw(period)}）`))
}

function exceptionsFrom(ruleId: string): DeadlineException[] {
  return DEADLINE_EXCEPTIONS.filter(({ rules }) => rules.includes(ruleId))
}

function joinExceptions(exceptions: string[]): string {
  return exceptions.length > 0 ? `例外：${exceptions.join('、')}。` : ''
}

const DAYS = { day: 1, workday: 1.4, month: 30, year: 365 }

function countDays({ amount, unit }: Period): number {
  return amount * DAYS[unit]
}
