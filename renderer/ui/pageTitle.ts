// How a page tells the top bar its title.

import { useEffect } from 'react'
import { useAppStore } from '../app/store'

/** `meta` stands beside the title in small text, with `metaTitle` as its tooltip. The next page writes its own. */
export function usePageTitle(title: string, meta = '', metaTitle = ''): void {
  useEffect(() => {
    const { setPageTitle, setPageMeta, setPageMetaTitle } = useAppStore.getState()
    setPageTitle(title)
    setPageMeta(meta)
    setPageMetaTitle(metaTitle)
  }, [title, meta, metaTitle])
}

/** For a page that shows the title itself: the top bar then leaves it out. */
export function usePageHeading(title: string): void {
  usePageTitle(title)
  useEffect(() => {
    const { setTitleInContent } = useAppStore.getState()
    setTitleInContent(true)
    return () => setTitleInContent(false)
  }, [])
}
