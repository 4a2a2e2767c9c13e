// What the search page looks for. It belongs to the visit: who leaves and comes back finds it again.

import { useEffect, useState } from 'react'
import { type Location, useLocation, useNavigate } from 'react-router'
import { create } from 'zustand'
import type { LawFilter, SearchKind } from '../../../shared/library/search'
import type { Destination } from '../searchHits'

export type SearchView = {
  mode: 'keyword' | 'facts'
  query: string
  kind: SearchKind | 'all'
  /** Only what is set. */
  filter: LawFilter
}

export type SearchState = ReturnType<typeof useSearchView>

const EMPTY_VIEW: SearchView = { mode: 'keyword', query: '', kind: 'all', filter: {} }
const KINDS: readonly string[] = ['article', 'note', 'case', 'law']

/** The last visit of this window, also after the page is gone. */
const useLastVisit = create<{ visit: string; view: SearchView }>(() => ({ visit: '', view: EMPTY_VIEW }))

export function useSearchView() {
  const navigate = useNavigate()
  const location = useLocation()
  const [view, setView] = useState(() => beginVisit(location))
  // Each visit counts once. After a lock the address is as it was, and what was typed since stays.
  const [visit, setVisit] = useState(location.key)
  if (location.key !== visit) {
    setVisit(location.key)
    setView(readLocation(view, location))
  }
  useEffect(() => useLastVisit.setState({ visit, view }), [visit, view])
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

/** Whoever left for another page in the midst of a case goes on with it, unless the address asks for words. */
function beginVisit(location: Location): SearchView {
  const last = useLastVisit.getState()
  if (last.visit === location.key) return last.view
  const mode = new URLSearchParams(location.search).get('q') ? 'keyword' : last.view.mode
  return readLocation({ ...EMPTY_VIEW, mode }, location)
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
