// A table loses its columns when it becomes text. Where a cell before a number is empty, this stands there: else nobody could
// tell whether 5000 was due or paid.

export const EMPTY_CELL = '—'

export const NUMBER = /^[¥￥$+-]?[0-9][0-9,]*(?:\.[0-9]+)?[元%]?$/

/** The texts of a row's cells, with the mark in those that are empty before a number. */
export function markEmptyCells(cells: string[]): string[] {
  return cells.map((cell, index) => {
    const next = cell.trim() ? undefined : cells.slice(index + 1).find((other) => other.trim())
    // A spreadsheet writes "5,000.00".
    const isBeforeNumber = next !== undefined && NUMBER.test(next.trim().replace(/^"(.*)"$/, '$1'))
    return isBeforeNumber ? EMPTY_CELL : cell
  })
}
