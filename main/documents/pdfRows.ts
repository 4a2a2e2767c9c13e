// Rows of tables whose cells have several lines. A PDF draws them cell after cell: without this, an account number that is
// broken in its cell would be two, and nobody could tell which sum belongs to whom.

import { listTables } from './pdfCells'
import type { PdfLine } from './pdfLines'
import { CLOSED, isBetweenWords, measureFirstWord, OPEN_BRACKET } from './pdfWords'

/** Lines below each other. The first may hold the cells to its left too. */
type Cell = [PdfLine, ...PdfLine[]]

/** More are a column of text. */
const MAX_CELL_LINES = 8
/** From line to line, in characters: Word sets them so far apart with a spacing of 1.5 and small letters. */
const MAX_FALL = 2.7
/** Between the text of two cells, in characters. */
const MAX_PADDING = 2

/** The pages, with the lines of a row in one where each of its cells holds one text. */
export function joinTableRows(pages: PdfLine[][]): PdfLine[][] {
  const edges = findSharedEdges(pages.flat())
  return pages.map((page) => joinRowsOfPage(page, edges))
}

/** What tells how much room a line had. */
type Surroundings = {
  lines: PdfLine[]
  pageEdge: number
  edges: Map<number, number>
  /** Where the cells of the same table begin: an empty one has no text to tell it. */
  starts: number[]
}

function joinRowsOfPage(lines: PdfLine[], edges: Map<number, number>): PdfLine[] {
  const joined: PdfLine[] = []
  const startsOf = new Map(
    listTables(lines).flatMap((table) => {
      // A title may stand in the middle of its column, behind a short text below.
      const starts = table.slice(1).flatMap(({ cells }) => cells.map(({ start }) => start))
      return table.map((line) => [line, starts] as const)
    }),
  )
  const pageEdge = lines.reduce((most, { end }) => Math.max(most, end), 0)
  for (let index = 0; index < lines.length; index++) {
    const row = findRow(lines, index)
    const own = lines.slice(index, index + 1)
    const starts = own.flatMap((line) => startsOf.get(line) ?? [])
    joined.push(...(row ? writeRow(row, { lines, pageEdge, edges, starts }) : own))
    if (row) index += row.flat().length - 1
  }
  return joined
}

/** The cells of the row that begins with this line. */
function findRow(lines: PdfLine[], start: number): Cell[] | null {
  const cells: Cell[] = []
  for (let index = start; index < lines.length; index++) {
    const line = lines[index]
    const cell = cells.at(-1)
    if (!line || cells.some(({ length }) => length > MAX_CELL_LINES)) break
    if (!cell || isBeside(cell, line)) cells.push([line])
    else if (isBelow(cell, line)) cell.push(line)
    else break
  }
  const [first, ...others] = cells
  return first && (others.length || hasCentredEnd(first)) && others.every((cell) => isAligned(first, cell))
    ? cells
    : null
}

/** Where only the last cell has several lines, the others stand in the first of them. */
function hasCentredEnd([first, ...others]: Cell): boolean {
  return first.cell > first.start && others.length > 0 && !others.some((line) => isFlush(first, line))
}

function isBeside(cell: Cell, line: PdfLine): boolean {
  const lowest = cell.at(-1) ?? cell[0]
  const isLevel = line.height > lowest.height - 2 * line.size && line.height < cell[0].height + 4 * line.size
  return isLevel && line.start > endOf(cell)
}

function isBelow(cell: Cell, line: PdfLine): boolean {
  const last = cell.at(-1) ?? cell[0]
  const fall = last.height - line.height
  const isCentred = Math.abs(last.inner + last.end - line.start - line.end) < line.size
  return fall > line.size / 2 && fall < MAX_FALL * line.size && (isCentred || isFlush(cell[0], line))
}

/** A text that fills its cell stands close to the next one. */
function isFlush(first: PdfLine, line: PdfLine): boolean {
  const last = first.cells.at(-1)?.start ?? first.start
  return [first.cell, first.inner, last].some((place) => Math.abs(place - line.start) < 2)
}

/** By their tops or their middles. */
function isAligned(one: Cell, other: Cell): boolean {
  const isNear = (difference: number) => Math.abs(difference) < 0.4 * one[0].size
  return isNear(one[0].height - other[0].height) || isNear(middleOf(one) - middleOf(other))
}

function middleOf(cell: Cell): number {
  return (cell[0].height + (cell.at(-1) ?? cell[0]).height) / 2
}

function endOf(cell: Cell): number {
  return Math.max(...cell.map(({ end }) => end))
}

