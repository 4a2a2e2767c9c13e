// A document goes in, and what comes out is kept, but for what is only half there.

import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import type { DocumentTextResult } from '../../shared/documents/documents'
import type { Bridge } from '../../shared/operations'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from '../base/store'
import { DocumentDigestPage } from './DocumentDigestPage'
import { handleDigestDrop } from './readDocuments'

const saveAiRecord = vi.fn<Bridge['saveAiRecord']>()
const saveAsNote = vi.fn<Bridge['saveAsNote']>()
let startAiChat: ReturnType<typeof vi.fn<Bridge['startAiChat']>>
let push: ReturnType<typeof stubBridge>
/** By path. A file that isn't here can't be read. */
let texts: Record<string, string | Promise<string>>

beforeEach(() => {
  saveAiRecord.mockReset().mockResolvedValue({} as never)
  saveAsNote.mockReset().mockResolvedValue({} as never)
  startAiChat = vi.fn<Bridge['startAiChat']>(() => new Promise(() => {}))
  texts = { '/甲/判决.v2.txt': '原文' }
  push = stubBridge({
    startAiChat,
    saveAiRecord,
    saveAsNote,
    cancelAiChat: async () => {},
    getAiSettings: async () => ({ hasApiKey: true }) as never,
    listAiRecords: async () => [],
    async extractDocumentTextPath(filePath): Promise<DocumentTextResult> {
      if (filePath === '/甲/扫描.pdf' && !texts[filePath]) {
        return { status: 'failed', message: '没有本机文字识别。', filePath, cloudSuggestion: '可以改用云端识别。' }
      }
      const text = await texts[filePath]
      if (text === undefined) return { status: 'failed', message: '读不出来' }
      return { status: 'ok', fileName: filePath.split('/').at(-1) ?? '', filePath, text, charCount: text.length }
    },
    cloudOcrDocumentPath: async (filePath) => ({
      status: 'ok',
      fileName: '扫描.pdf',
      filePath,
      text: '甲',
      charCount: 1,
      ocr: { engine: 'cloud-vlm', pagesDone: 1, pagesTotal: 1, confidence: -1, truncated: false },
    }),
  })
  render(
    <MemoryRouter>
      <DocumentDigestPage />
    </MemoryRouter>,
  )
})

const drop = (...paths: string[]) => act(() => handleDigestDrop(paths))
const press = async (name: string) => fireEvent.click(await screen.findByRole('button', { name }))

async function answer(text: string, ...end: ['done' | 'error'] | []) {
  const requestId = startAiChat.mock.lastCall?.[0] ?? ''
  await act(async () => {
    push.onAiStreamEvent({ requestId, kind: 'chunk', delta: text })
    if (end[0] === 'done') push.onAiStreamEvent({ requestId, kind: 'done', isCutOff: false, doubts: [] })
    if (end[0] === 'error') push.onAiStreamEvent({ requestId, kind: 'error', message: '服务忙' })
    await new Promise((resolve) => setTimeout(resolve, 90))
  })
}

test('a finished result is archived, and can become a note', async () => {
  await drop('/甲/判决.v2.txt')
  await press('文书分析')
  await answer('## 总体评价\n充分。\n', 'done')
  const payload = { fileName: '判决.v2.txt', mode: 'judgment', task: 'analysis', text: '## 总体评价\n充分。\n' }
  await waitFor(() => expect(saveAiRecord).toHaveBeenCalledWith('digest', '判决.v2.txt', payload, expect.any(String)))
  await press('存为笔记')
  await waitFor(() => expect(saveAsNote).toHaveBeenCalled())
  expect(saveAsNote.mock.lastCall?.[0]).toEqual({
    title: '[文书分析] 判决.v2',
    content:
      '> 来源：《判决.v2.txt》AI 文书分析（未接触案卷证据，仅供研究参考，不构成法律意见）\n\n## 总体评价\n充分。',
    tags: ['文书分析'],
    articleIds: [],
  })
})

test('courts call all their judgments alike: the case number tells them apart', async () => {
  texts['/甲/民事判决书.txt'] = '某某人民法院\n民事判决书\n(2026)京0105民初1001号\n原告……（2025）京0105民初9号'
  await drop('/甲/民事判决书.txt')
  await press('生成摘要')
  await answer('要点。', 'done')
  await waitFor(() => expect(saveAiRecord.mock.lastCall?.[1]).toBe('民事判决书.txt （2026）京0105民初1001号'))
  await press('存为笔记')
  await waitFor(() => expect(saveAsNote).toHaveBeenCalled())
  expect(saveAsNote.mock.lastCall?.[0].title).toBe('[文书摘要] 民事判决书 （2026）京0105民初1001号')
})

