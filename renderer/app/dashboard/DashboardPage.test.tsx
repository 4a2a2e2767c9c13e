import { act, fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, test } from 'vitest'
import type { AiSettingsView } from '../../../shared/ai/settings'
import type { UpcomingEvent } from '../../../shared/folders/folders'
import { useAppStore } from '../../base/store'
import { stubBridge } from '../testBridge'
import { DashboardPage } from './DashboardPage'

const lists = { laws: [], recentNotes: [], untouchedNotes: [], favoriteArticles: [], recentArticles: [] }
const stats = { lawCount: 0, articleCount: 0, noteCount: 0, folderCount: 1 }

test('a home page left open counts the days of its deadlines anew', async () => {
  let daysLeft = 2
  const deadline = { id: 'e1', title: '上诉期', date: '2027-03-16', basis: '送达回证', explain: ['判决书送达'] }
  stubBridge({
    dashboard: async () => ({ ...lists, stats }),
    upcomingDeadlines: async () => [{ ...deadline, daysLeft } as UpcomingEvent],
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

test('a new user is welcomed until the card is dismissed, a connected one never', async () => {
  const settings = { provider: 'qwen', hasApiKey: false } as AiSettingsView
  stubBridge({ dashboard: async () => ({ ...lists, stats }), getAiSettings: async () => ({ ...settings }) })
  const open = async () => {
    const { unmount } = render(
      <MemoryRouter>
        <DashboardPage />
      </MemoryRouter>,
    )
    await act(async () => {})
    return unmount
  }
  settings.hasApiKey = true
  const close = await open()
  expect(screen.queryByText('欢迎使用Kestrane')).toBeNull()
  close()
  settings.hasApiKey = false
  const closeAgain = await open()
  expect(screen.getByText('法律库还是空的')).toBeTruthy()
  fireEvent.click(screen.getByRole('button', { name: '不再显示' }))
  expect(screen.queryByText('欢迎使用Kestrane')).toBeNull()
  closeAgain()
  await open()
  expect(screen.queryByText('欢迎使用Kestrane')).toBeNull()
})
