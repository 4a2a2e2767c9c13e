// The state that the frame and several screens of one window share. Another window has its own, and learns of changes
// only through "data:changed". What a single page needs belongs to that page.

import { create } from 'zustand'
import type { AgentBotId } from '../../shared/agent/runs'
import type { CatalogLaw, RegionSummary, RegionTitleEntry } from '../../shared/corpus/lawData'
import { CHOICE_NOT_KEPT, keepInPage } from '../ui/pageStorage'

/** What the article reader tells the top bar for its chapter and article menus. */
export type PageNav = {
  chapters: { key: string; title: string; level: number; articleId: string }[]
  articles: { id: string; label: string; num: number }[]
  /** The heading above the current article. Many headings of a code have the same title. */
  activeChapterKey: string
  activeChapter: string
  articleLabel: string
  fullPath: string
}

export type ToastTone = 'default' | 'success' | 'danger'
export type ToastAction = { label: string; onAction: () => void }
export type ToastOptions = { tone?: ToastTone; action?: ToastAction; duration?: number }
export type Toast = { id: number; message: string; tone: ToastTone; action?: ToastAction }

export type AssistantState = {
  isOpen: boolean
  bot: AgentBotId
  folderId: string | null
  /** Material of the page from which the assistant was called. */
  sourceContext?: string
}

type AppFields = {
  assistant: AssistantState
  /** The case on screen: whoever calls the assistant beside it speaks of it. */
  shownFolderId: string | null
  pageTitle: string
  /** The page shows its own heading, so the top bar shows none. */
  titleInContent: boolean
  pageMeta: string
  pageMetaTitle: string
  pageNav: PageNav | null
  noteSort: string
  /** Grows when the user asks for a new note on the current article. */
  noteComposeSignal: number
  isDirectoryAvailable: boolean
  isDirectoryCollapsed: boolean
  isRightPanelAvailable: boolean
  areInlineNotesVisible: boolean
  /** Grows when another window has changed the data. */
  dataVersion: number
  /** What the maker's data host has, as it was last asked; null until then. Provinces that were opened are in it too. */
  cloudCatalog: CatalogLaw[] | null
  cloudRegions: RegionSummary[]
  /** The laws of all provinces, by title alone; null until they were wanted. */
  regionTitles: RegionTitleEntry[] | null
  /** Oldest first. */
  toasts: Toast[]
  /** The last words that only a screen reader is told. */
  said: string
}

type AppActions = {
  openAssistant(bot?: AgentBotId, folderId?: string | null, sourceContext?: string): void
  /** For a page that shows another case or other material than when the assistant was called from it. */
  refreshAssistantMaterial(bot: AgentBotId, folderId: string | null, sourceContext?: string): void
  /** For the page of a case. What is typed into a panel that stands open is meant for the case on screen too. */
  showFolder(folderId: string | null): void
  closeAssistant(): void
  toggleAssistant(): void
  setPageTitle(pageTitle: string): void
  setTitleInContent(titleInContent: boolean): void
  setPageMeta(pageMeta: string): void
  setPageMetaTitle(pageMetaTitle: string): void
  setPageNav(pageNav: PageNav | null): void
  setNoteSort(noteSort: string): void
  requestNoteCompose(): void
  setDirectoryAvailable(isDirectoryAvailable: boolean): void
  setDirectoryCollapsed(isDirectoryCollapsed: boolean): void
  setRightPanelAvailable(isRightPanelAvailable: boolean): void
  setInlineNotesVisible(areInlineNotesVisible: boolean): void
  markDataChanged(): void
  setCloudCatalog(cloudCatalog: CatalogLaw[] | null): void
  setCloudRegions(cloudRegions: RegionSummary[]): void
  setRegionTitles(regionTitles: RegionTitleEntry[] | null): void
  pushToast(message: string, options?: ToastOptions): void
  dismissToast(id: number): void
}

const NOTE_SORT_KEY = 'kestrane-note-sort'
const INLINE_NOTES_KEY = 'kestrane-inline-notes'

const MAX_TOASTS = 3
const TOAST_MS = 2600
const TOAST_WITH_ACTION_MS = 5200
const LONGEST_TOAST_MS = 12_000
let lastToastId = 0

