// The lines of a PDF's text layer: without page numbers and running headers, in the characters that one types.

import type { TextItem } from 'pdfjs-dist/types/src/display/api'
import { normalizeSpaces, SPACED_NUMBER } from '../../shared/corpus/statuteLines'
import { toCommonCharacters } from './commonCharacters'
import { hasTitles, isNumber, markEmptyCells, type PdfCell } from './pdfCells'
import type { PdfField } from './pdfFields'
import { markRaised, moveNotes } from './pdfNotes'
import { joinTableRows } from './pdfRows'
import { COLUMN_GAP, closeSpacedText } from './spacedText'
import { readPrivateSigns } from './wordSymbols'

/** A line that reads across the sheet, whichever way the sheet was turned. All places are in points. */
export type PdfLine = {
  text: string
  start: number
  end: number
  /** How high it stands. */
  height: number
  size: number
  /** How wide the sheet is. */
  sheet: number
  /** Where its last part begins, when wide gaps part it as in the row of a table. Else the same as `start`. */
  cell: number
  /** The same, but behind the number of a point or row too: only what stands beside it tells whether that is a cell. */
  inner: number
  /** Its words, parted where they stand apart. */
  cells: PdfCell[]
}

type Piece = { text: string; start: number; end: number; height: number; size: number }
type OpenLine = Omit<PdfLine, 'text' | 'cell' | 'inner' | 'cells'> & { pieces: Piece[] }

/** The lines of one page, from its text items in reading order, the corners of its sheet and what was typed into its fields. */
export function readPageLines(items: TextItem[], corners: number[], fields: PdfField[] = []): PdfLine[] {
  const lines: OpenLine[] = []
  let line: OpenLine | undefined
  let hasEnded = true
  for (const item of items) {
    const { start, height, sheet } = findPlace(item.transform, corners)
    const end = start + item.width
    const piece = { text: item.str, start, end, height, size: item.height }
    if (item.str.trim()) {
      if (!line || !isLevel(line, piece) || (hasEnded && start < line.end - line.size / 2)) {
        line = { start, end, height, size: item.height, sheet, pieces: [] }
        lines.push(line)
      } else if (hasEnded) {
        line.pieces.push({ ...piece, text: ' ', end: start })
      }
      hasEnded = false
      line.start = Math.min(line.start, start)
      line.end = Math.max(line.end, end)
      if (!isRaised(piece, line)) line.height = height
      line.size = Math.max(line.size, item.height)
    }
    line?.pieces.push(piece)
    hasEnded ||= item.hasEOL
  }
  for (const field of fields) addField(lines, field, findPlace(field.transform, corners))
  return lines.map(closeLine)
}

/** As a watermark over the page, which would part its sentences, and make a text of a scan. Pages of scans lie less askew. */
export function isOblique({ transform: [a = 1, b = 0] }: TextItem): boolean {
  return Math.min(Math.abs(a), Math.abs(b)) > 0.17 * Math.hypot(a, b)
}

/** In a searchable scan each word lies a little higher or lower. Where a line ends, the reader doesn't always know. */
function isLevel(line: OpenLine, { height, size }: Piece): boolean {
  return Math.abs(height - line.height) < Math.max(line.size, size) / 2
}

/** As the mark of a footnote is, or the 2 of m². A browser prints it with 83 % of the size. */
function isRaised({ height, size }: Piece, line: Pick<OpenLine, 'height' | 'size'>): boolean {
  return size < 0.85 * line.size && height > line.height + 0.1 * line.size
}

/** Behind its label, or before that of a box to tick. */
function addField(lines: OpenLine[], { text, width, size, rise }: PdfField, place: ReturnType<typeof findPlace>): void {
  const { start, height, sheet } = place
  const isBeside = (line: OpenLine) => line.height > height - size / 2 && line.height < height + rise
  const distance = (line: OpenLine) => Math.max(start - line.end, line.start - start)
  const [nearest] = lines.filter(isBeside).sort((one, other) => distance(one) - distance(other))
  const piece = { text, start, end: start + width, height: nearest?.height ?? height, size: nearest?.size ?? size }
  if (nearest) {
    const isBlankBehind = (other: Piece) => !other.text.trim() && other.start < piece.end && other.end > start
    nearest.pieces = [...nearest.pieces.filter((other) => !isBlankBehind(other)), piece]
    nearest.start = Math.min(nearest.start, start)
    nearest.end = Math.max(nearest.end, piece.end)
    return
  }
  const below = lines.findIndex((line) => line.height < height)
  lines.splice(below < 0 ? lines.length : below, 0, { ...piece, sheet, pieces: [piece] })
}

