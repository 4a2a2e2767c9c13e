import { act, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, test } from 'vitest'
import type { UpcomingEvent } from '../../../shared/folders/folders'
import { useAppStore } from '../store'
import { stubBridge } from '../testBridge'
import { DashboardPage } from './DashboardPage'

const lists = { laws: [], recentNotes: [], untouchedNotes: [], favoriteArticles: [], recentArticles: [] }
const stats = { lawCount: 0, articleCount: 0, noteCount: 0, folderCount: 1 }

test('a home page left open counts the days of its deadlines anew', async () => {
  let daysLeft = 2
  stubBridge({
    dashboard: async () => ({ ...lists, stats }),
    upcomingDeadlines: async () => [{ id: 'e1', title: '上诉期', explain: ['判决书送达'], daysLeft } as UpcomingEvent],
  })
  render(
    <MemoryRouter>
      <DashboardPage />
    </MemoryRouter>,
  )
  expect(await screen.findByText('还有 2 天')).toBeTruthy()
  daysLeft = 0
  await act(async () => useAppStore.getState().markDataChanged())
  expect(screen.getByText('今天届满')).toBeTruthy()
})
