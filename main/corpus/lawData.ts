// The pages' requests for the maker's law data. None of them fails towards a page: each answers what happened, and the
// details go to the error log.

import type { Database } from 'better-sqlite3'
import type {
  Failed,
  LawDataApplyResult,
  LawDataCheckResult,
  RegionCatalogResult,
  RegionPackProgress,
  RegionPackResult,
  RegionSummary,
  RegionTitlesResult,
} from '../../shared/corpus/lawData'
import { countCurrentLaws } from '../../shared/library/lawStatus'
import { getDatabase } from '../base/database'
import { showNotification } from '../base/notify'
import type { Task } from '../base/serve'
import { deskSummary } from '../library/desk'
import { track } from '../statistics/telemetry'
import { rebuildCaseArticleLinks } from './caseLinks'
import {
  type DataManifest,
  forgetManifest,
  getHeldManifest,
  getManifest,
  IntegrityError,
  type ManifestLawEntry,
  type RegionInfo,
  type RegionPackInfo,
  readByManifest,
  renewManifest,
  toCatalogLaw,
} from './dataManifest'
import { applyLawUpdates, diffLawsAgainstDb } from './lawUpdates'
import { fetchRegionShard, fetchRegionTitles, mergeShard } from './regionFiles'
import { RegionPackCanceled, shelveRegionPack } from './regionPack'
import { DEFAULT_DATA_BASE_URL, describeFetchFailure } from './signedFiles'

/** Always asks the host anew. `isThorough` also compares the provinces' laws that are here: each province has a long list. */
export async function checkLawDataUpdates(isThorough = false): Promise<LawDataCheckResult> {
  try {
    const manifest = await renewManifest()
    const db = getDatabase()
    const laws = [...manifest.laws]
    const localLaws = isThorough ? await listLawsOfShelvedRegions(db, manifest) : []
    const { lawCount, archivedCount } = countCurrentLaws(laws)
    return {
      status: 'ok',
      updates: [
        ...diffLawsAgainstDb(db, laws, manifest.generatedAt),
        // Nobody who has one law of a province lacks the others.
        ...diffLawsAgainstDb(db, localLaws, manifest.generatedAt).filter(({ kind }) => kind === 'changed'),
      ],
      catalog: laws.map(toCatalogLaw),
      manifestDate: manifest.generatedAt,
      totalLaws: lawCount,
      archivedLaws: archivedCount,
      localLaws: db.prepare<[], number>('SELECT COUNT(*) FROM laws WHERE is_deleted = 0').pluck().get() ?? 0,
      regions: (manifest.regions ?? []).map(summarizeRegion),
    }
  } catch (error) {
    console.error('Data update check failed:', error)
    return failed(describeFetchFailure(error, '暂时无法连接数据更新服务，请检查网络后重试'))
  }
}

/** From then on they can be fetched by their ids. */
async function listLawsOfShelvedRegions(db: Database, manifest: DataManifest): Promise<ManifestLawEntry[]> {
  const shelved = new Set(deskSummary(db).byRegion.map(({ region }) => region))
  const laws: ManifestLawEntry[] = []
  for (const info of manifest.regions ?? []) {
    if (!shelved.has(info.region)) continue
    const shard = await fetchRegionShard(DEFAULT_DATA_BASE_URL, info)
    mergeShard(manifest, shard)
    laws.push(...shard.laws)
  }
  return laws
}

/** Those laws of the last catalogue, national or a province's, that lie on the desk in an earlier text. Asks no host. */
export function listOutdatedLaws(region: string): string[] {
  const manifest = getHeldManifest()
  if (!manifest) return []
  const laws = manifest.laws.filter((law) => (law.region ?? '') === region)
  return diffLawsAgainstDb(getDatabase(), laws, manifest.generatedAt).flatMap(({ lawId, kind }) =>
    kind === 'changed' ? lawId : [],
  )
}

export async function applyLawDataUpdates(task: Task, lawIds: string[]): Promise<LawDataApplyResult> {
  try {
    const manifest = await getManifest()
    const result = await applyLawUpdates(getDatabase(), DEFAULT_DATA_BASE_URL, manifest, lawIds, {
      signal: task.signal,
      onProgress: (progress) => task.push('onLawDataProgress', progress),
    })
    if (result.importedCount > 0) linkCases()
    // A single law is there before anybody has looked away.
    if (result.importedCount > 1) notifyStored('法规下载完成', `${result.importedCount} 部法规已存在本机，离线可查。`)
    return { status: 'ok', ...result }
  } catch (error) {
    console.error('Data update apply failed:', error)
    return failed(describeFetchFailure(error, '更新失败，请检查网络后重试'))
  }
}

export async function getRegionCatalog(region: string): Promise<RegionCatalogResult> {
  if (!region) return failed('没有指定省份')
  try {
    const { shard } = await readRegion(region)
    if (!shard) return failed(`云端还没有${region}的地方性法规`)
    const catalog = shard.laws.map(({ supersededBy: _, supersededByTitle: __, ...entry }) => {
      return { ...toCatalogLaw(entry), region: entry.region || region, subRegion: entry.subRegion }
    })
    return { status: 'ok', region, catalog }
  } catch (error) {
    console.error('Region catalog fetch failed:', error)
    return failed(describeFetchFailure(error, `暂时拉不到${region}的法规目录，请检查网络后重试`))
  }
}

