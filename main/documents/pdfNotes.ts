// Footnotes in PDFs. Their marks stand raised behind a word or a sum, where 350000 and a small 1 would read 3500001.

import type { PdfLine } from './pdfLines'
import { toSuperscript } from './superscript'

const RAISED = /^\s*(?:[0-9]{1,3}|[①-⑳*†])\s*$/
/** Around a raised mark until its footnote is found. No text of a PDF holds these. */
const [BEGIN, END] = ['\u000e', '\u000f']
const MARK = new RegExp(`${BEGIN}([^${END}]*)${END}`, 'g')

export function markRaised(text: string): string {
  return RAISED.test(text) ? BEGIN + text.trim() + END : text
}

/**
 * The pages with their footnotes behind them, on a page of their own: there they part no sentence. The marks of these go from
 * the text. A raised figure without a footnote, as in m², becomes the character for it.
 */
export function moveNotes(pages: PdfLine[][]): PdfLine[][] {
  const notes: PdfLine[] = []
  const bodies = pages.map((page) => {
    const start = findNotes(page)
    const own = page.slice(start)
    for (const line of own) notes.push({ ...line, text: line.text.replace(MARK, (_mark, name) => `${name} `) })
    const marks = new Set(own.map(readMark))
    return page.slice(0, start).map((line) => ({
      ...line,
      text: line.text.replace(MARK, (_mark, name: string) => (marks.has(name) ? '' : toSuperscript(name))),
    }))
  })
  return notes.length ? [...bodies, notes] : bodies
}

/** Where the footnotes of a page begin: smaller lines at its foot, the first of them with a mark that the text has. */
function findNotes(page: PdfLine[]): number {
  const marks = new Set(page.flatMap(({ text }) => Array.from(text.matchAll(MARK), ([, name]) => name)))
  if (!marks.size) return page.length
  const size = findBodySize(page)
  const lastOfBody = page.findLastIndex((line) => line.size > 0.95 * size)
  const first = page.findIndex((line, index) => index > lastOfBody && marks.has(readMark(line)))
  return first < 0 ? page.length : first
}

function findBodySize(page: PdfLine[]): number {
  const lengths = new Map<number, number>()
  for (const { size, text } of page) lengths.set(size, (lengths.get(size) ?? 0) + text.length)
  return [...lengths].reduce((most, next) => (next[1] > most[1] ? next : most), [0, 0])[0]
}

/** The mark with which a footnote begins, raised or not. */
function readMark({ text }: PdfLine): string {
  return new RegExp(`^${BEGIN}?([0-9]{1,3}|[①-⑳*†])(?![0-9.,])`).exec(text)?.[1] ?? ''
}
