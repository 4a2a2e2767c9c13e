// Asks the maker's data host for a newer release. Nothing is downloaded or installed: the pages show a link. A failed
// check is no error, since the user may simply be offline.

import type { AppUpdateInfo } from '../../shared/app/app'
import { SITE_URL } from '../../shared/app/links'
import { DEFAULT_DATA_BASE_URL, fetchSignedJson } from '../corpus/signedFiles'

export const UPDATE_RECHECK_INTERVAL_MS = 86_400_000

/** Tells a download that began inside the program from a new user's first one. */
const UPDATE_SOURCE_TAG = 'app-update'

type ReleaseManifest = {
  version: string
  notes?: unknown
  /** The macOS package. */
  downloadUrl?: unknown
  /** A link for each platform, where it differs. */
  downloads?: Record<string, unknown> | null
}

type RecheckOptions = {
  isEnabled: () => boolean
  check: () => Promise<AppUpdateInfo>
  notify: (update: AppUpdateInfo) => void
  intervalMs?: number
}

/** Never fails. */
export async function checkAppUpdate(
  currentVersion: string,
  publicKeyPem: string,
  platform: string = process.platform,
): Promise<AppUpdateInfo> {
  try {
    const manifest = await fetchReleaseManifest(DEFAULT_DATA_BASE_URL, publicKeyPem)
    return {
      currentVersion,
      latestVersion: manifest.version,
      hasUpdate: isNewerVersion(manifest.version, currentVersion),
      notes: typeof manifest.notes === 'string' ? manifest.notes : '',
      downloadUrl: downloadUrlFor(manifest, platform),
      checkedAt: new Date().toISOString(),
    }
  } catch {
    return noUpdate(currentVersion)
  }
}

/** The answer when nothing is known about other releases. */
export function noUpdate(currentVersion: string): AppUpdateInfo {
  const checkedAt = new Date().toISOString()
  return { currentVersion, latestVersion: null, hasUpdate: false, notes: '', downloadUrl: '', checkedAt }
}

export async function fetchReleaseManifest(baseUrl: string, publicKeyPem: string): Promise<ReleaseManifest> {
  const manifest = (await fetchSignedJson(baseUrl, 'release.json', publicKeyPem)) as Partial<ReleaseManifest> | null
  if (typeof manifest?.version !== 'string') throw new Error('Malformed release manifest')
  return { ...manifest, version: manifest.version }
}

/** Compares number by number; words such as "beta" count as 0. */
export function isNewerVersion(a: string, b: string): boolean {
  const [left, right] = [versionNumbers(a), versionNumbers(b)]
  for (let index = 0; index < Math.max(left.length, right.length); index++) {
    const difference = (left[index] ?? 0) - (right[index] ?? 0)
    if (difference !== 0) return difference > 0
  }
  return false
}

/** The site's download page has the current package of every platform that the manifest names no link for. */
export function downloadUrlFor(manifest: ReleaseManifest, platform: string): string {
  const ownLink = manifest.downloads?.[platform]
  if (typeof ownLink === 'string' && ownLink) return withSourceTag(ownLink)
  if (platform !== 'darwin') return withSourceTag(SITE_URL)
  return typeof manifest.downloadUrl === 'string' ? withSourceTag(manifest.downloadUrl) : ''
}

/** A link that was made for a channel of its own keeps its tag. */
export function withSourceTag(url: string): string {
  if (!URL.canParse(url)) return url
  const tagged = new URL(url)
  if (!tagged.searchParams.has('from')) tagged.searchParams.set('from', UPDATE_SOURCE_TAG)
  return tagged.href
}

/** Tells a program that stays open for days. The first check comes after one interval: at the start the pages ask. */
export function startUpdateRecheck(options: RecheckOptions): () => void {
  const { isEnabled, check, notify, intervalMs = UPDATE_RECHECK_INTERVAL_MS } = options
  const timer = setInterval(async () => {
    if (!isEnabled()) return
    const update = await check().catch(() => null)
    if (update?.hasUpdate) notify(update)
  }, intervalMs)
  timer.unref()
  return () => clearInterval(timer)
}

function versionNumbers(version: string): number[] {
  const pieces = version.trim().replace(/^v/i, '').split(/[.-]/)
  return pieces.map((piece) => Number(/^\d+/.exec(piece)?.[0] ?? 0))
}
