// What a lawyer types into the palette opens what belongs to it, however fast Enter follows.

import { act, fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter, useLocation } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Folder } from '../../../shared/folders/folders'
import type { Article, Law } from '../../../shared/library/laws'
import type { SearchInput, SearchResult } from '../../../shared/library/search'
import type { Bridge } from '../../../shared/operations'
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

function Route() {
  return <output>{useLocation().pathname}</output>
}

function openPalette(answers: Partial<Bridge>, route = '/') {
  const onClose = vi.fn()
  stubBridge(answers)
  render(
    <MemoryRouter initialEntries={[route]}>
      <Route />
      <CommandPalette onClose={onClose} />
    </MemoryRouter>,
  )
  const field = screen.getByRole('combobox')
  const type = (value: string) => fireEvent.change(field, { target: { value } })
  const press = (key: string) => fireEvent.keyDown(field, { key })
  return { onClose, type, press }
}

const selected = () => screen.getByRole('option', { selected: true }).textContent
const hit = (title: string): SearchResult => ({ id: title, type: 'law', title, subtitle: '', snippet: '' })

test('Enter waits for the answer to what is typed, and nothing of an earlier text opens', async () => {
  const answers = new Map<string, (hits: SearchResult[]) => void>()
  const { onClose, type, press } = openPalette({
    search: ({ query }) => new Promise((resolve) => answers.set(query, resolve)),
  })
  type('合同')
  await act(() => vi.advanceTimersByTimeAsync(120))
  await act(async () => answers.get('合同')?.([hit('合同法'), hit('劳动合同法')]))
  expect(selected()).toContain('合同法')

  type('合同编')
  press('ArrowDown')
  await act(() => vi.advanceTimersByTimeAsync(120))
  await act(async () => answers.get('合同编')?.([hit('民法典'), hit('民法通则')]))
  expect(selected()).toContain('民法典')

  type('合同编通则')
  press('Enter')
  expect(onClose).not.toHaveBeenCalled()
  await act(() => vi.advanceTimersByTimeAsync(120))
  await act(async () => answers.get('合同编通则')?.([hit('民法典')]))
  expect(onClose).toHaveBeenCalledOnce()
})

test('while an input method composes, the last search stands', async () => {
  const search = vi.fn(async ({ query }: SearchInput) => [hit(query)])
  const { type } = openPalette({ search })
  type('合同')
  await act(() => vi.advanceTimersByTimeAsync(120))
  const field = screen.getByRole('combobox')
  fireEvent.input(field, { target: { value: '合同zulin' }, isComposing: true })
  await act(() => vi.advanceTimersByTimeAsync(120))
  expect([selected(), (field as HTMLInputElement).value]).toEqual(['合同法律', '合同zulin'])
  fireEvent.input(field, { target: { value: '合同租赁' }, isComposing: true })
  fireEvent.compositionEnd(field)
  await act(() => vi.advanceTimersByTimeAsync(120))
  expect(search.mock.calls.map(([{ query }]) => query)).toEqual(['合同', '合同租赁'])
})

test('within a law Enter waits for its articles', async () => {
  let answer = (_articles: Article[]) => {}
  const listArticles = () => new Promise<Article[]>((resolve) => (answer = resolve))
  const { onClose, type, press } = openPalette({ listArticles }, '/law/civil-code')
  type('577')
  press('Enter')
  expect(onClose).not.toHaveBeenCalled()
  await act(async () =>
    answer([{ id: 'a', lawTitle: '', articleNumber: 577, displayNumber: '', text: '', path: [''] } as Article]),
  )
  expect(onClose).toHaveBeenCalledOnce()
})

test('an empty field offers what can be opened, and arrows wrap around', () => {
  const { press } = openPalette({})
  expect(selected()).toContain('民法典')
  press('ArrowUp')
  expect(selected()).toContain('打开 设置中心')
  press('Enter')
  expect(screen.getByRole('status').textContent).toBe('/settings')
})

test('what the library lacks is offered from the data host, and opens once it is on the desk', async () => {
  const status = 'effective'
  const titles = [{ lawId: 'river', title: '河道条例', status, region: '浙江', articleCount: 3 }]
  const { type, press, onClose } = openPalette({
    search: async () => [],
    listLaws: async () => [],
    fetchRegionTitles: async () => ({ status: 'ok', laws: titles }),
    fetchRegionCatalog: async (region) => ({ status: 'ok', region, catalog: [] }),
    applyLawDataUpdates: async () => ({ status: 'ok', importedCount: 1, failedTitles: [], canceled: false }),
  })
  type('河道')
  await act(() => vi.advanceTimersByTimeAsync(120))
  expect(selected()).toContain('联网搜地方性法规“河道”')
  await act(async () => press('Enter'))
  expect(selected()).toContain('河道条例浙江·3 条·可上架')
  await act(async () => press('Enter'))
  expect(screen.getByRole('status').textContent).toBe('/law/river')
  expect(onClose).toHaveBeenCalledOnce()
})

test('a case and a page open by their names, before anything is offered from elsewhere', async () => {
  const folders = ['岚谷炉具诉峪行商标案', '峪行诉岚谷炉具案'].map(
    (name, index) => ({ id: `${index}`, name }) as Folder,
  )
  const { type, press } = openPalette({ search: async () => [], listFolders: async () => folders })
  type('岚谷炉具')
  await act(() => vi.advanceTimersByTimeAsync(120))
  const options = screen.getAllByRole('option').map(({ textContent }) => textContent)
  expect(options.slice(0, 2).map((text) => text?.slice(0, 4))).toEqual(['岚谷炉具', '峪行诉岚'])
  press('Enter')
  expect(screen.getByRole('status').textContent).toBe('/folder/0')
  type('文书起')
  await act(() => vi.advanceTimersByTimeAsync(120))
  press('Enter')
  expect(screen.getByRole('status').textContent).toBe('/drafts')
})

test('a usual law opens where the desk has it, and is fetched from the catalogue where not', async () => {
  const law = { id: 'labor-contract-law', title: '中华人民共和国劳动合同法' } as Law
  openPalette({ listLaws: async () => [law] })
  await act(() => vi.advanceTimersByTimeAsync(0))
  expect(screen.getByText('浏览 《中华人民共和国劳动合同法》')).toBeTruthy()
  fireEvent.click(screen.getByText('上架 《中华人民共和国民法典》'))
  expect(screen.getByRole('status').textContent).toBe('/laws')
})
