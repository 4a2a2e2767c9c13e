// How a deadline is told from others of the same name, on the pages and in the calendar.

import { clipExcerpt } from '../base/clipText'
import { normalizeChineseDate } from '../documents/extraction'
import { findRule } from './deadlines'
import { ANCHOR_LABELS, type AnchorType } from './deadlineTypes'
import type { FolderEvent } from './folders'

const MAX_BASIS_CHARS = 40

/** Which act it runs from: "2026-12-10 补偿决定". Of a hearing its basis, which tells hour and court. */
export function nameAct({
  kind,
  rule,
  basis,
  startDate,
  isNamedDay,
}: Pick<FolderEvent, 'kind' | 'rule' | 'basis' | 'startDate' | 'isNamedDay'>): string {
  if (kind === 'anchor' || isNamedDay) return basis
  const act = clipExcerpt(basis, MAX_BASIS_CHARS) || ANCHOR_LABELS[findRule(rule)?.anchor as AnchorType] || '起算'
  return normalizeChineseDate(act) === startDate ? act : `${startDate} ${act}`
}
