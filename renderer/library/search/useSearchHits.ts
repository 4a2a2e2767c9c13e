import { useEffect, useRef } from 'react'
import type { LawFilter, SearchResult } from '../../../shared/library/search'
import { trackEventSafe } from '../../base/usage'
import { useAnswer } from '../../base/useAnswer'
import { useLastValue } from '../../base/useLastValue'

const NONE: SearchResult[] = []

/** Every text and filter is searched as it stands. The last hits stay until the new ones are here; an empty text has none. */
export function useSearchHits(query: string, filter: LawFilter) {
  const input = { query, type: 'all', ...filter } as const
  const { value, error, reload } = useAnswer(query ? 'search' : null, input)
  useSearchEvents(query && JSON.stringify(input), value)
  return { hits: useLastValue(query ? value : NONE), error, searchAgain: reload }
}

/** One event for each search that the typing has started. */
function useSearchEvents(search: string, hits: SearchResult[] | null): void {
  const counted = useRef('')
  useEffect(() => {
    const isNew = hits !== null && search !== counted.current
    if (isNew) trackEventSafe('search', { scope: 'advanced', hit_count: hits.length })
    if (isNew || !search) counted.current = search
  }, [search, hits])
}
