// The app lock's password and idle time. Setting a password doesn't lock the running program.

import { type FormEvent, useState } from 'react'
import { Actions } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Field, TextField } from '../../ui/fields'
import { useAction } from '../../ui/useAction'
import { SettingsCard } from './SettingsCard'
import { useAppLockSettings } from './useAppLockSettings'
import styles from './SettingsPage.module.css'

const IDLE_OPTIONS = [
  { minutes: 0, label: '从不' },
  { minutes: 5, label: '5 分钟' },
  { minutes: 15, label: '15 分钟' },
  { minutes: 30, label: '30 分钟' },
]

const NO_PASSWORDS = { current: '', next: '', repeated: '' }

export function AppLockCard() {
  const { isEnabled, isLegacy, idleMinutes, changeIdleLockMinutes, saveAppLockPassword, turnOffAppLock } =
    useAppLockSettings()
  const [passwords, setPasswords] = useState(NO_PASSWORDS)
  const newLabel = isEnabled ? '新密码' : '设置密码'

  const [save] = useAction(async () => {
    if (await saveAppLockPassword(passwords)) setPasswords(NO_PASSWORDS)
  }, '密码没有保存，请再试一次')
  const [disable] = useAction(async () => {
    if (await turnOffAppLock(passwords.current)) setPasswords(NO_PASSWORDS)
  }, '应用锁没有关闭，请再试一次')
  const [changeIdleMinutes] = useAction(changeIdleLockMinutes, '闲置时间没有保存，请再试一次')
  function submit(event: FormEvent) {
    event.preventDefault()
    void save()
  }

  return (
    <SettingsCard title="应用锁">
      <p>
        启动或手动锁定（窗口菜单「锁定Kestrane」）后要求输入密码，防他人随手翻看。
        数据文件本身不加密，整机防护请配合系统磁盘加密。
      </p>
      <form className={styles.fields} onSubmit={submit}>
        {isEnabled && !isLegacy && (
          <Field label="闲置自动锁定">
            <select value={idleMinutes} onChange={(event) => changeIdleMinutes(Number(event.target.value))}>
              {IDLE_OPTIONS.map(({ minutes, label }) => (
                <option key={minutes} value={minutes}>
                  {label}
                </option>
              ))}
            </select>
          </Field>
        )}
        {isEnabled && (
          <TextField
            type="password"
            label="当前密码"
            placeholder="当前密码"
            value={passwords.current}
            onChange={(current) => setPasswords({ ...passwords, current })}
          />
        )}
        <TextField
          type="password"
          label={newLabel}
          placeholder={isEnabled ? '新密码' : '设置密码（至少 4 位）'}
          value={passwords.next}
          onChange={(next) => setPasswords({ ...passwords, next })}
        />
        <TextField
          type="password"
          label="确认密码"
          placeholder="确认密码"
          value={passwords.repeated}
          onChange={(repeated) => setPasswords({ ...passwords, repeated })}
        />
        <Actions>
          {/* The second click of a double click finds the fields emptied. */}
          <Button type="submit" variant="primary" disabled={!passwords.next}>
            {isEnabled ? '更新密码' : '启用应用锁'}
          </Button>
          {isEnabled && (
            <Button variant="danger" onClick={() => disable()}>
              关闭应用锁
            </Button>
          )}
        </Actions>
      </form>
    </SettingsCard>
  )
}
