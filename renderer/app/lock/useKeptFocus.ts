import { useLayoutEffect, useRef } from 'react'

/** Called by the frame: after a lock the user goes on writing where the lock came. */
export function useKeptFocus(): void {
  const places = useRef<HTMLElement[]>([])
  useLayoutEffect(() => {
    places.current.find(takesFocus)
    return () => {
      places.current = withAncestors(document.activeElement)
    }
  }, [])
}

/** An editor ends with the lock: then it is the box in which the next one comes. */
function withAncestors(element: Element | null): HTMLElement[] {
  return element instanceof HTMLElement ? [element, ...withAncestors(element.parentElement)] : []
}

function takesFocus(place: HTMLElement): boolean {
  place.focus({ preventScroll: true })
  return document.activeElement === place
}
