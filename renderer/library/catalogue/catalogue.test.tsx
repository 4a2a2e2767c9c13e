// From the catalogue onto the desk.

import { act, fireEvent, render, screen, within } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, test, vi } from 'vitest'
import type { Preferences, PreferencesInput } from '../../../shared/app/app'
import type { CatalogLaw, LawDataCheckResult } from '../../../shared/corpus/lawData'
import type { Law } from '../../../shared/library/laws'
import { stubBridge } from '../../app/testBridge'
import { LawLibraryPage } from '../LawLibraryPage'

const entry = (lawId: string, title: string, more: Partial<CatalogLaw> = {}): CatalogLaw => {
  const numbers = { articleCount: 3, sizeBytes: 2048 }
  return { lawId, title, ...numbers, effectiveDate: '', status: 'effective', category: '法律', ...more }
}
const region = { region: '广东', lawCount: 1, articleCount: 3, archivedCount: 0, sizeBytes: 2048, packBytes: 1024 }
const checked: LawDataCheckResult = {
  status: 'ok',
  updates: [],
  catalog: [
    entry('company', '公司法'),
    entry('labor', '劳动法'),
    entry('union', '工会法'),
    entry('arbitration', '仲裁法'),
  ],
  manifestDate: '2026-12-01',
  totalLaws: 3,
  archivedLaws: 0,
  localLaws: 1,
  regions: [region, { ...region, region: '浙江' }],
}
const ownText = { id: 'own', title: '仲裁法', articleCount: 80, effectiveDate: '1995-09-01' }
const desk = [{ id: 'company', title: '公司法' }, ownText].map(
  (law) =>
    ({ category: '法律', issuingAuthority: '', officialId: '', articleCount: 3, effectiveDate: '', ...law }) as Law,
)

let outdated: string[] = []

function openCatalog(preferences: PreferencesInput = {}, route = '/laws?view=catalog') {
  const setPreferences = vi.fn(async (input: PreferencesInput) => input as Preferences)
  const applyLawDataUpdates = vi.fn(() => new Promise<never>(() => {}))
  const river = entry('river', '河道条例', { region: '浙江' })
  stubBridge({
    listLaws: async () => desk,
    listOutdatedLaws: async () => outdated,
    checkLawDataUpdates: async () => checked,
    getPreferences: async () => ({ preferredRegions: [], regionsAskAnswered: false, ...preferences }) as Preferences,
    fetchRegionCatalog: async () => ({ status: 'ok', region: '浙江', catalog: [river] }),
    setPreferences,
    applyLawDataUpdates,
  })
  const page = (
    <MemoryRouter initialEntries={[route]}>
      <LawLibraryPage />
    </MemoryRouter>
  )
  render(page)
  return { setPreferences, applyLawDataUpdates }
}
const press = (name: string | RegExp) => act(async () => fireEvent.click(screen.getByRole('button', { name })))
const provinces = () => screen.getAllByRole('heading', { level: 3 }).map(({ textContent }) => textContent)

test('the first province that is opened asks once where the lawyer has cases', async () => {
  const { setPreferences } = openCatalog()
  expect(await screen.findByRole('link', { name: '公司法' })).toBeTruthy()
  expect(provinces()).toEqual(['广东', '浙江'])
  await press('浙江')
  const dialog = within(screen.getByRole('dialog'))
  expect(dialog.getByRole('button', { name: '浙江', pressed: true })).toBeTruthy()
  await act(async () => fireEvent.click(dialog.getByRole('button', { name: '保存' })))
  expect(setPreferences).toHaveBeenCalledExactlyOnceWith({ preferredRegions: ['浙江'], regionsAskAnswered: true })
  expect(screen.getByText('河道条例')).toBeTruthy()
  expect(screen.queryByText('劳动法')).toBeNull()
  await press('看全国性')
  expect(provinces()).toEqual(['浙江', '广东'])
})

test('who comes for one law finds it alone', async () => {
  openCatalog({}, `/laws?view=catalog&title=${encodeURIComponent('劳动法')}`)
  await screen.findByText('劳动法')
  expect(screen.queryByText('工会法')).toBeNull()
})

test('a law that the desk has in an earlier text is offered as an update, and not called there', async () => {
  outdated = ['company']
  const { applyLawDataUpdates } = openCatalog()
  await screen.findByRole('button', { name: '更新' })
  expect(screen.getByRole('button', { name: '法规全集 4 部 · 可上架 2 · 1 部有更新' })).toBeTruthy()
  await press('更新')
  expect(applyLawDataUpdates).toHaveBeenCalledExactlyOnceWith(['company'])
  // An own text of that title says of which day it is.
  expect(screen.getByText('在案头').closest('li')?.textContent).toContain('80 条 · 1995-09-01 施行')
  outdated = []
})

test('a batch takes what the filter leaves and the desk lacks', async () => {
  const { applyLawDataUpdates } = openCatalog({ regionsAskAnswered: true })
  await screen.findByRole('link', { name: '公司法' })
  expect(screen.getByText('先选执业方向或效力级别，再整批上架')).toBeTruthy()
  fireEvent.change(screen.getByRole('searchbox'), { target: { value: '法' } })
  const batch = await screen.findByRole('button', { name: '上架这 2 部（约 4 KB）' })
  await act(async () => fireEvent.click(batch))
  expect(applyLawDataUpdates).toHaveBeenCalledExactlyOnceWith(['labor', 'union'])
  expect(screen.getByText('上架中 0/2')).toBeTruthy()
})
