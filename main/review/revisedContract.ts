// The contract with every suggestion in place that could be placed, to be read through and signed.

import { HeadingLevel, Paragraph } from 'docx'
import type { ReviewReport } from '../../shared/review/report'
import { activeFindings } from '../../shared/review/reviewStatistics'
import { GREY, makeLine, packDocument } from '../documents/exportWord'
import { placeFindings, splitAtFindings } from './placeFindings'
import { contractName, reviewMetaLine } from './reviewText'

export async function reviewReportToRevisedDocxBuffer(report: ReviewReport): Promise<Buffer> {
  const { clauses = [], findings } = report
  if (!clauses.length) throw new Error('这份报告没有保存合同原文，无法生成修改稿；请重新审查后再导出')
  const suggestions = activeFindings(findings).filter(({ suggestedText }) => suggestedText)
  const additions = suggestions.filter(({ clauseIndex }) => clauseIndex === null)
  let applied = 0
  const text = clauses.map((clause) => {
    const placed = placeFindings(
      clause,
      suggestions.filter(({ clauseIndex }) => clauseIndex === clause.index),
    )
    applied += placed.length
    const pieces = splitAtFindings(clause, placed)
    return pieces.map((piece) => (typeof piece === 'string' ? piece : piece.finding.suggestedText)).join('')
  })
  const title = `${contractName(report)}（修改稿）`
  const guide =
    '本稿已直接采纳审查意见中未被「不采纳」的建议改法；请通读定稿，尤其核对金额、日期与当事人信息。AI 建议仅供参考。'
  const count = additions.length ? `，另有 ${additions.length} 条建议补充条款` : ''
  return packDocument(title, [
    makeLine(title, {}, { heading: HeadingLevel.HEADING_1 }),
    makeLine(reviewMetaLine(report), { color: GREY, size: 20 }),
    makeLine(guide, { size: 20 }),
    new Paragraph({}),
    ...text.map((clause) => makeLine(clause, {}, { spacing: { after: 120 } })),
    ...makeAdditions(additions.map(({ title: matter, suggestedText }) => `${matter}：${suggestedText}`)),
    new Paragraph({}),
    makeLine(`共采纳 ${applied} 处条文修改${count}。`),
  ])
}

function makeAdditions(clauses: string[]): Paragraph[] {
  if (!clauses.length) return []
  return [
    new Paragraph({}),
    makeLine('建议补充条款（请自行插入合适位置）', {}, { heading: HeadingLevel.HEADING_2 }),
    ...clauses.map((clause, index) => makeLine(`${index + 1}. ${clause}`, {}, { spacing: { after: 80 } })),
  ]
}
