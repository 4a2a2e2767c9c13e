// What was replaced in a request, in words.

import type { MaskCounters } from '../../shared/privacy/egress'

export const NOTHING_REPLACED = '无需替换'
const NOT_MASKED = '未脱敏'

/** "当事人 3 处、身份证 1 处". `isPlain` for a text that left while masking was switched off. */
export function maskCountsText(counts: MaskCounters, isPlain = false): string {
  const used = Object.entries(counts).filter(([, count]) => count > 0)
  const replaced = used.map(([category, count]) => `${category} ${count} 处`)
  return [...(isPlain ? [NOT_MASKED] : []), ...replaced].join('、') || NOTHING_REPLACED
}

/** "本机替换 4 项" */
export function maskReplacementSummary(counts: MaskCounters, isPlain = false): string {
  if (isPlain) return NOT_MASKED
  const total = Object.values(counts).reduce((sum, count) => sum + count, 0)
  return total > 0 ? `本机替换 ${total} 项` : NOTHING_REPLACED
}
