// The notes of an article or a day, one card below the other.

import { type RefObject, useState } from 'react'
import type { Note } from '../../shared/notes/notes'
import { Hint } from '../ui/arrangement'
import type { NoteChange } from './changedNotes'
import { NoteCard } from './NoteCard'

/** Collapses or expands every card, each time its version changes; 0 is no request. */
export type NoteCollapseSignal = { version: number; collapsed: boolean }

type NoteTimelineProps = {
  notes: readonly Note[]
  activeNoteId?: string
  previewNoteId?: string
  /** The reader scrolls to a card by it. */
  cards?: RefObject<Map<string, HTMLElement>>
  onNoteHover?: (noteId: string | null) => void
  onNoteClick?: (note: Note) => void
  onViewAllCases?: (note: Note) => void
  onChanged: NoteChange
  onEditing?: (isEditing: boolean) => void
  collapseSignal?: NoteCollapseSignal
}

const NO_SIGNAL: NoteCollapseSignal = { version: 0, collapsed: false }

export function NoteTimeline(props: NoteTimelineProps) {
  const { notes, activeNoteId, previewNoteId, collapseSignal = NO_SIGNAL, ...cardProps } = props
  const [collapsedIds, setCollapsedIds] = useState<ReadonlySet<string>>(new Set())
  const [followed, setFollowed] = useState(collapseSignal.version)
  if (followed !== collapseSignal.version) {
    setFollowed(collapseSignal.version)
    setCollapsedIds(new Set(collapseSignal.collapsed ? notes.map(({ id }) => id) : []))
  }
  function toggle(noteId: string) {
    setCollapsedIds((old) =>
      old.has(noteId) ? new Set([...old].filter((id) => id !== noteId)) : new Set([...old, noteId]),
    )
  }
  if (notes.length === 0) return <Hint>暂无笔记；划选法条文字即可开始记录。</Hint>
  return notes.map((note) => (
    <NoteCard
      key={note.id}
      note={note}
      isActive={note.id === activeNoteId}
      isPreview={note.id === previewNoteId}
      isCollapsed={collapsedIds.has(note.id)}
      onToggleCollapsed={() => toggle(note.id)}
      {...cardProps}
    />
  ))
}
