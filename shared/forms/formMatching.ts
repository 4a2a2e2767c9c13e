// Where the facts that rules have found in a document belong in a court form. What has no sure place is left out: a wrong
// party or sum is worse than an empty field.

import type { ExtractedValue } from '../documents/extraction'
import {
  type FormSchema,
  type FormSlot,
  type FormValues,
  isDeterministicSlot,
  type SlotType,
  splitSlotLabel,
} from './formTypes'
import { isAgentGroup } from './lawyerSlots'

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

/** `carried` holds confirmed facts of the case by name. They come first. */
export function mapExtractionToSlots(
  schema: FormSchema,
  extracted: ExtractedValue[],
  carried: Record<string, string> = {},
): { values: FormValues; unmatched: ExtractedValue[] } {
  const values: FormValues = {}
  for (const { key, carryFrom = '' } of schema.slots) {
    const text = carried[carryFrom]
    if (text) values[key] = text
  }
  const places = schema.slots.filter((slot) => !isAgentGroup(groupOf(slot)))
  const unmatched = extracted.filter((found) => {
    const slot = findPlace(places, values, found)
    if (slot) values[slot.key] = found.value
    return !slot
  })
  return { values, unmatched }
}

/** Values that a model gave although this form takes them only from rules. */
export function llmLeakIntoDeterministicSlots({ slots }: FormSchema, extracted: ExtractedValue[]): ExtractedValue[] {
  const types = new Set(slots.map(({ type }) => type).filter(isDeterministicSlot))
  return extracted.filter(({ field, method }) => {
    const type = FIELD_TO_SLOT_TYPE.get(field)
    return method !== 'rule' && type !== undefined && types.has(type)
  })
}

function findPlace(slots: FormSlot[], values: FormValues, found: ExtractedValue): FormSlot | undefined {
  const type = FIELD_TO_SLOT_TYPE.get(found.field)
  const places = slots.filter((slot) => slot.type === type)
  const isFree = ({ key }: FormSlot) => values[key] === undefined
  if (!places.some(isFree)) return undefined
  const clause = clauseOf(found)
  const isBirth = type === 'date' && clause.includes('出生')
  if (isBirth || type === 'idCard' || type === 'phone') {
    // The first number of a text is the first party's, unless its sentence names another one.
    const ofParties = places.filter((slot) => isOfNamedParty(slot, slots, found))
    return ofParties.find((slot) => isFree(slot) && (!isBirth || slot.label.includes('出生')))
  }
  if (type !== 'date' && type !== 'amount') return places.find(isFree)
  const isClaim = /判令|请求|^[（(]?[一二三四五六七八九十\d]+[、.．）)]/.test(found.sourceQuote)
  const scores = places.map((slot) => countSharedWords(slot, clause, isClaim))
  const best = places[scores.indexOf(Math.max(...scores, 1))]
  // When its place is taken it goes nowhere else: a sum that a text tells twice would become a second one.
  return best && isFree(best) ? best : undefined
}

function groupOf({ label }: FormSlot): string {
  return splitSlotLabel(label).group
}

/** Holds for every group when the sentence begins with none: 被告：李四，… speaks of one. */
function isOfNamedParty(slot: FormSlot, slots: FormSlot[], { sourceQuote }: ExtractedValue): boolean {
  const [, name = ''] = /^([^，。：:]+)[：:]/.exec(sourceQuote) ?? []
  if (isAgentGroup(name)) return false
  const isNamed = (group: string) => group !== '' && name.startsWith(group.replace(/（.*/, ''))
  return isNamed(groupOf(slot)) || !slots.some((other) => isNamed(groupOf(other)))
}

/** They stand in labels of every kind. */
const COMMON_WORDS = /日期|时间|金额|数额|约定|实际|[^一-龥]+/

/** How many pairs of characters of a label stand beside the date or sum. 0 where its meaning would turn. */
function countSharedWords({ label, type }: FormSlot, clause: string, isClaim: boolean): number {
  const { field } = splitSlotLabel(label)
  // What is owed is a claim, what was paid an admission.
  if (field.includes('欠') && !clause.includes('欠') && !isClaim) return 0
  if (field.startsWith('已') && !saysDone(clause, field[1])) return 0
  if (field.includes('约定') && !clause.includes('约定')) return 0
  const pairs = field.split(COMMON_WORDS).flatMap(splitIntoPairs)
  // The day of a decision isn't the day on which it was received.
  if (type === 'date' && pairs[0] && !clause.includes(pairs[0])) return 0
  return pairs.filter((pair) => clause.includes(pair)).length
}

/** 已还 is told by 已归还 too, but not by 早已到期. */
function saysDone(clause: string, verb = ''): boolean {
  const [, ...endings] = clause.split('已')
  return endings.some((ending) => ending.slice(0, 3).includes(verb))
}

function splitIntoPairs(word: string): string[] {
  return Array.from({ length: Math.max(word.length - 1, 0) }, (_, start) => word.slice(start, start + 2))
}

/** The part of the sentence that tells of the value. A comma within a number ends nothing. */
function clauseOf({ sourceQuote, sourceText = '' }: ExtractedValue): string {
  const clauses = sourceQuote.split(/[，；：、]|[,:;](?!\d)|(?<=元)[及和与]/)
  return clauses.find((clause) => clause.includes(sourceText.trim())) ?? sourceQuote
}
