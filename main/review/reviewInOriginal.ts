// The review in a copy of the contract's own Word file. What the program has to say stands in comments: the text is the
// contract's alone, with its tables, blanks and numbers.

import type { ReviewFinding, ReviewReport } from '../../shared/review/report'
import { activeFindings } from '../../shared/review/reviewStatistics'
import { DocxEditor } from '../documents/docxEditor'
import { isPartlyInRuns, type Stretch } from '../documents/docxRuns'
import { findChanges } from './originalChanges'
import { findQuotations, type OriginalClause, openOriginalContract } from './originalContract'
import { placeFindings } from './placeFindings'
import {
  ADDITIONS_HEADING,
  additionLines,
  adoptionLine,
  annotatedOpening,
  commentLines,
  revisedOpening,
} from './reviewText'

export type OriginalFormat = 'annotated' | 'revised'

/** Null when the original isn't at hand. */
export function reviewInOriginal(report: ReviewReport, format: OriginalFormat): Uint8Array | null {
  const original = openOriginalContract(report)
  const beginning = findFirstLine(original?.clauses ?? [])
  if (!original || !beginning.length) return null
  const editor = new DocxEditor(original.archive, { author: 'Kestrane', isTracked: format === 'annotated' })
  const active = activeFindings(report.findings)
  const findings = format === 'annotated' ? active : active.filter(({ suggestedText }) => suggestedText)
  const general = findings.filter(({ clauseIndex }) => clauseIndex === null)
  const placed = original.clauses.flatMap((clause) => changeClause(editor, clause, findings))
  if (format === 'revised') {
    editor.addComment(describeRevision(report, general, placed), beginning)
    return editor.save()
  }
  editor.addComment(Object.values(annotatedOpening(report)), beginning)
  for (const finding of general) editor.addComment(describeFinding(finding), beginning)
  for (const { finding, isChanged, words } of placed) {
    editor.addComment(describeFinding(finding, isChanged), words.length ? words : beginning)
  }
  return editor.save()
}

type PlacedInOriginal = {
  finding: ReviewFinding
  /** Whether its wording stands in the contract now. */
  isChanged: boolean
  /** What it is about. */
  words: Stretch[]
}

function changeClause(editor: DocxEditor, clause: OriginalClause, findings: ReviewFinding[]): PlacedInOriginal[] {
  const own = findings.filter(({ clauseIndex }) => clauseIndex === clause.index)
  const places = new Map(placeFindings(clause, own).map((place) => [place.finding, place]))
  return own.map((finding) => {
    const place = places.get(finding)
    const quotations = place ? findQuotations(clause, place.start, place.end) : []
    const changes = finding.suggestedText ? findChanges(quotations, finding.suggestedText) : null
    for (const { stretch, text } of changes ?? []) editor.replaceText(stretch, text)
    const words = quotations.map(({ stretch }) => stretch)
    return { finding, isChanged: changes !== null, words: words.some(isPartlyInRuns) ? words : findFirstLine([clause]) }
  })
}

/** The first that can take a comment. */
function findFirstLine(clauses: OriginalClause[]): Stretch[] {
  const lines = clauses.flatMap((clause) => findQuotations(clause, 0, clause.text.length))
  return lines
    .map(({ stretch }) => stretch)
    .filter(isPartlyInRuns)
    .slice(0, 1)
}

/** A wording that no change shows stands in the comment. */
function describeFinding(finding: ReviewFinding, isChanged = false): string[] {
  const { suggestedText } = finding
  return [...commentLines(finding), ...(suggestedText && !isChanged ? [`建议：${suggestedText}`] : [])]
}

/** Whose side was taken is left out: the contract may reach the other side with the comment in it. */
function describeRevision(report: ReviewReport, additions: ReviewFinding[], placed: PlacedInOriginal[]): string[] {
  const left = placed.flatMap(({ finding, isChanged }) => (isChanged ? [] : finding))
  const { title, guide } = revisedOpening(report)
  return [
    title,
    guide,
    adoptionLine(placed.length - left.length, additions.length),
    ...(additions.length ? [ADDITIONS_HEADING, ...additionLines(additions)] : []),
    ...(left.length ? ['没有合入的修改建议（请自行改到条文里）', ...additionLines(left)] : []),
    '发出合同前请删去这条批注。',
  ]
}
