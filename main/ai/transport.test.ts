// What reaches a model and what comes back, against a local server with the habits of real services.

import { once } from 'node:events'
import type { ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { beforeEach, expect, test, vi } from 'vitest'
import * as appWindows from '../base/appWindows'
import { useTestDatabase } from '../database/testDatabase'
import { clearEgressEntries, listEgressEntries } from '../privacy/egressLedger'
import type { ChatCompletion, ChatRequest } from './chatRequest'
import { event, fail, say, sendPieces, startModelService } from './testService'
import { ChatHttpError, completeChat, streamChat } from './transport'
import { type AiTaskRecord, setAiTaskRecorder } from './transportHooks'
import { getAiUsage } from './usage'

let tasks: AiTaskRecord[]
let db: ReturnType<typeof useTestDatabase>

beforeEach(() => {
  clearEgressEntries()
  db = useTestDatabase()
  tasks = []
  setAiTaskRecorder((record) => tasks.push(record))
})

const storedAnswers = () => db.prepare('SELECT response FROM ai_cache').pluck().all()

function ask(baseUrl: string, more: Partial<ChatRequest> = {}): ChatRequest {
  return { baseUrl, apiKey: 'sk-1', model: 'm', messages: [{ role: 'user', content: '你好' }], ...more }
}

function* repeat(text: string) {
  while (true) yield text
}

async function stream(request: ChatRequest): Promise<string[]> {
  const pieces: string[] = []
  await streamChat(request, (piece) => pieces.push(piece))
  return pieces
}

test('a request holds what its caller asks for and nothing else', async () => {
  const { baseUrl, asked } = await startModelService([say('好')])
  const request = ask(baseUrl, { temperature: 0, maxTokens: 0, jsonMode: true, feature: '合同审查', tier: 'deep' })
  expect(await completeChat(request)).toBe('好')
  await completeChat({ ...request, apiKey: '', sendFeature: true, reasoningEffort: 'none', model: 'deepseek-flash' })
  expect(asked[0]?.body).toEqual({
    model: 'm',
    messages: request.messages,
    stream: false,
    temperature: 0,
    response_format: { type: 'json_object' },
  })
  expect(asked[0]?.path).toBe('/v1/chat/completions')
  expect(asked[0]?.headers).toMatchObject({ authorization: 'Bearer sk-1', 'content-type': 'application/json' })
  expect(asked[0]?.headers).not.toHaveProperty('x-kestrane-task')
  expect(asked[1]?.body).toMatchObject({ thinking: { type: 'disabled' } })
  expect(asked[1]?.headers).toMatchObject({
    'x-kestrane-task': encodeURIComponent('合同审查'),
    'x-kestrane-tier': 'deep',
  })
  expect(asked[1]?.headers).not.toHaveProperty('authorization')
})

test('the ledger has its line before each request, and usage and task records tell no content', async () => {
  const usage = { prompt_tokens: 3, completion_tokens: 2 }
  const { baseUrl } = await startModelService([say('好', { model: 'served', usage })])
  const completions: ChatCompletion[] = []
  await completeChat(ask(baseUrl, { maxTokens: 9, onCompletion: (completion) => completions.push(completion) }))
  expect(listEgressEntries()).toEqual([
    {
      at: expect.any(String),
      feature: 'AI 请求',
      host: new URL(baseUrl).host,
      model: 'm',
      bytes: expect.any(Number),
      masked: {},
      hasImage: false,
      isLocal: true,
      isPlain: false,
    },
  ])
  expect(getAiUsage()).toMatchObject({ requests: 1, lastModel: 'served', totalTokens: 5 })
  expect(completions).toMatchObject([{ model: 'served', maxTokens: 9, completionTokens: 2 }])
  expect(tasks).toEqual([
    { feature: 'AI 请求', phase: 'start' },
    { feature: 'AI 请求', phase: 'done', durationMs: expect.any(Number) },
  ])
})

const JOINED = [{ role: 'user', content: '规则\n\n你好\n\n再说' }]
const refusals = [
  { said: 'use max_completion_tokens', gets: { max_tokens: undefined, max_completion_tokens: 5 } },
  { said: 'invalid temperature: only 1 is allowed', gets: { temperature: undefined } },
  { said: "'response_format.type' must be 'text'", gets: { response_format: undefined } },
  { said: 'This model only support stream mode', gets: { stream: true, stream_options: { include_usage: true } } },
  { said: 'System role not supported', gets: { messages: JOINED } },
  {
    said: 'Conversation roles must alternate',
    status: 500,
    gets: {
      messages: [
        { role: 'system', content: '规则' },
        { role: 'user', content: '你好\n\n再说' },
      ],
    },
  },
  { said: 'Range of max_tokens should be [1, 4]', gets: { max_tokens: undefined } },
  {
    said: '参数错误',
    gets: { messages: JOINED, max_tokens: undefined, temperature: undefined, response_format: undefined },
  },
]
for (const { said, status = 400, gets } of refusals) {
  test(`a service that refuses a part of a request gets the rest, from then on at once: ${said}`, async () => {
    const { baseUrl, asked } = await startModelService([fail(status, said), say('好')])
    const messages = ['规则', '你好', '再说'].map(
      (content, index) => ({ role: index ? 'user' : 'system', content }) as const,
    )
    const request = ask(baseUrl, { messages, maxTokens: 5, temperature: 0, jsonMode: true, noCache: true })
    expect([await completeChat(request), await completeChat(request)]).toEqual(['好', '好'])
    const left = { ...asked[0]?.body, ...gets }
    expect(asked.slice(1).map(({ body }) => body)).toEqual([left, left])
    expect(listEgressEntries()).toHaveLength(3)
  })
}

test('what no other request would mend is not sent again, and teaches nothing', async () => {
  const { baseUrl, asked } = await startModelService([
    fail(400, 'Model Not Exist'),
    fail(400, '参数错误'),
    fail(400),
    say('好'),
  ])
  const request = ask(baseUrl, { temperature: 0 })
  for (const detail of ['Model Not Exist', '']) await expect(completeChat(request)).rejects.toMatchObject({ detail })
  await completeChat(request)
  expect(asked.map(({ body }) => body.temperature)).toEqual([0, 0, undefined, 0])
})

test('a service that takes one request at a time answers all of them', async () => {
  let isAnswering = false
  const { baseUrl } = await startModelService([
    async (response, asked) => {
      if (isAnswering) return fail(429, 'concurrency')(response, asked)
      isAnswering = true
      await sendPieces([event('好'), event('的', { finish_reason: 'stop' })])(response, asked)
      isAnswering = false
    },
  ])
  const onWait = vi.fn()
  const requests = [1, 2, 3].map(() => stream(ask(baseUrl, { noCache: true, onWait })))
  expect(await Promise.all(requests)).toEqual(Array(3).fill(['好', '的']))
  expect(onWait).toHaveBeenCalled()
})

test('a request that has no place to say that it waits lets the window tell', async () => {
  const pushEvent = vi.spyOn(appWindows, 'pushEvent')
  const { baseUrl } = await startModelService([fail(503), say('好')])
  expect(await completeChat(ask(baseUrl, { noCache: true }))).toBe('好')
  expect(pushEvent).toHaveBeenCalledWith(null, 'onServiceBusy')
})

test('a runner that has read only the end of the material gives no answer', async () => {
  const { baseUrl } = await startModelService([say('看完了', { usage: { prompt_tokens: 4096, completion_tokens: 3 } })])
  const messages = [{ role: 'user' as const, content: '长'.repeat(8700) }]
  await expect(completeChat(ask(baseUrl, { messages }))).rejects.toThrow(
    '预估约 5,220 token，而模型 m 这次最多能读 4,096',
  )
  expect(storedAnswers()).toEqual([])
  // Of a cloud model the window is known, and one count in a thousand is as round.
  expect(await completeChat(ask(baseUrl, { messages, model: 'qwen-plus' }))).toBe('看完了')
})

const failures = [
  { why: 'refused', reply: fail(500, 'x'.repeat(400)), status: 500, detail: 'x'.repeat(300) },
  {
    why: 'an error inside a success',
    reply: say('', { error: { code: 402, message: '请先付款' } }),
    status: 402,
    detail: '请先付款',
  },
  {
    why: 'an error in place of the answer',
    reply: fail(200, '{"object":"error","code":500,"message":"out of memory"}'),
    status: 500,
    detail: 'out of memory',
  },
  { why: 'no choices', reply: fail(200, '\n\n{"ok":true}'), status: 200, detail: '{"ok":true}' },
  { why: 'a web page', reply: fail(200, '<html>'), status: 200, detail: '<html>' },
]
for (const { why, reply, ...error } of failures) {
  test(`a failure is no answer, whole or streamed: ${why}`, async () => {
    const { baseUrl } = await startModelService([reply])
    for (const call of [completeChat(ask(baseUrl)), stream(ask(baseUrl))]) {
      await expect(call).rejects.toThrow(ChatHttpError)
      await expect(call).rejects.toMatchObject(error)
    }
    expect(storedAnswers()).toEqual([])
    expect(tasks.at(-1)).toMatchObject({ phase: 'fail', reason: 'upstream' })
  })
}

test('a stream is read whole, however it is cut', async () => {
  const bytes = Buffer.from(
    [
      ': keep-alive\n\n',
      event('').replaceAll('\n', '\r\n'),
      event('甲方').replaceAll('\n', '\r\n'),
      event('应当', { finish_reason: 'stop' }),
      'data: {"choices":[],"model":"","usage":{"prompt_tokens":1,"completion_tokens":2}}\r\n\r\n',
      'data: [DONE]\n\n',
    ].join(''),
  )
  const single = [...bytes].map((byte) => Uint8Array.of(byte))
  const { baseUrl } = await startModelService([sendPieces([bytes]), sendPieces(single)])
  const completions: ChatCompletion[] = []
  const request = ask(baseUrl, { noCache: true, onCompletion: (completion) => completions.push(completion) })
  expect(await stream(request)).toEqual(['甲方', '应当'])
  expect(await stream(request)).toEqual(['甲方', '应当'])
  expect(getAiUsage()).toMatchObject({ requests: 2, lastModel: 'm', totalTokens: 6 })
  expect(completions[1]).toMatchObject({ finishReason: 'stop', completionTokens: 2 })
})

test('a stream ends at [DONE] although the service keeps the connection', async () => {
  let response: ServerResponse | undefined
  const { baseUrl } = await startModelService([
    async (opened, asked) => {
      response = opened
      await sendPieces([event('好'), 'data: [DONE]\n\n'], { isOpen: true })(opened, asked)
    },
  ])
  expect(await stream(ask(baseUrl))).toEqual(['好'])
  if (response && !response.destroyed) await once(response, 'close')
})

test.each([
  '{"error":{"code":502,"message":"provider gone"}}',
  '{"choices":[],"code":"Unavailable","message":"provider gone"}',
])('an error in mid-stream fails the call; what has come stays with the caller: %s', async (error) => {
  const { baseUrl } = await startModelService([sendPieces([event('不得'), `data: ${error}\n\n`, 'data: [DONE]\n\n'])])
  const pieces: string[] = []
  const call = streamChat(ask(baseUrl), (piece) => pieces.push(piece))
  await expect(call).rejects.toMatchObject({ detail: 'provider gone' })
  expect(pieces).toEqual(['不得'])
  expect(storedAnswers()).toEqual([])
})

test('what is no answer that the caller could use is asked for again', async () => {
  // The last one ends without any reason or mark.
  const cut = ['length', 'content_filter', 'insufficient_system_resource', null].map((reason) => {
    return sendPieces([event('判处有期', { finish_reason: reason })])
  })
  const { baseUrl, asked } = await startModelService([...cut, say('不是 JSON'), say('{}')])
  for (const _reason of cut) expect(await stream(ask(baseUrl))).toEqual(['判处有期'])
  const request = ask(baseUrl, { isUsable: (answer) => answer.startsWith('{') })
  expect(await completeChat(request)).toBe('不是 JSON')
  expect(storedAnswers()).toEqual([])
  expect(await completeChat(request)).toBe('{}')
  expect(storedAnswers()).toEqual(['{}'])
  // A caller that reads more strictly than the one before takes no stored answer that it can't use.
  await completeChat({ ...request, isUsable: () => false })
  expect(asked).toHaveLength(7)
})

test('an answer is replayed once in a run', async () => {
  const { baseUrl } = await startModelService([say('一'), say('二')])
  const onCacheHit = vi.fn()
  const request = ask(baseUrl, { onCacheHit })
  const answers = []
  for (let time = 0; time < 3; time++) answers.push(await completeChat(request))
  expect(answers).toEqual(['一', '一', '二'])
  expect(onCacheHit).toHaveBeenCalledOnce()
  expect(listEgressEntries()).toHaveLength(2)
})

test('the answer to a request that was made anew takes the place of the stored one', async () => {
  const { baseUrl } = await startModelService([say('一'), say('二')])
  const request = ask(baseUrl)
  await completeChat(request)
  expect(await completeChat({ ...request, isFresh: true })).toBe('二')
  expect(storedAnswers()).toEqual(['二'])
})

test('a model that thinks up to the limit gets more room, from then on at once', async () => {
  const lost = sendPieces([event('<think>先看'), event('第一条', { finish_reason: 'length' })])
  const { baseUrl, asked } = await startModelService([lost, say('好'), say('也好')])
  const request = ask(baseUrl, { maxTokens: 400, noCache: true })
  expect([await completeChat(request), await completeChat(request)]).toEqual(['好', '也好'])
  expect(asked.map(({ body }) => body.max_tokens)).toEqual([400, 16_400, 16_400])
})

test('a service that answers in the other way is understood, and an empty error is none', async () => {
  const { baseUrl } = await startModelService([
    say('<think>[1]</think>整段', { error: '', usage: { prompt_tokens: 1 } }),
    sendPieces([event('<thi'), event('nk>[1]</think>'), event('分'), event('段', { finish_reason: 'length' })]),
  ])
  expect(await stream(ask(baseUrl))).toEqual(['整段'])
  const onCompletion = vi.fn()
  expect(await completeChat(ask(baseUrl, { noCache: true, onCompletion }))).toBe('分段')
  expect(onCompletion.mock.lastCall).toMatchObject([{ finishReason: 'length' }])
  expect(getAiUsage()).toMatchObject({ requests: 1, uncountedRequests: 1, cacheMissTokens: 0 })
})

test('neither an error nor an answer without an end is read for ever', async () => {
  const pour = (status: number) => (response: ServerResponse) => {
    const endless = Readable.from(repeat('长'.repeat(300_000)))
    // It ends when the reader has had enough.
    return pipeline(endless, response.writeHead(status)).catch(() => {})
  }
  const { baseUrl } = await startModelService([pour(500), pour(200)])
  await expect(completeChat(ask(baseUrl))).rejects.toMatchObject({ status: 500, detail: '长'.repeat(300) })
  await expect(completeChat(ask(baseUrl))).rejects.toMatchObject({ status: 200, detail: '回答没有尽头，已停止接收' })
})

test('what is cancelled before it is sent leaves no trace', async () => {
  const { baseUrl, asked } = await startModelService([say('好')])
  await expect(completeChat(ask(baseUrl, { signal: AbortSignal.abort() }))).rejects.toThrow()
  expect([asked, listEgressEntries()]).toEqual([[], []])
  expect(tasks.at(-1)).toMatchObject({ reason: 'canceled' })
})

test('a cancel closes the connection', async () => {
  const stop = new AbortController()
  const onClose = vi.fn()
  const { baseUrl } = await startModelService([
    (response, asked) => {
      response.on('close', onClose)
      return sendPieces([event('好')], { isOpen: true })(response, asked)
    },
  ])
  const call = streamChat(ask(baseUrl, { signal: stop.signal }), () => stop.abort())
  await expect(call).rejects.toMatchObject({ name: 'AbortError' })
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled(), 10_000)
})

