// The service on the user's machine always listens at one port, so the tests answer in its place.

import { beforeEach, expect, test, vi } from 'vitest'
import { getOllamaStatus, pullOllamaModel } from './localModels'
import { fetchModel } from './modelFetch'

vi.mock('./modelFetch', () => ({ fetchModel: vi.fn() }))

const push = vi.fn()
const task = { signal: new AbortController().signal, push }
beforeEach(() => void push.mockClear())

function answer(...pieces: string[]) {
  const bytes = pieces.map((piece) => new TextEncoder().encode(piece))
  vi.mocked(fetchModel).mockResolvedValueOnce(new Response(ReadableStream.from(bytes) as never))
}

test('the installed models are listed, and silence means that there is no service', async () => {
  answer('{"models":[{"name":"qwen2.5:7b"},{"name":""},{}]}')
  expect(await getOllamaStatus()).toEqual({ isRunning: true, models: ['qwen2.5:7b'] })
  // What these are asked leaves the computer.
  answer(
    '{"models":[{"name":"large:120b-cloud"},{"name":"large:cloud"},{"name":"l","remote_host":"https://example.com"}]}',
  )
  expect(await getOllamaStatus()).toEqual({ isRunning: true, models: [] })
  vi.mocked(fetchModel).mockResolvedValueOnce(new Response('', { status: 500 }))
  expect(await getOllamaStatus()).toEqual({ isRunning: false, models: [] })
  vi.mocked(fetchModel).mockRejectedValueOnce(new TypeError('fetch failed'))
  expect(await getOllamaStatus()).toEqual({ isRunning: false, models: [] })
})

test('a download tells how far it is, also by lines that come in halves', async () => {
  answer('{"status":"pulling manifest"}\nno json\n{"status":"pull', 'ing","completed":1,"total":3}\n\n')
  expect(await pullOllamaModel(task, 'm')).toEqual({ ok: true, message: '模型下载完成' })
  expect(push.mock.calls.map(([, progress]) => progress)).toEqual([
    { model: 'm', status: 'pulling manifest', percent: null },
    { model: 'm', status: 'pulling', percent: 33 },
  ])
})

test('a download that failed is never called complete', async () => {
  answer('{"status":"pulling"}\n', '{"error":"no space left"}')
  expect(await pullOllamaModel(task, 'm')).toEqual({
    ok: false,
    message: '模型没有下载完，本地模型服务说：no space left',
  })
  vi.mocked(fetchModel).mockResolvedValueOnce(new Response('{"error":"requires a newer version"}', { status: 412 }))
  expect(await pullOllamaModel(task, 'm')).toMatchObject({ message: expect.stringContaining('newer version') })
  vi.mocked(fetchModel).mockRejectedValueOnce(new TypeError('fetch failed'))
  expect(await pullOllamaModel(task, 'm')).toMatchObject({
    ok: false,
    message: expect.stringContaining('连不上本地模型服务'),
  })
})
