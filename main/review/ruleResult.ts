// What a fixed rule finds in a contract.

import type { ContractClause } from '../../shared/review/contract'
import type { ReviewFinding, ReviewSeverity } from '../../shared/review/report'

export type RuleKey = 'amount' | 'date' | 'party' | 'placeholder' | 'essential' | 'numbering' | 'reference' | 'identity'

export type ContractRuleResult = Pick<
  ReviewFinding,
  'clauseIndex' | 'clauseHeading' | 'severity' | 'title' | 'analysis' | 'originalText' | 'suggestedText'
> & { key: RuleKey }

type Finding = {
  key: RuleKey
  severity: ReviewSeverity
  title: string
  analysis: string
  originalText?: string
}

/** `place` is the clause, or in words what of the whole contract it concerns. Rules propose no wording. */
export function makeResult(place: ContractClause | string, finding: Finding): ContractRuleResult {
  const isClause = typeof place !== 'string'
  return {
    clauseIndex: isClause ? place.index : null,
    clauseHeading: isClause ? place.heading : place,
    originalText: '',
    suggestedText: '',
    ...finding,
  }
}

const CHARACTERS_BEFORE = 30
const CHARACTERS_BEHIND = 40

/** The words around a stretch of the text that begins at `start`. They end with its line, since the next may be another cell,
 *  unless the same words stand elsewhere too. */
export function excerpt(text: string, start: number, length: number): string {
  const before = text.slice(Math.max(0, start - CHARACTERS_BEFORE), start)
  const behind = text.slice(start + length, start + length + CHARACTERS_BEHIND)
  const words = text.slice(start, start + length)
  const line = `${before.slice(before.lastIndexOf('\n') + 1)}${words}${behind.replace(/\n[\s\S]*/, '')}`.trim()
  return text.indexOf(line) === text.lastIndexOf(line) ? line : `${before}${words}${behind}`.trim()
}
