// The reader: a law as one long text, scrolled to the article that the address names. The article at hand follows what the
// user scrolls to, and the side panel follows it.

import { useParams } from 'react-router'
import { buttonClass } from '../ui/Button'
import { EmptyState } from '../ui/EmptyState'
import { LoadingScreen } from '../ui/LoadingScreen'
import { Reader } from './article/Reader'
import { useReaderChrome } from './article/useReaderChrome'
import { useReaderLaw } from './article/useReaderLaw'

export function ArticleDetailPage() {
  const { articleId = '' } = useParams()
  const law = useReaderLaw(articleId)
  useReaderChrome(law.articles, law.article)
  if (law.isMissing) return <MissingArticle />
  if (!law.article) return <LoadingScreen />
  return <Reader law={law} article={law.article} articleId={articleId} />
}

function MissingArticle() {
  return (
    <EmptyState
      title="没有找到这条法条"
      hint="它可能已被删除，或者地址有误。"
      actions={
        <a className={buttonClass()} href="#/laws">
          回到法律库
        </a>
      }
    />
  )
}
