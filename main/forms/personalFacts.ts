// Whose an identity number, a telephone number or a birthday in a text is. Lawyers introduce a person and then list what
// belongs to him: 原告：张三，男，汉族，身份证号…，电话…. So a value belongs to whoever was introduced last, as long as nothing but
// such particulars stands between. Whatever else is said ends the list: a number without an owner costs a minute, one
// beside the wrong party the case.

import type { ExtractedValue } from '../../shared/documents/extraction'
import { longestFirst } from '../privacy/partyLabels'
import { PERSON_ROLE_WORDS, SURNAMES } from '../privacy/partyWords'
import { STATUTE_WORDS } from '../privacy/statuteWords'
import { type PartyRole, readPartyRole, readPartyRoles } from './partyRoles'
import { type Segment, splitSegments, VALUE_LABELS } from './textSegments'

/** Someone whom the text introduces. The name is empty where only the role is told, and the role where only the name is. */
export type Person = PartyRole & { name: string }
export type PersonalFacts = {
  /** Values whose owner the text leaves open are missing. `nobody`: the whole text speaks of no one. */
  facts: { fact: ExtractedValue; owner: Person | 'nobody' }[]
  /** All whom the text introduces, in its order. */
  persons: Person[]
}

/** `names` are known to be names, and `roles` are those that count: 答辩人（被告） is 被告 where only that one does. */
export function findPersonalFacts(
  text: string,
  extracted: ExtractedValue[],
  { names, roles }: { names: string[]; roles: string[] },
): PersonalFacts {
  const known = {
    names: longestFirst(names.map(plainName).filter(Boolean)),
    titles: longestFirst([...PERSON_ROLE_WORDS, ...roles]),
    roles,
  }
  const lists = groupIntoLists(splitSegments(text, extracted).map((segment) => readSegment(segment, known)))
  const sure = lists.filter(({ owner }, index) => (owner === 'nobody' ? lists.length === 1 : !isShared(lists, index)))
  return {
    facts: sure.flatMap(({ owner, items }) =>
      items.flatMap(({ fact }) => (fact && owner !== 'unknown' ? [{ fact, owner }] : [])),
    ),
    persons: lists.flatMap(({ owner }) => (typeof owner === 'string' ? [] : [owner])),
  }
}

/** As names are compared: 张　三 is 张三. */
export function plainName(name: string): string {
  return name.replace(/[\s（）()]/g, '')
}

type Known = { names: string[]; titles: string[]; roles: string[] }

/** What a segment says. */
type Part = Pick<Segment, 'words' | 'hasColon' | 'isLineStart'> & {
  /** Who is introduced; `unknown` where anything else is said than particulars. */
  person?: Person | 'unknown'
  /** Of a particular. After a `doubt` a number may be another one's. */
  kind?: 'idCard' | 'phone' | 'date' | 'name' | 'other' | 'doubt'
  fact?: ExtractedValue
}

const NAME_LABEL = /^(?:姓名|名称|单位名称)$/
const ABOUT_PERSON = /^(?:[男女]性?|[一-龥]{1,5}族)$/
/** Tell more of the same person. A court's sheet asks a company for its head in one line with his post. */
const PARTICULAR = new RegExp(
  `${ABOUT_PERSON.source}|^(?:性别|民族|籍贯|国籍|户籍|户口|[现常]?住|经常居住地|` +
    '(?:联系|通[讯信]|送达|邮寄|家庭|注册|办公)?地址(?!确认)|文化|学历|职业|职务|(?:工作)?单位|邮编|邮政|电子邮|微信(?:号|\\w|$)|传真|' +
    '统一社会信用|组织机构|营业执照|曾用名|系|其他证件|法定代表人.*职务)',
)

function readSegment(segment: Segment, known: Known): Part {
  const { note, hasColon, isLineStart } = segment
  const words = segment.words.replace(/[为是]$/, '')
  const said = segment.fact ? readValue(segment.fact, words, segment.rest, known) : readWords(words, hasColon, known)
  const part = { words, hasColon, isLineStart, ...said }
  const { person } = said
  if (typeof person !== 'object' || known.roles.includes(person.role)) return part
  const [, other] = readPartyRoles(`${person.role}（${note}）`)
  return other && known.roles.includes(other.role) ? { ...part, person: { ...person, ...other } } : part
}

function readValue(fact: ExtractedValue, words: string, rest: string, known: Known): Partial<Part> {
  const { kind, subject } = splitLabel(words)
  const isBirth = fact.field === 'date' && /^(?:出生|生)$/.test(rest)
  const isOfKind = isBirth || kind === fact.field || (!kind && fact.field !== 'date')
  if (!isOfKind || !(isBirth || rest === '' || PARTICULAR.test(rest))) return { person: 'unknown' }
  const value = { kind: fact.field as Part['kind'], fact }
  return subject === '' ? value : { ...value, person: findPerson(subject, known) ?? 'unknown' }
}

function readWords(words: string, hasColon: boolean, known: Known): Partial<Part> {
  const { kind, subject } = splitLabel(words)
  if (kind) return subject === '' ? { kind } : { kind, person: findPerson(subject, known) ?? 'unknown' }
  if (NAME_LABEL.test(words)) return { kind: 'name' }
  if (PARTICULAR.test(words)) return { kind: 'other' }
  const person = findPerson(words, known)
  if (!hasColon) return { person: person ?? 'unknown' }
  // A name with a colon is a speaker, and whose numbers he tells is open.
  return { person: person?.role === '' ? 'unknown' : (person ?? { ...readPartyRole(words), name: '' }) }
}

