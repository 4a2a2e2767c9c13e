// What a case folder knows, each thing in the one place of a form where it belongs. What has no sure place stays out: a
// wrong party is worse than an empty field.

import { extractByRules } from '../../shared/documents/extraction'
import type { FolderFact, FolderSubject, SubjectKind } from '../../shared/folders/folders'
import { type FormSlot, type FormValues, splitSlotLabel } from '../../shared/forms/formTypes'
import { isGroupFor, readPartyRole, readPartyRoles } from './partyRoles'
import { findPersonalFacts, plainName } from './personalFacts'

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
    const ofField = facts.filter((fact) => fact.field === field)
    const first = parties.find((party) => !party.kind || !kind || party.kind === kind)
    const typed = ofField.find(({ source }) => source === '')
    for (const fact of ofField) {
      // The sentence in which a number stood tells whose it is. What the user has typed is the first party's.
      const owner = fact === typed ? first : findOwner(fact, parties)
      const group = owner && places.get(owner)
      if (group !== undefined) place(field, fact.value, group)
    }
  }
  place(CASE_NUMBER, firstFact(CASE_NUMBER)?.value)
  return { ...listOtherParties(slots, subjects, places), ...values }
}

type Party = { value: string; role: string; kind?: SubjectKind }

function findOwner({ source, value }: FolderFact, parties: Party[]): Party | undefined {
  const { facts } = findPersonalFacts(source, extractByRules(source), {
    names: parties.map((party) => party.value),
    roles: parties.flatMap(rolesOf),
  })
  const owner = facts.find(({ fact }) => fact.value === value)?.owner
  if (owner === undefined || owner === 'nobody') return undefined
  const ofRole = parties.filter((party) => rolesOf(party).includes(owner.role))
  if (owner.name === '') return ofRole.length === 1 ? ofRole[0] : undefined
  return parties.find((party) => plainName(party.value) === owner.name)
}

/** A second defendant must not get lost: forms have one field for all further ones, such as 其他被告 or 第三人. */
function listOtherParties(slots: FormSlot[], subjects: FolderSubject[], places: Map<Party, string>): FormValues {
  const fields = slots.filter(({ type }) => type === 'longText')
  const names = new Map<string, string[]>()
  for (const party of subjects.filter((subject) => !places.has(subject))) {
    const roles = rolesOf(party)
    const slot = fields.find((field) => roles.some((role) => groupsOfOthers(role).includes(groupOf(field))))
    if (slot) names.set(slot.key, [...(names.get(slot.key) ?? []), party.value])
  }
  return Object.fromEntries(Array.from(names, ([key, values]) => [key, values.join('；')]))
}

function groupsOfOthers(role: string): string[] {
  if (role === '被答辩人') return ['对方当事人']
  return [`其他${role}`, ...(role.endsWith('第三人') ? ['第三人', '原审其他当事人'] : [])]
}

/** A party stands in the group of its role. Without any roles the first party stands in the first group. */
function findPartyGroups(slots: FormSlot[], parties: Party[]): Map<Party, string> {
  const free = new Set(slots.filter(({ carryFrom }) => carryFrom === NAME).map(groupOf))
  const places = new Map<Party, string>()
  const withRole = parties.filter(({ role }) => role !== '')
  // 被告二 may have been entered before 被告一.
  const ordered = withRole.toSorted(
    (left, right) => readPartyRole(left.role).ordinal - readPartyRole(right.role).ordinal,
  )
  for (const party of withRole.length > 0 ? ordered : parties.slice(0, 1)) {
    const roles = rolesOf(party)
    const isRight = (group: string) => roles.length === 0 || roles.includes(readPartyRole(group).role)
    const group = [...free].find((name) => isRight(name) && isGroupFor(name, party.kind))
    if (group === undefined) continue
    free.delete(group)
    places.set(party, group)
  }
  return places
}

/** 上诉人（原审被告） is 被告 in a complaint. Of an enforcement the parties are called 申请人 too. */
function rolesOf({ role }: Party): string[] {
  const roles = role === '' ? [] : readPartyRoles(role).map((read) => read.role)
  return roles.flatMap((name) => [name, ...(ENFORCEMENT_ROLES.get(name) ?? [])])
}

const ENFORCEMENT_ROLES = new Map([
  ['申请人', ['申请执行人']],
  ['被申请人', ['被执行人']],
])

function groupOf({ label }: FormSlot): string {
  return splitSlotLabel(label).group
}
