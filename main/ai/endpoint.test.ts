// Which service is asked, with which key.

import fs from 'node:fs'
import path from 'node:path'
import { app, safeStorage } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import type { AiSettingsInput } from '../../shared/ai/settings'
import { getPreferences, setPreferences } from '../base/preferences'
import { makeTestFolder } from '../base/testFolder'
import { getAiSettings, readAiSettings, setAiSettings } from './aiSettings'
import { readEndpoint, requireEndpoint } from './endpoint'
import { gatewayBaseUrl } from './gateway'

let file: string

beforeEach(() => {
  const folder = makeTestFolder()
  app.setPath('userData', folder)
  file = path.join(folder, 'ai-settings.json')
  vi.stubEnv('KESTRANE_AI_GATEWAY', ' ')
  vi.spyOn(safeStorage, 'isEncryptionAvailable').mockReturnValue(true)
  vi.spyOn(safeStorage, 'encryptString').mockImplementation((text) => Buffer.from(`secret ${text}`))
  vi.spyOn(safeStorage, 'decryptString').mockImplementation((bytes) => bytes.toString().replace('secret ', ''))
  return () => {
    vi.unstubAllEnvs()
    vi.restoreAllMocks()
  }
})

const stored = [
  { file: undefined, provider: 'qwen', model: 'qwen-plus' },
  { file: { provider: 'deepseek', model: 'deepseek-reasoner' }, provider: 'deepseek', model: 'deepseek-flash' },
  { file: { provider: 'deepseek' }, provider: 'deepseek', model: '' },
  {
    file: { provider: 'openrouter', model: 'deepseek/deepseek-chat' },
    provider: 'openrouter',
    model: 'deepseek/deepseek-chat',
  },
  { file: { provider: 'gone', model: '' }, provider: 'qwen', model: 'qwen-plus' },
  { file: [1], provider: 'qwen', model: 'qwen-plus' },
]
for (const { file: content, ...settings } of stored) {
  test(`a file with ${JSON.stringify(content)} is read`, () => {
    if (content) fs.writeFileSync(file, JSON.stringify(content))
    expect(getAiSettings()).toMatchObject(settings)
  })
}

test('a change of service takes its first model and keeps every key', () => {
  const steps: [AiSettingsInput, object][] = [
    [
      { provider: 'deepseek', model: ' deepseek-v4-pro ', apiKey: 'sk-d' },
      { model: 'deepseek-v4-pro', hasApiKey: true },
    ],
    [{ provider: 'openrouter' }, { model: 'deepseek/deepseek-v4.1-flash', hasApiKey: false }],
    [
      { provider: 'custom', customBaseUrl: 'http://a.cn/v1/Chat/Completions/' },
      { model: '', customBaseUrl: 'http://a.cn/v1' },
    ],
    [{ provider: 'deepseek' }, { model: 'deepseek-flash', hasApiKey: true, keyStorage: 'encrypted' }],
    [{ apiKey: '  ' }, { hasApiKey: false, keyStorage: 'none' }],
    // Nobody can suggest a model for the user's own service: it keeps the one that he has typed.
    [{ provider: 'custom', model: 'office-model' }, { model: 'office-model' }],
    [{ provider: 'qwen' }, { model: 'qwen-plus' }],
    [{ provider: 'custom' }, { model: 'office-model' }],
  ]
  for (const [input, view] of steps) expect(setAiSettings(input)).toMatchObject(view)
})

test('key and consent are those of one host', () => {
  setAiSettings({ provider: 'custom', customBaseUrl: 'https://a.cn/v1', apiKey: 'sk-a' })
  setAiSettings({ provider: 'deepseek', apiKey: 'sk-d' })
  setPreferences({ aiCloudConsent: { custom: true, deepseek: true } })
  const trusted = () => [Object.keys(readAiSettings().keys), Object.keys(getPreferences().aiCloudConsent)]
  setAiSettings({ customBaseUrl: 'https://a.cn/v2' })
  expect(trusted()).toEqual([
    ['custom', 'deepseek'],
    ['custom', 'deepseek'],
  ])
  // The same host, but anybody on the way can read along.
  setAiSettings({ customBaseUrl: 'http://a.cn/v2' })
  expect(trusted()).toEqual([['custom', 'deepseek'], ['deepseek']])
  setAiSettings({ customBaseUrl: 'https://b.cn/v1' })
  expect(trusted()).toEqual([['deepseek'], ['deepseek']])
  // A key that comes with its address is that address's own, and one that was there before any address goes to the first.
  setAiSettings({ provider: 'custom', customBaseUrl: '', apiKey: 'sk-c' })
  expect(setAiSettings({ customBaseUrl: 'https://c.cn/v1' }).hasApiKey).toBe(true)
})

