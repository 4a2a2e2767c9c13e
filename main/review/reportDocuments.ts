// The report as a Word document and as a page to be printed. Both hold the findings that the lawyer hasn't dismissed.

import { HeadingLevel, type Paragraph } from 'docx'
import type { ReviewFinding, ReviewReport } from '../../shared/review/report'
import { activeFindings, describeLawRefVerification, summarizeLawRefs } from '../../shared/review/reviewStatistics'
import { escapeHtml, pageHtml } from '../documents/exportHtml'
import { GREY, makeLine, packDocument } from '../documents/exportWord'
import { authorshipLine, citationList, contractName, findingHeading, reviewMetaLine } from './reviewText'

const TITLE = '合同审查报告'
/** A quarter of an inch, in twentieths of a point. */
const INDENT = { left: 360 }

export function reviewReportToDocxBuffer(report: ReviewReport): Promise<Buffer> {
  const authorship = authorshipLine(report)
  return packDocument(`${TITLE} ${contractName(report)}`, [
    makeLine(TITLE, {}, { heading: HeadingLevel.TITLE }),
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

export function reviewReportToHtml(report: ReviewReport): string {
  const authorship = authorshipLine(report)
  return pageHtml(
    [
      `<h1>${TITLE}</h1>`,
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

function verificationLine({ findings }: ReviewReport): string {
  return describeLawRefVerification(summarizeLawRefs(findings))
}

function toHtml(text: string): string {
  return escapeHtml(text).replaceAll('\n', '<br>')
}
