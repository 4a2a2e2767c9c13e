// What the settings do with the app lock. A record of an early version's lock, kept by the page, moves to the main
// process with the next new password.

import { useAnswer } from '../../base/useAnswer'
import { toast } from '../../ui/toast'
import { clearLegacyLockRecord, readLegacyLockRecord, verifyLegacyLockPassword } from '../lock/legacyLock'

type NewPassword = { current: string; next: string; repeated: string }

export function useAppLockSettings() {
  const { value: status, reload, replace } = useAnswer('getAppLockStatus')
  const isLegacy = status?.enabled === false && readLegacyLockRecord() !== null
  const isEnabled = isLegacy || status?.enabled === true

  async function changeIdleLockMinutes(minutes: number) {
    const changed = await kestrane.setAppLockIdleMinutes(minutes)
    replace(changed)
    toast(changed.idleMinutes ? `闲置 ${changed.idleMinutes} 分钟后自动锁定` : '已关闭闲置自动锁定')
  }

  /** Answers whether the password now holds; the user has been told otherwise. */
  async function saveAppLockPassword({ current, next, repeated }: NewPassword): Promise<boolean> {
    if (next.length < 4) return refuse('密码至少 4 位')
    if (next !== repeated) return refuse('两次输入的密码不一致')
    if (isLegacy && !(await verifyLegacyLockPassword(current))) return refuse('当前密码不正确')
    const result = await kestrane.setAppLockPassword(isLegacy ? '' : current, next)
    if (!result.ok) return refuse(result.message)
    if (isLegacy) clearLegacyLockRecord()
    reload()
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
    reload()
    toast('应用锁已关闭')
    return true
  }

  const idleMinutes = status?.idleMinutes ?? 0
  return { isEnabled, isLegacy, idleMinutes, changeIdleLockMinutes, saveAppLockPassword, turnOffAppLock }
}

function refuse(message: string): false {
  toast(message, { tone: 'danger' })
  return false
}
