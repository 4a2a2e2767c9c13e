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
