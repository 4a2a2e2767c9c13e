// What is being fetched from the maker's data host. It belongs to the window and not to a page: whoever leaves the law
// library finds it running, or what came of it. When something has come in, the page that is open reads its data again.

import { create } from 'zustand'
import type { CatalogLaw, LawUpdate, RegionPackProgress } from '../../shared/corpus/lawData'
import { useAppStore } from '../base/store'
import { errorMessage } from '../ui/errorMessage'
import { toast } from '../ui/toast'

export type RegionDownloadTask = RegionPackProgress & {
  status: 'running' | 'done' | 'canceled' | 'failed'
  /** Once it is done. */
  importedCount?: number
  /** Of a failure. */
  message?: string
}

type LawToFetch = Pick<CatalogLaw, 'lawId' | 'title' | 'region'>

/** Laws that were picked together. */
export type LawBatch = { isRunning: boolean; done: number; total: number; failed: LawToFetch[] }

type Downloads = {
  /** By province, in the order in which they were first started. */
  regionDownloads: Record<string, RegionDownloadTask>
  batch: LawBatch | null
  /** The ids of single laws on their way. */
  shelving: readonly string[]
}

export const useDownloads = create<Downloads>()(() => ({ regionDownloads: {}, batch: null, shelving: [] }))

export async function startRegionDownload(region: string): Promise<void> {
  if (useDownloads.getState().regionDownloads[region]?.status === 'running') return
  const beginning = { phase: 'download', receivedBytes: 0, totalBytes: 0, done: 0, total: 0 } as const
  setRegionTask(region, { region, status: 'running', ...beginning })
  const stopListening = kestrane.onRegionPackProgress((progress) => {
    if (progress.region === region) changeRegionTask(region, progress)
  })
  try {
    const result = await kestrane.shelveRegionPack(region)
    if (result.status === 'ok') {
      const { importedCount, trashedCount } = result
      changeRegionTask(region, { status: 'done', importedCount })
      forgetFailures((failed) => failed.region === region)
      const trashed = trashedCount ? `；另有 ${trashedCount} 部在回收站里，没有放回案头` : ''
      toast(`已上架${region} ${importedCount} 部，离线可查${trashed}`, { tone: 'success' })
      useAppStore.getState().markDataChanged()
    } else if (result.status === 'canceled') {
      const isByUser = stoppedRegions.delete(region)
      if (isByUser) changeRegionTask(region, { status: 'canceled' })
      else clearRegionDownload(region)
      toast(isByUser ? `已停止下载${region}，案头没有变化` : `${region}改由另一个窗口下载，下完案头就有`)
    } else {
      changeRegionTask(region, result)
      toast(result.message, { tone: 'danger' })
    }
  } catch (error) {
    console.error(error)
    const message = `${region}没下完：案头没有变化。检查网络后在下载管理里重试。`
    changeRegionTask(region, { status: 'failed', message })
  } finally {
    stopListening()
  }
}

/** A province that another window begins to fetch stops here too. */
const stoppedRegions = new Set<string>()

export function stopRegionDownload(region: string): void {
  stoppedRegions.add(region)
  void kestrane.cancelRegionPack(region)
}

export function clearRegionDownload(region: string): void {
  const { [region]: _, ...regionDownloads } = useDownloads.getState().regionDownloads
  useDownloads.setState({ regionDownloads })
}

export function shelveLaws(laws: readonly CatalogLaw[]): Promise<boolean> {
  return fetchBatch(laws, describeBatch, '上架失败，请检查网络')
}

export function updateLaws(updates: readonly LawUpdate[]): Promise<boolean> {
  return fetchBatch(updates, describeUpdate, '更新失败，请检查网络后重试')
}

type DescribeBatch = (importedCount: number, failedCount: number, isCanceled: boolean) => string

