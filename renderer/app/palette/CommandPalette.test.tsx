// What a lawyer types into the palette opens what belongs to it, however fast Enter follows.

import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter, useLocation } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { SearchResult } from '../../../shared/search'
import { stubBridge } from '../testBridge'
import { CommandPalette } from './CommandPalette'

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  )
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

function Route() {
  return <output>{useLocation().pathname}</output>
}

function openPalette(search: (query: string) => Promise<SearchResult[]>) {
  const onClose = vi.fn()
  stubBridge({ search: ({ query }) => search(query) })
  render(
    <MemoryRouter initialEntries={['/']}>
      <Route />
      <CommandPalette onClose={onClose} />
    </MemoryRouter>,
  )
  const field = screen.getByRole('combobox')
  const type = (value: string) => fireEvent.change(field, { target: { value } })
  const press = (key: string) => fireEvent.keyDown(field, { key })
  return { onClose, type, press }
}

const hit = (title: string): SearchResult => ({ id: title, type: 'law', title, subtitle: '', snippet: '' })

test('Enter waits for the answer to what is typed, and nothing of an earlier text opens', async () => {
  const answers = new Map<string, (hits: SearchResult[]) => void>()
  const { onClose, type, press } = openPalette((query) => new Promise((resolve) => answers.set(query, resolve)))
  type('合同')
  await act(() => vi.advanceTimersByTimeAsync(120))
  await act(async () => answers.get('合同')?.([hit('合同法')]))
  expect(screen.getByRole('option').textContent).toContain('合同法')

  type('合同编')
  press('Enter')
  expect(onClose).not.toHaveBeenCalled()
  await act(() => vi.advanceTimersByTimeAsync(120))
  await act(async () => answers.get('合同编')?.([hit('民法典')]))
  expect(onClose).toHaveBeenCalledOnce()
})

test('an empty field offers what can be opened, and arrows wrap around', () => {
  const { press } = openPalette(async () => [])
  expect(screen.getByRole('option', { selected: true }).textContent).toContain('打开 设置中心')
  press('ArrowUp')
  press('Enter')
  expect(screen.getByRole('status').textContent).toBe('/settings')
})
