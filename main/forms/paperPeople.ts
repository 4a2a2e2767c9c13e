// Whose an identity number, an address or a birthday in a paper is. Lawyers introduce a person and then list what belongs to
// him: 原告：张三，男，汉族，身份证号…，电话…. So a value belongs to whoever was introduced last, as long as nothing but such
// particulars stands between. Whatever else is said ends the list: a number without an owner costs a minute, one beside the
// wrong party the case.

import type { ExtractedValue } from '../../shared/documents/extraction'
import { isCompanyName } from '../privacy/companyNames'
import { SURNAMES } from '../privacy/partyWords'
import { hasTypicalGivenName, readPersonName, startsWord } from '../privacy/personShape'
import { STATUTE_WORDS } from '../privacy/statuteWords'
import { addGuardians, isRepresentative } from './guardians'
import { type Named, plainName, readTokens, type Token } from './paperTokens'
import { type Particular, SAME_ADDRESS } from './paperValues'
import type { PartyRole } from './partyRoles'

export type Told = { value: string; offset: number }
/** Someone whom the paper introduces, with what it lists for him. */
export type PaperPerson = Named & { offset: number; told: Map<Particular, Told> }
export type PaperPeople = {
  /** In the order of the paper. Who is introduced twice stands twice. */
  persons: PaperPerson[]
  /** The numbers of a paper that speaks of no one. */
  ofNobody: (Told & { fact: Particular })[]
}

export function findPeople(
  text: string,
  extracted: ExtractedValue[],
  known: { names: string[]; roles: string[] },
): PaperPeople {
  const writer = findWriter(text, known.names)
  const read = readTokens(text, extracted, { ...known, names: [...known.names, ...writer.calledSelf] })
  const tokens = shareRoles(text, read).map((token) =>
    token.kind === 'person' && writer.calledSelf.includes(token.name) ? { ...token, name: writer.name } : token,
  )
  const isOfNobody = tokens.every(({ kind }) => kind === 'particular')
  const numbers = tokens.flatMap((token) =>
    token.kind === 'particular' ? [{ fact: token.fact, ...toTold(token) }] : [],
  )
  const persons = groupIntoLists(tokens).map(readList)
  for (const [index, { told }] of persons.entries()) {
    const address = told.get('address')
    if (address?.value !== SAME_ADDRESS) continue
    const above = persons.slice(0, index).findLast((other) => other.told.has('address') || !isRepresentative(other))
    const before = above?.told.get('address')
    if (before) told.set('address', { ...address, value: before.value })
    else told.delete('address')
  }
  for (const { told } of persons) {
    const head = told.get('head')?.value
    const post =
      head && !told.has('post')
        ? new RegExp(`${head}[^。\\n]{0,16}任\\s*([一-龥]{2,8}?)\\s*(?:职务|，)`).exec(text)
        : null
    if (post?.[1]) told.set('post', { value: post[1], offset: post.index })
  }
  addOwners(persons)
  // 乙方（章） at the end is whom the beginning calls so.
  for (const person of persons.filter(({ name }) => name === '')) {
    const isSame = ({ name, roles }: PaperPerson) =>
      name !== '' && roles.some(({ role }) => person.roles[0]?.role === role)
    const names = new Set(persons.filter(isSame).map(({ name }) => name))
    if (names.size === 1) [person.name = ''] = names
  }
  addGuardians(text, persons)
  return { persons, ofNobody: isOfNobody ? numbers : [] }
}

/** A shop is a party by its sign, and a court asks who runs it. */
function addOwners(persons: PaperPerson[]): void {
  for (const [index, { name, roles, offset }] of persons.entries()) {
    const shop = persons[index - 1]
    const isOwner = name !== '' && roles[0]?.role === '经营者'
    if (isOwner && shop?.name && !isRepresentative(shop) && !shop.told.has('head')) {
      shop.told.set('head', { value: `${name}，经营者`, offset })
    }
  }
}

/** In a letter 我的电话 is that of whoever signs it, and 我司 the company in whose name somebody does. In a quoted message it is
 *  that of whoever stands before it: 张三：我的电话…. */
