// A table loses its columns when it becomes text. Where a cell before a number is empty, this stands there: else nobody could
// tell whether 5000 was due or paid.

export const EMPTY_CELL = '—'

export const NUMBER = /^[¥￥$+-]?[0-9][0-9,]*(?:\.[0-9]+)?[元%]?$/