/** One batch at a time. Answers false when nothing came of it. */
async function fetchBatch(laws: readonly LawToFetch[], describe: DescribeBatch, failure: string): Promise<boolean> {
  if (laws.length === 0 || useDownloads.getState().batch?.isRunning) return false
  const total = laws.length
  const change = (batch: Partial<LawBatch>) =>
    useDownloads.setState((old) => ({ batch: old.batch && { ...old.batch, ...batch } }))
  useDownloads.setState({ batch: { isRunning: true, done: 0, total, failed: [] } })
  const stopListening = kestrane.onLawDataProgress((progress) => {
    // A single law that is fetched meanwhile tells of itself too.
    if (progress.total > 1 || total === 1) change({ done: progress.done })
  })
  let end: LawBatch | null = null
  try {
    await openRegions(laws)
    const result = await kestrane.applyLawDataUpdates(laws.map(({ lawId }) => lawId))
    if (result.status === 'failed') throw new Error(result.message)
    const { importedCount, failedTitles, canceled, refusal = '' } = result
    const failed = laws.filter(({ title }) => failedTitles.includes(title))
    if (failed.length > 0) end = { isRunning: false, done: importedCount, total, failed }
    const isDisappointing = failed.length > 0 || (importedCount === 0 && !canceled)
    toast(`${describe(importedCount, failed.length, canceled)}${refusal && `。${refusal}`}`, {
      tone: isDisappointing ? 'danger' : 'success',
    })
    if (importedCount > 0) useAppStore.getState().markDataChanged()
    return true
  } catch (error) {
    toast(errorMessage(error, failure), { tone: 'danger' })
    return false
  } finally {
    stopListening()
    useDownloads.setState({ batch: end })
  }
}

function describeBatch(importedCount: number, failedCount: number, isCanceled: boolean): string {
  if (importedCount === 0 && failedCount === 0) {
    return isCanceled ? '已停止，案头没有变化' : '一部都没有上架，案头没有变化。目录可能刚更新过，请重新打开再试。'
  }
  const count = `已上架 ${importedCount} 部`
  if (isCanceled) return `${count}，已停止；拉到的部分离线可用`
  return failedCount > 0 ? `${count}，${failedCount} 部失败` : `${count}，离线可用`
}

function describeUpdate(importedCount: number, failedCount: number, isCanceled: boolean): string {
  const failures = failedCount > 0 ? `，${failedCount} 部失败` : ''
  return `已更新 ${importedCount} 部法规${failures}${isCanceled ? '，已停止' : ''}`
}

/** What a batch could not get has come to the desk in another way. */
function forgetFailures(isShelved: (law: LawToFetch) => boolean): void {
  useDownloads.setState(({ batch }) => {
    const failed = batch?.failed.filter((law) => !isShelved(law)) ?? []
    return { batch: batch && (batch.isRunning || failed.length > 0) ? { ...batch, failed } : null }
  })
}

type ShelvingWords = {
  done: (title: string) => string
  /** The data came and could not be stored. */
  notStored: (title: string) => string
  failed: string
}
const SHELVING_WORDS: ShelvingWords = {
  done: (title) => `已上架《${title}》，离线可查`,
  notStored: (title) => `《${title}》上架失败，请稍后重试`,
  failed: '上架失败：案头没有变化。检查网络后再试一次。',
}

/** Puts one law on the desk and tells how it went. True when it is there. */
export async function shelveCloudLaw(law: LawToFetch, words = SHELVING_WORDS): Promise<boolean> {
  const { lawId, title } = law
  if (useDownloads.getState().shelving.includes(lawId)) return false
  useDownloads.setState(({ shelving }) => ({ shelving: [...shelving, lawId] }))
  try {
    await openRegions([law])
    const result = await kestrane.applyLawDataUpdates([lawId])
    if (result.status === 'failed') throw new Error(result.message)
    if (result.importedCount !== 1) throw new Error(result.refusal ?? words.notStored(title))
    forgetFailures((failed) => failed.lawId === lawId)
    toast(words.done(title), { tone: 'success' })
    useAppStore.getState().markDataChanged()
    return true
  } catch (error) {
    toast(errorMessage(error, words.failed), { tone: 'danger' })
    return false
  } finally {
    useDownloads.setState(({ shelving }) => ({ shelving: shelving.filter((id) => id !== lawId) }))
  }
}

/** The main process finds a province's laws only after it has read the province's list, and a check in any window makes it
 *  forget them. */
async function openRegions(laws: readonly { region?: string }[]): Promise<void> {
  for (const region of new Set(laws.map((law) => law.region))) {
    const result = region ? await kestrane.fetchRegionCatalog(region) : null
    if (result?.status === 'failed') throw new Error(result.message)
  }
}

function changeRegionTask(region: string, change: Partial<RegionDownloadTask>): void {
  const task = useDownloads.getState().regionDownloads[region]
  if (task?.status === 'running') setRegionTask(region, { ...task, ...change })
}

function setRegionTask(region: string, task: RegionDownloadTask): void {
  useDownloads.setState(({ regionDownloads }) => ({ regionDownloads: { ...regionDownloads, [region]: task } }))
}
