// What a window shows: nothing yet, the lock screen, or the frame. The main process decides; a record of an early
// version's lock counts only while the main process has no password of its own.

import { useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { toast } from '../../ui/toast'
import { readLegacyLockRecord } from './legacyLock'

export type FrameLockState = 'pending' | 'locked-main' | 'locked-legacy' | 'open'

export function useFrameLock(): { lockState: FrameLockState; open: () => void } {
  const [lockState, setLockState] = useState<FrameLockState>(() =>
    readLegacyLockRecord() ? 'locked-legacy' : 'pending',
  )

  useEffect(() => {
    // An answer that a later change has overtaken says nothing any more.
    let isAwaited = true
    async function askStatus() {
      const { enabled, locked } = await kestrane.getAppLockStatus()
      if (!isAwaited) return
      if (locked) setLockState('locked-main')
      else setLockState(!enabled && readLegacyLockRecord() ? 'locked-legacy' : 'open')
    }
    void askStatus()
    const stopChanges = kestrane.onAppLockChanged(({ locked }) => {
      isAwaited = false
      // At once: else the frame would come back for a moment with what it knew before its subscriptions went on.
      flushSync(() => setLockState(locked ? 'locked-main' : 'open'))
    })
    const stopHints = kestrane.onAppLockSetupHint(() => toast('尚未设置应用锁密码，请到设置中开启'))
    return () => {
      isAwaited = false
      stopChanges()
      stopHints()
    }
  }, [])

  return { lockState, open: () => flushSync(() => setLockState('open')) }
}
