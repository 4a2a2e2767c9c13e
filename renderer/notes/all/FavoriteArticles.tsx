import { StarOff } from 'lucide-react'
import type { Article } from '../../../shared/library/laws'
import { IconButton } from '../../ui/Button'
import { EmptyState } from '../../ui/EmptyState'
import { Entry } from '../../ui/Entry'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { ListPanel } from './ListPanel'

export function FavoriteArticles({ articles, onChanged }: { articles: readonly Article[]; onChanged: () => void }) {
  const [remove] = useAction(async (articleId: string) => {
    await kestrane.toggleArticleFavorite(articleId)
    onChanged()
    toast('已取消收藏')
  }, '收藏没有取消，请再试一次')
  if (articles.length === 0) {
    return <EmptyState title="还没有收藏的法条" hint="阅读时点法条旁的星标即可收藏。" />
  }
  return (
    <ListPanel>
      {articles.map(({ id, displayNumber, lawTitle, text }) => (
        <Entry
          isTopLevel
          key={id}
          to={`/article/${id}`}
          title={displayNumber}
          text={text}
          place={lawTitle}
          actions={<IconButton icon={<StarOff />} label="取消收藏" isSmall onClick={() => remove(id)} />}
        />
      ))}
    </ListPanel>
  )
}
