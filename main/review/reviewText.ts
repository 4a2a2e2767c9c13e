// The wording that all documents of a review share.

import { localTimeString } from '../../shared/base/dates'
import type { ReviewFinding, ReviewReport, ReviewStance } from '../../shared/review/report'
import {
  describeAuthorship,
  describeCitationFault,
  describeLawRefVerification,
  REVIEW_SEVERITY_LABELS,
  summarizeAuthorship,
  summarizeLawRefs,
} from '../../shared/review/reviewStatistics'
import { hasSuggestion } from '../../shared/review/suggestions'
import { getPlaybookLabel } from './checklists'

export const REVIEW_REPORT_TITLE = '合同审查报告'

export const REVIEW_STANCE_LABELS: Record<ReviewStance, string> = {
  party_a: '甲方立场',
  party_b: '乙方立场',
  neutral: '中立立场',
  party: '当事人立场',
}

/** Older reports have no label of their own, and may hold a stance that is gone. */
export function reviewStanceLabel({ stance, stanceLabel }: Pick<ReviewReport, 'stance' | 'stanceLabel'>): string {
  return stanceLabel || REVIEW_STANCE_LABELS[stance] || REVIEW_STANCE_LABELS.neutral
}

/** Of what contract, for whom, when and by which model. */
export function reviewMetaLine(report: ReviewReport): string {
  const { fileName, contractType, reviewedAt, model } = report
  const reviewedWhen = localTimeString(new Date(reviewedAt))
  return [
    fileName,
    getPlaybookLabel(contractType),
    reviewStanceLabel(report),
    `审查时间 ${reviewedWhen}`,
    `模型 ${model}`,
  ].join(' · ')
}

export function verificationLine({ findings }: ReviewReport): string {
  return describeLawRefVerification(summarizeLawRefs(findings))
}

/** Empty while the lawyer hasn't touched anything. */
export function authorshipLine({ findings }: ReviewReport): string {
  return describeAuthorship(summarizeAuthorship(findings))
}

/** `number` counts the findings of the document, from 1. */
export function findingHeading({ severity, title, clauseHeading, source }: ReviewFinding, number: number): string {
  const place = source === 'rule' ? `${clauseHeading} · 规则校验` : clauseHeading
  return `${number}. [${REVIEW_SEVERITY_LABELS[severity]}] ${title}（${place}）`
}

/** Empty without citations. */
export function citationList({ lawRefs = [] }: ReviewFinding): string {
  return lawRefs
    .map((lawRef) => {
      const fault = describeCitationFault(lawRef)
      return `《${lawRef.lawTitle}》${lawRef.displayNumber}${fault ? `（${fault}）` : ''}`
    })
    .join('；')
}

/** The contract's name without its extension. */
export function contractName({ fileName }: Pick<ReviewReport, 'fileName'>): string {
  return fileName.replace(/\.[^.]+$/, '')
}

/** What a contract with a review in it says of itself. */
type Opening = { title: string; facts: string; guide: string }

export function annotatedOpening(report: ReviewReport): Opening {
  return {
    title: `${contractName(report)}（Kestrane审查批注版）`,
    facts: reviewMetaLine(report),
    guide: '批注为审查意见，红色修订为建议改法，可在 Word 中逐条接受或拒绝。AI 意见仅供参考。',
  }
}

export function revisedOpening(report: ReviewReport, changeCount: number): Opening {
  return {
    title: `${contractName(report)}（修改稿）`,
    facts: reviewMetaLine(report),
    guide: changeCount
      ? '本稿已直接采纳审查意见中未被「不采纳」、又能合入条文的建议改法；请通读定稿，尤其核对金额、日期与当事人信息。AI 建议仅供参考。'
      : '本稿的条文与原合同相同：没有可以直接合入的建议改法。',
  }
}

/** The paragraphs of a finding's comment. A suggested wording that no change shows stands there too. */
export function commentLines(finding: ReviewFinding, isChanged: boolean): string[] {
  const { severity, source, title, analysis, suggestedText } = finding
  const citations = citationList(finding)
  const heading = `[${REVIEW_SEVERITY_LABELS[severity]}]${source === 'rule' ? '（规则校验）' : ''} ${title}`
  const suggestion = isChanged || !hasSuggestion(finding) ? '' : `建议：${suggestedText}`
  return [heading, analysis, citations && `依据：${citations}`, suggestion].filter(Boolean)
}

export const ADDITIONS_HEADING = '建议补充条款（请自行插入合适位置）'

/** What a revised contract lacks although the lawyer has kept it. */
export const UNMERGED_HEADING = '没有合入的修改建议（请自行改到条文里）'

export function additionLines(additions: ReviewFinding[]): string[] {
  return additions.map(({ title, suggestedText }, index) => `${index + 1}. ${title}：${suggestedText}`)
}

export function adoptionLine(changeCount: number, additionCount: number): string {
  const additions = additionCount ? `，另有 ${additionCount} 条建议补充条款` : ''
  return `共采纳 ${changeCount} 处条文修改${additions}。`
}
