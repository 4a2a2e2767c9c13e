// The roles of parties as rosters, documents and forms write them: 被告一, 被告（二）, 被告B, 第二被告, 原告（反诉被告）, 原告方.

import { readNumeral } from '../../shared/base/chineseNumerals'
import type { SubjectKind } from '../../shared/folders/folders'

export type PartyRole = {
  /** Without ordinal, note in brackets and 方. */
  role: string
  /** 0 when none is told. */
  ordinal: number
}

const STEMS = '甲乙丙丁戊己庚辛壬癸'
const ROMAN = ['I', 'II', 'III', 'IV', 'V', 'VI', 'VII', 'VIII', 'IX', 'X']
/** Of several parties in one role each has his own: 一, 12, ②, B, Ⅱ, 乙. */
export const ORDINAL = `[一二三四五六七八九十]{1,3}|[\\d０-９]{1,2}|[①-⒇㈠-㈩Ⅰ-Ⅹ]|[IVX]{1,4}|[A-Za-zＡ-Ｚａ-ｚ]|[${STEMS}]`
/** The 三 of 第三人 is no ordinal. */
const ROLE = new RegExp(`^(?:第(${ORDINAL})(?!人))?(.+?)方?(${ORDINAL})?$`)
const ORDINAL_IN_BRACKETS = new RegExp(`[（(](${ORDINAL})[）)]`)

/** 被告、担保人 and 被告兼担保人 are two roles of one party. */
const JOINT = /[、，,/／+＋兼暨](?![^（(]*[）)])/

/** The first one of several. */
export function readPartyRole(text: string): PartyRole {
  const [first = ''] = text.split(JOINT)
  const plain = first
    .normalize('NFKC')
    .replace(ORDINAL_IN_BRACKETS, '$1')
    .replace(/[（(][^（()）]*[）)]|\s/g, '')
    .replace(/^(?:共同|追加)(?=[原被]告|第三人)/, '')
  const [, before = '', role = plain, behind = ''] = ROLE.exec(plain) ?? []
  return { role, ordinal: readOrdinal(before || behind) }
}

/** Parties of a later stage of the case, who were plaintiff or defendant at first. */
const LATER_ROLE = /^被?(?:上诉|答辩|(?:再审)?申请|申请执行|执行)人$/
const LETTER = /^[甲乙丙丁]$/

/** With the one in the brackets of 上诉人（原审被告） and of 甲方（出借人）. A 代理人（原告） is no plaintiff, and 原审被告 was a defendant. */
export function readPartyRoles(text: string): PartyRole[] {
  const [first = '', ...others] = text.split(JOINT)
  return [...readRoleWithNote(first), ...others.map(readPartyRole)]
}

function readRoleWithNote(text: string): PartyRole[] {
  const role = readPartyRole(text.replace(/^\s*[原一]审(?=[原被]告|第三人)/, ''))
  const [, note] = /[（(](?:原审|一审)?([^（()）]{2,})[）)]/.exec(text) ?? []
  if (!note) return [role]
  const other = readPartyRole(note)
  // 被告（兼被告一法定代表人）：李四, but 原告（委托代理人）：王律
  if (/代理|代表/.test(note)) return [/^[兼暨]/.test(note) ? role : other]
  const isOneParty = LATER_ROLE.test(role.role) || LETTER.test(role.role) || LETTER.test(other.role)
  return isOneParty && !/代理|代表/.test(role.role) ? [role, other] : [role]
}

/** 0 for none. */
export function readOrdinal(text: string): number {
  const sign = text.normalize('NFKC').toUpperCase()
  const places = [ROMAN, [...STEMS], [...'ABCDEFGH']].map((series) => series.indexOf(sign) + 1)
  return places.find(Boolean) ?? (Number(sign) || readNumeral(sign))
}

/** Who answers was sued, at the latest stage of which the paper tells. Either side may appeal, and either may enforce what it has
 *  won: there no earlier role tells who. */
export function listEarlierRoles(role: string): string[] {
  return role === '答辩人' ? ['被上诉人', '被申请人', '被告'] : []
}

/** Forms of the courts have a group for persons and one for companies: 原告（自然人）. */
export function isGroupFor(group: string, kind?: SubjectKind): boolean {
  const isForPersons = group.includes('自然人')
  const isForCompanies = /法人|组织/.test(group)
  return isForPersons === isForCompanies || kind === undefined || (kind === 'person') === isForPersons
}