test('what was not read stands in the result, its record and its note', async () => {
  texts['/甲/长.txt'] = '长'.repeat(30_001)
  await drop('/甲/长.txt')
  await press('生成摘要')
  await answer('要点。', 'done')
  const unread = '要点。\n\n> ⚠️ 材料没有读全：《长.txt》只读了前 30,000 字。'
  await waitFor(() => expect(saveAiRecord.mock.lastCall?.[2]).toMatchObject({ text: unread }))
  await press('存为笔记')
  await waitFor(() => expect(saveAsNote.mock.lastCall?.[0].content).toContain(unread))
})

test('a broken-off result says so and is not archived, and an empty one is no success', async () => {
  await drop('/甲/判决.v2.txt')
  await press('生成摘要')
  await answer('一半 ', 'error')
  await screen.findByText('⚠️ 生成在此处中断，以上内容不完整。')
  await press('重新生成摘要')
  await answer(' ', 'done')
  expect(useAppStore.getState().toasts.at(-1)).toMatchObject({ tone: 'danger' })
  expect(saveAiRecord).not.toHaveBeenCalled()
})

test('a file that can not be read changes nothing', async () => {
  texts['/甲/诉状.txt'] = '诉状'
  await drop('/甲/判决.v2.txt', '/甲/诉状.txt')
  await press('开始归纳')
  await answer('## 时间线')
  await drop('/甲/坏.docx')
  await screen.findByText('《坏.docx》提取失败：读不出来')
  await answer('，写完了', 'done')
  await screen.findByText('时间线，写完了')
  expect(saveAiRecord.mock.lastCall?.slice(1, 3)).toEqual([
    '判决.v2.txt 等 2 份',
    { fileNames: ['判决.v2.txt', '诉状.txt'], task: 'bundle', text: '## 时间线，写完了' },
  ])
  // The result was made of both, whatever leaves the page afterwards.
  fireEvent.click(screen.getByText('2 份文件'))
  fireEvent.click((await screen.findAllByRole('button', { name: '移除' }))[0] as HTMLElement)
  await press('存为笔记')
  await waitFor(() => expect(saveAsNote).toHaveBeenCalled())
  expect(saveAsNote.mock.lastCall?.[0]).toMatchObject({
    title: '[卷宗归纳] 判决.v2 等 2 份',
    content: expect.stringContaining('《判决.v2.txt》、《诉状.txt》'),
  })
})

test('a scan that this machine can’t read goes to the model service when the user asks, alone or in a case file', async () => {
  await drop('/甲/扫描.pdf')
  await screen.findByText('《扫描.pdf》提取失败：没有本机文字识别。')
  await press('云端识别')
  await screen.findByRole('heading', { name: '扫描.pdf' })
  expect(screen.queryByText(/提取失败/)).toBeNull()
  // Its numbers are to be checked against the paper.
  fireEvent.click(screen.getByText('识别出的文字'))
  expect((await screen.findByText('甲')).tagName).toBe('DIV')

  await drop('/甲/判决.v2.txt', '/甲/扫描.pdf', '/甲/缺.pdf')
  await press('云端识别')
  await screen.findByText(/已加入 2 份/)
  expect(screen.getAllByText(/提取失败/).map((line) => line.textContent)).toEqual(['《缺.pdf》提取失败：读不出来'])
})

test('a document is taken for a judgment again after one that was none', async () => {
  await drop('/甲/判决.v2.txt')
  await press('通用长文')
  expect(screen.queryByRole('button', { name: '文书分析' })).toBeNull()
  texts['/甲/二审判决.txt'] = '原文'
  await drop('/甲/二审判决.txt')
  await screen.findByRole('button', { name: '文书分析' })
})

test('a scan that is read late does not replace the document opened since', async () => {
  let finish = (_: string) => {}
  texts['/甲/扫描.pdf'] = new Promise((resolve) => (finish = resolve))
  const late = handleDigestDrop(['/甲/扫描.pdf'])
  await drop('/甲/判决.v2.txt')
  finish('扫描件')
  await act(() => late)
  expect(screen.getByRole('heading', { name: '判决.v2.txt' })).toBeTruthy()
})

test('a result that a closing window could not archive is archived by the next one', async () => {
  const payload = { fileName: '判决.txt', mode: 'judgment', task: 'summary', text: '摘要' }
  await kestrane.keepTyped({ id: '1', place: 'unsaved digest-1', value: { id: '1', title: '判决.txt', payload } })
  render(
    <MemoryRouter>
      <DocumentDigestPage />
    </MemoryRouter>,
  )
  await waitFor(() => expect(saveAiRecord).toHaveBeenCalledWith('digest', '判决.txt', payload, '1'))
  await waitFor(async () => expect(await kestrane.listTypedPlaces('')).toEqual([]))
})
