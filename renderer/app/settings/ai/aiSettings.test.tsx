// A key that a vendor shows only once: the settings must neither lose a good one nor keep one that is refused.

import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { AiProvider } from '../../../../shared/ai/providers'
import type { AiSettingsInput, AiSettingsView, AiUsage, ConnectionTestResult } from '../../../../shared/ai/settings'
import type { Preferences } from '../../../../shared/app/app'
import { useAppStore } from '../../../base/store'
import { stubBridge } from '../../testBridge'
import { AiSettingsCards } from './AiSettingsCards'
import { formatTokenCount } from './AiUsageStats'

/** The main process: one key for each service, and tests that end when the test case says so. */
async function openCards(start: Partial<AiSettingsView> = {}) {
  const keys: Partial<Record<AiProvider, string>> = {}
  let settings = { provider: 'qwen' as AiProvider, model: 'qwen-plus', customBaseUrl: '', ...start }
  const view = (): AiSettingsView => ({
    keyStorage: keys[settings.provider] ? 'encrypted' : 'none',
    gatewayAvailable: false,
    ...start,
    ...settings,
    hasApiKey: Boolean(keys[settings.provider]),
  })
  const tests: ((result: ConnectionTestResult) => void)[] = []
  const setAiSettings = vi.fn(async ({ apiKey, ...input }: AiSettingsInput) => {
    settings = { ...settings, ...JSON.parse(JSON.stringify(input)) }
    if (apiKey !== undefined) keys[settings.provider] = apiKey
    return view()
  })
  stubBridge({
    getAiSettings: async () => view(),
    setAiSettings,
    getAiUsage: async () => ({ requests: 0 }) as AiUsage,
    testAiConnection: () => new Promise((resolve) => tests.push(resolve)),
  })
  render(<AiSettingsCards preferences={null} onChange={async () => {}} />)
  await act(async () => {})
  const endTest = (result: ConnectionTestResult, index = tests.length - 1) => act(async () => tests[index]?.(result))
  const toasts = () => useAppStore.getState().toasts.map(({ message }) => message)
  return { keys, setAiSettings, tests, endTest, toasts }
}

const keyField = () => screen.getByLabelText(/^密钥/) as HTMLInputElement
const type = (text: string) => fireEvent.change(keyField(), { target: { value: text } })
const leave = () => act(async () => fireEvent.blur(keyField()))
const choose = (name: RegExp) => act(async () => fireEvent.click(screen.getByRole('radio', { name })))

test('a pasted key is tried by itself, and one that works stays', async () => {
  const { keys, tests, endTest, toasts } = await openCards()
  vi.useFakeTimers()
  type('sk-345678901234')
  await act(() => vi.advanceTimersByTimeAsync(2000))
  expect(tests).toHaveLength(0)
  type('sk-3456789012345')
  await act(() => vi.advanceTimersByTimeAsync(900))
  vi.useRealTimers()
  expect([keyField().value, keys.qwen]).toEqual(['', 'sk-3456789012345'])
  await leave()
  expect(tests).toHaveLength(1)
  await endTest({ ok: true, message: '连接正常', model: 'qwen-plus', latencyMs: 412 })
  expect(screen.getByText('连接正常 · qwen-plus（412ms）')).toBeTruthy()
  expect(toasts()).toEqual(['密钥可用，已加密保存在本机'])
})

const failures = [
  { why: 'refused', isKeyUnjudged: false, left: '', said: '密钥不可用，已清空：不行' },
  { why: 'no balance, no network', isKeyUnjudged: true, left: 'sk-1', said: '不行' },
]
for (const { why, isKeyUnjudged, left, said } of failures) {
  test(`after a failed test only a refused key goes: ${why}`, async () => {
    const { keys, endTest, toasts } = await openCards()
    type('sk-1')
    await leave()
    await endTest({ ok: false, message: '不行', isKeyUnjudged })
    expect([keys.qwen, toasts()]).toEqual([left, [said]])
  })
}

test('a check whose service or key is no longer the current one says and changes nothing', async () => {
  const { keys, endTest, toasts } = await openCards()
  const refused = { ok: false, message: '不行', isKeyUnjudged: false }
  type('sk-wrong')
  await leave()
  await choose(/DeepSeek/)
  keys.deepseek = 'sk-good'
  await endTest(refused)
  await choose(/通义千问/)
  type('sk-old')
  await leave()
  type('sk-new')
  await leave()
  await endTest(refused, 1)
  expect([keys, toasts()]).toEqual([{ qwen: 'sk-new', deepseek: 'sk-good' }, []])
  expect(screen.queryByText('不行')).toBeNull()
})

test('a key that could not be stored is still in its field', async () => {
  const { setAiSettings, toasts } = await openCards()
  setAiSettings.mockRejectedValueOnce(new Error('磁盘已满'))
  type('sk-1')
  await leave()
  expect([keyField().value, toasts()]).toEqual(['sk-1', ['磁盘已满']])
})

test('the chosen card takes its first model again', async () => {
  const { setAiSettings } = await openCards({ model: 'qwen-max' })
  await choose(/通义千问/)
  expect(setAiSettings.mock.lastCall).toEqual([{ provider: 'qwen', model: 'qwen-plus' }])
})

test('with a service abroad nobody is told that the material stays', async () => {
  const onChange = vi.fn(async () => {})
  const preferences = { aiDefaultTier: 'deep', aiOverseasDisabled: false, aiLocalOnly: false } as Preferences
  for (const [provider, told] of [
    ['qwen', '深度档已停用，材料不会出境；默认档位改回快答'],
    ['openrouter', '深度档已停用；默认档位改回快答'],
  ] as const) {
    stubBridge({ getAiSettings: async () => ({ provider, model: '' }) as AiSettingsView })
    const { unmount } = render(<AiSettingsCards preferences={preferences} onChange={onChange} />)
    await act(async () => {})
    await act(async () => fireEvent.click(screen.getByRole('checkbox')))
    expect(useAppStore.getState().toasts.at(-1)?.message).toBe(told)
    unmount()
  }
  expect(onChange).toHaveBeenCalledWith({ aiOverseasDisabled: true, aiDefaultTier: 'fast' })
})

test('token counts are short', () => {
  expect([999, 1234, 1_234_567].map(formatTokenCount)).toEqual(['999', '1.2k', '1.23M'])
})
