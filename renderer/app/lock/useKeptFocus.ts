import { useLayoutEffect, useRef } from 'react'

/** Called by the frame: after a lock the user goes on writing where the lock came. */
export function useKeptFocus(): void {
  const focused = useRef<Element | null>(null)
  useLayoutEffect(() => {
    if (focused.current instanceof HTMLElement) focused.current.focus({ preventScroll: true })
    return () => {
      focused.current = document.activeElement
    }
  }, [])
}
