// The lines of a PDF's text layer: without page numbers and running headers, in the characters that one types.

import type { TextItem } from 'pdfjs-dist/types/src/display/api'
import { normalizeSpaces, SPACED_NUMBER } from '../../shared/corpus/statuteLines'
import { useCommonCharacters } from './commonCharacters'
import { closeSpacedText } from './spacedText'

/** `start`, `end` and `height` tell in points where the line begins and ends and how high it stands, in the direction in
 *  which it reads. Columns stand apart: the cells of a table, or two who sign side by side. */
export type PdfLine = {
  text: string
  start: number
  end: number
  height: number
  size: number
  hasColumns: boolean
}

/** The lines of one page, from its text items in reading order. */
export function readPageLines(items: TextItem[]): PdfLine[] {
  const lines: PdfLine[] = []
  let line: PdfLine | undefined
  let hasEnded = true
  for (const item of items) {
    const { along, above } = findPlace(item)
    if (item.str.trim()) {
      if (!line || (hasEnded && !continuesLine(line, along, above))) {
        line = { text: '', start: along, end: along, height: above, size: item.height, hasColumns: false }
        lines.push(line)
      } else if (hasEnded) {
        line.text += ' '
      }
      hasEnded = false
      if (along - line.end > 2 * line.size) {
        line.hasColumns = true
        line.text += COLUMN_GAP
      }
      line.end = Math.max(line.end, along + item.width)
      line.height = above
      line.size = Math.max(line.size, item.height)
    }
    if (line) line.text += item.str
    hasEnded ||= item.hasEOL
  }
  return lines.map((read) => {
    const cells = useCommonCharacters(read.text).split(COLUMN_GAP)
    return { ...read, text: cells.map((cell) => dropAir(normalizeSpaces(cell))).join(' ') }
  })
}

/** Never in a text. */
const COLUMN_GAP = '\0'

/** In a searchable scan each word lies a little higher or lower, and the reader ends a line behind it. */
function continuesLine({ end, height, size }: PdfLine, along: number, above: number): boolean {
  return Math.abs(above - height) < size / 2 && along > end - size / 2
}

/** On a page that was turned, lines run up or down the sheet. */
function findPlace({ transform: [cos, sin, , , x, y] }: TextItem): { along: number; above: number } {
  const size = Math.hypot(cos, sin) || 1
  return { along: (x * cos + y * sin) / size, above: (y * cos - x * sin) / size }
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

const PAGE_NUMBER = /^[\s\-—－]*[0-9]+[\s\-—－]*$/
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
      if (!returning.has(nameLine(line, pages.length))) return true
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
    const edges = [...page.slice(0, EDGE_LINES), ...page.slice(-EDGE_LINES)]
    for (const name of new Set(edges.map((line) => nameLine(line, pages.length)))) {
      counts.set(name, (counts.get(name) ?? 0) + 1)
    }
  }
  return new Set([...counts].filter(([, count]) => count > 1 && count > pages.length / 2).map(([name]) => name))
}

/** Numbers change from page to page. With two pages alone, a running line must also stand at the same height. */
function nameLine({ text, height }: PdfLine, pageCount: number): string {
  const name = text.replace(/[0-9]+/g, '0')
  return pageCount > 2 ? name : `${name} ${Math.round(height)}`
}
