// The contract with every suggestion in place that could be placed, to be read through and signed.

import { HeadingLevel, Paragraph } from 'docx'
import type { ReviewFinding, ReviewReport } from '../../shared/review/report'
import { activeFindings } from '../../shared/review/reviewStatistics'
import { hasSuggestion } from '../../shared/review/suggestions'
import { GREY, makeLine, packDocument } from '../documents/exportWord'
import { placeFindings, splitAtFindings } from './placeFindings'
import { ADDITIONS_HEADING, additionLines, adoptionLine, revisedOpening, UNMERGED_HEADING } from './reviewText'

export async function reviewReportToRevisedDocxBuffer(report: ReviewReport): Promise<Buffer> {
  const { clauses = [], findings } = report
  if (!clauses.length) throw new Error('这份报告没有保存合同原文，无法生成修改稿；请重新审查后再导出')
  const suggestions = activeFindings(findings).filter(hasSuggestion)
  const additions = suggestions.filter(({ clauseIndex }) => clauseIndex === null)
  const applied = new Set<ReviewFinding>()
  const text = clauses.map((clause) => {
    const own = suggestions.filter(({ clauseIndex }) => clauseIndex === clause.index)
    const placed = placeFindings(clause, own).filter(({ wording }) => wording !== null)
    for (const { finding } of placed) applied.add(finding)
    const pieces = splitAtFindings(clause, placed)
    return pieces.map((piece) => (typeof piece === 'string' ? piece : piece.wording)).join('')
  })
  const unmerged = suggestions.filter((finding) => finding.clauseIndex !== null && !applied.has(finding))
  const { title, facts, guide } = revisedOpening(report, applied.size)
  return packDocument(title, [
    makeLine(title, {}, { heading: HeadingLevel.HEADING_1 }),
    makeLine(facts, { color: GREY, size: 20 }),
    makeLine(guide, { size: 20 }),
    new Paragraph({}),
    ...text.map((clause) => makeLine(clause, {}, { spacing: { after: 120 } })),
    ...makeList(ADDITIONS_HEADING, additions),
    ...makeList(UNMERGED_HEADING, unmerged),
    new Paragraph({}),
    makeLine(adoptionLine(applied.size, additions.length)),
  ])
}

function makeList(heading: string, findings: ReviewFinding[]): Paragraph[] {
  if (!findings.length) return []
  return [
    new Paragraph({}),
    makeLine(heading, {}, { heading: HeadingLevel.HEADING_2 }),
    ...additionLines(findings).map((line) => makeLine(line, {}, { spacing: { after: 80 } })),
  ]
}
