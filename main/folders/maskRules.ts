// Which names are replaced in everything that leaves for a model, and in every copy with pseudonyms: the parties of all
// case folders, also of deleted ones, those after whom the cases are called, then the user's own words.

import type { Database } from 'better-sqlite3'
import type { Folder, FolderSubject } from '../../shared/folders/folders'
import type { MaskAudit } from '../../shared/privacy/egress'
import { EgressCanceledError } from '../ai/transportErrors'
import { logMainError } from '../base/crashLog'
import { getDatabase } from '../base/database'
import { maskForceTerms, maskRedactTerms } from '../base/preferences'
import { findTitleParties } from '../privacy/caseTitles'
import { cleanName, withoutOthers } from '../privacy/cleanName'
import { surnameOf } from '../privacy/givenNames'
import { recordMaskAudit } from '../privacy/lastMaskAudit'
import { maskTermsForNames } from '../privacy/masking'
import type { MaskRules, MaskTerm } from '../privacy/maskTerms'
import { remember } from '../privacy/remember'
import { toSimplified } from '../privacy/simplified'
import { createPersonNumbers, listKeptNames } from './knownNames'
import { isStatuteVocabulary, listAllSubjects, listFolderSubjects } from './subjects'

/** With a preferred folder, its companies are 甲公司, 乙公司 and so on, whatever other folders hold. */
export function buildMaskRules(db: Database, preferredFolderId?: string): MaskRules {
  // Its whole roster: the list of all lacks a party there that a newer folder has too.
  const preferred = preferredFolderId ? listFolderSubjects(db, preferredFolderId) : []
  const isLegalTerm = statuteVocabularyProbe(() => db)
  const folders = db.prepare<[], Pick<Folder, 'id' | 'name'>>('SELECT id, name FROM folders').all()
  const told: MaskTerm[] = [
    ...toMaskTerms(preferred),
    ...toMaskTerms(listAllSubjects(db)),
    // Nobody knows any more whose case was which.
    ...listKeptNames(db).map((name) => ({ ...name, cases: [name.value] })),
    ...folders.flatMap(({ id, name }) =>
      findTitleParties(name, isLegalTerm).map((term) => (id === preferredFolderId ? term : { ...term, cases: [id] })),
    ),
    ...maskTermsForNames(maskForceTerms()).map((term) => ({ ...term, isAlwaysName: true })),
  ]
  const force = told.map((term) => ({ ...term, value: withoutOthers(cleanName(term.value)) }))
  const numberPersons = createPersonNumbers(db)
  // The letters go by the rosters, whoever is named first.
  numberPersons(
    force.flatMap(({ kind, value }) => {
      const name = toSimplified(value)
      return kind === 'person' ? { stem: `${surnameOf(name)}某`, name } : []
    }),
  )
  return {
    force,
    redact: maskRedactTerms().map(cleanName),
    isStatuteVocabulary: isLegalTerm,
    numberPersons,
  }
}

type KnownRules = { db: Database; state: string; rules: MaskRules }
let latest: KnownRules | null = null

/** For the transport, which asks before each pass. Without the rosters nothing leaves: clients would go by their names. */
export function readMaskRules(): MaskRules {
  try {
    const db = getDatabase()
    // With hundreds of cases they take long, and a review asks for them with each finding.
    if (latest?.db !== db || latest.state !== describeState(db)) {
      const rules = buildMaskRules(db)
      // Afterwards: to build them may number new persons.
      latest = { db, state: describeState(db), rules }
    }
    return latest.rules
  } catch (error) {
    logMainError('mask rules', error)
    throw new EgressCanceledError('案件夹里的当事人名单没有读出来，本次材料未发送。请重新启动程序后再试')
  }
}

/** Another one after each write, which all go through this connection, and after each change of the user's own words. */
function describeState(db: Database): string {
  const changeCount = db.prepare<[], number>('SELECT total_changes()').pluck().get()
  return JSON.stringify([changeCount, maskForceTerms(), maskRedactTerms()])
}

/** Keeps what the last request still contained, without words that statutes use. Its memory of them lasts for the run. */
export function createMaskAuditRecorder(): (audit: MaskAudit) => void {
  const isLegalTerm = statuteVocabularyProbe(getDatabase)
  return (audit) => {
    recordMaskAudit({
      ...audit,
      risks: audit.risks.filter(({ canAddTerm, text }) => !canAddTerm || !isLegalTerm(text)),
    })
  }
}

/** True for a term of official statutes. Each is looked up once; while the library can't be asked, none is one. */
function statuteVocabularyProbe(openLibrary: () => Database): (term: string) => boolean {
  return remember((term) => {
    try {
      return isStatuteVocabulary(openLibrary(), term)
    } catch {
      return false
    }
  })
}

/** A company is lettered by its place among the companies of its folder. */
function toMaskTerms(subjects: (FolderSubject & { folderIds?: string[] })[]): MaskTerm[] {
  const counts = new Map<string | undefined, number>()
  return subjects.map(({ value, kind, folderIds: cases }) => {
    const ofCases = cases && { cases }
    if (kind === 'person') return { value, kind, ...ofCases }
    const ordinal = counts.get(cases?.[0]) ?? 0
    counts.set(cases?.[0], ordinal + 1)
    return { value, kind, ordinal, ...ofCases }
  })
}
