// Splits a contract into its clauses: at the numbering that runs through it, never at the items within a clause.

import { clipText } from '../../shared/base/clipText'
import { CONTRACT_HEAD, type ContractClause, type ContractPreview } from '../../shared/review/contract'
import { cleanLines, mergeWrappedLines } from './contractLines'
import { extractContractParties } from './contractParties'
import { CLAUSE_PATTERNS, normalizeLine, withPlainDigits } from './contractText'

export type ContractParseResult = Pick<ContractPreview, 'clauses' | 'warnings' | 'parties'>

type ParseOptions = {
  /** No line of the text is half a sentence. */
  hasParagraphs?: boolean
}

export function parseContractParagraphs(
  paragraphs: string[],
  { hasParagraphs = false }: ParseOptions = {},
): ContractParseResult {
  const lines = hasParagraphs ? cleanLines(paragraphs) : mergeWrappedLines(paragraphs)
  const parties = extractContractParties(paragraphs)
  const starts = findClauseStarts(lines)
  if (starts.length < 2) {
    const clauses = [{ index: 0, heading: '合同全文', text: lines.join('\n') }]
    return { clauses, warnings: ['未识别到条款编号结构，将整体作为单一条款审查'], parties }
  }
  const clauses = splitClauses(lines, starts)
  const warnings = clauses.length < 3 ? ['识别出的条款较少，请核对文档是否为完整合同'] : []
  return { clauses, warnings, parties }
}

/** Fewer lines may be the items of a single clause. */
const MIN_CLAUSES = 3

/** The lines of the outermost numbering that has three of them, else of the one that has the most. */
function findClauseStarts(lines: string[]): number[] {
  const plain = lines.map(withPlainDigits)
  const titles = new Set(plain)
  const levels = CLAUSE_PATTERNS.map(({ pattern }) =>
    dropAsides(
      plain,
      plain.flatMap((line, index) => (pattern.test(line) && !isContentsEntry(line, titles) ? index : [])),
    ),
  )
  const most = Math.max(...levels.map((starts) => starts.length))
  return levels.find((starts) => starts.length >= Math.min(MIN_CLAUSES, most)) ?? []
}

const MAX_ENTRY_LENGTH = 100

/** 第三条 价款 …… 5 in a table of contents: the clause itself stands below. */
function isContentsEntry(line: string, titles: Set<string>): boolean {
  if (line.length > MAX_ENTRY_LENGTH) return false
  const [, title = ''] = /^(.*?\S)[\s.…·]*[\s.…·]\d{1,3}$/.exec(line) ?? []
  return titles.has(title)
}

/** 35 元/吨 in a table is no clause between the fifth and the sixth. */
function dropAsides(lines: string[], starts: number[]): number[] {
  const numbers = starts.map((start) => Number(/^\d+/.exec(lines[start] ?? '')?.[0] ?? Number.NaN))
  let last = 0
  return starts.filter((_, index) => {
    const number = numbers[index] ?? Number.NaN
    const next = numbers[index + 1] ?? 0
    const isInOrder = number === last || number === last + 1 || next === number + 1
    // Without a sign behind it, a number alone tells little: 12 个月.
    const isBare = /^\d+\s/.test(lines[starts[index] ?? 0] ?? '')
    const goesOn = isBare || numbers.lastIndexOf(last + 1) > index || (next > last && next < number)
    if (!isInOrder && goesOn) return false
    last = number
    return true
  })
}

function splitClauses(lines: string[], starts: number[]): ContractClause[] {
  const head = lines.slice(0, starts[0]).join('\n')
  const clauses = starts.map((start, index) => ({
    heading: makeHeading(lines[start] ?? ''),
    text: lines.slice(start, starts[index + 1]).join('\n'),
  }))
  return [...(head ? [{ heading: CONTRACT_HEAD, text: head }] : []), ...clauses].map((clause, index) => ({
    index,
    ...clause,
  }))
}

const MAX_HEADING_LENGTH = 24

/** The first sentence when it is short, else its beginning. */
function makeHeading(firstLine: string): string {
  const line = normalizeLine(firstLine)
  const end = line.search(/[。！？；;]/)
  if (end >= 1 && end <= MAX_HEADING_LENGTH) return line.slice(0, end)
  return clipText(line, MAX_HEADING_LENGTH, '…')
}
