import { memo, type RefObject, useMemo } from 'react'
import type { Article, Law } from '../../../shared/library/laws'
import { classNames } from '../../ui/classNames'
import { EmptyState } from '../../ui/EmptyState'
import { isSelecting } from '../../ui/isSelecting'
import { LoadingScreen } from '../../ui/LoadingScreen'
import { ReadingColumn } from '../../ui/ReadingColumn'
import { Sheet, sheetTextClass } from '../../ui/Sheet'
import { useStableActions } from '../../ui/useStableActions'
import { ArchivedBadge } from '../ArchivedBadge'
import { LawRefsProvider, LawRefText } from '../LawRefText'
import { ArticleJumpBox } from '../reading/ArticleDirectory'
import { toSelfLaw } from '../reading/selfLaw'
import { useSteadyPlace } from '../reading/useSteadyPlace'
import { LawSelect } from './LawSelect'
import { scrollToCard } from './scrollToCard'
import head from '../reading/articleHead.module.css'
import styles from './compare.module.css'

type CompareLawColumnProps = {
  box: RefObject<HTMLElement | null>
  laws: readonly Law[]
  /** Empty for none. */
  lawId: string
  onLawChange: (lawId: string) => void
  articles: readonly Article[]
  isWaiting: boolean
  error: unknown
  /** One half of the pair that is compared. */
  currentId?: string
  onFocusArticle: (article: Article) => void
}

export function CompareLawColumn(props: CompareLawColumnProps) {
  const { box, laws, lawId, onLawChange, articles, isWaiting, error, currentId, onFocusArticle } = props
  const actions = useStableActions({ onFocus: onFocusArticle })
  const title = laws.find(({ id }) => id === lawId)?.title
  return (
    <Sheet ref={box} aria-label={title} className={styles.column}>
      <header className={styles.head}>
        <LawSelect laws={laws} lawId={lawId} onChange={onLawChange} />
        <ArticleJumpBox articles={articles} onJump={({ id }) => scrollToCard(box.current, id)} />
      </header>
      {articles.length > 0 && <Cards box={box} articles={articles} currentId={currentId} onFocus={actions.onFocus} />}
      {(isWaiting || Boolean(error)) && <LoadingScreen error={error} />}
      {!isWaiting && !error && articles.length === 0 && (
        <EmptyState title={title ? '该法规还没有条文' : '在上方选择一部法规开始对照。'} />
      )}
    </Sheet>
  )
}

type CardsProps = {
  box: RefObject<HTMLElement | null>
  articles: readonly Article[]
  currentId?: string
  onFocus: (article: Article) => void
}

/** Memo, like each card: a code has more than a thousand articles. */
const Cards = memo(function Cards({ box, articles, currentId, onFocus }: CardsProps) {
  useSteadyPlace(box, () => findTopCard(box.current))
  const selfLaw = useMemo(() => toSelfLaw(articles), [articles])
  return (
    <LawRefsProvider selfLaw={selfLaw}>
      <ReadingColumn className={classNames(sheetTextClass, styles.text)}>
        {articles.map((article) => (
          <Card key={article.id} article={article} isCurrent={article.id === currentId} onFocus={onFocus} />
        ))}
      </ReadingColumn>
    </LawRefsProvider>
  )
})

function findTopCard(column: HTMLElement | null): Element | undefined {
  const top = column?.querySelector('header')?.getBoundingClientRect().bottom ?? 0
  const cards = [...(column?.querySelectorAll('[data-article]') ?? [])]
  return cards.find((card) => card.getBoundingClientRect().bottom > top)
}

type CardProps = { article: Article; isCurrent: boolean; onFocus: (article: Article) => void }

const Card = memo(function Card({ article, isCurrent, onFocus }: CardProps) {
  const { id, displayNumber, path, text, status } = article
  return (
    // biome-ignore lint/a11y: its number is the button.
    <article
      data-article={id}
      className={styles.card}
      aria-current={isCurrent || undefined}
      onClick={() => !isSelecting() && onFocus(article)}
    >
      <header className={head.head}>
        <h2>
          <button type="button">{displayNumber}</button>
        </h2>
        <ArchivedBadge status={status} />
        {path.length > 0 && <small>{path.join(' / ')}</small>}
      </header>
      {text.split('\n').map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the lines of a text keep their places.
        <p key={index}>
          <LawRefText text={line} />
        </p>
      ))}
    </article>
  )
})
