// What is being read stays in its place, whatever is drawn around it or set anew: notes that arrive, a panel that opens
// beside the text, larger letters. The browser keeps a place only while the user scrolls. Else it loses it, since cards out of
// sight have a guessed height.

import { type RefObject, useEffect, useEffectEvent, useState } from 'react'

type Block = 'start' | 'center'
type Place = { element: Element; top: number }

/** Data may still be on their way when a page is to show something of them. */
const PATIENCE_MS = 5000

/** `findCard` answers a card in sight. */
export function useSteadyPlace(column: RefObject<HTMLElement | null>, findCard: () => Element | null | undefined) {
  const [keeper] = useState(() => keepPlace(column))
  const find = useEffectEvent(findCard)

  useEffect(() => {
    const root = column.current
    const text = root?.querySelector('[data-article]')?.parentElement
    if (!root || !text || typeof ResizeObserver === 'undefined') return
    const readSetting = () => {
      const line = text.querySelector('[data-article] p')
      return `${text.clientWidth} ${line && getComputedStyle(line).font}`
    }
    let setting = readSetting()
    const observer = new ResizeObserver(() => {
      const newest = readSetting()
      // Its height alone changes with each card that is drawn.
      if (newest === setting) return keeper.settle()
      setting = newest
      keeper.hold()
    })
    const follow = () => keeper.follow(find)
    root.addEventListener('scroll', follow, { passive: true })
    observer.observe(text)
    // A lock hides the page for a while.
    keeper.hold()
    return () => {
      root.removeEventListener('scroll', follow)
      observer.disconnect()
    }
  }, [column, keeper])
  return keeper
}

function keepPlace(column: RefObject<HTMLElement | null>) {
  let place: Place | null = null
  /** Where the column was scrolled to for the place; null while the user scrolls, and the browser keeps it. */
  let heldAt: number | null = null
  /** The frame in which it is looked again for what is to be shown; 0 when nothing is looked for. */
  let search = 0

  function measure(element: Element): number {
    return element.getBoundingClientRect().top - (column.current?.getBoundingClientRect().top ?? 0)
  }
  function settle(): void {
    const root = column.current
    if (!root || heldAt === null || !place?.element.isConnected) return
    root.scrollTop += measure(place.element) - place.top
    heldAt = root.scrollTop
  }
  /** Until the user scrolls. */
  function hold(): void {
    const root = column.current
    if (!root) return
    root.style.overflowAnchor = 'none'
    heldAt = root.scrollTop
    settle()
  }
  function keep(element: Element): void {
    place = { element, top: measure(element) }
    hold()
  }
  function endSearch(): void {
    cancelAnimationFrame(search)
    search = 0
  }
  return {
    settle,
    hold,
    /** Where it stands now. */
    keep,
    isHeld: () => heldAt !== null,
    /** Brings what `find` answers into view, at once and without a movement that the eye must follow. */
    show(find: () => Element | null | undefined, block: Block = 'start'): void {
      endSearch()
      const end = performance.now() + PATIENCE_MS
      function look() {
        search = 0
        const element = find()
        if (element) {
          element.scrollIntoView({ block })
          keep(element)
        } else if (performance.now() < end) search = requestAnimationFrame(look)
      }
      look()
    },
    /** Of a scroll: the program's own ends where the column is held. */
    follow(findCard: () => Element | null | undefined): void {
      const root = column.current
      if (!root || (heldAt !== null && Math.abs(root.scrollTop - heldAt) < 1)) return
      // Another law is on its way, and the column has lost the text that it was scrolled in.
      if (search !== 0 && place?.element.isConnected === false) return
      endSearch()
      heldAt = null
      root.style.overflowAnchor = ''
      const element = findCard()
      if (element) place = { element, top: measure(element) }
    },
  }
}
