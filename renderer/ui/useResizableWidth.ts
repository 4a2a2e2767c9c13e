// A pane whose width the user drags, and that keeps it.

import { type MouseEvent as ReactMouseEvent, useEffect, useEffectEvent, useState } from 'react'
import { keepInPage } from './pageStorage'

type ResizableWidthOptions = {
  /** The pane's key in the page storage. */
  storageKey: string
  /** Pixels, as all widths here. */
  initial: number
  min: number
  max: number
  /** The direction of the drag that widens the pane. */
  grow?: 'right' | 'left'
  /** Dragged below this, the pane folds away. */
  foldBelow?: number
  onFold?: () => void
}

export type ResizableWidth = {
  width: number
  /** For the mouse-down of the drag handle. */
  startResize: (event: ReactMouseEvent) => void
  isResizing: boolean
}

export function useResizableWidth(options: ResizableWidthOptions): ResizableWidth {
  const { storageKey, initial, min, max, grow = 'right', foldBelow = 0, onFold } = options
  const [width, setWidth] = useState(() => clamp(readWidth(storageKey) ?? initial, min, max))
  const [drag, setDrag] = useState<{ startX: number; startWidth: number } | null>(null)

  useEffect(() => void keepInPage(storageKey, String(width)), [storageKey, width])

  const fold = useEffectEvent(() => onFold?.())

  useEffect(() => {
    if (!drag) return
    const { startX, startWidth } = drag
    function follow(event: MouseEvent) {
      // The button may have been released behind a lock.
      if (event.buttons === 0) return end()
      const travel = grow === 'right' ? event.clientX - startX : startX - event.clientX
      if (startWidth + travel >= foldBelow) return setWidth(clamp(startWidth + travel, min, max))
      end()
      fold()
    }
    const end = () => setDrag(null)
    window.addEventListener('mousemove', follow)
    window.addEventListener('mouseup', end)
    return () => {
      window.removeEventListener('mousemove', follow)
      window.removeEventListener('mouseup', end)
    }
  }, [drag, grow, min, max, foldBelow])

  function startResize(event: ReactMouseEvent) {
    // Else the drag would select text.
    event.preventDefault()
    setDrag({ startX: event.clientX, startWidth: width })
  }
  return { width, startResize, isResizing: drag !== null }
}

function readWidth(storageKey: string): number | null {
  const width = Number(localStorage.getItem(storageKey))
  return Number.isFinite(width) && width > 0 ? width : null
}

function clamp(width: number, min: number, max: number): number {
  return Math.min(max, Math.max(min, width))
}
