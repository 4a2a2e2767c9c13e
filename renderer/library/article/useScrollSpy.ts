// Which article the reader has scrolled to.

import { type RefObject, useEffect, useEffectEvent } from 'react'

/** Of the column's height: the band in which the current article begins. */
const BAND = '-18% 0px -68% 0px'

/** While `isHeld` the program has chosen the article, and what is drawn around it changes nothing. */
export function useScrollSpy(
  column: RefObject<HTMLElement | null>,
  articles: readonly unknown[],
  isHeld: () => boolean,
  onReach: (articleId: string) => void,
) {
  const reach = useEffectEvent(onReach)

  // biome-ignore lint/correctness/useExhaustiveDependencies: other articles are other cards.
  useEffect(() => {
    const root = column.current
    if (!root || typeof IntersectionObserver === 'undefined') return
    const observer = new IntersectionObserver(
      (entries) => {
        if (isHeld()) return
        const [first] = entries
          .filter((entry) => entry.isIntersecting)
          .sort((left, right) => left.boundingClientRect.top - right.boundingClientRect.top)
        if (first) reach(first.target.id)
      },
      { root, rootMargin: BAND, threshold: 0.01 },
    )
    for (const card of root.querySelectorAll('[data-article]')) observer.observe(card)
    return () => observer.disconnect()
  }, [column, articles, isHeld])
}
