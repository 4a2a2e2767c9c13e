// The text of Word files (.docx): their paragraphs as the reader of the page sees them, automatic numbers included.

import fs from 'node:fs'
import { normalizeSpaces } from '../../shared/corpus/statuteLines'
import { EMPTY_CELL, NUMBER } from '../../shared/documents/emptyCells'
import { type Archive, openArchive } from './archive'
import { readDocxNotes } from './docxNotes'
import { numberParagraphs, readNumbering } from './docxNumbers'
import { findDocumentPart, findPart, readPart } from './docxParts'
import {
  BREAK,
  type DocxCell,
  type DocxPiece,
  dropStruck,
  PAGE_BREAK,
  readDocxParagraphs,
  showBlanksOf,
  TAB,
} from './docxPieces'
import { readMhtmlParagraphs } from './mhtmlText'

/** May be empty. Reads the whole file at once: for worker threads and tools. With `keepBreaks` each line break begins a
 *  paragraph. */
export function extractDocxParagraphs(filePath: string, keepBreaks = false, withoutRemarks = false): string[] {
  const archive = openArchive(fs.readFileSync(filePath))
  const lines = readDocxLines(archive, { keepBreaks, withoutRemarks })
  return lines.length ? lines.map(({ text }) => text) : readImportedBody(archive)
}

/** A line as the reader sees it, and what it was read from. */
export type DocxLine = { text: string; pieces: DocxPiece[] }

type LineOptions = {
  keepBreaks?: boolean
  withoutRemarks?: boolean
  /** Whether underlined blanks look like others, as they once did. */
  hidesBlanks?: boolean
}

export function readDocxLines(
  archive: Archive,
  { keepBreaks = false, withoutRemarks = false, hidesBlanks = withoutRemarks }: LineOptions = {},
): DocxLine[] {
  const documentPart = findDocumentPart(archive)
  const document = readPart(archive, documentPart)
  if (!document) throw new Error('无法读取 Word 文档内容，文件可能已损坏')
  const paragraphs = readDocxParagraphs(document)
  const numbers = numberParagraphs(
    paragraphs.map(({ place }) => place),
    readNumbering(
      readPart(archive, findPart(archive, documentPart, 'numbering')),
      readPart(archive, findPart(archive, documentPart, 'styles')),
    ),
  )
  const notes = readDocxNotes(archive, documentPart, document)
  const all = [
    ...paragraphs.map(({ pieces, cell }, index) => ({ pieces, cell, number: numbers[index] ?? '' })),
    ...notes.map((note) => ({ ...note, cell: undefined })),
  ]
  const countEmpty = keepBreaks || withoutRemarks ? () => 0 : countEmptyCells()
  return all.flatMap(({ pieces, number, cell }) => {
    const valid = withoutRemarks ? dropStruck(pieces) : pieces
    const lines = splitAtBreaks(hidesBlanks ? valid : showBlanksOf(valid), keepBreaks)
      .map((line) => ({ text: readLine(line), pieces: line }))
      .filter(({ text }) => text)
    // The rows of a table may be numbered in cells of their own: what is said of 证据3 refers to them.
    if (cell && number && !lines.length) return [{ text: number.trim(), pieces: [] }]
    const empty = countEmpty(cell, lines[0]?.text)
    return [
      ...Array.from({ length: empty }, () => ({ text: EMPTY_CELL, pieces: [] })),
      ...lines.map((line, place) => (place === 0 ? { ...line, text: `${number}${line.text}` } : line)),
    ]
  })
}

/** Takes each paragraph in turn. Answers how many cells of its row stand empty before a number. */
function countEmptyCells(): (cell?: DocxCell, text?: string) => number {
  const filled = new Set<DocxCell>()
  let empty: DocxCell[] = []
  return (cell, text) => {
    if (cell?.row !== empty[0]?.row) empty = []
    if (text === undefined) {
      if (cell && !cell.isFilled && !filled.has(cell) && !empty.includes(cell)) empty.push(cell)
      return 0
    }
    const count = empty.filter((other) => other !== cell).length
    empty = []
    for (let holder = cell; holder; holder = holder.outer) filled.add(holder)
    return NUMBER.test(text) ? count : 0
  }
}

const isBreak = ({ text }: DocxPiece) => text === BREAK || text === PAGE_BREAK

/** A line break in the middle of a title or sentence only shapes the page, unless all are kept. */
function splitAtBreaks(pieces: DocxPiece[], keepBreaks: boolean): DocxPiece[][] {
  const parts: DocxPiece[][] = [[]]
  for (const piece of pieces) {
    if (isBreak(piece)) parts.push([])
    parts.at(-1)?.push(piece)
  }
  const lines: DocxPiece[][] = []
  for (const part of parts) {
    const last = lines.at(-1)
    const begins = keepBreaks || part[0]?.text === PAGE_BREAK || isOwnLine(last?.at(-1)?.text ?? '', joinTexts(part))
    if (last && !begins) last.push(...part)
    else lines.push(part.filter((piece) => !isBreak(piece)))
  }
  return lines
}

function joinTexts(pieces: DocxPiece[]): string {
  return pieces.map(({ text }) => text).join('')
}

const LINE_START =
  /^\s*(?:[（(]?[0-9一二三四五六七八九十]{1,3}[）)、．]|[^，。；：\s]{2,8}：|第[一二三四五六七八九十百]+[条章节]|[甲乙丙丁]方)/
const DAY = /^\s*[0-9一二〇零]{4}年[^，。；]{3,7}日\s*$/

/** Behind the end of a sentence, and where an article, a party, a point or a label such as 电话： begins. The day below a
 *  signature stands alone too. */
function isOwnLine(before: string, text: string): boolean {
  return /[。；：！？]\s*$/.test(before) || LINE_START.test(text) || DAY.test(text)
}

/** Tabs part the columns of a signature. A break is a blank only where two numbers or words would fuse: 10000 and 20000元
 *  aren't 1000020000元. */
function readLine(pieces: DocxPiece[]): string {
  const text = joinTexts(pieces)
    .replaceAll(TAB, ' ')
    .replace(
      /(?<=[\p{Script=Latin}\p{Script=Cyrillic}0-9,;.:)])\f+(?=[\p{Script=Latin}\p{Script=Cyrillic}0-9(])/gu,
      ' ',
    )
    .replaceAll(BREAK, '')
    .replace(/[\r\n]+/g, ' ')
  return normalizeSpaces(text)
}

/** Court systems put the text into a web page beside an empty document. */
function readImportedBody(archive: Archive): string[] {
  const part = archive.names.find((name) => name.toLowerCase().endsWith('.mht'))
  return part ? readMhtmlParagraphs(archive.read(part) ?? new Uint8Array()) : []
}
