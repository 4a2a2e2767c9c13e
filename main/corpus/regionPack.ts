// A whole province in one file. It gets in whole or not at all: its bytes are those of the signed list, and its laws are
// stored in one transaction.

import { gunzipSync } from 'node:zlib'
import type { Database } from 'better-sqlite3'
import type { ProcessedLaw } from '../../shared/library/laws'
import { sha256 } from '../base/hash'
import { pause } from '../base/pause'
import { indexStoredArticles } from '../library/articleIndex'
import { IntegrityError, type ManifestLawEntry, type RegionPackInfo } from './dataManifest'
import { storeOfficialLaw } from './officialTexts'
import { DEFAULT_DATA_BASE_URL, HostFault } from './signedFiles'
import { getStoredLaw } from './storedEditions'
import { hashLaw, isKnownText } from './writeLaw'

const REGION_PACK_SCHEMA_VERSION = 1

type RegionPack = {
  schemaVersion: number
  generatedAt: string
  region: string
  laws: ManifestLawEntry[]
  /** The texts, in the order of `laws`. */
  contents: ProcessedLaw[]
}

/** The user stopped the download. */
export class RegionPackCanceled extends Error {
  override message = '用户取消了整省下载'
}

/** Neither is tried again: the source would send the same. */
export class RegionPackCorrupt extends IntegrityError {}
export class RegionPackTooLarge extends IntegrityError {}

type DownloadOptions = {
  signal?: AbortSignal
  onProgress?: (receivedBytes: number, totalBytes: number) => void
  retries?: number
  /** Before the second attempt; doubled for each further one. */
  backoffMs?: number
  /** A connection that delivers nothing for this long is given up. */
  stallMs?: number
  sleep?: (ms: number) => Promise<unknown>
  fetchImpl?: typeof fetch
}

type ShelveOptions = DownloadOptions & {
  baseUrl?: string
  onImportProgress?: (done: number, total: number, title: string) => void
}

/** Answers how many of its laws are on the desk now. */
export async function shelveRegionPack(
  db: () => Database,
  info: RegionPackInfo,
  region: string,
  options: ShelveOptions = {},
): Promise<number> {
  const bytes = await downloadRegionPack(options.baseUrl ?? DEFAULT_DATA_BASE_URL, info, options)
  const pack = parseRegionPack(bytes, info, region)
  return importRegionPack(db(), pack, options.onImportProgress)
}

/** A broken transfer goes on where it ended. */
export async function downloadRegionPack(
  baseUrl: string,
  info: RegionPackInfo,
  options: DownloadOptions = {},
): Promise<Buffer> {
  const { signal, retries = 3, backoffMs = 500, sleep = pause } = options
  const received: Received = { chunks: [], size: 0 }
  let failure: unknown = new Error(`整省包下载失败：${info.file}`)
  for (let attempt = 0; attempt <= retries; attempt += 1) {
    if (attempt > 0) await sleep(backoffMs * 2 ** (attempt - 1))
    if (signal?.aborted) throw new RegionPackCanceled()
    try {
      await receive(`${baseUrl}/${info.file}`, info, received, options)
      return checkPack(received, info)
    } catch (error) {
      if (signal?.aborted) throw new RegionPackCanceled()
      if (error instanceof IntegrityError) throw error
      // The connection may have broken after the last byte: there is nothing left to ask for.
      if (received.size === info.sizeBytes) return checkPack(received, info)
      failure = error
    }
  }
  throw failure
}

type Received = { chunks: Uint8Array[]; size: number }

