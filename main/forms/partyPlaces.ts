// The parties of a form, and what a paper tells of them. Who they are is known by their names; without a name the paper's own
// 原告 is the form's.

import type { SubjectKind } from '../../shared/folders/folders'
import type { PartyFact } from '../../shared/forms/asked'
import type { FormSlot, FormValues } from '../../shared/forms/formTypes'
import { addGuardian, describeParty, withoutGuardian } from '../../shared/forms/furtherParties'
import { isCompanyName } from '../privacy/companyNames'
import type { PlacedFact } from './formMatching'
import type { PaperKind } from './paperKind'
import type { PaperPeople, PaperPerson, Told } from './paperPeople'
import { plainName } from './paperTokens'
import { listEarlierRoles, readPartyRole } from './partyRoles'

/** A party for whom the form has fields of his own. */
export type PartyGroup = {
  role: string
  /** By which the paper calls him: the client is 委托人 in his power of attorney. */
  called: string[]
  kind?: SubjectKind
  name: string
  slots: Map<PartyFact, FormSlot>
}

/** The first one files the form. */
export function listPartyGroups(slots: FormSlot[], known: FormValues): PartyGroup[] {
  const groups = new Map<string, PartyGroup>()
  for (const slot of slots) {
    if (slot.asks?.of !== 'party') continue
    const { role, kind, fact } = slot.asks
    const id = `${role} ${kind}`
    const group = groups.get(id) ?? { role, called: [role], kind, name: '', slots: new Map() }
    if (fact === 'name') group.name = plainName(withoutGuardian(String(known[slot.key] ?? '')))
    groups.set(id, { ...group, slots: group.slots.set(fact, slot) })
  }
  return [...groups.values()].filter(({ slots }) => slots.has('name'))
}

/** Whether the other side has written the paper: whoever writes one stands first in it. */
export function isOpposing([client]: PartyGroup[], { persons }: PaperPeople, { kind }: PaperKind): boolean {
  const [writer, own] = [persons, client ? findMembers(client, persons) : []].map(
    (introduced) => introduced.find(({ name, roles }) => name !== '' && roles.length > 0)?.roles[0]?.role,
  )
  return kind === 'pleading' && own !== undefined && own !== writer
}

/** Whether the paper gives one of these names the party's role, and the other side the one that it has in the form. */
export function isToldBesideKnown(
  party: PartyGroup,
  groups: PartyGroup[],
  { persons }: PaperPeople,
  names: string[],
): boolean {
  const isKnown = groups.some(
    ({ role, name }) => name !== '' && persons.some((other) => hasRole(other, [role]) && isSameName(other.name, name)),
  )
  const [told] = persons.filter((person) => hasRole(person, [party.role]))
  return isKnown && told !== undefined && names.some((name) => isSameName(plainName(withoutGuardian(name)), told.name))
}

/** Whose claims the paper tells, as a decision does too. */
const CLAIMANTS = ['原告', '申请人']

/** Whether what the paper claims is claimed by somebody else than who files the form: a worker's overtime, of which the employer
 *  reads in the award against which he sues. */
export function isClaimedByOthers([client]: PartyGroup[], { persons }: PaperPeople): boolean {
  const isClaimant = ({ name, roles }: PaperPerson) => name !== '' && roles.some(({ role }) => CLAIMANTS.includes(role))
  return client !== undefined && persons.some(isClaimant) && !findMembers(client, persons).some(isClaimant)
}

export function placePeople(groups: PartyGroup[], { persons, ofNobody }: PaperPeople, known: FormValues): PlacedFact[] {
  if (ofNobody.length > 0) return placeOwnerless(groups, ofNobody)
  const shared = findSharedNumbers(persons)
  return groups.flatMap((group) => {
    const own = findMembers(group, persons)
    const [first] = own
    if (!first) return []
    const owner = group.name || first.name || group.role
    return Array.from(group.slots).flatMap(([fact, slot]) => {
      const told = readFact(fact, own)
      if (!told || shared.has(told.value)) return []
      const name = String(known[slot.key] || told.value)
      const value = fact === 'name' ? addGuardian(name, readFact('guardian', own)?.value) : told.value
      return [{ slot, ...told, value, owner }]
    })
  })
}

/** Where somebody lives and works, and his telephone: of the client the other side may know what once was. */
const CHANGING: PartyFact[] = ['phone', 'address', 'residence', 'occupation', 'employer', 'head']

