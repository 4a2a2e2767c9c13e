// A PDF knows lines but no paragraphs: here they are put together again.

import { hasSpacedNumbers, isArticleStart, isHeading } from '../../shared/corpus/statuteLines'
import { mendBrackets } from './commonCharacters'
import type { PdfCell } from './pdfCells'
import { findCellEdges, findPdfColumns, type PdfColumn } from './pdfColumns'
import type { PdfLine } from './pdfLines'
import { CLOSED, isBetweenWords, measureFirstWord, OPEN_BRACKET } from './pdfWords'

type PlacedLine = PdfLine & { column: PdfColumn; indent: number }

/**
 * A line that was not broken at the edge ends its paragraph. Behind a full line the indents tell whether the paragraph goes
 * on, and where there are none, whether a sentence has closed.
 */
export function joinPdfLines(pages: PdfLine[][]): string[] {
  const lines = findPdfColumns(pages).flatMap((column) =>
    column.lines.map((line, index) => ({
      ...line,
      // What is to be filled in parts a sentence, and no cells.
      cell: hasBlank(line, [column.lines[index - 1], column.lines[index + 1]]) ? line.start : line.cell,
      column,
      indent: (line.start - column.margin) / line.size,
    })),
  )
  const texts = lines.map(({ text }) => text)
  const hasIndents = findIndents(lines)
  const cellEdges = findCellEdges(lines)
  // A judgment has no articles: there 第六十七条 at the beginning of a line goes on with a sentence.
  const isSpaced = hasSpacedNumbers(texts) || !texts.some((text) => text.startsWith('第一条'))
  const paragraphs: string[] = []
  let first: PlacedLine | undefined
  let last: PlacedLine | undefined
  for (const line of lines) {
    const { text } = line
    const begins = isArticleStart(text, isSpaced) || isHeading(text, isSpaced)
    const inRow = first && hasGap(first)
    const cellEdge = last && inRow ? cellEdges.get(Math.round(last.cell)) : undefined
    const isOn = first && last && isBroken(last, line) && goesOn(first, last, line, hasIndents)
    if (last && ((!begins && isOn) || isSameTitle(last, line))) {
      paragraphs.push(`${paragraphs.pop()}${findSeparator(last, line, last.column.edge)}${text}`)
    } else if (last && cellEdge && goesOnInCell(last, line, cellEdge)) {
      paragraphs.push(`${paragraphs.pop()}${findSeparator(last, line, cellEdge)}${text}`)
    } else {
      paragraphs.push(text)
      first = line
    }
    last = line
  }
  // A title may be broken over two lines: its inner brackets are known by the outer ones.
  return paragraphs.map(mendBrackets)
}

/** The title of a law never has two paragraphs, though that of a paper, which stands in the middle, may name one. */
function isSameTitle(last: PlacedLine, next: PlacedLine): boolean {
  return last.column === next.column && /《[^《》]*$/.test(last.text) && /^[^《》]*》/.test(next.text)
}

/** Whether `next` stands below because there was no room for its first word. */
function isBroken(line: PlacedLine, next: PlacedLine): boolean {
  const { column, end, start, size } = line
  const missing = column.isJustified ? 0 : measureFirstWord(next)
  const isFull = end + missing > column.edge - size / 2 && end - start > 0.7 * column.room
  const isSameText = Math.max(size, next.size) < 1.2 * Math.min(size, next.size)
  return isFull && isSameText && (column === next.column || (column.isText && next.column.isText))
}

/** 3. or （三）, and the points of a list. */
const LIST_START = /^(?:[（(]?(?:[0-9]{1,3}|[一二三四五六七八九十]{1,3})(?:[）)、．]|\.(?![0-9]))|[•·●■◆➢]\s)/

/** 身份证号： and a number that had no room behind it. */
const LABEL_END = /[:：]$/
const VALUE = /^[A-Z0-9]/

/** 诉讼请求： may stand at the margin below indented paragraphs. The rest of one would end with a mark. */
const HEADING_LINE = /^[^，。；！？：]{2,10}[：:]?$/

/** What one can tick on a form stands in rows. */
const BOXES = /[☑□☐].+[☑□☐]/