function findWriter(text: string, names: string[]): { name: string; calledSelf: string[] } {
  const lines = text.trim().split('\n').slice(-SIGNATURE_LINES)
  const isQuote = lines.length === 1
  const signed = new Set(
    lines.flatMap((line) => {
      const [, said = ''] =
        (isQuote ? /^[\d\s:/.年月日-]*([^\s：:，,。；;]+)[：:]/ : /^\s*([^\s：:，,。；;]+)(?=\s|$)/).exec(line) ?? []
      return names.filter((name) => name !== '' && plainName(name) === plainName(said))
    }),
  )
  const [name = '', ...others] = [...signed].map(plainName)
  if (name === '' || others.some((other) => other !== name)) return { name: '', calledSelf: [] }
  return { name, calledSelf: isCompanyName(name) ? ['我司', '我公司', '本公司', '我单位'] : ['我', '本人'] }
}

const SIGNATURE_LINES = 3

/** 被告：李四、王五 are two defendants, and so are those in a numbered list below 被告： */
function shareRoles(text: string, tokens: Token[]): Token[] {
  let head: { roles: PartyRole[]; line: number; isList: boolean } | null = null
  return tokens.map((token) => {
    if (token.kind === 'other' && token.isLineStart) head = null
    if (token.kind !== 'person') return token
    const { start, end, roles, name } = token
    const line = text.lastIndexOf('\n', start - 1) + 1
    if (roles.length > 0) {
      const isHead = token.isLineStart && /[：:]/.test(text.slice(start, end))
      head = isHead ? { roles, line, isList: name === '' && /^\s*[1一][、.．]/.test(text.slice(end, end + 9)) } : null
      return token
    }
    const before = text.slice(line, start)
    const isNext = head?.isList ? NEXT_ITEM.test(before) : head?.line === line && /[、；;]\s*$/.test(before)
    return head && isNext ? { ...token, roles: head.roles.map(({ role }) => ({ role, ordinal: 0 })) } : token
  })
}

const NEXT_ITEM = /^\s*(?:[2-9]|1\d|[二三四五六七八九十]{1,2})[、.．]\s*$/

type ToldToken = Extract<Token, { kind: 'particular' }>
type List = Named & { offset: number; items: ToldToken[]; isOpen: boolean }

function groupIntoLists(tokens: Token[]): List[] {
  const lists: List[] = []
  let columns: List[] = []
  for (const line of splitLines(tokens)) {
    // 甲方：张三　乙方：李四 head two columns: below them stand 电话：…　电话：…
    const cells = line.filter((token) => token.kind === 'particular' || token.kind === 'nothing')
    if (columns.length > 1 && cells.length === line.length && cells.length === columns.length) {
      for (const [index, cell] of cells.entries()) if (cell.kind === 'particular') columns[index]?.items.push(cell)
      continue
    }
    for (const list of columns) list.isOpen = false
    const known = lists.length
    // 138… 张三，139… 李四
    const firstName = line.findIndex(({ kind }) => kind === 'person')
    const isBehindNumbers = line.slice(0, Math.max(firstName, 1)).some(isBareNumber)
    for (const [index, token] of line.entries()) takeToken(lists, token, { next: line[index + 1], isBehindNumbers })
    const begun = lists.slice(known)
    columns = begun.length > 1 && begun.every(({ items, isOpen }) => isOpen && items.length === 0) ? begun : []
  }
  return lists
}

function splitLines(tokens: Token[]): Token[][] {
  const lines: Token[][] = []
  for (const token of tokens) {
    if (token.isLineStart || lines.length === 0) lines.push([token])
    else lines.at(-1)?.push(token)
  }
  return lines
}

/** `next` stands in the same line, and `isBehindNumbers` tells that names stand behind their numbers there. */
function takeToken(
  lists: List[],
  token: Token,
  { next, isBehindNumbers }: { next?: Token; isBehindNumbers: boolean },
): void {
  // A licence begins with the code of the company that it names below.
  if (lists.length === 0 && token.kind === 'particular' && token.fact === 'uscc' && token.isLabelled) {
    lists.push({ name: '', roles: [], offset: token.start, items: [], isOpen: true })
  }
  const list = lists.at(-1)
  if (token.kind === 'person') {
    // 原告, and in the next line 姓名：张三
    const isNamedNow = list?.isOpen && list.name === '' && token.roles.length === 0
    if (isNamedNow) list.name = token.name
    else lists.push({ name: token.name, roles: token.roles, offset: token.start, items: [], isOpen: true })
  }
  if (token.kind === 'person' || !list?.isOpen) return
  if (token.kind === 'other') {
    const more = readUnlabelled(list, token, next)
    list.items.push(...(more ?? []))
    list.isOpen = more !== null
  } else if (token.kind === 'particular') {
    // 138… 张三: a number before its owner, or before somebody of whom no rule knows.
    if (isBareNumber(token) && (isBehindNumbers || next?.kind === 'other')) list.isOpen = false
    else list.items.push(token)
  }
}

