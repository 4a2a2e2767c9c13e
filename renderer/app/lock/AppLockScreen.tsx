// The form that covers a locked window. It only covers: the main process refuses every request until it is unlocked.

import { Lock } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { Button } from '../../ui/Button'
import { errorMessage } from '../../ui/errorMessage'
import { clearLegacyLockRecord, readLegacyLockRecord, verifyLegacyLockPassword } from './legacyLock'
import styles from './AppLockScreen.module.css'

type AppLockScreenProps = {
  /** Who knows the password: the main process, or this page's storage from an early version. */
  mode: 'main' | 'legacy'
  onUnlocked: () => void
}

export function AppLockScreen({ mode, onUnlocked }: AppLockScreenProps) {
  const [password, setPassword] = useState('')
  // A toast would stand behind the lock.
  const [failure, setFailure] = useState('')

  async function unlock(event: FormEvent) {
    event.preventDefault()
    // Another window may have moved the password to the main process since.
    const isLegacy = mode === 'legacy' && readLegacyLockRecord() !== null
    try {
      const isRight = isLegacy ? await unlockLegacy(password) : await kestrane.unlockAppLock(password)
      if (isRight) return onUnlocked()
      setPassword('')
      setFailure('密码不正确')
    } catch (error) {
      setFailure(errorMessage(error, '没有解锁，请再试一次'))
    }
  }

  return (
    <div className={styles.screen}>
      <form className={styles.card} onSubmit={unlock}>
        <Lock aria-hidden="true" />
        <h1>Kestrane已锁定</h1>
        <p>输入应用锁密码以继续</p>
        <input
          type="password"
          aria-label="应用锁密码"
          // biome-ignore lint/a11y/noAutofocus: the field is all that a locked window has.
          autoFocus
          value={password}
          onChange={(event) => {
            setPassword(event.target.value)
            setFailure('')
          }}
        />
        <p role="alert" className={styles.error}>
          {failure}
        </p>
        <Button type="submit" variant="primary">
          解锁
        </Button>
      </form>
    </div>
  )
}

/** Gives the right password to the main process. One that it refuses as too short stays with the page. */
async function unlockLegacy(password: string): Promise<boolean> {
  if (!(await verifyLegacyLockPassword(password))) return false
  const { ok } = await kestrane.setAppLockPassword('', password)
  if (ok) clearLegacyLockRecord()
  return true
}