/** In the order in which one reads: word processors draw a tick when the words behind it stand already. */
function closeLine({ pieces, ...line }: OpenLine): PdfLine {
  const { height, size } = findBody(pieces)
  const parts: string[] = []
  const cells: PdfCell[] = []
  let cell = line.start
  let inner = line.start
  let end = line.start
  for (const piece of pieces.toSorted((one, other) => one.start - other.start)) {
    const isWord = piece.text.trim() !== ''
    const gap = isWord ? piece.start - end : 0
    if (gap > 2 * size) inner = piece.start
    if (gap > (LIST_NUMBER.test(parts.join(' ')) ? 5 : 2) * size) cell = piece.start
    if (gap > MAX_AIR * size) parts.push('')
    const before = parts.pop() ?? ''
    const text = isWord ? dropCopy(before, piece, end) : piece.text
    if (isWord) addToCells(cells, { ...piece, text })
    if (isWord) end = piece.end
    parts.push(`${before}${isRaised(piece, { height, size }) ? markRaised(text) : text}`)
  }
  const text = parts
    .map((part) => dropAir(normalizeSpaces(toCommonCharacters(readPrivateSigns(part)))))
    .join(COLUMN_GAP)
    // The bullets of a symbol font look like those that one types.
    .replace(/^[\uf020-\uf0ff]/, '•')
  return { ...line, height, size, text, cell, inner, cells }
}

/** In characters: between two cells, and wider than the air around a number. */
const MIN_PADDING = 0.35
/** The letters of a title may stand as far apart as cells. */
const MAX_SPREAD = 2

function addToCells(cells: PdfCell[], { text, start, end, size }: Piece): void {
  const last = cells.at(-1)
  const padding = last && /(?:^|\s)\p{Script=Han}$/u.test(last.text) ? MAX_SPREAD : MIN_PADDING
  if (!last || start - last.end >= padding * size) cells.push({ text: text.trim(), start, end })
  else
    Object.assign(last, { text: `${last.text}${start - last.end < MIN_PADDING * size ? '' : ' '}${text.trim()}`, end })
}

/** Words and single characters are drawn again at almost the same place to look bold: 5000 would read 50005000. */
function dropCopy(before: string, { text, start, end }: Piece, endBefore: number): string {
  const overlap = ((endBefore - start) * text.length) / (end - start)
  // Half a character is the air of two marks that browsers set closer: ））.
  if (overlap < 0.52) return text
  let length = text.length
  while (!before.endsWith(text.slice(0, length))) length--
  // A long name may reach into the next cell, which begins with its last character.
  return length > overlap / 2 ? text.slice(length) : text
}

/** In characters. What is parted wider is no air around a number. */
const MAX_AIR = 1.2
/** What a tab parts from its paragraph. */
const LIST_NUMBER = /^\s*[（(]?(?:[0-9.]{1,8}|[一二三四五六七八九十]{1,3}|[a-zA-Z]|[•·●■])[）)、.．]?\s*$/

/** Most of a line's characters stand at one height and in one size. */
function findBody(pieces: Piece[]): Piece {
  return pieces.reduce((most, piece) => (piece.text.trim().length > most.text.trim().length ? piece : most))
}

/** On a page that was turned, lines run up or down the sheet. */
function findPlace([a = 1, b = 0, , , x = 0, y = 0]: number[], [left = 0, bottom = 0, right = 0, top = 0]: number[]) {
  const size = Math.hypot(a, b) || 1
  const [cos, sin] = [a / size, b / size]
  const begin = Math.min(left * cos, right * cos) + Math.min(bottom * sin, top * sin)
  return {
    start: x * cos + y * sin - begin,
    height: y * cos - x * sin,
    sheet: Math.abs((right - left) * cos) + Math.abs((top - bottom) * sin),
  }
}

const HAN = '[\\u2e80-\\u9fff]'
const AIR = new RegExp(`(?<=[A-Za-z0-9%])\\s(?=${HAN})|(?<=${HAN})\\s(?=[A-Za-z0-9])|\\s(?=[，。；：、）])`, 'g')
const CLAUSE_NUMBER = /^[0-9]{1,2}(?:\.[0-9]{1,2})*\s(?![年月日])/

/** Word processors leave air around a number, 2024 年 for 2024年, and before a mark that they move into the margin. Behind
 *  the number of a clause the blank is the writer's. */
function dropAir(text: string): string {
  const number = (SPACED_NUMBER.exec(text) ?? CLAUSE_NUMBER.exec(text))?.[0] ?? ''
  return number + text.slice(number.length).replace(AIR, '')
}

/** A longer one is a phone number. */
const PAGE_NUMBER = /^(?:[\s\-—－]*[0-9]{1,4}[\s\-—－]*|第\s?[0-9]+\s?页[\s，/]*共\s?[0-9]+\s?页)$/
/** A header or footer may have two lines. */
const EDGE_LINES = 2

