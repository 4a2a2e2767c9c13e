// The palette keeps the size that the user has drawn it to.

import { type RefObject, useLayoutEffect } from 'react'
import { asRecord } from '../../../shared/base/asRecord'
import { keepInPage, readFromPage } from '../../ui/pageStorage'

const PALETTE_SIZE_KEY = 'kestrane-palette-size'

export function usePanelSize(panel: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const element = panel.current
    if (!element) return
    const { width, height } = asRecord(readFromPage(PALETTE_SIZE_KEY))
    if (width) element.style.width = `${width}px`
    if (height) element.style.height = `${height}px`
    const observer = new ResizeObserver(() => {
      // Drawing the panel writes its size onto the element. A narrow window only squeezes it.
      const { width, height } = element.style
      const size = { width: Number.parseInt(width, 10), height: Number.parseInt(height, 10) }
      if (size.width || size.height) keepInPage(PALETTE_SIZE_KEY, JSON.stringify(size))
    })
    observer.observe(element)
    return () => observer.disconnect()
  }, [panel])
}
