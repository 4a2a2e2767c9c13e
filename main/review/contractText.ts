// Reads a line of a contract in the one form that all its rules know.

/** Forms spread a name of two characters over the room of three: 张　三. */
const SPREAD_NAME = /(?<=[：:] ?(?!年)[一-龥]) (?=[一-龥](?:[ （(，,；;。]|$))/g

/** And so they spread a label: 甲　方：. */
const SPREAD_LABEL = /(?<=(?:^|[ （(）)])[一-龥]) (?=[一-龥] ?[（(：:])/g

export function normalizeLine(text: string): string {
  return text.replace(/\s+/g, ' ').trim().replace(SPREAD_NAME, '').replace(SPREAD_LABEL, '')
}

/** １． reads as 1. */
export function withPlainDigits(text: string): string {
  return text.replace(/[０-９．]/g, (char) => String.fromCharCode(char.charCodeAt(0) - 0xfee0))
}

/** How a clause begins, from the outermost numbering to the innermost. */
export const CLAUSE_PATTERNS = [
  { id: 'tiao', pattern: /^第[一二三四五六七八九十百千零〇两0-9]+条/ },
  { id: 'cn-list', pattern: /^[一二三四五六七八九十]+、/ },
  { id: 'num-dot', pattern: /^[0-9]{1,2}[.、][^0-9]/ },
  { id: 'num-title', pattern: /^[0-9]{1,2}\s\S/ },
]

/** Of a clause or of an item in it. */
export const NUMBER =
  /^(?:第[\d一二三四五六七八九十百]+[条章节款项]|\d+(?:\.\d+)+|[（(]?[\d一二三四五六七八九十]+[）)、.．]|\d+\s)\s*/

/** The number with which a line begins. 10.5元 and 12 个月 in a cell are none: there no sentence follows. */
export function findLineNumber(line: string): string {
  const isCell = /^\d+(?:\.\d|\s)/.test(line) && !/[，。；：]/.test(line)
  return isCell ? '' : (NUMBER.exec(line)?.[0] ?? '')
}

export function isClauseStart(line: string): boolean {
  return CLAUSE_PATTERNS.some(({ pattern }) => pattern.test(withPlainDigits(line)))
}
