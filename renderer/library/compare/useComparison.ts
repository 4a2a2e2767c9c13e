// Which laws face each other, and which of their articles.

import { useRef, useState } from 'react'
import { useLocation, useNavigate } from 'react-router'
import type { Article, Law } from '../../../shared/library/laws'
import { useAnswer } from '../../base/useAnswer'
import { pickNearestArticle } from './pickNearestArticle'
import { scrollToCard } from './scrollToCard'

export type Side = 'left' | 'right'
const OTHER: Record<Side, Side> = { left: 'right', right: 'left' }
const NO_ARTICLES: Article[] = []

export function useComparison(laws: readonly Law[]) {
  const [lawIds, setLawIds] = useLawIds(laws)
  const sides = { left: useSide(lawIds.left), right: useSide(lawIds.right) }
  const [isSynced, setSynced] = useState(true)
  /** As it was pressed last, on either side: another law in a column has another counterpart. */
  const [focused, setFocused] = useState<Article | null>(null)
  const currentOn = (side: Side) => (focused ? pickNearestArticle(sides[side].articles, focused) : undefined)
  return {
    lawIds,
    sides,
    isSynced,
    setSynced,
    focused,
    currentOn,
    chooseLaw(side: Side, lawId: string) {
      const { box } = sides[side]
      if (box.current) box.current.scrollTop = 0
      setLawIds({ ...lawIds, [side]: lawId })
    },
    focus(side: Side, article: Article) {
      setFocused(article)
      const { articles, box } = sides[OTHER[side]]
      const counterpart = isSynced && pickNearestArticle(articles, article)
      if (counterpart) scrollToCard(box.current, counterpart.id)
    },
  }
}

function useSide(lawId: string) {
  const { value, isWaiting, error } = useAnswer(lawId ? 'listArticles' : null, lawId)
  return { articles: value ?? NO_ARTICLES, isWaiting, error, box: useRef<HTMLElement>(null) }
}

/** The address names the laws to begin with; without it the first two face each other. Who follows a citation and comes
 *  back finds the laws that were chosen. */
function useLawIds(laws: readonly Law[]) {
  const navigate = useNavigate()
  const { pathname, search, state } = useLocation()
  const [lawIds, setLawIds] = useState<Record<Side, string>>(() => {
    const address = new URLSearchParams(search)
    const kept = Object(state) as { lawIds?: Record<Side, string> }
    const [first, second = first] = laws.map(({ id }) => id)
    return kept.lawIds ?? { left: address.get('left') || first || '', right: address.get('right') || second || '' }
  })
  function change(changed: Record<Side, string>) {
    setLawIds(changed)
    void navigate(pathname + search, { replace: true, state: { lawIds: changed } })
  }
  return [lawIds, change] as const
}