/** Without page numbers and running headers, and without the blanks that recognition sets between characters. With
 *  `marksEmpty` an empty cell before a sum is told. */
export function cleanPdfLines(pages: PdfLine[][], marksEmpty = false): PdfLine[][] {
  // Before lines are joined: one that was spread over the width of its cell is known only by itself.
  const texts = closeSpacedText(pages.flat().map(({ text }) => text)).values()
  const closed = pages.map((page) => page.map((line) => ({ ...line, text: texts.next().value ?? '' })))
  const bodies = dropRunningLines(joinTableRows(closed))
  return moveNotes(marksEmpty ? markEmptyCells(bodies) : bodies)
}

function dropRunningLines(pages: PdfLine[][]): PdfLine[][] {
  const returning = findReturningLines(pages)
  const offsets = pages.flatMap((page, index) =>
    [...new Set([page[0], page.at(-1)])].map((line) => countFrom(line, index)),
  )
  return pages.map((page, pageIndex) =>
    page.filter((line, index) => {
      const neighbour = index === 0 ? page[1] : index === page.length - 1 ? page[index - 1] : undefined
      const isOutermost = neighbour !== undefined || page.length === 1
      const isCounted = offsets.filter((offset) => offset === countFrom(line, pageIndex)).length > 1
      if (isOutermost && PAGE_NUMBER.test(line.text) && (isCounted || isApart(line, neighbour))) return false
      return !findEdges(page, index).some((edge) => {
        const places = returning.get(nameLine(line, edge, pages.length))
        const outermost = edge === 'above' ? places?.[0] : places?.at(-1)
        // A copy stays at either end of the text, where it parts no sentence: of two pages it might be text after all, and
        // 户名：周海棠 may stand nowhere else, nor what the columns of a table are.
        const tells = LABEL.test(line.text) || (hasTitles(line) && page[index + 1]?.cells.some(isNumber))
        const isKept = pageIndex === outermost && (pages.length < 3 || tells)
        return places && !isKept
      })
    }),
  )
}

const LABEL = /\p{Script=Han}\s?[：:]/u

/** By how much a page number is ahead of its page. */
function countFrom(line: PdfLine | undefined, pageIndex: number): number {
  return (
    Number(/[0-9]+/.exec(PAGE_NUMBER.test(line?.text ?? '') ? (line?.text ?? '') : '')?.[0] ?? Number.NaN) - pageIndex
  )
}

/** Digits right below a text are a sum: 合计（万元）： and then 3500. */
function isApart(line: PdfLine, neighbour?: PdfLine): boolean {
  const isBare = /^[0-9]+$/.test(line.text)
  return !isBare || !neighbour || Math.abs(line.height - neighbour.height) > 2.5 * neighbour.size
}

type Edge = 'above' | 'below'

/** At which edges of its page a line stands. On a short page it may be both, and a row of a table is at none. */
function findEdges(page: PdfLine[], index: number): Edge[] {
  const edges: Edge[] = []
  if (index < EDGE_LINES) edges.push('above')
  if (index >= page.length - EDGE_LINES) edges.push('below')
  const line = page[index]
  return edges.length && line && isRow(line, page) ? [] : edges
}

/** What stands at the same edge of more than half of the pages, with their indexes. */
function findReturningLines(pages: PdfLine[][]): Map<string, number[]> {
  const places = new Map<string, number[]>()
  pages.forEach((page, pageIndex) => {
    const names = page.flatMap((line, index) =>
      findEdges(page, index).map((edge) => nameLine(line, edge, pages.length)),
    )
    for (const name of new Set(names)) places.set(name, [...(places.get(name) ?? []), pageIndex])
  })
  return new Map([...places].filter(([, { length }]) => length > 1 && length > pages.length / 2))
}

/** Numbers change from page to page, but a line with another sum is another line. With two pages alone, a running line must
 *  also stand at the same height. */
function nameLine({ text, height }: PdfLine, edge: Edge, pageCount: number): string {
  return `${edge} ${withoutNumbers(text)}${pageCount > 2 ? '' : ` ${Math.round(height)}`}`
}

/** Others of its kind stand on the same page. */
function isRow(line: PdfLine, page: PdfLine[]): boolean {
  const name = withoutNumbers(line.text)
  return page.some((other) => other !== line && withoutNumbers(other.text) === name)
}

const SUM = /[0-9] ?元|(?<![0-9.])[0-9][0-9,]*\.[0-9]{2}(?![0-9.])/

function withoutNumbers(text: string): string {
  return SUM.test(text) ? text : text.replace(/(?<![0-9])[0-9]{1,4}(?![0-9])/g, '0')
}
