// What the account tab promises: a sync that reached nothing never counts as done, and a recovery code is not lost by a
// stray key.

import { act, fireEvent, render, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import type { AccountDevice, AccountStatus, SyncResult } from '../../../../shared/account/account'
import type { Bridge } from '../../../../shared/operations'
import { useAppStore } from '../../../base/store'
import { stubBridge } from '../../testBridge'
import { AccountSyncSettings } from './AccountSyncSettings'
import { showRecoveryCode } from './recoveryCode'

const devices: AccountDevice[] = [
  { id: 'a', name: '书房', platform: 'mac', isCurrent: true, lastSeenAt: '2026-03-05T08:00:00.000Z' },
  { id: 'b', name: '办公室', platform: 'win', isCurrent: false, lastSeenAt: '2026-03-04T08:00:00.000Z' },
]
const signedIn: AccountStatus = {
  isSignedIn: true,
  syncEnabled: true,
  isSyncUnlocked: true,
  lastSyncedAt: '2026-03-05T08:00:00.000Z',
  mobileWebUrl: '',
}
const synced: SyncResult = {
  pushed: 0,
  pulled: 0,
  conflicts: [],
  failed: 0,
  unreadable: 0,
  pullFailure: null,
  hasOtherKey: false,
}

let status: AccountStatus
beforeEach(() => {
  status = signedIn
  showRecoveryCode(null)
})

async function show(answers: Partial<Bridge>) {
  stubBridge({ getAccountStatus: async () => status, listAccountDevices: async () => devices, ...answers })
  const page = render(<AccountSyncSettings />)
  await act(async () => {})
  return page
}
const button = (name: string) => screen.getByRole('button', { name })
const press = (name: string) => act(async () => fireEvent.click(button(name)))
const type = (label: string, value: string) => fireEvent.change(screen.getByLabelText(label), { target: { value } })
const isDisabled = (name: string) => button(name).ariaDisabled === 'true'
const lastToast = () => useAppStore.getState().toasts.at(-1)?.message

test('a code is sent to a mobile number only, once a minute, and signs in with six characters', async () => {
  vi.useFakeTimers()
  status = { ...signedIn, isSignedIn: false }
  const requestAccountOtp = vi.fn(async () => {})
  const accountLogin = vi.fn(async () => {
    status = signedIn
  })
  await show({ requestAccountOtp, accountLogin })
  for (const phone of ['', '12800138000', '1380013800', '138 0013 8000']) {
    type('手机号', phone)
    expect(isDisabled('获取验证码'), phone).toBe(true)
  }
  type('手机号', ' 13800138000 ')
  requestAccountOtp.mockRejectedValueOnce(new Error('今天的验证码已经发完。'))
  await press('获取验证码')
  expect(lastToast()).toBe('今天的验证码已经发完。')
  expect(screen.queryByLabelText('验证码')).toBeNull()
  await press('获取验证码')
  expect(requestAccountOtp).toHaveBeenLastCalledWith('13800138000')
  expect(isDisabled('60s 后可重发')).toBe(true)
  for (let second = 0; second < 60; second++) await act(() => vi.advanceTimersByTimeAsync(1000))
  expect(isDisabled('获取验证码')).toBe(false)
  type('验证码', '12345')
  expect(isDisabled('登录')).toBe(true)
  type('验证码', ' 123456 ')
  await press('登录')
  expect(accountLogin).toHaveBeenCalledExactlyOnceWith('13800138000', '123456')
  expect(screen.getByRole('heading', { name: '设备（2/3）' })).toBeTruthy()
  expect(screen.queryByRole('button', { name: '把 书房 踢下线' })).toBeNull()
  expect(button('把 办公室 踢下线')).toBeTruthy()
})

test('a recovery code stays until the user has noted it or puts it off', async () => {
  status = { ...signedIn, syncEnabled: false }
  const prepareSync = vi.fn(async () => 'KESTRANE-AAAA-BBBB-CCCC-DDDD-EEEE')
  const confirmSyncEnabled = vi.fn(async () => {})
  const page = await show({ findSharedSyncKey: async () => false, prepareSync, confirmSyncEnabled })
  await press('开启同步')
  type('同步口令（至少 8 位）', '1234567')
  type('再输一次', '1234567')
  expect(screen.getByText('这把口令锁着你的数据，太短等于没锁。')).toBeTruthy()
  expect(isDisabled('继续')).toBe(true)
  type('同步口令（至少 8 位）', '12345678')
  expect(screen.getByText('两次输入不一样。')).toBeTruthy()
  type('再输一次', '12345678')
  await press('继续')
  expect(prepareSync).toHaveBeenCalledExactlyOnceWith('12345678')

  const dialog = screen.getByRole('dialog')
  fireEvent.keyDown(dialog, { key: 'Escape' })
  fireEvent.click(dialog.parentElement as HTMLElement)
  page.unmount()
  await show({ confirmSyncEnabled })
  expect(screen.getByText('KESTRANE-AAAA-BBBB-CCCC-DDDD-EEEE')).toBeTruthy()
  expect(isDisabled('已抄好，开启同步')).toBe(true)
  fireEvent.click(screen.getByRole('checkbox'))
  await press('已抄好，开启同步')
  expect(confirmSyncEnabled).toHaveBeenCalledExactlyOnceWith('KESTRANE-AAAA-BBBB-CCCC-DDDD-EEEE')
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('a sync that left something behind says what, and never that it is done', async () => {
  const syncNow = vi.fn(async () => synced)
  await show({ syncNow, findSharedSyncKey: async () => true })
  await press('立即同步')
  expect(lastToast()).toBe('已同步')
  const cases: { result: Partial<SyncResult>; text: RegExp }[] = [
    {
      result: { pullFailure: '连不上服务。', failed: 2 },
      text: /^这次没有同步。有 2 条笔记的改动还没有传上去/,
    },
    { result: { pullFailure: '连不上服务。', pushed: 1 }, text: /^云端的改动没有取回来。/ },
    { result: { unreadable: 3 }, text: /^云端有 3 条笔记用这台电脑的钥匙打不开/ },
    { result: { hasOtherKey: true }, text: /^云端的笔记换了一把钥匙/ },
  ]
  useAppStore.setState({ toasts: [] })
  for (const { result, text } of cases) {
    syncNow.mockResolvedValueOnce({ ...synced, ...result })
    await press('立即同步')
    expect(screen.getByRole('status').textContent).toMatch(text)
  }
  // Also for who finds himself signed out afterwards.
  expect(useAppStore.getState().toasts.map(({ message }) => message)).toEqual(['连不上服务。', '连不上服务。'])
  await press('输入恢复码')
  expect(screen.getByRole('dialog', { name: '输入恢复码' })).toBeTruthy()
})

test('what a sync has left behind is still told after a lock that came meanwhile', async () => {
  const getAccountStatus = vi.fn(async () => signedIn)
  await show({ getAccountStatus, syncNow: async () => ({ ...synced, failed: 2 }) })
  getAccountStatus.mockRejectedValue(new Error('Kestrane已锁定，请先解锁'))
  await press('立即同步')
  expect(screen.getByRole('status').textContent).toMatch(/^有 2 条笔记的改动还没有传上去/)
})

test('after a start the sync password is asked for, and a wrong one can be mended', async () => {
  status = { ...signedIn, isSyncUnlocked: false }
  const unlockSync = vi.fn(async () => {})
  const syncNow = vi.fn(async () => synced)
  await show({ unlockSync, syncNow })
  await press('立即同步')
  type('同步口令', 'wrong')
  unlockSync.mockRejectedValueOnce(new Error('口令不对'))
  await press('解锁并同步')
  expect(screen.getByLabelText('同步口令')).toHaveProperty('value', 'wrong')
  await press('用恢复码')
  type('恢复码', 'abcd')
  await press('解锁并同步')
  expect(unlockSync).toHaveBeenLastCalledWith({ recoveryCode: 'abcd' })
  expect(syncNow).toHaveBeenCalledOnce()
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('two texts that differ in no word show what is crossed out or coloured', async () => {
  const at = '2026-03-05T08:00:00.000Z'
  const texts = { localContent: '借款合同\n~~本金五万元~~', remoteContent: '借款合同\n本金五万元' }
  const titles = { objectId: 'a', localTitle: '借款', remoteTitle: '借款', localUpdatedAt: at, remoteUpdatedAt: at }
  const conflicts = [{ kind: 'note' as const, hasSharedVersion: true, ...texts, ...titles }]
  await show({ syncNow: async () => ({ ...synced, conflicts }) })
  await press('立即同步')
  expect(screen.getAllByText('本金五万元').map(({ tagName }) => tagName)).toEqual(['S', 'P'])
  expect(screen.queryByText('借款合同')).toBeNull()
})

test('a conflict leaves the list when it is settled, and stays when that failed', async () => {
  const times = { localUpdatedAt: '2026-03-05T08:00:00.000Z', remoteUpdatedAt: '2026-03-05T09:00:00.000Z' }
  const texts = { localContent: '应当**返还**两个月押金', remoteContent: '应当返还三个月押金' }
  const conflicts = [
    { objectId: 'a', localTitle: '押金', remoteTitle: '押金' },
    { objectId: 'b', localTitle: '', remoteTitle: '定金' },
  ].map((titles) => ({ kind: 'note' as const, hasSharedVersion: true, ...texts, ...times, ...titles }))
  const resolveSyncConflict = vi.fn(async () => {})
  await show({ syncNow: async () => ({ ...synced, conflicts }), resolveSyncConflict })
  await press('立即同步')
  expect(screen.getByText(/有 2 条笔记/)).toBeTruthy()
  expect(screen.getByText(/云端标题是「定金」/)).toBeTruthy()
  const [local, remote] = screen.getAllByRole('heading', { name: /^(本机|云端)$/ })
  expect([local?.nextSibling?.textContent, remote?.nextSibling?.textContent]).toEqual([
    '应当返还两个月押金',
    '应当返还三个月押金',
  ])
  resolveSyncConflict.mockRejectedValueOnce(new Error('云端那份又更新了'))
  const choose = (name: string) =>
    act(async () => fireEvent.click(screen.getAllByRole('button', { name })[0] as HTMLElement))
  await choose('两份都留')
  expect(screen.getByRole('heading', { name: '押金' })).toBeTruthy()
  await choose('两份都留')
  expect(resolveSyncConflict).toHaveBeenLastCalledWith('a', 'keepBoth')
  expect(screen.queryByRole('heading', { name: '押金' })).toBeNull()
  expect(screen.getByRole('heading', { name: '无标题笔记' })).toBeTruthy()
})
