// The reader: a law as one long text, scrolled to the article that the address names. The article at hand follows what the
// user scrolls to, and the side panel follows it.

import { Link, useParams } from 'react-router'
import { buttonClass } from '../ui/Button'
import { EmptyState } from '../ui/EmptyState'
import { LoadingScreen } from '../ui/LoadingScreen'
import { Reader } from './article/Reader'
import { useReaderChrome } from './article/useReaderChrome'
import { useReaderLaw } from './article/useReaderLaw'

export function ArticleDetailPage() {
  const { articleId = '' } = useParams()
  const law = useReaderLaw(articleId)
  const { shown, isWaiting, isMissing } = law
  useReaderChrome(isWaiting ? null : shown)
  if (isMissing) return <MissingArticle />
  if (!shown) return <LoadingScreen />
  return <Reader law={{ ...law, ...shown }} article={shown.article} articleId={articleId} />
}

function MissingArticle() {
  return (
    <EmptyState
      title="没有找到这条法条"
      hint="它可能已被删除，或者地址有误。"
      actions={
        <Link className={buttonClass()} to="/laws">
          回到法律库
        </Link>
      }
    />
  )
}
