// The contents of a law beside its text: a search in the law, its chapters, its articles, and a field to jump.

import { type FormEvent, memo, useDeferredValue, useEffect, useMemo, useRef, useState } from 'react'
import type { Article } from '../../../shared/library/laws'
import { classNames } from '../../ui/classNames'
import { SearchField } from '../../ui/fields'
import { findArticleByRef, findArticlesByText, findNamedArticle } from '../articleRefs'
import { type ArticleTocItem, buildArticleToc } from './articleToc'
import styles from './ArticleDirectory.module.css'

const HIT_TEXT_LENGTH = 40

type DirectoryProps = { articles: readonly Article[]; activeArticleId?: string; onSelect: (article: Article) => void }

/** What stands above the list and what scrolls: a page puts them into its own pane. */
export function useArticleDirectory({ articles, activeArticleId, onSelect }: DirectoryProps) {
  const [query, setQuery] = useState('')
  const [areChaptersShown, setChaptersShown] = useState(false)
  const toc = useMemo(() => buildArticleToc(articles), [articles])
  const wanted = useDeferredValue(query.trim())
  // The text comes first: the contents of a code are as long as it is.
  const isListDrawn = useDeferredValue(true, false)
  const hasHeadings = toc.some(({ kind }) => kind === 'heading')

  const head = (
    <>
      <SearchField
        label="页内检索"
        placeholder="页内检索"
        value={query}
        onChange={setQuery}
        className={styles.search}
      />
      {hasHeadings && (
        <button
          type="button"
          className={styles.toggle}
          title={areChaptersShown ? '返回完整目录' : '浏览章节并跳转'}
          onClick={() => setChaptersShown(!areChaptersShown)}
        >
          {areChaptersShown ? '目录' : '章节'}
        </button>
      )}
      <ArticleJumpBox
        articles={articles}
        onJump={(article) => {
          setQuery('')
          onSelect(article)
        }}
      />
    </>
  )
  const selectChapter = (article: Article) => {
    setChaptersShown(false)
    onSelect(article)
  }
  const list = wanted ? (
    <SearchHits {...{ articles, activeArticleId, onSelect }} query={wanted} />
  ) : (
    <ArticleToc
      items={areChaptersShown ? toc.filter(({ kind }) => kind === 'heading') : toc}
      activeArticleId={areChaptersShown ? undefined : activeArticleId}
      onSelect={areChaptersShown ? selectChapter : onSelect}
    />
  )
  return { head, list: <nav className={styles.list}>{isListDrawn && list}</nav> }
}

type TocProps = { items: readonly ArticleTocItem[]; activeArticleId?: string; onSelect: (article: Article) => void }

/** Memo: the reader draws itself at every article that scrolls by. */
const ArticleToc = memo(function ArticleToc({ items, activeArticleId, onSelect }: TocProps) {
  const list = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another article is current.
  useEffect(() => {
    list.current?.querySelector('[aria-current]')?.scrollIntoView?.({ block: 'nearest' })
  }, [activeArticleId])
  return (
    <div ref={list}>
      {items.map((item) => (
        <TocRow
          key={item.key}
          item={item}
          isActive={item.kind === 'article' && item.article.id === activeArticleId}
          onSelect={onSelect}
        />
      ))}
    </div>
  )
})

type TocRowProps = { item: ArticleTocItem; isActive: boolean; onSelect: (article: Article) => void }

const TocRow = memo(function TocRow({ item, isActive, onSelect }: TocRowProps) {
  const { article } = item
  const isHeading = item.kind === 'heading'
  return (
    <button
      type="button"
      className={classNames(isHeading && styles.heading)}
      style={{ '--level': isHeading ? item.level : article.path.length } as React.CSSProperties}
      title={isHeading ? '跳到本章节第一条' : undefined}
      aria-current={isActive || undefined}
      onClick={() => onSelect(article)}
    >
      {isHeading ? item.title : article.displayNumber}
    </button>
  )
})

function SearchHits({ articles, activeArticleId, onSelect, query }: DirectoryProps & { query: string }) {
  const named = findNamedArticle(articles, query)
  const hits = [...new Set([...(named ? [named] : []), ...findArticlesByText(articles, query)])]
  if (hits.length === 0) return <p>本法内无匹配；可用顶栏搜索全库。</p>
  return hits.map((article) => (
    <button
      key={article.id}
      type="button"
      aria-current={article.id === activeArticleId || undefined}
      onClick={() => onSelect(article)}
    >
      <b>{article.displayNumber}</b> {article.text.slice(0, HIT_TEXT_LENGTH)}
    </button>
  ))
}

type ArticleJumpBoxProps = { articles: readonly Article[]; onJump: (article: Article) => void; className?: string }

export function ArticleJumpBox({ articles, onJump, className }: ArticleJumpBoxProps) {
  const [text, setText] = useState('')
  const [isMissing, setMissing] = useState(false)
  function jump(event: FormEvent) {
    event.preventDefault()
    if (!text.trim()) return
    const article = findArticleByRef(articles, text)
    setMissing(!article)
    if (!article) return
    setText('')
    onJump(article)
  }
  return (
    <form className={classNames(styles.jump, className)} onSubmit={jump}>
      <input
        type="text"
        aria-label="跳至第几条"
        placeholder="跳至第几条"
        disabled={articles.length === 0}
        value={text}
        onChange={(event) => {
          setText(event.target.value)
          setMissing(false)
        }}
      />
      {isMissing && <p role="alert">未找到该条文</p>}
    </form>
  )
}
