// Which day a key date is, and whether it can be right. A date field keeps its year while month and day are typed: in January
// 12 28 becomes next December, and a period would slip by a year in silence.

import { ANCHOR_LABELS, type AnchorType } from './deadlineTypes'

/** What is served, known or ordered has happened. A hearing, a last day or a judgment's effect may lie ahead. */
const HAS_HAPPENED: ReadonlySet<string> = new Set<AnchorType>([
  'judgment_served',
  'ruling_served',
  'jurisdiction_ruling_served',
  'evidence_period_start',
  'labor_right_known',
  'admin_act_known',
  'claim_known',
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
  if (!HAS_HAPPENED.has(anchorType) || date <= today) return undefined
  return `${date} 还没有到，「${ANCHOR_LABELS[anchorType as AnchorType]}」只能是已经发生的事。请核对年份。`
}
