// A model service, from its key in the settings to its answer on the page.

import fs from 'node:fs'
import path from 'node:path'
import { LLMock } from '@copilotkit/aimock'
import { createCanvas } from '@napi-rs/canvas'
import { expect, onTestFinished, test } from 'vitest'
import { say, startModelService } from '../main/ai/testService'
import { makeScanPdf } from '../main/documents/testDocuments'
import type { AiStreamEvent } from '../shared/ai/pageChats'
import type { Bridge } from '../shared/operations'
import { makeTemporaryFolder, type Program, startProgram, until } from './program'

declare const kestrane: Bridge

const KEY = 'sk-1234567890abcdef'
const ANSWER = '出卖人应当按照约定的质量要求交付标的物。'

/** An answer that has begun and never ends. */
class EndlessAnswer {
  hasBegun = false
  isClosed = false
  async handleRequest(_request: unknown, response: import('node:http').ServerResponse): Promise<boolean> {
    response.on('close', () => {
      this.isClosed = true
    })
    response.writeHead(200, { 'Content-Type': 'text/event-stream' })
    response.write(': keep-alive\n\ndata: {"choices":[{"delta":{"content":"出卖人"}}]}\n\n')
    this.hasBegun = true
    return true
  }
}

async function startService(host: string) {
  const service = new LLMock({ port: 0, host, auth: { apiKeys: [KEY] }, chunkSize: 3 })
  const endless = new EndlessAnswer()
  service.onMessage('你好', { content: '你好！' })
  service.onMessage(
    '质量',
    { content: ANSWER, reasoning: '先看第六百一十五条。' },
    { streamingProfile: { ttft: 100, tps: 100 } },
  )
  service.mount('/endless', endless)
  await service.start()
  onTestFinished(() => service.stop())
  const countRequests = () => service.getRequests().filter(({ path }) => path.endsWith('/chat/completions')).length
  return { url: service.url.replace('localhost', host), endless, countRequests, service }
}

/** All that the page hears of a chat. With `isStopped` it is stopped at its first word. */
function ask(program: Program, question: string, isStopped = false): Promise<AiStreamEvent[]> {
  return program.ask(
    async ([content, isStopped]) => {
      const requestId = crypto.randomUUID()
      const heard: AiStreamEvent[] = []
      const unsubscribe = kestrane.onAiStreamEvent((event) => {
        if (event.requestId !== requestId) return
        heard.push(event)
        if (isStopped) void kestrane.cancelAiChat(requestId)
      })
      await kestrane.startAiChat(requestId, [{ role: 'user', content }], '文书起草')
      unsubscribe()
      return heard
    },
    [question, isStopped] as const,
  )
}

function readAnswer(events: AiStreamEvent[]): string {
  return events.map((event) => (event.kind === 'chunk' ? event.delta : '')).join('')
}

test('a service is connected, answers, can be stopped, and after a restart the answer is still there', async () => {
  const { url, endless, countRequests } = await startService('127.0.0.1')
  const userDataDir = makeTemporaryFolder()
  const program = startProgram({ userDataDir })
  const page = await program.open('/settings?tab=ai')
  await page.getByRole('radio', { name: '自定义服务' }).click()
  await page.getByLabel('服务地址').fill(`${url}/v1/chat/completions`)
  await page.getByRole('button', { name: '保存' }).click()
  await page.getByLabel('使用模型').fill('test-model')
  await page.getByLabel(/^密钥/).fill('sk-another-service')
  await page.getByText('密钥不可用，已清空').waitFor()
  await page.getByLabel(/^密钥/).fill(KEY)
  await page.getByText('密钥可用，已加密保存在本机').waitFor()
  await page.getByText(/^连接正常 · /).waitFor()
  expect(await page.getByLabel('服务地址').inputValue()).toBe(`${url}/v1`)

  const events = await ask(program, '质量要求')
  expect(events.length).toBeGreaterThan(3)
  expect(readAnswer(events)).toBe(ANSWER)
  expect(events.at(-1)).toMatchObject({ kind: 'done', isCutOff: false })

  await program.ask((customBaseUrl) => kestrane.setAiSettings({ customBaseUrl }), `${url}/endless`)
  expect(readAnswer(await ask(program, '质量要求', true))).toBe('出卖人')
  await until('the connection to close', () => endless.isClosed)
  await program.ask((customBaseUrl) => kestrane.setAiSettings({ customBaseUrl }), `${url}/v1`)

  await program.quit()
  const asked = countRequests()
  const restarted = startProgram({ userDataDir })
  expect((await ask(restarted, '质量要求')).map(({ kind }) => kind)).toEqual(['cached', 'chunk', 'done'])
  expect(countRequests()).toBe(asked)
  expect(readAnswer(await ask(restarted, '质量要求'))).toBe(ANSWER)
  expect(countRequests()).toBe(asked + 1)
})

