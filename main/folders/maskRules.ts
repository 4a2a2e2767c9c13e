// Which names are replaced in everything that leaves for a model, and in every copy with pseudonyms: the parties of all
// case folders, also of deleted ones, those after whom the cases are called, then the user's own words.

import type { Database } from 'better-sqlite3'
import type { Folder, FolderSubject } from '../../shared/folders/folders'
import type { MaskAudit } from '../../shared/privacy/egress'
import { EgressCanceledError } from '../ai/transportErrors'
import { logMainError } from '../base/crashLog'
import { getDatabase } from '../base/database'
import { maskForceTerms, maskRedactTerms } from '../base/preferences'
import { prepareOnce } from '../base/sql'
import { findTitleParties, mayMeanOneOf } from '../privacy/caseTitles'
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
  const subjects = listAllSubjects(db)
  const rosters = new Map<string, FolderSubject[]>()
  for (const subject of subjects) {
    for (const id of subject.folderIds) rosters.set(id, [...(rosters.get(id) ?? []), subject])
  }
  const hidden = maskRedactTerms().map(cleanName)
  // Who is never sent by his name has others too.
  const readName = (word: string) => findTitleParties(word, isLegalTerm).filter(({ value }) => value === word)
  const told: MaskTerm[] = [
    ...toMaskTerms(preferred),
    ...toMaskTerms(subjects),
    // Nobody knows any more whose case was which.
    ...listKeptNames(db).map((name) => ({ ...name, cases: [name.value] })),
    // 海韵 may be anybody's short name, so that a text knows better who is meant.
    ...folders.flatMap(({ id, name }) =>
      findTitleParties(name, isLegalTerm, rosters.get(id)).map((party) => ({
        ...party,
        isFound: true,
        ...(id !== preferredFolderId && { cases: [id] }),
      })),
    ),
    ...[...maskTermsForNames(maskForceTerms()), ...hidden.flatMap(readName)].map((term) => ({
      ...term,
      isAlwaysName: true,
      // 艺华 is nobody else than 覃艺华.
      ...(mayMeanOneOf(subjects, term.value) && { isFound: true }),
    })),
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
    redact: hidden,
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

/** True for a term of official statutes, and for what a case of the library is called. Each is looked up once; while the library
 *  can't be asked, none is one. */
function statuteVocabularyProbe(openLibrary: () => Database): (term: string) => boolean {
  return remember((term) => {
    try {
      const db = openLibrary()
      return isStatuteVocabulary(db, term) || isPublicCase(db, term)
    } catch {
      return false
    }
  })
}

/** 荣宝英诉王阳 and 荣宝英案 for 荣宝英诉王阳、某保险公司机动车交通事故责任纠纷案. 张伟案 may be anybody's. */
function isPublicCase(db: Database, name: string): boolean {
  if (!/.诉.|案$/.test(name)) return false
  const start = name.replace(/案$/, '')
  const find = prepareOnce<[string, string]>(
    db,
    `SELECT 1 FROM guiding_cases WHERE instr(title, ?) = 1
      UNION ALL SELECT 1 FROM gazette_cases WHERE instr(title, ?) = 1 LIMIT 1`,
  )
  return start.length > 2 && find.get(start, start) !== undefined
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
