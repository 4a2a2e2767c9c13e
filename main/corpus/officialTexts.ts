// Official texts as what they are today. One whose day is still to come waits beside the law in force and then takes its
// place; one that is older than what the user has brought in changes nothing.

import type { Database } from 'better-sqlite3'
import { localDateString } from '../../shared/base/dates'
import { compareEditions, isPending } from '../../shared/corpus/lawEdition'
import { nameEdition, splitVersion } from '../../shared/corpus/lawPreamble'
import type { LawOrigin, ProcessedLaw } from '../../shared/library/laws'
import { pushEventToAll } from '../base/appWindows'
import { logMainError } from '../base/crashLog'
import { getDatabase } from '../base/database'
import { readWholeLaw } from '../library/exportData'
import { isOfficialLaw } from '../library/lawRows'
import { permanentlyDeleteLaw } from '../library/laws'
import { rebuildCaseArticleLinks } from './caseLinks'
import { moveToLaw } from './followArticles'
import { writeOwnText } from './importLaw'
import { findStoredLaw, getStoredLaw } from './storedEditions'
import { rememberText, storeLaw, upsertLaw, waitingLawId } from './writeLaw'

/** Runs in the caller's transaction. Like `storeLaw` it leaves the full-text rows to the caller: they are those of the law whose id
 *  it answers. Null when nothing was written. */
export function storeOfficialLaw(db: Database, law: ProcessedLaw, origin: LawOrigin, dataDate?: string): string | null {
  const today = localDateString(Date.now())
  const stored = getStoredLaw(db, law.id)
  const holds = stored?.status === 'effective' && stored.articleCount > 0 && !isPending(stored, today)
  if (law.status === 'effective' && isPending(law, today)) {
    const waiting = { ...(holds ? renameLaw(law, waitingLawId(law.id)) : law), status: 'pending' }
    storeLaw(db, holds ? { ...waiting, title: nameEdition(law.title, law.promulgationDate) } : waiting, origin, {
      dataDate,
    })
    rememberText(db, law, waiting.id)
    return waiting.id
  }
  if (holds && hasOwnText(db, law.id) && compareEditions(law, stored, today) === 'earlier') {
    rememberText(db, law)
    return null
  }
  storeLaw(db, law, origin, { dataDate })
  return law.id
}

/** For a program that stays open over midnight. */
export function watchPendingLaws(): void {
  setInterval(() => {
    try {
      if (letLawsTakeEffect(getDatabase())) pushEventToAll('onDataChanged')
    } catch (error) {
      // A full disk ends no program: the next hour tries again.
      logMainError('pending laws', error)
    }
  }, CHECK_INTERVAL_MS).unref()
}
const CHECK_INTERVAL_MS = 3_600_000

/** Answers whether any law changed. */
export function letLawsTakeEffect(db: Database): boolean {
  const today = localDateString(Date.now())
  const due = db
    .prepare<[string], string>(
      `SELECT id FROM laws WHERE status = 'pending' AND effective_date <> '' AND effective_date <= ?
        AND (is_deleted = 0 OR origin <> 'import')`,
    )
    .pluck()
    .all(today)
  db.transaction(() => {
    for (const lawId of due) takeEffect(db, lawId, today)
    if (due.length > 0) rebuildCaseArticleLinks(db)
  })()
  return due.length > 0
}

function takeEffect(db: Database, lawId: string, today: string): void {
  const law = readWholeLaw(db, lawId)
  const former = findStoredLaw(db, splitVersion(law.title).title)
  const found = former?.status === 'effective' ? compareEditions(law, former, today) : undefined
  // An official text is whole, however many articles it has dropped.
  const standing = found === 'excerpt' && isOfficialLaw(db, lawId) ? 'newer' : found
  if (!former || !(standing === 'newer' || standing === 'same')) {
    const status = standing === 'earlier' ? 'amended' : 'effective'
    db.prepare('UPDATE laws SET status = ? WHERE id = ?').run(status, lawId)
    return
  }
  const { title, region } = former
  // The law itself may have come by another way meanwhile.
  if (standing === 'newer') replaceText(db, renameLaw({ ...law, title, region, status: 'effective' }, former.id), lawId)
  db.prepare('UPDATE laws SET data_date = (SELECT data_date FROM laws WHERE id = ?) WHERE id = ?').run(lawId, former.id)
  moveToLaw(db, lawId, former.id)
  db.prepare('UPDATE law_data_versions SET law_id = ? WHERE law_id = ?').run(former.id, lawId)
  permanentlyDeleteLaw(db, lawId)
}

function replaceText(db: Database, law: ProcessedLaw, waitingId: string): void {
  if (isOfficialLaw(db, waitingId)) upsertLaw(db, law, 'import', { isWhole: true })
  else writeOwnText(db, law, true)
}

/** Under another id, which those of its parts begin with. */
function renameLaw(law: ProcessedLaw, id: string): ProcessedLaw {
  const rename = <Part extends { id: string }>(part: Part) => ({ ...part, id: id + part.id.slice(law.id.length) })
  return { ...law, id, sections: law.sections.map(rename), articles: law.articles.map(rename) }
}

/** The user has changed the law or brought in a text of it. */
function hasOwnText(db: Database, lawId: string): boolean {
  return db.prepare('SELECT 1 FROM articles WHERE law_id = ? AND is_user_modified = 1').get(lawId) !== undefined
}
