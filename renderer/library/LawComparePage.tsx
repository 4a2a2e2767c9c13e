// Two laws side by side, article by article.

import { useRef, useState } from 'react'
import { useLocation, useNavigate } from 'react-router'
import type { Article, Law } from '../../shared/library/laws'
import { useAnswer } from '../app/useAnswer'
import { Button } from '../ui/Button'
import { Chip } from '../ui/Chips'
import { LoadingScreen } from '../ui/LoadingScreen'
import { PageFill, Panes } from '../ui/Panes'
import { usePageTitle } from '../ui/pageTitle'
import { toast } from '../ui/toast'
import { CompareLawColumn } from './compare/CompareLawColumn'
import { ExplanationPanel } from './compare/ExplanationPanel'
import { pickNearestArticle } from './compare/pickNearestArticle'
import { scrollToCard } from './compare/scrollToCard'
import { useExplanation } from './compare/useExplanation'
import styles from './compare/compare.module.css'

const NO_ARTICLES: Article[] = []
type Side = 'left' | 'right'

export function LawComparePage() {
  usePageTitle('对照阅读', '两部法规并排比对')
  const { value: laws, error } = useAnswer('listLaws')
  return laws ? <Comparison laws={laws} /> : <LoadingScreen error={error} />
}

function Comparison({ laws }: { laws: readonly Law[] }) {
  const [lawIds, chooseLaw] = useLawIds(laws)
  const left = useSide(lawIds.left)
  const right = useSide(lawIds.right)
  const [isSynced, setSynced] = useState(true)
  /** As it was pressed last, on either side. */
  const [focused, setFocused] = useState<Article | null>(null)
  function focus(side: Side, article: Article) {
    setFocused(article)
    const other = side === 'left' ? right : left
    const counterpart = isSynced && pickNearestArticle(other.articles, article)
    if (counterpart) scrollToCard(other.box.current, counterpart.id)
  }
  const { explanation, explain, stop, close } = useExplanation()
  function explainFocused() {
    if (!focused) return toast('先点击任意一侧的条文，选择要解读的条款')
    const [first, second] = [left, right].map(({ articles }) => pickNearestArticle(articles, focused))
    if (first && second) explain(first, second)
    else toast('请先在两侧各选择一部法规')
  }
  const column = (side: Side, { articles, isWaiting, error, box }: typeof left) => (
    <CompareLawColumn
      {...{ box, laws, articles, isWaiting, error }}
      lawId={lawIds[side]}
      onLawChange={(lawId) => chooseLaw(side, lawId)}
      currentId={focused ? pickNearestArticle(articles, focused)?.id : undefined}
      onFocusArticle={(article) => focus(side, article)}
    />
  )
  return (
    <PageFill isWide>
      <div className={styles.bar}>
        <Chip label="同步条号" isPressed={isSynced} onToggle={() => setSynced(!isSynced)} />
        <p>点击条文，另一侧定位相同条号</p>
        <Button title="对当前聚焦的条文对生成差异解读" onClick={explainFocused}>
          AI 解读差异
        </Button>
      </div>
      <Panes className={styles.columns}>
        {column('left', left)}
        {column('right', right)}
      </Panes>
      {explanation && <ExplanationPanel explanation={explanation} onStop={stop} onClose={close} />}
    </PageFill>
  )
}

function useSide(lawId: string) {
  const { value, isWaiting, error } = useAnswer(lawId ? 'listArticles' : null, lawId)
  return { articles: value ?? NO_ARTICLES, isWaiting, error, box: useRef<HTMLElement>(null) }
}

/** The address names the laws to begin with; without it the first two face each other. Who follows a citation and comes
 *  back finds the laws that were chosen. */
function useLawIds(laws: readonly Law[]) {
  const navigate = useNavigate()
  const { pathname, search, state } = useLocation()
  const [lawIds, setLawIds] = useState<Record<Side, string>>(() => {
    const address = new URLSearchParams(search)
    const kept = Object(state) as { lawIds?: Record<Side, string> }
    const [first, second = first] = laws.map(({ id }) => id)
    return kept.lawIds ?? { left: address.get('left') || first || '', right: address.get('right') || second || '' }
  })
  function choose(side: Side, lawId: string) {
    const changed = { ...lawIds, [side]: lawId }
    setLawIds(changed)
    void navigate(pathname + search, { replace: true, state: { lawIds: changed } })
  }
  return [lawIds, choose] as const
}
