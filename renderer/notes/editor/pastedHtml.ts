// Pasted pages and documents as a note can hold them, so that no figure changes: 1286400 and 2025-9-30 in two cells, or
// 500000 with a footnote, must not become one number.

import { EMPTY_CELL, markEmptyCells } from '../../../shared/documents/emptyCells'

export function cleanPastedHtml(html: string): string {
  const template = document.createElement('template')
  template.innerHTML = html
  const page = template.content
  for (const part of page.querySelectorAll<HTMLElement>('[style]')) if (isHidden(part)) part.remove()
  for (const part of page.querySelectorAll('sup, sub')) part.replaceWith(raiseFigures(part))
  for (const part of page.querySelectorAll<HTMLElement>('[style]')) if (standsApart(part)) part.append(' ')
  for (const part of page.querySelectorAll<HTMLElement>('a, a [style]')) part.style.textDecoration = ''
  for (const part of page.querySelectorAll('a u')) part.replaceWith(...part.childNodes)
  writeTablesAsLines(page)
  return template.innerHTML
}

/** A text processor writes its hidden text too. */
function isHidden({ style }: HTMLElement): boolean {
  return style.display === 'none' || style.visibility === 'hidden'
}

/** The editor knows no raised text: m<sup>2</sup> becomes m². */
function raiseFigures({ textContent, localName }: Element): string {
  const figures = localName === 'sup' ? '⁰¹²³⁴⁵⁶⁷⁸⁹' : '₀₁₂₃₄₅₆₇₈₉'
  return textContent.replace(/\d/g, (figure) => figures[Number(figure)] ?? '')
}

/** What stands beside it on the page is parted by no letter. */
function standsApart({ style, parentElement }: HTMLElement): boolean {
  const isInRow = /flex|grid/.test(parentElement?.style.display ?? '')
  return isInRow || /^inline-(?:block|flex|grid)$|^table-cell$/.test(style.display)
}

/** Notes hold no tables. Each row becomes a line, its cells parted by blanks. */
function writeTablesAsLines(page: DocumentFragment): void {
  // The inner table of two comes first: it then stands in a cell as text.
  const rows = [...page.querySelectorAll('caption, tr')].reverse()
  for (const row of rows) row.replaceWith(writeLine(row))
  if (rows.length === 0) return
  for (const part of page.querySelectorAll('table, thead, tbody, tfoot')) part.replaceWith(...part.childNodes)
}

/** All of a row's text on one line, as it is formatted. */
function writeLine(row: Element): Element {
  markEmpty([...row.querySelectorAll('th, td')])
  for (const part of row.querySelectorAll(LINE_ENDS)) part.replaceWith(' ', ...part.childNodes, ' ')
  const line = document.createElement('p')
  line.append(...row.childNodes)
  return line
}

function markEmpty(cells: Element[]): void {
  const marked = markEmptyCells(cells.map((cell) => (cell.querySelector('img') ? 'img' : cell.textContent)))
  for (const [index, cell] of cells.entries()) {
    if (marked[index] === EMPTY_CELL) cell.replaceChildren(EMPTY_CELL)
  }
}

const LINE_ENDS = 'th, td, br, p, div, ul, ol, li, dl, dt, dd, h1, h2, h3, h4, h5, h6, blockquote, pre, table, tbody'
