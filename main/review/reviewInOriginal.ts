// The review in a copy of the contract's own Word file. What the program has to say stands in comments: the text is the
// contract's alone, with its tables, blanks and numbers.

import type { ReviewFinding, ReviewReport } from '../../shared/review/report'
import { activeFindings } from '../../shared/review/reviewStatistics'
import { hasSuggestion } from '../../shared/review/suggestions'
import { DocxEditor } from '../documents/docxEditor'
import { isPartlyInRuns, type Stretch } from '../documents/docxRuns'
import { findChanges } from './originalChanges'
import {
  findQuotations,
  type OriginalClause,
  type OriginalContract,
  openOriginalContract,
  type Quotation,
} from './originalContract'
import { placeFindings } from './placeFindings'
import {
  ADDITIONS_HEADING,
  additionLines,
  adoptionLine,
  annotatedOpening,
  commentLines,
  revisedOpening,
  UNMERGED_HEADING,
} from './reviewText'

export type OriginalFormat = 'annotated' | 'revised'

/** Null when the original isn't at hand. */
export function reviewInOriginal(report: ReviewReport, format: OriginalFormat): Uint8Array | null {
  const original = openOriginalContract(report)
  const beginning = findFirstLine(original?.clauses ?? [])
  if (!original || !beginning.length) return null
  const editor = new DocxEditor(original.archive, { author: 'Kestrane', isTracked: format === 'annotated' })
  const active = activeFindings(report.findings)
  const findings = format === 'annotated' ? active : active.filter(hasSuggestion)
  const general = findings.filter(({ clauseIndex }) => clauseIndex === null)
  const placed = original.clauses.flatMap((clause) => changeClause(editor, clause, findings))
  if (format === 'revised') {
    editor.addComment(describeRevision(report, general, placed), beginning)
    return editor.save()
  }
  editor.addComment(Object.values(annotatedOpening(report)), beginning)
  const elsewhere = general.map((finding) => ({ finding, isChanged: false, words: findOnlyWords(original, finding) }))
  for (const { finding, isChanged, words } of [...elsewhere, ...placed]) {
    editor.addComment(commentLines(finding, isChanged), words.length ? words : beginning)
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

/** Two suggestions can't change the same words; comments may stand on them together. */
function changeClause(editor: DocxEditor, clause: OriginalClause, findings: ReviewFinding[]): PlacedInOriginal[] {
  const own = findings.filter(({ clauseIndex }) => clauseIndex === clause.index)
  const wordings = new Map(
    placeFindings(clause, own.filter(hasSuggestion)).map(({ finding, wording }) => [finding, wording]),
  )
  return own.map((finding) => {
    const quotations = findQuoted(clause, finding)
    const wording = wordings.get(finding) ?? null
    const changes = wording === null ? null : findChanges(quotations, wording)
    for (const { stretch, text } of changes ?? []) editor.replaceText(stretch, text)
    const words = quotations.map(({ stretch }) => stretch)
    return { finding, isChanged: changes !== null, words: words.some(isPartlyInRuns) ? words : findFirstLine([clause]) }
  })
}

/** Where a finding on the whole contract quotes it, unless the words stand in several clauses. */
function findOnlyWords({ clauses }: OriginalContract, finding: ReviewFinding): Stretch[] {
  const places = clauses.map((clause) => findQuoted(clause, finding)).filter((quotations) => quotations.length)
  const words = places.length === 1 ? places.flat().map(({ stretch }) => stretch) : []
  return words.some(isPartlyInRuns) ? words : []
}

function findQuoted(clause: OriginalClause, finding: ReviewFinding): Quotation[] {
  return placeFindings(clause, [finding]).flatMap(({ start, end }) => findQuotations(clause, start, end))
}

/** The first that can take a comment. */
function findFirstLine(clauses: OriginalClause[]): Stretch[] {
  const lines = clauses.flatMap((clause) => findQuotations(clause, 0, clause.text.length))
  return lines
    .map(({ stretch }) => stretch)
    .filter(isPartlyInRuns)
    .slice(0, 1)
}

/** Whose side was taken is left out: the contract may reach the other side with the comment in it. */
function describeRevision(report: ReviewReport, additions: ReviewFinding[], placed: PlacedInOriginal[]): string[] {
  const left = placed.flatMap(({ finding, isChanged }) => (isChanged ? [] : finding))
  const changeCount = placed.length - left.length
  const { title, guide } = revisedOpening(report, changeCount)
  return [
    title,
    guide,
    adoptionLine(changeCount, additions.length),
    ...(additions.length ? [ADDITIONS_HEADING, ...additionLines(additions)] : []),
    ...(left.length ? [UNMERGED_HEADING, ...additionLines(left)] : []),
    '发出合同前请删去这条批注。',
  ]
}
