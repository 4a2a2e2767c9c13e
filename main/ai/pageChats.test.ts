// A chat that a page has started, from its first refusal to its last word.

import { dialog, safeStorage } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import type { AiStreamEvent } from '../../shared/ai/pageChats'
import { setPreferences } from '../base/preferences'
import type { Task } from '../base/serve'
import { setAiSettings } from './aiSettings'
import { startAiChat } from './pageChats'
import { event, fail, sendPieces, startModelService } from './testService'

beforeEach(() => {
  vi.spyOn(safeStorage, 'isEncryptionAvailable').mockReturnValue(false)
  return () => vi.restoreAllMocks()
})

async function chat(tier?: string, stop = new AbortController()): Promise<AiStreamEvent[]> {
  const told: AiStreamEvent[] = []
  const push = ((_name: string, news: AiStreamEvent) => {
    if (!stop.signal.aborted) told.push(news)
  }) as Task['push']
  await startAiChat({ signal: stop.signal, push }, 'chat-1', [{ role: 'user', content: '写' }], '文书起草', tier)
  return told
}

function connect(customBaseUrl: string) {
  setAiSettings({ provider: 'custom', customBaseUrl, apiKey: 'k', model: 'm' })
}

test('the answer comes in pieces, and its end says whether it is whole', async () => {
  const { baseUrl } = await startModelService([sendPieces([event('甲'), event('乙', { finish_reason: 'length' })])])
  connect(baseUrl)
  expect(await chat('long')).toEqual([
    { requestId: 'chat-1', kind: 'chunk', delta: '甲' },
    { requestId: 'chat-1', kind: 'chunk', delta: '乙' },
    { requestId: 'chat-1', kind: 'done', isCutOff: true, doubts: [] },
  ])
})

test('a failure is told in words for the user', async () => {
  expect(await chat()).toMatchObject([{ kind: 'error', message: 'AI 尚未配置，请到设置中完成模型配置' }])
  const { baseUrl } = await startModelService([fail(401)])
  connect(baseUrl)
  expect(await chat()).toMatchObject([{ message: expect.stringContaining('服务商拒绝了这把密钥') }])
  setPreferences({ aiOverseasDisabled: true })
  expect(await chat('deep')).toMatchObject([{ message: expect.stringContaining('深度档不走境外通道') }])
  setPreferences({ aiLocalOnly: true })
  connect('https://a.cn/v1')
  expect(await chat()).toMatchObject([{ message: expect.stringContaining('已开启「仅本地模型」') }])
})

test('a cancel while the user is asked for consent sends nothing', async () => {
  const { baseUrl, asked } = await startModelService([sendPieces([event('甲')])], '127.0.0.2')
  connect(baseUrl)
  const stop = new AbortController()
  vi.spyOn(dialog, 'showMessageBox').mockImplementation(async () => {
    stop.abort()
    return { response: 0, checkboxChecked: false }
  })
  expect(await chat('fast', stop)).toEqual([])
  expect(asked).toEqual([])
})

test('what a service on this machine would pass on to others is not sent', async () => {
  const { baseUrl, asked } = await startModelService([sendPieces([event('甲')])])
  setAiSettings({ provider: 'custom', customBaseUrl: baseUrl, model: 'gpt-oss:120b-cloud' })
  expect(await chat()).toMatchObject([{ kind: 'error', message: expect.stringContaining('材料会被转到云端') }])
  expect(asked).toEqual([])
})
