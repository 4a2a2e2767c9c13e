// The maker's signed list of laws. Every other file of the law data is believed only when it has the hash that stands there.
// The list is held from one request to the next, until a check brings a new one or a file no longer fits it.

import { asRecord } from '../../shared/base/asRecord'
import type { CatalogLaw } from '../../shared/corpus/lawData'
import { settingsFile } from '../base/settingsFile'
import { DEFAULT_DATA_BASE_URL, dataUpdatePublicKey, fetchSignedJson } from './signedFiles'

/** National laws. A province's are added once its own list is here. */
export type DataManifest = {
  schemaVersion: number
  generatedAt: string
  laws: ManifestLawEntry[]
  regions?: RegionInfo[]
  regionTitles?: HashedFile & { lawCount: number; sizeBytes: number }
}

export type HashedFile = { file: string; sha256: string }

/** Older lists lack what is optional here. */
export type ManifestLawEntry = {
  id: string
  title: string
  /** Without its folder. */
  file: string
  sourceHash: string
  articleCount: number
  sectionCount: number
  effectiveDate?: string
  status?: string
  category?: string
  region?: string
  subRegion?: string
  sizeBytes?: number
  supersededBy?: string
  supersededByTitle?: string
  supersededBasis?: string
}

export type RegionInfo = HashedFile & {
  region: string
  lawCount: number
  articleCount: number
  currentLawCount?: number
  currentArticleCount?: number
  sizeBytes: number
  pack?: RegionPackInfo
}

/** Hash and size are of the compressed file. */
export type RegionPackInfo = HashedFile & { lawCount: number; sizeBytes: number; rawBytes: number }

/** A file isn't the one that the signed list names. */
export class IntegrityError extends Error {}

let held: DataManifest | null = null

export async function renewManifest(): Promise<DataManifest> {
  const manifest = await fetchManifest(DEFAULT_DATA_BASE_URL, dataUpdatePublicKey())
  refuseOlderList(manifest.generatedAt)
  held = manifest
  return manifest
}

/** When the newest list was made that was ever accepted here, by the host's address. */
const newestLists = settingsFile('law-lists.json', asRecord)

/** An old list is signed too, and would bring repealed texts as an update. */
function refuseOlderList(generatedAt: string): void {
  const newest = newestLists.read()[DEFAULT_DATA_BASE_URL]
  const isOlder = typeof newest === 'string' && !(Date.parse(generatedAt) >= Date.parse(newest))
  if (isOlder) throw new Error('数据服务这次给出的法规清单比上次的旧，没有采用，法律库没有变化。请过一天再试。')
  if (generatedAt !== newest) newestLists.change((lists) => ({ ...lists, [DEFAULT_DATA_BASE_URL]: generatedAt }))
}

export async function getManifest(): Promise<DataManifest> {
  return held ?? renewManifest()
}

/** Without asking the host. */
export function getHeldManifest(): DataManifest | null {
  return held
}

/** After a new publication the files fit a newer list than the held one. */
export function forgetManifest(manifest: DataManifest): void {
  if (held === manifest) held = null
}

/** Reads a file that the list names; when it doesn't fit a held list, once more with a new one. */
export async function readByManifest<Result>(read: (manifest: DataManifest) => Promise<Result>): Promise<Result> {
  const manifest = held
  if (!manifest) return read(await renewManifest())
  try {
    return await read(manifest)
  } catch (error) {
    if (!(error instanceof IntegrityError)) throw error
    return read(await renewManifest())
  }
}

export async function fetchManifest(baseUrl: string, publicKeyPem: string): Promise<DataManifest> {
  const manifest = (await fetchSignedJson(baseUrl, 'manifest.json', publicKeyPem)) as Partial<DataManifest> | null
  if (!Array.isArray(manifest?.laws)) throw new Error('Malformed data manifest')
  return manifest as DataManifest // Signed: the rest is what the publisher's tool writes.
}

export function lawContentPath({ region, file }: Pick<ManifestLawEntry, 'region' | 'file'>): string {
  return `${region ? 'local-laws' : 'laws'}/${encodeURIComponent(file)}`
}

export function toCatalogLaw(entry: ManifestLawEntry): CatalogLaw {
  const { id, title, articleCount, effectiveDate = '', status = '', category = '', sizeBytes = 0 } = entry
  const { supersededBy, supersededByTitle } = entry
  const successor = supersededBy || supersededByTitle ? { supersededBy, supersededByTitle } : {}
  return { lawId: id, title, articleCount, effectiveDate, status, category, sizeBytes, ...successor }
}
