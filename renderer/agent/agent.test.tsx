// The assistant's panel: what it shows of a run, which answers count, and what the next task takes along.

import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AgentEvent, AgentRunRequest, AgentStart } from '../../shared/agent/runs'
import { AskAssistantCard } from '../ai/AskAssistantCard'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from '../base/store'
import { AgentPanel } from './AgentPanel'
import { sendTask, useAssistantRun } from './assistantRun'

const folderSubject = { bot: 'folder-bot', entry: 'folder', folderId: 'a' } as const
const searchSubject = { bot: 'search-bot', entry: 'search', folderId: null } as const

let runs = 0
const startAgentRun = vi.fn<(request: AgentRunRequest) => Promise<AgentStart>>()
const approveAgentStep = vi.fn(async () => {})
const cancelAgentRun = vi.fn(async () => {})
const onClose = vi.fn()
let push: ReturnType<typeof stubBridge>

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  startAgentRun.mockImplementation(async () => ({ runId: `run-${++runs}` }))
  push = stubBridge({
    startAgentRun,
    approveAgentStep,
    cancelAgentRun,
    setAgentVisibility: async () => {},
    listAgentBots: async () => [
      { id: 'folder-bot', label: '案件助手', entry: 'folder', examples: ['按送达日排一下期限'] },
    ],
    listFolders: async () =>
      [
        { id: 'a', name: '甲案' },
        { id: 'b', name: '乙案' },
      ] as never,
  })
})
afterEach(() => {
  vi.useRealTimers()
  useAssistantRun.setState({
    status: 'idle',
    task: null,
    plan: [],
    steps: [],
    answer: '',
    changes: '',
    approval: null,
    error: '',
  })
})

const tell = (...events: AgentEvent[]) =>
  act(async () => {
    for (const event of events) push.onAgentEvent({ ...event, runId: `run-${runs}` })
  })
const wait = (ms: number) => act(async () => void (await vi.advanceTimersByTimeAsync(ms)))

async function openPanel(props: Partial<Parameters<typeof AgentPanel>[0]> = {}) {
  render(
    <MemoryRouter>
      <AgentPanel isOpen bot="folder-bot" folderId="a" onClose={onClose} {...props} />
    </MemoryRouter>,
  )
  await wait(0)
}

const ask = (seq: number, risk: 'local_write' | 'egress' = 'local_write'): AgentEvent[] => [
  { kind: 'tool_call', seq, tool: 'note_create', argsSummary: '' },
  { kind: 'approval_request', seq, tool: 'note_create', risk, summary: `第 ${seq} 步`, diff: undefined },
]

test('a task runs from its example to the answer, and names its case', async () => {
  await openPanel()
  expect(screen.getByRole('complementary', { name: '办案助手' }).textContent).toContain('案件助手甲案')
  fireEvent.click(screen.getByText('按送达日排一下期限'))
  await wait(0)
  expect(startAgentRun.mock.lastCall?.[0]).toMatchObject({
    bot: 'folder-bot',
    entry: 'folder',
    folderId: 'a',
    context: [],
  })
  screen.getByText('正在安排任务步骤…')
  await tell({ kind: 'plan', steps: ['查', '答'] }, { kind: 'tool_call', seq: 2, tool: 'law_search', argsSummary: '' })
  screen.getByText('正在检索法条')
  await tell({ kind: 'tool_result', seq: 2, digest: '命中 3 条', outcome: 'success' })
  screen.getByText('已检索法条')
  screen.getByText('正在核对结果并安排下一步…')
  await tell({ kind: 'text', delta: '可以**退**' }, { kind: 'done', changes: '这次没有存入或改动任何内容。' })
  screen.getByText('退')
  screen.getByText('这次没有存入或改动任何内容。')
  screen.getByRole('button', { name: '重试任务' })
})

