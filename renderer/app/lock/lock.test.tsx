// The lock screen, for the main process's lock and for the one that an early version kept in the page's storage.

import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { stubBridge } from '../testBridge'
import { AppLockScreen } from './AppLockScreen'
import { readLegacyLockRecord, sha256Hex } from './legacyLock'
import { useFrameLock } from './useFrameLock'

function unlockWith(password: string) {
  fireEvent.change(screen.getByLabelText('应用锁密码'), { target: { value: password } })
  fireEvent.click(screen.getByRole('button', { name: '解锁' }))
}

async function storeLegacyLock(password: string) {
  const record = { salt: 's1', hash: await sha256Hex('s1', password) }
  localStorage.setItem('kestrane-app-lock', JSON.stringify(record))
}

test('a wrong password empties the field and says so until the user types again', async () => {
  const onUnlocked = vi.fn()
  stubBridge({ unlockAppLock: async (password) => password === '正确的密码' })
  render(<AppLockScreen mode="main" onUnlocked={onUnlocked} />)
  unlockWith('不对')
  expect(await screen.findByText('密码不正确')).toBeTruthy()
  expect(screen.getByLabelText('应用锁密码')).toHaveProperty('value', '')
  unlockWith('正确的密码')
  await waitFor(() => expect(onUnlocked).toHaveBeenCalledOnce())
  expect(screen.queryByText('密码不正确')).toBeNull()
})

test('a failed unlock keeps the password and says why, since no toast shows above the lock', async () => {
  const failure = new Error("Error invoking remote method 'applock:unlock': Error: 配置文件正被占用，请稍后再试")
  stubBridge({ unlockAppLock: () => Promise.reject(failure) })
  render(<AppLockScreen mode="main" onUnlocked={() => {}} />)
  unlockWith('正确的密码')
  expect(await screen.findByText('配置文件正被占用，请稍后再试')).toBeTruthy()
  expect(screen.getByLabelText('应用锁密码')).toHaveProperty('value', '正确的密码')
})

test('the first unlock moves an old password to the main process', async () => {
  await storeLegacyLock('1234')
  const setAppLockPassword = vi.fn(async () => ({ ok: true }) as const)
  const onUnlocked = vi.fn()
  stubBridge({ setAppLockPassword })
  render(<AppLockScreen mode="legacy" onUnlocked={onUnlocked} />)
  unlockWith('1234')
  await waitFor(() => expect(onUnlocked).toHaveBeenCalledOnce())
  expect(setAppLockPassword).toHaveBeenCalledWith('', '1234')
  expect(readLegacyLockRecord()).toBeNull()
})

test('an old record that another window has moved lets no password pass', async () => {
  const onUnlocked = vi.fn()
  stubBridge({ unlockAppLock: async () => false })
  render(<AppLockScreen mode="legacy" onUnlocked={onUnlocked} />)
  unlockWith('anything')
  expect(await screen.findByText('密码不正确')).toBeTruthy()
  expect(onUnlocked).not.toHaveBeenCalled()
})

function LockState() {
  return <output>{useFrameLock().lockState}</output>
}

test('a lock that arrives before the first answer is not undone by it', async () => {
  let answer = (_status: { enabled: boolean; locked: boolean; idleMinutes: number }) => {}
  const push = stubBridge({ getAppLockStatus: () => new Promise((resolve) => (answer = resolve)) })
  render(<LockState />)
  expect(screen.getByRole('status').textContent).toBe('pending')
  act(() => push.onAppLockChanged({ enabled: true, locked: true, idleMinutes: 0 }))
  await act(async () => answer({ enabled: true, locked: false, idleMinutes: 0 }))
  expect(screen.getByRole('status').textContent).toBe('locked-main')
})
