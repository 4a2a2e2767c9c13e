import { act, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, test } from 'vitest'
import type { AiRecord } from '../../shared/ai/records'
import type { AiSettingsView } from '../../shared/ai/settings'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from '../base/store'
import { ModelRequiredRoute } from './ModelRequiredRoute'

test('a page waits for its model, and stays once it is open', async () => {
  const settings = { provider: 'qwen', hasApiKey: false } as AiSettingsView
  stubBridge({ getAiSettings: async () => ({ ...settings }), listAiRecords: async () => [] })
  render(
    <MemoryRouter>
      <ModelRequiredRoute feature="合同审查" kind="review">
        审查中
      </ModelRequiredRoute>
    </MemoryRouter>,
  )
  const link = await screen.findByRole('link', { name: '去连接模型' })
  expect([link.getAttribute('href'), screen.getByRole('heading', { level: 1 }).textContent]).toEqual([
    '/settings?tab=ai',
    '合同审查',
  ])
  const change = async (hasApiKey: boolean) => {
    settings.hasApiKey = hasApiKey
    await act(async () => useAppStore.getState().markDataChanged())
  }
  await change(true)
  expect(screen.getByText('审查中')).toBeTruthy()
  await change(false)
  expect(screen.getByText('审查中')).toBeTruthy()
})

test('what was made earlier opens without a model', async () => {
  stubBridge({
    getAiSettings: async () => ({ provider: 'qwen', hasApiKey: false }) as AiSettingsView,
    listAiRecords: async (kind) => (kind === 'draft' ? [{} as AiRecord] : []),
  })
  render(
    <MemoryRouter>
      <ModelRequiredRoute feature="文书起草" kind="draft">
        草稿
      </ModelRequiredRoute>
    </MemoryRouter>,
  )
  await screen.findByText('草稿')
  expect(screen.getByRole('link', { name: '去连接模型' }).getAttribute('href')).toBe('/settings?tab=ai')
})
