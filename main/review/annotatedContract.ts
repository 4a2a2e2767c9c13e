// The contract with the review in it: every finding is a comment, every suggested wording a tracked change that the lawyer
// accepts or rejects in Word.

import {
  CommentRangeEnd,
  CommentRangeStart,
  CommentReference,
  DeletedTextRun,
  HeadingLevel,
  type ICommentOptions,
  InsertedTextRun,
  Paragraph,
  type ParagraphChild,
  TextRun,
} from 'docx'
import type { ContractClause } from '../../shared/review/contract'
import type { ReviewFinding, ReviewReport } from '../../shared/review/report'
import { activeFindings } from '../../shared/review/reviewStatistics'
import { GREY, makeLine, makeRun, packDocument, runOptions } from '../documents/exportWord'
import { type PlacedFinding, placeFindings, splitAtFindings } from './placeFindings'
import { annotatedOpening, commentLines } from './reviewText'

export async function reviewReportToAnnotatedDocxBuffer(report: ReviewReport): Promise<Buffer> {
  const { clauses = [], findings } = report
  if (!clauses.length) throw new Error('这份报告没有保存合同原文，无法生成批注版；请重新审查后再导出')
  const active = activeFindings(findings)
  const comments = new Comments()
  const { title, facts, guide } = annotatedOpening(report)
  // Comments are numbered in the order in which their paragraphs are made.
  const paragraphs = [
    ...makeGeneralFindings(
      active.filter(({ clauseIndex }) => clauseIndex === null),
      comments,
    ),
    ...clauses.map((clause) => {
      const own = active.filter(({ clauseIndex }) => clauseIndex === clause.index)
      return new Paragraph({ spacing: { after: 120 }, children: annotateClause(clause, own, comments) })
    }),
  ]
  return packDocument(
    title,
    [
      makeLine(title, {}, { heading: HeadingLevel.HEADING_1 }),
      makeLine(facts, { color: GREY, size: 20 }),
      makeLine(guide, { size: 20 }),
      new Paragraph({}),
      ...paragraphs,
    ],
    comments.list,
  )
}

const AUTHOR = 'Kestrane'

class Comments {
  readonly list: ICommentOptions[] = []
  readonly #date = new Date()

  /** Answers the comment's number. */
  add(finding: ReviewFinding, isChanged = false): number {
    const id = this.list.length
    const children = commentLines(finding, isChanged).map((line) => makeLine(line, { size: 20 }))
    this.list.push({ id, author: AUTHOR, date: this.#date, children })
    return id
  }

  /** What marks a change that belongs to a comment. */
  change(id: number) {
    return { id, author: AUTHOR, date: this.#date.toISOString() }
  }
}

function makeGeneralFindings(findings: ReviewFinding[], comments: Comments): Paragraph[] {
  if (!findings.length) return []
  const lines = findings.map((finding) => {
    const id = comments.add(finding)
    return new Paragraph({ children: [new CommentRangeStart(id), makeRun(`· ${finding.title}`), ...endComment(id)] })
  })
  return [makeLine('整体与缺失事项', {}, { heading: HeadingLevel.HEADING_2 }), ...lines, new Paragraph({})]
}

/** A finding that has no words of its own in the clause is a comment on all of it. */
function annotateClause(clause: ContractClause, findings: ReviewFinding[], comments: Comments): ParagraphChild[] {
  const placed = placeFindings(clause, findings)
  const text = splitAtFindings(clause, placed).flatMap((piece) =>
    typeof piece === 'string' ? makeRun(piece) : makeChange(piece, comments),
  )
  const isPlaced = new Set(placed.map(({ finding }) => finding))
  const others = findings.filter((finding) => !isPlaced.has(finding)).map((finding) => comments.add(finding))
  return [...others.map((id) => new CommentRangeStart(id)), ...text, ...others.flatMap(endComment)]
}

function makeChange({ finding, words, wording }: PlacedFinding, comments: Comments): ParagraphChild[] {
  const id = comments.add(finding, wording !== null)
  const change = comments.change(id)
  const runs =
    wording === null
      ? [makeRun(words)]
      : [
          new DeletedTextRun({ ...runOptions(words), ...change }),
          ...(wording ? [new InsertedTextRun({ ...runOptions(wording), ...change })] : []),
        ]
  return [new CommentRangeStart(id), ...runs, ...endComment(id)]
}

function endComment(id: number): ParagraphChild[] {
  return [new CommentRangeEnd(id), new TextRun({ children: [new CommentReference(id)] })]
}
