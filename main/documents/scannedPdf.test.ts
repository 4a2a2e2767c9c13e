// Scans are recognised by a real program of the test's own, which gets a real picture of each page.

import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { createCanvas } from '@napi-rs/canvas'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { makeTestFolder } from '../base/testFolder'
import { extractDocument } from './extractDocument'
import { setLocalOcrEngineProbe } from './localRecognition'
import { ocrImage, setOcrRunRecorder } from './recognizeImage'
import { ocrPdf } from './scannedPdf'
import { makeScanPdf } from './testDocuments'

// Each page is drawn and read by a program of its own.
vi.setConfig({ testTimeout: 30_000 })

const recordRun = vi.fn()
let folder: string

beforeEach(() => {
  folder = makeTestFolder()
  // So that the test sees what a recognition leaves behind.
  vi.spyOn(os, 'tmpdir').mockReturnValue(folder)
  setOcrRunRecorder(recordRun)
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllEnvs()
  recordRun.mockClear()
})

/** The script sees the image as "$1" and prints what the recognition is to say. */
function useProgram(script: string): void {
  const command = path.join(folder, 'recognise')
  fs.writeFileSync(command, `#!/bin/sh\n${script}\n`, { mode: 0o755 })
  setLocalOcrEngineProbe(() => ({ kind: 'macos', command }))
}

function writeScan(pageCount: number, edge?: number): string {
  const filePath = path.join(folder, 'scan.pdf')
  const jpeg = { data: createCanvas(20, 30).encodeSync('jpeg'), width: 20, height: 30 }
  fs.writeFileSync(filePath, makeScanPdf(Array(pageCount).fill(jpeg), edge))
  return filePath
}

test('the pages are read one by one, a blank one gives nothing, and no picture stays', async () => {
  useProgram(`
    [ "$(head -c 4 "$1" | tail -c 3)" = PNG ] && [ "$2" = zh-Hans,en-US ] || exit 9
    case "$1" in
      */page-1.png) echo '{"text": "第 一 条 甲 方 付 款 \\\\n\\\\n 金 额 12000 元 ", "confidence": 0.9, "engine": "vision"}' ;;
      */page-2.png) echo '{"text": " ", "confidence": 0.1, "engine": "vision"}' ;;
      */page-3.png) echo '{"text": "签字", "confidence": 0.7, "engine": "vision"}' ;;
      *) echo '{"text": "附件", "confidence": -1, "engine": "vision"}' ;;
    esac`)
  const progress = vi.fn()
  expect(await ocrPdf({ filePath: writeScan(5), maxPages: 4, onProgress: progress })).toEqual({
    paragraphs: ['第一条甲方付款', '金额12000元', '签字', '附件'],
    engine: 'vision',
    confidence: 0.8,
    pagesDone: 4,
    pagesTotal: 5,
    truncated: true,
  })
  expect(progress.mock.calls).toEqual([1, 2, 3, 4].map((page) => [{ page, total: 4 }]))
  expect(recordRun.mock.calls).toEqual([[{ engine: 'local', pages: 4 }]])
  expect(fs.readdirSync(folder).sort()).toEqual(['recognise', 'scan.pdf'])
})

test('a page that counts its size in pixels is drawn smaller', async () => {
  // The height of a PNG stands 20 bytes behind its beginning.
  useProgram(`printf '{"text": "%s", "confidence": 1}' $(od -An -j20 -N4 -tu1 "$1" | awk '{print $3 * 256 + $4}')`)
  expect(await ocrPdf({ filePath: writeScan(1, 9000) })).toMatchObject({ paragraphs: ['4000'], engine: 'local' })
  expect(await ocrPdf({ filePath: writeScan(1, 842) })).toMatchObject({ paragraphs: ['1684'] })
})

const unreadable = '文字识别的结果读不出来。重试一次；连续如此请反馈这份文件的情况。'
const failed = '本机文字识别没有跑通。换一张清晰些的图片，或改用云端识别。'

const failures = [
  { why: 'the program words its own failure', script: 'echo 图片太大 >&2; exit 3', message: '图片太大' },
  { why: 'it ends without a word', script: 'exit 1', message: failed },
  { why: 'it says too much', script: 'yes | head -c 9000000', message: failed },
  { why: 'it says nothing', script: 'exit 0', message: unreadable },
  { why: 'it says no JSON', script: 'echo 甲', message: unreadable },
  { why: 'it tells no confidence', script: `echo '{"text": "甲"}'`, message: unreadable },
  { why: 'it says null', script: 'echo null', message: unreadable },
]

test.each(failures)('a recognition fails when $why', async ({ script, message }) => {
  useProgram(script)
  await expect(ocrPdf({ filePath: writeScan(1) })).rejects.toThrow(message)
  expect(recordRun).not.toHaveBeenCalled()
  expect(fs.readdirSync(folder)).toHaveLength(2)
})

test('on Windows the system shell runs the script', async () => {
  const shell = path.join(folder, 'powershell.exe')
  fs.writeFileSync(shell, `#!/bin/sh\nprintf '{"text": "%s", "confidence": -1, "lines": 7}' "$*"`, { mode: 0o755 })
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
  setLocalOcrEngineProbe(() => ({ kind: 'windows', command: 'win-ocr.ps1' }))
  const text = '-NoProfile -ExecutionPolicy Bypass -File win-ocr.ps1 -ImagePath a b.png'
  expect(await ocrImage('a b.png')).toEqual({ text, confidence: -1, engine: 'local', lines: 7 })
  expect(recordRun.mock.calls).toEqual([[{ engine: 'local', pages: 1 }]])
})

test('a stop ends the program that reads a page, and no other begins', async () => {
  useProgram(`echo '{"text": "甲", "confidence": 1}'`)
  const stop = new AbortController()
  const stopAtSecondPage = ({ page }: { page: number }) => page === 2 && stop.abort()
  const filePath = writeScan(3)
  await expect(ocrPdf({ filePath, signal: stop.signal, onProgress: stopAtSecondPage })).rejects.toThrow(failed)
  expect(await ocrPdf({ filePath, signal: stop.signal })).toMatchObject({ paragraphs: [], pagesDone: 0 })
})

test('a scan is recognised only for those who allow it', async () => {
  useProgram(`echo '{"text": "甲", "confidence": 1}'`)
  const filePath = writeScan(1)
  await expect(extractDocument(filePath)).rejects.toThrow('该 PDF 没有可提取的文字层')
  expect(await extractDocument(filePath, { allowOcr: true })).toEqual({
    format: 'pdf',
    paragraphs: ['甲'],
    ocr: { engine: 'local', confidence: 1, pagesDone: 1, pagesTotal: 1, truncated: false },
  })
  useProgram(`echo '{"text": "", "confidence": 1}'`)
  await expect(extractDocument(filePath, { allowOcr: true })).rejects.toThrow('这份扫描件识别不出文字')
})
