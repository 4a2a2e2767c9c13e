// The law that is being read: its articles, and which of them is at hand.

import { useEffect, useMemo, useState } from 'react'
import type { Article } from '../../../shared/library/laws'
import { useAnswer } from '../../base/useAnswer'
import { useLastValue } from '../../base/useLastValue'
import { toSelfLaw } from '../reading/selfLaw'

const NO_ARTICLES: Article[] = []

export function useReaderLaw(articleId: string) {
  const opened = useOpenedArticle(articleId)
  const [lawId, setLawId] = useState<string | null>(null)
  // Within one law the next article is there already: its text waits for no answer.
  const wantedLawId = opened === undefined ? lawId : (opened?.lawId ?? null)
  if (wantedLawId !== lawId) setLawId(wantedLawId)
  const answer = useAnswer(lawId === null ? null : 'listArticles', lawId ?? '')
  const articles = answer.value ?? NO_ARTICLES

  const [current, setCurrent] = useState({ articleId, openedId: articleId })
  if (current.openedId !== articleId) setCurrent({ articleId, openedId: articleId })
  const byId = useMemo(() => new Map(articles.map((article) => [article.id, article])), [articles])
  const currentArticle = byId.get(current.articleId) ?? byId.get(articleId)

  const selfLaw = useMemo(() => toSelfLaw(articles), [articles])
  const text = useMemo(
    () => (currentArticle ? { articles, byId, selfLaw, article: currentArticle } : null),
    [articles, byId, selfLaw, currentArticle],
  )
  const isGone = answer.value !== null && opened?.lawId === lawId && !currentArticle
  return {
    /** Of the law that was read before while `isWaiting`: what is being written beside it stays. Null until any is here. */
    shown: useLastValue(text),
    isWaiting: text === null,
    /** No article has this address, or no longer. */
    isMissing: opened === null || isGone,
    setCurrentId: (id: string) => setCurrent({ articleId: id, openedId: articleId }),
    replaceArticles: answer.replace,
    reloadArticles: answer.reload,
  }
}

/** Undefined until it is known. The request also records the article as read last. */
function useOpenedArticle(articleId: string): Article | null | undefined {
  const [opened, setOpened] = useState<{ articleId: string; article: Article | null }>()
  useEffect(() => {
    let isLatest = true
    void kestrane.getArticle(articleId).then((article) => isLatest && setOpened({ articleId, article }))
    return () => {
      isLatest = false
    }
  }, [articleId])
  return opened?.articleId === articleId ? opened.article : undefined
}
