// The sentences with which a report begins.

import type { MaskCounters } from '../../shared/privacy/egress'
import type { ReviewFinding, ReviewSeverity } from '../../shared/review/report'

/** `missing` names the sections that no model got through: without a word of them the report would look whole. */
export function buildSummary(findings: ReviewFinding[], missing: string[] = []): string {
  const lack = missing.length
    ? `有 ${missing.length} 节没有审查完：${missing.join('、')}。这些方面的风险不在本报告里，重新审查可以补上。`
    : ''
  if (!findings.length) {
    return lack ? `已审查的部分未发现实质性风险。${lack}` : '本次审查未发现实质性风险，请结合业务背景复核。'
  }
  const count = (severity: ReviewSeverity) => findings.filter((finding) => finding.severity === severity).length
  const counts = `高风险 ${count('high')} 条、中风险 ${count('medium')} 条、低风险 ${count('low')} 条`
  return `共提出 ${findings.length} 条审查意见：${counts}。AI 意见仅供参考，请以律师专业判断为准。${lack}`
}

/** What was replaced before the sections were sent; empty when nothing was. */
export function describeMaskCounts(sections: MaskCounters[]): string {
  const totals = new Map<string, number>()
  for (const [tag, count] of sections.flatMap(Object.entries<number>)) totals.set(tag, (totals.get(tag) ?? 0) + count)
  const list = [...totals].filter(([, count]) => count > 0).map(([tag, count]) => `${tag} ${count} 处`)
  return list.length ? `发送前已在本机脱敏：${list.join('、')}（报告已自动还原）` : ''
}
