import { PanelLeftOpen } from 'lucide-react'
import type { Article } from '../../../shared/library/laws'
import { useAppStore } from '../../base/store'
import { IconButton } from '../../ui/Button'
import { Pane, PaneDivider } from '../../ui/Panes'
import { useResizableWidth } from '../../ui/useResizableWidth'
import { useArticleDirectory } from '../reading/ArticleDirectory'
import styles from './Reader.module.css'

type ReaderDirectoryProps = {
  articles: readonly Article[]
  activeArticleId: string
  onSelect: (article: Article) => void
}

/** The contents of the law on the reader's left; the user can drag it narrower until it folds away. */
export function ReaderDirectory(props: ReaderDirectoryProps) {
  const isCollapsed = useAppStore((state) => state.isDirectoryCollapsed)
  const { setDirectoryCollapsed } = useAppStore.getState()
  const { width, startResize } = useResizableWidth({
    storageKey: 'kestrane-directory-width',
    initial: 176,
    min: 150,
    max: 340,
    foldBelow: 90,
    onFold: () => setDirectoryCollapsed(true),
  })
  const { head, list } = useArticleDirectory(props)
  if (isCollapsed) {
    return (
      <div className={styles.folded}>
        <IconButton icon={<PanelLeftOpen />} isSmall label="展开目录" onClick={() => setDirectoryCollapsed(false)} />
      </div>
    )
  }
  return (
    <>
      <Pane label="目录" kind="fixed" width={width} head={head}>
        {list}
      </Pane>
      <PaneDivider
        label="拖动调整目录宽度"
        onResizeStart={startResize}
        foldLabel="收起目录"
        onFold={() => setDirectoryCollapsed(true)}
      />
    </>
  )
}
