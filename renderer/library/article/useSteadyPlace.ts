// The lines that are being read stay in sight while their column gets another width: a panel opens, the window is made
// smaller. The browser alone would leave them dozens of articles away, since it only guesses the heights of hidden cards.

import { type RefObject, useEffect, useEffectEvent } from 'react'
import { SETTLE_MS } from './useScrollSpy'

export function useSteadyPlace(column: RefObject<HTMLElement | null>, articleId: string, pauseSpy: () => void): void {
  const findCard = useEffectEvent(() => document.getElementById(articleId))
  const pause = useEffectEvent(pauseSpy)

  useEffect(() => {
    const root = column.current
    if (!root || typeof ResizeObserver === 'undefined') return
    const measure = (card: Element) => card.getBoundingClientRect().top - root.getBoundingClientRect().top
    let width = root.clientWidth
    let place: { card: Element; top: number } | null = null
    let timers: number[] = []

    function remember() {
      const card = timers.length === 0 && findCard()
      if (card) place = { card, top: measure(card) }
    }
    function restore() {
      if (!root || !place?.card.isConnected) return
      pause()
      root.scrollTop += measure(place.card) - place.top
    }
    const observer = new ResizeObserver(() => {
      if (root.clientWidth === width) return
      width = root.clientWidth
      for (const timer of timers) clearTimeout(timer)
      restore()
      timers = SETTLE_MS.map((delay) => window.setTimeout(restore, delay))
      timers.push(window.setTimeout(() => (timers = []), Math.max(...SETTLE_MS) + 1))
    })
    root.addEventListener('scroll', remember, { passive: true })
    observer.observe(root)
    return () => {
      for (const timer of timers) clearTimeout(timer)
      root.removeEventListener('scroll', remember)
      observer.disconnect()
    }
  }, [column])
}
