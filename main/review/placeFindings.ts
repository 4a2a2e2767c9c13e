// Where in its clause a finding stands: at the words that it quotes.

import type { ContractClause } from '../../shared/review/contract'
import type { ReviewFinding } from '../../shared/review/report'

export type PlacedFinding = { finding: ReviewFinding; start: number; end: number }

/**
 * The findings that quote a stretch of the clause of their own, in the order of the text. Of two that overlap the first
 * is taken. Words that stand twice in the clause place nothing: the change might hit another term than the one meant.
 */
export function placeFindings({ text }: ContractClause, findings: ReviewFinding[]): PlacedFinding[] {
  const placed = findings
    .flatMap((finding) => {
      const { originalText } = finding
      const start = originalText ? text.indexOf(originalText) : -1
      const isUnique = start !== -1 && text.indexOf(originalText, start + 1) === -1
      return isUnique ? { finding, start, end: start + originalText.length } : []
    })
    .sort((one, other) => one.start - other.start)
  let end = 0
  return placed.filter((place) => {
    const isFree = place.start >= end
    if (isFree) end = place.end
    return isFree
  })
}

/** The clause's text in pieces, with the findings where they stand. */
export function splitAtFindings({ text }: ContractClause, placed: PlacedFinding[]): (string | PlacedFinding)[] {
  let end = 0
  const pieces = placed.flatMap((place) => {
    const before = text.slice(end, place.start)
    end = place.end
    return [before, place]
  })
  return [...pieces, text.slice(end)].filter((piece) => piece !== '')
}
