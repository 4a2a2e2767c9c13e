// The report as a page to be printed, with the findings that the lawyer hasn't dismissed.

import type { ReviewFinding, ReviewReport } from '../../shared/review/report'
import { activeFindings } from '../../shared/review/reviewStatistics'
import { pageHtml } from '../documents/exportHtml'
import { escapeXml } from '../documents/xml'
import {
  authorshipLine,
  citationList,
  findingHeading,
  REVIEW_REPORT_TITLE,
  reviewMetaLine,
  verificationLine,
} from './reviewText'

export function reviewReportToHtml(report: ReviewReport): string {
  const authorship = authorshipLine(report)
  return pageHtml(
    [
      `<h1>${REVIEW_REPORT_TITLE}</h1>`,
      `<p class="meta">${toHtml(reviewMetaLine(report))}</p>`,
      `<p>${toHtml(report.summary)}</p>`,
      `<p class="meta">${toHtml(verificationLine(report))}</p>`,
      authorship && `<p class="meta">${toHtml(authorship)}</p>`,
      ...activeFindings(report.findings).map((finding, index) => findingToHtml(finding, index + 1)),
    ].join(''),
  )
}

function findingToHtml(finding: ReviewFinding, number: number): string {
  const { analysis, originalText, suggestedText } = finding
  const citations = citationList(finding)
  return [
    `<h3 class="note-title">${toHtml(findingHeading(finding, number))}</h3>`,
    analysis && `<p>${toHtml(analysis)}</p>`,
    originalText && `<blockquote>${toHtml(`原文：${originalText}`)}</blockquote>`,
    suggestedText && `<blockquote><strong>${toHtml(`建议：${suggestedText}`)}</strong></blockquote>`,
    citations && `<p class="note-meta">${toHtml(`法律依据：${citations}`)}</p>`,
  ].join('')
}

function toHtml(text: string): string {
  return escapeXml(text).replaceAll('\n', '<br>')
}
