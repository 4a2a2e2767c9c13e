import { expect, test } from 'vitest'
import { sha256 } from '../base/hash'
import type { ChatRequest } from './chatRequest'
import { chatFingerprint } from './replayCache'

const request: ChatRequest = {
  baseUrl: 'https://a.cn/v1',
  apiKey: '',
  model: 'm',
  messages: [{ role: 'user', content: [{ type: 'text', text: '"你"\n' }] }],
  temperature: 0,
}

test('the fingerprint stands for what a model would answer alike', () => {
  const canonical = String.raw`{"baseUrl":"https://a.cn/v1","messages":[{"content":[{"text":"\"你\"\n","type":"text"}],"role":"user"}],"model":"m","temperature":0}`
  expect(chatFingerprint(request)).toBe(sha256(canonical))
  const same = {
    ...request,
    baseUrl: ' https://a.cn/v1// ',
    model: ' m ',
    apiKey: 'k',
    feature: '审',
    tier: 'deep' as const,
  }
  expect(chatFingerprint(same)).toBe(sha256(canonical))
  for (const change of [{ temperature: 1 }, { maxTokens: 5 }, { jsonMode: false }]) {
    expect(chatFingerprint({ ...request, ...change })).not.toBe(sha256(canonical))
  }
})
