// The wording that all documents of a review share.

import { localTimeString } from '../../shared/base/dates'
import type { ReviewFinding, ReviewReport, ReviewStance } from '../../shared/review/report'
import {
  describeAuthorship,
  describeLawRefVerification,
  REVIEW_SEVERITY_LABELS,
  summarizeAuthorship,
  summarizeLawRefs,
} from '../../shared/review/reviewStatistics'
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
    .map(({ lawTitle, displayNumber, articleId }) => `《${lawTitle}》${displayNumber}${articleId ? '' : '（未核实）'}`)
    .join('；')
}

/** The contract's name without its extension. */
export function contractName({ fileName }: Pick<ReviewReport, 'fileName'>): string {
  return fileName.replace(/\.[^.]+$/, '')
}
