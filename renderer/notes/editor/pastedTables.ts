/** Notes hold no tables, and a pasted one would run together: 1286400 and 2025-9-30 become one number. Each row becomes a
 *  line, its cells parted by blanks. */
export function writeTablesAsLines(html: string): string {
  const template = document.createElement('template')
  template.innerHTML = html
  const page = template.content
  // The inner table of two comes first: it then stands in a cell as text.
  const rows = [...page.querySelectorAll('caption, tr')].reverse()
  if (rows.length === 0) return html
  for (const row of rows) row.replaceWith(writeLine(row))
  for (const part of page.querySelectorAll('table, thead, tbody, tfoot')) part.replaceWith(...part.childNodes)
  return template.innerHTML
}

/** All of a row's text on one line, as it is formatted. */
function writeLine(row: Element): Element {
  for (const part of row.querySelectorAll(LINE_ENDS)) part.replaceWith(' ', ...part.childNodes, ' ')
  const line = document.createElement('p')
  line.append(...row.childNodes)
  return line
}

const LINE_ENDS = 'th, td, br, p, div, ul, ol, li, dl, dt, dd, h1, h2, h3, h4, h5, h6, blockquote, pre, table, tbody'
