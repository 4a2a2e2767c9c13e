// What a report says of itself: what it found, how many of its citations were verified, and who wrote its findings. The page
// and every document use the same sentences.

import { LAW_STATUS_LABELS } from '../library/lawStatus'
import type { LawStatus } from '../library/laws'
import type { ReviewFinding, ReviewLawRef, ReviewReport, ReviewSeverity } from './report'

/** The gravest first. */
export const REVIEW_SEVERITY_LABELS: Record<ReviewSeverity, string> = {
  high: '高风险',
  medium: '中风险',
  low: '低风险',
}

/** Those that the lawyer hasn't dismissed. Every count and document goes by them. */
export function activeFindings(findings: ReviewFinding[]): ReviewFinding[] {
  return findings.filter(({ userState }) => userState !== 'dismissed')
}

/** The report with a finding changed or added, and a summary that is true of it. */
export function putFinding(report: ReviewReport, finding: ReviewFinding): ReviewReport {
  const isKnown = report.findings.some(({ id }) => id === finding.id)
  const findings = isKnown
    ? report.findings.map((old) => (old.id === finding.id ? finding : old))
    : [...report.findings, finding]
  return { ...report, findings, summary: buildSummary(findings, report.missingSections) }
}

/** `missing` names the sections that no model got through: without a word of them the report would look whole. */
export function buildSummary(findings: ReviewFinding[], missing: string[] = []): string {
  const lack = missing.length
    ? `有 ${missing.length} 节没有审查完：${missing.join('、')}。这些方面的风险不在本报告里，重新审查可以补上。`
    : ''
  const active = activeFindings(findings)
  if (!active.length && findings.length) return `共提出 ${findings.length} 条审查意见，律师均未采纳。${lack}`
  if (!active.length) {
    return lack ? `已审查的部分未发现实质性风险。${lack}` : '本次审查未发现实质性风险，请结合业务背景复核。'
  }
  const count = (severity: ReviewSeverity) => active.filter((finding) => finding.severity === severity).length
  const counts = `高风险 ${count('high')} 条、中风险 ${count('medium')} 条、低风险 ${count('low')} 条`
  return `共提出 ${active.length} 条审查意见：${counts}。AI 意见仅供参考，请以律师专业判断为准。${lack}`
}

/** Why a citation isn't verified; undefined for one whose article is there, is in force, and says what is quoted. */
export function describeCitationFault({ articleId, status, quotation }: ReviewLawRef): string | undefined {
  if (!articleId) return '未核实'
  if (status) return LAW_STATUS_LABELS[status as LawStatus] ?? '效力不明'
  return quotation === 'differs' ? '引文与原文不符' : undefined
}

export type LawRefCounts = {
  total: number
  verified: number
  unverified: number
  /** Of the verified ones. */
  quoted: number
  onEditedText: number
}

export function summarizeLawRefs(findings: ReviewFinding[]): LawRefCounts {
  // Archived findings may lack the list.
  const refs = activeFindings(findings).flatMap(({ lawRefs }) => lawRefs ?? [])
  const verified = refs.filter((ref) => !describeCitationFault(ref))
  const quoted = verified.filter(({ quotation }) => quotation === 'matches').length
  const onEditedText = refs.filter(({ isUserModified }) => isUserModified).length
  return {
    total: refs.length,
    verified: verified.length,
    unverified: refs.length - verified.length,
    quoted,
    onEditedText,
  }
}

export function describeLawRefVerification(counts: LawRefCounts): string {
  const { total, verified, unverified, quoted, onEditedText } = counts
  if (total === 0) return '本报告未引用具体法条。'
  const editedNote = onEditedText > 0 ? `其中 ${onEditedText} 条命中的是你修订过的条文，已不是官方原文。` : ''
  const quotedNote =
    quoted === verified
      ? '引文与原文一致'
      : `${quoted > 0 ? `其中 ${quoted} 条的引文与原文一致，其余` : ''}没有逐字引用，含义请对照原文`
  const checked = verified > 0 ? `在本地法库中存在且现行有效，${quotedNote}` : ''
  return unverified === 0
    ? `本报告引用法律依据 ${total} 条，全部${checked}。${editedNote}`
    : `本报告引用法律依据 ${total} 条，${verified > 0 ? `其中 ${verified} 条${checked}；` : ''}${unverified} 条未核实、已失效或引文不符（已在对应意见中标注，请人工复核）。${editedNote}`
}

export type AuthorshipCounts = { ai: number; edited: number; added: number; dismissed: number }

/** Counts all findings. Those of the fixed rules are among the first. */
export function summarizeAuthorship(findings: ReviewFinding[]): AuthorshipCounts {
  const counts = { ai: 0, edited: 0, added: 0, dismissed: 0 }
  for (const { userState } of findings) counts[userState ?? 'ai'] += 1
  return counts
}

/** Empty while the lawyer hasn't touched anything. */
export function describeAuthorship({ ai, edited, added, dismissed }: AuthorshipCounts): string {
  if (edited + added + dismissed === 0) return ''
  const parts = [
    `AI 原始意见 ${ai} 条`,
    edited > 0 && `律师修改 ${edited} 条`,
    added > 0 && `律师补充 ${added} 条`,
    dismissed > 0 && `不采纳 ${dismissed} 条（未列入）`,
  ]
  return `${parts.filter(Boolean).join('，')}。`
}
