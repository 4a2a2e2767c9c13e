import type { Folder } from '../../../shared/folders/folders'
import type { Article } from '../../../shared/library/laws'
import { PaneDivider } from '../../ui/Panes'
import { useResizableWidth } from '../../ui/useResizableWidth'
import { ArticleFoldersPanel } from './ArticleFoldersPanel'
import { ArticleRelationsPanel } from './ArticleRelationsPanel'
import { ArticleSidePanel } from './ArticleSidePanel'
import { LawReferencePanel } from './LawReferencePanel'
import { usePanelPlace } from './panelPlace'
import { closeReference, type SidePanelTab } from './readerPanel'
import type { ReaderState } from './useReader'
import { NO_RELATIONS } from './useReaderMarks'

type ReaderSidePanelProps = {
  tab: SidePanelTab
  article: Article
  reader: ReaderState
  folders: readonly Folder[]
  reloadFolders: () => void
}

export function ReaderSidePanel(props: ReaderSidePanelProps) {
  const { tab, article, reader } = props
  const place = usePanelPlace()
  const { width, startResize } = useResizableWidth({
    storageKey: 'kestrane-article-panel-width',
    initial: 440,
    min: 360,
    max: 620,
    grow: 'left',
    foldBelow: 300,
    onFold: reader.closePanel,
  })
  return (
    <>
      {!place.isFloating && (
        <PaneDivider
          label="拖动调整面板宽度"
          onResizeStart={startResize}
          foldLabel="收起面板"
          onFold={reader.closePanel}
        />
      )}
      <ArticleSidePanel {...{ tab, article, place, width }} onClose={reader.closePanel}>
        <TabContent {...props} />
      </ArticleSidePanel>
    </>
  )
}

function TabContent({ tab, article, reader, folders, reloadFolders }: ReaderSidePanelProps) {
  const { marks, panel, setPanel, openArticle } = reader
  if (tab === 'folders') return <ArticleFoldersPanel {...{ article, folders }} onChanged={reloadFolders} />
  if (tab === 'relations') {
    return (
      <ArticleRelationsPanel
        key={article.id}
        article={article}
        relations={marks.relationsByArticle[article.id] ?? NO_RELATIONS}
        draft={panel.relation}
        onDraftChange={(relation) => setPanel((old) => ({ ...old, relation }))}
        onNavigate={({ id }) => openArticle(id)}
        onChanged={marks.reloadRelations}
      />
    )
  }
  if (tab !== 'reference' || !panel.reference) return null
  const close = () => setPanel(closeReference)
  function openHere({ id }: Article) {
    close()
    openArticle(id)
  }
  return <LawReferencePanel target={panel.reference} onClose={close} onOpenHere={openHere} />
}
