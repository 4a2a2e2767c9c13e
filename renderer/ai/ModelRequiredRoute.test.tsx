import { act, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, test } from 'vitest'
import type { AiSettingsView } from '../../shared/ai/settings'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from '../base/store'
import { ModelRequiredRoute } from './ModelRequiredRoute'

test('a page waits for its model, and stays once it is open', async () => {
  const settings = { provider: 'qwen', hasApiKey: false } as AiSettingsView
  stubBridge({ getAiSettings: async () => ({ ...settings }) })
  render(
    <MemoryRouter>
      <ModelRequiredRoute feature="合同审查">审查中</ModelRequiredRoute>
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
