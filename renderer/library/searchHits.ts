// What a hit of the global search is called, and where it leads: the same in the palette and on the search page.

import type { SearchKind, SearchResult } from '../../shared/library/search'

export const SEARCH_KIND_LABELS: Record<SearchKind, string> = {
  article: '法条',
  law: '法律',
  case: '案例',
  note: '笔记',
}

export type Destination = { route: string; state?: { focusNoteId: string } }

type Hit = Pick<SearchResult, 'id' | 'type' | 'targetArticleId' | 'targetNoteId'>

/** Notes open on their article, those without one in the notes library. */
export function destinationOfHit({ id, type, targetArticleId, targetNoteId }: Hit): Destination {
  if (type === 'law') return { route: `/law/${id}` }
  if (type === 'article') return { route: `/article/${id}` }
  const focusNoteId = type === 'note' ? id : targetNoteId
  const route = targetArticleId ? `/article/${targetArticleId}` : '/notes'
  return focusNoteId ? { route, state: { focusNoteId } } : { route }
}
