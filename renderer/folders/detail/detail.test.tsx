import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import type { FolderDetail, FolderEvent, FolderFile } from '../../../shared/folders/folders'
import type { Bridge } from '../../../shared/operations'
import { stubBridge } from '../../app/testBridge'
import { useAppStore } from '../../base/store'
import { today } from '../../ui/localTime'
import { DeadlineCard } from './DeadlineCard'
import { FolderDeadlinesTab } from './FolderDeadlinesTab'
import { dismissNewFiles } from './FolderFiles'
import type { FolderActions } from './folderActions'
import { saveFolderSummaryAsNote, stopFolderSummary, summarizeFolder } from './folderSummary'
import { KeyDateDialog } from './KeyDateDialog'

const event = {
  id: 'e',
  kind: 'deadline',
  basis: '送达回证',
  title: '上诉期',
  date: '2026-01-05',
  daysLeft: 3,
  status: 'done',
  explain: [],
}

const actions: FolderActions = {
  run: async (action) => void (await action()),
  openTab() {},
  addKeyDate() {},
  pasteShorthand() {},
}

test('a date that could not be stored is not said to be changed, and stays in its dialog', async () => {
  const refuse = async () => {
    throw new Error('磁盘空间不足，这一步没有保存。')
  }
  stubBridge({ updateFolderDeadline: refuse })
  render(
    <MemoryRouter>
      <DeadlineCard folderId="f" event={event as unknown as FolderEvent} actions={actions} />
    </MemoryRouter>,
  )
  fireEvent.click(screen.getByRole('button', { name: '修改上诉期的日期' }))
  fireEvent.change(screen.getByLabelText('届满日'), { target: { value: '2999-01-01' } })
  fireEvent.click(screen.getByRole('button', { name: '保存' }))
  await waitFor(() =>
    expect(useAppStore.getState().toasts).toMatchObject([{ message: expect.stringMatching(/磁盘空间不足/) }]),
  )
  expect(screen.getByLabelText('届满日')).toHaveProperty('value', '2999-01-01')
  expect(screen.getByRole('button', { name: '保存' })).toHaveProperty('ariaDisabled', null)
})

test('a hearing that was deleted elsewhere is not said to be corrected', async () => {
  stubBridge({ updateFolderAnchor: async () => [] })
  const hearing = { ...event, kind: 'anchor', anchorType: 'hearing', title: '开庭', date: '2999-01-01', status: 'open' }
  const detail = { folder: { id: 'f' }, events: [hearing], matter: '' } as unknown as FolderDetail
  render(<FolderDeadlinesTab detail={detail} actions={actions} />)
  fireEvent.click(screen.getByRole('button', { name: '修改开庭' }))
  fireEvent.click(screen.getByRole('button', { name: '记下日期' }))
  await waitFor(() =>
    expect(useAppStore.getState().toasts).toMatchObject([{ message: expect.stringMatching(/已经被删除，没有改成/) }]),
  )
})

test('a completed deadline that is moved to a day to come is open again, one moved back is not', async () => {
  const updateFolderDeadline = vi.fn(async () => [])
  stubBridge({ updateFolderDeadline })
  render(
    <MemoryRouter>
      <DeadlineCard folderId="f" event={event as unknown as FolderEvent} actions={actions} />
    </MemoryRouter>,
  )
  for (const date of ['2999-01-01', '2000-01-01']) {
    fireEvent.click(screen.getByRole('button', { name: '修改上诉期的日期' }))
    const field = screen.getByLabelText('届满日')
    // While a year is typed, the field gives such a date.
    fireEvent.change(field, { target: { value: '0002-01-01' } })
    expect(screen.getByRole('button', { name: '保存' })).toHaveProperty('ariaDisabled', 'true')
    fireEvent.change(field, { target: { value: date } })
    fireEvent.click(screen.getByRole('button', { name: '保存' }))
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  }
  expect(updateFolderDeadline.mock.calls).toEqual([
    ['f', 'e', { date: '2999-01-01', status: 'open' }],
    ['f', 'e', { date: '2000-01-01' }],
  ])
})

test('a deadline that was moved says on its card what the law gives now', () => {
  const moved = '注意：按现在的起算日推算，期限届满日是 2026-12-26，比手改的 2027-01-05 早，请核对。'
  const shown = { ...event, status: 'open', isUserEdited: true, explain: ['起算点', moved] } as unknown as FolderEvent
  render(
    <MemoryRouter>
      <DeadlineCard folderId="f" event={shown} actions={{} as FolderActions} />
    </MemoryRouter>,
  )
  expect(screen.getByText(moved).closest('details')).toBeNull()
})

