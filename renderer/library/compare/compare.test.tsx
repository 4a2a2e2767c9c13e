// Two laws side by side: which pair is meant, and what a model is asked about it.

import { act, fireEvent, render, screen, within } from '@testing-library/react'
import { Activity } from 'react'
import { MemoryRouter, Route, Routes, useNavigate } from 'react-router'
import { expect, test, vi } from 'vitest'
import type { ChatMessage } from '../../../shared/ai/chat'
import type { Article, Law } from '../../../shared/library/laws'
import type { NoteInput } from '../../../shared/notes/notes'
import { stubBridge } from '../../app/testBridge'
import { useAppStore } from '../../base/store'
import { LawComparePage } from '../LawComparePage'

const laws = ['旧法', '新法'].map((title) => ({ id: title, title }) as Law)
const NAMES = [
  { articleNumber: 1, displayNumber: '第一条' },
  { articleNumber: 2, displayNumber: '第二条' },
  { articleNumber: 2001, displayNumber: '第二条之一' },
]
const articlesOf = (lawId: string) =>
  NAMES.slice(0, lawId === '旧法' ? 2 : 3).map(
    (name) =>
      ({
        ...name,
        id: lawId + name.articleNumber,
        lawId,
        lawTitle: lawId,
        path: [],
        text: `${lawId}的话`,
      }) as unknown as Article,
  )
const lastToast = () => useAppStore.getState().toasts.at(-1)?.message
const column = (title: string) => within(screen.getByRole('region', { name: title }))
const currentOf = (title: string) => column(title).getByRole('article', { current: true }).dataset.article

function Page({ isLocked = false }) {
  return (
    <Activity mode={isLocked ? 'hidden' : 'visible'}>
      <MemoryRouter>
        <LawComparePage />
      </MemoryRouter>
    </Activity>
  )
}

test('a pressed article finds its counterpart, and the explanation keeps this pair', async () => {
  Element.prototype.scrollIntoView = vi.fn()
  const startAiChat = vi.fn(async (_id: string, _messages: ChatMessage[], _feature: string) => {})
  const cancelAiChat = vi.fn(async (_id: string) => {})
  const saveAsNote = vi.fn(async (_input: NoteInput) => ({}) as never)
  const push = stubBridge({
    listLaws: async () => laws,
    listArticles: async (lawId) => articlesOf(lawId),
    ...{ startAiChat, cancelAiChat, saveAsNote },
  })
  const { rerender, unmount } = render(<Page />)
  fireEvent.click(await screen.findByRole('button', { name: 'AI 解读差异' }))
  expect(lastToast()).toBe('先点击任意一侧的条文，选择要解读的条款')

  fireEvent.click(await screen.findByRole('button', { name: '第二条之一' }))
  expect([currentOf('旧法'), currentOf('新法')]).toEqual(['旧法2', '新法2001'])
  fireEvent.click(screen.getByRole('button', { name: 'AI 解读差异' }))
  const [requestId = '', messages = [], feature] = startAiChat.mock.lastCall ?? []
  expect(feature).toBe('法条对照')
  expect(messages[1]?.content).toContain('\n\n【甲】《旧法》第二条\n旧法的话\n\n【乙】《新法》第二条之一\n新法的话')

  fireEvent.click(column('旧法').getByRole('button', { name: '第一条' }))
  act(() => push.onAiStreamEvent({ requestId, kind: 'chunk', delta: '增加一条。' }))
  await screen.findByText('增加一条。')
  fireEvent.click(screen.getByRole('button', { name: '停止' }))
  expect(cancelAiChat).toHaveBeenCalledWith(requestId)
  fireEvent.click(screen.getByRole('button', { name: '存为笔记' }))
  await vi.waitFor(() => expect(lastToast()).toBe('已存为笔记'), 10_000)
  expect(saveAsNote).toHaveBeenCalledWith({
    title: '[对照解读] 第二条 · 旧法 ⇄ 第二条之一 · 新法',
    content: '> 对照：第二条 · 旧法 ⇄ 第二条之一 · 新法\n\n增加一条。',
    tags: ['对照解读'],
    articleIds: ['旧法2', '新法2001'],
  })

  fireEvent.click(screen.getByRole('button', { name: 'AI 解读差异' }))
  const secondId = startAiChat.mock.lastCall?.[0]
  // A lock hides the page, and the answer goes on. Whoever leaves has done with it.
  window.location.hash = '#/compare'
  rerender(<Page isLocked />)
  rerender(<Page />)
  expect(cancelAiChat).toHaveBeenCalledTimes(1)
  window.location.hash = '#/laws'
  unmount()
  expect(cancelAiChat).toHaveBeenLastCalledWith(secondId)
})

