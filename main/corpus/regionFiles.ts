// A province's own list of laws, and the titles of the laws of all provinces.

import { sha256 } from '../base/hash'
import {
  type DataManifest,
  type HashedFile,
  IntegrityError,
  type ManifestLawEntry,
  type RegionInfo,
} from './dataManifest'
import { fetchBytes } from './signedFiles'

/**
 * Fetches a province's list of laws and the index of titles, and adds such a list to a manifest in
 * memory. Both downloads pass through `fetchHashedJson`, which compares the hash before it parses;
 * the callers then check the shape of what came. `mergeShard` changes the manifest it is given,
 * and `applyLawUpdates` looks there for the ids it is asked for.
 */
type RegionShard = { schemaVersion: number; generatedAt: string; region: string; laws: ManifestLawEntry[] }
type RegionTitlesIndex = {
  schemaVersion: number
  generatedAt: string
  laws: { id: string; title: string; region: string; status?: string; articleCount?: number }[]
}

export async function fetchRegionShard(baseUrl: string, info: RegionInfo): Promise<RegionShard> {
  const shard = (await fetchHashedJson(baseUrl, info, '分片')) as Partial<RegionShard> | null
  // The file may hold a bare `null`, hence the `?.`. A file with the right hash is still refused
  // if it names another province.
  if (!Array.isArray(shard?.laws) || shard.region !== info.region) throw new Error(`分片内容不对头：${info.file}`)
  return shard as RegionShard
}

export async function fetchRegionTitles(baseUrl: string, info: HashedFile): Promise<RegionTitlesIndex> {
  const index = (await fetchHashedJson(baseUrl, info, '题名索引')) as Partial<RegionTitlesIndex> | null
  if (!Array.isArray(index?.laws)) throw new Error(`题名索引内容不对头：${info.file}`)
  return index as RegionTitlesIndex
}

/** From now on each law of the province can be fetched by its id. */
export function mergeShard(manifest: DataManifest, shard: RegionShard): void {
  // An id that the manifest already holds keeps its present entry, so merging the same list twice
  // adds nothing.
  const isHeld = new Set(manifest.laws.map(({ id }) => id))
  manifest.laws.push(...shard.laws.filter(({ id }) => !isHeld.has(id)))
}

async function fetchHashedJson(
  baseUrl: string,
  { file, sha256: expected }: HashedFile,
  name: string,
): Promise<unknown> {
  const bytes = await fetchBytes(`${baseUrl}/${file}`)
  // The bytes are compared before parsing, so a damaged file ends as an `IntegrityError` and not
  // as a syntax error.
  if (sha256(bytes) !== expected) throw new IntegrityError(`${name}校验失败：${file}`)
  return JSON.parse(bytes.toString('utf8'))
}
