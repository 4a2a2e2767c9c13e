import { useState } from 'react'
import type { Folder } from '../../../shared/folders/folders'
import type { Article } from '../../../shared/library/laws'
import { ArticleQaPanel } from '../../questions/ArticleQaPanel'
import { PaneDivider } from '../../ui/Panes'
import { useResizableWidth } from '../../ui/useResizableWidth'
import { ArticleFoldersPanel } from './ArticleFoldersPanel'
import { ArticleNotesPanel } from './ArticleNotesPanel'
import { ArticleRelationsPanel } from './ArticleRelationsPanel'
import { ArticleSidePanel } from './ArticleSidePanel'
import { LawReferencePanel } from './LawReferencePanel'
import { usePanelPlace } from './panelPlace'
import { closeReference, type SidePanelTab } from './readerPanel'
import type { ReaderState } from './useReader'
import { NO_RELATIONS, NONE } from './useReaderMarks'

type ReaderSidePanelProps = {
  tab: SidePanelTab
  article: Article
  reader: ReaderState
  folders: readonly Folder[] | null
  reloadFolders: () => void
}

export function ReaderSidePanel(props: ReaderSidePanelProps) {
  const { tab, reader } = props
  // A note that is being written on stays, however far one reads on.
  const [written, setWritten] = useState<Article | null>(null)
  const article = (tab === 'notes' && written) || props.article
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
      <ArticleSidePanel
        {...{ tab, article, place, width }}
        displayNumber={(tab === 'notes' && reader.panel.composed?.displayNumber) || article.displayNumber}
        onClose={reader.closePanel}
      >
        <TabContent {...props} article={article} onEditing={(isEditing) => setWritten(isEditing ? article : null)} />
      </ArticleSidePanel>
    </>
  )
}

type TabContentProps = ReaderSidePanelProps & { onEditing: (isEditing: boolean) => void }

function TabContent({ tab, article, reader, folders, reloadFolders, onEditing }: TabContentProps) {
  const { marks, panel, setPanel, openArticle, noteIds, setNoteIds } = reader
  if (tab === 'notes') {
    return (
      <ArticleNotesPanel
        article={article}
        notes={marks.notesByArticle[article.id] ?? NONE}
        isRead={marks.areNotesRead}
        composed={panel.composed}
        onCompose={(composed) => setPanel((old) => ({ ...old, composed }))}
        casesNote={marks.notes.find(({ id }) => id === panel.casesNoteId)}
        onViewAllCases={(note) => {
          if (note) setNoteIds({ active: note.id })
          setPanel((old) => ({ ...old, composed: null, casesNoteId: note?.id ?? null }))
        }}
        activeNoteId={noteIds.active}
        previewNoteId={noteIds.preview}
        cards={reader.noteCards}
        onNoteHover={(preview) => setNoteIds(({ active }) => ({ active, preview: preview ?? undefined }))}
        onNoteClick={reader.openNoteAnchor}
        onChanged={marks.changeNote}
        onEditing={onEditing}
      />
    )
  }
  if (tab === 'folders') return <ArticleFoldersPanel {...{ article, folders }} onChanged={reloadFolders} />
  if (tab === 'relations') {
    return (
      <ArticleRelationsPanel
        article={article}
        relations={marks.relationsByArticle[article.id] ?? NO_RELATIONS}
        isRead={marks.areRelationsRead}
        draft={panel.relation}
        onDraftChange={(relation) => setPanel((old) => ({ ...old, relation }))}
        onNavigate={({ id }) => openArticle(id)}
        onChanged={marks.reloadRelations}
      />
    )
  }
  if (tab === 'ai') return <ArticleQaPanel article={article} />
  if (tab !== 'reference' || !panel.reference) return null
  const close = () => setPanel(closeReference)
  function openHere({ id }: Article) {
    close()
    openArticle(id)
  }
  return <LawReferencePanel target={panel.reference} onClose={close} onOpenHere={openHere} />
}
