// What the search by the facts of a case answers.

import type { CaseFactsHits } from '../library/search'

/** One disputed issue, and the words by which the library is searched for it. */
export type CaseSearchIssue = { issue: string; keywords: string[] }

export type CaseSearchResult = { issues: (CaseSearchIssue & CaseFactsHits)[] } & (
  | { mode: 'ai'; model: string }
  /** The facts were cut into words by rule. The reason has no full stop: the page goes on from there. */
  | { mode: 'fallback'; fallbackReason: string }
)
