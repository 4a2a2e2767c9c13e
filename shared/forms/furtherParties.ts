// How the one field that a form has for all further parties tells of them: 李四，男，住所地…；王五. Several papers may each know
// something of the same party.

import { splitDate } from '../base/dates'
import type { PartyFact } from './asked'

/** In this order, each as it is written and known again. */
const PARTICULARS: [fact: PartyFact, write: (value: string) => string, pattern: RegExp][] = [
  ['gender', (gender) => gender, /^[男女]$/],
  ['birthday', (day) => `${formatDay(day)}出生`, /^\d{4}年.*出生$/],
  ['ethnicGroup', (group) => group, /^[一-龥]+族$/],
  ['address', (address) => `住所地${address}`, /^住所地/],
  ['residence', (address) => `经常居住地${address}`, /^经常居住地/],
  ['idCard', (number) => `公民身份号码${number}`, /^公民身份号码/],
  ['uscc', (code) => `统一社会信用代码${code}`, /^统一社会信用代码/],
  ['head', (head) => `法定代表人（主要负责人）${head}`, /^法定代表人/],
  ['phone', (number) => `联系电话${number}`, /^联系电话/],
]

export const GUARDIAN_WORD = '法定代理人|指定代理人|(?:法定)?监护人'
const GUARDIAN = new RegExp(`[ \\u3000]*[（(]((?:${GUARDIAN_WORD})[^（()）]*)[）)]\\s*$`)

/** 陆晓晨（法定代理人：陆建平，系其父）. Another guardian who stands there stays. */
export function addGuardian(name: string, guardian: string | undefined): string {
  const [, known = ''] = GUARDIAN.exec(name) ?? []
  return guardian?.startsWith(known) ? `${withoutGuardian(name)}（${guardian}）` : name
}

/** The party alone, as it is known elsewhere. */
export function withoutGuardian(name: string): string {
  return name.replace(GUARDIAN, '')
}

/** Whether a name is the same but for the guardian, of whom only the later one tells, or tells more. */
export function tellsGuardian(name: unknown, later: unknown): boolean {
  const [before, now] = [String(name ?? ''), String(later ?? '')]
  return now.length > before.length && withoutGuardian(now) === withoutGuardian(before)
}

export function describeParty(name: string, read: (fact: PartyFact) => string | undefined): string {
  const told = PARTICULARS.flatMap(([fact, write]) => {
    const value = read(fact)
    return value ? [write(value)] : []
  })
  return [addGuardian(name, read('guardian')), ...told].join('，')
}

function formatDay(date: string): string {
  const [year, month, day] = splitDate(date)
  return `${year}年${month}月${day}日`
}

/** What `later` doesn't tell of a party stays as it was. */
export function joinParties(earlier: string, later: string): string {
  const known = new Map(earlier.split('；').map(readParty))
  const parties = later.split('；').map(readParty)
  const names = new Set(parties.map(([name]) => name))
  const all = [...parties, ...[...known].filter(([name]) => !names.has(name))]
  return all
    .map(([name, told]) => {
      const particulars = new Map([...(known.get(name) ?? []), ...told])
      return [
        addGuardian(name, particulars.get('guardian')),
        ...PARTICULARS.flatMap(([fact]) => particulars.get(fact) ?? []),
      ].join('，')
    })
    .join('；')
}

/** The post in 法定代表人…周蕾，执行董事 belongs to what stands before it. */
function readParty(text: string): [name: string, told: Map<PartyFact, string>] {
  const [named = '', ...parts] = text.split(/，(?![^（]*）)/)
  const told = new Map<PartyFact, string>()
  const [, guardian] = GUARDIAN.exec(named) ?? []
  if (guardian) told.set('guardian', guardian)
  let last: PartyFact | undefined
  for (const part of parts) {
    const found = PARTICULARS.find(([, , pattern]) => pattern.test(part))
    if (found) [last] = found
    if (last) told.set(last, found ? part : `${told.get(last)}，${part}`)
  }
  return [withoutGuardian(named), told]
}
