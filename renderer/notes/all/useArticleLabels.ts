import { useMemo } from 'react'
import { useAnswer } from '../../base/useAnswer'
import { shortLawTitle } from '../../library/shortLawTitle'

/** The articles on which there are notes or highlights, by their ids, as "民法典 第五百八十五条". */
export function useArticleLabels(): ReadonlyMap<string, string> {
  const { value } = useAnswer('listLinkedArticles')
  return useMemo(
    () => new Map(value?.map(({ id, lawTitle, displayNumber }) => [id, `${shortLawTitle(lawTitle)} ${displayNumber}`])),
    [value],
  )
}
