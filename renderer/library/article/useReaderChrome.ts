// What the reader tells the frame: its title, the way to other chapters and articles, and that it has a directory.

import { useEffect, useMemo } from 'react'
import type { Article } from '../../../shared/library/laws'
import { useAppStore } from '../../base/store'
import { usePageTitle } from '../../ui/pageTitle'
import { useMediaQuery } from '../../ui/useMediaQuery'
import { buildArticleToc } from '../reading/articleToc'

const NO_ARTICLES: Article[] = []

/** Null while no article is being read. */
export function useReaderChrome(shown: { articles: readonly Article[]; article: Article } | null): void {
  const { articles = NO_ARTICLES, article } = shown ?? {}
  const path = article?.path ?? []
  const label = article?.displayNumber ?? ''
  const meta = [path.at(-1), `正在阅读 ${label}`].filter(Boolean).join(' · ')
  usePageTitle(article?.lawTitle ?? '法条阅读', article && meta, article && [...path, label].join(' · '))
  useArticleNavigation(articles, article)
  useDirectory()
}

function useArticleNavigation(articles: readonly Article[], article: Article | undefined) {
  const contents = useMemo(() => {
    const toc = buildArticleToc(articles)
    const headings = toc.flatMap((item) => (item.kind === 'heading' ? item : []))
    return {
      toc,
      chapters: headings.map(({ key, title, level, article: { id } }) => ({ key, title, level, articleId: id })),
      articles: articles.map(({ id, displayNumber, articleNumber }) => ({
        id,
        label: displayNumber,
        num: articleNumber,
      })),
    }
  }, [articles])

  useEffect(() => {
    if (!article) return useAppStore.getState().setPageNav(null)
    const { toc, ...lists } = contents
    const before = toc.slice(
      0,
      toc.findIndex(({ key }) => key === article.id),
    )
    useAppStore.getState().setPageNav({
      ...lists,
      activeChapterKey: before.findLast(({ kind }) => kind === 'heading')?.key ?? '',
      activeChapter: article.path.at(-1) ?? '',
      articleLabel: article.displayNumber,
      fullPath: article.path.join(' · '),
    })
  }, [contents, article])
  useEffect(() => () => useAppStore.getState().setPageNav(null), [])
}

function useDirectory() {
  const isNarrow = useMediaQuery('(max-width: 1100px)')
  useEffect(() => {
    const { setDirectoryAvailable, setRightPanelAvailable } = useAppStore.getState()
    setDirectoryAvailable(true)
    setRightPanelAvailable(true)
    return () => {
      setDirectoryAvailable(false)
      setRightPanelAvailable(false)
    }
  }, [])
  // In a narrow window the text needs the room; a wide one gets back what the user had.
  useEffect(() => {
    if (!isNarrow) return
    const { isDirectoryCollapsed, setDirectoryCollapsed } = useAppStore.getState()
    setDirectoryCollapsed(true)
    return () => setDirectoryCollapsed(isDirectoryCollapsed)
  }, [isNarrow])
}
