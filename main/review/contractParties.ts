// Who the parties of a contract are, as its own labels tell: 甲方（用人单位）：北京青禾科技有限公司. A label is a role with at
// most a note in brackets before its colon. 乙方应提供下列资料：身份证复印件 names nobody.

import type { ContractParty } from '../../shared/review/contract'
import { readNamesBehind } from '../privacy/labelledNames'
import { findLatinCompanies, isLatinPerson } from '../privacy/latinNames'
import { COMPOUND_SURNAMES, SURNAMES } from '../privacy/partyWords'
import { isClauseStart, normalizeLine } from './contractText'

const PARTY_ROLES = [
  ...['甲方', '乙方', '丙方', '丁方', '戊方', '出租方', '承租方', '出卖人', '买受人', '发包人', '承包人', '委托人'],
  ...['受托人', '用人单位', '劳动者', '出借人', '借款人', '贷款人', '保证人', '抵押人', '质押人', '转让方', '受让方'],
  ...['供方', '需方'],
]
export const PARTY_ROLE = PARTY_ROLES.join('|')
/** Contracts know more parties than any list: 存货人, 特许人, 经销商. These count where a name stands behind them. */
export const ANY_ROLE = `${PARTY_ROLE}|(?<![一-龥])(?:[一-龥]{1,5}(?:[方人商]|单位)|[一-龥]{0,4}股东|客户|用户|业主|雇主|雇员|员工|学员)`
/** 甲方（联系人）：… and 法定代表人：… name somebody who acts for a party. */
export const OTHER_PERSON =
  /代表|代理(?![方商])|联[系络]|负责|经办|[收提发]货|收件|[收付]款|开[户票]|[见鉴]证|监[理护]|工作|主管/
const NAME_JOINT = '、'
/** The parties stand at the beginning, and again where they sign. */
const HEAD_LINES = 40
const SIGNATURE_LINES = 30
const MAX_PARTIES = 6
/** In characters. */
const MAX_NAME_LENGTH = 30

/** The Buyer 买方：, 买方/Buyer: and Party A (甲方): */
const ENGLISH_LABEL =
  /^(?:The )?[A-Z][A-Za-z ]{2,20}[/ ]*(?=[（(]?[一-龥]{2,5}[）)]? ?[：:])|(?<=^[一-龥]{2,5})[/ ]*[A-Z][A-Za-z ]{2,20}(?=[：:])/

/** In the order of the contract. A party that nobody has named yet has an empty name. */
export function extractContractParties(paragraphs: string[]): ContractParty[] {
  const lines = paragraphs
    .flatMap((paragraph) => paragraph.split('\n'))
    .map((line) => normalizeLine(line).replace(ENGLISH_LABEL, ''))
    .filter(Boolean)
  const head = lines.slice(0, HEAD_LINES)
  const opening = head.slice(0, Math.max(head.findIndex(isClauseStart), 0))
  const opened = readMentions(opening)
  const signatures = lines.length > HEAD_LINES ? lines.slice(-SIGNATURE_LINES) : []
  const mentions = nameParties([...opened, ...readMentions([...head.slice(opening.length), ...signatures])])
  const parties: ContractParty[] = []
  for (const [index, { party: role, names }] of mentions.entries()) {
    const joined = names.join(NAME_JOINT)
    const name = [...joined].length <= MAX_NAME_LENGTH ? joined : ''
    const known = parties.filter((party) => party.role === role)
    const unnamed = known.find((party) => !party.name)
    // 保证人：甲 with 保证人：乙 right below it are two.
    const isBelow = index < opened.length && mentions[index - 1]?.party === role
    const isAnother = isBelow && name && known.every((party) => party.name !== name)
    // Who is 买方（甲方） in the head may sign as 买方 alone.
    const isKnown = name !== '' && parties.some((party) => party.name === name)
    if (unnamed) unnamed.name = name
    else if (isAnother || (!known.length && !isKnown)) parties.push({ role, name })
  }
  return parties.slice(0, MAX_PARTIES)
}

function readMentions(lines: string[]): PartyMention[] {
  return joinCells(lines).flatMap((line) => {
    if (isPartyLine(line)) return findPartyMentions(line, PARTY_ROLE)
    const introduced = findIntroducedParty(line)
    return introduced.length || !OTHER_PARTY_LINE.test(line) ? introduced : findOtherParty(line)
  })
}

/** 存货人：大连渔歌食品有限公司, but not 付款人：… */
function findOtherParty(line: string): PartyMention[] {
  const [mention] = findPartyMentions(line, ANY_ROLE)
  if (!mention?.names.some(looksLikeName)) return []
  return OTHER_PERSON.test(mention.roles.join() + mention.note) ? [] : [mention]
}

