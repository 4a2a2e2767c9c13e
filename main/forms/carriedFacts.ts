// What a case folder knows, each thing in the one place of a form where it belongs. What has no sure place stays out: a
// wrong party is worse than an empty field.

import type { FolderFact, FolderSubject, SubjectKind } from '../../shared/folders/folders'
import { type FormSlot, type FormValues, splitSlotLabel } from '../../shared/forms/formTypes'

const NAME = '当事人'
const CASE_NUMBER = '案号'
/** Facts about a party, and what a party must be to have them. */
const PERSONAL_FACTS: { field: string; kind?: SubjectKind }[] = [
  { field: '身份证号', kind: 'person' },
  { field: '统一社会信用代码', kind: 'company' },
  { field: '联系电话' },
]

/** By slot key. */
export function placeCarriedFacts(slots: FormSlot[], subjects: FolderSubject[], facts: FolderFact[]): FormValues {
  const values: FormValues = {}
  function place(carryFrom: string, text = '', group?: string) {
    const slot = slots.find((slot) => slot.carryFrom === carryFrom && (group ?? groupOf(slot)) === groupOf(slot))
    if (slot && text) values[slot.key] ??= text
  }
  const firstFact = (name: string) => facts.find(({ field }) => field === name)
  const parties: Party[] = subjects.length > 0 ? subjects : [{ value: firstFact(NAME)?.value ?? '', role: '' }]
  const places = findPartyGroups(slots, parties)
  for (const [party, group] of places) place(NAME, party.value, group)
  for (const { field, kind } of PERSONAL_FACTS) {
    for (const fact of facts.filter((other) => other.field === field)) {
      // The sentence in which a number stood tells whose it is. Without that it is the first party's.
      const [named, ...others] = subjects.filter(({ value }) => fact.source.includes(value))
      const first = parties.find((party) => !party.kind || !kind || party.kind === kind)
      const owner = named && others.length === 0 ? named : fact === firstFact(field) ? first : undefined
      const group = owner && places.get(owner)
      if (group !== undefined) place(field, fact.value, group)
    }
  }
  place(CASE_NUMBER, firstFact(CASE_NUMBER)?.value)
  return { ...listOtherParties(slots, subjects, places), ...values }
}

/** A second defendant must not get lost: forms have one field for all further ones, 其他被告. */
function listOtherParties(slots: FormSlot[], subjects: FolderSubject[], places: Map<Party, string>): FormValues {
  const others = subjects.filter((party) => party.role && !places.has(party))
  return Object.fromEntries(
    slots.flatMap((slot) => {
      const names = others.filter(({ role }) => groupOf(slot) === `其他${role}`).map(({ value }) => value)
      return names.length > 0 ? [[slot.key, names.join('；')]] : []
    }),
  )
}

type Party = { value: string; role: string; kind?: SubjectKind }

/** A party stands in the group that begins with its role. Without any roles the first party stands in the first group. */
function findPartyGroups(slots: FormSlot[], parties: Party[]): Map<Party, string> {
  const free = new Set(slots.filter(({ carryFrom }) => carryFrom === NAME).map(groupOf))
  const hasRoles = parties.some(({ role }) => role !== '')
  const places = new Map<Party, string>()
  for (const party of hasRoles ? parties.filter(({ role }) => role !== '') : parties.slice(0, 1)) {
    const group = [...free].find((name) => name.startsWith(party.role) && suits(name, party.kind))
    if (group === undefined) continue
    free.delete(group)
    places.set(party, group)
  }
  return places
}

/** Forms of the courts have a group for persons and one for companies: 原告（自然人）. */
function suits(group: string, kind?: SubjectKind): boolean {
  const isForPersons = group.includes('自然人')
  const isForCompanies = /法人|组织/.test(group)
  return isForPersons === isForCompanies || kind === undefined || (kind === 'person') === isForPersons
}

function groupOf({ label }: FormSlot): string {
  return splitSlotLabel(label).group
}
