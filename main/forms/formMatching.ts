// Where the facts that rules have found in a document belong in a court form. What has no sure place is left out: a wrong
// party or sum is worse than an empty field.

import { parseAmount } from '../../shared/base/numbers'
import type { ExtractedValue } from '../../shared/documents/extraction'
import {
  type FormSchema,
  type FormSlot,
  type FormValues,
  type FoundValue,
  isDeterministicSlot,
  type SlotType,
} from '../../shared/forms/formTypes'
import { isAgentGroup } from '../../shared/forms/lawyerSlots'
import { discoverMaskTerms } from '../privacy/partyDiscovery'
import { placeCaseNumbers } from './caseNumberPlaces'
import { isDayOf } from './dayPlaces'
import { isLabelled, makeContextReader } from './factContext'
import { findPersonalFacts } from './personalFacts'
import { findPartyGroups, isAboutOthers, placePersonalFacts } from './personalPlaces'
import { rateSum } from './sumPlaces'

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

/** `owner` is the party whose the fact is. */
export type PlacedFact = { slot: FormSlot; fact: ExtractedValue; owner?: string }

/** `known` holds what stands in the form already: it stays, and its names tell who is who. */
export function mapExtractionToSlots(
  schema: FormSchema,
  text: string,
  extracted: ExtractedValue[],
  known: FormValues = {},
): { values: FormValues; found: Record<string, FoundValue>; unmatched: ExtractedValue[] } {
  const parties = findPartyGroups(schema.slots, known)
  const personal = findPersonalFacts(text, extracted, {
    names: [...parties.map(({ name }) => name), ...discoverMaskTerms(text).map(({ value }) => value)],
    roles: parties.map(({ role }) => role),
  })
  const isOfCase = !isAboutOthers(parties, personal, text)
  const placed = [
    // By its name a party is known in any text.
    ...placePersonalFacts(isOfCase ? parties : parties.filter(({ name }) => name !== ''), personal, known),
    ...(isOfCase ? placeCaseNumbers(schema, text, extracted) : []),
    ...(isOfCase ? placeMatterFacts(schema, text, extracted) : []),
  ].filter(({ slot }) => !known[slot.key]?.length)
  return {
    values: Object.fromEntries(placed.map(({ slot, fact }) => [slot.key, fact.value])),
    found: Object.fromEntries(
      placed.map(({ slot, fact, owner = '' }) => [slot.key, { offset: fact.sourceOffset, owner }]),
    ),
    unmatched: extracted.filter((fact) => !placed.some((other) => other.fact === fact)),
  }
}

/** Values that a model gave although this form takes them only from rules. */
export function llmLeakIntoDeterministicSlots({ slots }: FormSchema, extracted: ExtractedValue[]): ExtractedValue[] {
  const types = new Set(slots.map(({ type }) => type).filter(isDeterministicSlot))
  return extracted.filter(({ field, method }) => {
    const type = FIELD_TO_SLOT_TYPE.get(field)
    return method !== 'rule' && type !== undefined && types.has(type)
  })
}

/** More than any words of a sentence can tell. */
const LABELLED = 3

/** Sums and days. */
function placeMatterFacts({ slots }: FormSchema, text: string, extracted: ExtractedValue[]): PlacedFact[] {
  const readContext = makeContextReader(text)
  const firstFact = slots.findIndex(({ label }) => /^事实[与和]/.test(label))
  const matches = extracted.flatMap((fact, order) => {
    const isTold = ['amount', 'date'].includes(fact.field) && !isRestated(text, fact, extracted[order - 1])
    const context = isTold ? readContext(fact) : null
    if (!context) return []
    const places = slots.flatMap((slot, index) => {
      // A birthday belongs to a person, whatever its label.
      if (slot.type !== fact.field || slot.label.includes('出生') || isAgentGroup(slot.label)) return []
      if (isLabelled(slot.label, context.before)) return [{ slot, fact, rate: LABELLED, isClaim: context.isClaim }]
      const rate = slot.type === 'date' ? Number(isDayOf(slot, context)) : rateSum(slot, index < firstFact, context)
      return rate > 0 ? [{ slot, fact, rate, isClaim: context.isClaim }] : []
    })
    const labelled = places.filter(({ rate }) => rate === LABELLED)
    // Two fields that fit equally well: neither.
    return labelled.length > 0 ? labelled : places.length === 1 ? places : []
  })
  return slots.flatMap((slot) => {
    const found = matches.filter((match) => match.slot === slot)
    const best = found.filter(({ rate }) => rate === Math.max(...found.map((other) => other.rate)))
    const [first] = best
    // Claims don't repeat a sum: two equal ones are those of two months.
    const isPartial = slot.type === 'amount' && best.filter(({ isClaim }) => isClaim).length > 1
    const isSure = first && !isPartial && best.every(({ fact }) => isSame(fact, first.fact))
    return isSure ? [first] : []
  })
}

/** 50000元（伍万元整） is one sum. */
function isRestated(text: string, fact: ExtractedValue, last?: ExtractedValue): boolean {
  if (!last || !isSame(last, fact)) return false
  const joint = text.slice(last.sourceOffset + (last.sourceText?.length ?? 0), fact.sourceOffset)
  return /^[整正]?\s*[（(][^（()）]{0,8}$/.test(joint)
}

function isSame(left: ExtractedValue, right: ExtractedValue): boolean {
  return left.value === right.value || (left.field === 'amount' && parseAmount(left.value) === parseAmount(right.value))
}
