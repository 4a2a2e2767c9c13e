import { useEffect, useRef } from 'react'
import type { LawFilter, SearchKind, SearchResult } from '../../../shared/library/search'
import { trackEventSafe } from '../../base/usage'
import { useAnswer } from '../../base/useAnswer'
import { useLastValue } from '../../base/useLastValue'

const NONE: SearchResult[] = []

/** Every text and filter is searched as it stands. The last hits stay until the new ones are here; an empty text has none. Those
 *  of a chosen kind are asked for by themselves, since among all kinds each has only some places. */
export function useSearchHits(query: string, filter: LawFilter, kind: SearchKind | 'all') {
  const input = { query, type: 'all', ...filter } as const
  const all = useAnswer(query ? 'search' : null, input)
  const chosen = useAnswer(query && kind !== 'all' ? 'search' : null, { ...input, type: kind })
  useSearchEvents(query && JSON.stringify(input), all.value)
  const hits = useLastValue(query ? all.value : NONE)
  const shown = (kind !== 'all' && chosen.value) || hits
  return {
    /** Of all kinds. */
    hits,
    shown: shown?.filter(({ type }) => kind === 'all' || type === kind) ?? NONE,
    error: all.error ?? chosen.error,
    searchAgain() {
      all.reload()
      chosen.reload()
    },
  }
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
