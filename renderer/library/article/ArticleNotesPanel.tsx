// The notes tab of the reader: a new note, then those on the article.

import { Plus } from 'lucide-react'
import { type RefObject, useState } from 'react'
import type { Article } from '../../../shared/library/laws'
import type { Note } from '../../../shared/notes/notes'
import { useAppStore } from '../../base/store'
import { AllCaseReferencesPanel } from '../../notes/AllCaseReferencesPanel'
import type { NoteChange } from '../../notes/changedNotes'
import { NoteComposer, type NoteDraftAnchor } from '../../notes/NoteComposer'
import { type NoteCollapseSignal, NoteTimeline } from '../../notes/NoteTimeline'
import { NOTE_SORT_OPTIONS } from '../../notes/noteSort'
import { Button } from '../../ui/Button'
import { QuietSelect } from '../../ui/fields'
import styles from './ArticleNotesPanel.module.css'

type ArticleNotesPanelProps = {
  article: Article
  notes: readonly Note[]
  isRead: boolean
  /** The note that is being composed, perhaps on another article. */
  composed: NoteDraftAnchor | null
  onCompose: (anchor: NoteDraftAnchor | null) => void
  /** The note whose case references are shown. */
  casesNote?: Note
  onViewAllCases: (note: Note | null) => void
  activeNoteId?: string
  previewNoteId?: string
  cards: RefObject<Map<string, HTMLElement>>
  onNoteHover: (noteId: string | null) => void
  onNoteClick: (note: Note) => void
  onChanged: NoteChange
  onEditing: (isEditing: boolean) => void
}

export function ArticleNotesPanel(props: ArticleNotesPanelProps) {
  const { article, isRead, composed, onCompose, casesNote, onViewAllCases, onChanged, ...timeline } = props
  const [collapse, setCollapse] = useState<NoteCollapseSignal>({ version: 0, collapsed: false })
  if (casesNote) return <AllCaseReferencesPanel note={casesNote} onBack={() => onViewAllCases(null)} />
  return (
    <>
      {composed ? (
        <NoteComposer
          draftAnchor={composed}
          onCancel={() => onCompose(null)}
          onSaved={(note) => {
            onCompose(null)
            onChanged(note.id, note)
          }}
        />
      ) : (
        <div className={styles.tools}>
          <Button isSmall onClick={() => onCompose(articleAnchor(article))}>
            <Plus />
            新建笔记
          </Button>
          {timeline.notes.length > 1 && (
            <>
              <Button
                variant="quiet"
                isSmall
                onClick={() =>
                  setCollapse(({ version, collapsed }) => ({ version: version + 1, collapsed: !collapsed }))
                }
              >
                {collapse.collapsed ? '全部展开' : '全部收起'}
              </Button>
              <NoteSortSelect />
            </>
          )}
        </div>
      )}
      {isRead && (
        <NoteTimeline {...timeline} collapseSignal={collapse} onViewAllCases={onViewAllCases} onChanged={onChanged} />
      )}
    </>
  )
}

function NoteSortSelect() {
  const noteSort = useAppStore((state) => state.noteSort)
  return (
    <QuietSelect
      aria-label="笔记排序"
      value={noteSort}
      onChange={(event) => useAppStore.getState().setNoteSort(event.target.value)}
    >
      {NOTE_SORT_OPTIONS.map(({ id, label }) => (
        <option key={id} value={id}>
          {label}
        </option>
      ))}
    </QuietSelect>
  )
}

/** A note on the article as a whole. */
export function articleAnchor({ id, displayNumber }: Article): NoteDraftAnchor {
  return { articleId: id, displayNumber, text: null, startOffset: null }
}
