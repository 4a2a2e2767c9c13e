// What a page asks of the assistance that rests on the library.

import { task } from '../base/operations'
import type { CaseSearchResult } from './caseSearch'

export const questionOperations = {
  /** Null for blank facts and for a search that a newer one has overtaken: one runs in the whole program. */
  searchCaseFacts: task<(facts: string) => CaseSearchResult | null>('search:caseFacts', {
    // Blank facts search nothing, so they overtake nothing.
    taskKey: (facts) => (facts.trim() ? '' : 'blank'),
  }),
}
