// What the reader takes from its address, and the keys that lead on from there.

import { useEffect, useEffectEvent, useRef } from 'react'
import { useLocation, useNavigationType, useSearchParams } from 'react-router'
import { historyIndex } from '../../base/navigationHistory'
import { useAppStore } from '../../base/store'
import { usePageKeys } from '../../ui/layers'
import type { PanelTab } from '../reading/ArticleReadingCard'

const TABS: readonly string[] = ['notes', 'relations', 'folders', 'ai']

/** By entry of the window's history. */
const readLast = new Map<number, string>()

type AddressActions = {
  articleId: string
  /** The one that the user has read on to. */
  currentId: string
  show: (articleId: string) => void
  openTab: (tab: PanelTab) => void
  focusNote: (noteId: string) => void
  /** Shows the passage in the text alone. */
  showAnchor: (noteId: string) => void
}

/** Each visit counts, also one to the address that is shown already. */
export function useReaderAddress(actions: AddressActions): void {
  const { articleId, currentId, show, openTab, focusNote, showAnchor } = actions
  const { key, state } = useLocation()
  const isReturn = useNavigationType() === 'POP'
  const [query] = useSearchParams()
  const follow = useEffectEvent(() => {
    const index = historyIndex()
    // A new entry takes the place of those that one went back from, and knows nothing of what was read there.
    if (!isReturn) readLast.delete(index)
    show(readLast.get(index) ?? articleId)
    const tab = query.get('panel') ?? ''
    if (TABS.includes(tab)) openTab(tab as PanelTab)
    const { focusNoteId, anchorNoteId } = Object(state) as Record<string, unknown>
    if (typeof focusNoteId === 'string') focusNote(focusNoteId)
    if (typeof anchorNoteId === 'string') showAnchor(anchorNoteId)
  })
  // After a lock the page is shown again, but the visit goes on.
  const followed = useRef('')
  useEffect(() => {
    const visit = `${key} ${articleId}`
    if (visit !== followed.current) follow()
    followed.current = visit
  }, [key, articleId])
  useEffect(() => void readLast.set(historyIndex(), currentId), [currentId])
}

type ReaderKeys = {
  /** The law that one goes to isn't here yet. */
  isWaiting: boolean
  previousId: string | null
  nextId: string | null
  open: (articleId: string) => void
  composeNote: () => void
  toggleFavorite: () => void
}

export function useReaderKeys({ isWaiting, previousId, nextId, open, composeNote, toggleFavorite }: ReaderKeys): void {
  usePageKeys((event) => {
    if (isWaiting || event.metaKey || event.ctrlKey || event.altKey) return
    const key = event.key.toLowerCase()
    if (key === '[' && previousId) open(previousId)
    if (key === ']' && nextId) open(nextId)
    if (key === 'f') toggleFavorite()
    if (key !== 'n') return
    event.preventDefault() // Else the letter is typed into the editor that it opens.
    composeNote()
  })
}

/** The top bar's 为当前条新建笔记. */
export function useComposeSignal(composeNote: () => void): void {
  const signal = useAppStore((state) => state.noteComposeSignal)
  const answered = useRef(signal)
  const compose = useEffectEvent(composeNote)
  useEffect(() => {
    if (signal !== answered.current) compose()
    answered.current = signal
  }, [signal])
}
