// What the settings do with the app lock. A record of an early version's lock, kept by the page, moves to the main
// process with the next new password.

import { useEffect, useState } from 'react'
import { toast } from '../../ui/toast'
import { clearLegacyLockRecord, readLegacyLockRecord, verifyLegacyLockPassword } from '../lock/legacyLock'

type LockSettings = { isEnabled: boolean; isLegacy: boolean; idleMinutes: number }
type NewPassword = { current: string; next: string; repeated: string }

export function useAppLockSettings() {
  const [settings, setSettings] = useState<LockSettings>({ isEnabled: false, isLegacy: false, idleMinutes: 0 })
  useEffect(() => {
    async function load() {
      const { enabled, idleMinutes } = await kestrane.getAppLockStatus()
      const isLegacy = !enabled && readLegacyLockRecord() !== null
      setSettings({ isEnabled: enabled || isLegacy, isLegacy, idleMinutes })
    }
    void load()
  }, [])
  const { isEnabled, isLegacy } = settings

  async function changeIdleLockMinutes(minutes: number) {
    const { idleMinutes } = await kestrane.setAppLockIdleMinutes(minutes)
    setSettings({ ...settings, idleMinutes })
    toast(idleMinutes ? `闲置 ${idleMinutes} 分钟后自动锁定` : '已关闭闲置自动锁定')
  }

  /** Answers whether the password now holds; the user has been told otherwise. */
  async function saveAppLockPassword({ current, next, repeated }: NewPassword): Promise<boolean> {
    if (next.length < 4) return refuse('密码至少 4 位')
    if (next !== repeated) return refuse('两次输入的密码不一致')
    if (isLegacy && !(await verifyLegacyLockPassword(current))) return refuse('当前密码不正确')
    const result = await kestrane.setAppLockPassword(isLegacy ? '' : current, next)
    if (!result.ok) return refuse(result.message)
    if (isLegacy) clearLegacyLockRecord()
    setSettings({ ...settings, isEnabled: true, isLegacy: false })
    toast(isEnabled ? '应用锁密码已更新' : '应用锁已启用，启动或手动锁定时生效', { tone: 'success' })
    return true
  }

  async function turnOffAppLock(current: string): Promise<boolean> {
    if (isLegacy) {
      if (!(await verifyLegacyLockPassword(current))) return refuse('当前密码不正确')
      clearLegacyLockRecord()
    } else {
      const result = await kestrane.disableAppLock(current)
      if (!result.ok) return refuse(result.message)
    }
    setSettings({ isEnabled: false, isLegacy: false, idleMinutes: 0 })
    toast('应用锁已关闭')
    return true
  }

  return { ...settings, changeIdleLockMinutes, saveAppLockPassword, turnOffAppLock }
}

function refuse(message: string): false {
  toast(message, { tone: 'danger' })
  return false
}
