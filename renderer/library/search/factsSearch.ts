// The search by the facts of a case. It outlives the page: what was pasted is long, and a model may have been paid.

import { create } from 'zustand'
import type { CaseSearchResult } from '../../../shared/questions/caseSearch'
import { say } from '../../ui/toast'

type FactsSearch = {
  found: CaseSearchResult | null
  isBusy: boolean
  /** The search of another window has ended this one. */
  isOvertaken: boolean
}

export const useFactsSearch = create<FactsSearch>(() => ({ found: null, isBusy: false, isOvertaken: false }))

export async function findByFacts(typed: string): Promise<void> {
  const facts = typed.trim()
  if (!facts) return
  useFactsSearch.setState({ isBusy: true, isOvertaken: false })
  try {
    const found = await kestrane.searchCaseFacts(facts)
    useFactsSearch.setState(found ? { found } : { isOvertaken: true })
    if (found) say(`检索完成：${found.issues.length} 个争议焦点`)
  } finally {
    useFactsSearch.setState({ isBusy: false })
  }
}
