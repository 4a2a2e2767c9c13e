import { expect, test, vi } from 'vitest'
import type { Bridge } from '../../shared/operations'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from '../base/store'
import { collectAnswer } from './collectAnswer'

function start(answers: Partial<Bridge> = {}) {
  const startAiChat = vi.fn<Bridge['startAiChat']>(() => new Promise(() => {}))
  const cancelAiChat = vi.fn<Bridge['cancelAiChat']>(async () => {})
  const push = stubBridge({ startAiChat, cancelAiChat, ...answers })
  const heard: unknown[] = []
  const chat = collectAnswer({
    messages: [],
    feature: '文书起草',
    onText: (text) => heard.push(text),
    onEnd: (text, end) => heard.push([text, end]),
  })
  const requestId = startAiChat.mock.lastCall?.[0] ?? ''
  return { chat, heard, requestId, cancelAiChat, tell: push.onAiStreamEvent }
}

test('what comes together is handed on together, and all of it with the end', async () => {
  const { heard, requestId, tell } = start()
  tell({ requestId: 'chat-of-another', kind: 'chunk', delta: '别' })
  tell({ requestId, kind: 'cached', at: '' })
  tell({ requestId, kind: 'chunk', delta: '甲' })
  tell({ requestId, kind: 'chunk', delta: '乙' })
  await vi.waitFor(() => expect(heard).toEqual(['甲乙']), 10_000)
  tell({ requestId, kind: 'chunk', delta: '丙' })
  tell({ requestId, kind: 'done', isCutOff: false, doubts: [] })
  tell({ requestId, kind: 'chunk', delta: '迟' })
  expect(heard).toEqual(['甲乙', ['甲乙丙', { kind: 'done', doubts: [] }]])
  expect(useAppStore.getState().toasts).toMatchObject([{ message: expect.stringContaining('此前 的本机存档') }])
})

test('after a stop nothing more is heard', async () => {
  const { chat, heard, requestId, cancelAiChat, tell } = start()
  tell({ requestId, kind: 'chunk', delta: '甲' })
  chat.stop()
  tell({ requestId, kind: 'done', isCutOff: false, doubts: [] })
  await new Promise((resolve) => setTimeout(resolve, 80))
  expect(heard).toEqual([['甲', { kind: 'stopped' }]])
  expect(cancelAiChat).toHaveBeenCalledWith(requestId)
})

test('a request that is refused ends the chat too', async () => {
  const { heard } = start({ startAiChat: async () => Promise.reject(new Error('Kestrane已锁定，请先解锁')) })
  await vi.waitFor(() => expect(heard).toEqual([['', { kind: 'error', message: 'Kestrane已锁定，请先解锁' }]]), 10_000)
})
