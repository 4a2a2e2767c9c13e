// Whether a key date can be right. A date field keeps its year while month and day are typed: in January 12 28 becomes next
// December, and a period would slip by a year in silence.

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

/** Undefined when the event can have that day. */
export function doubtKeyDate(anchorType: string, date: string, today: string): string | undefined {
  if (!HAS_HAPPENED.has(anchorType) || date <= today) return undefined
  return `${date} 还没有到，「${ANCHOR_LABELS[anchorType as AnchorType]}」只能是已经发生的事。请核对年份。`
}