/** 被告李四的联系电话 is the `phone` of 被告李四. */
function splitLabel(words: string): { kind?: Part['kind']; subject: string } {
  const [kind, label = /$/] = [...VALUE_LABELS].find(([, pattern]) => pattern.test(words)) ?? []
  return { kind: kind as Part['kind'], subject: words.replace(label, '').replace(/[的于]$/, '') }
}

/** 李四, 被告李四, 原告张三与被告李四, 被告. Null for all other words, and for a name among them. */
function findPerson(said: string, { names, titles }: Known): Person | null {
  const last = said.slice(Math.max(...['与', '和', '及'].map((link) => said.lastIndexOf(link))) + 1)
  const words = titles.some((title) => last.startsWith(title)) ? last : said
  const ending = names.find((name) => words.endsWith(name)) ?? ''
  const role = readPartyRole(words.slice(0, words.length - ending.length))
  if (role.role === '') return ending === '' ? null : { ...role, name: ending }
  if (titles.some((title) => readPartyRole(title).role === role.role)) return { ...role, name: ending }
  // 张三电 was taken for a name where 原告张三电话 stands.
  const title = titles.find((beginning) => words.startsWith(beginning)) ?? ''
  const name = words.slice(title.length)
  const isCut = title !== '' && name.length > 1 && names.some((known) => known.startsWith(name))
  return isCut ? { ...readPartyRole(title), name } : null
}

/** A person with the particulars that follow. */
type List = { owner: Person | 'nobody' | 'unknown'; items: Part[]; expectsName: boolean }

function beginUnknown(): List {
  return { owner: 'unknown', items: [], expectsName: false }
}

function groupIntoLists(parts: Part[]): List[] {
  let list: List = { owner: 'nobody', items: [], expectsName: false }
  const lists = [list]
  for (const [index, part] of parts.entries()) {
    const next = beginList(list, part, parts[index + 1])
    if (!next) continue
    list = next
    lists.push(list)
  }
  return lists
}

/** Null when the part belongs to the list, and then it is in it. */
function beginList(list: List, part: Part, next?: Part): List | null {
  const { owner, items, expectsName } = list
  const { person, kind, words, hasColon, isLineStart } = part
  list.expectsName = false
  if (expectsName && typeof owner === 'object') {
    const isName = !kind && !hasColon && (person === 'unknown' || person?.role === '')
    if (isName) list.owner = { ...owner, name: plainName(words) }
    if (isName) return null
    // 原告：138… is an answer, and may be about anyone.
    if (part.fact && !isLineStart) return beginUnknown()
  }
  if (comesFirst(part, next)) return beginUnknown()
  if (kind === 'name') {
    list.expectsName = typeof owner === 'object' && owner.name === ''
    return list.expectsName ? null : { owner: { role: '', ordinal: 0, name: '' }, items: [], expectsName: true }
  }
  const before = items.at(-1)
  if (person && !tellsMore(list, part, next)) {
    const isNameless = person !== 'unknown' && person.name === '' && !kind
    return { owner: person, items: kind ? [part] : [], expectsName: isNameless }
  }
  // 微信：138… and 财务，138…
  const isOther = part.fact && (isAnswer(before, part) || (kind === 'phone' && before?.kind === 'doubt'))
  if (!isOther) items.push(person ? { ...part, kind: isAnswer(before, part) ? 'other' : 'doubt' } : part)
  return null
}

/** 138… 张三，139… 李四: a number before its owner. */
function comesFirst({ fact, words, isLineStart }: Part, next?: Part): boolean {
  if (!fact || words !== '' || !next?.person || next.isLineStart) return false
  return isLineStart || (next.person !== 'unknown' && next.person.role === '')
}

/** Whether words that name no one still belong to the list of a person: 住 上海市…, 职业：教师, 务工. */
function tellsMore({ items }: List, { person, words, isLineStart, ...part }: Part, next?: Part): boolean {
  // 律师王律电话 is a number of somebody else.
  if (person !== 'unknown' || isLineStart || part.kind) return false
  if (isAnswer(items.at(-1), { words, isLineStart, ...part })) return true
  // A company's list names its people without saying who they are.
  return items.some((item) => item.kind === 'date' || ABOUT_PERSON.test(item.words)) && !mayName(words, next)
}

/** Whether the part stands behind a label of its own. */
function isAnswer(label: Part | undefined, { words, fact, isLineStart }: Part): boolean {
  if (!label || isLineStart || (fact && words !== '')) return false
  return (
    label.hasColon ||
    (label.kind === 'other' && !ABOUT_PERSON.test(label.words) && PARTICULAR.exec(label.words)?.[0] === label.words)
  )
}

/** 其妻周敏 and 联系人 are others. Before his address stands where a man works, whatever its name. */
function mayName(words: string, next?: Part): boolean {
  if (/[其她人妻夫父母子女儿兄弟姐妹]/.test(words)) return true
  if (next && /^(?:[现常]?住|户籍)/.test(next.words)) return false
  const isName = (name: string) => SURNAMES.has(name.charAt(0)) && !STATUTE_WORDS.has(name)
  return words.length > 8 || isName(words.slice(-2)) || isName(words.slice(-3))
}

/** Where nothing was listed of the person before, numbers of one kind may be those of both, as in the columns of a table.
 *  And nobody has two identity numbers. */
function isShared(lists: List[], index: number): boolean {
  const { items = [] } = lists[index] ?? {}
  const before = lists[index - 1]
  const isBare = typeof before?.owner === 'object' && before.items.length === 0
  const kinds = items.flatMap(({ kind = '' }) => (VALUE_LABELS.has(kind) ? [kind] : []))
  const identities = new Set(items.flatMap(({ fact }) => (fact?.field === 'idCard' ? [fact.value] : [])))
  return identities.size > 1 || (isBare && new Set(kinds).size < kinds.length)
}
