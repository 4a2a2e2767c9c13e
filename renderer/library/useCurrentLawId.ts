import { useEffect, useState } from 'react'

/**
 * The law that the route's path shows: its own page or one of its articles. Until the main process has told an article's
 * law, the last answer stays.
 */
export function useCurrentLawId(path: string): string | null {
  const [, area, id = ''] = path.split('/')
  const lawOfPage = area === 'law' && id ? id : null
  const [lastLawId, setLastLawId] = useState(lawOfPage)

  useEffect(() => {
    if (area !== 'article') {
      setLastLawId(lawOfPage)
      return
    }
    let isLatest = true
    async function askLaw() {
      const article = await kestrane.getArticle(id)
      if (isLatest) setLastLawId(article?.lawId ?? null)
    }
    void askLaw()
    return () => {
      isLatest = false
    }
  }, [area, id, lawOfPage])

  return area === 'article' ? lastLawId : lawOfPage
}
