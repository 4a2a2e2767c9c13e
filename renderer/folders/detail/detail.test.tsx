import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import type { FolderEvent, FolderFile } from '../../../shared/folders/folders'
import { stubBridge } from '../../app/testBridge'
import { DeadlineCard } from './DeadlineCard'
import { dismissNewFiles } from './FolderFiles'

const event = { id: 'e', kind: 'deadline', title: '上诉期', date: '2026-01-05', status: 'done', explain: [] }

test('a completed deadline that is moved to a day to come is open again, one moved back is not', async () => {
  const updateFolderDeadline = vi.fn(async () => [])
  stubBridge({ updateFolderDeadline })
  const actions = {
    run: async (action: () => Promise<unknown>) => void (await action()),
    openTab() {},
    addKeyDate() {},
  }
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
    expect(screen.getByRole('button', { name: '保存' })).toHaveProperty('disabled', true)
    fireEvent.change(field, { target: { value: date } })
    fireEvent.click(screen.getByRole('button', { name: '保存' }))
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  }
  expect(updateFolderDeadline.mock.calls).toEqual([
    ['f', 'e', { date: '2999-01-01', status: 'open' }],
    ['f', 'e', { date: '2000-01-01' }],
  ])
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
