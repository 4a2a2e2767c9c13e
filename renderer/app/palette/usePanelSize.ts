// The palette keeps the size that the user has drawn it to.

import { type RefObject, useLayoutEffect } from 'react'

const PALETTE_SIZE_KEY = 'kestrane-palette-size'

export function usePanelSize(panel: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const element = panel.current
    if (!element) return
    const { width, height } = readSize()
    if (width) element.style.width = `${width}px`
    if (height) element.style.height = `${height}px`
    const observer = new ResizeObserver(() => {
      const size = { width: element.offsetWidth, height: element.offsetHeight }
      localStorage.setItem(PALETTE_SIZE_KEY, JSON.stringify(size))
    })
    observer.observe(element)
    return () => observer.disconnect()
  }, [panel])
}

function readSize(): { width?: number; height?: number } {
  try {
    return JSON.parse(localStorage.getItem(PALETTE_SIZE_KEY) ?? '') ?? {}
  } catch {
    return {}
  }
}
