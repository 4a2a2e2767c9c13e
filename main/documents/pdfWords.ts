// Where a line of a PDF may be broken: what its paragraphs and the cells of its tables are put together by.

import type { PdfLine } from './pdfLines'

/** Behind such a mark a sentence or a label is whole. */
export const CLOSED = /[。；！？：;:][”’）]?$/

/** Unless a bracket is still open: （编号：LC-16） may be broken behind its colon. */
export const OPEN_BRACKET = /（[^（）]*$/

/** With the marks that may not stand apart from it: ¥ stays with its number. */
const FIRST_WORD = /^[（“《]*(?:[¥￥!-~]+|.)[，。；：、！？）”》]*/

/** In points. */
export function measureFirstWord({ text, size }: Pick<PdfLine, 'text' | 'size'>): number {
  return measureText(FIRST_WORD.exec(text)?.[0] ?? '') * size
}

/** In characters. Figures and letters are half as wide. */
export function measureText(text: string): number {
  return text.length - (text.match(/[¥!-~]/g)?.length ?? 0) / 2
}

/** Of the scripts that part their words by blanks. */
const LETTER = '\\p{Script=Latin}\\p{Script=Cyrillic}\\p{Script=Greek}'
const LATER = `(?:[${LETTER}'’-]*[${LETTER}])?[,.;:!?)"”’]*`

/** A word holds no digits and no other signs, as codes and addresses do. */
const LAST_WORD = new RegExp(`(?:^|[^!-~${LETTER}])["(]?[${LETTER}]${LATER}$`, 'u')
const NEXT_WORD = new RegExp(`^["(]?[${LETTER}]${LATER}(?:\\s|$)`, 'u')
const SENTENCE_END = new RegExp(`(?:[!-~${LETTER}] ["(]?[${LETTER}]+|\\p{Ll}[^\\p{L}\\p{N}]*)$`, 'u')
const WORD_OR_MARK_END = new RegExp(`[${LETTER}0-9,;:!?)"”’%€$]$`, 'u')

const ADDRESS = /(?::\/\/|@)\S*$/
/** wxid_8f3kd too. */
const CODE = /(?:[A-Z][A-Z-]*[0-9][A-Z0-9-]*|[0-9][0-9-]*[A-Z][A-Z0-9-]*|[0-9]{8,})$/i

/** Whether a line of English or Russian was broken between two words, or a word and a number, which a blank parts. */
export function isBetweenWords(line: string, below: string): boolean {
  const isWord = NEXT_WORD.test(below)
  if (!isWord && !/^[!-~]/.test(below)) return false
  // Capitals alone may begin a code.
  if (LAST_WORD.test(line)) return isWord || SENTENCE_END.test(line)
  const isOneCode = CODE.test(line) && /^[A-Z]+(?:\s|$)/i.test(below)
  return isWord && WORD_OR_MARK_END.test(line) && !isOneCode && !ADDRESS.test(line)
}

/** Recognition and indents take something from a full line. */
const MIN_FULL_SHARE = 0.8

/** For text that ends its lines where the page ended: tells whether a line had no room for the first word of the next one. */
export function makeFullLineCheck(lines: string[]): (line: string, next: string) => boolean {
  const widths = lines.map((line) => measureText(line.trim())).sort((one, other) => other - one)
  // In characters. Hardly a line is longer: two columns that were read as one.
  const width = widths[Math.floor(widths.length / 20)] ?? 0
  return (line, next) => measureText(line.trim()) + measureFirstWord({ text: next, size: 1 }) > MIN_FULL_SHARE * width
}

/** The cells of a table, or two who sign side by side. */
export const COLUMNS = /\S(?:\t|[ 　]{3,})\s*\S/