export function mayBeOld({ asks }: FormSlot): boolean {
  return asks?.of === 'party' && CHANGING.includes(asks.fact)
}

/** What the paper tells in two ways has no sure value. */
export function readFact(fact: PartyFact, persons: Pick<PaperPerson, 'name' | 'offset' | 'told'>[]): Told | null {
  const told = persons.flatMap((person) => {
    const one =
      fact === 'name'
        ? { value: person.name, offset: person.offset }
        : (person.told.get(fact) ?? readFromNumber(fact, person))
    const post = fact === 'head' ? person.told.get('post') : undefined
    if (!one?.value) return []
    return [post && !one.value.includes('，') ? { ...one, value: `${one.value}，${post.value}` } : one]
  })
  const [longest] = told.toSorted((left, right) => right.value.length - left.value.length)
  return longest && told.every(({ value }) => longest.value.includes(value)) ? longest : null
}

/** An identity number holds the day of birth, and whether it is a man's. */
function readFromNumber(fact: PartyFact, { told }: Pick<PaperPerson, 'told'>): Told | undefined {
  const number = told.get('idCard')
  const [, year, month, day, order] = /^\d{6}(\d{4})(\d\d)(\d\d)\d\d(\d)/.exec(number?.value ?? '') ?? []
  if (!number || !year) return undefined
  if (fact === 'birthday') return { ...number, value: `${year}-${month}-${day}` }
  return fact === 'gender' ? { ...number, value: Number(order) % 2 === 1 ? '男' : '女' } : undefined
}

/** One telephone for two people is that of one of them. */
function findSharedNumbers(persons: PaperPerson[]): Set<string> {
  const owners = new Map<string, string>()
  const shared = new Set<string>()
  for (const { name, told } of persons) {
    const number = told.get('phone')?.value
    if (!number) continue
    if ((owners.get(number) ?? name) !== name) shared.add(number)
    owners.set(number, name)
  }
  return shared
}

/** Numbers of which nothing is told stand in the order of the parties. */
function placeOwnerless(groups: PartyGroup[], numbers: PaperPeople['ofNobody']): PlacedFact[] {
  const filled = new Set<FormSlot>()
  return numbers.flatMap(({ fact, ...told }) => {
    const places = fact === 'idCard' || fact === 'phone' ? groups.flatMap(({ slots }) => slots.get(fact) ?? []) : []
    const slot = places.find((place) => !filled.has(place))
    if (!slot) return []
    filled.add(slot)
    return [{ slot, ...told, owner: '' }]
  })
}

/** Further parties, with what tells them from others: 李四，男，住…；王五. Where nothing is told of one, he counts if the head of a
 *  court's or a party's paper lists him. */
export function placeOthers(
  slots: FormSlot[],
  groups: PartyGroup[],
  { persons }: PaperPeople,
  known: FormValues,
  { text, paperKind: { kind } }: { text: string; paperKind: PaperKind },
): PlacedFact[] {
  const isHeaded = kind === 'pleading' || kind === 'decision'
  const inForm = new Set(groups.flatMap((group) => findMembers(group, persons).map(({ name }) => name)))
  const isAppeal = persons.some((person) => hasRole(person, ['上诉人']))
  return slots.flatMap((slot) => {
    const { asks } = slot
    if (asks?.of !== 'others') return []
    // Whoever was sued and neither appeals nor answers.
    const roles = isAppeal && asks.roles.includes('原审第三人') ? [...asks.roles, '原告', '被告'] : asks.roles
    const told = persons.filter(
      (person) => person.name !== '' && (person.told.size > 0 || (isHeaded && isListed(person, text))),
    )
    // 被上诉人（原审原告） is opposed to nobody who answers an appeal.
    const isAnswered = asks.roles.includes('被答辩人')
    const inRole = told.filter(
      (person) =>
        person.roles.slice(0, isAnswered ? 1 : undefined).some(({ role }) => roles.includes(role)) &&
        !inForm.has(person.name),
    )
    for (const { name } of inRole) inForm.add(name)
    const names = String(known[slot.key] ?? '')
      .split('；')
      .filter(Boolean)
    const wanted = names.length > 0 ? names : [...new Set(inRole.map(({ name }) => name))]
    const described = wanted.map((name) => {
      const own = told.filter((person) =>
        isSameName(person.name, plainName(withoutGuardian(name).replace(/（原审.*/, ''))),
      )
      return { name, offset: own[0]?.offset ?? -1, value: describeParty(name, (fact) => readFact(fact, own)?.value) }
    })
    const first = described.find(({ name, value }) => names.length === 0 || value !== name)
    return first ? [{ slot, value: described.map(({ value }) => value).join('；'), offset: first.offset }] : []
  })
}

