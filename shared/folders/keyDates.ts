// Which day a key date is, and whether it can be right. A date field keeps its year while month and day are typed: in January
// 12 28 becomes next December, and a period would slip by a year in silence.

import { ANCHOR_LABELS, type AnchorType, OWN_PERIOD } from './deadlineTypes'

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
