// Where the lines of a PDF begin and end when they are full. A gazette has several columns on a page, each with an edge of
// its own, and a receipt has no full line at all: there the paper tells how wide one would be.

import type { PdfLine } from './pdfLines'

/** Lines that stand below each other: a column of a page, or the cell of a table. */
export type PdfColumn = {
  lines: PdfLine[]
  /** Where its text begins, where its full lines end, and how wide they could be at most, in points. */
  margin: number
  edge: number
  room: number
  /** Whether full lines are stretched to end exactly there. */
  isJustified: boolean
  /** Whether running text stands at this margin on some page: a last page may have few lines of it. */
  isText: boolean
}

/** In reading order. A column ends with its page, where the text goes up again, and above a footer. */
export function findPdfColumns(pages: PdfLine[][]): PdfColumn[] {
  const columns = pages.flatMap(splitPage).map((lines) => {
    const margin = lines.reduce((least, { start }) => Math.min(least, start), Number.POSITIVE_INFINITY)
    return { lines, margin, edge: 0, room: 0, isJustified: false, isText: false }
  })
  const groups = groupByMargin(columns)
  const margins = groups.filter(isText).map(([first]) => first?.margin ?? 0)
  const outer = columns.reduce((least, { margin }) => Math.min(least, margin), Number.POSITIVE_INFINITY)
  for (const group of groups) {
    const edge = findEdge(group.flatMap(({ lines }) => lines))
    const text = group.find(isLong)
    for (const column of group) {
      // A few lines on the last page may all be indented.
      if (text && !isLong(column)) column.margin = Math.min(column.margin, text.margin)
      Object.assign(column, edge, { room: measureRoom(column, text ? margins : [], outer), isText: text !== undefined })
    }
  }
  return columns
}

function splitPage(page: PdfLine[]): PdfLine[][] {
  const runs: PdfLine[][] = []
  let last: PdfLine | undefined
  for (const line of page) {
    const fall = last ? last.height - line.height : 0
    if (last && fall > -last.size / 2 && fall < 4 * last.size) runs.at(-1)?.push(line)
    else runs.push([line])
    last = line
  }
  return runs
}

/** The same column of all sheets of one width: scans lie a little askew, and a page may begin with an indented line. */
function groupByMargin(columns: PdfColumn[]): PdfColumn[][] {
  const groups: PdfColumn[][] = []
  let last: PdfColumn | undefined
  for (const column of columns.toSorted((one, other) => sheetOf(one) - sheetOf(other) || one.margin - other.margin)) {
    const size = column.lines[0]?.size ?? 0
    const isSame = last && sheetOf(last) === sheetOf(column) && column.margin < last.margin + 2.5 * size
    if (isSame) groups.at(-1)?.push(column)
    else groups.push([column])
    last = column
  }
  return groups
}

/** Sheets of a scan differ by a hair. */
function sheetOf({ lines }: PdfColumn): number {
  return Math.round((lines[0]?.sheet ?? 0) / 50)
}

function isText(group: PdfColumn[]): boolean {
  return group.some(isLong)
}

/** A cell or the signatures of one side have fewer lines, or short ones. */
function isLong({ lines }: PdfColumn): boolean {
  return lines.length >= 12 || lines.filter(({ start, end, size }) => end - start > 18 * size).length >= 6
}

/** Stretched lines all end at one place, but for a comma that hangs over it. Else hardly a line goes beyond the edge: a
 *  title over two columns does. */
function findEdge(lines: PdfLine[]): Pick<PdfColumn, 'edge' | 'isJustified'> {
  const size = findMiddle(lines.map((line) => line.size))
  const ends = lines.filter((line) => Math.abs(line.size - size) < 0.2 * size).map(({ end }) => end)
  const outermost = ends.toSorted((one, other) => other - one)[Math.floor(ends.length * 0.03)] ?? 0
  const usual = findMiddle(ends.filter((end) => Math.abs(end - outermost) < 4 * size))
  const countNear = (place: number, from = ends) => from.filter((end) => Math.abs(end - place) < 0.2 * size).length
  const near = ends.filter((end) => Math.abs(end - outermost) < 4 * size)
  if (countNear(usual) >= Math.max(3, near.length * 0.75)) return { edge: usual, isJustified: true }
  // A single line may go beyond it, as the number of a case does that stands in the middle of the sheet.
  const middle = findMiddle(ends)
  const isShared = ends.length >= 12 && countNear(middle) >= ends.length / 2
  return { edge: isShared ? middle : outermost, isJustified: isShared }
}

function findMiddle(numbers: number[]): number {
  return numbers.toSorted((one, other) => one - other)[Math.floor(numbers.length / 2)] ?? 0
}

/** Where the lines of a table's cells end, by where they begin. Only where most do end there: those of a signature don't. */
export function findCellEdges(lines: PdfLine[]): Map<number, number> {
  const cells = new Map<number, PdfLine[]>()
  for (const line of lines) {
    const place = Math.round(line.cell)
    const inCell = cells.get(place)
    if (inCell) inCell.push(line)
    else cells.set(place, [line])
  }
  const edges = new Map<number, number>()
  for (const [place, inCell] of cells) {
    const edge = inCell.reduce((most, { end }) => Math.max(most, end), 0)
    const full = inCell.filter(({ end, size }) => end > edge - 1.5 * size)
    if (full.length >= Math.max(3, inCell.length / 2)) edges.set(place, edge)
  }
  return edges
}

/** Up to the next column, else to a margin as wide as the one at the left. Signatures at the right side of a page are short. */
function measureRoom({ lines, margin }: PdfColumn, margins: number[], outer: number): number {
  const sheet = lines[0]?.sheet ?? 0
  const next = margins.find((other) => other > margin + sheet / 5)
  return next ? next - margin : Math.max(sheet - outer - margin, sheet / 3)
}
