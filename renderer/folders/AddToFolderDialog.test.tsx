// A note or an article goes into the case that the lawyer means, and into no other.

import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Folder } from '../../shared/folders/folders'
import { stubBridge } from '../app/testBridge'
import { AddToFolderDialog } from './AddToFolderDialog'

let folders: Folder[]
let holders: string[]
const createFolder = vi.fn()

beforeEach(() => {
  const counts = { articleCount: 0, noteCount: 0, factCount: 2, dateCount: 0, fileCount: 0 }
  const make = (id: string, name: string): Folder => ({
    ...{ id, name, description: '', createdAt: '', updatedAt: '' },
    ...counts,
  })
  folders = [make('a', '胡春梅诉孙建国'), make('b', '周海涛诉林晓峰'), make('c', '马丽华诉吴雨桐')]
  holders = []
  createFolder.mockReset()
  stubBridge({
    createFolder,
    listFolders: async () => folders,
    foldersForTarget: async () => holders,
    addFolderItem: async (folderId) => {
      holders = [...holders, folderId]
      // As the database does: the last one touched comes first.
      folders = folders.toSorted((one, other) => Number(other.id === folderId) - Number(one.id === folderId))
    },
  })
  render(<AddToFolderDialog targetType="note" targetId="n" onClose={() => {}} />)
})

const boxes = () => screen.findAllByRole('checkbox') as Promise<HTMLInputElement[]>

test('a ticked case stays where it was: the next click there means the same case', async () => {
  const last = (await boxes())[2] as HTMLInputElement
  fireEvent.click(last)
  await waitFor(async () => expect((await boxes()).map(({ checked }) => checked)).toEqual([false, false, true]))
})

test('the name of a case that exists ticks it and makes no twin', async () => {
  await boxes()
  fireEvent.change(screen.getByLabelText('新建案件夹'), { target: { value: ' 周海涛 诉林晓峰' } })
  fireEvent.click(screen.getByRole('button', { name: '创建' }))
  await waitFor(async () => expect((await boxes()).map(({ checked }) => checked)).toEqual([false, true, false]))
  expect(createFolder).not.toHaveBeenCalled()
})
