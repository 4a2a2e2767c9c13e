// A PDF knows lines but no paragraphs: here they are put together again.

import { hasSpacedNumbers, isArticleStart, isHeading } from '../../shared/corpus/statuteLines'
import type { PdfLine } from './pdfLines'

/** A line that ends short of the usual right edge ends its paragraph. So does one that closes a sentence there, unless the
 *  paragraph began indented and the next line goes back to the margin. */
export function joinPdfLines(lines: PdfLine[]): string[] {
  const edge = findRightEdge(lines)
  const isSpaced = hasSpacedNumbers(lines.map(({ text }) => text))
  const paragraphs: string[] = []
  let first: PdfLine | undefined
  let last: PdfLine | undefined
  for (const line of lines) {
    const { text, start, size } = line
    const isFull = last !== undefined && last.end >= edge - 2.5 * last.size
    const isBack = first !== undefined && start < first.start - size
    const goesOn = isFull && (isBack || !/[。；！？：;:]$/.test(last?.text ?? ''))
    if (goesOn && !isEntry(line, last) && !isArticleStart(text, isSpaced) && !isHeading(text, isSpaced)) {
      paragraphs.push(`${paragraphs.pop()}${text}`)
    } else {
      paragraphs.push(text)
      first = line
    }
    last = line
  }
  return paragraphs
}

const IS_SENTENCE = /[，。；]/
const LABEL = /^[^，。；、：:]{1,16}[：:]/

/** A row of a table or of a form, and what a form has below it: 甲方：…有限公司 and 法定代表人：…. */
function isEntry(line: PdfLine, last?: PdfLine): boolean {
  if (!last || IS_SENTENCE.test(last.text)) return false
  return last.hasColumns || LABEL.test(line.text) || (line.hasColumns && !IS_SENTENCE.test(line.text))
}

/** Nine of ten lines end here or before. */
function findRightEdge(lines: PdfLine[]): number {
  const ends = lines.map(({ end }) => end).sort((one, other) => one - other)
  return ends[Math.floor(ends.length * 0.9)] ?? 0
}
