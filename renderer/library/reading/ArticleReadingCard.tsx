// One article in the reader: its text with the user's marks, and below it where it leads.

import { AppWindow, Copy, Ellipsis } from 'lucide-react'
import { memo, useMemo, useState } from 'react'
import type { GazetteCaseLink, GuidingCaseLink } from '../../../shared/corpus/cases'
import type { Article, ArticleRelationItem, ArticleRelationLists } from '../../../shared/library/laws'
import type { ResolvedLawRef } from '../../../shared/library/search'
import type { Highlight, Note } from '../../../shared/notes/notes'
import { ActionMenu } from '../../ui/ActionMenu'
import { Ref, Refs } from '../../ui/arrangement'
import { Badge } from '../../ui/Badge'
import { Button, IconButton, Star, smallIconButtonClass } from '../../ui/Button'
import { HoverActions } from '../../ui/Rows'
import { ArchivedBadge } from '../ArchivedBadge'
import { ArticlePathBreadcrumb } from '../ArticlePathBreadcrumb'
import { LawRefsProvider, type SelfLaw } from '../LawRefText'
import { ArticleText, type MarkHandlers } from './ArticleText'
import { highlightMarks, noteMarks, relationMarks } from './articleMarks'
import { copyArticleCitation } from './copyArticleCitation'
import { InlineNotes } from './InlineNotes'
import { relationTypeLabel } from './relationTypes'
import { stopThen } from './stopThen'
import styles from './ArticleReadingCard.module.css'
import head from './articleHead.module.css'

export type PanelTab = 'notes' | 'relations' | 'folders' | 'ai'

/** Where a selection begins. */
export type SelectionPart = 'text' | 'path' | 'title'

/** The same object at every drawing of the reader, so that no card is drawn again for it. */
export type CardActions = MarkHandlers & {
  onActivate: (article: Article) => void
  onCapture: (article: Article, part: SelectionPart) => void
  onOpenPanel: (article: Article, tab: PanelTab) => void
  onCompose: (article: Article) => void
  onToggleFavorite: (articleId: string) => void
  onEdit: (article: Article) => void
  onOpenLawRef: (target: ResolvedLawRef) => void
  onOpenArticle: (article: Article) => void
  onOpenGuidingCase: (caseId: string) => void
  onOpenGazetteCase: (caseId: string) => void
  onOpenNote: (noteId: string) => void
  onToggleNoteStar: (noteId: string) => void
}

type ArticleReadingCardProps = {
  item: Article
  selfLaw: SelfLaw
  isActive: boolean
  /** Until then it only takes its place. */
  isDrawn: boolean
  highlights: readonly Highlight[]
  relations: ArticleRelationLists
  guidingCases: readonly GuidingCaseLink[]
  gazetteCases: readonly GazetteCaseLink[]
  /** Already in their order. */
  notes: readonly Note[]
  activeNoteId?: string
  previewNoteId?: string
  areNotesVisible: boolean
  /** A note on it was begun, and nobody is writing on it. */
  hasDraft: boolean
  isPathVisible: boolean
  /** The tab that is open for this article. */
  openPanel?: string
  folderCount: number
  actions: CardActions
}

export const ArticleReadingCard = memo(function ArticleReadingCard(props: ArticleReadingCardProps) {
  const { item, isActive, isDrawn, actions } = props
  // A code has more than a thousand articles, and the bar is half of a card's work.
  const [isTouched, setTouched] = useState(false)
  return (
    // biome-ignore lint/a11y: a click only makes the article current; the keyboard has "[" and "]".
    <article
      id={item.id}
      data-article={item.id}
      data-hover
      aria-current={isActive || undefined}
      className={styles.article}
      onPointerEnter={() => setTouched(true)}
      onClick={() => actions.onActivate(item)}
    >
      {isDrawn && <CardContent {...props} isTouched={isTouched} />}
      <InlineNotes {...props} />
    </article>
  )
})

function CardContent(props: ArticleReadingCardProps & { isTouched: boolean }) {
  const { item, selfLaw, isActive, isTouched, activeNoteId, previewNoteId, isPathVisible, actions } = props
  const marks = useMarks(props)
  /** Whoever selects to the end of a line often releases beside the text. */
  const captureOnRelease = (part: SelectionPart) =>
    window.addEventListener('mouseup', () => actions.onCapture(item, part), { once: true })
  return (
    <>
      {isPathVisible && item.path.length > 0 && (
        // biome-ignore lint/a11y: only a selection is read.
        <div data-article-path className={styles.path} onMouseDown={() => captureOnRelease('path')}>
          <ArticlePathBreadcrumb path={item.path} />
        </div>
      )}
      <header className={head.head}>
        <h2 data-article-title onMouseDown={() => captureOnRelease('title')}>
          {item.displayNumber}
        </h2>
        <ArchivedBadge status={item.status} />
        {item.isUserModified && (
          <button
            type="button"
            title={item.isOfficial ? EDITED_OFFICIAL_TEXT : '该条文由你录入或修改过；点击查看历史版本'}
            onClick={stopThen(() => actions.onEdit(item))}
          >
            <Badge tone="accent">已编辑</Badge>
          </button>
        )}
        {(isActive || isTouched) && <ActionBar {...props} />}
      </header>
      {/* biome-ignore lint/a11y: only a selection is read. */}
      <div className={styles.text} onMouseDown={() => captureOnRelease('text')}>
        <LawRefsProvider selfLaw={selfLaw} onOpenTarget={actions.onOpenLawRef}>
          <ArticleText text={item.text} {...{ marks, activeNoteId, previewNoteId }} {...actions} />
        </LawRefsProvider>
      </div>
      {props.areNotesVisible && <RelatedPlaces {...props} />}
    </>
  )
}

