// The palette's search of the whole library, a moment after the last keystroke.

import { useEffect, useState } from 'react'
import type { SearchResult } from '../../../shared/library/search'

const SEARCH_DELAY_MS = 120

/** The latest hits, and whether they still belong to an earlier query. An empty query has none. */
export function useLibrarySearch(query: string): { hits: SearchResult[]; isWaiting: boolean } {
  const [answer, setAnswer] = useState<{ query: string; hits: SearchResult[] }>({ query: '', hits: [] })

  useEffect(() => {
    let isLatest = true
    async function ask() {
      let hits: SearchResult[] = []
      try {
        hits = await kestrane.search({ query, type: 'all' })
      } finally {
        // After a failure, of which the page-wide handler tells, there is nothing more to wait for.
        if (isLatest) setAnswer({ query, hits })
      }
    }
    const timer = query ? setTimeout(ask, SEARCH_DELAY_MS) : undefined
    return () => {
      isLatest = false
      clearTimeout(timer)
    }
  }, [query])

  if (!query) return { hits: [], isWaiting: false }
  return { hits: answer.hits, isWaiting: answer.query !== query }
}
