import { type RefObject, useEffect, useRef } from 'react'
import { useNavigationType } from 'react-router'
import { historyIndex } from '../base/navigationHistory'

/** How far each entry of the window's history was scrolled. */
const places = new Map<number, number>()

/** A page reads its data first: only then is it long enough. */
const PATIENCE_MS = 1500
const USER_EVENTS = ['wheel', 'pointerdown', 'keydown']

/** Whoever comes back to a page finds the place where they left it. */
export function useScrollPlace(box: RefObject<HTMLElement | null>): void {
  // Only the first time: after a lock the visit goes on.
  const isNewVisit = useRef(useNavigationType() !== 'POP')
  useEffect(() => {
    const element = box.current
    if (!element) return
    const entry = historyIndex()
    const place = isNewVisit.current ? 0 : (places.get(entry) ?? 0)
    isNewVisit.current = false
    places.set(entry, place)
    const returning = returnTo(element, place)
    const keepPlace = () => returning.aborted && places.set(entry, element.scrollTop)
    element.addEventListener('scroll', keepPlace, { passive: true })
    return () => element.removeEventListener('scroll', keepPlace)
  }, [box])
}

/** The signal aborts when the place is reached, and as soon as the user does anything. */
function returnTo(element: HTMLElement, place: number): AbortSignal {
  const returning = new AbortController()
  const { signal } = returning
  const end = performance.now() + PATIENCE_MS
  function move() {
    if (signal.aborted) return
    if (place > 0) element.scrollTop = place
    if (element.scrollTop >= place - 1 || performance.now() > end) returning.abort()
    else requestAnimationFrame(move)
  }
  for (const name of USER_EVENTS) window.addEventListener(name, () => returning.abort(), { once: true, signal })
  move()
  return signal
}
