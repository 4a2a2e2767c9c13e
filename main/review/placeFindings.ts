// Where in its clause a finding stands: at the words that it quotes.

import type { ContractClause } from '../../shared/review/contract'
import type { ReviewFinding } from '../../shared/review/report'
import { readSuggestion } from '../../shared/review/suggestions'
import { findLineNumber, NUMBER } from './contractText'
import { fitWording } from './fitWording'
import type { Stretch } from './rewrittenWords'

export type PlacedFinding = {
  finding: ReviewFinding
  start: number
  end: number
  /** What stands there. */
  words: string
  /** What is to stand there; null without a suggestion. */
  wording: string | null
}

/**
 * The findings that quote a stretch of the clause of their own, in the order of the text. Of two that overlap the one with a
 * suggestion is taken, else the first. Words that stand twice in the clause place nothing: the change might hit another term
 * than the one meant.
 */
export function placeFindings({ text }: ContractClause, findings: ReviewFinding[]): PlacedFinding[] {
  const placed = findings
    .flatMap((finding) => {
      const { originalText } = finding
      const start = originalText ? text.indexOf(originalText) : -1
      const isUnique = start !== -1 && text.indexOf(originalText, start + 1) === -1
      if (!isUnique) return []
      const quotation = { start, end: start + originalText.length }
      const suggestion = readSuggestion(finding)
      const fitted = suggestion ? fitWording(suggestion, text, quotation) : { ...quotation, wording: suggestion }
      const place = fitted.wording === '' ? { ...fitted, ...takeComma(text, fitted) } : fitted
      return { finding, ...place, words: text.slice(place.start, place.end) }
    })
    .sort((one, other) => Number(one.wording === null) - Number(other.wording === null) || one.start - other.start)
  const taken: PlacedFinding[] = []
  for (const place of placed) {
    if (taken.every(({ start, end }) => place.end <= start || place.start >= end)) taken.push(place)
  }
  taken.sort((one, other) => one.start - other.start)
  return nameDeleted(text, taken)
}

/** In the place of a whole clause or item. Its number stays, since the contract cites the others by theirs. */
const DELETED = '（删除）'

/** A line that would lose all its words says so. */
function nameDeleted(text: string, placed: PlacedFinding[]): PlacedFinding[] {
  const deletions = placed.filter(({ wording }) => wording === '')
  const left = deletions.reduce(
    (rest, { start, end, words }) => rest.slice(0, start) + words.replace(/./g, ' ') + rest.slice(end),
    text,
  )
  const lines = Array.from(text.matchAll(/.+/g), ({ index: start, 0: line }) => {
    const end = start + line.length
    const number = findLineNumber(line)
    const isEmpty = !/[\p{L}\p{N}]/u.test(left.slice(start, end).replace(NUMBER, ''))
    return { start, number, isEmpty, deletions: deletions.filter((place) => place.start < end && place.end > start) }
  })
  return placed.map((place) => {
    const own = lines.filter((line) => line.deletions.includes(place))
    const wording = own
      .map(({ start, number, isEmpty, deletions: [first] }) =>
        isEmpty && first === place ? (place.start <= start ? number : '') + DELETED : '',
      )
      .join('\n')
    return wording.trim() ? { ...place, wording } : place
  })
}

/** Words that are to go take the comma along that has parted them from the others, and a whole sentence its full stop. The number
 *  of their line stays. */
function takeComma(text: string, quotation: Stretch): Stretch {
  const { end } = quotation
  const next = text.charAt(end)
  const [line = ''] = text.slice(0, quotation.start).split('\n').slice(-1)
  const [quoted = ''] = text.slice(quotation.start, end).split('\n', 1)
  const start = quotation.start + (line === '' ? findLineNumber(quoted + next).length : 0)
  // That of 1、 belongs to the number.
  const before = line.replace(NUMBER, '')
  const isSentence = next === '。' && /(?:^|[。；：])$/.test(before)
  if (isSentence || /[，、；]/.test(next)) return { start, end: end + 1 }
  const isLast = /^(?:。|\n|$)/.test(next)
  return isLast && /[，、；]$/.test(before) ? { start: start - 1, end } : { start, end }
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
