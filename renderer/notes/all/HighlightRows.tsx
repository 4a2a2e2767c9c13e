import { Trash2 } from 'lucide-react'
import type { Highlight } from '../../../shared/notes/notes'
import { IconButton } from '../../ui/Button'
import { EmptyState } from '../../ui/EmptyState'
import { Row } from '../../ui/Rows'
import { toastUndo } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { ListPanel } from './ListPanel'
import { useArticleLabels } from './useArticleLabels'
import styles from './HighlightRows.module.css'

type HighlightRowsProps = {
  highlights: readonly Highlight[]
  replace: (change: (shown: Highlight[]) => Highlight[]) => void
}

export function HighlightRows({ highlights, replace }: HighlightRowsProps) {
  const labels = useArticleLabels()
  const [remove] = useAction(async (highlight: Highlight) => {
    await kestrane.deleteHighlight(highlight.id)
    replace((shown) => shown.filter(({ id }) => id !== highlight.id))
    toastUndo('已删除高亮', async () => {
      const restored = await kestrane.createHighlight(highlight)
      replace((shown) => [restored, ...shown])
    })
  }, '高亮没有删除，请再试一次')
  if (highlights.length === 0) return <EmptyState title="还没有高亮。阅读时划选法条文字，点选颜色即可高亮。" />
  return (
    <ListPanel>
      {highlights.map((highlight) => (
        <Row
          key={highlight.id}
          to={`/article/${highlight.articleId}`}
          name={
            <span title="查看原文">
              <i className={styles.dot} style={{ background: highlight.color }} />
              {highlight.text}
            </span>
          }
          place={labels.get(highlight.articleId)}
          actions={<IconButton icon={<Trash2 />} label="删除高亮" isSmall onClick={() => remove(highlight)} />}
        />
      ))}
    </ListPanel>
  )
}
