// A PDF knows lines but no paragraphs: here they are put together again.

import { hasSpacedNumbers, isArticleStart, isHeading } from '../../shared/corpus/statuteLines'
import type { PdfLine } from './pdfLines'

/** A line that ends short of the usual right edge ends its paragraph, as does one that closes a sentence. */
export function joinPdfLines(lines: PdfLine[]): string[] {
  const edge = findRightEdge(lines)
  const isSpaced = hasSpacedNumbers(lines.map(({ text }) => text))
  const paragraphs: string[] = []
  let isOpen = false
  for (const { text, end, size } of lines) {
    const begins = !isOpen || isArticleStart(text, isSpaced) || isHeading(text, isSpaced)
    if (begins) paragraphs.push(text)
    else paragraphs.push(`${paragraphs.pop()}${text}`)
    isOpen = end >= edge - 2.5 * size && !/[。；！？：]$/.test(text)
  }
  return paragraphs
}

/** Nine of ten lines end here or before. */
function findRightEdge(lines: PdfLine[]): number {
  const ends = lines.map(({ end }) => end).sort((one, other) => one - other)
  return ends[Math.floor(ends.length * 0.9)] ?? 0
}
