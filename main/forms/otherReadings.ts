// What somebody else has put into a form, held against what the form's own rules read in the same texts: the lawyer's telephone
// as the plaintiff's, the parties exchanged, the whole price for what is owed.

import { parseAmount } from '../../shared/base/numbers'
import { extractByRules } from '../../shared/documents/extraction'
import type { FormSchema, FormSlot, FormValues } from '../../shared/forms/formTypes'
import { discoverMaskTerms } from '../privacy/partyDiscovery'
import { mapExtractionToSlots } from './formMatching'
import { findPeople } from './paperPeople'
import { plainName } from './paperTokens'
import { isSameName, listPartyGroups } from './partyPlaces'

type Texts = {
  given: string[]
  /** Whose name stands last before the value. */
  findOwners: (value: string, names: string[]) => string[]
}
/** Why the lawyer had better look at a value. */
export type OtherReading = { slot: FormSlot; value: string; doubt: string }

/** `carried` is what the case itself gives the form: its names tell who is who. */
export function findOtherReadings(
  schema: FormSchema,
  values: FormValues,
  carried: FormValues,
  texts: Texts,
): OtherReading[] {
  const readings = new Map(Object.entries(carried).map(([key, value]) => [key, [String(value)]]))
  const owners = new Map<string, string[]>()
  const persons = new Set<string>()
  for (const text of texts.given) {
    const extracted = extractByRules(text)
    const read = mapExtractionToSlots(schema, text, extracted, { known: carried })
    for (const [key, value] of Object.entries(read.values)) {
      readings.set(key, [...(readings.get(key) ?? []), String(value)])
    }
    const names = discoverMaskTerms(text).map(({ value }) => value)
    for (const { name, told } of findPeople(text, extracted, { names, roles: [] }).persons) {
      if (name) persons.add(name)
      for (const { value } of name ? told.values() : []) owners.set(value, [...(owners.get(value) ?? []), name])
    }
  }
  const groups = listPartyGroups(schema.slots, values)
  return schema.slots.flatMap((slot) => {
    const value = values[slot.key]
    if (typeof value !== 'string' || value === '' || slot.type === 'longText') return []
    const own = readings.get(slot.key) ?? []
    if (own.some((read) => isSame(slot, read, value))) return []
    if (own[0]) return [{ slot, value, doubt: `原文是「${own[0]}」` }]
    const party = groups.find(({ slots }) => [...slots.values()].includes(slot))
    const isPersonal =
      party !== undefined && (slot.type === 'idCard' || slot.type === 'phone' || slot.type === 'address')
    // What no list tells belongs to whom the text has named last.
    const others = isPersonal ? (owners.get(value) ?? texts.findOwners(value, [...persons, party.role])) : []
    if (party && others[0] && !others.some((name) => name === party.role || isSameName(name, party.name))) {
      return [{ slot, value, doubt: `原文写在「${others[0]}」之后` }]
    }
    const place =
      slot.type === 'amount' || slot.type === 'date' ? findOtherPlace(schema, slot, value, readings) : undefined
    return place ? [{ slot, value, doubt: `原文里这是「${place.label}」` }] : []
  })
}

function findOtherPlace({ slots }: FormSchema, slot: FormSlot, value: string, readings: Map<string, string[]>) {
  return slots.find(
    (other) => other.type === slot.type && readings.get(other.key)?.some((read) => isSame(slot, read, value)),
  )
}

function isSame({ type, asks }: FormSlot, read: string, value: string): boolean {
  if (type === 'amount') return parseAmount(read) === parseAmount(value)
  const [left, right] = [read, value].map((text) => plainName(text).replace(/[，、；·（）]/g, ''))
  if (left === undefined || right === undefined || left === right) return true
  // An address may lack its province, and a head his post.
  const isWord = type === 'address' || (type === 'text' && asks?.of === 'party' && asks.fact !== 'name')
  return isWord && (left.includes(right) || right.includes(left))
}
