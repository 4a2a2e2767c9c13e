// Serves the search by the facts of a case, with the model that the settings name, if it may be used.

import type { CaseSearchResult } from '../../shared/questions/caseSearch'
import { findEndpoint } from '../ai/consent'
import { completeChat } from '../ai/transport'
import { getDatabase } from '../base/database'
import type { Task } from '../base/serve'
import { searchCaseFactsHits } from '../library/retrieval'
import { type CaseSearchModel, executeCaseSearch } from './caseFacts'

/** Null for blank facts, and after the search was stopped. */
export async function searchCaseFacts({ signal }: Task, input: string): Promise<CaseSearchResult | null> {
  const facts = input.trim()
  if (!facts) return null
  try {
    const model = await findModel()
    const retrieve = (keywords: string[]) => searchCaseFactsHits(getDatabase(), keywords)
    return await executeCaseSearch({ facts, model, retrieve, signal })
  } catch (error) {
    if (signal.aborted) return null
    throw error
  }
}

async function findModel(): Promise<CaseSearchModel> {
  const { endpoint, refusal } = await findEndpoint()
  return endpoint ? { endpoint, complete: completeChat } : { unavailableReason: refusal }
}