test('a period that the court has set belongs to no procedure that the lawyer has not chosen', () => {
  stubBridge({})
  const start = { anchorType: 'evidence_period_start' }
  render(<KeyDateDialog folderId="f" start={start} matter="" onClose={() => {}} onSubmit={async () => {}} />)
  const listPressed = () => screen.queryAllByRole('button', { pressed: true }).map(({ textContent }) => textContent)
  fireEvent.click(screen.getByRole('button', { name: /小额诉讼/ }))
  expect(listPressed()).toEqual(['小额诉讼 7 日'])
  fireEvent.change(screen.getByRole('spinbutton'), { target: { value: '5' } })
  expect(listPressed()).toEqual([])
})

test('words that may mean another period choose none for the lawyer', () => {
  stubBridge({})
  const start = { anchorType: 'judgment_served', basis: '收到判决书，怕二审维持原判' }
  render(<KeyDateDialog folderId="f" start={start} matter="" onClose={() => {}} onSubmit={async () => {}} />)
  expect(screen.queryAllByRole('button', { pressed: true })).toEqual([])
  const isReady = () => screen.getByRole('button', { name: '算出期限' }).ariaDisabled !== 'true'
  expect(isReady()).toBe(false)
  fireEvent.click(screen.getByRole('button', { name: /^民事一审判决/ }))
  expect(isReady()).toBe(true)
})

test('what interrupted a limitation can be told where one runs, with its full date', () => {
  stubBridge({})
  const onSubmit = vi.fn(async () => {})
  const start = { anchorType: 'claim_known', date: '2025-01-10' }
  render(<KeyDateDialog folderId="f" start={start} matter="" onClose={() => {}} onSubmit={onSubmit} />)
  fireEvent.click(screen.getByRole('button', { name: /^一般/ }))
  const field = screen.getByLabelText(/时效中断/)
  const submit = screen.getByRole('button', { name: '算出期限' })
  fireEvent.change(field, { target: { value: '5月6日发函' } })
  expect(submit.ariaDisabled).toBe('true')
  fireEvent.change(field, { target: { value: '2025年5月6日发函' } })
  fireEvent.click(submit)
  expect(onSubmit).toHaveBeenCalledWith(expect.objectContaining({ interruptions: '2025年5月6日发函' }))
  fireEvent.change(screen.getByRole('combobox'), { target: { value: 'judgment_served' } })
  expect(screen.queryByLabelText(/时效中断/)).toBeNull()
})

test('all new files are dismissed, also those that the case has not told yet', async () => {
  const left = Array.from({ length: 45 }, (_, index) => ({ id: `${index}` }) as FolderFile)
  stubBridge({
    markFolderFilesSeen: async (_folderId, ids) => {
      left.splice(0, ids.length)
      return left.slice(0, 20)
    },
  })
  await dismissNewFiles('f', left.slice(0, 20))
  expect(left).toEqual([])
})

test('a summary is broken off, kept, and becomes a note of the folder', async () => {
  const startAiChat = vi.fn<Bridge['startAiChat']>(() => new Promise(() => {}))
  const createNote = vi.fn<Bridge['createNote']>(async () => ({ id: 'note' }) as never)
  const addFolderItem = vi.fn<Bridge['addFolderItem']>(async () => {})
  const push = stubBridge({ startAiChat, createNote, addFolderItem, cancelAiChat: async () => {} })
  const folder = { id: 'f', name: '借款案', description: '' }
  const empty = { folder, articles: [], notes: [] } as unknown as FolderDetail
  summarizeFolder(empty)
  expect(startAiChat).not.toHaveBeenCalled()

  const detail = {
    ...empty,
    articles: [{ id: 'a', lawTitle: '民法典', displayNumber: '第一条', text: '' }],
  } as FolderDetail
  summarizeFolder(detail)
  summarizeFolder(detail)
  expect(startAiChat).toHaveBeenCalledTimes(1)
  push.onAiStreamEvent({ requestId: startAiChat.mock.lastCall?.[0] ?? '', kind: 'chunk', delta: '一、争点' })
  await new Promise((resolve) => setTimeout(resolve, 90))
  stopFolderSummary('f')
  await saveFolderSummaryAsNote(detail)
  expect(createNote.mock.lastCall?.[0]).toMatchObject({
    title: '[案件归纳] 借款案',
    content: `> AI 归纳于 ${today()}，仅供参考，请以律师专业判断为准。\n\n一、争点\n\n> ⚠️ 生成在此处中断，以上内容不完整。`,
    articleIds: ['a'],
  })
  expect(addFolderItem).toHaveBeenCalledWith('f', 'note', 'note')
})
