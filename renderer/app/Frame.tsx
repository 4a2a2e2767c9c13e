// What stands around every page: sidebar, top bar, and the palette and dialogs above them.

import { useEffect, useLayoutEffect, useState } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { BUSY_NOTICE } from '../../shared/ai/pageChats'
import { AgentPanel } from '../agent/AgentPanel'
import { useSavingWhileOpen } from '../base/autosave'
import type { NavigationHistory } from '../base/navigationHistory'
import { normalizeRoutePattern } from '../base/routePatterns'
import { useAppStore } from '../base/store'
import { trackEventSafe } from '../base/usage'
import { saveRescuedNotes } from '../notes/saveNoteEdit'
import { EgressPreviewDialog } from '../privacy/EgressPreviewDialog'
import { ImageMaskDialog } from '../privacy/ImageMaskDialog'
import { ConfirmDialogHost } from '../ui/ConfirmDialog'
import { classNames } from '../ui/classNames'
import { usePageKeys } from '../ui/layers'
import { IS_MAC } from '../ui/platform'
import { ToastViewport } from '../ui/ToastViewport'
import { LONG_TOAST_MS, toast } from '../ui/toast'
import { saveEarlierResults } from './earlierResults'
import { moveEarlierTexts } from './earlierTexts'
import { useKeptFocus } from './lock/useKeptFocus'
import { PageGuard } from './PageGuard'
import { CommandPalette } from './palette/CommandPalette'
import type { ReadingPrefs } from './readingPrefs'
import { PageRoutes } from './routes'
import { AppSidebar } from './sidebar/AppSidebar'
import { useSidebar } from './sidebar/useSidebar'
import type { ThemeMode } from './theme'
import { AppTopBar } from './topbar/AppTopBar'
import styles from './Frame.module.css'

export type FrameProps = {
  theme: ThemeMode
  onThemeChange: (mode: ThemeMode) => void
  readingPrefs: ReadingPrefs
  onReadingPrefsChange: (choice: Partial<ReadingPrefs>) => void
  history: NavigationHistory
}

export function Frame(props: FrameProps) {
  const { theme, onThemeChange, history } = props
  const { pathname } = useLocation()
  const { isSidebarCollapsed, toggleSidebar } = useSidebar(pathname)
  const [isPaletteOpen, setPaletteOpen] = useState(false)
  useSavingWhileOpen()
  useLayoutEffect(moveEarlierTexts, [])
  useEffect(() => void saveRescuedNotes(), [])
  useEffect(saveEarlierResults, [])
  useKeptFocus()
  useRouteReports()
  useNotesOnly()
  useEffect(() => kestrane.onServiceBusy(tellBusy), [])
  const assistant = useAppStore((state) => state.assistant)
  const pageTitle = useAppStore((state) => state.pageTitle)
  const { toggleAssistant, closeAssistant } = useAppStore.getState()
  usePageKeys((event) => {
    const key = event.metaKey || event.ctrlKey ? event.key.toLowerCase() : ''
    if (key !== 'k' && key !== 'j') return
    event.preventDefault()
    if (key === 'j') toggleAssistant()
    else setPaletteOpen((isOpen) => !isOpen)
  })

  const chrome = { isSidebarCollapsed, onToggleSidebar: toggleSidebar, ...history }
  return (
    <div className={classNames(styles.frame, IS_MAC && 'is-mac', isSidebarCollapsed && 'sidebar-hidden')}>
      <AppSidebar {...chrome} />
      <div className={styles.column}>
        <AppTopBar {...chrome} {...props} onSearchClick={() => setPaletteOpen(true)} />
        <main className={styles.page} aria-label={pageTitle}>
          <PageGuard pathname={pathname}>
            <PageRoutes theme={theme} onThemeChange={onThemeChange} />
          </PageGuard>
        </main>
      </div>
      <AgentPanel {...assistant} onClose={closeAssistant} />
      {isPaletteOpen && <CommandPalette onClose={() => setPaletteOpen(false)} />}
      <EgressPreviewDialog />
      <ImageMaskDialog />
      <ToastViewport />
      <ConfirmDialogHost />
    </div>
  )
}

/** The main process reopens each window on its last route. Usage statistics see only the route's pattern. */
function useRouteReports() {
  const { pathname, search } = useLocation()
  useEffect(() => {
    kestrane.reportRoute(pathname + search)
    const route = normalizeRoutePattern(pathname)
    trackEventSafe('page_view', { route })
    if (route === '/law/:id' || route === '/article/:id') trackEventSafe('law_read')
  }, [pathname, search])
}

/** Of a service that asks to wait again and again once. */
function tellBusy() {
  const isTold = useAppStore.getState().toasts.some(({ message }) => message === BUSY_NOTICE)
  if (!isTold) toast(BUSY_NOTICE, { duration: LONG_TOAST_MS })
}

/** 此窗口只看笔记: those on the article that is being read, else all. */
function useNotesOnly() {
  const navigate = useNavigate()
  useEffect(
    () =>
      kestrane.onLayoutToggleNotesOnly(() => {
        const { pageNav } = useAppStore.getState()
        const article = pageNav?.articles.find(({ label }) => label === pageNav.articleLabel)
        void navigate(article ? `/article/${article.id}/notes` : '/notes')
      }),
    [navigate],
  )
}
