// Whether there is a page to go back or forward to. The browser doesn't tell; the router numbers its entries.

import { useEffect, useState } from 'react'
import { useLocation, useNavigationType } from 'react-router'

export type NavigationHistory = { canGoBack: boolean; canGoForward: boolean }

export function useNavigationHistory(): NavigationHistory {
  const location = useLocation()
  const navigationType = useNavigationType()
  const [furthest, setFurthest] = useState(historyIndex)
  const [current, setCurrent] = useState(historyIndex)

  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of location counts, to the same route too.
  useEffect(() => {
    const index = historyIndex()
    setCurrent(index)
    // A new entry discards those in front of it.
    setFurthest((old) => (navigationType === 'PUSH' ? index : Math.max(old, index)))
  }, [location, navigationType])

  return { canGoBack: current > 0, canGoForward: current < furthest }
}

/** The place of the current entry, counted from 0. */
export function historyIndex(): number {
  const index: unknown = window.history.state?.idx
  return typeof index === 'number' ? index : 0
}
