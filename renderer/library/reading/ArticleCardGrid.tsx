// The articles of a law as cards that show how each begins.

import { useState } from 'react'
import type { Article } from '../../../shared/library/laws'
import { Button } from '../../ui/Button'
import { Entry } from '../../ui/Entry'
import { ArchivedBadge } from '../ArchivedBadge'
import { LawRefsProvider, LawRefText, type SelfLaw } from '../LawRefText'
import styles from './ArticleCardGrid.module.css'

const CARDS_AT_ONCE = 80

export function ArticleCardGrid({ articles, selfLaw }: { articles: readonly Article[]; selfLaw: SelfLaw }) {
  const [shownCount, setShownCount] = useState(CARDS_AT_ONCE)
  const hiddenCount = articles.length - shownCount
  return (
    <LawRefsProvider selfLaw={selfLaw} isExcerpt>
      <ul className={styles.grid}>
        {articles.slice(0, shownCount).map((article) => (
          <Entry
            isTopLevel
            key={article.id}
            className={styles.card}
            title={article.displayNumber}
            mark={
              <>
                <ArchivedBadge status={article.status} />
                {article.noteCount > 0 && <small>{article.noteCount} 笔记</small>}
              </>
            }
            text={<LawRefText text={article.text} />}
            to={`/article/${article.id}`}
          />
        ))}
      </ul>
      {hiddenCount > 0 && (
        <Button variant="quiet" onClick={() => setShownCount(shownCount + CARDS_AT_ONCE)}>
          显示更多条文 ({hiddenCount} 条待加载)
        </Button>
      )}
    </LawRefsProvider>
  )
}
