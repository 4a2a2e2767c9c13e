// Reads the tables of a text: a sheet's cells stand between tabs, a note's between bars, a printed one's between wide blanks, a
// file's between commas.

/** What `read` makes of each cell whose column has a heading, and `readInRow` of those behind the heading of a row. */
export function readHeadedCells<Found>(
  text: string,
  isHeading: (cell: string, row: readonly string[]) => boolean,
  read: (cell: string, heading: string) => Found[],
  readInRow = read,
): Found[] {
  let headings: string[] = []
  let linesBetween = 0
  const lines = text.split('\n')
  return lines.flatMap((line, index) => {
    const cells = splitCells(line)
    const named = cells.filter((cell) => isHeading(cell, cells))
    const [first = '', ...others] = cells
    // 姓名, then one cell for each party.
    const row = named.length === 1 && named[0] === first ? others.flatMap((cell) => readInRow(cell, first)) : []
    // But below 姓名 and 金额 stand 潘晓琳 and 500.
    const isHeaded = () => {
      const [below = '', ...beside] = splitCells(lines[index + 1] ?? '')
      return (
        beside.length === others.length && readInRow(below, first).length > 0 && beside.some((cell) => /\d/.test(cell))
      )
    }
    if (row.length > 0 && row.length >= others.filter(Boolean).length && !isHeaded()) return row
    // Of two cells only a tab or a bar tells.
    const isRow = cells.length > 2 || (cells.length === 2 && /[\t|｜]/.test(line))
    // A remark may stand between two rows.
    linesBetween = !isRow && line.trim() ? linesBetween + 1 : 0
    if (linesBetween > 0 && linesBetween < 3 && named.length === 0) return []
    if (named.length > 0 || !isRow) {
      headings = !isRow ? [] : cells.map((cell) => (named.includes(cell) ? cell : ''))
      return []
    }
    return headings.flatMap((heading, column) => (heading ? read(cells[column] ?? '', heading) : []))
  })
}

/** What stands below such a heading. */
export const listCellsBelow = (text: string, isHeading: (cell: string, row: readonly string[]) => boolean): string[] =>
  readHeadedCells(
    text,
    isHeading,
    (cell) => (cell ? [cell] : []),
    () => [],
  )

function splitCells(line: string): string[] {
  // Most lines are sentences.
  if (!/[\t|｜ ,]/.test(line)) return [trimCell(line)]
  const separator =
    [/\t/, /[|｜]/, /(?<=\S) {2,}(?=\S)/].find((one) => one.test(line)) ?? (SPACED_CELLS.test(line) ? / / : null)
  const cells = separator ? line.split(separator) : line.includes(',') ? splitAtCommas(line) : [line]
  return cells.map(trimCell)
}

const trimCell = (cell: string) => cell.replace(/^[\s"“”]+|[\s"“”]+$/g, '')

/** 洪秀兰 工行城东支行 6222… */
const SPACED_CELLS = /^(?=.*\p{Script=Han})[^\s，。；：:,]{1,20}(?: [^\s，。；：:,]{1,30}){2,9}$/u

/** "1,286.50" is one cell. */
function splitAtCommas(line: string): string[] {
  return line.match(/(?<=^|,)(?:"[^"]*"|[^,]*)/g) ?? []
}
