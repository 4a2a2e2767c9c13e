// The search page while it is typed into, left for a hit and come back to.

import { act, fireEvent, render, screen } from '@testing-library/react'
import { Activity } from 'react'
import { MemoryRouter, Route, Routes, useNavigate } from 'react-router'
import { expect, test, vi } from 'vitest'
import type { CatalogLaw } from '../../../shared/corpus/lawData'
import type { FoundFolder } from '../../../shared/folders/folders'
import type { Law } from '../../../shared/library/laws'
import type { SearchInput, SearchKind, SearchResult } from '../../../shared/library/search'
import type { CaseSearchResult } from '../../../shared/questions/caseSearch'
import { stubBridge } from '../../app/testBridge'
import { useAppStore } from '../../base/store'
import { AdvancedSearchPage } from '../AdvancedSearchPage'

const hit = (type: SearchKind, title: string): SearchResult => ({ id: title, type, title, subtitle: '', snippet: '' })
const field = () => screen.getByRole<HTMLInputElement>('searchbox', { name: '检索词' })
const type = (value: string) => fireEvent.change(field(), { target: { value } })

function Page({ isLocked = false, address = '/search' }) {
  return (
    <Activity mode={isLocked ? 'hidden' : 'visible'}>
      <MemoryRouter initialEntries={[address]}>
        <Routes>
          <Route path="/search" element={<AdvancedSearchPage />} />
          <Route path="*" element={<BackButton />} />
        </Routes>
      </MemoryRouter>
    </Activity>
  )
}

function NotesButton() {
  const navigate = useNavigate()
  return (
    <button type="button" onClick={() => void navigate('/notes')}>
      笔记
    </button>
  )
}

function BackButton() {
  const navigate = useNavigate()
  return (
    <button type="button" onClick={() => void navigate(-1)}>
      后退
    </button>
  )
}

test('every letter searches, and a late answer fills no field that says something else by then', async () => {
  const answers = new Map<string, (hits: SearchResult[]) => void>()
  const trackEvent = vi.fn(async () => {})
  const usage = { trackEvent }
  stubBridge({
    search: ({ query }: SearchInput) => new Promise((resolve) => answers.set(query, resolve)),
    ...usage,
  })
  render(<Page />)
  for (const text of ['违', '违约', '违约金']) type(text)
  expect([...answers.keys()]).toEqual(['违', '违约', '违约金'])
  await act(async () => answers.get('违约金')?.([hit('article', '第五百八十五条')]))
  await act(async () => answers.get('违')?.([hit('article', '第一条'), hit('article', '第二条')]))
  expect(screen.getByText('找到 1 条相关内容')).toBeTruthy()
  expect(trackEvent.mock.calls).toEqual([['search', { scope: 'advanced', hit_count: 1 }]])

  type('定')
  type('')
  await act(async () => answers.get('定')?.([hit('article', '第五百八十六条')]))
  expect(screen.getByText('输入关键词进行检索')).toBeTruthy()
  expect(answers.has('')).toBe(false)
})

test('the kind hides hits and no counts; filters go along with the search', async () => {
  const search = vi.fn(async (_input: SearchInput) => [hit('article', '第七条'), hit('law', '民法典')])
  const searchFacets = async () => ({ statuses: [{ value: 'effective', count: 3 }], authorities: [] })
  stubBridge({ search, searchFacets })
  render(<Page address="/search?q=合同&type=note" />)
  await screen.findByText('个人笔记里没有匹配“合同”的内容')
  expect(screen.getByText('别的类型里有，见「全部结果」。')).toBeTruthy()
  fireEvent.click(screen.getByRole('button', { name: '全部结果2' }))
  await screen.findByRole('button', { name: '第七条' })
  await screen.findByRole('option', { name: '现行有效（3）' })
  fireEvent.change(await screen.findByLabelText('效力状态'), { target: { value: 'effective' } })
  await vi.waitFor(
    () => expect(search).toHaveBeenLastCalledWith({ query: '合同', type: 'all', status: 'effective' }),
    10_000,
  )
  fireEvent.click(screen.getByRole('button', { name: '清除' }))
  await vi.waitFor(() => expect(search).toHaveBeenLastCalledWith({ query: '合同', type: 'all' }), 10_000)
})

test('nothing is said to be unknown here before the case folders were asked too', async () => {
  let answer = (_folders: FoundFolder[]) => {}
  const findFolders = () => new Promise<FoundFolder[]>((resolve) => (answer = resolve))
  const listGuidingCases = async (keyword?: string) =>
    keyword?.startsWith('居间') ? [{ id: 'g', number: 1, title: '居间合同案', keywords: [], publishedAt: '' }] : []
  const search = async ({ query }: SearchInput) =>
    query === '居间纠纷' ? [{ ...hit('article', '第九条'), looseQuery: '纠纷' }] : []
  stubBridge({ search, findFolders, listGuidingCases, listGazetteCases: async () => [] })
  render(<Page address="/search?q=临川置业" />)
  await screen.findByText('找到 0 条相关内容')
  expect(screen.queryByText(/没有匹配/)).toBeNull()
  await act(async () =>
    answer([{ id: 'f', name: '漏水案', description: '', matches: ['临川置业公司'] } as unknown as FoundFolder]),
  )
  expect(screen.getByRole('button', { name: '漏水案' })).toBeTruthy()
  expect(document.querySelector('li')?.textContent).toContain('临川置业公司')
  expect(screen.queryByText(/^本机没有匹配/)).toBeNull()
  type('临川物业')
  await act(async () => answer([]))
  await screen.findByText('本机没有匹配“临川物业”的内容')
  type('居间')
  await act(async () => answer([]))
  await screen.findByText('案例库之外没有匹配“居间”的内容')
  expect(screen.getByRole('button', { name: '居间合同案' })).toBeTruthy()
  type('居间纠纷')
  await screen.findByText('近似：不含完整的“居间纠纷”，只有其中的词')
  await screen.findByRole('button', { name: '居间合同案' })
})

