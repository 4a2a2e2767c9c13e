// Which day a key date is, and whether it can be right. A date field keeps its year while month and day are typed: in January
// 12 28 becomes next December, and a period would slip by a year in silence.

import { ANCHOR_LABELS, type AnchorType, OWN_PERIOD } from './deadlineTypes'
import type { AnchorInput, FolderEvent } from './folders'

/** Whatever else a key date tells has happened: it was served, known or ordered. */
const MAY_LIE_AHEAD: ReadonlySet<string> = new Set<AnchorType | typeof OWN_PERIOD>([
  'hearing',
  'judgment_effective',
  'performance_deadline',
  OWN_PERIOD,
])

const SERVICE = '送达几次的填最早一次：电子送达是发送成功那天，不是点开那天；同住家属、单位收件人签收也算。'

/** Where lawyers take the wrong day for the start: who counts from the wrong one is late. */
export const DATE_ADVICE: Partial<Record<AnchorType, string>> = {
  judgment_served: SERVICE,
  ruling_served: SERVICE,
  jurisdiction_ruling_served: SERVICE,
}

/** Undefined when the event can have that day. */
export function doubtKeyDate(anchorType: string, date: string, today: string): string | undefined {
  if (MAY_LIE_AHEAD.has(anchorType) || date <= today) return undefined
  return `${date} 还没有到，「${ANCHOR_LABELS[anchorType as AnchorType]}」只能是已经发生的事。请核对年份。`
}

/** Whether the words beside a day only say that a paper was made then: 12月10日作出的判决. It reached the client later, and his period
 *  runs from then. Two kinds of rulings start theirs with their making. */
export function tellsOnlyMaking(anchorType: string, clause: string): boolean {
  const isServed = ['judgment_served', 'ruling_served', 'jurisdiction_ruling_served'].includes(anchorType)
  return isServed && MAKING.test(clause) && !/[送收寄领拿]|保护令|赔偿决定/.test(clause)
}
const MAKING = /作出|落款|签发|书上[写印的]|[决定](?:日期|时间)/

/** What was moved or corrected stays in the case on its old day too, with its deadlines, until the lawyer deletes it. Empty
 *  where the case has no other day for any of the key dates. */
export function tellOtherDays(
  events: readonly Pick<FolderEvent, 'anchorType' | 'date'>[],
  keyDates: readonly Pick<AnchorInput, 'anchorType' | 'date'>[],
  today: string,
): string {
  const others = events.filter(({ anchorType, date }) => {
    const days = keyDates.flatMap((keyDate) => (keyDate.anchorType === anchorType ? keyDate.date : []))
    const isOver = anchorType === 'hearing' && date < today
    return days.length > 0 && !days.includes(date) && !isOver
  })
  if (others.length === 0) return ''
  const listed = others.map(({ anchorType, date }) => `「${ANCHOR_LABELS[anchorType as AnchorType]}」${date}`)
  return `本案另有${listed.join('、')}，没有改动。如果是改期或更正，请到「期限与日程」里删掉旧的。`
}
