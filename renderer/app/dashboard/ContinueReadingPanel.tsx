// The article last read, and those before it.

import type { Article } from '../../../shared/library/laws'
import { existingPage } from '../../base/pagePaths'
import { ArchivedBadge } from '../../library/ArchivedBadge'
import { shortLawTitle } from '../../library/shortLawTitle'
import { Hint } from '../../ui/arrangement'
import { Entry } from '../../ui/Entry'
import { Panel, PanelHeading } from '../../ui/Panel'
import { Row, Rows } from '../../ui/Rows'
import { PanelLink } from './PanelLink'
import styles from './DashboardPage.module.css'

export function ContinueReadingPanel({ recent, favorites }: { recent: Article[]; favorites: Article[] }) {
  return (
    <Panel>
      <PanelHeading title="继续阅读">
        <PanelLink to="/laws">浏览法律库</PanelLink>
      </PanelHeading>
      <LastReadArticleCard article={recent[0] ?? favorites[0]} />
      <Rows>
        {recent.slice(1, 4).map(({ id, displayNumber, lawTitle, text, status }) => (
          <Row
            key={id}
            to={existingPage(`/article/${id}`)}
            name={
              <>
                {displayNumber} <ArchivedBadge status={status} />　<span className={styles.text}>{text}</span>
              </>
            }
            place={shortLawTitle(lawTitle)}
          />
        ))}
      </Rows>
    </Panel>
  )
}

function LastReadArticleCard({ article }: { article?: Article }) {
  if (!article) return <Hint>暂无阅读记录。先进入法律库浏览一条法条。</Hint>
  return (
    <ul>
      <Entry
        isLarge
        to={existingPage(`/article/${article.id}`)}
        title={article.displayNumber}
        mark={<ArchivedBadge status={article.status} />}
        text={article.text}
        place={article.lawTitle}
      />
    </ul>
  )
}
