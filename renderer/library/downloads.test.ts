// Downloads belong to the window: they go on without a page, and tell how they ended.

import { expect, test, vi } from 'vitest'
import type { CatalogLaw, LawDataApplyResult, RegionPackResult } from '../../shared/corpus/lawData'
import { stubBridge } from '../app/testBridge'
import { useAppStore } from '../base/store'
import { shelveCloudLaw, shelveLaws, startRegionDownload, updateLaws, useDownloads } from './downloads'

const law = (lawId: string, region?: string) => ({ lawId, title: `《${lawId}》`, region }) as CatalogLaw
const lastToast = () => useAppStore.getState().toasts.at(-1)
const regionTask = () => useDownloads.getState().regionDownloads.广东
const progress = { region: '广东', phase: 'download', receivedBytes: 5, totalBytes: 10, done: 0, total: 2 } as const

test('a province is downloaded once at a time, and late news changes nothing', async () => {
  let answer = (_result: RegionPackResult) => {}
  const shelveRegionPack = vi.fn(() => new Promise<RegionPackResult>((resolve) => (answer = resolve)))
  const push = stubBridge({ shelveRegionPack })
  const download = startRegionDownload('广东')
  void startRegionDownload('广东')
  push.onRegionPackProgress(progress)
  push.onRegionPackProgress({ ...progress, region: '上海' })
  expect(regionTask()).toMatchObject({ status: 'running', receivedBytes: 5 })
  const { dataVersion } = useAppStore.getState()
  answer({ status: 'ok', region: '广东', importedCount: 2 })
  await download
  push.onRegionPackProgress({ ...progress, receivedBytes: 7 })
  expect(regionTask()).toMatchObject({ status: 'done', importedCount: 2, receivedBytes: 5 })
  expect(useAppStore.getState().dataVersion).toBe(dataVersion + 1)
  expect(shelveRegionPack).toHaveBeenCalledOnce()
})

test('a province that fails keeps the reason', async () => {
  stubBridge({ shelveRegionPack: async () => ({ status: 'failed', message: '校验没过' }) })
  await startRegionDownload('广东')
  expect(regionTask()).toMatchObject({ status: 'failed', message: '校验没过' })
  stubBridge({ shelveRegionPack: () => Promise.reject(new Error('gone')) })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await startRegionDownload('广东')
  expect(regionTask()?.message).toBe('广东没下完：案头没有变化。检查网络后在下载管理里重试。')
})

const applied = (result: Partial<LawDataApplyResult>): LawDataApplyResult =>
  ({ status: 'ok', importedCount: 0, failedTitles: [], canceled: false, ...result }) as LawDataApplyResult

test("a batch reads its provinces' lists first, and what failed can be fetched again", async () => {
  const calls: string[] = []
  const applyLawDataUpdates = vi.fn(async (ids: string[]) => {
    calls.push(ids.join())
    return ids.length > 1 ? applied({ importedCount: 1, failedTitles: ['《b》'] }) : applied({ importedCount: 1 })
  })
  const fetchRegionCatalog = async (region: string) => {
    calls.push(region)
    return { status: 'ok' as const, region, catalog: [] }
  }
  stubBridge({ applyLawDataUpdates, fetchRegionCatalog })
  await shelveLaws([law('a', '广东'), law('b', '广东')])
  expect(useDownloads.getState().batch).toMatchObject({ isRunning: false, done: 1, total: 2, failed: [{ lawId: 'b' }] })
  expect(lastToast()).toMatchObject({ message: '已上架 1 部，1 部失败', tone: 'danger' })
  await shelveCloudLaw(law('b', '广东'))
  expect(useDownloads.getState().batch).toBeNull()
  expect(calls).toEqual(['广东', 'a,b', '广东', 'b'])
})

test.each([
  [applied({ importedCount: 2 }), '已上架 2 部，离线可用', 'success'],
  [applied({ importedCount: 1, canceled: true }), '已上架 1 部，已停止；拉到的部分离线可用', 'success'],
  [applied({}), '一部都没有上架，案头没有变化。目录可能刚更新过，请重新打开再试。', 'danger'],
  [{ status: 'failed', message: '更新失败' }, '更新失败', 'danger'],
] as const)('a batch that ends with %o says so', async (result, message, tone) => {
  stubBridge({ applyLawDataUpdates: async () => result })
  await shelveLaws([law('a'), law('b')])
  expect(lastToast()).toMatchObject({ message, tone })
  expect(useDownloads.getState().batch).toBeNull()
})

test("updates read their provinces' lists too, which another window may have made the program forget", async () => {
  const fetchRegionCatalog = vi.fn(async (region: string) => ({ status: 'ok' as const, region, catalog: [] }))
  stubBridge({ fetchRegionCatalog, applyLawDataUpdates: async () => applied({ importedCount: 2 }) })
  const update = { kind: 'changed', effectiveDate: '', articleCount: 1 } as const
  const updates = [
    { ...update, lawId: 'a', title: '《a》' },
    { ...update, lawId: 'b', title: '《b》', region: '广东' },
  ]
  const running = updateLaws(updates)
  expect(await updateLaws(updates), 'a second click').toBe(false)
  expect(await running).toBe(true)
  expect(fetchRegionCatalog.mock.calls).toEqual([['广东']])
  expect(lastToast()).toMatchObject({ message: '已更新 2 部法规', tone: 'success' })
})

test('a single law is on the desk only when it was imported', async () => {
  stubBridge({ applyLawDataUpdates: async () => applied({ importedCount: 1 }) })
  expect(await shelveCloudLaw(law('a'))).toBe(true)
  stubBridge({ applyLawDataUpdates: async () => applied({}) })
  expect(await shelveCloudLaw(law('a'))).toBe(false)
  expect(lastToast()?.tone).toBe('danger')
  stubBridge({ fetchRegionCatalog: async () => ({ status: 'failed', message: '拉不到' }) })
  expect(await shelveCloudLaw(law('a', '广东'))).toBe(false)
  expect(lastToast()?.message).toBe('拉不到')
  expect(useDownloads.getState().shelving).toEqual([])
})
