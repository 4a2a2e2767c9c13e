// The report as a Word document, with the findings that the lawyer hasn't dismissed.

import { HeadingLevel, type Paragraph } from 'docx'
import type { ReviewFinding, ReviewReport } from '../../shared/review/report'
import { activeFindings } from '../../shared/review/reviewStatistics'
import { GREY, makeLine, packDocument } from '../documents/exportWord'
import {
  authorshipLine,
  citationList,
  contractName,
  findingHeading,
  REVIEW_REPORT_TITLE,
  reviewMetaLine,
  verificationLine,
} from './reviewText'

/** A quarter of an inch, in twentieths of a point. */
const INDENT = { left: 360 }

export function reviewReportToDocxBuffer(report: ReviewReport): Promise<Buffer> {
  const authorship = authorshipLine(report)
  return packDocument(`${REVIEW_REPORT_TITLE} ${contractName(report)}`, [
    makeLine(REVIEW_REPORT_TITLE, {}, { heading: HeadingLevel.TITLE }),
    makeLine(reviewMetaLine(report), { color: GREY, size: 20 }, { spacing: { after: 120 } }),
    makeLine(report.summary, {}, { spacing: { after: 120 } }),
    makeLine(verificationLine(report), { size: 20 }, { spacing: { after: authorship ? 80 : 240 } }),
    ...(authorship ? [makeLine(authorship, { color: GREY, size: 18 }, { spacing: { after: 240 } })] : []),
    ...activeFindings(report.findings).flatMap((finding, index) => makeFinding(finding, index + 1)),
  ])
}

function makeFinding(finding: ReviewFinding, number: number): Paragraph[] {
  const { analysis, originalText, suggestedText } = finding
  const citations = citationList(finding)
  const quoted = { indent: INDENT, spacing: { after: 60 } }
  return [
    makeLine(findingHeading(finding, number), {}, { heading: HeadingLevel.HEADING_2 }),
    ...(analysis ? [makeLine(analysis, {}, { spacing: { after: 80 } })] : []),
    ...(originalText ? [makeLine(`原文：${originalText}`, { color: '888888' }, quoted)] : []),
    ...(suggestedText ? [makeLine(`建议：${suggestedText}`, { bold: true }, quoted)] : []),
    ...(citations
      ? [makeLine(`法律依据：${citations}`, { color: '444444', size: 20 }, { spacing: { after: 120 } })]
      : []),
  ]
}
