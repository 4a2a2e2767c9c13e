// Which article the reader has scrolled to, and how the program scrolls to one.

import { type RefObject, useCallback, useEffect, useEffectEvent, useRef } from 'react'
import { SETTLE_MS } from '../reading/useSteadyPlace'

/** Of the column's height: the band in which the current article begins. */
const BAND = '-18% 0px -68% 0px'
/** After a scroll by the program its own choice stands. */
const PAUSE_MS = 800

export function useScrollSpy(
  column: RefObject<HTMLElement | null>,
  articles: readonly unknown[],
  onReach: (articleId: string) => void,
) {
  const pausedUntil = useRef(0)
  const reach = useEffectEvent(onReach)

  // biome-ignore lint/correctness/useExhaustiveDependencies: other articles are other cards.
  useEffect(() => {
    const root = column.current
    if (!root || typeof IntersectionObserver === 'undefined') return
    const observer = new IntersectionObserver(
      (entries) => {
        if (performance.now() < pausedUntil.current) return
        const [first] = entries
          .filter((entry) => entry.isIntersecting)
          .sort((left, right) => left.boundingClientRect.top - right.boundingClientRect.top)
        if (first) reach(first.target.id)
      },
      { root, rootMargin: BAND, threshold: 0.01 },
    )
    for (const card of root.querySelectorAll('[data-article]')) observer.observe(card)
    return () => observer.disconnect()
  }, [column, articles])

  const pause = useCallback(() => {
    pausedUntil.current = performance.now() + PAUSE_MS
  }, [])

  /** Brings what `find` answers into view, at once and without a movement that the eye must follow. */
  const scrollTo = useCallback(
    (find: () => Element | null | undefined, block: 'start' | 'center' = 'start') => {
      for (const delay of SETTLE_MS) {
        setTimeout(() => {
          pause()
          find()?.scrollIntoView({ block })
        }, delay)
      }
    },
    [pause],
  )
  return { pause, scrollTo }
}
