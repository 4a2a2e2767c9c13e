// Who the parties of a contract are, as its own labels tell: 甲方（用人单位）：北京青禾科技有限公司. A label is a role with at
// most a note in brackets before its colon. 乙方应提供下列资料：身份证复印件 names nobody.

import type { ContractParty } from '../../shared/review/contract'
import { readNamesBehind } from '../privacy/labelledNames'
import { COMPOUND_SURNAMES, SURNAMES } from '../privacy/partyWords'
import { normalizeLine } from './contractText'

const PARTY_ROLES = [
  ...['甲方', '乙方', '丙方', '丁方', '戊方', '出租方', '承租方', '出卖人', '买受人', '发包人', '承包人', '委托人'],
  ...['受托人', '用人单位', '劳动者', '出借人', '借款人', '贷款人', '保证人', '抵押人', '质押人', '转让方', '受让方'],
  ...['供方', '需方'],
]
export const PARTY_ROLE = PARTY_ROLES.join('|')
const NAME_JOINT = '、'
/** The parties stand at the beginning, and again where they sign. */
const HEAD_LINES = 40
const SIGNATURE_LINES = 30
const MAX_PARTIES = 6
/** In characters. */
const MAX_NAME_LENGTH = 30

/** In the order of the contract. A party that nobody has named yet has an empty name. */
export function extractContractParties(paragraphs: string[]): ContractParty[] {
  const lines = paragraphs
    .flatMap((paragraph) => paragraph.split('\n'))
    .map(normalizeLine)
    .filter(Boolean)
  const signatures = lines.length > HEAD_LINES ? lines.slice(-SIGNATURE_LINES) : []
  const mentions = [...lines.slice(0, HEAD_LINES), ...signatures].flatMap((line) =>
    isPartyLine(line) ? findPartyMentions(line, PARTY_ROLE) : findIntroducedParty(line),
  )
  const parties = new Map<string, string>()
  for (const { party, names } of nameParties(mentions)) {
    const name = names.join(NAME_JOINT)
    const isShort = [...name].length <= MAX_NAME_LENGTH
    parties.set(party, parties.get(party) || (isShort ? name : ''))
  }
  return Array.from(parties, ([role, name]) => ({ role, name })).slice(0, MAX_PARTIES)
}

/** Of a couple behind one label each has a name. */
export function splitPartyName(name: string): string[] {
  return name.split(NAME_JOINT)
}

/** 甲方：…, （乙方）：…, 委托方（甲方）：… */
export function isPartyLine(line: string): boolean {
  return PARTY_LINE.test(line)
}

/** 发包单位：中原市第三纺织厂（以下简称“甲方”） */
function findIntroducedParty(line: string): PartyMention[] {
  const [label = ''] = /^[^：:，。]{2,12}[：:]/.exec(line) ?? []
  const introduced = line.slice(label.length)
  const role = label && readShortName(introduced)
  return role && PARTY_ROLES.includes(role) ? [{ roles: [role], names: readNames(introduced) }] : []
}

export type PartyMention = {
  /** 出租方（甲方）：… and 出租方：…（以下简称甲方） give one party two roles. */
  roles: string[]
  /** Empty where none stands, several for a couple. */
  names: string[]
  /** What the label says in brackets: 盖章, 联系人. */
  note?: string
}

/** Every place where the text names a role of this pattern with a colon behind it. */
export function findPartyMentions(text: string, rolePattern: string): PartyMention[] {
  const label = new RegExp(`(${rolePattern})${LABEL_END}`, 'g')
  const role = new RegExp(`^(?:${rolePattern})$`)
  return [...text.matchAll(label)].map((match) => {
    const [found, first = '', note = ''] = match
    const end = match.index + found.length
    const behind = text.slice(end, end + MAX_READ_LENGTH)
    const others = [note.replace(/^(?:以下简称|下称|简称)|["“”「」]/g, ''), readShortName(behind)]
    return { roles: [first, ...others.filter((name) => role.test(name))], names: readNames(behind), note }
  })
}

/** Tells of each mention whose it is, by the first role of that party. */
export function nameParties<Mention extends PartyMention>(mentions: Mention[]): (Mention & { party: string })[] {
  const partyOfRole = new Map<string, string>()
  return mentions.map((mention) => {
    const { roles } = mention
    const party = roles.map((role) => partyOfRole.get(role)).find(Boolean) ?? roles[0] ?? ''
    for (const role of roles) if (!partyOfRole.has(role)) partyOfRole.set(role, party)
    return { ...mention, party }
  })
}

const ORGANISATION = /公司|集团|企业|中心|[厂店行社所院校学会部处局厅委府台馆站队园场户室]$|^[A-Za-z]|·/
const DUTY = /^(?:负责|应|按|提供|配合|支付|承担|保证|承诺|同意|有权|不得)/

/** Clauses list duties in the same form: 甲方：提供场地；乙方：按图施工. */
export function looksLikeName(name: string): boolean {
  return ORGANISATION.test(name) ? !DUTY.test(name) : isPerson(name)
}

export function isPerson(name: string): boolean {
  const maxLength = COMPOUND_SURNAMES.includes(name.slice(0, 2)) ? 4 : 3
  return name.length <= maxLength && (maxLength === 4 || SURNAMES.has(name.charAt(0))) && !ORGANISATION.test(name)
}

const LABEL_END = '["”」]? ?(?:[）)]|[（(]([^（）()：:\\n]{0,14})[）)])? ?(?:名称|姓名|全称)? ?[：:]'
const PARTY_LINE = new RegExp(
  `^(?:[一-龥]{2,6} ?[（(]|[（(])? ?(?:(?:以下简称|下称|简称)为?)?["“「]?(?:${PARTY_ROLE})${LABEL_END}`,
)

/** More than any name, so that a run without an end is seen to be none. */
const MAX_READ_LENGTH = 60

/** What the contract calls a party from there on; empty when it says nothing. */
function readShortName(text: string): string {
  const [, name = ''] =
    /^[^：:，。；\n]{2,40}?[（(](?:(?:以下简称|以下称|下称|简称)为?["“「]?|["“「])([^）)"”」]+)/.exec(text) ?? []
  return name
}

/** 赵国强、孙玉梅（夫妻） are two. */
function readNames(text: string): string[] {
  const names = readNamesBehind(text, '甲方').map(({ value }) => value)
  // A company whose name a sentence goes on with is shown up to the next sign.
  return names.length > 0 ? names : (/^ ?([一-龥]+公司[一-龥]*)/.exec(text)?.slice(1) ?? [])
}
