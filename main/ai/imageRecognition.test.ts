// An image can't be masked: nobody but the user decides what of it leaves.

import fs from 'node:fs'
import path from 'node:path'
import { app, safeStorage } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { grantAiCloudConsent } from '../base/preferences'
import { makeTestFolder } from '../base/testFolder'
import { reviewImageBeforeSend } from '../privacy/imageReview'
import { setAiSettings } from './aiSettings'
import { readImageText, recognizeImageWithModel } from './imageRecognition'
import { allowCloud } from './testPrivacy'
import { fail, say, startModelService } from './testService'

vi.mock('../privacy/imageReview', () => ({ reviewImageBeforeSend: vi.fn() }))

const IMAGE = 'data:image/png;base64,AAAA'
const REVIEWED = 'data:image/jpeg;base64,BBBB'
let folder: string

beforeEach(() => {
  folder = makeTestFolder()
  app.setPath('userData', folder)
  vi.spyOn(safeStorage, 'isEncryptionAvailable').mockReturnValue(false)
  allowCloud()
  return () => vi.restoreAllMocks()
})

function connect(customBaseUrl: string) {
  setAiSettings({ provider: 'custom', customBaseUrl, apiKey: 'k', model: 'm' })
  grantAiCloudConsent('custom')
}

test('the cloud gets what the user has left of an image, and nothing without a word of the user', async () => {
  const { baseUrl, asked } = await startModelService([say('【图中文字】\n第一条\n')], '127.0.0.2')
  connect(baseUrl)
  vi.mocked(reviewImageBeforeSend).mockResolvedValueOnce(null)
  expect(await recognizeImageWithModel(IMAGE, '截图识字')).toMatchObject({
    status: 'failed',
    message: expect.stringContaining('已取消：图片未发送'),
  })
  expect(asked).toEqual([])
  vi.mocked(reviewImageBeforeSend).mockResolvedValueOnce(REVIEWED)
  expect(await recognizeImageWithModel(IMAGE, '截图识字')).toEqual({ status: 'ok', text: '第一条' })
  expect(asked[0]?.body).toMatchObject({
    temperature: 0,
    max_tokens: 4000,
    messages: [{ content: [{ type: 'text' }, { type: 'image_url', image_url: { url: REVIEWED } }] }],
  })
})

test('a failure says what to do about it', async () => {
  expect(await recognizeImageWithModel(IMAGE, '截图识字')).toMatchObject({
    message: expect.stringContaining('填写密钥'),
  })
  const { baseUrl } = await startModelService([
    fail(400, 'unknown variant `image_url`'),
    fail(500, 'request 4001 broke'),
    say(' '),
  ])
  connect(baseUrl)
  const messages = []
  for (let time = 0; time < 3; time++) messages.push(await recognizeImageWithModel(IMAGE, '截图识字'))
  expect(messages).toMatchObject([
    { message: '当前模型不支持图片，请在设置中改用支持看图的模型' },
    { message: expect.stringContaining('服务返回错误（500）：request 4001 broke') },
    { message: '未能从图片中识别出文字，请换一张更清晰的图片' },
  ])
})

test('an excuse for a picture that the model never got is no text', async () => {
  const excuse = '很抱歉，我无法直接查看图片。'
  const read = (prompt_tokens: number) => ({ usage: { prompt_tokens, completion_tokens: 9 } })
  const replies = [say(excuse), say(excuse, read(80)), say('【没有图片】', read(900)), say('第一条', read(900))]
  connect((await startModelService(replies)).baseUrl)
  const results = []
  for (const _reply of replies) results.push(await recognizeImageWithModel(IMAGE, '截图识字'))
  const unseen = { status: 'failed', message: expect.stringContaining('没有看到图片') }
  expect(results).toEqual([unseen, unseen, unseen, { status: 'ok', text: '第一条' }])
})

test('a file is read by its kind and its size', async () => {
  const { baseUrl, asked } = await startModelService([say('【图中文字】𠮷')])
  connect(baseUrl)
  const write = (name: string, size: number) => {
    fs.writeFileSync(path.join(folder, name), Buffer.alloc(size))
    return path.join(folder, name)
  }
  expect(await readImageText(write('照片.JPG', 3))).toEqual({
    status: 'ok',
    fileName: '照片.JPG',
    text: '𠮷',
    charCount: 1,
  })
  expect(JSON.stringify(asked[0]?.body)).toContain('data:image/jpeg;base64,AAAA')
  expect(await readImageText(write('扫描.tiff', 3))).toMatchObject({ message: expect.stringContaining('仅支持 png') })
  expect(await readImageText(write('大.png', 20 * 1024 * 1024 + 1))).toMatchObject({
    message: expect.stringContaining('超过 20MB'),
  })
  expect(await readImageText(path.join(folder, '没有.png'))).toMatchObject({
    message: expect.stringContaining('文件不存在'),
  })
})