/** 被告二：李四, the name in the line below, or one behind another: 被告：李四、王五. */
function isListed({ name, offset }: PaperPerson, text: string): boolean {
  const before = text.slice(text.lastIndexOf('\n', offset - 1) + 1, offset)
  const isNext = /^[^，,。；;：:]{2,20}[：:][^，,。；;：:]+、$/.test(before) || /^\s*\d{1,2}[、.．]\s*$/.test(before)
  const listed = isNext ? /^()([^，,。；;\n]+)/ : /^([^，,。；;：:\n]{2,20}[：:\n])([^，,。；;\n]+)/
  const [, , said = ''] = listed.exec(text.slice(offset, offset + 80)) ?? []
  const isWhole = plainName(said).startsWith(name) && !/^[一-龥]/.test(plainName(said).slice(name.length))
  return isWhole && (isNext || before.trim() === '')
}

/** Whom a contract calls 出借人 or 承包人, where it is one alone or several in one line: 借款人：李四、王五. */
export function placeContractParties(slots: FormSlot[], { persons }: PaperPeople, text: string): PlacedFact[] {
  return slots.flatMap((slot) => {
    const { asks } = slot
    const roles = asks?.of === 'contract' ? asks.roles.map((role) => readPartyRole(role).role) : []
    const called = persons.filter((person) => person.name !== '' && hasRole(person, roles))
    const [first] = called
    if (!first) return []
    const together = called.filter(({ offset }) => !text.slice(first.offset, offset).includes('\n'))
    const names = new Set(together.map(({ name }) => name))
    if (called.some(({ name }) => !names.has(name))) return []
    return [{ slot, value: [...names].join('、'), offset: first.offset, owner: first.name }]
  })
}

/** Whether the paper gives a party's role to somebody else, and never names the party: then it is about another case. Who
 *  answers, appeals or enforces had another role before: there it must name none of the parties. */
export function isAboutOthers(groups: PartyGroup[], { persons }: PaperPeople, text: string): boolean {
  const plain = plainName(text)
  const named = persons.filter((person) => person.name !== '')
  const known = groups.filter(({ name }) => name !== '')
  const unnamed = known.filter(
    ({ name }) => !plain.includes(name) && !named.some((person) => isSameName(person.name, name)),
  )
  const isTold = (roles: string[]) => named.some((person) => hasRole(person, roles))
  const isNobodyNamed = known.length > 0 && unnamed.length === known.length
  return unnamed.some(({ role }) => isTold([role])) || (isNobodyNamed && isTold(['原告', '被告']))
}

/** By the name, if one stands in the form. Else the first of the same role, or the only one of an earlier role. */
function findMembers({ role, called, kind, name }: PartyGroup, persons: PaperPerson[]): PaperPerson[] {
  if (name !== '') return persons.filter((person) => isSameName(person.name, name))
  const ofKind = persons.filter((person) => !kind || (kind === 'company') === isCompanyName(person.name))
  const inRole = ofKind.filter((person) => hasRole(person, called))
  const [first] = inRole
  if (first) return inRole.filter((person) => person.name === first.name)
  const [earlier = []] = listEarlierRoles(role)
    .map((one) => ofKind.filter((person) => hasRole(person, [one])))
    .filter(({ length }) => length > 0)
  return new Set(earlier.map((person) => person.name)).size === 1 ? earlier : []
}

export function hasRole({ roles }: PaperPerson, wanted: string[]): boolean {
  return roles.some(({ role, ordinal }) => wanted.includes(role) && ordinal < 2)
}

/** 远景科技 is 深圳远景科技有限公司, but 张三 isn't 张三丰, and a branch isn't its company. */
export function isSameName(left: string, right: string): boolean {
  const [short = '', long = ''] = [left, right]
    .map((name) => name.replace(/[（）]/g, ''))
    .sort((a, b) => a.length - b.length)
  if (short === long) return true
  const isShortened = short.length > 3 && isCompanyName(long) && long.includes(short)
  return isShortened && (long.endsWith(short) || !/(?:公司|[厂店所社])$/.test(short))
}
