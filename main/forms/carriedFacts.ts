// What a case folder knows, each thing in the one place of a form where it belongs. What has no sure place stays out, and is
// offered beside the fields where it may belong: a wrong party is worse than an empty field.

import type { FolderFact, FolderSubject } from '../../shared/folders/folders'
import type { FormSlot, FormValues } from '../../shared/forms/formTypes'
import { addGuardian } from '../../shared/forms/furtherParties'
import { findFactOwner, readPersonalFact } from './factOwners'
import { findRosterGuardian } from './guardians'
import { plainName } from './paperTokens'
import { isSameName, listPartyGroups, type PartyGroup } from './partyPlaces'
import { readPartyRole, readPartyRoles } from './partyRoles'

type Carried = {
  /** By slot key. */
  values: FormValues
  /** What the lawyer may choose for an empty field. */
  offers: Record<string, string[]>
}

/** `given` is what stands in the form: a name that the lawyer has chosen tells where the others belong. */
export function placeCarriedFacts(
  slots: FormSlot[],
  subjects: FolderSubject[],
  facts: FolderFact[],
  given: FormValues = {},
): Carried {
  const firstFact = (name: string) => facts.find(({ field }) => field === name)?.value
  const named = firstFact('当事人')
  const parties: Party[] = subjects.length > 0 ? subjects : named ? [{ value: named, kind: undefined, role: '' }] : []
  const groups = listPartyGroups(slots, given)
  const roles = findRoles(groups, parties, facts)
  const { seats, rest } = seatParties(groups, roles)
  const carried: Carried = { values: listOthers(slots, roles, rest), offers: {} }
  const nameParty = (party: Party) => addGuardian(party.value, findRosterGuardian(party, parties))
  for (const [group, party] of seats) place(carried, group.slots.get('name'), nameParty(party))
  for (const group of groups.filter(({ name }) => name === '')) {
    const candidates = seats.has(group) ? [] : listCandidates(group, roles, seats)
    for (const party of candidates) offer(carried, group.slots.get('name'), nameParty(party))
  }
  for (const { field, value, source } of facts) {
    const fact = readPersonalFact(field)
    if (!fact) continue
    const owner = findFactOwner({ field, value, source }, parties)?.owner
    for (const [group, party] of seats) {
      const slot = fits(fact, party) ? group.slots.get(fact) : undefined
      if (party === owner) place(carried, slot, value)
      else if (source === '' && !owner) offer(carried, slot, value)
    }
  }
  place(
    carried,
    slots.find(({ carryFrom }) => carryFrom === '案号'),
    firstFact('案号'),
  )
  return carried
}

function place({ values }: Carried, slot?: FormSlot, text?: string): void {
  if (slot && text) values[slot.key] ??= text
}

function offer({ values, offers }: Carried, slot: FormSlot | undefined, text: string): void {
  if (slot && values[slot.key] === undefined) offers[slot.key] = [...(offers[slot.key] ?? []), text]
}

export type Party = Pick<FolderSubject, 'value' | 'role'> & { kind?: FolderSubject['kind'] }
/** What each party may be called in this form. */
type Roles = Map<Party, string[]>

function fits(fact: 'idCard' | 'uscc' | 'phone', { kind }: Party): boolean {
  return !kind || fact === 'phone' || (fact === 'idCard') === (kind === 'person')
}

/** Of an enforcement the parties are called 申请人 too. */
const SYNONYMS = new Map([
  ['申请人', '申请执行人'],
  ['被申请人', '被执行人'],
])

/** Either side may appeal, and either may enforce what it has won. Once the lawyer has said who does, the others follow. */
const LATER_STAGES = new Map([
  ['上诉人', { opposed: '被上诉人', beside: '原审第三人' }],
  ['申请执行人', { opposed: '被执行人', beside: '' }],
  ['再审申请人', { opposed: '被申请人', beside: '' }],
])

const OPPOSED = ['原告 被告', '上诉人 被上诉人', '申请人 被申请人', '申请执行人 被执行人', '答辩人 被答辩人'].map(
  (sides) => sides.split(' '),
)

