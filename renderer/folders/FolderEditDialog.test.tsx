import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { Folder, FolderEvent } from '../../shared/folders/folders'
import type { Bridge } from '../../shared/operations'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from '../base/store'
import { FolderEditDialog } from './FolderEditDialog'

test('who renames a criminal case is told that its appeal is now reckoned as a civil one', async () => {
  const judgment = { id: 'a', kind: 'anchor', anchorId: '', title: '判决书送达', date: '2026-12-21' }
  const appeal = { id: 'd', kind: 'deadline', anchorId: 'a', title: '刑事一审判决上诉期', date: '2026-12-31' }
  let events = [judgment, appeal]
  stubBridge({
    listFolderEvents: async () => events as FolderEvent[],
    updateFolder: async (_id, { name }) => {
      if (name === '陈某案') events = [judgment, { ...appeal, title: '民事一审判决上诉期', date: '2027-01-05' }]
      return {} as Folder
    },
  })
  const folder = { id: 'f', name: '陈某诈骗案', description: '' } as Folder
  render(<FolderEditDialog folder={folder} onClose={() => {}} onSaved={() => {}} />)
  const rename = async (name: string) => {
    fireEvent.change(screen.getByLabelText('名称'), { target: { value: name } })
    fireEvent.click(screen.getByRole('button', { name: '保存' }))
    await waitFor(() => expect(useAppStore.getState().toasts.at(-1)?.message).toBe('案件夹已更新'))
    const told = useAppStore.getState().toasts.map(({ message }) => message)
    useAppStore.setState({ toasts: [] })
    return told
  }
  expect(await rename('陈某诈骗案（一审）')).toEqual(['案件夹已更新'])
  expect(await rename('陈某案')).toEqual([
    expect.stringContaining('刑事一审判决上诉期 2026-12-31 变为民事一审判决上诉期 2027-01-05'),
    '案件夹已更新',
  ])
})

test('a second case of the same name is made only for who wants it', async () => {
  const createFolder = vi.fn<Bridge['createFolder']>(async () => ({ id: 'g' }) as Folder)
  stubBridge({ createFolder, listFolders: async () => [{ id: 'f', name: '陈某案' } as Folder] })
  const answers = [false, true]
  const ask = vi.spyOn(window, 'confirm').mockImplementation(() => answers.shift() ?? false)
  render(<FolderEditDialog onClose={() => {}} onSaved={() => {}} />)
  fireEvent.change(screen.getByLabelText('名称'), { target: { value: '陈某 案' } })
  for (const asked of [1, 2]) {
    fireEvent.click(screen.getByRole('button', { name: '保存' }))
    await waitFor(() => expect(ask).toHaveBeenCalledTimes(asked))
    await waitFor(() => expect(screen.getByRole('button', { name: '保存' })).toBeTruthy())
  }
  expect(createFolder).toHaveBeenCalledOnce()
})
