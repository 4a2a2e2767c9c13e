// Where the facts that rules have found in a document belong in a court form. What has no sure place is left out: a wrong
// party or sum is worse than an empty field.

import type { ExtractedValue } from '../../shared/documents/extraction'
import {
  type FormSchema,
  type FormSlot,
  type FormValues,
  type FoundValue,
  isDeterministicSlot,
  type SlotType,
} from '../../shared/forms/formTypes'
import { tellsGuardian } from '../../shared/forms/furtherParties'
import { discoverMaskTerms } from '../privacy/partyDiscovery'
import { CLIENT_ROLES, placeAgent } from './agentPlaces'
import { placeCaseFacts } from './casePlaces'
import { placeLabelled } from './labelledPlaces'
import { placeMatterFacts } from './matterPlaces'
import { readPaperKind } from './paperKind'
import { findPeople, type Told } from './paperPeople'
import {
  isAboutOthers,
  isClaimedByOthers,
  isOpposing,
  isToldBesideKnown,
  listPartyGroups,
  mayBeOld,
  placeContractParties,
  placeOthers,
  placePeople,
} from './partyPlaces'
import { placeSections } from './sectionPlaces'
import { placeSheet } from './sheetPlaces'
import { isOwnClaim } from './sumPlaces'

/** By field of the extraction. Credit codes and interest rates have no place of their own. */
export const FIELD_TO_SLOT_TYPE: ReadonlyMap<string, SlotType> = new Map([
  ['idCard', 'idCard'],
  ['phone', 'phone'],
  ['caseNumber', 'caseNumber'],
  ['amount', 'amount'],
  ['date', 'date'],
  ['address', 'address'],
  ['name', 'text'],
])

/** What a paper tells of a field, and where. `owner` is the party whose the fact is. */
export type PlacedFact = Told & { slot: FormSlot; owner?: string }

type StandingForm = {
  /** What stands in the form already: it stays, and its names tell who is who. */
  known?: FormValues
  /** What came from the case by itself: of further parties a paper may tell more than their names. */
  carried?: string[]
  /** The names between which the lawyer has yet to choose, by field. A paper does so for him only where it names both sides. */
  undecided?: Record<string, string[]>
}

export function mapExtractionToSlots(
  schema: FormSchema,
  text: string,
  extracted: ExtractedValue[],
  { known = {}, carried = [], undecided = {} }: StandingForm = {},
): {
  values: FormValues
  found: Record<string, FoundValue>
  /** What the other side tells of the client, and he knows better himself. */
  opposing: Record<string, string>
  unmatched: ExtractedValue[]
} {
  const { slots } = schema
  const parties = listPartyGroups(slots, known)
  // What stands as far apart as two cells is no name.
  const names = discoverMaskTerms(text).flatMap(({ value }) => (/\s{2}/.test(value) ? [] : value))
  const people = findPeople(text, extracted, {
    names: [...parties.map(({ name }) => name).filter(Boolean), ...names],
    roles: slots.flatMap(({ asks }) => (asks?.of === 'contract' ? asks.roles : asks?.of === 'party' ? asks.role : [])),
  })
  const paper = {
    text,
    extracted,
    paperKind: readPaperKind(text, extracted),
    names: [...names, ...people.persons.map(({ name }) => name)],
  }
  if (paper.paperKind.kind === 'power') parties[0]?.called.push(...CLIENT_ROLES)
  const isOfCase = !isAboutOthers(parties, people, text)
  const decided = parties.filter((party) => {
    const candidates = undecided[party.slots.get('name')?.key ?? '']
    return !candidates || isToldBesideKnown(party, parties, people, candidates)
  })
  const isOthers = isOpposing(parties, people, paper.paperKind)
  const isClaimOfOthers = isClaimedByOthers(parties, people)
  // By its name a party is known in any text.
  const named = isOfCase ? decided : decided.filter(({ name }) => name !== '')
  const ofParties = placePeople(named, people, known)
  // Until the lawyer has said who files the form, anybody may be his client.
  const isFilerKnown = parties[0] === undefined || decided.includes(parties[0])
  const ofCase = [
    ...(isFilerKnown ? placeOthers(slots, parties, people, known, paper) : []),
    ...placeAgent(slots, parties, people, paper),
    ...placeContractParties(slots, people, text),
    ...placeCaseFacts(slots, paper),
    ...placeMatterFacts(slots, paper).filter(({ slot }) => !isClaimOfOthers || !isOwnClaim(slot)),
    ...(isOthers ? [] : (placeSheet(schema, text) ?? [...placeSections(schema, text), ...placeLabelled(slots, paper)])),
  ]
  // No two people have the same number.
  const taken = new Set(slots.flatMap(({ key, type }) => (IS_NUMBER.includes(type) ? String(known[key] ?? '') : [])))
  const free = [...ofParties, ...(isOfCase ? ofCase : [])].filter(
    ({ slot: { key, type, asks }, value }) =>
      (!known[key]?.length || (asks?.of === 'others' && carried.includes(key)) || tellsGuardian(known[key], value)) &&
      !(IS_NUMBER.includes(type) && taken.has(value)),
  )
  const ofClient = new Set(isOthers ? parties[0]?.slots.values() : [])
  const isUnsure = ({ slot }: PlacedFact) => ofClient.has(slot) && mayBeOld(slot)
  const placed = free.filter((fact) => !isUnsure(fact))
  return {
    opposing: Object.fromEntries(free.filter(isUnsure).map(({ slot, value }) => [slot.key, value])),
    values: Object.fromEntries(placed.map(({ slot, value }) => [slot.key, value])),
    found: Object.fromEntries(
      placed.map(({ slot, offset, owner = '' }) => [slot.key, { offset, owner, date: paper.paperKind.date }]),
    ),
    unmatched: extracted.filter(({ value }) => !placed.some((other) => other.value === value)),
  }
}

const IS_NUMBER: SlotType[] = ['idCard', 'phone']

/** Values that a model gave although this form takes them only from rules. */
export function llmLeakIntoDeterministicSlots({ slots }: FormSchema, extracted: ExtractedValue[]): ExtractedValue[] {
  const types = new Set(slots.map(({ type }) => type).filter(isDeterministicSlot))
  return extracted.filter(({ field, method }) => {
    const type = FIELD_TO_SLOT_TYPE.get(field)
    return method !== 'rule' && type !== undefined && types.has(type)
  })
}