test('who follows a citation of the explanation and comes back finds it again', async () => {
  const startAiChat = vi.fn(async (_id: string) => {})
  const push = stubBridge({
    listLaws: async () => laws,
    listArticles: async (lawId) => articlesOf(lawId),
    startAiChat,
    resolveLawRefs: async ([ref]) =>
      ref ? [{ ...ref, lawId: 'x', resolvedLawTitle: '新法', status: 'effective' }] : [],
  })
  render(
    <MemoryRouter initialEntries={['/compare']}>
      <Routes>
        <Route path="/compare" element={<LawComparePage />} />
        <Route path="*" element={<BackButton />} />
      </Routes>
    </MemoryRouter>,
  )
  fireEvent.click(await screen.findByRole('button', { name: '第二条之一' }))
  fireEvent.click(screen.getByRole('button', { name: 'AI 解读差异' }))
  const requestId = startAiChat.mock.lastCall?.[0] ?? ''
  act(() => {
    push.onAiStreamEvent({ requestId, kind: 'chunk', delta: '见《新法》第一条。' })
    push.onAiStreamEvent({ requestId, kind: 'done', isCutOff: false, doubts: [] })
  })
  fireEvent.click(await screen.findByRole('link', { name: '《新法》第一条' }))
  fireEvent.click(await screen.findByRole('button', { name: '后退' }))
  await screen.findByRole('link', { name: '《新法》第一条' })
})

function BackButton() {
  const navigate = useNavigate()
  return (
    <button type="button" onClick={() => void navigate(-1)}>
      后退
    </button>
  )
}

test('a law is chosen by a few characters of its title', async () => {
  const listArticles = vi.fn(async (lawId: string) => articlesOf(lawId))
  stubBridge({ listLaws: async () => [...laws, { id: 'x', title: '新法实施条例' } as Law], listArticles })
  render(<LawComparePage />, { wrapper: MemoryRouter })
  fireEvent.click(await screen.findByRole('button', { name: '选择法规：旧法' }))
  const field = screen.getByRole('searchbox', { name: '筛选法规' })
  fireEvent.change(field, { target: { value: '新法' } })
  fireEvent.keyDown(field, { key: 'Enter' })
  expect(screen.getAllByRole('button', { name: '选择法规：新法' })).toHaveLength(2)
  fireEvent.click(screen.getAllByRole('button', { name: '选择法规：新法' })[0] as HTMLElement)
  fireEvent.click(screen.getByRole('button', { name: '选择法规…' }))
  await screen.findByText('在上方选择一部法规开始对照。')
})

test('a law before and after its amendment is told apart, in its column and for the model', async () => {
  const startAiChat = vi.fn(async (_id: string, _messages: ChatMessage[]) => {})
  const years = ['2018', '2023'].map((id) => ({ id, title: '公司法', promulgationDate: `${id}-12-29` }) as Law)
  const listArticles = async (lawId: string) => articlesOf(lawId).map((article) => ({ ...article, lawTitle: '公司法' }))
  stubBridge({ listLaws: async () => years, listArticles, startAiChat })
  render(<LawComparePage />, { wrapper: MemoryRouter })
  await screen.findByRole('region', { name: '公司法（2023-12-29）' })
  fireEvent.click(await column('公司法（2018-12-29）').findByRole('button', { name: '第二条' }))
  fireEvent.click(screen.getByRole('button', { name: 'AI 解读差异' }))
  const question = startAiChat.mock.lastCall?.[1][1]?.content
  expect(question).toContain('【甲】《公司法（2018-12-29）》第二条')
  expect(question).toContain('【乙】《公司法（2023-12-29）》第二条')
})
