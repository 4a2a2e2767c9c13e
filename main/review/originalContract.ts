// The Word file that a contract came in, and where in it the words of a clause stand.

import fs from 'node:fs'
import { withoutBlanks } from '../../shared/base/compareWordings'
import type { ContractClause } from '../../shared/review/contract'
import type { ReviewReport } from '../../shared/review/report'
import { type Archive, openArchive } from '../documents/archive'
import type { Stretch } from '../documents/docxRuns'
import { type DocxLine, readDocxLines } from '../documents/docxText'
import { cleanLines } from './contractLines'

export type OriginalContract = { archive: Archive; clauses: OriginalClause[] }
export type OriginalClause = ContractClause & { lines: OriginalLine[] }
/** A line as the clause has it, and as it stands in the file. */
type OriginalLine = { text: string; source: DocxLine }

/** Null when the contract was no Word file, is gone, or says something else by now. */
export function openOriginalContract({ filePath, clauses = [] }: ReviewReport): OriginalContract | null {
  if (!filePath || !clauses.length) return null
  try {
    const archive = openArchive(fs.readFileSync(filePath))
    const text = clauses.map((clause) => clause.text).join('\n')
    // Older reports have no underlined blanks.
    const lines = [false, true]
      .map((hidesBlanks) => readOriginalLines(archive, hidesBlanks))
      .find((read) => read.map((line) => line.text).join('\n') === text)
    if (!lines) return null
    return {
      archive,
      clauses: clauses.map((clause) => ({ ...clause, lines: lines.splice(0, clause.text.split('\n').length) })),
    }
  } catch (error) {
    console.error('The original of a contract was not read:', error)
    return null
  }
}

function readOriginalLines(archive: Archive, hidesBlanks: boolean): OriginalLine[] {
  return readDocxLines(archive, { keepBreaks: true, hidesBlanks }).flatMap((source) =>
    cleanLines([source.text]).map((text) => ({ text, source })),
  )
}

/** Words within one line. */
export type Quotation = {
  text: string
  stretch: Stretch
  /** What Word sets itself before them, without blanks: the file doesn't hold it. */
  number: string
}

/** The words between two places of the clause's text. */
export function findQuotations({ lines }: OriginalClause, start: number, end: number): Quotation[] {
  let place = 0
  return lines.flatMap((line) => {
    const quotation = findInLine(line, Math.max(start - place, 0), Math.max(end - place, 0))
    place += line.text.length + 1
    return quotation ?? []
  })
}

/** Only blanks differ between the line and its source, but for the number. */
function findInLine({ text, source: { pieces } }: OriginalLine, start: number, end: number): Quotation | null {
  const written = pieces.map((piece) => piece.text).join('')
  const places = Array.from(written.matchAll(/\S/g), ({ index }) => index)
  const quoted = withoutBlanks(text.slice(start, end))
  const first = withoutBlanks(text.slice(0, start)).length - (withoutBlanks(text).length - places.length)
  if (!quoted) return null
  const begin = places[Math.max(first, 0)] ?? 0
  // Of a line of which only the number is quoted, nothing stands in the file.
  const last = places[first + quoted.length - 1] ?? begin - 1
  return {
    text: text.slice(start, end),
    stretch: { pieces, start: begin, end: last + 1 },
    number: quoted.slice(0, Math.max(-first, 0)),
  }
}
