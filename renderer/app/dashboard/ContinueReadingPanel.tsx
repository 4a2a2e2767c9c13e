// The article last read, and those before it.

import type { Article } from '../../../shared/library/laws'
import { Panel, PanelHeading } from '../../ui/Panel'
import { PageLink } from '../PageLink'
import { shortLawTitle } from './homeLaws'
import { PanelLink } from './PanelLink'
import styles from './DashboardPage.module.css'

export function ContinueReadingPanel({ recent, favorites }: { recent: Article[]; favorites: Article[] }) {
  return (
    <Panel>
      <PanelHeading title="继续阅读">
        <PanelLink to="/laws">浏览法律库</PanelLink>
      </PanelHeading>
      <LastReadArticleCard article={recent[0] ?? favorites[0]} />
      {recent.slice(1, 4).map((article) => (
        <PageLink key={article.id} to={`/article/${article.id}`} className={styles.row}>
          <span className={styles.number}>{article.displayNumber}</span>
          <span className={styles.lawTitle}>{shortLawTitle(article.lawTitle)}</span>
          <span className={styles.name}>{article.text}</span>
        </PageLink>
      ))}
    </Panel>
  )
}

function LastReadArticleCard({ article }: { article?: Article }) {
  if (!article) return <p className={styles.hint}>暂无阅读记录。先进入法律库浏览一条法条。</p>
  return (
    <PageLink to={`/article/${article.id}`} className={styles.card}>
      <span className={styles.hint}>{article.lawTitle}</span>
      <h3>{article.displayNumber}</h3>
      <p className={styles.clamp}>{article.text}</p>
    </PageLink>
  )
}
