// Whose a number among the facts of a case is, and what the sentences in which the numbers stood tell of their owners.

import type { Database } from 'better-sqlite3'
import { extractByRules } from '../../shared/documents/extraction'
import type { FolderFact, FolderSubject } from '../../shared/folders/folders'
import { listFolderFacts } from '../folders/facts'
import { listFolderSubjects } from '../folders/subjects'
import { findPeople, type PaperPerson } from './paperPeople'
import { plainName } from './paperTokens'
import { readPartyRole } from './partyRoles'

/** By the field of the fact. */
export const PERSONAL_FACTS = new Map<string, 'idCard' | 'uscc' | 'phone'>([
  ['身份证号', 'idCard'],
  ['统一社会信用代码', 'uscc'],
  ['联系电话', 'phone'],
])

type Party = Pick<FolderSubject, 'value' | 'role'>
export type OwnedFact<Owner> = { owner: Owner; told: PaperPerson['told'] }

/** Null for a fact that is nobody's, or of whom nothing says. */
export function findFactOwner<Owner extends Party>(
  { field, value, source }: Pick<FolderFact, 'field' | 'value' | 'source'>,
  parties: Owner[],
): OwnedFact<Owner> | null {
  const fact = PERSONAL_FACTS.get(field)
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
