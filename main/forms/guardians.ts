// Who acts for a child, or for somebody who can't act himself: 法定代理人：陆建平，系陆晓晨之父. He belongs to whom the paper says, and
// else to whoever is introduced right before him.

import { readNumeral } from '../../shared/base/chineseNumerals'
import type { FolderSubject } from '../../shared/folders/folders'
import { GUARDIAN_WORD } from '../../shared/forms/furtherParties'
import { isCompanyName } from '../privacy/companyNames'
import { readNamesBehind } from '../privacy/labelledNames'
import type { PaperPerson } from './paperPeople'
import { plainName } from './paperTokens'
import { KIN } from './paperValues'
import { ORDINAL, readOrdinal, readPartyRole } from './partyRoles'

/** A clause begins with him. 原告的监护人陆建平到庭 is a story. */
const GUARDIAN = new RegExp(
  `(?<=(?:^|[\\n。；;，,（(])(?<before>[^\\n。；;，,（()）：:]{0,24}))(?<word>${GUARDIAN_WORD})(?<note>[（(][^（()）\\n]{1,20}[）)])?` +
    '[ \\u3000]*[：:]?[ \\u3000]*(?=(?<behind>[^\\n。；;]+))',
  'g',
)
/** 系陆晓晨之父 */
const IS_KIN = new RegExp(`^[系是为]?(.*?)[之的]?(${KIN})$`)
const REPRESENTATIVES = /代理|代表|监护|受托|[受被]委托|辩护|负责/

/** Who stands beside a party: guardians, lawyers, the head of a company. */
export function isRepresentative({ roles }: PaperPerson): boolean {
  return roles.some(({ role }) => REPRESENTATIVES.test(role))
}

/** As the roster of a case has him; undefined where it doesn't tell for whom he acts. */
export function findRosterGuardian(ward: RosterParty, roster: RosterParty[]): string | undefined {
  const persons = roster.filter(({ kind, role }) => kind === 'person' && !REPRESENTATIVES.test(role))
  const guardians = roster.filter(({ role }) => {
    if (!IS_GUARDIAN.test(role)) return false
    const isMeant = ({ value, role: own }: RosterParty) =>
      role.includes(value) || (own !== '' && role.includes(readPartyRole(own).role))
    const meant = persons.some(isMeant) ? persons.filter(isMeant) : persons
    return meant.length === 1 && meant[0] === ward
  })
  const [word] = IS_GUARDIAN.exec(guardians[0]?.role ?? '') ?? []
  return word && `${word}：${guardians.map(({ value }) => value).join('、')}`
}

type RosterParty = Pick<FolderSubject, 'value' | 'role'> & { kind?: FolderSubject['kind'] }
const IS_GUARDIAN = new RegExp(GUARDIAN_WORD)

/** Tells it of those for whom he acts. */
export function addGuardians(text: string, persons: PaperPerson[]): void {
  for (const { index, groups = {} } of text.matchAll(GUARDIAN)) {
    const { before = '', word = '', note = '', behind = '' } = groups
    const names = before.endsWith('的') ? [] : readNames(behind, word)
    const withoutNames = names.reduce((rest, name) => rest.replace(name, ''), behind)
    // Between commas 女 tells his sex.
    const clauses = [note, ...withoutNames.split(/[，,（()）]/)].map(plainName).filter((clause) => clause !== '女')
    const [, whose = '', kin] = clauses.map((clause) => IS_KIN.exec(clause)).find(Boolean) ?? []
    const introduced = persons.filter(
      (person) => person.offset < index && !names.includes(person.name) && !isRepresentative(person),
    )
    // Within a line, and behind the head of the paper, others may be meant.
    const isLineStart = /(?:^|\n)\s*$/.test(text.slice(0, index - before.length))
    const near = introduced.filter(({ name, offset }) => {
      const between = text.slice(offset, index)
      const isBehindName = name !== '' && plainName(between.replace(/[（(]\s*$/, '')).endsWith(name)
      return !BODY.test(between) && (isLineStart || isBehindName || !between.includes('\n'))
    })
    const wards = names.length > 0 ? findWards(introduced, near, before + whose) : []
    for (const { name, told } of wards) {
      const earlier = told.get('guardian')?.value ?? ''
      if (names.every((guardian) => earlier.includes(guardian))) continue
      // 系死者之夫 doesn't tell what he is to the party.
      const isOfWard = whose.includes(name) || IS_ROLE.test(whose)
      const value = `${word}：${names.join('、')}${kin && isOfWard ? `，系其${kin}` : ''}`
      told.set('guardian', { value: earlier ? `${earlier}，${value}` : value, offset: index })
    }
  }
}

const IS_ROLE = new RegExp(`^其?$|[告人](?:${ORDINAL})?$`)
const ROLE_ORDINAL = new RegExp(`(?:第|[告人])(${ORDINAL})(?!人)`)
const BODY = /请求|事实|理由|查明|一案|此\s*致/

/** Of 陆建平代签 only a part is a name. */
function readNames(behind: string, word: string): string[] {
  const [first = ''] = behind.split(/[，,]/)
  return readNamesBehind(first, word).flatMap(({ value, kind }) =>
    kind === 'company' || value.length < 5 || value.includes('·') ? value : [],
  )
}

/** `said` tells for whom he acts: 陆晓晨, 二原告共同, 被告二. Where nothing does it is the one before him. */
function findWards(all: PaperPerson[], introduced: PaperPerson[], said: string): PaperPerson[] {
  const named = all.filter(({ name }) => name !== '' && said.includes(name))
  if (named.length > 0) return named
  const inRole = introduced.filter(({ roles }) =>
    roles.some(({ role }) => role !== '' && said.replaceAll(`被${role}`, '').includes(role)),
  )
  const [, ordinal] = ROLE_ORDINAL.exec(said) ?? []
  if (ordinal) return inRole.filter(({ roles }) => roles.some((role) => role.ordinal === readOrdinal(ordinal)))
  const possible = inRole.length > 0 ? inRole : introduced
  const [number] = /[二两三四五](?=[位名]?.{0,3}[告人])/.exec(said) ?? []
  const count = number ? readNumeral(number) : said.includes('共同') ? 2 : 1
  const last = possible.slice(-count)
  const role = last[0]?.roles[0]?.role
  const isNext = last.at(-1) === introduced.at(-1) || possible.length === count
  const isParty = ({ name, roles }: PaperPerson) => name !== '' && !isCompanyName(name) && roles[0]?.role === role
  return role && isNext && last.every(isParty) ? last : []
}