/** One line, or those of each cell when one of them holds several texts, as that of a signature does. */
function writeRow(cells: Cell[], around: Surroundings): PdfLine[] {
  const written = cells.map((cell, index) => {
    const next = cells[index + 1]?.[0].start ?? (index ? around.pageEdge + MAX_PADDING : Number.POSITIVE_INFINITY)
    const end = endOf(cell)
    return joinCell(
      cell,
      around.starts.reduce((least, start) => (start > end && start < least ? start : least), next),
      around,
    )
  })
  const [first, last] = [written[0]?.[0], written.at(-1)?.[0]]
  if (!first || !last || written.some(({ length }) => length > 1)) return written.flat()
  const cell = last === first ? first.cell : last.start
  const text = written.flatMap(([line]) => line?.text ?? []).join(' ')
  return [{ ...first, text, cell, end: last.end, cells: written.flat().flatMap((line) => line.cells) }]
}

function joinCell(cell: Cell, next: number, around: Surroundings): PdfLine[] {
  const texts: PdfLine[] = []
  for (const [index, line] of cell.entries()) {
    const above = cell[index - 1]
    const text = texts.at(-1)
    const isOn =
      above && isFull(above, line, next, around) && (OPEN_BRACKET.test(text?.text ?? '') || !beginsAnew(above, line))
    if (!text || !isOn) texts.push(line)
    else
      texts.splice(-1, 1, {
        ...text,
        text: text.text + findSeparator(above.text, line.text) + line.text,
        end: Math.max(text.end, line.end),
        cells: [...text.cells, ...line.cells],
      })
  }
  return texts
}

/** Whether the line had no room for the first word of the one below. A heading may have one character a line. */
function isFull(line: PdfLine, below: PdfLine, next: number, { lines, edges }: Surroundings): boolean {
  if (line.text.length === 1 && below.text.length === 1) return true
  const end = line.end + measureFirstWord(below)
  const edge = edges.get(Math.round(line.cell)) ?? Number.POSITIVE_INFINITY
  if (end + MAX_PADDING * line.size > next || end > edge) return true
  return !isFlush(line, below) && end - line.inner > findCentredWidth(lines, line)
}

/** How wide the full lines are that are centred like this one, when several are. */
function findCentredWidth(lines: PdfLine[], line: PdfLine): number {
  const axis = line.inner + line.end
  const centred = lines.filter(({ inner, end, size }) => Math.abs(inner + end - axis) < size)
  const widths = centred.map(({ inner, end }) => end - inner)
  const most = Math.max(...widths)
  const isShared = widths.filter((width) => width > most - 1.5 * line.size).length >= 3
  return isShared ? most : Number.POSITIVE_INFINITY
}

/** Behind a sentence, and where a label such as 电话： begins. */
function beginsAnew(line: PdfLine, below: PdfLine): boolean {
  return CLOSED.test(line.text) || /^[^，。；]{1,8}：/.test(below.text)
}

/** Where long lines end that begin at the same place, when several do. */
function findSharedEdges(lines: PdfLine[]): Map<number, number> {
  const columns = new Map<number, PdfLine[]>()
  for (const line of lines) {
    if (line.end - line.cell < 6 * line.size) continue
    const place = Math.round(line.cell)
    const column = columns.get(place)
    if (column) column.push(line)
    else columns.set(place, [line])
  }
  const edges = new Map<number, number>()
  for (const [place, column] of columns) {
    const edge = column.reduce((most, { end }) => Math.max(most, end), 0)
    if (column.filter(({ end, size }) => end > edge - 1.5 * size).length >= 3) edges.set(place, edge)
  }
  return edges
}

const SHORT = /(?:^|\s)\p{Script=Han}{2,4}$/u
const WHOLE_DATE = /(?:^|[^0-9A-Z-])(?:19|20)[0-9]{2}([-/.]?)[0-9]{2}\1[0-9]{2}$/
const BROKEN_NUMBER = /(?:[A-Z][A-Z0-9-]*|[0-9]{8,}|,[0-9]{0,2}|,[0-9]{3}\.[0-9]|\.|:[0-9]?|\([0-9]+)$/i

/** Two names below each other are never one, nor are two words, or a date and its time. */
function findSeparator(line: string, below: string): string {
  if (isBetweenWords(line, below)) return ' '
  if (SHORT.test(line) && /^\p{Script=Han}{2,4}$/u.test(below)) return ' '
  if (!/[A-Za-z0-9,.]$/.test(line) || !/^[A-Za-z0-9]/.test(below)) return ''
  return BROKEN_NUMBER.test(line) && !WHOLE_DATE.test(line) ? '' : ' '
}
