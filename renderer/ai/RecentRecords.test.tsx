import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { AiRecord } from '../../shared/ai/records'
import { stubBridge } from '../app/testBridge'
import { RecentRecords } from './RecentRecords'

test('every archived result can be reached, and earlier ones are offered only where there are any', async () => {
  const records = Array.from({ length: 16 }, (_, index) => ({ id: `r${index}`, title: `第${index}份` }) as AiRecord)
  stubBridge({ listAiRecords: async (_kind, limit) => records.slice(0, limit) })
  render(<RecentRecords kind="digest" name="摘要" drawRow={({ id, title }) => <li key={id}>{title}</li>} />)
  fireEvent.click(await screen.findByRole('button', { name: '更早的摘要' }))
  expect(screen.getAllByRole('listitem')).toHaveLength(8)
  await waitFor(() => expect(screen.getAllByRole('listitem')).toHaveLength(16))
  expect(screen.queryByRole('button')).toBeNull()
})
