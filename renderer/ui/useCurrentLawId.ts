import { useEffect, useState } from 'react'

/**
 * The law that the route's path shows: its own page or one of its articles. Until the main process has told an article's
 * law, the last answer stays.
 */
export function useCurrentLawId(path: string): string | null {
  const [, area, id = ''] = path.split('/')
  const [lawId, setLawId] = useState<string | null>(null)

  useEffect(() => {
    if (area !== 'article') {
      setLawId(area === 'law' && id ? id : null)
      return
    }
    let isLatest = true
    async function askLaw() {
      const article = await kestrane.getArticle(id)
      if (isLatest) setLawId(article?.lawId ?? null)
    }
    void askLaw()
    return () => {
      isLatest = false
    }
  }, [area, id])

  return lawId
}
