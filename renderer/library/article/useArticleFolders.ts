import { useEffect, useMemo, useState } from 'react'
import { useAnswer } from '../../base/useAnswer'

const REST_MS = 300

/** The case folders that hold the article at hand; null until they are known. Asked once the scrolling rests. */
export function useArticleFolders(articleId: string) {
  const [restingId, setRestingId] = useState(articleId)
  useEffect(() => {
    const timer = setTimeout(() => setRestingId(articleId), REST_MS)
    return () => clearTimeout(timer)
  }, [articleId])
  const all = useAnswer('listFolders')
  const holders = useAnswer('foldersForTarget', 'article', restingId)
  const folders = useMemo(
    () => (holders.value && all.value?.filter(({ id }) => holders.value?.includes(id))) ?? null,
    [all.value, holders.value],
  )
  function reload() {
    all.reload()
    holders.reload()
  }
  return { folders: restingId === articleId ? folders : null, reloadFolders: reload }
}
