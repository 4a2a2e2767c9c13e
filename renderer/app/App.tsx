// The root of a window's page. The lock decides whether it shows nothing yet, the lock screen or the frame; what must
// outlive a lock is held here.

import { useEffect } from 'react'
import { useNavigate } from 'react-router'
import { toast } from '../ui/toast'
import { Frame } from './Frame'
import { AppLockScreen } from './lock/AppLockScreen'
import { useFrameLock } from './lock/useFrameLock'
import { useNavigationHistory } from './navigationHistory'
import { useReadingPrefs } from './readingPrefs'
import { useAppStore } from './store'
import { useThemeMode } from './ThemeMenu'

export function App() {
  const { lockState, open } = useFrameLock()
  const [theme, onThemeChange] = useThemeMode()
  const [readingPrefs, onReadingPrefsChange] = useReadingPrefs()
  const history = useNavigationHistory()
  useMainProcessEvents()
  useFailureToasts()

  switch (lockState) {
    case 'pending':
      return null // The body's ground is the window's colour: nothing flashes.
    case 'locked-main':
      return <AppLockScreen mode="main" onUnlocked={open} />
    case 'locked-legacy':
      return <AppLockScreen mode="legacy" onUnlocked={open} />
    case 'open':
      return <Frame {...{ theme, onThemeChange, readingPrefs, onReadingPrefsChange, history }} />
  }
}

function useMainProcessEvents() {
  const navigate = useNavigate()
  useEffect(() => kestrane.onWindowNavigate((route) => void navigate(route)), [navigate])
  useEffect(() => kestrane.onDataChanged(() => useAppStore.getState().markDataChanged()), [])
}

/** The common backstop: a screen handles the failures that it expects. */
function useFailureToasts() {
  useEffect(() => {
    function report({ reason }: PromiseRejectionEvent) {
      console.error(reason)
      toast('操作没有完成，请再试一次', { tone: 'danger' })
    }
    window.addEventListener('unhandledrejection', report)
    return () => window.removeEventListener('unhandledrejection', report)
  }, [])
}
