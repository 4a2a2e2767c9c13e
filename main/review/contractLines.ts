// The lines of a contract. A scan only knows where its lines end, and so may a text file: there the halves of a sentence
// are joined again.

import { COLUMNS, makeFullLineCheck } from '../documents/pdfWords'
import { isPartyLine } from './contractParties'
import { isClauseStart, normalizeLine } from './contractText'

/** A line below this length is a title or an entry of its own, never the first half of a sentence. */
const WRAPPED_LINE_MIN = 18
const TERMINAL_PUNCTUATION = /[。！？；;!?”」）)]$/
/** "-- 3 of 12 --", 第3页／共12页, 3/12. */
const PAGE_ARTIFACT = /^(?:-- ?\d+ ?of ?\d+ ?--|第 ?\d+ ?页(?:(?: ?[／/共])+ ?\d+ ?页)?|\d+ ?[／/] ?\d+)$/
/** 地址：…, 法定代表人：… and （1）… */
const ENTRY_START = /^(?:[^，。；、：:]{1,16}[：:]|[（(][一二三四五六七八九十0-9]{1,3}[）)])/

/** Without empty lines and page numbers. */
export function cleanLines(paragraphs: string[]): string[] {
  return paragraphs.map(normalizeLine).filter((line) => line && !PAGE_ARTIFACT.test(line))
}

/** What no line begins with. */
const NEVER_FIRST = /^[，。；：、！？）」』”％]/

/** For text that ends its lines where the page ended. A full line takes in what follows until a sentence ends. */
export function mergeWrappedLines(paragraphs: string[]): string[] {
  const lines: string[] = []
  const isFullBefore = makeFullLineCheck(paragraphs)
  let last = ''
  for (const paragraph of paragraphs) {
    const [line] = cleanLines([paragraph])
    if (!line) continue
    const isFull = isFullBefore(last, line)
    const goesOn = isFull && !COLUMNS.test(last) && !COLUMNS.test(paragraph) && isUnfinished(lines.at(-1) ?? '')
    const isRest = NEVER_FIRST.test(line) || (isFull && /\d$/.test(last) && /^\d/.test(line) && !isClauseStart(line))
    if (isRest || (goesOn && !isClauseStart(line) && !ENTRY_START.test(line))) lines[lines.length - 1] += line
    else lines.push(line)
    last = paragraph.trim()
  }
  return lines
}

/** What follows a party's name is the contract's first sentence, or a date. */
function isUnfinished(line: string): boolean {
  return line.length >= WRAPPED_LINE_MIN && !TERMINAL_PUNCTUATION.test(line) && !isPartyLine(line)
}
