// The root of a window's page. The lock decides whether it shows nothing yet, the lock screen or the frame. A lock hides
// the frame and ends its effects, but what the user has typed and opened there stays.

import { Activity, useEffect, useState } from 'react'
import { useNavigate } from 'react-router'
import { useNavigationHistory } from '../base/navigationHistory'
import { errorMessage } from '../ui/errorMessage'
import { toast } from '../ui/toast'
import { useDataSignals } from './dataSignals'
import { Frame } from './Frame'
import { AppLockScreen } from './lock/AppLockScreen'
import { useFrameLock } from './lock/useFrameLock'
import { useReadingPrefs } from './readingPrefs'
import { useThemeMode } from './ThemeMenu'

export function App() {
  const { lockState, open } = useFrameLock()
  const [theme, onThemeChange] = useThemeMode()
  const [readingPrefs, onReadingPrefsChange] = useReadingPrefs()
  const history = useNavigationHistory()
  useRequestedRoutes()
  useDataSignals()
  useFailureToasts()
  useRestoredDatabase()

  const isOpen = lockState === 'open'
  // A program that starts locked draws nothing of the frame before the first unlock.
  const [hasOpened, setHasOpened] = useState(false)
  if (isOpen && !hasOpened) setHasOpened(true)
  return (
    // While the lock is still unknown there is nothing: the body's ground is the window's colour.
    <>
      {lockState === 'locked-main' && <AppLockScreen mode="main" onUnlocked={open} />}
      {lockState === 'locked-legacy' && <AppLockScreen mode="legacy" onUnlocked={open} />}
      {hasOpened && (
        <Activity mode={isOpen ? 'visible' : 'hidden'}>
          <Frame {...{ theme, onThemeChange, readingPrefs, onReadingPrefsChange, history }} />
        </Activity>
      )}
    </>
  )
}

/** The main process shows a citation in a window that is open already. */
function useRequestedRoutes() {
  const navigate = useNavigate()
  useEffect(() => kestrane.onWindowNavigate((route) => void navigate(route)), [navigate])
}

const RELOAD_DELAY_MS = 900

/** In the session's storage: the page that reloads tells of it. */
const RESTORED_KEY = 'kestrane-restored'
const RESTORED_MS = 12_000

/** Whatever any window shows is of the old library then. */
function useRestoredDatabase() {
  useEffect(() => {
    if (sessionStorage.getItem(RESTORED_KEY)) {
      sessionStorage.removeItem(RESTORED_KEY)
      toast('数据库已恢复，现在看到的是备份里的内容，法规也可能是较早的文本。', {
        tone: 'success',
        duration: RESTORED_MS,
      })
    }
    return kestrane.onDatabaseRestored(() => {
      toast('数据库已恢复，即将刷新界面', { tone: 'success' })
      sessionStorage.setItem(RESTORED_KEY, 'yes')
      setTimeout(() => location.reload(), RELOAD_DELAY_MS)
    })
  }, [])
}

/** Tells of whatever a click has started and nobody else waits for: it is never silent, and says why in the same words. */
function useFailureToasts() {
  useEffect(() => {
    function report({ reason }: PromiseRejectionEvent) {
      console.error(reason)
      toast(errorMessage(reason, '操作没有完成，请再试一次'), { tone: 'danger' })
    }
    window.addEventListener('unhandledrejection', report)
    return () => window.removeEventListener('unhandledrejection', report)
  }, [])
}
