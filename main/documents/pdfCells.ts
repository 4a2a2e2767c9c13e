// Empty cells in the tables of a PDF, which are known by the columns that others have there.

import { EMPTY_CELL, NUMBER } from '../../shared/documents/emptyCells'
import type { PdfLine } from './pdfLines'

/** In points from the left. */
type Span = { start: number; end: number }
/** The text of a cell, or a part of it. */
export type PdfCell = Span & { text: string }

export const isNumber = ({ text }: PdfCell) => NUMBER.test(text)

export function markEmptyCells(pages: PdfLine[][]): PdfLine[][] {
  const marked = new Map(listTables(pages.flat()).flatMap(markTable))
  return pages.map((page) => page.map((line) => marked.get(line) ?? line))
}

/** Each begins with the titles of its columns or behind a paragraph, and may go on on the next page. */
export function listTables(lines: PdfLine[]): PdfLine[][] {
  const tables: PdfLine[][] = []
  for (const line of lines) {
    const isParagraph = line.cells.length === 1 && line.end - line.start > line.sheet / 2
    if (isParagraph || hasTitles(line)) tables.push([])
    tables.at(-1)?.push(line)
  }
  return tables
}

/** Of the columns below. The labels of a form are none. */
export function hasTitles({ text, cells }: PdfLine): boolean {
  return cells.length > 2 && !cells.some(isNumber) && !/[:：]/.test(text)
}

/** The lines that are changed, with what takes their place. */
function markTable([head, ...lines]: PdfLine[]): [PdfLine, PdfLine][] {
  const isTitled = head !== undefined && hasTitles(head)
  // The blanks of a form are no columns: without titles a row is a name and its numbers.
  const rows = lines.filter(({ cells }) =>
    isTitled ? cells.length > 1 && cells.some(isNumber) : cells.length > 2 && cells.slice(1).every(isNumber),
  )
  const numbers = joinSpans(rows.flatMap(({ cells }) => cells.filter(isNumber)))
  const holds = (column: Span, cells: Span[]) => cells.some((cell) => isAbove(column, cell))
  const titles = isTitled ? joinSpans(head.cells) : []
  // Titles in the middle of wide cells don't tell where the numbers stand.
  if (!numbers.every((column) => holds(column, titles))) return rows.map((row) => [row, markRow(row, numbers)])
  const columns = joinSpans([...titles, ...numbers])
  // Where words stand, a cell may reach over several rows.
  const words = lines.flatMap(({ cells }) => cells.filter((cell) => !isNumber(cell)))
  const known = columns.filter((column) => holds(column, numbers) || !holds(column, words))
  return rows.map((row) => [row, markRow(row, known, columns)])
}

/** Before a number, for each column in the gap there. It can't have more cells before it than there are columns in `all`. */
function markRow(row: PdfLine, columns: Span[], all?: Span[]): PdfLine {
  // Blanks have come and gone since the cells were read.
  const places = Array.from(row.text.matchAll(/\S/g), ({ index }) => index)
  let text = ''
  let done = 0
  let length = 0
  let count = 0
  let edge = row.start
  for (const cell of row.cells) {
    const place = places[length] ?? row.text.length
    const inGap = columns.filter(({ start, end }) => start >= edge && end <= cell.start).length
    const missing = all ? Math.max(all.findIndex((column) => isAbove(column, cell)) - count, 0) : inGap
    const empty = isNumber(cell) && row.text.startsWith(cell.text, place) ? Math.min(inGap, missing) : 0
    text += row.text.slice(done, place) + `${EMPTY_CELL} `.repeat(empty)
    done = place
    length += cell.text.replace(/\s/g, '').length
    // The lines of one cell stand below each other.
    if (cell.start >= edge) count += 1 + empty
    edge = Math.max(edge, cell.end)
  }
  return { ...row, text: text + row.text.slice(done) }
}

function isAbove(one: Span, other: Span): boolean {
  return one.start < other.end && one.end > other.start
}

/** Those that stand above each other in one. */
function joinSpans(spans: Span[]): Span[] {
  const joined: Span[] = []
  for (const { start, end } of spans.toSorted((one, other) => one.start - other.start)) {
    const last = joined.at(-1)
    if (last && start < last.end) last.end = Math.max(last.end, end)
    else joined.push({ start, end })
  }
  return joined
}
