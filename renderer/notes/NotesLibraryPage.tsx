// All notes: found on the left, read and written on the right. Further tabs hold what was starred, marked and tagged.

import { useEffect, useState } from 'react'
import { useLocation } from 'react-router'
import { NEWEST_NOTES, type NoteDocumentImportResult } from '../../shared/notes/notes'
import { FileDropZone } from '../base/FileDropZone'
import { DROP_DOCUMENT_HINT, isDocumentPath } from '../base/fileDrops'
import { useAnswer } from '../base/useAnswer'
import { describeRecognition } from '../documents/describeRecognition'
import { Hint } from '../ui/arrangement'
import { LoadingScreen } from '../ui/LoadingScreen'
import { Modal } from '../ui/Modal'
import { PageHeader } from '../ui/PageHeader'
import { PageFill } from '../ui/Panes'
import { TabBar } from '../ui/Tabs'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { FavoriteArticles } from './all/FavoriteArticles'
import { HighlightRows } from './all/HighlightRows'
import { NoteImportDialog } from './all/NoteImportDialog'
import { NotesView } from './all/NotesView'
import { countTags, NO_FILTER, type NoteFilter } from './all/noteFilter'
import { TagRows } from './all/TagRows'
import { changedNotes } from './changedNotes'
import { NoteComposer, STANDALONE_ANCHOR } from './NoteComposer'
import styles from './NotesLibraryPage.module.css'

type View = 'notes' | 'starred' | 'favorites' | 'highlights' | 'tags'
type ImportedDocuments = Extract<NoteDocumentImportResult, { status: 'ok' }>

export function NotesLibraryPage() {
  const { key, state } = useLocation()
  const focusedId = readFocusedNote(state)
  // Thousands take a while, so the newest come first.
  const newest = useAnswer('listNewestNotes')
  const notes = useAnswer(newest.value ? 'listNoteBeginnings' : null)
  const known = notes.value ?? newest.value
  const isReading = !notes.value && newest.value?.length === NEWEST_NOTES
  const highlights = useAnswer('listHighlights')
  const favorites = useAnswer('favoriteArticles')
  const [view, setView] = useState<View>('notes')
  const [filter, setFilter] = useState<NoteFilter>(NO_FILTER)
  const [isComposing, setComposing] = useState(false)
  const [composedId, setComposedId] = useState<string | null>(null)
  const { busyText, documents, setDocuments, importDocuments } = useDocumentImport()
  const shown = { notes: newest, starred: newest, favorites, highlights, tags: notes }[view]
  const all = notes.value ?? []
  const tags = countTags(all)
  const starredCount = all.filter(({ isStarred }) => isStarred).length
  const tabs = [
    { id: 'notes', label: withCount('全部笔记', all.length) },
    { id: 'starred', label: withCount('星标笔记', starredCount) },
    { id: 'favorites', label: withCount('收藏法条', favorites.value?.length) },
    { id: 'highlights', label: withCount('高亮', highlights.value?.length) },
    { id: 'tags', label: withCount('标签', tags.length) },
  ] as const
  return (
    <FileDropZone
      accepts={isDocumentPath}
      hint={DROP_DOCUMENT_HINT}
      invitation="松开即可导入为笔记（docx / doc / pdf / pages / md / txt）"
      onDrop={(paths) => void importDocuments(paths)}
    >
      <PageFill>
        <PageHeader title="全部笔记" subtitle="新建独立笔记，或拖入文档批量导入。" />
        <TabBar
          label="笔记视图"
          tabIdPrefix="notes-tab-"
          panelId="notes-tabpanel"
          tabs={tabs}
          selected={view}
          onSelect={setView}
        />
        <div role="tabpanel" id="notes-tabpanel" aria-labelledby={`notes-tab-${view}`} className={styles.view}>
          {(view === 'notes' || view === 'starred') && known && (
            <NotesView
              key={key}
              notes={known}
              focusedId={focusedId}
              composedId={composedId}
              tags={tags}
              filter={{ ...filter, isStarred: view === 'starred' }}
              onFilter={setFilter}
              busyText={busyText}
              isReading={isReading}
              onCompose={() => setComposing(true)}
              onChanged={(noteId, note) => notes.replace((old) => changedNotes(old, noteId, note))}
              onImportDocuments={() => void importDocuments()}
            />
          )}
          {!shown.value && <LoadingScreen error={shown.error} />}
          {view === 'favorites' && favorites.value && (
            <FavoriteArticles articles={favorites.value} onChanged={favorites.reload} />
          )}
          {view === 'highlights' && highlights.value && (
            <HighlightRows highlights={highlights.value} replace={highlights.replace} />
          )}
          {view === 'tags' && notes.value && (
            <TagRows
              tags={tags}
              onChoose={(tag) => {
                setFilter({ ...NO_FILTER, tag })
                setView('notes')
              }}
            />
          )}
        </div>
      </PageFill>
      {isComposing && (
        <Modal title="新建笔记" width={640} onClose={() => setComposing(false)}>
          <Hint>独立笔记，不依附于法条</Hint>
          <NoteComposer
            draftAnchor={STANDALONE_ANCHOR}
            onCancel={() => setComposing(false)}
            onSaved={(note) => {
              setComposing(false)
              setComposedId(note.id)
              notes.replace((old) => changedNotes(old, note.id, note))
            }}
          />
        </Modal>
      )}
      {documents && (
        <NoteImportDialog
          documents={documents}
          onClose={() => {
            setDocuments(null)
            notes.reload()
          }}
        />
      )}
    </FileDropZone>
  )
}

/** Whoever leads here may ask for a note. */
function readFocusedNote(state: unknown): string | null {
  const { focusNoteId } = Object(state) as Record<string, unknown>
  return typeof focusNoteId === 'string' ? focusNoteId : null
}

function withCount(label: string, count = 0): string {
  return count > 0 ? `${label} ${count}` : label
}

/** Reads documents into drafts, of which the user chooses. */
function useDocumentImport() {
  const [busyText, setBusyText] = useState<string | null>(null)
  const [documents, setDocuments] = useState<ImportedDocuments | null>(null)
  useEffect(
    () =>
      kestrane.onDocumentOcrProgress(({ page, total }) =>
        // Another page of this window may be having a scan read by a model service.
        setBusyText((old) => old && describeRecognition(`${page}/${total}`, false)),
      ),
    [],
  )
  const [importDocuments] = useAction(async (filePaths?: string[]) => {
    setBusyText('正在读文件里的文字…')
    try {
      const result = await kestrane.importNoteDocuments(filePaths)
      if (result.status !== 'ok') return
      const [failure] = result.failures
      if (failure && result.drafts.length === 0) {
        toast(`${failure.fileName}：${failure.message}`, { tone: 'danger' })
      } else {
        setDocuments(result)
      }
    } finally {
      setBusyText(null)
    }
  }, '文档没有读出来，请再试一次')
  return { busyText, documents, setDocuments, importDocuments }
}
