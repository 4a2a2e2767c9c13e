// A suggested wording in the place of the quoted words, line by line: each stays in its own paragraph or table cell.

import { TAB } from '../documents/docxPieces'
import { isWhollyInRuns, type Stretch } from '../documents/docxRuns'
import { type Quotation, withoutBlanks } from './originalContract'

export type Change = { stretch: Stretch; text: string }

/**
 * Null when the wording can't take the place of the words: it has fewer lines, or changes what stands before a tab or is
 * kept by Word itself, such as a number or a field.
 */
export function findChanges(quotations: Quotation[], wording: string): Change[] | null {
  const lines = wording.trim().split(/\s*\n\s*/)
  if (!quotations.length || lines.length < quotations.length) return null
  // What has no counterpart goes on in the last line.
  const texts = [...lines.splice(0, quotations.length - 1), lines.join('\n')]
  const changes = quotations.flatMap((quotation, index) => findChange(quotation, texts[index] ?? ''))
  return changes.includes(null) ? null : changes.filter((change) => change !== null)
}

function findChange({ text, stretch, number }: Quotation, wording: string): (Change | null)[] {
  const wanted = withoutBlanks(wording)
  if (wanted === withoutBlanks(text)) return []
  const { pieces, start, end } = stretch
  const written = pieces.map((piece) => piece.text).join('')
  const firstColumns = written.slice(start, written.lastIndexOf(TAB, end - 1) + 1)
  const kept = number + withoutBlanks(firstColumns)
  const rest = { pieces, start: start + firstColumns.length, end }
  if (!wanted.startsWith(kept) || !isWhollyInRuns(rest)) return [null]
  return [{ stretch: rest, text: wording.replace(new RegExp(`^(?:\\s*\\S){${kept.length}}\\s*`), '') }]
}
