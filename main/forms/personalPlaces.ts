// The party of a form to whom an identity number, a telephone number or a birthday of a text belongs.

import type { ExtractedValue } from '../../shared/documents/extraction'
import { type FormSlot, type FormValues, splitSlotLabel } from '../../shared/forms/formTypes'
import { isAgentGroup } from '../../shared/forms/lawyerSlots'
import { isCompanyName } from '../privacy/nameForms'
import type { PlacedFact } from './formMatching'
import { isGroupFor, readPartyRole } from './partyRoles'
import { type Person, type PersonalFacts, plainName } from './personalFacts'

/** A group of the form that asks for a party, and the name that stands in it already. */
export type PartyGroup = { group: string; role: string; name: string; slots: FormSlot[] }

export function findPartyGroups(slots: FormSlot[], known: FormValues): PartyGroup[] {
  const groups = new Map<string, PartyGroup>()
  for (const slot of slots) {
    const { group } = splitSlotLabel(slot.label)
    if (group === '' || isAgentGroup(group)) continue
    const party = groups.get(group) ?? { group, role: readPartyRole(group).role, name: '', slots: [] }
    const value = known[slot.key]
    if (slot.carryFrom === '当事人' && typeof value === 'string') party.name = plainName(value)
    groups.set(group, { ...party, slots: [...party.slots, slot] })
  }
  return [...groups.values()].filter((party) => party.slots.some(({ carryFrom }) => carryFrom === '当事人'))
}

/** The numbers and birthdays of the text that belong to a party of the form. */
export function placePersonalFacts(
  groups: PartyGroup[],
  { facts, persons }: PersonalFacts,
  known: FormValues,
): PlacedFact[] {
  // No two people have the same number.
  const taken = new Set(Object.values(known).map(String))
  const filled = new Set<FormSlot>()
  return facts.flatMap(({ fact, owner }) => {
    const kind = fact.field === 'phone' && owner !== 'nobody' && isCompanyName(owner.name) ? 'company' : 'person'
    const ofKind = groups.filter(({ group }) => isGroupFor(group, kind))
    const places = owner === 'nobody' ? ofKind : ofKind.filter((group) => isPartyOf(group, owner, persons))
    const slot = places.flatMap(({ slots }) => slots).find((other) => isFor(other, fact) && !filled.has(other))
    if (!slot || taken.has(fact.value)) return []
    filled.add(slot)
    if (fact.field !== 'date') taken.add(fact.value)
    return [{ slot, fact, owner: owner === 'nobody' ? '' : owner.name || owner.role }]
  })
}

/** Whether the text gives a party's role to somebody else, and never names the party: then it is about another case. */
export function isAboutOthers(groups: PartyGroup[], { persons }: PersonalFacts, text: string): boolean {
  const plain = plainName(text)
  return groups.some(({ role, name }) => {
    const named = persons.filter((person) => person.name !== '')
    const isNamed = plain.includes(name) || named.some((person) => isSameName(person.name, name))
    return name !== '' && !isNamed && named.some((person) => person.role === role)
  })
}

function isFor({ type, label }: FormSlot, { field }: ExtractedValue): boolean {
  return type === field && (type !== 'date' || label.includes('出生'))
}

/** By the name, if one stands in the group. Else the group is that of the first person whom the text gives its role. */
function isPartyOf({ role, name }: PartyGroup, owner: Person, persons: Person[]): boolean {
  const ofRole = persons.filter((person) => person.role === role && person.name !== '')
  if (name !== '') {
    const isNamed = (person: Person) => isSameName(person.name, name)
    return owner.name === '' ? owner.role === role && ofRole.length > 0 && ofRole.every(isNamed) : isNamed(owner)
  }
  if (owner.role !== role || owner.ordinal > 1) return false
  const [first] = ofRole
  return !first || (owner.name === '' ? ofRole.every((other) => other.name === first.name) : owner.name === first.name)
}

/** 远景科技 is 深圳远景科技有限公司, but 张三 isn't 张三丰. */
function isSameName(left: string, right: string): boolean {
  if (left === right) return true
  const [short = '', long = ''] = [left, right].sort((a, b) => a.length - b.length)
  return short.length > 3 && isCompanyName(long) && long.includes(short)
}
