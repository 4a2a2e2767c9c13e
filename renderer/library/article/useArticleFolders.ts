import { useEffect, useMemo, useState } from 'react'
import { useAnswer } from '../../base/useAnswer'
import { NONE } from './useReaderMarks'

const REST_MS = 300

/** The case folders that hold the article at hand. Asked once the scrolling rests. */
export function useArticleFolders(articleId: string) {
  const [restingId, setRestingId] = useState(articleId)
  useEffect(() => {
    const timer = setTimeout(() => setRestingId(articleId), REST_MS)
    return () => clearTimeout(timer)
  }, [articleId])
  const all = useAnswer('listFolders')
  const holders = useAnswer('foldersForTarget', 'article', restingId)
  const folders = useMemo(
    () => (restingId === articleId ? (all.value?.filter(({ id }) => holders.value?.includes(id)) ?? NONE) : NONE),
    [all.value, holders.value, restingId, articleId],
  )
  function reload() {
    all.reload()
    holders.reload()
  }
  return { folders, reloadFolders: reload }
}
