// The maker's data host for tests: signed files on this machine, and connections that break where a test wants it.

import { generateKeyPairSync, sign } from 'node:crypto'
import http from 'node:http'
import type { AddressInfo } from 'node:net'
import { gzipSync } from 'node:zlib'
import { REGION_TITLES_FILE, regionPackFile, regionShardFile } from '../../shared/corpus/provinces'
import type { ProcessedLaw } from '../../shared/library/laws'
import { sha256 } from '../base/hash'
import type { DataManifest, ManifestLawEntry, RegionInfo } from './dataManifest'
import { hashLaw } from './writeLaw'

export type DataHost = Awaited<ReturnType<typeof startDataHost>>

export async function startDataHost() {
  const { publicKey, privateKey } = generateKeyPairSync('ed25519')
  const files = new Map<string, Buffer>()
  /** Of a file, after how many bytes each of its next answers breaks off. */
  const breaks = new Map<string, number[]>()
  const requests: string[] = []
  const server = http.createServer((request, response) => {
    const name = decodeURIComponent(request.url?.slice(1) ?? '')
    const { range } = request.headers
    requests.push(range ? `${name} ${range}` : name)
    const from = Number(/\d+/.exec(range ?? '')?.[0] ?? 0)
    const body = files.get(name)?.subarray(from)
    if (!body) return response.writeHead(404).end()
    if (body.length === 0) return response.writeHead(416).end()
    response.writeHead(range ? 206 : 200, { 'Content-Length': body.length })
    const end = breaks.get(name)?.shift()
    if (end === undefined) return response.end(body)
    // The page gets what was written before the connection goes.
    response.write(body.subarray(0, end), () => setTimeout(() => response.destroy(), 20))
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))

  const head = { schemaVersion: 1, generatedAt: '2026-12-01' }
  function put(name: string, content: string | Buffer): Buffer {
    const bytes = Buffer.from(content)
    files.set(name, bytes)
    return bytes
  }
  function putLaw(law: ProcessedLaw): ManifestLawEntry {
    const { id, title, articleCount, sectionCount, effectiveDate, status, category, region } = law
    const file = `${id}.json`
    const { length } = put(`${region ? 'local-laws' : 'laws'}/${file}`, JSON.stringify(law))
    const particulars = { articleCount, sectionCount, effectiveDate, status, category, sizeBytes: length }
    return { id, title, file, sourceHash: hashLaw(law), ...particulars, ...(region && { region }) }
  }
  function putRegion(region: string, contents: ProcessedLaw[]): RegionInfo {
    const laws = contents.map(putLaw)
    const shard = put(regionShardFile(region), JSON.stringify({ ...head, region, laws }))
    const raw = JSON.stringify({ ...head, region, laws, contents })
    const pack = put(regionPackFile(region), gzipSync(raw))
    const counts = { lawCount: laws.length, articleCount: laws.reduce((sum, law) => sum + law.articleCount, 0) }
    const sizes = { lawCount: laws.length, sizeBytes: pack.length, rawBytes: Buffer.byteLength(raw) }
    return {
      region,
      file: regionShardFile(region),
      sha256: sha256(shard),
      sizeBytes: shard.length,
      ...counts,
      pack: { file: regionPackFile(region), sha256: sha256(pack), ...sizes },
    }
  }
  /** Laws with a region are published with their province. */
  function publish(laws: ProcessedLaw[], generatedAt = head.generatedAt): DataManifest {
    const local = laws.filter(({ region }) => region)
    const regions = new Set(local.map(({ region = '' }) => region))
    const titles = put(REGION_TITLES_FILE, JSON.stringify({ ...head, laws: local }))
    const manifest: DataManifest = {
      ...head,
      generatedAt,
      laws: laws.filter(({ region }) => !region).map(putLaw),
      regions: [...regions].map((region) =>
        putRegion(
          region,
          local.filter((law) => law.region === region),
        ),
      ),
      regionTitles: { file: REGION_TITLES_FILE, sha256: sha256(titles), lawCount: local.length, sizeBytes: 1 },
    }
    const bytes = put('manifest.json', JSON.stringify(manifest))
    const message = Buffer.concat([Buffer.from('kestrane-data/v1\n'), bytes])
    put('manifest.json.sig', sign(null, message, privateKey).toString('base64url'))
    return manifest
  }
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    publicKeyPem: publicKey.export({ type: 'spki', format: 'pem' }).toString(),
    files,
    breaks,
    requests,
    publish,
    close: () => server.close(),
  }
}
