// The case library as a lawyer uses it: two collections, one field, and citations that lead to the very article.

import { fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter, Route, Routes, useNavigate } from 'react-router'
import { expect, test, vi } from 'vitest'
import type { GazetteCaseSummary, GuidingCase, GuidingCaseSummary } from '../../../shared/corpus/cases'
import type { LawRef } from '../../../shared/library/search'
import { stubBridge } from '../../app/testBridge'
import { useAppStore } from '../../base/store'
import { CaseLibraryPage } from '../CaseLibraryPage'
import { GuidingCasePage } from '../GuidingCasePage'

const guiding: GuidingCaseSummary = {
  id: 'g1',
  number: 1,
  title: '居间合同案',
  keywords: [],
  publishedAt: '2011-12-20',
}
const gazette: GazetteCaseSummary = {
  id: 'z1',
  title: '施工合同案',
  category: '案例',
  issueYear: 2024,
  issueNo: 3,
  caseNumber: '',
  court: '最高人民法院',
  docType: '',
}

function BackButton() {
  const navigate = useNavigate()
  return (
    <button type="button" onClick={() => void navigate(-1)}>
      后退
    </button>
  )
}

test('a typed word is searched once, and the other collection begins with all its cases', async () => {
  const listGuidingCases = vi.fn(async (keyword = '') => (keyword ? [] : [guiding]))
  const listGazetteCases = vi.fn(async () => [gazette])
  stubBridge({ listGuidingCases, listGazetteCases })
  render(
    <MemoryRouter initialEntries={['/cases?tab=']}>
      <CaseLibraryPage />
    </MemoryRouter>,
  )
  await screen.findByRole('link', { name: '居间合同案' })
  expect(useAppStore.getState().pageTitle).toBe('指导性案例')
  const field = screen.getByRole('searchbox', { name: '搜索指导性案例' })
  for (const value of ['违', '违约', '违约金']) fireEvent.change(field, { target: { value } })
  await screen.findByText('没有匹配的案例')
  expect(screen.getByText('共 0 件')).toBeTruthy()
  expect(listGuidingCases.mock.calls).toEqual([[''], ['违约金']])

  fireEvent.click(screen.getByRole('tab', { name: '公报案例' }))
  await screen.findByRole('link', { name: '施工合同案' })
  expect(listGazetteCases.mock.calls).toEqual([['']])
  expect(screen.getByRole<HTMLInputElement>('searchbox', { name: '搜索公报案例' }).value).toBe('')
})

test('whoever comes back from a case finds what was searched for', async () => {
  const listGuidingCases = vi.fn(async () => [guiding])
  stubBridge({ listGuidingCases })
  const pages = (
    <Routes>
      <Route path="/cases" element={<CaseLibraryPage />} />
      <Route path="/case/:caseId" element={<BackButton />} />
    </Routes>
  )
  render(<MemoryRouter initialEntries={['/cases']}>{pages}</MemoryRouter>)
  fireEvent.change(await screen.findByRole('searchbox'), { target: { value: '居间' } })
  fireEvent.click(await screen.findByRole('link', { name: '居间合同案' }))
  fireEvent.click(await screen.findByRole('button', { name: '后退' }))
  const field = await screen.findByRole<HTMLInputElement>('searchbox')
  expect(field.value).toBe('居间')
  // For the next test.
  fireEvent.change(field, { target: { value: '' } })
})

test('a cited article shows its card only when the citation leads to this very article', async () => {
  const link = (articleId: string, displayNumber: string) => ({
    articleId,
    lawTitle: '中华人民共和国合同法',
    displayNumber,
  })
  const whole: GuidingCase = {
    ...guiding,
    issuedLine: '',
    gist: '',
    facts: '一方违约。\n\n另一方起诉。',
    result: ' ',
    reasoning: '',
    relatedLaws: [],
    sourceUrl: '',
    links: [link('new-0001', '第一条'), link('old-0002', '第二条')],
  }
  const resolve = ({ lawTitle, articleNumber = 0, citedOn }: LawRef) => ({
    citedOn,
    lawTitle,
    lawId: 'new',
    resolvedLawTitle: lawTitle,
    status: 'effective',
    articleNumber,
    articleId: `new-000${articleNumber}`,
    text: '条文',
  })
  stubBridge({ getGuidingCase: async () => whole, resolveLawRefs: async (refs) => refs.map(resolve) })
  render(
    <MemoryRouter initialEntries={['/case/g1']}>
      <Routes>
        <Route path="/case/:caseId" element={<GuidingCasePage />} />
        <Route path="/cases" element="全部案例" />
      </Routes>
    </MemoryRouter>,
  )
  await vi.waitFor(() => expect(screen.getByText('合同法 第一条').getAttribute('href')).toBeNull(), 10_000)
  expect(screen.getByText('合同法 第二条').getAttribute('href')).toBe('/article/old-0002')
  expect(screen.getByText('发布于 2011-12-20')).toBeTruthy()
  expect(screen.getAllByRole('heading', { level: 2 }).map((one) => one.textContent)).toEqual([
    '裁判要点',
    '相关法条',
    '基本案情',
  ])
  // The window was opened on the case.
  fireEvent.click(screen.getByRole('button', { name: '返回' }))
  await screen.findByText('全部案例')
})
