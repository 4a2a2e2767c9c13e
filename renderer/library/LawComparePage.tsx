// Two laws side by side, article by article.

import { useEffectEvent, useLayoutEffect, useMemo } from 'react'
import type { Article, Law } from '../../shared/library/laws'
import { useAnswer } from '../base/useAnswer'
import { Button } from '../ui/Button'
import { Chip } from '../ui/Chips'
import { LoadingScreen } from '../ui/LoadingScreen'
import { PageFill, Panes } from '../ui/Panes'
import { usePageTitle } from '../ui/pageTitle'
import { toast } from '../ui/toast'
import { CompareLawColumn } from './compare/CompareLawColumn'
import { ExplanationPanel } from './compare/ExplanationPanel'
import { tellApart } from './compare/tellApart'
import { useComparison } from './compare/useComparison'
import { useExplanation } from './compare/useExplanation'
import styles from './compare/compare.module.css'

export function LawComparePage() {
  usePageTitle('对照阅读', '两部法规并排比对')
  const { value: laws, error } = useAnswer('listLaws')
  const named = useMemo(() => laws && tellApart(laws), [laws])
  return named ? <Comparison laws={named} /> : <LoadingScreen error={error} />
}

const SIDES = ['left', 'right'] as const

function Comparison({ laws }: { laws: readonly Law[] }) {
  const { lawIds, sides, isSynced, setSynced, focused, currentOn, chooseLaw, focus } = useComparison(laws)
  const { explanation, explain, follow, stop, close } = useExplanation()
  // The panel takes its room from the columns: the articles that it speaks of stay in sight.
  const showPair = useEffectEvent(() => {
    for (const side of SIDES) {
      sides[side].box.current?.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' })
    }
  })
  const isExplaining = explanation !== null
  useLayoutEffect(() => (isExplaining ? showPair() : undefined), [isExplaining])
  const withName = (article: Article) => ({
    ...article,
    lawTitle: laws.find(({ id }) => id === article.lawId)?.title ?? article.lawTitle,
  })
  function explainFocused() {
    const [left, right] = SIDES.map(currentOn)
    if (!focused) toast('先点击任意一侧的条文，选择要解读的条款')
    else if (!left || !right) toast('请先在两侧各选择一部法规')
    else explain(withName(left), withName(right))
  }
  return (
    <PageFill isWide>
      <div className={styles.bar}>
        <Chip label="同步条号" isPressed={isSynced} onToggle={() => setSynced(!isSynced)} />
        <p>{isSynced ? '点击条文，另一侧定位相同条号' : '点击条文，另一侧停在原处'}</p>
        <Button title="对当前聚焦的条文对生成差异解读" onClick={explainFocused}>
          AI 解读差异
        </Button>
      </div>
      <Panes className={styles.columns}>
        {SIDES.map((side) => (
          <CompareLawColumn
            key={side}
            {...sides[side]}
            laws={laws}
            lawId={lawIds[side]}
            onLawChange={(lawId) => chooseLaw(side, lawId)}
            currentId={currentOn(side)?.id}
            onFocusArticle={(article) => focus(side, article)}
          />
        ))}
      </Panes>
      {explanation && (
        <ExplanationPanel explanation={explanation} onStop={stop} onClose={close} onOpenTarget={follow} />
      )}
    </PageFill>
  )
}