test('a key loses what nobody sees, and never stands in the file', () => {
  setAiSettings({ apiKey: '\u200bsk- 1\n2\ufeff' })
  expect(readEndpoint().apiKey).toBe('sk-12')
  expect(fs.readFileSync(file, 'utf8')).not.toContain('sk-')
})

test('without a secret store a key lives in memory, until an encrypted one takes its place', () => {
  setAiSettings({ apiKey: 'sk-old' })
  vi.mocked(safeStorage.isEncryptionAvailable).mockReturnValue(false)
  expect(setAiSettings({ apiKey: 'sk-memory' }).keyStorage).toBe('session')
  expect(JSON.parse(fs.readFileSync(file, 'utf8')).keys).toEqual({})
  expect(readEndpoint().apiKey).toBe('sk-memory')
  vi.mocked(safeStorage.isEncryptionAvailable).mockReturnValue(true)
  expect(setAiSettings({ apiKey: 'sk-new' }).keyStorage).toBe('encrypted')
  expect(readEndpoint().apiKey).toBe('sk-new')
})

test('a file that cannot be read fails the save, and no key is lost', () => {
  fs.mkdirSync(file)
  expect(getAiSettings().provider).toBe('qwen')
  expect(() => setAiSettings({ apiKey: 'sk-1' })).toThrow()
})

test('what is missing is said, the first thing first', () => {
  const refusal = (input: AiSettingsInput) => {
    setAiSettings(input)
    try {
      return requireEndpoint()
    } catch (error) {
      return (error as Error).message
    }
  }
  expect(refusal({ provider: 'custom' })).toBe('请先在设置的「AI 助手」里填写服务地址')
  for (const customBaseUrl of ['https://10.cn/v1', 'http://8.8.8.8:9/v1']) {
    expect(refusal({ customBaseUrl })).toBe('请先在设置的「AI 助手」里填写密钥')
  }
  for (const host of ['192.168.1.20:8000', 'gpu-server', 'llm.local:9', '[::1]', '127.0.0.1:9']) {
    expect(refusal({ customBaseUrl: `http://${host}/v1` })).toBe('请先在设置的「AI 助手」中填写模型名称')
  }
  setPreferences({ aiLocalOnly: true })
  expect(refusal({ model: 'm' })).toEqual({
    baseUrl: 'http://127.0.0.1:9/v1',
    apiKey: '',
    model: 'm',
    provider: 'custom',
    sendFeature: false,
  })
  expect(refusal({ customBaseUrl: 'http://127.0.0.1@a.cn/v1' })).toContain('已开启「仅本地模型」')
  for (const customBaseUrl of ['127.0.0.1:8080/v1', 'localhost:8080/v1', 'http：//a.cn/v1']) {
    expect(refusal({ customBaseUrl })).toContain(`服务地址「${customBaseUrl}」不完整`)
  }
})

test('where the maker has a gateway, it is the first choice', () => {
  vi.stubEnv('KESTRANE_AI_GATEWAY', ' https://ai.example// ')
  expect(gatewayBaseUrl()).toBe('https://ai.example')
  expect(getAiSettings()).toMatchObject({ provider: 'kestrane', model: '', gatewayAvailable: true })
  expect(readEndpoint()).toMatchObject({ baseUrl: 'https://ai.example', model: 'auto', sendFeature: true })
})

test('a model that the local service only passes on is not asked', () => {
  setAiSettings({ provider: 'ollama', model: 'large:120b-cloud' })
  expect(requireEndpoint).toThrow('不在本机运行')
  setAiSettings({ model: 'qwen2.5:7b' })
  expect(requireEndpoint()).toMatchObject({ model: 'qwen2.5:7b' })
})
