// What a page gets for the documents that its user chooses or drops.

import fs from 'node:fs'
import path from 'node:path'
import { createCanvas } from '@napi-rs/canvas'
import { dialog } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import { makeTestFolder } from '../base/testFolder'
import { setCloudOcrCaller } from './cloudRecognition'
import { readDocumentText } from './documentTexts'
import { documentHandlers } from './handlers'
import { setLocalOcrEngineProbe } from './localRecognition'
import { makeScanPdf } from './testDocuments'

vi.mock('electron', () => ({ dialog: { showOpenDialog: vi.fn() } }))

const push = vi.fn()
const task = { windowId: 1, signal: new AbortController().signal, push }
let folder: string

beforeEach(() => {
  vi.clearAllMocks()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  folder = makeTestFolder()
})

function write(name: string, content: string | Uint8Array): string {
  const filePath = path.join(folder, name)
  fs.writeFileSync(filePath, content)
  return filePath
}

function choose(...filePaths: string[]): void {
  vi.mocked(dialog.showOpenDialog).mockResolvedValue({ canceled: filePaths.length === 0, filePaths })
}

const filters = [{ name: '文档', extensions: ['docx', 'doc', 'pdf', 'pages', 'md', 'txt'] }]

test('a chosen document comes as text, with its characters counted as a reader counts them', async () => {
  const filePath = write('诉状.txt', '原告𠮷野\n\n被告')
  choose(filePath)
  expect(await documentHandlers.pickDocumentText(task)).toEqual({
    status: 'ok',
    fileName: '诉状.txt',
    filePath,
    text: '原告𠮷野\n被告',
    charCount: 7,
  })
  expect(dialog.showOpenDialog).toHaveBeenCalledWith({ title: '选择文书', properties: ['openFile'], filters })
  choose()
  expect(await documentHandlers.pickDocumentText(task)).toEqual({ status: 'canceled' })
})

test('a damaged file among several holds up no other', async () => {
  choose(write('一.txt', '一'), write('二.docx', '二'), write('三.txt', '三'))
  expect(await documentHandlers.pickDocumentTexts(task)).toMatchObject({
    status: 'ok',
    files: [
      { status: 'ok', fileName: '一.txt', text: '一' },
      { status: 'failed', fileName: '二.docx', message: expect.stringContaining('没能读开这份 docx 文件') },
      { status: 'ok', fileName: '三.txt', text: '三' },
    ],
  })
  expect(dialog.showOpenDialog).toHaveBeenCalledWith({
    title: '选择卷宗文件（可多选）',
    properties: ['openFile', 'multiSelections'],
    filters,
  })
  choose()
  expect(await documentHandlers.pickDocumentTexts(task)).toEqual({ status: 'canceled' })
})

function recognizeAs(text: string, confidence: number): void {
  const command = write('recognise', `#!/bin/sh\necho '${JSON.stringify({ text, confidence })}'`)
  fs.chmodSync(command, 0o755)
  setLocalOcrEngineProbe(() => ({ kind: 'macos', command }))
}

test('a scan tells its page how far it is, and how it was read', async () => {
  const jpeg = { data: createCanvas(20, 30).encodeSync('jpeg'), width: 20, height: 30 }
  const filePath = write('扫描.pdf', makeScanPdf([jpeg, jpeg]))
  recognizeAs('甲', 0.45)
  const answer = await documentHandlers.extractDocumentTextPath(task, filePath)
  const ocr = { engine: 'local', confidence: 0.45, pagesDone: 2, pagesTotal: 2, truncated: false }
  expect(answer).toEqual({ status: 'ok', fileName: '扫描.pdf', filePath, text: '甲\n甲', charCount: 3, ocr })
  expect(push.mock.calls).toEqual([1, 2].map((page) => ['onDocumentOcrProgress', { page, total: 2 }]))
})

const offers = [
  { text: '甲', confidence: 0.92, offer: undefined },
  { text: '甲', confidence: 0.6, offer: undefined },
  { text: '甲', confidence: 0.585, offer: expect.stringContaining('本机识别的准确度偏低（59%）') },
  { text: '甲', confidence: -1, offer: expect.stringContaining('Windows 的识别引擎不提供准确度评分') },
  { text: ' ', confidence: 0.9, offer: '可以改用云端识别（会把图片发到你配置的模型服务）。' },
]

test.each(offers)('once there is a cloud road, "$text" read with $confidence offers $offer', async (scan) => {
  const jpeg = { data: createCanvas(20, 30).encodeSync('jpeg'), width: 20, height: 30 }
  const filePath = write('扫描.pdf', makeScanPdf([jpeg]))
  recognizeAs(scan.text, scan.confidence)
  setCloudOcrCaller(async () => '')
  const answer = await readDocumentText(task, filePath)
  expect(answer).toMatchObject({ filePath })
  expect(answer.cloudSuggestion).toEqual(scan.offer)
})

test('a scan that can not be read here keeps its path, for another try', async () => {
  setLocalOcrEngineProbe(() => ({ kind: 'none', command: '' }))
  const jpeg = { data: createCanvas(20, 30).encodeSync('jpeg'), width: 20, height: 30 }
  const filePath = write('扫描.pdf', makeScanPdf([jpeg]))
  expect(await documentHandlers.extractDocumentTextPath(task, filePath)).toEqual({
    status: 'failed',
    message: '这个系统上还没有本机文字识别。',
    filePath,
    cloudSuggestion: '可以改用云端识别（会把图片发到你配置的模型服务）。',
  })
})

test('the model service reads a scan page by page, past the blank ones', async () => {
  setLocalOcrEngineProbe(() => ({ kind: 'none', command: '' }))
  const jpeg = { data: createCanvas(20, 30).encodeSync('jpeg'), width: 20, height: 30 }
  const filePath = write('扫描.pdf', makeScanPdf([jpeg, jpeg, jpeg]))
  const texts = ['第一条\n甲方付款', '', '签字']
  const ask = vi.fn(async (_base64: string, _mimeType: string) => texts.shift() ?? '')
  setCloudOcrCaller(ask)
  expect(await documentHandlers.cloudOcrDocumentPath(task, filePath)).toEqual({
    status: 'ok',
    fileName: '扫描.pdf',
    filePath,
    text: '第一条\n甲方付款\n签字',
    charCount: 11,
    ocr: { engine: 'cloud-vlm', confidence: -1, pagesDone: 3, pagesTotal: 3, truncated: false },
  })
  expect(ask.mock.calls[0]?.slice(0, 2)).toEqual([expect.stringMatching(/^iVBOR/), 'image/png'])

  ask.mockImplementation(async () => {
    if (ask.mock.calls.length % 3 === 0) throw new Error('已取消：图片未发送')
    return '甲'
  })
  const message = '第 3 页没有识别：已取消：图片未发送。前 2 页的图片已经发给模型服务。'
  expect(await documentHandlers.cloudOcrDocumentPath(task, filePath)).toMatchObject({ status: 'failed', message })
})