test('a cloud service gets pseudonyms, after the user has agreed twice, and the ledger says so', async () => {
  const { url, service } = await startService('127.0.0.2')
  service.onMessage('签约', { content: '王某甲应当向甲公司付款。' })
  const program = startProgram()
  await program.ask(
    ([customBaseUrl, apiKey]) =>
      kestrane.setAiSettings({ provider: 'custom', customBaseUrl, apiKey, model: 'test-model' }),
    [`${url}/v1`, KEY] as const,
  )
  program.answerMessageBox(0)
  const answer = ask(program, '原告王海涛与北京鼎川机电有限公司签约')
  const page = await program.page()
  await page.getByRole('button', { name: '确认发送' }).click()
  expect(readAnswer(await answer)).toBe('王海涛应当向北京鼎川机电有限公司付款。')
  const bodies = JSON.stringify(service.getRequests().map(({ body }) => body))
  expect(bodies).toContain('原告王某甲与甲公司签约')
  expect(bodies).not.toMatch(/王海涛|鼎川/)
  expect(await program.ask(() => kestrane.getPrivacyStatus())).toMatchObject({
    mode: 'masked',
    todayEgressCount: 1,
    recent: [{ feature: '文书起草', model: 'test-model', masked: { 当事人: 2 }, isLocal: false }],
  })
})

test('a scan is read by the cloud service, each page after the user has seen it', async () => {
  const { baseUrl, asked } = await startModelService(
    [say('【图中文字】第一条 甲方付款'), say('【图中文字】签字')],
    '127.0.0.2',
  )
  // Of two equal pages the second would be answered from the archive.
  const drawPicture = (colour: string) => {
    const canvas = createCanvas(20, 30)
    const context = canvas.getContext('2d')
    context.fillStyle = colour
    context.fillRect(0, 0, 20, 30)
    return { data: canvas.encodeSync('jpeg'), width: 20, height: 30 }
  }
  const scan = path.join(makeTemporaryFolder(), '扫描.pdf')
  fs.writeFileSync(scan, makeScanPdf([drawPicture('white'), drawPicture('silver')]))
  const program = startProgram()
  await program.ask(
    (customBaseUrl) =>
      kestrane.setAiSettings({ provider: 'custom', customBaseUrl, apiKey: 'sk-1', model: 'test-model' }),
    baseUrl,
  )
  program.answerMessageBox(0)
  const answer = program.ask((filePath) => kestrane.cloudOcrDocumentPath(filePath), scan)
  const page = await program.page()
  for (const sentPages of [0, 1]) {
    await page.getByRole('button', { name: '不遮盖，直接发送' }).click()
    await until('the page to be sent', () => asked.length > sentPages)
  }
  expect(await answer).toMatchObject({
    status: 'ok',
    text: '第一条 甲方付款\n签字',
    ocr: { engine: 'cloud-vlm', pagesDone: 2 },
  })
  expect(JSON.stringify(asked[0]?.body)).toContain('data:image/')
})

test('a key pasted in one window goes to the service shown there, and other windows hear of a model', async () => {
  const { url } = await startService('127.0.0.1')
  const program = startProgram()
  const waiting = await program.open('/review')
  await waiting.getByText('尚未连接模型服务').waitFor()
  const [first, second] = [await program.open('/settings?tab=ai'), await program.open('/settings?tab=ai')]
  await first.getByRole('radio', { name: '通义千问' }).waitFor()
  await second.getByRole('radio', { name: '自定义服务' }).click()
  await second.getByLabel('服务地址').fill(`${url}/v1`)
  await second.getByLabel(/^密钥/).fill(KEY)
  await second.getByText('密钥可用，已加密保存在本机').waitFor()
  await waiting.getByRole('heading', { name: '合同审查' }).waitFor()
  await waiting.getByText('尚未连接模型服务').waitFor({ state: 'hidden' })

  await first.getByText('另一个窗口改用了「自定义服务」').waitFor()
  await first.getByLabel(/^密钥/).fill('sk-of-another-service')
  const readKeys = () => {
    const settings = JSON.parse(fs.readFileSync(path.join(program.userDataDir, 'ai-settings.json'), 'utf8'))
    return Object.keys(settings.keys).sort().join()
  }
  await until('both keys', () => readKeys() === 'custom,qwen')
  expect(await program.ask(() => kestrane.testAiConnection('custom'))).toMatchObject({ ok: true })
})
