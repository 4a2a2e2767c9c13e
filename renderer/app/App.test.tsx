import { act, fireEvent, render, screen } from '@testing-library/react'
import { HashRouter } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { App } from './App'
import { stubBridge } from './testBridge'

beforeEach(() => vi.stubGlobal('matchMedia', () => new EventTarget()))

const status = { enabled: true, locked: true, idleMinutes: 0 }

async function openWindow(isLocked: boolean) {
  const push = stubBridge({ getAppLockStatus: async () => ({ ...status, locked: isLocked }) })
  const { container } = render(
    <HashRouter>
      <App />
    </HashRouter>,
  )
  expect(container.innerHTML).toBe('')
  await act(async () => {})
  return { push, container }
}

test('a program that starts locked draws nothing of the frame, not even hidden, until the first unlock', async () => {
  const { push, container } = await openWindow(true)
  expect(container.textContent).toBe('Kestrane已锁定输入应用锁密码以继续解锁')
  act(() => push.onAppLockChanged({ ...status, locked: false }))
  expect(screen.getByRole('complementary', { name: '导航' })).toBeTruthy()
})

test('a full page storage leaves the window usable, and a choice that is not kept says so', async () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('The quota has been exceeded.', 'QuotaExceededError')
  })
  await openWindow(false)
  const complaints = () => screen.queryAllByText(/这个选择没有存下来/)
  expect(complaints()).toEqual([])
  fireEvent.click(screen.getByRole('button', { name: '常用网站' }))
  expect(screen.getByRole('link', { name: '中国裁判文书网' })).toBeTruthy()
  expect(complaints()).toHaveLength(1)
})
