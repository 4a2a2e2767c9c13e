// What the search page looks for and has found. It belongs to the visit; who opens a hit and comes back finds it again.

import { useState } from 'react'
import { type Location, useLocation, useNavigate } from 'react-router'
import type { LawFilter, SearchKind } from '../../../shared/library/search'
import type { CaseSearchResult } from '../../../shared/questions/caseSearch'
import type { Destination } from '../searchHits'

export type SearchView = {
  mode: 'keyword' | 'facts'
  query: string
  kind: SearchKind | 'all'
  /** Only what is set. */
  filter: LawFilter
  facts: string
  found: CaseSearchResult | null
}

export type SearchState = ReturnType<typeof useSearchView>

const EMPTY_VIEW: SearchView = { mode: 'keyword', query: '', kind: 'all', filter: {}, facts: '', found: null }
const KINDS: readonly string[] = ['article', 'note', 'case', 'law']

export function useSearchView() {
  const navigate = useNavigate()
  const location = useLocation()
  const [view, setView] = useState(() => readLocation(EMPTY_VIEW, location))
  // Each visit counts once. After a lock the address is as it was, and what was typed since stays.
  const [visit, setVisit] = useState(location.key)
  if (location.key !== visit) {
    setVisit(location.key)
    setView(readLocation(view, location))
  }
  return {
    view,
    change: (part: Partial<SearchView>) => setView((old) => ({ ...old, ...part })),
    open({ route, state }: Destination) {
      const address = new URLSearchParams({ q: view.query, type: view.kind })
      void navigate(`/search?${address}`, { replace: true, state: { search: view } })
      void navigate(route, { state })
    },
  }
}

function readLocation(view: SearchView, { search, state }: Location): SearchView {
  const address = new URLSearchParams(search)
  const kind = address.get('type') ?? ''
  // What this page has left there itself.
  const kept = Object(state) as { search?: SearchView }
  return {
    ...view,
    ...kept.search,
    query: address.get('q') ?? '',
    kind: KINDS.includes(kind) ? (kind as SearchKind) : 'all',
  }
}