/** One attempt. Adds to what is there already. */
async function receive(url: string, info: RegionPackInfo, received: Received, options: DownloadOptions): Promise<void> {
  const { signal, onProgress, stallMs = 30_000, fetchImpl = fetch } = options
  const transfer = new AbortController()
  const stall = setTimeout(() => transfer.abort(), stallMs)
  try {
    const response = await fetchImpl(url, {
      headers: received.size > 0 ? { Range: `bytes=${received.size}-` } : {},
      signal: signal ? AbortSignal.any([signal, transfer.signal]) : transfer.signal,
    })
    if (!response.ok) throw new HostFault(`HTTP ${response.status} for ${url}`)
    // The source begins anew.
    if (response.status !== 206) Object.assign(received, { chunks: [], size: 0 })
    for await (const chunk of response.body ?? []) {
      received.size += chunk.byteLength
      if (received.size > info.sizeBytes) throw new RegionPackTooLarge(`整省包比清单声明的更大：${info.file}`)
      received.chunks.push(chunk)
      stall.refresh()
      onProgress?.(received.size, info.sizeBytes)
    }
  } finally {
    clearTimeout(stall)
    transfer.abort() // Ends what is left of a refused transfer.
  }
  if (received.size < info.sizeBytes) throw new Error(`Pack broke off: ${received.size} of ${info.sizeBytes} bytes`)
}

function checkPack({ chunks }: Received, info: RegionPackInfo): Buffer {
  const bytes = Buffer.concat(chunks)
  if (sha256(bytes) !== info.sha256) throw new RegionPackCorrupt(`整省包校验失败：${info.file}`)
  return bytes
}

export function parseRegionPack(bytes: Uint8Array, { file, lawCount }: RegionPackInfo, region: string): RegionPack {
  const pack = JSON.parse(gunzipSync(bytes).toString('utf8')) as Partial<RegionPack> | null
  if (typeof pack !== 'object' || pack === null) throw new Error(`整省包内容不对头：${file}`)
  const { schemaVersion, laws, contents } = pack
  if (schemaVersion !== REGION_PACK_SCHEMA_VERSION) {
    throw new Error(`整省包版本是 ${schemaVersion}，这个版本的Kestrane读不了`)
  }
  if (pack.region !== region) throw new Error(`整省包里是${pack.region}，要的是${region}`)
  if (!Array.isArray(laws) || !Array.isArray(contents)) throw new Error(`整省包内容不对头：${file}`)
  if (laws.length !== lawCount || contents.length !== lawCount) {
    throw new Error(`整省包件数对不上：索引 ${laws.length} / 正文 ${contents.length} / 清单 ${lawCount}`)
  }
  return pack as RegionPack
}

/** Without a pause in between: another write would join the transaction. A law in the trash stays there, and one whose very
 *  text is here keeps what the user has mended in it. */
export function importRegionPack(
  db: Database,
  { generatedAt, laws, contents }: RegionPack,
  onProgress?: (done: number, total: number, title: string) => void,
): number {
  const hashes = new Map(laws.map(({ id, sourceHash }) => [id, sourceHash]))
  const storedIds: (string | null)[] = []
  db.transaction(() => {
    for (const law of contents) {
      const sourceHash = hashes.get(law.id)
      if (!sourceHash) throw new Error(`整省包里有不在索引里的法规：${law.id}`)
      if (hashLaw(law) !== sourceHash) throw new Error(`整省包内有被改动的法规：${law.id}`)
      const isHere = getStoredLaw(db, law.id) !== undefined && isKnownText(db, law.id, sourceHash)
      storedIds.push(isHere ? null : storeOfficialLaw(db, law, 'cloud', generatedAt))
    }
    for (const [index, { title }] of contents.entries()) {
      const storedId = storedIds[index]
      if (storedId) indexStoredArticles(db, 'articles.law_id = ?', storedId)
      onProgress?.(index + 1, contents.length, title)
    }
  })()
  const countOnDesk = db.prepare<[string], number>(
    'SELECT COUNT(*) FROM laws WHERE is_deleted = 0 AND id IN (SELECT value FROM json_each(?))',
  )
  return countOnDesk.pluck().get(JSON.stringify(contents.map(({ id }) => id))) ?? 0
}