test('no text goes on to where a service redirects', async () => {
  const other = await startModelService([say('好')])
  const { baseUrl } = await startModelService([
    (response) => response.writeHead(307, { Location: `${other.baseUrl}/chat/completions` }).end(),
  ])
  await expect(completeChat(ask(baseUrl))).rejects.toThrow('fetch failed')
  expect(other.asked).toEqual([])
})

test('a key that no header can carry fails as a refused one, unsent and unnamed', async () => {
  const { baseUrl, asked } = await startModelService([say('好')])
  const call = completeChat(ask(baseUrl, { apiKey: 'sk-密\n1' }))
  await expect(call).rejects.toMatchObject({ status: 401, message: expect.not.stringContaining('sk-') })
  expect(asked).toEqual([])
})

test('material that the model cannot read fails before anything is sent', async () => {
  const { baseUrl, asked } = await startModelService([say('好')])
  const messages = [{ role: 'user' as const, content: '长'.repeat(50_000) }]
  const call = completeChat(ask(baseUrl, { messages, model: 'qwen/qwen-2.5-72b-instruct' }))
  await expect(call).rejects.toThrow('预估约 30,000 token，而模型 qwen/qwen-2.5-72b-instruct 这次最多能读 28,160 token')
  expect(asked).toEqual([])
})

test('nothing goes to another machine before the privacy step stands', async () => {
  const { baseUrl, asked } = await startModelService([say('好')], '127.0.0.2')
  await expect(completeChat(ask(baseUrl))).rejects.toThrow('本次材料未发送')
  expect([asked, listEgressEntries()]).toEqual([[], []])
})
