import { expect, test, vi } from 'vitest'
import type { Bridge } from '../../shared/operations'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from '../base/store'
import { streamAiChat } from './streamAiChat'

function start(answers: Partial<Bridge> = {}) {
  const startAiChat = vi.fn<Bridge['startAiChat']>(() => new Promise(() => {}))
  const cancelAiChat = vi.fn<Bridge['cancelAiChat']>(async () => {})
  const push = stubBridge({ startAiChat, cancelAiChat, ...answers })
  const heard: unknown[] = []
  const chat = streamAiChat({
    messages: [],
    feature: '文书起草',
    onDelta: (text) => heard.push(text),
    onDone: (end) => heard.push(end.isCutOff),
    onError: (message) => heard.push(message),
  })
  const requestId = startAiChat.mock.lastCall?.[0] ?? ''
  return { chat, heard, requestId, cancelAiChat, tell: push.onAiStreamEvent }
}

test('what comes together is handed on together, and all of it before the end', () => {
  const { heard, requestId, tell } = start()
  tell({ requestId: 'chat-of-another', kind: 'chunk', delta: '别' })
  tell({ requestId, kind: 'cached', at: '' })
  tell({ requestId, kind: 'chunk', delta: '甲' })
  tell({ requestId, kind: 'chunk', delta: '乙' })
  tell({ requestId, kind: 'done', isCutOff: false })
  tell({ requestId, kind: 'chunk', delta: '迟' })
  expect(heard).toEqual(['甲乙', false])
  expect(useAppStore.getState().toasts).toMatchObject([{ message: expect.stringContaining('此前 的本机存档') }])
})

test('after a cancel nothing is heard', async () => {
  const { chat, heard, requestId, cancelAiChat, tell } = start()
  tell({ requestId, kind: 'chunk', delta: '甲' })
  chat.cancel()
  tell({ requestId, kind: 'done', isCutOff: false })
  await new Promise((resolve) => setTimeout(resolve, 30))
  expect(heard).toEqual([])
  expect(cancelAiChat).toHaveBeenCalledWith(requestId)
})

test('a request that is refused ends the chat too', async () => {
  const { heard } = start({ startAiChat: async () => Promise.reject(new Error('Kestrane已锁定，请先解锁')) })
  await vi.waitFor(() => expect(heard).toEqual(['Kestrane已锁定，请先解锁']), 10_000)
})