function isBareNumber(token: Token): boolean {
  return token.kind === 'particular' && !token.isLabelled && (token.fact === 'phone' || token.fact === 'idCard')
}

/** Between 汉族 and 住上海市 stands what a man does and where, without a label, and sometimes 住 is missing too. Null where the
 *  list has ended. */
function readUnlabelled({ items }: List, token: Token & { kind: 'other' }, next?: Token): ToldToken[] | null {
  const isPerson = items.some(({ fact }) => fact === 'gender' || fact === 'birthday' || fact === 'ethnicGroup')
  // Behind his address stands what he did: 住上海市…，骑电动自行车.
  const isStory = items.some(({ fact }) => fact === 'address' || fact === 'phone') && !/^[系为是在]/.test(token.words)
  if (!isPerson || token.isLineStart) return null
  if (NO_WORK.test(token.words)) return []
  if (isStory || /[：:]$/.test(token.words)) return null
  const told = { ...token, kind: 'particular' as const, isLabelled: false }
  if (BARE_ADDRESS.test(token.words)) return [{ ...told, fact: 'address', value: token.words }]
  if (mayName(token.words, next)) return null
  const [, employer = '', occupation = ''] = WORK.exec(token.words) ?? []
  return [
    ...(employer ? [{ ...told, fact: 'employer' as const, value: employer }] : []),
    ...(occupation ? [{ ...told, fact: 'occupation' as const, value: occupation }] : []),
  ]
}

/** 系中学教师, 在某某公司担任会计, 任职于教育局. But 在读学生 and 在外打工 are whole. */
const WORK =
  /^[系为是]?(?:(?:现?在|担?任职?于?|[就供]职于)?(.{2,}(?:公司|集团|[厂店院校园局所]|[大中小]学|银行|中心)))?(?:担?任|从事)?(?:工作|上班|[任就]职|(.{2,}))?$/

/** 美国国籍, 初中文化, 现羁押于…, 驾驶电动自行车 */
const NO_WORK =
  /(?:公民|居民|籍|户口|文化(?:程度)?|学历|党员|群众)$|^(?:原籍|现?(?:在押|[羁关]押|服刑)|驾驶(?!员)|骑(?!手)|乘坐)/
const BARE_ADDRESS = /^[一-龥]{2,9}[省市州县].+[号室户组栋]$/
const OTHERS = /[的其她他妻父母兄哥弟姐妹]|(?<![工军]|经纪|主持)人(?!民)|(?<!大)夫|儿子|女儿/

/** 其妻周敏 and 联系人 are others. Before his address stands where a man works, whatever its name. */
function mayName(words: string, next?: Token): boolean {
  if (OTHERS.test(words)) return true
  if (next?.kind === 'particular' && (next.fact === 'address' || next.fact === 'residence')) return false
  const isNameFrom = (start: number) => {
    const name = words.slice(start)
    const isShaped = readPersonName(name) === name || hasTypicalGivenName(name)
    return SURNAMES.has(name.charAt(0)) && isShaped && startsWord(words, start) && !STATUTE_WORDS.has(name)
  }
  // 江苏苏南科技有限公司职员，身份证号…
  const isStory = words.length > 8 && !(next?.kind === 'particular' && next.isLabelled)
  return isStory || [2, 3].some((length) => words.length >= length && isNameFrom(words.length - length))
}

/** What is told twice, as in the columns of a table, may be another one's. And nobody has two identity numbers. */
function readList({ name, roles, offset, items }: List): PaperPerson {
  // Of an office and a mobile telephone the court calls the second.
  const isMobile = ({ fact, value }: ToldToken) => fact === 'phone' && !value.startsWith('0')
  const reached = items.some(isMobile) ? items.filter((item) => item.fact !== 'phone' || isMobile(item)) : items
  const valuesOf = (fact: Particular) => new Set(reached.filter((item) => item.fact === fact).map(({ value }) => value))
  const isShared = valuesOf('idCard').size > 1
  const sure = isShared ? [] : reached.filter(({ fact }) => valuesOf(fact).size === 1)
  return { name, roles, offset, told: new Map(sure.map((item) => [item.fact, toTold(item)])) }
}

function toTold({ value, start }: ToldToken): Told {
  return { value, offset: start }
}