function goesOn(first: PlacedLine, last: PlacedLine, next: PlacedLine, hasIndents: boolean): boolean {
  if (hasGap(last) || hasGap(next) || BOXES.test(last.text) || /^[•·●■◆➢]\s/.test(next.text)) return false
  if (CLOSED.test(last.text) && HEADING_LINE.test(next.text)) return false
  if (first.indent < 4 && next.indent < first.indent - 1) return true
  if (isHanging(first, last, next)) return true
  if (hasIndents && next.indent > 1) return false
  if (LABEL_END.test(last.text) && VALUE.test(next.text) && !LIST_START.test(next.text)) return true
  if (/[0-9]$/.test(last.text) && /^[0-9]/.test(next.text)) return isOneNumber(last, next, last.column.edge)
  return !CLOSED.test(last.text) || OPEN_BRACKET.test(last.text)
}

/** Behind the number of a point its lines may all stand indented. */
function isHanging(first: PlacedLine, last: PlacedLine, next: PlacedLine): boolean {
  const begins = LIST_START.test(next.text) && !OPEN_BRACKET.test(last.text)
  if (!LIST_START.test(first.text) || begins || next.indent < first.indent + 1) return false
  return last === first ? !CLOSED.test(last.text) : Math.abs(next.indent - last.indent) < 0.2
}

function hasGap({ start, cell }: PdfLine): boolean {
  return cell > start
}

/** 使用期限自____年: the rows of a table have cells below each other, or end with a sum, and a form has labels. */
function hasBlank(line: PdfLine, neighbours: (PdfLine | undefined)[]): boolean {
  const last = line.cells.find(({ start }) => Math.abs(start - line.cell) < 1)
  if (!hasGap(line) || !last || !/[，。；]/.test(line.text)) return false
  if (!/\p{Script=Han}{2}/u.test(last.text) || /^[^，。；]{1,8}[：:]/.test(last.text)) return false
  const isBelow = ({ start, end }: PdfCell) =>
    Math.abs(start - last.start) < 2 || Math.abs(start + end - last.start - last.end) < 2
  return !neighbours.some((neighbour) => neighbour?.cells.some(isBelow))
}

/** The last cell of a row may have several lines. Of two numbers there only a long one is the same. */
function goesOnInCell(last: PlacedLine, next: PlacedLine, edge: number): boolean {
  const isBelow = last.column === next.column && !hasGap(next) && Math.abs(next.start - last.cell) < 2
  const isFull = last.end + measureFirstWord(next) > edge - last.size / 2
  const isNumber = /^[0-9]/.test(next.text) && /[0-9]$/.test(last.text)
  const isSame = /[A-Z][0-9]+$/.test(last.text) || (countDigits(last.text) >= 8 && isOneNumber(last, next, edge))
  return isBelow && isFull && !CLOSED.test(last.text) && (!isNumber || isSame)
}

const GROUPED_NUMBER = /[0-9] [0-9]+$/

/** Whether the number at the end goes on below, as an account's may. Such a number is no longer than 20 digits, and a date or
 *  the number of a clause begins anew. */
function isOneNumber(last: PlacedLine, next: PlacedLine, edge: number): boolean {
  const isCut = isAtEdge(last, edge) || GROUPED_NUMBER.test(last.text)
  const isWhole = countDigits(last.text) + (/^[0-9]*/.exec(next.text)?.[0].length ?? 0) <= 20
  return isCut && isWhole && !/^[0-9]+\s?[年.、]/.test(next.text)
}

/** Of the number at the end. */
function countDigits(text: string): number {
  return /[0-9 ]*$/.exec(text)?.[0].replaceAll(' ', '').length ?? 0
}

function isAtEdge({ end, size }: PlacedLine, edge: number): boolean {
  return end > edge - size / 2
}

/** Two numbers or words would read as one. */
function findSeparator(last: PlacedLine, next: PlacedLine, edge: number): string {
  // March 12, goes on with 2025, and 1,286, with 400.
  const isNextNumber = /[0-9],$/.test(last.text) && /^[0-9]/.test(next.text) && !/^[0-9]{3}(?![0-9])/.test(next.text)
  if (isNextNumber || isBetweenWords(last.text, next.text)) return ' '
  const isFused = /[A-Za-z0-9]$/.test(last.text) && /^[A-Za-z0-9]/.test(next.text)
  const isCutCode = /[A-Z0-9]$/.test(last.text) && /^[A-Z0-9]/.test(next.text) && isAtEdge(last, edge)
  return isFused && !(isCutCode && isOneNumber(last, next, edge) && !GROUPED_NUMBER.test(last.text)) ? ' ' : ''
}

/** Whether paragraphs begin indented: most of those that follow a short line do. */
function findIndents(lines: PlacedLine[]): boolean {
  let balance = 0
  lines.forEach((line, index) => {
    const last = lines[index - 1]
    if (last && !isBroken(last, line) && line.indent < 4) balance += line.indent > 1 ? 1 : -1
  })
  return balance > 0
}