/** Some 30,000 titles, which hardly change: one answer serves until the program ends. */
let lastRegionTitles: RegionTitlesResult | null = null

export async function getRegionTitles(): Promise<RegionTitlesResult> {
  if (lastRegionTitles) return lastRegionTitles
  try {
    const index = await readByManifest(
      async ({ regionTitles }) => regionTitles && fetchRegionTitles(DEFAULT_DATA_BASE_URL, regionTitles),
    )
    if (!index) return failed('云端还没有地方性法规目录')
    const laws = index.laws.map(({ id, title, region, status = '', articleCount = 0 }) => {
      return { lawId: id, title, status, region, articleCount }
    })
    lastRegionTitles = { status: 'ok', laws }
    return lastRegionTitles
  } catch (error) {
    console.error('Region titles fetch failed:', error)
    return failed(describeFetchFailure(error, '暂时拉不到地方性法规目录，请检查网络后重试'))
  }
}

export async function shelveRegion(task: Task, region: string): Promise<RegionPackResult> {
  if (!region) return failed('没有指定省份：本次没有下载任何数据。请在目录里点一个省。')
  try {
    const { manifest, info } = await readRegion(region)
    if (!info) {
      return failed(`云端还没有${region}的地方性法规：案头没有变化。地方法规是按省逐步上的，换个省或稍后再来。`)
    }
    if (!info.pack) {
      return failed(`云端还没为${region}准备整省包：案头没有变化。可在目录里按件上架，或稍后再试整省。`)
    }
    const progress = packProgress(task, info, info.pack)
    const importedCount = await shelveRegionPack(getDatabase, info.pack, region, {
      signal: task.signal,
      ...progress,
    }).catch((error) => {
      if (error instanceof IntegrityError) forgetManifest(manifest)
      throw error
    })
    if (importedCount > 0) linkCases()
    if (importedCount > 0) notifyStored(`${region}已上架`, `${importedCount} 部地方性法规已存在本机，离线可查。`)
    track('region_pack_download', { province: region, result: 'ok', law_count: importedCount })
    const trashedCount = info.pack.lawCount - importedCount
    return { status: 'ok', region, importedCount, ...(trashedCount > 0 && { trashedCount }) }
  } catch (error) {
    const isCanceled = error instanceof RegionPackCanceled
    track('region_pack_download', { province: region, result: isCanceled ? 'canceled' : 'failed' })
    if (isCanceled) return { status: 'canceled', region }
    console.error('Region pack shelve failed:', region, error)
    return failed(
      error instanceof IntegrityError
        ? `${region}的整省包校验没过：为安全起见一件都没入库，案头没有变化。请稍后再试；仍然如此就在反馈区说一声。`
        : describeFetchFailure(
            error,
            `${region}的整省包没下完：已下的部分已丢弃，案头没有变化。检查网络后再点一次，会重新下载。`,
          ),
    )
  }
}

/** Makes the province's laws known to the held list. Without `info` the host has none of them. */
function readRegion(region: string) {
  return readByManifest(async (manifest) => {
    const info = manifest.regions?.find((candidate) => candidate.region === region)
    const shard = info && (await fetchRegionShard(DEFAULT_DATA_BASE_URL, info))
    if (shard) mergeShard(manifest, shard)
    return { manifest, info, shard }
  })
}

const LAWS_PER_EVENT = 25

function packProgress({ push }: Task, { region, lawCount }: RegionInfo, { sizeBytes }: RegionPackInfo) {
  const tell = (progress: Omit<RegionPackProgress, 'region'>) => push('onRegionPackProgress', { region, ...progress })
  return {
    onProgress: (receivedBytes: number, totalBytes: number) =>
      tell({ phase: 'download', receivedBytes, totalBytes, done: 0, total: lawCount }),
    onImportProgress: (done: number, total: number) => {
      if (done % LAWS_PER_EVENT !== 0 && done !== total) return
      tell({ phase: 'import', receivedBytes: sizeBytes, totalBytes: sizeBytes, done, total })
    },
  }
}

function summarizeRegion(info: RegionInfo): RegionSummary {
  const { region, lawCount, articleCount, sizeBytes, pack } = info
  const currentCount = info.currentLawCount ?? lawCount
  return {
    region,
    lawCount: currentCount,
    articleCount: info.currentArticleCount ?? articleCount,
    archivedCount: Math.max(0, lawCount - currentCount),
    sizeBytes,
    ...(pack && { packBytes: pack.sizeBytes }),
  }
}

/** The laws are stored by then: cases without their links make no failure of it. */
function linkCases(): void {
  try {
    rebuildCaseArticleLinks(getDatabase())
  } catch (error) {
    console.error('Case links failed after a law update:', error)
  }
}

function notifyStored(title: string, body: string): void {
  try {
    showNotification({ title, body })
  } catch (error) {
    console.error('Notification of a download failed:', error)
  }
}

function failed(message: string): Failed {
  return { status: 'failed', message }
}
