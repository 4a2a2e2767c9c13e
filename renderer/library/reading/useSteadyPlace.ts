// The lines that are being read stay in sight while all text is set anew: a panel opens beside it, the window is made
// smaller, the letters larger. The browser alone would leave them dozens of articles away, since it only guesses the heights of hidden cards.

import { type RefObject, useEffect, useEffectEvent } from 'react'

/** Cards out of sight have only an estimated height: the place settles once those around it are drawn. */
export const SETTLE_MS = [0, 60, 220]

/** `findCard` answers a card in sight. `onMove` hears of each scroll that comes from here. */
export function useSteadyPlace(
  column: RefObject<HTMLElement | null>,
  findCard: () => Element | null | undefined,
  onMove = () => {},
): void {
  const find = useEffectEvent(findCard)
  const tellMove = useEffectEvent(onMove)

  useEffect(() => {
    const root = column.current
    const text = root?.querySelector('[data-article]')?.parentElement
    if (!root || !text || typeof ResizeObserver === 'undefined') return
    const measure = (card: Element) => card.getBoundingClientRect().top - root.getBoundingClientRect().top
    const readSetting = () => {
      const line = text.querySelector('[data-article] p')
      return `${text.clientWidth} ${line && getComputedStyle(line).font}`
    }
    let setting = readSetting()
    let place: { card: Element; top: number } | null = null
    let timers: number[] = []

    function remember() {
      const card = timers.length === 0 && find()
      if (card) place = { card, top: measure(card) }
    }
    function restore() {
      if (!root || !place?.card.isConnected) return
      tellMove()
      root.scrollTop += measure(place.card) - place.top
    }
    const observer = new ResizeObserver(() => {
      // Its height changes with each card that is drawn.
      const newest = readSetting()
      if (newest === setting) return
      setting = newest
      for (const timer of timers) clearTimeout(timer)
      restore()
      timers = SETTLE_MS.map((delay) => window.setTimeout(restore, delay))
      timers.push(window.setTimeout(() => (timers = []), Math.max(...SETTLE_MS) + 1))
    })
    root.addEventListener('scroll', remember, { passive: true })
    observer.observe(text)
    return () => {
      for (const timer of timers) clearTimeout(timer)
      root.removeEventListener('scroll', remember)
      observer.disconnect()
    }
  }, [column])
}
