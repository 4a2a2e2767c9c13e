// One row of the page table on the screen.

import { type ComponentType, useEffect, useState } from 'react'
import { useLocation } from 'react-router'
import type { ThemeMode } from './theme'

export type PageProps = { theme: ThemeMode; onThemeChange: (mode: ThemeMode) => void }

export type PageRow = {
  load: () => Promise<ComponentType<PageProps>>
  /**
   * Another record is a fresh page: nothing typed, open or on its way crosses over. A reader, in which the next record is
   * the next paragraph, stays, and then has to see to that itself.
   */
  staysForNextRecord?: boolean
}

const loadedPages = new Map<PageRow, ComponentType<PageProps>>()

export async function loadPage(row: PageRow): Promise<ComponentType<PageProps>> {
  const page = await row.load()
  loadedPages.set(row, page)
  return page
}

/** Not by React's `lazy`: after its fallback a page is held back for 0.3 s. */
export function LoadedPage({ row, props }: { row: PageRow; props: PageProps }) {
  const { pathname } = useLocation()
  const [Page, setPage] = useState(() => loadedPages.get(row))
  useEffect(() => {
    async function load() {
      const page = await loadPage(row)
      setPage(() => page)
    }
    function fail(error: unknown) {
      // Thrown while drawing, it reaches the page guard.
      setPage(() => {
        throw error
      })
    }
    load().catch(fail)
  }, [row])
  return Page && <Page key={row.staysForNextRecord ? '' : pathname} {...props} />
}
