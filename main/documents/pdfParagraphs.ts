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
      paragraphs.push(`${paragraphs.pop()}${needsBlank(last.text, text) ? ' ' : ''}${text}`)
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
  const isFull = end + measureFirstWord(next) > column.edge && end - start > 0.7 * column.room
  const isSameText = Math.max(size, next.size) < 1.2 * Math.min(size, next.size)
  return isFull && isSameText && (column === next.column || (isColumn(column) && isColumn(next.column)))
}

function isColumn({ lines }: PdfColumn): boolean {
  return lines.length >= MIN_COLUMN_LINES
}

/** Marks may not begin a line, so a character before them goes down too. */
function measureFirstWord({ text, size }: PdfLine): number {
  const word = /^[!-~]*/.exec(text)?.[0].length ?? 0
  return Math.max(2.5, 0.6 * word + 1) * size
}

const CLOSED = /[。；！？：;:][”’）]?$/

function goesOn(first: PlacedLine, last: PlacedLine, next: PlacedLine, hasIndents: boolean): boolean {
  if (next.indent < first.indent - 1) return true
  if (last.hasGap || next.hasGap || (hasIndents && next.indent > 1)) return false
  return !CLOSED.test(last.text) && !(/[0-9]$/.test(last.text) && /^[0-9]/.test(next.text))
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

/** Two numbers or words would be one. */
function needsBlank(text: string, next: string): boolean {
  return /[A-Za-z0-9]$/.test(text) && /^[A-Za-z0-9]/.test(next)
}
