// Where the reader's side panel stands: beside the text, or above the page as a window of its own.

import { type PointerEvent as ReactPointerEvent, useEffect, useState } from 'react'
import { asRecord } from '../../../shared/base/asRecord'
import { keepInPage, readFromPage } from '../../ui/pageStorage'

export type PanelRect = { x: number; y: number; width: number; height: number }

const MODE_KEY = 'kestrane-article-panel-mode'
const RECT_KEY = 'kestrane-article-panel-rect'

const START_RECT = { x: 80, y: 80, width: 560, height: 620 }
const LEAST_WIDTH = 420
const LEAST_HEIGHT = 320
/** As much of a floating panel stays within the window. */
const LEAST_IN_SIGHT = 160
const LEAST_BAR_IN_SIGHT = 60
const WINDOW_GAP = 16

export type DragKind = 'move' | 'resize'

export function usePanelPlace() {
  const [isFloating, setFloating] = useState(() => localStorage.getItem(MODE_KEY) === 'floating')
  const [isMaximized, setMaximized] = useState(false)
  const [rect, setRect] = useState(readRect)

  useEffect(() => void keepInPage(MODE_KEY, isFloating ? 'floating' : 'docked'), [isFloating])
  // The window may be smaller than when the panel was placed. Its stored place stays.
  useEffect(() => {
    if (isFloating) setRect((placed) => placed && fitRect(placed, windowSize()))
  }, [isFloating])

  function startDrag(event: ReactPointerEvent<HTMLElement>, kind: DragKind) {
    const pressed = event.target as HTMLElement
    if (!isFloating || isMaximized || (kind === 'move' && pressed.closest('button, select, input, a'))) return
    event.preventDefault()
    const { clientX, clientY, currentTarget } = event
    const box = currentTarget.closest('aside')?.getBoundingClientRect()
    const start = rect ?? (box ? { x: box.x, y: box.y, width: box.width, height: box.height } : START_RECT)
    let latest = start
    const follow = (move: PointerEvent) => {
      latest = dragRect(start, kind, { x: move.clientX - clientX, y: move.clientY - clientY }, windowSize())
      setRect(latest)
    }
    const end = () => {
      window.removeEventListener('pointermove', follow)
      keepInPage(RECT_KEY, JSON.stringify(latest))
    }
    window.addEventListener('pointermove', follow)
    window.addEventListener('pointerup', end, { once: true })
  }

  return {
    isFloating,
    isMaximized: isFloating && isMaximized,
    rect,
    toggleFloating: () => setFloating(!isFloating),
    toggleMaximized: () => setMaximized(!isMaximized),
    startDrag,
  }
}

export type PanelPlace = ReturnType<typeof usePanelPlace>

type Size = { width: number; height: number }
const windowSize = (): Size => ({ width: window.innerWidth, height: window.innerHeight })

export function dragRect(start: PanelRect, kind: DragKind, by: { x: number; y: number }, size: Size): PanelRect {
  if (kind === 'move') {
    const x = within(start.x + by.x, LEAST_IN_SIGHT - start.width, size.width - LEAST_IN_SIGHT)
    return { ...start, x, y: within(start.y + by.y, 0, size.height - LEAST_BAR_IN_SIGHT) }
  }
  return {
    ...start,
    width: within(start.width + by.x, LEAST_WIDTH, size.width - WINDOW_GAP),
    height: within(start.height + by.y, LEAST_HEIGHT, size.height - WINDOW_GAP),
  }
}

export function fitRect({ x, y, width, height }: PanelRect, size: Size): PanelRect {
  const fitted = {
    width: Math.min(width, size.width - WINDOW_GAP),
    height: Math.min(height, size.height - WINDOW_GAP),
  }
  return {
    ...fitted,
    x: within(x, 0, Math.max(size.width - fitted.width, 0)),
    y: within(y, 0, Math.max(size.height - fitted.height, 0)),
  }
}

/** In a window too small for both bounds the upper one wins. */
function within(value: number, least: number, most: number): number {
  return Math.min(Math.max(value, least), most)
}

function readRect(): PanelRect | null {
  const { x, y, width, height } = asRecord(readFromPage(RECT_KEY))
  const sides = [x, y, width, height]
  return sides.every(Number.isFinite) ? ({ x, y, width, height } as PanelRect) : null
}
