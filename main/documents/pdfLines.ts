// The lines of a PDF's text layer: without page numbers and running headers, in the characters that one types.

import type { TextItem } from 'pdfjs-dist/types/src/display/api'
import { normalizeSpaces, SPACED_NUMBER } from '../../shared/corpus/statuteLines'
import { toCommonCharacters } from './commonCharacters'
import { closeSpacedText } from './spacedText'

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
}

type Piece = { text: string; start: number; end: number }
type OpenLine = Omit<PdfLine, 'text' | 'cell'> & { pieces: Piece[] }

/** The lines of one page, from its text items in reading order and the corners of its sheet. */
export function readPageLines(items: TextItem[], corners: number[]): PdfLine[] {
  const lines: OpenLine[] = []
  let line: OpenLine | undefined
  let hasEnded = true
  for (const item of items) {
    const { start, height, sheet } = findPlace(item, corners)
    const end = start + item.width
    if (item.str.trim()) {
      if (!line || !isLevel(line, height) || (hasEnded && start < line.end - line.size / 2)) {
        line = { start, end, height, size: item.height, sheet, pieces: [] }
        lines.push(line)
      } else if (hasEnded) {
        line.pieces.push({ text: ' ', start, end: start })
      }
      hasEnded = false
      line.start = Math.min(line.start, start)
      line.end = Math.max(line.end, end)
      line.height = height
      line.size = Math.max(line.size, item.height)
    }
    line?.pieces.push({ text: item.str, start, end })
    hasEnded ||= item.hasEOL
  }
  return lines.map(closeLine)
}

/** In a searchable scan each word lies a little higher or lower. Where a line ends, the reader doesn't always know. */
function isLevel({ height, size }: OpenLine, other: number): boolean {
  return Math.abs(other - height) < size / 2
}

/** In the order in which one reads: word processors draw a tick when the words behind it stand already. */
function closeLine({ pieces, ...line }: OpenLine): PdfLine {
  const cells: string[] = []
  let cell = line.start
  let end = line.start
  for (const piece of pieces.toSorted((one, other) => one.start - other.start)) {
    const isWord = piece.text.trim() !== ''
    if (isWord && piece.start - end > 2 * line.size) {
      cells.push('')
      cell = piece.start
    }
    if (isWord) end = piece.end
    cells.push(`${cells.pop() ?? ''}${piece.text}`)
  }
  const text = cells.map((cell) => dropAir(normalizeSpaces(toCommonCharacters(cell)))).join(' ')
  return { ...line, text, cell }
}

/** On a page that was turned, lines run up or down the sheet. */
function findPlace({ transform: [a, b, , , x, y] }: TextItem, [left = 0, bottom = 0, right = 0, top = 0]: number[]) {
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

/** Without page numbers and running headers, and without the blanks that recognition sets between characters. */
export function cleanPdfLines(pages: PdfLine[][]): PdfLine[][] {
  const cleaned = dropRunningLines(pages)
  const texts = closeSpacedText(cleaned.flat().map(({ text }) => text)).values()
  return cleaned.map((page) => page.map((line) => ({ ...line, text: texts.next().value ?? '' })))
}

/** Digits alone are a page number only at a page's edge: in a table they are a sum. */
function dropRunningLines(pages: PdfLine[][]): PdfLine[][] {
  const returning = findReturningLines(pages)
  return pages.map((page, pageIndex) =>
    page.filter((line, index) => {
      const isOutermost = index === 0 || index === page.length - 1
      if (isOutermost && PAGE_NUMBER.test(line.text)) return false
      if (!returning.has(nameLine(line, pages.length)) || isRow(line, page)) return true
      const isAbove = index < EDGE_LINES
      const isBelow = index >= page.length - EDGE_LINES
      // Of two pages, a copy stays at either end of the text, where it parts no sentence: it might be text after all.
      const isBetween = pageIndex === 0 ? isBelow : isAbove
      return pages.length > 2 ? !(isAbove || isBelow) : !isBetween
    }),
  )
}

/** What stands at the edge of more than half of the pages. */
function findReturningLines(pages: PdfLine[][]): Set<string> {
  const counts = new Map<string, number>()
  for (const page of pages) {
    const edges = [...page.slice(0, EDGE_LINES), ...page.slice(-EDGE_LINES)].filter((line) => !isRow(line, page))
    for (const name of new Set(edges.map((line) => nameLine(line, pages.length)))) {
      counts.set(name, (counts.get(name) ?? 0) + 1)
    }
  }
  return new Set([...counts].filter(([, count]) => count > 1 && count > pages.length / 2).map(([name]) => name))
}

/** Numbers change from page to page, but a line with another sum is another line. With two pages alone, a running line must
 *  also stand at the same height. */
function nameLine({ text, height }: PdfLine, pageCount: number): string {
  return withoutNumbers(text) + (pageCount > 2 ? '' : ` ${Math.round(height)}`)
}

/** Others of its kind stand on the same page. */
function isRow(line: PdfLine, page: PdfLine[]): boolean {
  const name = withoutNumbers(line.text)
  return page.some((other) => other !== line && withoutNumbers(other.text) === name)
}

const SUM = /[0-9] ?元|(?<![0-9.])[0-9][0-9,]*\.[0-9]{2}(?![0-9.])/

function withoutNumbers(text: string): string {
  return SUM.test(text) ? text : text.replace(/[0-9]+/g, '0')
}
