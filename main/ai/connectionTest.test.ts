// The test decides whether a key that the user has just pasted is kept.

import { EventEmitter } from 'node:events'
import { safeStorage } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { aiOperations } from '../../shared/ai/operations'
import { pause } from '../base/pause'
import { runTask } from '../base/tasks'
import * as egressApprover from '../privacy/egressApprover'
import { keyStorageOf, readAiSettings, readKey, setAiSettings } from './aiSettings'
import { checkAiKey, testAiConnection } from './connectionTest'
import { readEndpoint } from './endpoint'
import { allowCloud } from './testPrivacy'
import { fail, say, startModelService } from './testService'

beforeEach(() => {
  vi.spyOn(safeStorage, 'isEncryptionAvailable').mockReturnValue(false)
  return () => vi.restoreAllMocks()
})

test('a service that answers tells its model', async () => {
  const usage = { prompt_tokens: 1, completion_tokens: 1 }
  const { baseUrl, asked } = await startModelService([
    say('你好', { model: 'served', usage }),
    say('你好', { model: 'x' }),
  ])
  setAiSettings({ provider: 'custom', customBaseUrl: baseUrl, apiKey: 'k', model: 'm' })
  expect(await testAiConnection()).toEqual({
    ok: true,
    message: '连接正常',
    latencyMs: expect.any(Number),
    model: 'served',
  })
  expect(await testAiConnection()).toMatchObject({ model: 'm' })
  expect(asked[0]?.body).toMatchObject({ max_tokens: 8, messages: [{ role: 'user', content: '你好' }] })
})

test('only a service that refuses the key condemns it', async () => {
  expect(await testAiConnection()).toEqual({ ok: false, message: '尚未填写密钥', isKeyUnjudged: true })
  const { baseUrl } = await startModelService([fail(401), fail(403), fail(402, 'Insufficient Balance'), () => {}])
  setAiSettings({ provider: 'custom', customBaseUrl: baseUrl, apiKey: 'k', model: 'm' })
  const results = []
  for (let time = 0; time < 3; time++) results.push(await testAiConnection())
  results.push(await testAiConnection(undefined, { timeoutMs: 200 }))
  expect(results.map(({ isKeyUnjudged }) => isKeyUnjudged)).toEqual([false, true, true, true])
  expect(results[3]?.message).toContain('大的模型要先装进内存')
})

test('a slow answer from the cloud is no matter of the network', async () => {
  allowCloud()
  const { baseUrl } = await startModelService([() => {}], '127.0.0.2')
  setAiSettings({ provider: 'custom', customBaseUrl: baseUrl, apiKey: 'k', model: 'm' })
  expect(await testAiConnection(undefined, { timeoutMs: 200 })).toMatchObject({
    ok: false,
    message: expect.stringContaining('服务连得上'),
    isKeyUnjudged: true,
  })
})

test('a model on this machine that breaks down is no matter of the network', async () => {
  const { baseUrl } = await startModelService([(response) => response.destroy()])
  setAiSettings({ provider: 'custom', customBaseUrl: baseUrl, model: 'm' })
  expect(await testAiConnection()).toMatchObject({ message: expect.stringContaining('本机的模型服务中途断开了') })
})

test('a pasted key takes the place of the old one only when its service has taken it', async () => {
  const { baseUrl, asked } = await startModelService([fail(403), fail(401), fail(500), say('你好'), say('你好')])
  setAiSettings({ provider: 'custom', customBaseUrl: baseUrl, model: 'm', apiKey: '' })
  setAiSettings({ provider: 'deepseek', apiKey: 'sk-other' })
  const paste = async (apiKey: string, signal = new AbortController().signal) => {
    const result = await checkAiKey({ provider: 'custom', model: 'm', apiKey }, signal)
    return [result?.isStored, readKey({ ...readAiSettings(), provider: 'custom' })]
  }
  expect(await paste('k-first')).toEqual([true, 'k-first'])
  expect(await paste('k-refused')).toEqual([false, 'k-first'])
  expect(await paste('k-unjudged')).toEqual([false, 'k-first'])
  expect(await paste(' k-good\u200b')).toEqual([true, 'k-good'])
  // A newer one has stopped it.
  expect(await paste('k-late', AbortSignal.abort())).toEqual([undefined, 'k-good'])
  expect(asked[0]?.headers).toMatchObject({ authorization: 'Bearer k-first' })
  expect(readEndpoint()).toMatchObject({ provider: 'deepseek', apiKey: 'sk-other' })
})

test('a key that is still being tried does not come back after the user has cleared it', async () => {
  const window = Object.assign(new EventEmitter(), { id: 1, webContents: new EventEmitter() }) as never
  const { baseUrl } = await startModelService([
    (response, asked) => {
      setAiSettings({ provider: 'custom', apiKey: '' })
      return say('你好')(response, asked)
    },
  ])
  setAiSettings({ provider: 'custom', customBaseUrl: baseUrl, model: 'm', apiKey: 'k-old' })
  const input = { provider: 'custom', model: 'm', apiKey: 'k-new' } as const
  const check = runTask(aiOperations.checkAiKey, window, [input], ({ signal }) => checkAiKey(input, signal))
  expect(await check).toBeNull()
  expect(keyStorageOf('custom')).toBe('none')
})

test('the time limit stands still while the user reads the preview', async () => {
  const { baseUrl } = await startModelService([say('你好')], '127.0.0.2')
  setAiSettings({ provider: 'custom', customBaseUrl: baseUrl, apiKey: 'k', model: 'm' })
  allowCloud()
  vi.spyOn(egressApprover, 'approveEgress').mockImplementation(async () => {
    await pause(1500)
    return 'send'
  })
  const result = await testAiConnection(undefined, { timeoutMs: 1000 })
  expect(result).toMatchObject({ ok: true })
  expect(result.latencyMs).toBeLessThan(1000)
})