test('what was typed outlives a lock, and is there again behind a hit', async () => {
  const found: CaseSearchResult = {
    mode: 'fallback',
    fallbackReason: 'AI 尚未配置',
    issues: [
      {
        issue: '关键词检索',
        keywords: ['试用期'],
        articles: [],
        cases: [{ caseId: 'c1', number: 9, title: '试用期案', snippet: '' }],
      },
    ],
  }
  stubBridge({ search: async () => [], searchCaseFacts: async () => found })
  const { rerender } = render(<Page address="/search?q=合同" />)
  type('押金')
  rerender(<Page isLocked />)
  rerender(<Page />)
  expect(field().value).toBe('押金')

  fireEvent.click(screen.getByRole('button', { name: '案情检索' }))
  fireEvent.change(screen.getByLabelText('案情描述'), { target: { value: '约定试用期六个月' } })
  fireEvent.click(screen.getByRole('button', { name: '分析并检索' }))
  await screen.findByText('AI 尚未配置，已按下方关键词直接检索本地法库。')
  fireEvent.click(screen.getByRole('button', { name: '第9号：试用期案' }))
  fireEvent.click(await screen.findByRole('button', { name: '后退' }))
  await screen.findByDisplayValue('约定试用期六个月')
  fireEvent.click(screen.getByRole('button', { name: '试用期' }))
  expect(field().value).toBe('试用期')
})

test('a pasted case and what was found for it outlive the page, and a search that another ends says so', async () => {
  const answers: ((found: CaseSearchResult | null) => void)[] = []
  stubBridge({ search: async () => [], searchCaseFacts: () => new Promise((resolve) => answers.push(resolve)) })
  render(
    <MemoryRouter initialEntries={['/search?q=合同']}>
      <NotesButton />
      <Routes>
        <Route path="/search" element={<AdvancedSearchPage />} />
        <Route path="*" element={<BackButton />} />
      </Routes>
    </MemoryRouter>,
  )
  async function leaveAndReturn(whileAway: () => void = () => {}) {
    fireEvent.click(screen.getByRole('button', { name: '笔记' }))
    await act(async () => whileAway())
    fireEvent.click(await screen.findByRole('button', { name: '后退' }))
  }
  fireEvent.click(screen.getByRole('button', { name: '案情检索' }))
  fireEvent.change(screen.getByLabelText('案情描述'), { target: { value: '约定试用期六个月' } })
  fireEvent.click(screen.getByRole('button', { name: '分析并检索' }))
  await leaveAndReturn(() => answers[0]?.({ mode: 'fallback', fallbackReason: 'AI 尚未配置', issues: [] }))
  await screen.findByText('AI 尚未配置，已按下方关键词直接检索本地法库。')
  await screen.findByDisplayValue('约定试用期六个月')

  fireEvent.click(screen.getByRole('button', { name: '分析并检索' }))
  await leaveAndReturn()
  expect(screen.getByRole('button', { name: '正在分析检索…' })).toHaveProperty('ariaDisabled', 'true')
  await act(async () => answers[1]?.(null))
  await screen.findByText(/^另一个窗口开始了新的案情检索/)
})

test('a word that the library lacks finds laws of the data host, but none that is on the desk', async () => {
  const cloud = (lawId: string, title: string, status = 'effective') => ({ lawId, title, status }) as CatalogLaw
  const catalog = [cloud('c0', '航运条例（旧）', 'repealed'), cloud('c1', '航运条例'), cloud('c2', '内河航运条例')]
  const regional = { lawId: 'r1', title: '某省航运条例', status: 'effective', region: '某省', articleCount: 1 }
  useAppStore.setState({ cloudCatalog: catalog })
  stubBridge({
    search: async () => [{ ...hit('article', '第九条'), looseQuery: '内河 航运' }],
    listLaws: async () => [{ id: 'c1', title: '航运条例' } as Law],
    fetchRegionTitles: async () => ({ status: 'ok', laws: [regional] }),
    fetchRegionCatalog: async (region) => ({ status: 'ok', region, catalog: [] }),
    applyLawDataUpdates: async () => ({ status: 'ok', importedCount: 1, failedTitles: [], canceled: false }),
  })
  render(<Page address="/search?q=航运" />)
  await screen.findByText('云端有这几部，点一下就放进案头：')
  expect(screen.getByText('近似：不含完整的“航运”，只有其中的词')).toBeTruthy()
  expect(screen.getAllByTitle(/条例/).map(({ title }) => title)).toEqual(['内河航运条例', '航运条例（旧）'])
  expect(screen.getByText(/已废止/)).toBeTruthy()

  type('某省')
  fireEvent.click(await screen.findByRole('button', { name: '联网搜地方性法规' }))
  fireEvent.click(await screen.findByRole('button', { name: '上架' }))
  // The page of the law.
  await screen.findByRole('button', { name: '后退' })
})
