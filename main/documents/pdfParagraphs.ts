// A PDF knows lines but no paragraphs: here they are put together again.

import { hasSpacedNumbers, isArticleStart, isHeading } from '../../shared/corpus/statuteLines'
import { findPdfColumns, MIN_COLUMN_LINES, type PdfColumn } from './pdfColumns'
import type { PdfLine } from './pdfLines'

type PlacedLine = PdfLine & { column: PdfColumn; indent: number }

/**
 * A line that was not broken at the edge ends its paragraph. Behind a full line the indents tell whether the paragraph goes
 * on, and where there are none, whether a sentence has closed.
 */
export function joinPdfLines(pages: PdfLine[][]): string[] {
  const lines = findPdfColumns(pages).flatMap((column) =>
    column.lines.map((line) => ({ ...line, column, indent: (line.start - column.margin) / line.size })),
  )
  const texts = lines.map(({ text }) => text)
  const hasIndents = findIndents(lines)
  // A judgment has no articles: there 第六十七条 at the beginning of a line goes on with a sentence.
  const isSpaced = hasSpacedNumbers(texts) || !texts.some((text) => text.startsWith('第一条'))
  const paragraphs: string[] = []
  let first: PlacedLine | undefined
  let last: PlacedLine | undefined
  for (const line of lines) {
    const { text } = line
    const begins = isArticleStart(text, isSpaced) || isHeading(text, isSpaced)
    if (first && last && !begins && isBroken(last, line) && goesOn(first, last, line, hasIndents)) {
      paragraphs.push(`${paragraphs.pop()}${findSeparator(last, line)}${text}`)
    } else {
      paragraphs.push(text)
      first = line
    }
    last = line
  }
  return paragraphs
}

/** Whether `next` stands below because there was no room for its first word. */
function isBroken(line: PlacedLine, next: PlacedLine): boolean {
  const { column, end, start, size } = line
  const missing = column.isJustified ? 0 : measureFirstWord(next)
  const isFull = end + missing > column.edge - size / 2 && end - start > 0.7 * column.room
  const isSameText = Math.max(size, next.size) < 1.2 * Math.min(size, next.size)
  return isFull && isSameText && (column === next.column || (isColumn(column) && isColumn(next.column)))
}

function isColumn({ lines }: PdfColumn): boolean {
  return lines.length >= MIN_COLUMN_LINES
}

/** With the marks that may not stand apart from it. */
const FIRST_WORD = /^[（“《]*(?:[!-~]+|.)[，。；：、！？）”》]*/

function measureFirstWord({ text, size }: PdfLine): number {
  const word = FIRST_WORD.exec(text)?.[0] ?? ''
  const narrow = word.match(/[!-~]/g)?.length ?? 0
  return (word.length - narrow / 2) * size
}

const CLOSED = /[。；！？：;:][”’）]?$/
const OPEN_BRACKET = /（[^（）]*$/

function goesOn(first: PlacedLine, last: PlacedLine, next: PlacedLine, hasIndents: boolean): boolean {
  if (last.hasGap || next.hasGap) return false
  if (first.indent < 4 && next.indent < first.indent - 1) return true
  if (hasIndents && next.indent > 1) return false
  if (/[0-9]$/.test(last.text) && /^[0-9]/.test(next.text)) return isOneNumber(last, next)
  return !CLOSED.test(last.text) || OPEN_BRACKET.test(last.text)
}

const GROUPED_NUMBER = /[0-9] [0-9]+$/

/** Whether the number at the end goes on below, as an account's may. Such a number is no longer than 20 digits, and a date or
 *  the number of a clause begins anew. */
function isOneNumber(last: PlacedLine, next: PlacedLine): boolean {
  const [begin = ''] = /[0-9 ]*$/.exec(last.text) ?? []
  const [end = ''] = /^[0-9]*/.exec(next.text) ?? []
  const isCut = last.end > last.column.edge - last.size / 2 || GROUPED_NUMBER.test(last.text)
  const isWhole = begin.replaceAll(' ', '').length + end.length <= 20
  return begin !== '' && end !== '' && isCut && isWhole && !/^[0-9]+\s?[年.、]/.test(next.text)
}

/** Two numbers or words would read as one. */
function findSeparator(last: PlacedLine, next: PlacedLine): string {
  const isFused = /[A-Za-z0-9]$/.test(last.text) && /^[A-Za-z0-9]/.test(next.text)
  return isFused && (GROUPED_NUMBER.test(last.text) || !isOneNumber(last, next)) ? ' ' : ''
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
