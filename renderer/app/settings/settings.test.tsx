// What the settings promise: an answer never overwrites what the user is typing, and a refusal changes nothing.

import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { Preferences } from '../../../shared/app/app'
import { EMPTY_LAWYER_PROFILE, sanitizeLawyerProfile } from '../../../shared/forms/lawyerProfile'
import { useAppStore } from '../store'
import { stubBridge } from '../testBridge'
import { AppLockCard } from './AppLockCard'
import { LawyerProfileSettingsCard } from './LawyerProfileSettingsCard'

const fill = (label: string, value: string) => fireEvent.change(screen.getByLabelText(label), { target: { value } })

test('the answer to a save keeps what was typed meanwhile in other fields', async () => {
  const preferences = { lawyerProfile: { ...EMPTY_LAWYER_PROFILE } } as Preferences
  let finishSave = () => {}
  const setPreferences = vi.fn(async (input: Partial<Preferences>) => {
    await new Promise<void>((resolve) => (finishSave = resolve))
    return { ...preferences, lawyerProfile: sanitizeLawyerProfile(input.lawyerProfile) }
  })
  stubBridge({ getPreferences: async () => preferences, setPreferences })
  render(<LawyerProfileSettingsCard />)
  await act(async () => {})

  fill('姓名', ' 周宁 ')
  fireEvent.blur(screen.getByLabelText('姓名'))
  fill('律所', '青屿律师事务所')
  await act(async () => finishSave())
  expect(screen.getByLabelText('姓名')).toHaveProperty('value', '周宁')
  expect(screen.getByLabelText('律所')).toHaveProperty('value', '青屿律师事务所')
  expect(screen.getByText('已保存')).toBeTruthy()

  fireEvent.blur(screen.getByLabelText('姓名'))
  expect(setPreferences).toHaveBeenCalledOnce()
})

test('a profile that is not stored stays in its field, and none is written over before it is here', async () => {
  const preferences = { lawyerProfile: { ...EMPTY_LAWYER_PROFILE, firm: '青屿律师事务所' } } as Preferences
  // The main process answers with what the file still holds.
  stubBridge({ getPreferences: async () => preferences, setPreferences: async () => preferences })
  render(<LawyerProfileSettingsCard />)
  expect(screen.getByLabelText('姓名')).toHaveProperty('disabled', true)
  await act(async () => {})

  fill('姓名', '周宁')
  await act(async () => fireEvent.blur(screen.getByLabelText('姓名')))
  expect(screen.getByLabelText('姓名')).toHaveProperty('value', '周宁')
  expect(screen.queryByText('已保存')).toBeNull()
  expect(useAppStore.getState().toasts.at(-1)?.tone).toBe('danger')
})

test('a refused lock password changes nothing and stays in its field', async () => {
  const setAppLockPassword = vi.fn(async () => ({ ok: true }) as const)
  stubBridge({ getAppLockStatus: async () => ({ enabled: false, locked: false, idleMinutes: 0 }), setAppLockPassword })
  render(<AppLockCard />)
  await act(async () => {})
  const submit = () => act(async () => fireEvent.click(screen.getByRole('button', { name: '启用应用锁' })))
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
  expect(setAppLockPassword).toHaveBeenCalledWith('', '1234')
  expect(screen.getByRole('button', { name: '更新密码' })).toBeTruthy()
})