function findOpposed(roles: string[]): string[] {
  return OPPOSED.flatMap(([one = '', other = '']) => (roles.includes(one) ? other : roles.includes(other) ? one : []))
}

/** As lawyers mark whom they act for: 被告（委托人）. */
const CLIENT = /(?<![受被])委托人|我方|客户/

/** Whom the lawyer acts for. Where the roster doesn't tell, quick notes may have told his role. */
function findClients(parties: Party[], facts: Told[]): Party[] {
  const marked = parties.filter(({ role }) => CLIENT.test(role))
  if (marked.length > 0) return marked
  const told = facts.filter(({ field }) => field === '当事人角色').map(({ value }) => readPartyRole(value).role)
  return parties.filter(({ role }) => role !== '' && told.includes(readPartyRole(role).role))
}

type Told = Pick<FolderFact, 'field' | 'value'>

/** Who has been sued answers, unless somebody has sued back: then it may be either side. */
function findSued(parties: Party[], facts: Told[]): Party[] {
  const isMutual = [...parties.map(({ role }) => role), ...facts.map(({ value }) => value)].some((text) =>
    text.includes('反诉'),
  )
  const sued = isMutual
    ? []
    : parties.filter(({ role }) => /^(?:被告|被申请人|被上诉人)$/.test(readPartyRole(role).role))
  return sued.length === 1 ? sued : []
}

/** Whoever the lawyer acts for files the form, whatever he is called in the case: a plaintiff answers who sues him back. */
function letFile(roles: Roles, filing: string, filers: Party[]): void {
  const own = filers.flatMap((party) => roles.get(party) ?? [])
  if (filers.length === 0 || own.includes(filing)) return
  const [opposed = ''] = findOpposed([filing])
  const opponents = findOpposed(own)
  for (const [party, known] of roles) {
    const others = known.filter((role) => role !== filing && (role !== opposed || LATER_STAGES.has(filing)))
    const isOpponent = known.some((role) => opponents.includes(role)) && !LATER_STAGES.has(filing)
    roles.set(party, filers.includes(party) ? [filing, ...others] : isOpponent ? [opposed] : others)
  }
}

/** With the roles that follow from who files the form, where they are sure. */
export function findRoles(groups: Pick<PartyGroup, 'role' | 'name'>[], parties: Party[], facts: Told[]): Roles {
  const roles: Roles = new Map(
    parties.map((party) => {
      const own = party.role === '' ? [] : readPartyRoles(party.role).map(({ role }) => role)
      return [party, own.flatMap((role) => [role, SYNONYMS.get(role) ?? []].flat())]
    }),
  )
  const [first, second, ...others] = roles.values()
  // Of two the role of one tells that of the other.
  if (first && second && others.length === 0) {
    if (first.length === 0) first.push(...findOpposed(second))
    else if (second.length === 0) second.push(...findOpposed(first))
  }
  const inRole = (wanted: string[]) =>
    parties.filter((party) => wanted.some((role) => roles.get(party)?.includes(role)))
  const [{ role: filing = '' } = {}] = groups
  const named = groups.find(({ role, name }) => role === filing && name !== '')
  const clients = findClients(parties, facts)
  const presumed = clients.length === 0 && filing === '答辩人' ? findSued(parties, facts) : clients
  const filers = named ? parties.filter(({ value }) => isSameName(plainName(value), named.name)) : presumed
  letFile(roles, filing, filers)
  const stage = LATER_STAGES.get(filing)
  const [side] = filers.length > 0 ? filers : inRole([filing])
  const isAnswered = stage !== undefined && inRole([stage.opposed]).length > 0
  for (const [party, own] of roles) {
    if (!side || !stage || filers.includes(party) || own.some((role) => /上诉人|执行人/.test(role))) continue
    const isOpposed = (role: string) => !isAnswered && roles.get(side)?.includes(role === '原告' ? '被告' : '原告')
    const [first] = own.filter((role) => role === '原告' || role === '被告')
    const isAlone = first !== undefined && inRole([first]).length === 1
    // Who lost beside the appellant doesn't answer him, and not everybody who was sued has to pay.
    if (first && isOpposed(first) && (filing === '上诉人' || isAlone)) own.push(stage.opposed)
    else if (first && !isOpposed(first)) own.push(stage.beside)
  }
  return roles
}

