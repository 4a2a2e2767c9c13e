// What the settings promise: an answer never overwrites what the user is typing, and a refusal changes nothing.

import { act, fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import type { FileActionResult, Preferences, PreferencesInput } from '../../../shared/app/app'
import type { BackupFile } from '../../../shared/backup/operations'
import { EMPTY_LAWYER_PROFILE, type LawyerProfile } from '../../../shared/forms/lawyerProfile'
import { useAppStore } from '../../base/store'
import { BackupNotice } from '../sidebar/BackupNotice'
import { stubBridge } from '../testBridge'
import { AppLockCard } from './AppLockCard'
import { BackupCard } from './BackupCard'
import { LawyerProfileSettingsCard } from './LawyerProfileSettingsCard'
import { SettingsPage } from './SettingsPage'

const fill = (label: string, value: string) => fireEvent.change(screen.getByLabelText(label), { target: { value } })

/** The preferences file, which other windows write as well. */
function stubPreferences(lawyerProfile: Partial<LawyerProfile> = {}) {
  const file = { lawyerProfile: { ...EMPTY_LAWYER_PROFILE, ...lawyerProfile } }
  const setPreferences = vi.fn(async ({ lawyerProfile, ...others }: PreferencesInput) => {
    Object.assign(file.lawyerProfile, lawyerProfile)
    return structuredClone(Object.assign(file, others)) as Preferences
  })
  stubBridge({ getPreferences: async () => structuredClone(file) as Preferences, setPreferences })
  return { file, setPreferences }
}

const pause = () => act(() => vi.advanceTimersByTimeAsync(700))
const value = (label: string) => (screen.getByLabelText(label) as HTMLInputElement).value

test('the profile is saved while it is typed, over what another window has saved meanwhile', async () => {
  vi.useFakeTimers()
  const { file, setPreferences } = stubPreferences()
  render(<LawyerProfileSettingsCard />)
  expect(screen.getByLabelText('姓名')).toHaveProperty('disabled', true)
  await act(async () => {})
  file.lawyerProfile.firm = '青屿律师事务所'

  fill('姓名', 'Zhou ')
  await pause()
  expect(file.lawyerProfile).toMatchObject({ name: 'Zhou', firm: '青屿律师事务所' })
  expect([value('姓名'), value('律所')]).toEqual(['Zhou ', '青屿律师事务所'])
  expect(screen.getByText('已保存')).toBeTruthy()
  fireEvent.blur(screen.getByLabelText('姓名'))
  expect(value('姓名')).toBe('Zhou')

  fill('姓名', 'Zhou Ning')
  fill('姓名', 'Zhou')
  await act(async () => fireEvent.blur(screen.getByLabelText('姓名')))
  expect(setPreferences).toHaveBeenCalledOnce()
})

test('a profile that is not stored stays in its field', async () => {
  const { setPreferences } = stubPreferences({ firm: '青屿律师事务所' })
  // The main process answers with what the file still holds.
  setPreferences.mockImplementation(() => kestrane.getPreferences())
  render(<LawyerProfileSettingsCard />)
  await act(async () => {})
  fill('姓名', '周宁')
  await act(async () => fireEvent.blur(screen.getByLabelText('姓名')))
  expect(value('姓名')).toBe('周宁')
  expect(screen.queryByText('已保存')).toBeNull()
  expect(useAppStore.getState().toasts.at(-1)?.tone).toBe('danger')
})

test('a switch that could not be stored stays as it was and says so', async () => {
  const { setPreferences } = stubPreferences()
  setPreferences.mockImplementationOnce(() => kestrane.getPreferences())
  render(
    <MemoryRouter initialEntries={['/settings?tab=data']}>
      <SettingsPage theme="light" onThemeChange={() => {}} />
    </MemoryRouter>,
  )
  const press = (name: string) => act(async () => fireEvent.click(screen.getByRole('button', { name })))
  await press('允许修订内置法规')
  expect(useAppStore.getState().toasts.map(({ tone }) => tone)).toEqual(['danger'])
  await press('允许修订内置法规')
  expect(screen.getByRole('button', { name: '已允许修订·点击关闭' })).toBeTruthy()
})

test('a refused lock password changes nothing and stays in its field, and a double click sets it once', async () => {
  const status = { enabled: false, locked: false, idleMinutes: 0 }
  const setAppLockPassword = vi.fn(async () => {
    status.enabled = true
    return { ok: true } as const
  })
  stubBridge({ getAppLockStatus: async () => ({ ...status }), setAppLockPassword })
  render(<AppLockCard />)
  await act(async () => {})
  const button = screen.getByRole('button', { name: '启用应用锁' })
  const submit = () => act(async () => fireEvent.click(button))
  const lastToast = () => useAppStore.getState().toasts.at(-1)?.message

  fill('设置密码', '123')
  fill('确认密码', '123')
  await submit()
  expect(lastToast()).toBe('密码至少 4 位')
  fill('设置密码', '1234')
  await submit()
  expect(lastToast()).toBe('两次输入的密码不一致')
  expect(setAppLockPassword).not.toHaveBeenCalled()
  expect(screen.getByLabelText('设置密码')).toHaveProperty('value', '1234')

  fill('确认密码', '1234')
  await submit()
  await submit()
  expect(setAppLockPassword).toHaveBeenCalledExactlyOnceWith('', '1234')
  expect(lastToast()).toBe('应用锁已启用，启动或手动锁定时生效')
  expect(screen.getByRole('button', { name: '更新密码' })).toBeTruthy()
})

test('a copy that cannot be restored never counts as a backup, and a failed one is told of', async () => {
  const copy = (fileName: string, noteCount: number | null): BackupFile => ({
    fileName,
    sizeBytes: 1,
    modifiedAt: '2026-03-05T08:00:00.000Z',
    content: noteCount === null ? null : { noteCount, folderCount: 0, recordCount: 0 },
  })
  let failure: string | null = '磁盘空间不足。'
  const backups = [
    copy('kestrane-auto-2026-03-05.db', null),
    copy('kestrane-auto-2026-03-04.db', 12),
    copy('kestrane-before-restore-2026-03-04-08-00-00.db', 30),
  ]
  const push = stubBridge({ getBackupStatus: async () => ({ directory: '', backups, failure }) })
  const page = render(
    <MemoryRouter>
      <BackupNotice />
      <BackupCard />
    </MemoryRouter>,
  )
  await act(async () => {})
  const text = () => page.container.textContent
  expect(text()).toMatch(/^自动备份没有成功.*上次自动备份没有成功：磁盘空间不足。最近备份：[\d :-]+ · 共 1 份/)
  expect(text()).toMatch(/它们各保留 30 天.*kestrane-auto-2026-03-05.db已损坏，恢复不了.*30 条笔记/)
  failure = null
  await act(async () => push.onBackupsChanged())
  expect(text()).not.toContain('没有成功')
})

test('a backup that fails after the user has gone on to another page is told of there', async () => {
  let answer = (_result: FileActionResult) => {}
  stubBridge({ backupDatabase: () => new Promise((resolve) => (answer = resolve)) })
  const { unmount } = render(<BackupCard />)
  await act(async () => screen.getByRole('button', { name: '备份数据库' }).click())
  unmount()
  await act(async () => answer({ status: 'failed', message: '没能备份数据库' }))
  expect(useAppStore.getState().toasts.at(-1)?.message).toBe('没能备份数据库')
})
