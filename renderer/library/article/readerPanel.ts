// What the reader's side panel shows. It belongs to the visit: another article leaves it as it is.

import type { ResolvedLawRef } from '../../../shared/library/search'
import type { NoteDraftAnchor } from '../../notes/NoteComposer'
import type { PanelTab } from '../reading/ArticleReadingCard'

export type SidePanelTab = PanelTab | 'reference'

export const SIDE_PANEL_LABELS: Record<SidePanelTab, string> = {
  notes: '笔记',
  relations: '关联法条',
  folders: '案件夹',
  ai: 'AI 解读',
  reference: '引用原文',
}

/** A relation that is being composed. It begins at this article, whichever is read meanwhile. */
export type RelationDraft = {
  articleId: string
  displayNumber: string
  quote: string | null
  startOffset: number | null
  /** Grows when the quote is to be searched again. */
  searchKey: number
}

export type ReaderPanel = {
  tab: SidePanelTab | null
  /** Comes back when the cited article is closed. */
  previousTab: SidePanelTab | null
  reference: ResolvedLawRef | null
  relation: RelationDraft | null
  /** The note that is being composed. */
  composed: NoteDraftAnchor | null
  /** The note whose case references fill the notes tab. */
  casesNoteId: string | null
}

export const CLOSED_PANEL: ReaderPanel = {
  tab: null,
  previousTab: 'notes',
  reference: null,
  relation: null,
  composed: null,
  casesNoteId: null,
}

/** Opens the notes tab on the notes themselves, with a new one when an anchor is given. */
export function showNotes(panel: ReaderPanel, composed = panel.composed): ReaderPanel {
  return { ...panel, tab: 'notes', composed, casesNoteId: null }
}

/** A cited article: the tab that was open is remembered, unless it is a cited article's own. */
export function showReference(panel: ReaderPanel, reference: ResolvedLawRef): ReaderPanel {
  const previousTab = panel.tab === 'reference' ? panel.previousTab : panel.tab
  return { ...panel, tab: 'reference', previousTab, reference }
}

export function closeReference(panel: ReaderPanel): ReaderPanel {
  return { ...panel, tab: panel.previousTab, reference: null }
}
