// The relations that the user has drawn between the current article and others, and the form for a new one.

import { Plus, Trash2 } from 'lucide-react'
import { useState } from 'react'
import type { Article, ArticleRelationItem, ArticleRelationLists } from '../../../shared/library/laws'
import { Actions, Hint } from '../../ui/arrangement'
import { Button, IconButton } from '../../ui/Button'
import { Chip, Chips } from '../../ui/Chips'
import { confirmDialog } from '../../ui/ConfirmDialog'
import { Entry } from '../../ui/Entry'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { relationTypeLabel } from '../reading/relationTypes'
import { RelationComposer } from './RelationComposer'
import type { RelationDraft } from './readerPanel'

type ArticleRelationsPanelProps = {
  article: Article
  relations: ArticleRelationLists
  isRead: boolean
  draft: RelationDraft | null
  onDraftChange: (draft: RelationDraft | null) => void
  onNavigate: (article: Article) => void
  onChanged: () => void
}

const DIRECTIONS = [
  { id: 'all', label: '全部' },
  { id: 'outgoing', label: '关联到' },
  { id: 'incoming', label: '来自' },
] as const
type Filter = { direction: (typeof DIRECTIONS)[number]['id']; of: string }

export function ArticleRelationsPanel(props: ArticleRelationsPanelProps) {
  const { article, relations, isRead, draft, onDraftChange, onNavigate, onChanged } = props
  const [{ direction, of }, setFilter] = useState<Filter>({ direction: 'all', of: article.id })
  // Each article's list begins whole; a relation that is being composed stays.
  if (of !== article.id) setFilter({ direction: 'all', of: article.id })
  const { outgoing, incoming } = relations
  const lists = {
    all: [...outgoing, ...incoming].sort((left, right) => (left.updatedAt < right.updatedAt ? 1 : -1)),
    outgoing,
    incoming,
  }
  const shown = lists[direction]
  function begin() {
    const { id: articleId, displayNumber } = article
    onDraftChange({ articleId, displayNumber, quote: null, startOffset: null, searchKey: 0 })
  }
  return (
    <>
      {draft ? (
        <RelationComposer
          key={draft.articleId}
          draft={draft}
          isFromHere={draft.articleId === article.id}
          onClose={() => onDraftChange(null)}
          onSaved={() => {
            onDraftChange(null)
            onChanged()
          }}
        />
      ) : (
        <Actions>
          <Button isSmall onClick={begin}>
            <Plus />
            添加关联
          </Button>
        </Actions>
      )}
      <Chips label="方向">
        {DIRECTIONS.map(({ id, label }) => (
          <Chip
            key={id}
            label={label}
            count={lists[id].length}
            isPressed={id === direction}
            onToggle={() => setFilter({ direction: id, of })}
          />
        ))}
      </Chips>
      {isRead && shown.length === 0 && (
        <Hint>{lists.all.length > 0 ? '当前筛选暂无关联' : '暂无关联；点上方按钮，或划选正文后点「关联」。'}</Hint>
      )}
      <ul>
        {shown.map((item) => (
          <RelationEntry key={item.id + item.direction} item={item} onNavigate={onNavigate} onDeleted={onChanged} />
        ))}
      </ul>
    </>
  )
}

type RelationEntryProps = {
  item: ArticleRelationItem
  onNavigate: (article: Article) => void
  onDeleted: () => void
}

function RelationEntry({ item, onNavigate, onDeleted }: RelationEntryProps) {
  const { article, direction, relationType, note } = item
  const [remove] = useAction(async () => {
    if (!(await confirmDialog('删除这条法条关联？'))) return
    await kestrane.deleteArticleRelation(item.id)
    toast('关联已删除')
    onDeleted()
  }, '关联没有删除，请再试一次')
  const place = [direction === 'outgoing' ? '关联到' : '来自', relationTypeLabel(relationType), note]
  return (
    <Entry
      title={`${article.lawTitle} ${article.displayNumber}`}
      text={article.text}
      place={place.filter(Boolean).join(' · ')}
      onSelect={() => onNavigate(article)}
      actions={<IconButton icon={<Trash2 />} isSmall label="删除关联" onClick={() => void remove()} />}
    />
  )
}
