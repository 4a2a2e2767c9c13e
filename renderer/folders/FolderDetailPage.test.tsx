import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { MemoryRouter, Route, Routes } from 'react-router'
import { expect, test, vi } from 'vitest'
import type { Folder, FolderDetail, FolderEvent } from '../../shared/folders/folders'
import type { Bridge } from '../../shared/operations'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from '../base/store'
import { FolderDetailPage } from './FolderDetailPage'

test.each([
  { why: 'a case that can’t be read isn’t called deleted', folders: [{ id: 'a' } as Folder], shown: '重试' },
  { why: 'a deleted one leads back to the list', folders: [], shown: '案件夹列表' },
])('$why', async ({ folders, shown }) => {
  stubBridge({
    getFolderDetail: async () => Promise.reject(new Error('database disk image is malformed')),
    listFolders: async () => folders,
  })
  openCase()
  await waitFor(() => screen.getByText(shown))
  const toasts = useAppStore.getState().toasts.map(({ message }) => message)
  expect(toasts).toEqual(folders.length > 0 ? [] : ['案件夹不存在或已删除'])
})

test('the story of a case as its description leaves its deadlines in sight', async () => {
  const description = '2024年3月12日双方签订购销合同。'.repeat(200)
  stubBridge({ getFolderDetail: async () => makeDetail({ description }) })
  openCase()
  const subtitle = await screen.findByText(/双方签订购销合同/)
  expect(subtitle.textContent?.length).toBeLessThan(200)
  expect(subtitle.textContent).toContain('0 条法条')
})

test('what interrupted a limitation is added to the key date that is entered again', async () => {
  const claim = { id: 'k', kind: 'anchor', anchorType: 'claim_known', date: '2024-03-10', rule: 'general', basis: '' }
  const updateFolderAnchor = vi.fn<Bridge['updateFolderAnchor']>(async () => [])
  const events = [{ ...claim, interruptions: '2025-05-06 催收' }] as FolderEvent[]
  stubBridge({ getFolderDetail: async () => makeDetail({}, events), updateFolderAnchor })
  openCase('?tab=deadlines')
  fireEvent.click(await screen.findByRole('button', { name: '加关键日期' }))
  fireEvent.change(screen.getByLabelText('发生了什么'), { target: { value: 'claim_known' } })
  fireEvent.click(screen.getByRole('button', { name: /^一般/ }))
  fireEvent.change(screen.getByLabelText('哪一天'), { target: { value: '2024-03-10' } })
  fireEvent.change(screen.getByLabelText(/时效中断/), { target: { value: '2026年1月8日部分还款' } })
  fireEvent.click(screen.getByRole('button', { name: '算出期限' }))
  await waitFor(() => expect(updateFolderAnchor).toHaveBeenCalled())
  expect(updateFolderAnchor.mock.lastCall?.[2].interruptions).toBe('2025-05-06 催收；2026-01-08 部分还款')
})

function makeDetail(folder: Partial<Folder>, events: FolderEvent[] = []): FolderDetail {
  const lists = { articles: [], notes: [], subjects: [], subjectSuggestions: [], facts: [], dirs: [], newFiles: [] }
  const named = { id: 'a', name: '鼎川诉临川', description: '', ...folder } as Folder
  return { ...lists, folder: named, events, matter: '', newFileCount: 0 }
}

function openCase(query = '') {
  render(
    <MemoryRouter initialEntries={[`/folder/a${query}`]}>
      <Routes>
        <Route path="/folder/:folderId" element={<FolderDetailPage />} />
        <Route path="/folders" element="案件夹列表" />
      </Routes>
    </MemoryRouter>,
  )
}
