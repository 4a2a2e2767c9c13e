// What a case knows of the blanks of a new draft: who the parties are, with the particulars that stood beside their numbers, and
// the court and the number of the case. The lawyer may change all of it, and what the law asks for besides stays marked as a gap.

import type { Database } from 'better-sqlite3'
import { findFacts } from '../../shared/documents/facts'
import { type BlankSlot, readDraftTemplate, renderBlank } from '../../shared/drafts/draftTemplate'
import { SIGNER } from '../../shared/drafts/signature'
import type { FolderFact, FolderSubject } from '../../shared/folders/folders'
import { addGuardian, describeParty } from '../../shared/forms/furtherParties'
import { listFolderEvents } from '../folders/events'
import { listFolderFacts } from '../folders/facts'
import { listFolderSubjects } from '../folders/subjects'
import { findRoles } from '../forms/carriedFacts'
import { findFactOwner, type OwnedFact } from '../forms/factOwners'
import { findRosterGuardian } from '../forms/guardians'
import { readFact } from '../forms/partyPlaces'

/** By the id of the blank. */
export function fillDraftBlanks(db: Database, folderId: string, template: unknown): Record<string, string> {
  const blanks = (readDraftTemplate(template)?.slots ?? []).filter((slot) => slot.kind === 'blank')
  const subjects = listFolderSubjects(db, folderId)
  const facts = listFolderFacts(db, folderId)
  const owned = facts.flatMap((fact) => findFactOwner(fact, subjects) ?? [])
  const inRole = findParties(blanks.flatMap(readRole), subjects, facts)
  const dates = listFolderEvents(db, folderId).filter(({ kind }) => kind === 'anchor')
  const matter = readMatter(facts, [...facts.map(({ value }) => value), ...dates.map(({ basis }) => basis)])
  const [filing = []] = inRole.values()
  const filled = blanks.map((blank) => {
    const [role = ''] = readRole(blank)
    const parties = inRole.get(role) ?? []
    if (blank.id === SIGNER) return [blank.id, filing.map(({ value }) => value).join('、')]
    return [blank.id, parties.map((party) => describe(party, owned, subjects)).join('；') || matter[blank.label] || '']
  })
  return Object.fromEntries(filled.filter(([, value]) => value))
}

/** 原告：, but not the signature at the end. */
function readRole({ id, prefix = '' }: BlankSlot): string[] {
  const [, role] = /^(.{1,5}[告人])[：:]\s*$/.exec(prefix) ?? []
  return role && id !== SIGNER ? [role] : []
}

/** By the roles of the paper, that of its writer first. */
function findParties(roles: string[], subjects: FolderSubject[], facts: FolderFact[]): Map<string, FolderSubject[]> {
  const groups = roles.map((role) => ({ role, name: '' }))
  const known = findRoles(groups, subjects, facts)
  return new Map(roles.map((role) => [role, subjects.filter((party) => known.get(party)?.includes(role))]))
}

function describe(party: FolderSubject, owned: OwnedFact<FolderSubject>[], roster: FolderSubject[]): string {
  const told = owned.flatMap((fact) =>
    fact.owner === party ? [{ name: party.value, offset: 0, told: fact.told }] : [],
  )
  const missing = [
    ...(readFact('address', told) || readFact('residence', told) ? [] : ['住所']),
    ...(party.kind === 'person' || readFact('head', told) ? [] : ['法定代表人']),
  ]
  const name = addGuardian(party.value, findRosterGuardian(party, roster))
  const known = describeParty(name, (fact) => readFact(fact, told)?.value)
  return missing.length > 0 ? `${known}，${renderBlank(missing.join('、'))}` : known
}

/** 6月20日收到某市人民法院…. The 日 of 日照 stands behind no figure. */
const COURT = /(?<![一-龥])(?:(?<=\d)日)?([一-龥]{2,30}?人民法院)/g
const BEFORE_COURT = /^.*(?:收到|签收|领取|不服|原审|诉至|由|在)|^[经向从]/

/** By the label of the blank. Of two courts or numbers none is sure. */
function readMatter(facts: FolderFact[], texts: string[]): Record<string, string | undefined> {
  const findOnly = (values: string[]) => (new Set(values).size === 1 ? values[0] : undefined)
  const courts = texts
    .flatMap((text) => Array.from(text.matchAll(COURT), ([, name = '']) => name.replace(BEFORE_COURT, '')))
    // 最高人民法院 stands in names of laws, and 人民法院 alone is any.
    .filter((name) => /^(?!最高).{2,}人民法院$/.test(name))
  const court = findOnly(courts)
  const number = findOnly(texts.flatMap((text) => findFacts(text, ['caseNumber']).map(({ value }) => value)))
  const cause = findOnly(facts.flatMap(({ field, value }) => (field === '案由' ? value : [])))
  const original = court && number && `${court}${number}${cause ? `${cause}一案` : ''}`
  return {
    受诉法院: court,
    案由与案号: cause && `${cause}一案${number ?? renderBlank('案号')}`,
    原审信息: original,
  }
}
