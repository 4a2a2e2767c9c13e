// A long contract is read in parts, and what one part lacks another may hold. So each part also tells which points of the
// checklist it deals with.

import { isRecord } from '../../shared/base/asRecord'
import { readJsonReply } from '../../shared/questions/readJsonReply'
import type { ContractClause } from '../../shared/review/contract'
import type { ChecklistItem, ReviewFinding } from '../../shared/review/report'
import { isSameIssue } from './mergeFindings'

/** What a part says of the contract as a whole. */
export type PartReply = {
  /** Which of its findings call a clause missing, and by what name of the checklist. */
  missing: { finding: ReviewFinding; item?: string }[]
  /** The points that it deals with. Undefined when the model hasn't told. */
  covered?: string[]
}

/** Of a whole review that is one part: nothing else can hold what it lacks. */
export const ONLY_PART: PartReply = { missing: [] }

export function readPartReply(text: string, findings: ReviewFinding[], checklist: ChecklistItem[]): PartReply {
  const reply = readJsonReply(text)
  const raws = Array.isArray(reply?.findings) ? reply.findings.filter(isRecord) : []
  const titles = checklist.map(({ title }) => title)
  const missing = findings.flatMap((finding, index) => {
    if (finding.clauseIndex !== null) return []
    const named = raws[index]?.item
    const item = titles.find((title) => title === named || finding.title.includes(title))
    return item || MISSING.test(finding.title) ? [{ finding, item }] : []
  })
  return { missing, ...(Array.isArray(reply?.covered) && { covered: reply.covered.map(String) }) }
}

/** A remark on the contract as a whole, such as 权利义务失衡, calls nothing missing. */
const MISSING = /缺|遗漏|未(?:作|做|明确)?(?:约定|规定|设)|没有(?:约定|规定)/

/** Those that another part may bear out as wrong. `parts` are all that were asked for the same points; one without an answer may
 *  hold anything. */
export function findHeldElsewhere(parts: readonly (PartReply | null)[]): Set<ReviewFinding> {
  const all = parts.flatMap((part) => part?.missing ?? [])
  const held = all.filter(({ finding, item }) =>
    parts.some((part) => {
      if (!part) return true
      const saysSo = part.missing.some((other) => (item && other.item === item) || isSameIssue(other.finding, finding))
      return !saysSo && (part.covered === undefined || (item !== undefined && part.covered.includes(item)))
    }),
  )
  return new Set(held.map(({ finding }) => finding))
}

const MAX_HEADING_CHARS = 24

/** The beginnings of all clauses: what stands where. */
export function listHeadings(clauses: readonly ContractClause[]): string {
  return clauses.map(({ text }) => text.trim().split('\n', 1)[0]?.slice(0, MAX_HEADING_CHARS)).join(' / ')
}
