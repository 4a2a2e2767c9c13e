import { render, screen, waitFor } from '@testing-library/react'
import { MemoryRouter, Route, Routes } from 'react-router'
import { expect, test } from 'vitest'
import type { Folder, FolderDetail } from '../../shared/folders/folders'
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
  const folder = { id: 'a', name: '鼎川诉临川', description: '2024年3月12日双方签订购销合同。'.repeat(200) }
  const lists = { articles: [], notes: [], subjects: [], subjectSuggestions: [], facts: [], events: [], dirs: [] }
  const detail = { ...lists, folder, matter: '', newFiles: [], newFileCount: 0 } as unknown as FolderDetail
  stubBridge({ getFolderDetail: async () => detail })
  openCase()
  const subtitle = await screen.findByText(/双方签订购销合同/)
  expect(subtitle.textContent?.length).toBeLessThan(200)
  expect(subtitle.textContent).toContain('0 条法条')
})

function openCase() {
  render(
    <MemoryRouter initialEntries={['/folder/a']}>
      <Routes>
        <Route path="/folder/:folderId" element={<FolderDetailPage />} />
        <Route path="/folders" element="案件夹列表" />
      </Routes>
    </MemoryRouter>,
  )
}