/** Tables part a name from its label, and may have all labels above all names. Each name gets its label back. */
export function joinCells(lines: string[]): string[] {
  const joined = lines.map(labelCells)
  let labels: string[] = []
  for (const [index, line] of lines.entries()) {
    if (LABEL_CELL.test(line) && !OTHER_PERSON.test(line)) {
      labels.push(line)
      continue
    }
    if (!labels.length) continue
    const below = lines.slice(index, index + SIGNATURE_LINES).map((cell, place) => ({ cell, place: index + place }))
    const next = below.slice(0, labels.length)
    const names = next.every(({ cell }) => looksLikeName(cell))
      ? next
      : below.filter(({ cell, place }) => NAME_CELL.test(cell) || NAME_LABEL.test(lines[place - 1] ?? ''))
    for (const [count, label] of labels.entries()) {
      const name = names[count]
      if (name) joined[name.place] = `${label.replace(/[：:]$/, '')}：${name.cell.replace(NAME_CELL, '')}`
    }
    labels = []
  }
  return joined
}

/** 甲方 临海聚源有限公司 乙方 常州凯达有限公司: PDFs and old Word files have the row of a table on one line. */
function labelCells(line: string): string {
  const cells = line.split(' ')
  const isLabelled = cells.every((cell, index) =>
    index % 2 ? looksLikeName(cell) : LABEL_CELL.test(cell) && !OTHER_PERSON.test(cell),
  )
  return isLabelled && cells.length % 2 === 0 ? line.replace(/(\S+?)[：:]? (\S+)/g, '$1：$2') : line
}

/** Of a couple behind one label each has a name. */
export function splitPartyName(name: string): string[] {
  return name.split(NAME_JOINT)
}

/** 甲方：…, （乙方）：…, 委托方（甲方）：… */
export function isPartyLine(line: string): boolean {
  return PARTY_LINE.test(line)
}

/** 发包单位：中原市第三纺织厂（以下简称“甲方”）, and without a label （1）李明远，身份证号：…（“转让方”） */
function findIntroducedParty(line: string): PartyMention[] {
  const [label = ''] = /^[^：:，。]{2,12}[：:]/.exec(line) ?? []
  const introduced = line.slice(label.length)
  const role = readShortName(introduced)
  if (label && PARTY_ROLES.includes(role)) return [{ roles: [role], names: readNames(introduced) }]
  const [short, another] = Array.from(line.matchAll(SHORT_ROLE), ([, found = '']) => found)
  if (!short || another || BEGINS_WITH_ROLE.test(line)) return []
  const names = readNames(line.slice(0, MAX_READ_LENGTH).replace(/^[（(]?\d{1,2}[）)、.] ?/, ''))
  return names.some(looksLikeName) ? [{ roles: [short], names }] : []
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
  const maxLength = COMPOUND_SURNAMES.has(name.slice(0, 2)) ? 4 : 3
  return name.length <= maxLength && (maxLength === 4 || SURNAMES.has(name.charAt(0))) && !ORGANISATION.test(name)
}

const LABEL_END = '["”」]? ?(?:[）)]|[（(]([^（）()：:\\n]{0,14})[）)])? ?(?:名称|姓名|全称)? ?[：:]'
const PARTY_LINE = new RegExp(
  `^(?:[一-龥]{2,6} ?[（(]|[（(])? ?(?:(?:以下简称|下称|简称)为?)?["“「]?(?:${PARTY_ROLE})${LABEL_END}`,
)

const OTHER_PARTY_LINE = new RegExp(`^[（(]?(?:${ANY_ROLE})${LABEL_END}`)
const LABEL_CELL = new RegExp(`^(?:${ANY_ROLE})(?:[（(][^（）()]{0,14}[）)])?[：:]?$`)
/** 名称（章）：… and a cell of its own. */
const NAME_CELL = /^(?:单位|公司)?(?:名称|全称|姓名)(?:[（(][^（）()]{0,8}[）)])? ?[：:] ?/
const NAME_LABEL = /^(?:单位|公司)?(?:名称|全称|姓名)$/
const SHORT_ROLE = new RegExp(`[（(](?:(?:以下简称|以下称|下称|简称)为?)?["“「](${ANY_ROLE})["”」][）)]`, 'g')
const BEGINS_WITH_ROLE = new RegExp(`^(?:${PARTY_ROLE})`)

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
  return names.length > 0 ? names : (/^ ?([一-龥]+公司[一-龥]*)/.exec(text)?.slice(1) ?? readForeignName(text))
}

/** Acme Trading Co., Ltd. and John Smith, but neither XXX nor Authorized Signature: ____. Only what the privacy step knows as a
 *  name: of others it finds the short forms better by itself. */
function readForeignName(text: string): string[] {
  const [, name = ''] = /^ ?([A-Z][\p{Script=Latin}\d .,&'’-]*)(?![\p{Script=Latin} ：:_])/u.exec(text) ?? []
  const whole = name.replace(/[ ,]+$/, '')
  return isLatinPerson(whole) || findLatinCompanies(whole)[0] === whole ? [whole] : []
}
