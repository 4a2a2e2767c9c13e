// Takes the preinstalled laws into the library at every start. An ordinary start must find out quickly that nothing is
// new, so the library remembers each file by its stamp and reads only files whose stamp is another one.
//
// The stamp holds the size and the times of the last change to the content and to the file itself. A packager or a
// copying tool can set the first of these times back, but the system keeps the second: it moves with every write and
// every replacement. What is remembered lies in the same database as the laws and is written in the same transaction,
// so a restored backup brings the memory that fits it.

import fs from 'node:fs'
import path from 'node:path'
import type { Database } from 'better-sqlite3'
import { localDateString } from '../../shared/base/dates'
import { compareEditions } from '../../shared/corpus/lawEdition'
import type { ProcessedLaw } from '../../shared/library/laws'
import { findResource } from '../base/resources'
import { indexStoredArticles } from '../library/articleIndex'
import { rebuildCaseArticleLinks } from './caseLinks'
import { takeCorpusFile } from './corpusFiles'
import { storeOfficialLaw } from './officialTexts'
import { getStoredLaw } from './storedEditions'
import { hashLaw, isKnownText } from './writeLaw'

const LAWS_PER_PROGRESS_LINE = 500

export function seedLawsIfNeeded(db: Database): void {
  const folder = findResource('data/processed/laws')
  if (fs.existsSync(folder)) importProcessedLaws(db, folder, { skipUnchanged: true })
}

/** One damaged file fails the whole import, and nothing of it remains. The error names the file. */
export function importProcessedLaws(db: Database, folder: string, options: { skipUnchanged: boolean }): void {
  const seededFiles = options.skipUnchanged ? readSeededFiles(db) : new Map<string, SeededFile>()
  const files = listLawFiles(folder).filter(({ name, stamp }) => seededFiles.get(name)?.stamp !== stamp)
  if (files.length === 0) return
  const remember = db.prepare(`
    INSERT INTO seeded_law_files (name, stamp, source_hash) VALUES (?, ?, ?)
    ON CONFLICT (name) DO UPDATE SET stamp = excluded.stamp, source_hash = excluded.source_hash`)
  db.transaction(() => {
    const storedIds = new Set<string>()
    for (const { name, stamp, date } of files) {
      takeCorpusFile(folder, name, (law: ProcessedLaw) => {
        const sourceHash = hashLaw(law)
        const lastHash = seededFiles.get(name)?.sourceHash
        const isKnown =
          lastHash === sourceHash || (isKnownText(db, law.id, sourceHash) && !isTakenBack(db, law.id, lastHash))
        const isKept = isKnown || isForgotten(db, law.id) || isOvertaken(db, law, date, lastHash)
        if (!options.skipUnchanged || !isKept) {
          const storedId = storeOfficialLaw(db, law, 'seed', date)
          if (storedId) storedIds.add(storedId)
        }
        remember.run(name, stamp, sourceHash)
      })
    }
    indexLaws(db, [...storedIds])
    if (storedIds.size > 0) rebuildCaseArticleLinks(db)
  })()
}

/** Takes most of the time of a first start, for which no window is open yet. */
function indexLaws(db: Database, lawIds: string[]): void {
  for (const [index, lawId] of lawIds.entries()) {
    indexStoredArticles(db, 'articles.law_id = ?', lawId)
    const count = index + 1
    if (count % LAWS_PER_PROGRESS_LINE === 0 || count === lawIds.length) {
      console.info(`Preinstalled laws: ${count} of ${lawIds.length} taken in`)
    }
  }
}

/** A release may go back to an earlier text. It does as long as the library holds the text that this file brought last,
 *  and none that came from elsewhere since. */
function isTakenBack(db: Database, lawId: string, lastHash: string | undefined): boolean {
  const newest = db
    .prepare<[string], string>(
      'SELECT source_hash FROM law_data_versions WHERE law_id = ? ORDER BY imported_at DESC, rowid DESC LIMIT 1',
    )
    .pluck()
  return lastHash !== undefined && newest.get(lawId) === lastHash
}

/** The data host may have brought a newer text than a release that was made before and is installed only now. Between two texts
 *  of one edition, such as a slip and its correction, the day of the file decides. */
function isOvertaken(db: Database, law: ProcessedLaw, fileDate: string, lastHash: string | undefined): boolean {
  const stored = getStoredLaw(db, law.id)
  if (!stored?.articleCount || isTakenBack(db, law.id, lastHash)) return false
  const standing = compareEditions(law, stored, localDateString(Date.now()))
  if (standing !== 'same' && standing !== 'undated') return standing === 'earlier'
  const dataDate = db.prepare<[string], string>('SELECT data_date FROM laws WHERE id = ?').pluck().get(law.id) ?? ''
  return dataDate.slice(0, 10) > fileDate.slice(0, 10)
}

/** The user deleted the law for good. */
function isForgotten(db: Database, lawId: string): boolean {
  return db.prepare('SELECT 1 FROM forgotten_seed_laws WHERE law_id = ?').get(lawId) !== undefined
}

type SeededFile = { name: string; stamp: string; sourceHash: string }

function readSeededFiles(db: Database): Map<string, SeededFile> {
  const files = db.prepare<[], SeededFile>('SELECT name, stamp, source_hash AS sourceHash FROM seeded_law_files').all()
  return new Map(files.map((file) => [file.name, file]))
}

function listLawFiles(folder: string): { name: string; stamp: string; date: string }[] {
  const names = fs.readdirSync(folder).filter((name) => name.endsWith('.json') && name !== 'index.json')
  return names.sort().map((name) => {
    const { size, mtimeMs, ctimeMs } = fs.statSync(path.join(folder, name))
    return { name, stamp: `${size} ${mtimeMs} ${ctimeMs}`, date: new Date(mtimeMs).toISOString() }
  })
}