test('a card takes one answer, and none before anybody can have read it', async () => {
  await openPanel()
  await act(() => sendTask('记一条', folderSubject))
  await tell(...ask(2))
  const allow = () => fireEvent.click(screen.getByRole('button', { name: '允许这次' }))
  allow()
  expect(approveAgentStep).not.toHaveBeenCalled()
  await wait(600)
  allow()
  allow()
  expect(approveAgentStep.mock.calls).toEqual([[`run-${runs}`, 2, 'allow_once']])
  await tell({ kind: 'tool_result', seq: 2, digest: '已存', outcome: 'success' }, ...ask(4, 'egress'))
  // The second click of a double click meets the next card.
  allow()
  expect(approveAgentStep).toHaveBeenCalledTimes(1)
  expect(screen.queryByText('本次任务中允许此操作')).toBeNull()
  await wait(600)
  fireEvent.keyDown(document.body, { key: 'Enter', repeat: true })
  fireEvent.keyDown(screen.getByLabelText('交代任务'), { key: 'Enter' })
  const button = screen.getByRole('button', { name: '停止' })
  button.focus()
  fireEvent.keyDown(button, { key: 'Enter' })
  expect(approveAgentStep).toHaveBeenCalledTimes(1)
  fireEvent.keyDown(button, { key: 'Escape' })
  expect(approveAgentStep.mock.lastCall).toEqual([`run-${runs}`, 4, 'deny'])
  expect(onClose).not.toHaveBeenCalled()
  await tell({ kind: 'tool_result', seq: 4, digest: '', outcome: 'denied' }, ...ask(6))
  await wait(600)
  button.blur()
  fireEvent.keyDown(document.body, { key: 'Enter' })
  expect(approveAgentStep.mock.lastCall).toEqual([`run-${runs}`, 6, 'allow_once'])
  await tell({ kind: 'tool_result', seq: 6, digest: '', outcome: 'success' })
  fireEvent.keyDown(button, { key: 'Escape' })
  expect(onClose).toHaveBeenCalled()
})

test('a stop reaches a run whose id is not known yet, and none reads as stopped that was done', async () => {
  await openPanel()
  let answer: (start: AgentStart) => void = () => {}
  startAgentRun.mockImplementation(() => new Promise((resolve) => (answer = resolve)))
  void sendTask('慢', folderSubject)
  await wait(0)
  fireEvent.click(screen.getByRole('button', { name: '停止' }))
  await wait(0)
  expect(cancelAgentRun).toHaveBeenCalledWith('')
  screen.getByText('已停止。已确认并完成的操作仍保留。')
  await act(async () => answer({ runId: `run-${++runs}` }))

  startAgentRun.mockImplementation(async () => ({ runId: `run-${++runs}` }))
  await act(() => sendTask('快', folderSubject))
  cancelAgentRun.mockImplementationOnce(async () => push.onAgentEvent({ kind: 'done', runId: `run-${runs}` }))
  fireEvent.click(screen.getByRole('button', { name: '停止' }))
  await wait(0)
  expect(useAssistantRun.getState().status).toBe('done')
})

test('earlier tasks go along with the next one on the same subject, and a retry gets what it had', async () => {
  const contextOf = () => startAgentRun.mock.lastCall?.[0].context?.map(({ prompt }) => prompt).join('')
  for (const prompt of '一二三四五六') {
    await sendTask(prompt, folderSubject)
    push.onAgentEvent({ kind: 'text', delta: '答', runId: `run-${runs}` })
    push.onAgentEvent({ kind: 'done', changes: '没有存入', runId: `run-${runs}` })
  }
  expect(contextOf()).toBe('二三四五')
  expect(startAgentRun.mock.lastCall?.[0].context?.[0]?.answer).toBe('答\n没有存入')
  await openPanel()
  fireEvent.click(screen.getByRole('button', { name: '重试任务' }))
  await wait(0)
  expect(startAgentRun.mock.lastCall?.[0].prompt).toBe('六')
  expect(contextOf()).toBe('二三四五')
  await tell({ kind: 'done' })
  await act(() => sendTask('七', searchSubject))
  expect(contextOf()).toBe('')
})

