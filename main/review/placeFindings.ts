// Where in its clause a finding stands: at the words that it quotes.

import type { ContractClause } from '../../shared/review/contract'
import type { ReviewFinding } from '../../shared/review/report'
import { readSuggestion } from '../../shared/review/suggestions'

export type PlacedFinding = {
  finding: ReviewFinding
  start: number
  end: number
  /** What stands there. */
  words: string
}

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
      if (!isUnique) return []
      const end = start + originalText.length
      const place = readSuggestion(finding) === '' ? takeComma(text, start, end) : { start, end }
      return { finding, ...place, words: text.slice(place.start, place.end) }
    })
    .sort((one, other) => one.start - other.start)
  let end = 0
  return placed.filter((place) => {
    const isFree = place.start >= end
    if (isFree) end = place.end
    return isFree
  })
}

/** Words that are to go take the comma along that has parted them from the others. */
function takeComma(text: string, start: number, end: number) {
  if (/[，、；]/.test(text.charAt(end))) return { start, end: end + 1 }
  const isLast = /^(?:。|\n|$)/.test(text.slice(end, end + 1))
  return isLast && /[，、；]/.test(text.charAt(start - 1)) ? { start: start - 1, end } : { start, end }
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
