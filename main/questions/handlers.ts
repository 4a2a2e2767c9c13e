// The pages' requests about the assistance that rests on the library.

import type { questionOperations } from '../../shared/questions/operations'
import { getDatabase } from '../base/database'
import type { HandlersOf, Task } from '../base/serve'
import { searchCaseFactsHits } from '../library/retrieval'
import { executeCaseSearch } from './caseFacts'

async function searchCaseFacts({ signal }: Task, input: string) {
  const facts = input.trim()
  if (!facts) return null
  try {
    return await executeCaseSearch({
      facts,
      model: { unavailableReason: 'AI 尚未配置' },
      retrieve: (keywords) => searchCaseFactsHits(getDatabase(), keywords),
      signal,
    })
  } catch (error) {
    if (signal.aborted) return null
    throw error
  }
}

export const questionHandlers = { searchCaseFacts } satisfies HandlersOf<typeof questionOperations>
