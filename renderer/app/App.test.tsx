import { act, render, screen } from '@testing-library/react'
import { HashRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import { App } from './App'
import { stubBridge } from './testBridge'

test('a program that starts locked draws nothing of the frame, not even hidden, until the first unlock', async () => {
  vi.stubGlobal('matchMedia', () => new EventTarget())
  const lock = { enabled: true, locked: true, idleMinutes: 0 }
  const push = stubBridge({ getAppLockStatus: async () => lock })
  const { container } = render(
    <HashRouter>
      <App />
    </HashRouter>,
  )
  expect(container.innerHTML).toBe('')
  await act(async () => {})
  expect(container.textContent).toBe('Kestrane已锁定输入应用锁密码以继续解锁')
  act(() => push.onAppLockChanged({ ...lock, locked: false }))
  expect(screen.getByRole('complementary', { name: '导航' })).toBeTruthy()
})