export const useAppStore = create<AppFields & AppActions>()((set, get) => ({
  assistant: { isOpen: false, bot: 'assistant', folderId: null },
  shownFolderId: null,
  pageTitle: '',
  titleInContent: false,
  pageMeta: '',
  pageMetaTitle: '',
  pageNav: null,
  noteSort: localStorage.getItem(NOTE_SORT_KEY) ?? 'position',
  noteComposeSignal: 0,
  isDirectoryAvailable: false,
  isDirectoryCollapsed: false,
  isRightPanelAvailable: false,
  areInlineNotesVisible: localStorage.getItem(INLINE_NOTES_KEY) !== 'off',
  dataVersion: 0,
  cloudCatalog: null,
  cloudRegions: [],
  regionTitles: null,
  toasts: [],
  said: '',

  openAssistant: (bot = 'assistant', folderId = null, sourceContext) =>
    set({ assistant: { isOpen: true, bot, folderId, sourceContext } }),
  refreshAssistantMaterial(bot, folderId, sourceContext) {
    const { assistant } = get()
    const isStale = assistant.folderId !== folderId || assistant.sourceContext !== sourceContext
    if (assistant.bot === bot && isStale) set({ assistant: { ...assistant, folderId, sourceContext } })
  },
  showFolder(shownFolderId) {
    set({ shownFolderId })
    if (!shownFolderId) return
    for (const bot of ['assistant', 'folder-bot'] as const) get().refreshAssistantMaterial(bot, shownFolderId)
  },
  closeAssistant: () => set({ assistant: { ...get().assistant, isOpen: false } }),
  toggleAssistant: () =>
    get().assistant.isOpen ? get().closeAssistant() : get().openAssistant('assistant', get().shownFolderId),

  setPageTitle: (pageTitle) => set({ pageTitle }),
  setTitleInContent: (titleInContent) => set({ titleInContent }),
  setPageMeta: (pageMeta) => set({ pageMeta }),
  setPageMetaTitle: (pageMetaTitle) => set({ pageMetaTitle }),
  setPageNav: (pageNav) => set({ pageNav }),

  setNoteSort(noteSort) {
    set({ noteSort })
    if (!keepInPage(NOTE_SORT_KEY, noteSort))
      get().pushToast(CHOICE_NOT_KEPT, { tone: 'danger', duration: readingMs(CHOICE_NOT_KEPT) })
  },
  requestNoteCompose: () => set({ noteComposeSignal: get().noteComposeSignal + 1 }),
  setDirectoryAvailable: (isDirectoryAvailable) => set({ isDirectoryAvailable }),
  setDirectoryCollapsed: (isDirectoryCollapsed) => set({ isDirectoryCollapsed }),
  setRightPanelAvailable: (isRightPanelAvailable) => set({ isRightPanelAvailable }),
  setInlineNotesVisible(areInlineNotesVisible) {
    set({ areInlineNotesVisible })
    const isKept = keepInPage(INLINE_NOTES_KEY, areInlineNotesVisible ? 'on' : 'off')
    if (!isKept) get().pushToast(CHOICE_NOT_KEPT, { tone: 'danger', duration: readingMs(CHOICE_NOT_KEPT) })
  },

  markDataChanged: () => set({ dataVersion: get().dataVersion + 1 }),
  setCloudCatalog: (cloudCatalog) => set({ cloudCatalog }),
  setCloudRegions: (cloudRegions) => set({ cloudRegions }),
  setRegionTitles: (regionTitles) => set({ regionTitles }),

  pushToast(message, { tone = 'default', action, duration = action ? TOAST_WITH_ACTION_MS : TOAST_MS } = {}) {
    lastToastId += 1
    const id = lastToastId
    set({ toasts: [...get().toasts, { id, message, tone, action }].slice(-MAX_TOASTS) })
    setTimeout(() => get().dismissToast(id), duration)
  },
  dismissToast: (id) => set({ toasts: get().toasts.filter((toast) => toast.id !== id) }),
}))

/** How long a notice stays, so that a long one can be read as well. */
export function readingMs(message: string, { action }: ToastOptions = {}): number {
  const wanted = Math.min(1000 + 200 * message.length, LONGEST_TOAST_MS)
  return Math.max(wanted, action ? TOAST_WITH_ACTION_MS : TOAST_MS)
}
