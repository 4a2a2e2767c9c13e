// A suggested wording in the place of the quoted words. Each line stays in its own paragraph or table cell, and what the
// wording leaves as it was isn't touched: a defined term stays bold, a footnote stays at its word.

import { compareWordings, type TextChange, withoutBlanks } from '../../shared/base/compareWordings'
import { TAB } from '../documents/docxPieces'
import { canReplace, type Stretch } from '../documents/docxRuns'
import type { Quotation } from './originalContract'

export type Change = { stretch: Stretch; text: string }

/**
 * Null when the wording can't take the place of the words: it has fewer lines, joins two columns, or changes what Word
 * keeps itself, such as a number or a field. Neither may a paragraph lose all its words, since its number would stay.
 */
export function findChanges(quotations: Quotation[], wording: string): Change[] | null {
  const written = wording.trim().split(/\s*\n\s*/)
  // A model may write the cells of a row side by side.
  const cells = wording.trim().split(/\s+/)
  const lines = written.length === 1 && cells.length === quotations.length ? cells : written
  if (!quotations.length || lines.length < quotations.length) return null
  // What has no counterpart goes on in the last line.
  const texts = [...lines.splice(0, quotations.length - 1), lines.join('\n')]
  const changes = quotations.map((quotation, index) => findLineChanges(quotation, texts[index] ?? ''))
  return changes.includes(null) ? null : changes.flatMap((change) => change ?? [])
}

function findLineChanges({ text, stretch, number }: Quotation, wording: string): Change[] | null {
  if (withoutBlanks(wording) === withoutBlanks(text)) return []
  const { pieces, start, end } = stretch
  const written = pieces.map((piece) => piece.text).join('')
  if (!wording && !withoutBlanks(written.slice(0, start) + written.slice(end))) return null
  const words = start < end ? dropNumber(wording, number) : null
  if (words === null) return null
  const changes = compareWordings(written.slice(start, end), words).map((change) =>
    leaveTabs(written, { text: change.text, start: start + change.start, end: start + change.end }),
  )
  const isPossible = changes.every(
    (change) => !written.slice(change.start, change.end).includes(TAB) && canReplace({ ...change, pieces }),
  )
  return isPossible
    ? changes.map(({ text: added, ...place }) => ({ stretch: { ...place, pieces }, text: added }))
    : null
}

/** Without the number that Word sets. Null when the wording changes it. */
function dropNumber(wording: string, number: string): string | null {
  if (!withoutBlanks(wording).startsWith(number)) return null
  return number ? wording.replace(new RegExp(`^(?:\\s*\\S){${number.length}}\\s*`), '') : wording
}

/** The columns stay apart: a change at the edge of one ends before the tab. */
function leaveTabs(written: string, { start, end, text }: TextChange): TextChange {
  const words = written.slice(start, end)
  if (!words.includes(TAB)) return { start, end, text }
  const last = start + words.trimEnd().length
  return { start: Math.min(last, end - words.trimStart().length), end: last, text: text.trim() }
}
