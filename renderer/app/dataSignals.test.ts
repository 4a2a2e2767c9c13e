import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { useAppStore } from '../base/store'
import { useDataSignals } from './dataSignals'
import { stubBridge } from './testBridge'

test('many changes are one reading, and so are a return to the window and a new day', () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 4, 23, 50) })
  const push = stubBridge({})
  renderHook(useDataSignals)
  const readings = () => useAppStore.getState().dataVersion
  for (let change = 0; change < 100; change++) {
    push.onDataChanged()
    vi.advanceTimersByTime(20)
  }
  expect(readings()).toBe(0)
  vi.advanceTimersByTime(250)
  expect(readings()).toBe(1)

  window.dispatchEvent(new Event('focus'))
  vi.advanceTimersByTime(5 * 60_000)
  expect(readings()).toBe(2)
  vi.advanceTimersByTime(60 * 60_000)
  expect(readings()).toBe(3)
})