const EDITED_OFFICIAL_TEXT = '该条文经过手动编辑，与官方导入文本不同；点击查看历史版本或还原'

function useMarks({ item: { text }, notes, relations: { outgoing }, highlights }: ArticleReadingCardProps) {
  return useMemo(
    () => [...noteMarks(notes, text), ...relationMarks(outgoing, text), ...highlightMarks(highlights, text)],
    [text, notes, outgoing, highlights],
  )
}

function ActionBar({ item, relations, notes, folderCount, openPanel, actions }: ArticleReadingCardProps) {
  const relationCount = relations.outgoing.length + relations.incoming.length
  const tabs: { tab: PanelTab; label: string; count: number }[] = [
    { tab: 'notes', label: '笔记', count: notes.length },
    { tab: 'relations', label: '关联', count: relationCount },
    { tab: 'folders', label: '案件夹', count: folderCount },
    { tab: 'ai', label: 'AI 解读', count: 0 },
  ]
  return (
    <HoverActions className={styles.actions}>
      {tabs.map(({ tab, label, count }) => (
        <Button
          key={tab}
          variant="quiet"
          isSmall
          aria-pressed={openPanel === tab}
          onClick={stopThen(() => actions.onOpenPanel(item, tab))}
        >
          {label}
          {count > 0 && ` ${count}`}
        </Button>
      ))}
      <span className={styles.divider} />
      <Star
        isSet={item.isFavorite}
        isSmall
        label={item.isFavorite ? '已收藏' : '收藏'}
        onClick={stopThen(() => actions.onToggleFavorite(item.id))}
      />
      <IconButton
        icon={<Copy />}
        label="复制规范引用（《法规名》第X条＋正文）"
        isSmall
        onClick={stopThen(() => void copyArticleCitation(item))}
      />
      <IconButton
        icon={<AppWindow />}
        label="新窗口"
        isSmall
        onClick={stopThen(() => void kestrane.openWindow(`/article/${item.id}`))}
      />
      <ActionMenu
        label="更多"
        icon={<Ellipsis />}
        buttonClassName={smallIconButtonClass}
        width={CORRECTION_WIDTH}
        items={[
          {
            label: item.isOfficial ? '修订法条正文（内置法规默认只读）' : '修订法条正文（影响本地法库）',
            onSelect: () => actions.onEdit(item),
          },
        ]}
      />
    </HoverActions>
  )
}

/** Its only entry stands on one line. */
const CORRECTION_WIDTH = 300

const SHOWN_GUIDING_CASES = 3
const SHOWN_GAZETTE_CASES = 2

const OLD_NUMBER = '（引用时的条号，现行条号可能不同）'

/** Cases and other articles. */
function RelatedPlaces({ item, relations, guidingCases, gazetteCases, actions }: ArticleReadingCardProps) {
  const [isExpanded, setExpanded] = useState(false)
  const caseCount = guidingCases.length + gazetteCases.length
  const hasMore = guidingCases.length > SHOWN_GUIDING_CASES || gazetteCases.length > SHOWN_GAZETTE_CASES
  const items = [...relations.outgoing, ...relations.incoming]
  if (caseCount + items.length === 0) return null
  return (
    <Refs className={styles.refs} onClick={(event) => event.stopPropagation()}>
      {guidingCases
        .slice(0, isExpanded ? undefined : SHOWN_GUIDING_CASES)
        .map(({ caseId, number, title, hasOldNumber }) => (
          <Ref
            key={caseId}
            kind={hasOldNumber ? '指导案例（引自旧版）' : '指导案例'}
            title={`指导性案例第${number}号：${title}${hasOldNumber ? OLD_NUMBER : ''}`}
            onOpen={() => actions.onOpenGuidingCase(caseId)}
          >
            第{number}号 {title}
          </Ref>
        ))}
      {gazetteCases.slice(0, isExpanded ? undefined : SHOWN_GAZETTE_CASES).map(({ caseId, title, hasOldNumber }) => (
        <Ref
          key={caseId}
          kind={hasOldNumber ? '公报案例（引自旧版）' : '公报案例'}
          title={`公报案例：${title}${hasOldNumber ? OLD_NUMBER : ''}`}
          onOpen={() => actions.onOpenGazetteCase(caseId)}
        >
          {title}
        </Ref>
      ))}
      {hasMore && (
        <button
          type="button"
          aria-label={isExpanded ? '收起案例' : `展开全部 ${caseCount} 件案例`}
          onClick={() => setExpanded(!isExpanded)}
        >
          {isExpanded ? '收起' : `共 ${caseCount} 件`}
        </button>
      )}
      {items.map((relation) => (
        <Ref
          key={relation.id + relation.direction}
          kind={relation.direction === 'outgoing' ? relationTypeLabel(relation.relationType) : '来自'}
          title={describeRelation(relation)}
          onOpen={() => actions.onOpenArticle(relation.article)}
        >
          {relation.article.lawId !== item.lawId && `${relation.article.lawTitle} `}
          {relation.article.displayNumber}
        </Ref>
      ))}
    </Refs>
  )
}

function describeRelation({ direction, article, note }: ArticleRelationItem): string {
  const place = `《${article.lawTitle}》${article.displayNumber}`
  return `${direction === 'outgoing' ? '关联到' : '来自'}${place}${note && `：${note}`}`
}
