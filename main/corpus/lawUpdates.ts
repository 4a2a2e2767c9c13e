// Single laws from the data host: which of them the library lacks or holds in an older text, and how they get in.

import type { Database } from 'better-sqlite3'
import type { LawUpdate, LawUpdateProgress, LawUpdateResult } from '../../shared/corpus/lawData'
import type { ProcessedLaw } from '../../shared/library/laws'
import { putRefusalIntoWords } from '../base/storageTrouble'
import { indexStoredArticles } from '../library/articleIndex'
import { restoreLaw } from '../library/laws'
import {
  type DataManifest,
  forgetManifest,
  IntegrityError,
  lawContentPath,
  type ManifestLawEntry,
} from './dataManifest'
import { printedNumber } from './importedArticles'
import { storeOfficialLaw } from './officialTexts'
import { fetchBytes, HostSilence } from './signedFiles'
import { hashLaw, isKnownText } from './writeLaw'

/** Without the laws that the user has deleted, be they in the trash or gone for good, and without texts older than one that
 *  he has brought in himself, or that came with a release made after `listDate`. */
export function diffLawsAgainstDb(db: Database, laws: readonly ManifestLawEntry[], listDate: string): LawUpdate[] {
  const findLaw = db.prepare<[string], 0 | 1>('SELECT is_deleted FROM laws WHERE id = ?').pluck()
  const isForgotten = db.prepare('SELECT 1 FROM forgotten_seed_laws WHERE law_id = ?')
  const hasNewerText = db.prepare(
    `SELECT 1 FROM laws WHERE id = ? AND effective_date > ?
      AND (substr(data_date, 1, 10) > ? OR EXISTS (
        SELECT 1 FROM articles WHERE law_id = laws.id AND is_user_modified = 1
      ))`,
  )
  return laws.flatMap(({ id, sourceHash, file, title, effectiveDate = '', articleCount, region }) => {
    if (!id || !sourceHash || !file) return []
    const isDeleted = findLaw.get(id)
    const isMissing = isDeleted === undefined
    if (isMissing ? isForgotten.get(id) : isDeleted || isKnownText(db, id, sourceHash)) return []
    if (effectiveDate && hasNewerText.get(id, effectiveDate, listDate)) return []
    return { lawId: id, title, kind: isMissing ? 'new' : 'changed', effectiveDate, articleCount, region }
  })
}

type PullOptions = { signal?: AbortSignal; onProgress?: (progress: LawUpdateProgress) => void }

const SILENCE = new Error('数据服务一直没有应答，其余的没有再试。检查网络后再下载一次。')
/** Each silence lasts up to 20 seconds, and a first download asks for a thousand laws. */
const MAX_SILENCES = 3

/** One after another, each in a transaction of its own: a failure costs one law, a stop, a full disk or a dead network those
 *  that follow. Ids that the list doesn't hold are passed over. */
export async function applyLawUpdates(
  db: Database,
  baseUrl: string,
  manifest: DataManifest,
  lawIds: readonly string[],
  { signal, onProgress }: PullOptions = {},
): Promise<LawUpdateResult> {
  const isWanted = new Set(lawIds)
  const targets = manifest.laws.filter(({ id }) => isWanted.has(id))
  const failedTitles: string[] = []
  let importedCount = 0
  let silenceCount = 0
  for (const [index, entry] of targets.entries()) {
    if (signal?.aborted) return { importedCount, failedTitles, canceled: true }
    try {
      const law = await fetchLaw(baseUrl, entry)
      db.transaction(() => shelveLaw(db, law, manifest.generatedAt))()
      importedCount += 1
      silenceCount = 0
    } catch (error) {
      if (error instanceof IntegrityError) forgetManifest(manifest)
      console.error('Law update failed:', entry.id, error)
      silenceCount = error instanceof HostSilence ? silenceCount + 1 : 0
      const refusal = silenceCount === MAX_SILENCES ? SILENCE : putRefusalIntoWords(error)
      if (refusal instanceof Error && refusal !== error) {
        failedTitles.push(...targets.slice(index).map(({ title }) => title))
        return { importedCount, failedTitles, canceled: false, refusal: refusal.message }
      }
      failedTitles.push(entry.title)
    }
    onProgress?.({ done: index + 1, total: targets.length, title: entry.title })
  }
  return { importedCount, failedTitles, canceled: false }
}

async function fetchLaw(baseUrl: string, entry: ManifestLawEntry): Promise<ProcessedLaw> {
  const bytes = await fetchBytes(`${baseUrl}/${lawContentPath(entry)}`)
  const law: ProcessedLaw = JSON.parse(bytes.toString('utf8'))
  if (!isPublishedLaw(law, entry)) throw new IntegrityError(`Integrity check failed for ${entry.id}`)
  return law
}

/** The hash covers neither the title nor the numbers of the articles. */
function isPublishedLaw(law: ProcessedLaw, entry: ManifestLawEntry): boolean {
  return (
    law?.id === entry.id &&
    law.title === entry.title &&
    (law.region ?? '') === (entry.region ?? '') &&
    hashLaw(law) === entry.sourceHash &&
    law.articles.every(({ id, articleNumber }) => {
      const number = String(printedNumber(articleNumber)).padStart(4, '0')
      return id.replace(/-r\d+$/, '') === `${law.id}-${number}`
    })
  )
}

/** Who asks for a law by name wants it on the desk, also when it lay in the trash. */
function shelveLaw(db: Database, law: ProcessedLaw, dataDate: string): void {
  const storedId = storeOfficialLaw(db, law, 'cloud', dataDate)
  if (storedId) indexStoredArticles(db, 'articles.law_id = ?', storedId)
  if (db.prepare('SELECT is_deleted FROM laws WHERE id = ?').pluck().get(law.id)) restoreLaw(db, law.id)
}