test('who says 继续 after a stop is understood, and what was stopped before it was sent stays here', async () => {
  const answerOf = () => startAgentRun.mock.lastCall?.[0].context?.map(({ answer }) => answer)
  await sendTask('别的', searchSubject)
  push.onAgentEvent({ kind: 'done', runId: `run-${runs}` })
  await sendTask('把客户的底线记下来', folderSubject)
  push.onAgentEvent({ kind: 'canceled', runId: `run-${runs}` })
  await sendTask('记三次开庭', folderSubject)
  expect(answerOf()).toEqual([])
  push.onAgentEvent({ kind: 'plan', steps: ['记'], runId: `run-${runs}` })
  push.onAgentEvent({ kind: 'error', message: '连不上', changes: '这次办成的：一次', runId: `run-${runs}` })
  await sendTask('继续', folderSubject)
  expect(answerOf()).toEqual(['（这个任务中途停下，没有办完。）\n这次办成的：一次'])
  push.onAgentEvent({ kind: 'done', runId: `run-${runs}` })
})

test('the first events may come before the answer to the start; those of an earlier run say nothing', async () => {
  await sendTask('旧', folderSubject)
  const old = `run-${runs}`
  push.onAgentEvent({ kind: 'error', message: '坏了', runId: old })
  startAgentRun.mockImplementation(async () => {
    push.onAgentEvent({ kind: 'done', runId: old })
    push.onAgentEvent({ kind: 'plan', steps: ['新'], runId: 'new' })
    return { runId: 'new' }
  })
  await sendTask('新', folderSubject)
  expect(useAssistantRun.getState()).toMatchObject({ status: 'running', plan: ['新'] })
  push.onAgentEvent({ kind: 'done', runId: 'new' })
  startAgentRun.mockImplementation(async () => ({ error: '请先填写密钥' }))
  await sendTask('无', folderSubject)
  expect(useAssistantRun.getState()).toMatchObject({ status: 'error', error: '请先填写密钥' })
})

test('material that a page shows in place of other goes to the panel that was opened from there', async () => {
  const desk = (sourceContext?: string) => <AskAssistantCard bot="review-bot" hint="" sourceContext={sourceContext} />
  const material = () => useAppStore.getState().assistant.sourceContext
  const { rerender } = render(desk('甲合同'))
  fireEvent.click(screen.getByRole('button', { name: /审查助手/ }))
  rerender(desk('乙合同'))
  expect(material()).toBe('乙合同')
  rerender(desk())
  expect(material()).toBeUndefined()
  useAppStore.getState().openAssistant('folder-bot', 'a')
  rerender(desk('丙合同'))
  expect(material()).toBeUndefined()
})

test('the assistant that is called beside a case speaks of that case, and of the next one on screen', () => {
  const { showFolder, toggleAssistant } = useAppStore.getState()
  const folderId = () => useAppStore.getState().assistant.folderId
  useAppStore.getState().closeAssistant()
  showFolder('a')
  toggleAssistant()
  expect(folderId()).toBe('a')
  showFolder('b')
  expect(folderId()).toBe('b')
  toggleAssistant()
  showFolder(null)
  toggleAssistant()
  expect(folderId()).toBeNull()
  toggleAssistant()
})

test('a finished run names its case once the panel is about another', async () => {
  await act(() => sendTask('排期限', folderSubject))
  await openPanel()
  const panel = () => screen.getByRole('complementary', { name: '办案助手' }).textContent
  expect(panel()).toContain('甲案停止排期限')
  cleanup()
  await tell({ kind: 'done' })
  await openPanel({ folderId: 'b' })
  expect(panel()).toContain('乙案甲案排期限')
})

test('new material is named until it was sent', async () => {
  const sourceContext = JSON.stringify({ fileName: '采购"合同".docx', clauses: [] })
  await openPanel({ sourceContext })
  screen.getByText('已带入当前页面材料「采购"合同".docx」；发送任务后交给模型核对。')
  cleanup()
  await openPanel({ sourceContext: '长'.repeat(60_001) })
  screen.getByText('已带入当前页面材料（太长，只有前一部分）；发送任务后交给模型核对。')
  cleanup()
  await openPanel({ sourceContext })
  await act(() => sendTask('审', { ...folderSubject, sourceContext }))
  await tell({ kind: 'done' })
  expect(screen.queryByText(/已带入当前页面材料/)).toBeNull()
})
