// The articles found in a file, to check them against the original.

import { memo, useState } from 'react'
import { SearchField } from '../../ui/fields'
import { LongList } from '../../ui/LongList'
import { findArticles, type PlacedArticle } from './importPreview'
import styles from './ImportArticlePreview.module.css'

type ImportArticlePreviewProps = {
  articles: readonly PlacedArticle[]
  query: string
  onQueryChange: (query: string) => void
}

export function ImportArticlePreview({ articles, query, onQueryChange }: ImportArticlePreviewProps) {
  const [chosen, setChosen] = useState(articles[0])
  const found = findArticles(articles, query)
  const shown = found.find(({ id }) => id === chosen?.id) ?? found[0] ?? chosen
  return (
    <section className={styles.preview}>
      <header>
        <h3>条文预览 · {query.trim() ? `匹配 ${found.length} / ${articles.length} 条` : `共 ${articles.length} 条`}</h3>
        <SearchField
          label="搜索条文"
          placeholder="输入条号（如 577）或关键词核对"
          value={query}
          onChange={onQueryChange}
        />
      </header>
      {found.length > 0 ? (
        <LongList items={found} className={styles.numbers}>
          {(article) => <ArticleNumber article={article} isShown={article.id === shown?.id} onChoose={setChosen} />}
        </LongList>
      ) : (
        <p>无匹配条文</p>
      )}
      <article className={styles.text}>
        <h4>{shown?.displayNumber ?? '在左侧选择条文查看全文'}</h4>
        {shown && shown.path.length > 0 && <small>{shown.path.join(' / ')}</small>}
        <p>{shown?.text}</p>
      </article>
    </section>
  )
}

type ArticleNumberProps = { article: PlacedArticle; isShown: boolean; onChoose: (article: PlacedArticle) => void }

const ArticleNumber = memo(({ article, isShown, onChoose }: ArticleNumberProps) => (
  <li>
    <button type="button" aria-current={isShown} onClick={() => onChoose(article)}>
      {article.displayNumber}
    </button>
  </li>
))
