// A key that a vendor shows only once: the settings must neither lose a good one nor keep one that is refused.

import { act, fireEvent, render, renderHook, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { AiProvider } from '../../../../shared/ai/providers'
import type {
  AiSettingsInput,
  AiSettingsView,
  AiUsage,
  ConnectionTestResult,
  KeyCheckResult,
  KeyInput,
} from '../../../../shared/ai/settings'
import type { Preferences } from '../../../../shared/app/app'
import { useAnswerTier } from '../../../ai/useAnswerTier'
import { useAppStore } from '../../../base/store'
import { ConfirmDialogHost } from '../../../ui/ConfirmDialog'
import { stubBridge } from '../../testBridge'
import { AiSettingsCards } from './AiSettingsCards'
import { AiUsageStats, formatTokenCount } from './AiUsageStats'

/** The main process: one key for each service, and tests that end when the test case says so. */
async function openCards(start: Partial<AiSettingsView> = {}, keys: Partial<Record<AiProvider, string>> = {}) {
  let settings = { provider: 'qwen' as AiProvider, model: 'qwen-plus', customBaseUrl: '', ...start }
  const keyStorageOf = (provider: AiProvider) => (keys[provider] ? 'encrypted' : 'none')
  const view = (): AiSettingsView => ({
    keyStorage: keyStorageOf(settings.provider),
    gatewayAvailable: false,
    ...start,
    ...settings,
    hasApiKey: Boolean(keys[settings.provider]),
  })
  const tests: ((result: ConnectionTestResult) => void)[] = []
  const runTest = () => new Promise<ConnectionTestResult>((resolve) => tests.push(resolve))
  const setAiSettings = vi.fn(async ({ apiKey, ...input }: AiSettingsInput) => {
    settings = { ...settings, ...JSON.parse(JSON.stringify(input)) }
    if (apiKey !== undefined) keys[settings.provider] = apiKey
    return view()
  })
  const checkAiKey = vi.fn(async ({ provider, apiKey }: KeyInput): Promise<KeyCheckResult> => {
    const result = await runTest()
    const isStored = result.ok || (result.isKeyUnjudged === true && !keys[provider])
    if (isStored) keys[provider] = apiKey
    return { ...result, isStored, keyStorage: keyStorageOf(provider) }
  })
  const testAiConnection = vi.fn(runTest)
  stubBridge({
    getAiSettings: async () => view(),
    setAiSettings,
    checkAiKey,
    getAiUsage: async () => ({ requests: 0 }) as AiUsage,
    testAiConnection,
  })
  render(
    <>
      <AiSettingsCards preferences={null} onChange={async () => {}} />
      <ConfirmDialogHost />
    </>,
  )
  await act(async () => {})
  const endTest = (result: ConnectionTestResult, index = tests.length - 1) => act(async () => tests[index]?.(result))
  const toasts = () => useAppStore.getState().toasts.map(({ message }) => message)
  /** Another window has chosen another service. */
  const switchElsewhere = (provider: AiProvider) =>
    act(async () => {
      settings = { ...settings, provider }
      useAppStore.getState().markDataChanged()
    })
  return { keys, setAiSettings, checkAiKey, testAiConnection, tests, endTest, toasts, switchElsewhere }
}

const keyField = () => screen.getByLabelText(/^密钥/) as HTMLInputElement
const type = (text: string, field = keyField()) => fireEvent.change(field, { target: { value: text } })
const leave = (field = keyField()) => act(async () => fireEvent.blur(field))
const choose = (name: RegExp) => act(async () => fireEvent.click(screen.getByRole('radio', { name })))
const press = (name: string) => act(async () => fireEvent.click(screen.getByRole('button', { name })))

test('a pasted key is tried by itself, and one that works stays', async () => {
  const { keys, tests, endTest, toasts } = await openCards()
  vi.useFakeTimers()
  type('sk-345678901234')
  await act(() => vi.advanceTimersByTimeAsync(2000))
  expect(tests).toHaveLength(0)
  type('sk-3456789012345')
  await act(() => vi.advanceTimersByTimeAsync(900))
  vi.useRealTimers()
  expect(keyField().value).toBe('')
  await leave()
  expect(tests).toHaveLength(1)
  await endTest({ ok: true, message: '连接正常', model: 'qwen-plus', latencyMs: 412 })
  expect(screen.getByText('连接正常 · qwen-plus（412ms）')).toBeTruthy()
  expect(screen.getByLabelText('密钥（已保存）')).toBeTruthy()
  expect([keys.qwen, toasts()]).toEqual(['sk-3456789012345', ['密钥可用，已加密保存在本机']])
})

const failures = [
  { why: 'refused', isKeyUnjudged: false, old: undefined, left: undefined, said: ['密钥不可用，已清空：不行'] },
  { why: 'refused', isKeyUnjudged: false, old: 'sk-0', left: 'sk-0', said: ['新密钥不可用，原来的密钥还在用：不行'] },
  { why: 'no balance, no network', isKeyUnjudged: true, old: undefined, left: 'sk-1', said: ['不行'] },
]
for (const { why, isKeyUnjudged, old, left, said } of failures) {
  test(`after a failed test with ${old ? 'an old' : 'no old'} key: ${why}`, async () => {
    const { keys, endTest, toasts } = await openCards({}, { qwen: old })
    type('sk-1')
    await leave()
    await endTest({ ok: false, message: '不行', isKeyUnjudged })
    expect([keys.qwen, toasts()]).toEqual([left, said])
  })
}

test("whether a key that nobody could judge replaces the old one is the user's decision", async () => {
  const { keys, endTest } = await openCards({}, { qwen: 'sk-0' })
  for (const [answer, left] of [
    ['取消', 'sk-0'],
    ['确认', 'sk-1'],
  ] as const) {
    type('sk-1')
    await leave()
    await endTest({ ok: false, message: '连接超时', isKeyUnjudged: true })
    await press(answer)
    expect(keys.qwen).toBe(left)
  }
})

test('a key goes to the service that is shown, whatever another window has chosen meanwhile', async () => {
  const { keys, setAiSettings, checkAiKey, endTest, switchElsewhere } = await openCards({}, { deepseek: 'sk-d' })
  type('sk-for-qwen')
  await switchElsewhere('deepseek')
  expect(screen.getByText(/另一个窗口改用了「DeepSeek」/)).toBeTruthy()
  await leave()
  expect(checkAiKey.mock.calls).toEqual([[{ provider: 'qwen', model: 'qwen-plus', apiKey: 'sk-for-qwen' }]])
  await endTest({ ok: true, message: '连接正常' })
  expect(setAiSettings.mock.lastCall).toEqual([{ provider: 'qwen', model: 'qwen-plus' }])
  await switchElsewhere('deepseek')
  await press('清除')
  expect(keys).toEqual({ qwen: '', deepseek: 'sk-d' })
})

test('a service that was chosen while a key was tried stays chosen', async () => {
  const { keys, setAiSettings, endTest } = await openCards()
  type('sk-1')
  await leave()
  await choose(/DeepSeek/)
  await endTest({ ok: true, message: '连接正常' })
  expect(keys).toEqual({ qwen: 'sk-1' })
  expect(setAiSettings.mock.lastCall).toMatchObject([{ provider: 'deepseek' }])
  expect(screen.queryByText(/^连接正常/)).toBeNull()
})

test('an address is stored when its field is left, once it is one, and never takes the key along unasked', async () => {
  const customBaseUrl = 'https://a.cn/v1'
  const { setAiSettings, toasts } = await openCards({ provider: 'custom', customBaseUrl }, { custom: 'sk-0' })
  const field = () => screen.getByLabelText(/^服务地址/) as HTMLInputElement
  await leave(field())
  type('127.0.0.1:8080/v1', field())
  await leave(field())
  expect(toasts()).toEqual([expect.stringContaining('要以 http:// 或 https:// 开头')])
  type('https://b.cn/v1', field())
  await leave(field())
  await press('取消')
  expect([field().value, setAiSettings.mock.calls]).toEqual([customBaseUrl, []])
  type('https://a.cn/v2', field())
  await act(async () => fireEvent.keyDown(field(), { key: 'Enter' }))
  expect(setAiSettings.mock.calls).toEqual([[{ customBaseUrl: 'https://a.cn/v2' }]])
})

test('a model that was just typed is tried once', async () => {
  const { testAiConnection } = await openCards({ provider: 'custom', model: '' }, { custom: 'sk-0' })
  const field = screen.getByLabelText('使用模型') as HTMLInputElement
  type('m', field)
  await act(async () => {
    fireEvent.blur(field)
    fireEvent.click(screen.getByRole('button', { name: '重新检测' }))
  })
  expect(testAiConnection).toHaveBeenCalledOnce()
})

test('a key that could not be stored is still in its field', async () => {
  const { checkAiKey, toasts } = await openCards()
  checkAiKey.mockRejectedValueOnce(new Error('磁盘已满'))
  type('sk-1')
  await leave()
  expect([keyField().value, toasts()]).toEqual(['sk-1', ['磁盘已满']])
})

test('the chosen card takes its first model again', async () => {
  const { setAiSettings } = await openCards({ model: 'qwen-max' })
  await choose(/通义千问/)
  expect(setAiSettings.mock.lastCall).toEqual([{ provider: 'qwen', model: 'qwen-plus' }])
})

test('with a service abroad, or at an unknown place, nobody is told that the material stays', async () => {
  const onChange = vi.fn(async () => {})
  const preferences = { aiDefaultTier: 'deep', aiOverseasDisabled: false, aiLocalOnly: false } as Preferences
  for (const [provider, told] of [
    ['qwen', '深度档已停用，材料不会出境；默认档位改回快答'],
    ['openrouter', '深度档已停用；默认档位改回快答'],
    ['custom', '深度档已停用；默认档位改回快答'],
  ] as const) {
    stubBridge({
      getAiSettings: async () =>
        ({ provider, model: '', customBaseUrl: 'https://api.example.com/v1' }) as AiSettingsView,
    })
    const { unmount } = render(<AiSettingsCards preferences={preferences} onChange={onChange} />)
    await act(async () => {})
    await act(async () => fireEvent.click(screen.getByRole('checkbox')))
    expect(useAppStore.getState().toasts.at(-1)?.message).toBe(told)
    unmount()
  }
  expect(onChange).toHaveBeenCalledWith({ aiOverseasDisabled: true, aiDefaultTier: 'fast' })
})

test('a new default tier holds also where another one had been chosen', async () => {
  const preferences = { aiDefaultTier: 'fast', aiOverseasDisabled: false, aiLocalOnly: false } as Preferences
  stubBridge({
    getAiSettings: async () => ({ provider: 'kestrane', model: '', customBaseUrl: '' }) as AiSettingsView,
    getPreferences: async () => preferences,
  })
  const onChange = async (changes: Partial<Preferences>) => void Object.assign(preferences, changes)
  const { result } = renderHook(() => useAnswerTier('qa'))
  await act(async () => result.current.setTier('long'))
  render(<AiSettingsCards preferences={preferences} onChange={onChange} />)
  await act(async () => {})
  await act(async () => fireEvent.click(screen.getByRole('radio', { name: '深度' })))
  const { result: next } = renderHook(() => useAnswerTier('qa'))
  await act(async () => {})
  expect(next.current.tier).toBe('deep')
})

test('token counts are short', () => {
  expect([999, 1234, 1_234_567].map(formatTokenCount)).toEqual(['999', '1.2k', '1.23M'])
})

test('the steps towards a key bear the time on the user’s own clock', async () => {
  vi.stubEnv('TZ', 'Asia/Shanghai')
  localStorage.setItem('kestrane-byok-funnel', JSON.stringify({ panel: '2026-03-04T23:30:00.000Z' }))
  stubBridge({ getAiUsage: async () => ({ requests: 1 }) as AiUsage })
  render(<AiUsageStats />)
  await screen.findByText(/面板 03-05 07:30 · 向导 —/)
  vi.unstubAllEnvs()
})
