// How a page tells the top bar its title: before it is painted, so that no old title flashes.

import { useLayoutEffect } from 'react'
import { useAppStore } from '../base/store'
import { focusNewPage } from './keptFocus'

/** `meta` stands beside the title in small text, with `metaTitle` as its tooltip. The next page writes its own. */
export function usePageTitle(title: string, meta = '', metaTitle = ''): void {
  useLayoutEffect(() => {
    const { setPageTitle, setPageMeta, setPageMetaTitle } = useAppStore.getState()
    setPageTitle(title)
    setPageMeta(meta)
    setPageMetaTitle(metaTitle)
    focusNewPage()
  }, [title, meta, metaTitle])
}

/** For a page that shows the title itself: the top bar then leaves it out. */
export function usePageHeading(title: string): void {
  usePageTitle(title)
  useLayoutEffect(() => {
    const { setTitleInContent } = useAppStore.getState()
    setTitleInContent(true)
    return () => setTitleInContent(false)
  }, [])
}
