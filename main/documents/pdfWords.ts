// Where a line of a PDF may be broken: what its paragraphs and the cells of its tables are put together by.

import type { PdfLine } from './pdfLines'

/** Behind such a mark a sentence or a label is whole. */
export const CLOSED = /[。；！？：;:][”’）]?$/

/** With the marks that may not stand apart from it: ¥ stays with its number. */
const FIRST_WORD = /^[（“《]*(?:[¥￥!-~]+|.)[，。；：、！？）”》]*/

/** In points. */
export function measureFirstWord({ text, size }: PdfLine): number {
  const word = FIRST_WORD.exec(text)?.[0] ?? ''
  const narrow = word.match(/[¥!-~]/g)?.length ?? 0
  return (word.length - narrow / 2) * size
}
