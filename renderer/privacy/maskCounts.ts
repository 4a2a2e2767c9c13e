// How often something was replaced in a request, in words.

import type { MaskCounters } from '../../shared/privacy/egress'

export const NOTHING_REPLACED = '无需替换'

/** "当事人 3 处、身份证 1 处" */
export function maskCountsText(counts: MaskCounters): string {
  const used = Object.entries(counts).filter(([, count]) => count > 0)
  return used.map(([category, count]) => `${category} ${count} 处`).join('、') || NOTHING_REPLACED
}

/** "本机替换 4 项" */
export function maskReplacementSummary(counts: MaskCounters): string {
  const total = Object.values(counts).reduce((sum, count) => sum + count, 0)
  return total > 0 ? `本机替换 ${total} 项` : NOTHING_REPLACED
}