/** A party stands in the group of its role. One alone, of whom no role is told, files the form. `rest` are those who may stand
 *  beside them. */
function seatParties(groups: PartyGroup[], roles: Roles): { seats: Map<PartyGroup, Party>; rest: Set<Party> } {
  const seats = new Map<PartyGroup, Party>()
  // 被告二 may have been entered before 被告一.
  const free = new Set(
    [...roles.keys()].toSorted((left, right) => readPartyRole(left.role).ordinal - readPartyRole(right.role).ordinal),
  )
  const seat = (group: PartyGroup, party?: Party) => {
    if (!party) return
    free.delete(party)
    seats.set(group, party)
  }
  const named = groups.filter(({ name }) => name !== '')
  for (const group of named)
    seat(
      group,
      [...free].find(({ value }) => plainName(value) === group.name),
    )
  const findFor = ({ role, kind }: PartyGroup) =>
    [...free].find((party) => (!kind || !party.kind || kind === party.kind) && roles.get(party)?.includes(role))
  // A name that the case doesn't know is most often the corrected one of him who stood there: he is no further party.
  for (const group of named.filter((group) => !seats.has(group))) {
    const replaced = findFor(group)
    if (replaced) free.delete(replaced)
  }
  for (const group of groups.filter(({ name }) => name === '')) seat(group, findFor(group))
  const [only] = free
  const filing = groups.find(({ kind }) => !kind || !only?.kind || kind === only.kind)
  if (roles.size === 1 && only?.role === '' && filing?.name === '') seat(filing, only)
  return { seats, rest: free }
}

/** Whoever has no role in the roster, or one from which this one may follow. */
function listCandidates({ role, kind }: PartyGroup, roles: Roles, seats: Map<PartyGroup, Party>): Party[] {
  const isOpen = LATER_STAGES.has(role) || role === '被执行人'
  // Either side may sue against an award.
  const ofAward = role === '原告' || role === '被告' ? ['申请人', '被申请人'] : []
  const earlier = role === '答辩人' ? OPPOSED.flat() : isOpen ? ['原告', '被告', '第三人'] : ofAward
  const seated = new Set(seats.values())
  return [...roles]
    .filter(([party, own]) => own.length === 0 || (own.some((name) => earlier.includes(name)) && !seated.has(party)))
    .map(([party]) => party)
    .filter((party) => !seated.has(party) && (!kind || !party.kind || kind === party.kind))
}

/** A second defendant must not get lost: forms have one field for all further ones, such as 其他被告 or 第三人. */
function listOthers(slots: FormSlot[], roles: Roles, rest: Set<Party>): FormValues {
  return Object.fromEntries(
    slots.flatMap(({ key, asks }) => {
      if (asks?.of !== 'others') return []
      // An appeal says who they were.
      const write = (party: Party) => {
        const { value, role } = party
        const isOfAppeal = asks.roles.includes('原审第三人')
        const name = isOfAppeal ? `${value}（原审${readPartyRoles(role)[0]?.role}）` : value
        return addGuardian(name, findRosterGuardian(party, [...roles.keys()]))
      }
      // A paper may call whoever is answered 原告. Here he may be the client.
      const wanted = asks.roles.includes('被答辩人') ? ['被答辩人'] : asks.roles
      const names = [...roles]
        // A 被上诉人（原审第三人） stands among the first.
        .filter(([party, own]) => own.some((role) => wanted.includes(role)) && rest.delete(party))
        .map(([party]) => write(party))
      return names.length > 0 ? [[key, names.join('；')]] : []
    }),
  )
}
