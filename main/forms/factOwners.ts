// Whose a number among the facts of a case is, and what the sentences in which the numbers stood tell of their owners.

import type { Database } from 'better-sqlite3'
import { extractByRules } from '../../shared/documents/extraction'
import { FACTS } from '../../shared/documents/facts'
import type { FolderFact, FolderSubject } from '../../shared/folders/folders'
import { listFolderFacts } from '../folders/facts'
import { listFolderSubjects } from '../folders/subjects'
import { findPeople, type PaperPerson } from './paperPeople'
import { plainName } from './paperTokens'
import { readPartyRole } from './partyRoles'

const PERSONAL_FACTS = ['idCard', 'uscc', 'phone'] as const

/** By the field of the fact. Lawyers name what they type in their own way: 身份证, 手机号. A 法官电话 is no party's. */
export function readPersonalFact(field: string): (typeof PERSONAL_FACTS)[number] | undefined {
  return PERSONAL_FACTS.find((fact) => new RegExp(`^${FACTS[fact].label}$`).test(field))
}

type Party = Pick<FolderSubject, 'value' | 'role'>
export type OwnedFact<Owner> = { owner: Owner; told: PaperPerson['told'] }

/** Null for a fact that is nobody's, or of whom nothing says. */
export function findFactOwner<Owner extends Party>(
  { field, value, source }: Pick<FolderFact, 'field' | 'value' | 'source'>,
  parties: Owner[],
): OwnedFact<Owner> | null {
  const fact = readPersonalFact(field)
  const [only] = parties
  if (!fact || !only) return null
  // Nothing says whose a number is that was typed alone.
  if (source === '') return parties.length === 1 ? { owner: only, told: new Map([[fact, { value, offset: 0 }]]) } : null
  const { persons } = findPeople(source, extractByRules(source), {
    names: parties.map((party) => plainName(party.value)),
    roles: parties.map(({ role }) => readPartyRole(role).role).filter(Boolean),
  })
  const person = persons.find(({ told }) => [...told.values()].some((other) => other.value === value))
  if (!person) return null
  const { name, roles, told } = person
  const owners = parties.filter((party) =>
    name === '' ? roles.some(({ role }) => role === readPartyRole(party.role).role) : plainName(party.value) === name,
  )
  const [owner] = owners
  return owner && owners.length === 1 ? { owner, told } : null
}

/** The names of the owners by the id of the fact, where they are known. */
export function listFactOwners(db: Database, folderId: string): Record<string, string> {
  const parties = listFolderSubjects(db, folderId)
  return Object.fromEntries(
    listFolderFacts(db, folderId).flatMap((fact) => {
      const owned = findFactOwner(fact, parties)
      return owned ? [[fact.id, owned.owner.value]] : []
    }),
  )
}
