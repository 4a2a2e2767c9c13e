// A paper cut into what it says of people: who is named, and the particulars that follow, each in its normal form. All else
// counts only as a break between them.

import type { ExtractedValue } from '../../shared/documents/extraction'
import { FACTS } from '../../shared/documents/facts'
import type { PartyFact } from '../../shared/forms/asked'
import { escapeForPattern } from '../privacy/anyWord'
import { readNamesBehind } from '../privacy/labelledNames'
import { longestFirst } from '../privacy/partyLabels'
import { PERSON_ROLE_WORDS } from '../privacy/partyWords'
import { isOrdinaryWord } from '../privacy/personShape'
import { type PartyRole, readPartyRoles } from './partyRoles'

/** The name is empty where only the role is told, and the roles are missing where only the name is. */
export type Named = { name: string; roles: PartyRole[] }
export type Particular = Exclude<PartyFact, 'name'> | 'post' | 'firm'

export type Token = { start: number; end: number; isLineStart: boolean } & (
  | ({ kind: 'person' } & Named)
  /** `isLabelled`: the paper says what the value is. */
  | { kind: 'particular'; fact: Particular; value: string; isLabelled: boolean }
  /** A particular for which no form asks, or an empty one. */
  | { kind: 'nothing' }
  | { kind: 'other'; words: string }
)

type Read = { end: number } & (
  | ({ kind: 'person' } & Named)
  | { kind: 'particular'; fact: Particular; value: string; isLabelled: boolean }
  | { kind: 'nothing' }
  | { kind: 'other'; words: string }
)

/** `names` are known to be names, and `roles` are those of the form. */
export function readTokens(
  text: string,
  extracted: ExtractedValue[],
  { names, roles }: { names: string[]; roles: string[] },
): Token[] {
  const paper: Paper = {
    text,
    // Some identity numbers pass for credit codes too.
    numberAt: new Map(extracted.toReversed().map((fact) => [fact.sourceOffset, fact])),
    name: names.length > 0 ? sticky(longestFirst(names).map(spaced).join('|')) : /(?!)/y,
    role: sticky(
      `(?:${longestFirst([...PERSON_ROLE_WORDS, ...OTHER_ROLES, ...ROLE_VERBS.keys(), ...roles])
        .map(spaced)
        .join('|')})`,
    ),
  }
  const tokens: Token[] = []
  let at = 0
  let isLineStart = true
  while (at < text.length) {
    const gap = match(SEPARATORS, text, at)
    isLineStart = gap.includes('\n') || (isLineStart && tokens.length === 0)
    at += gap.length
    if (at >= text.length) break
    const read =
      readLabelled(paper, at) ??
      readPlain(paper, at) ??
      readPerson(paper, at) ??
      readNumber(paper, at) ??
      readOther(paper, at)
    tokens.push({ ...read, start: at, isLineStart })
    at = read.end
    isLineStart = false
  }
  return tokens
}

type Paper = { text: string; numberAt: Map<number, ExtractedValue>; name: RegExp; role: RegExp }

const BLANK = '[ \\u3000\\u00a0]'
/** A list's numbers count as marks: 1. 原告, （二）被告. */
const SEPARATORS =
  /(?:[\s，,、。；;：:|/（）()【】[\]“”"□☑√]|(?<=\n\s*|^\s*)(?:\d{1,2}|[一二三四五六七八九十]{1,3})[.．、](?!\d))*/y
/** 今借到张三人民币… */
const ROLE_VERBS = new Map(['今借到', '兹借到', '现借到', '今向', '兹向'].map((words) => [words, '出借人']))
/** Beyond those that mark names in all texts. */
const OTHER_ROLES = [
  '委托单位 受委托人 受托方 被委托人 法定代理人 监护人 担保人 担保方 出借方 借款方 供方 需方 用人单位 紧急联系人 被传唤人',
  '审判员 审判长 书记员 仲裁员 答辩人 被答辩人 被执行人 具状人 经营者 车主 驾驶人 收款人 付款人 持证人',
].flatMap((words) => words.split(' '))

/** Print sets words of two characters as wide as longer ones: 住    所, 张　三. */
function spaced(word: string): string {
  return Array.from(word, escapeForPattern).join(`${BLANK}{0,6}`)
}

function sticky(source: string): RegExp {
  return new RegExp(source, 'y')
}

function match(pattern: RegExp, text: string, at: number): string {
  pattern.lastIndex = at
  return pattern.exec(text)?.[0] ?? ''
}

/** `line`: nothing that a form asks for, up to the line's end. */
type LabelledFact = Particular | Unasked
type Unasked = 'name' | 'nothing' | 'line'

/** Where the words of one label begin another, the longer one goes first. */
const LABELS: [LabelledFact, string][] = (
  [
    ['idCard', `${FACTS.idCard.label}|身份证`],
    ['uscc', FACTS.uscc.label],
    ['phone', '(?:联系|移动|手机|单位|办公|公司)?(?:电话|手机)(?:号码?)?|联系方式'],
    ['name', '姓名 名称 单位名称 企业名称'],
    ['gender', '性别'],
    ['ethnicGroup', '民族'],
    ['birthday', '出生日期 出生年月日 出生年月 出生时间 出生 生日 生于'],
    ['head', '法定代表人(?:(?:[/／、]|或者?)主要负责人|（主要负责人）)?(?:及职务)?|主要负责人|负责人'],
    ['residence', '(?:经常|现)居住地(?:址)?|居住地址?|现住(?:址|地)?'],
    [
      'address',
      '住所地 住所 住址 户籍所在地 户籍地址 户籍地 户口所在地 户口地址 注册地址 登记地址 家庭地址 联系地址 通讯地址 地址 住',
    ],
    ['occupation', '职业'],
    ['employer', '工作单位 所在单位 单位'],
    ['post', '职务'],
    [
      'line',
      '类型 企业类型 组成形式 经营范围 注册资本 成员出资总额 成立日期 注册日期 营业期限 有效期限 登记机关 签发机关',
    ],
    ['line', '注册地/登记地 注册地'],
    ['nothing', '国籍 籍贯 学历 文化程度 曾用名 婚姻状况 政治面貌 证件类型 其他证件及号码 驾驶证号 准驾车型'],
    ['nothing', '执业证号码 执业证号 邮编 邮政编码 传真 电子邮箱 邮箱 组织机构代码'],
  ] as [LabelledFact, string][]
).map(([fact, words]) => [fact, /[?(|]/.test(words) ? words : words.split(' ').map(spaced).join('|')])
const NOTE = '(?:[（(][^（()）\\n]{0,24}[）)])?'
const LINK = `${BLANK}*(?:[为是]?[：:]${BLANK}*|[为是])?`
const LABEL = sticky(`(?:${LABELS.map(([, words]) => `(${words})`).join('|')})${NOTE}(${LINK})`)
const ANY_LABEL = LABELS.map(([, words]) => words).join('|')

/** 住所地：上海市…, 性别　女, 身份证号110…: the value stands right behind its label, or in the next cell. */
function readLabelled(paper: Paper, at: number): Read | null {
  const { text } = paper
  LABEL.lastIndex = at
  const found = LABEL.exec(text)
  if (!found) return null
  const [label] = found
  const [fact] = LABELS.find((_label, index) => found[index + 1] !== undefined) ?? ['nothing']
  const end = at + label.length
  const start = end + match(/\s*/y, text, end).length
  const isCell = text.slice(end, start).includes('\n')
  const hasColon = /[：:]\s*$/.test(label)
  // Numbers need no mark before them, and nor does 住.
  const isClear = NUMBERS.includes(fact) || fact === 'address' || fact === 'residence'
  const isApart = hasColon || isCell || /\s$/.test(label)
  if (fact === 'line' && isApart) return { kind: 'nothing', end: at + match(/.*/y, text, at).length }
  const isOwn = (isClear || isApart) && !(isCell && hasColon && !NUMBERS.includes(fact))
  const read = isOwn ? readValue(paper, fact, start) : null
  if (read) return read
  // 电话录音 is no label, but 电话：无 is one, and so are 执业证号1640… and 住上海市.
  const rest = match(/[^\s，,。；;]*/y, text, end)
  const isPlace = fact === 'address' && /^[一-龥]{1,10}[省市区县州]$/.test(rest)
  if (!isApart && !isPlace && !/^[\dA-Z]{5}/.test(rest)) return null
  return { kind: 'nothing', end: isCell ? end : end + rest.length }
}

const NUMBERS: LabelledFact[] = ['idCard', 'uscc', 'phone', 'birthday']

function readValue(paper: Paper, fact: LabelledFact, at: number): Read | null {
  const { text, numberAt } = paper
  const particular = (value: string, length: number): Read | null =>
    value === '' ? null : { kind: 'particular', fact: fact as Particular, value, isLabelled: true, end: at + length }
  switch (fact) {
    case 'idCard':
    case 'uscc':
    case 'phone':
    case 'birthday': {
      const number = numberAt.get(at)
      const isRight = number?.field === (fact === 'birthday' ? 'date' : fact)
      const said = isRight ? (number?.sourceText ?? '') : fact === 'phone' ? match(LANDLINE, text, at) : ''
      // 138…（女儿）
      const isOthers = fact === 'phone' && match(OWNER_NOTE, text, at + said.length) !== ''
      if (isOthers) return { kind: 'other', words: said, end: at + said.length }
      return particular(isRight ? (number?.value ?? '') : said.replace(/[－—–]/, '-'), said.length)
    }
    case 'gender': {
      const [, ticked = ''] = /^[男女]□?\s*([男女])☑/.exec(text.slice(at, at + 9)) ?? []
      const [said = ''] = /^[男女](?=☑|性|[^一-龥□]|$)/.exec(text.slice(at, at + 2)) ?? []
      return particular(ticked || said, match(/[男女][性☑□]?(?:\s*[男女][☑□])?/y, text, at).length)
    }
    case 'ethnicGroup': {
      const said = match(/[一-龥]{1,5}(?![一-龥\w])/y, text, at)
      return particular(said.replace(/(?<=.)族?$/, '族'), said.length)
    }
    case 'name': {
      const name = readName(paper, at) || match(/[^\s，,。；;：:（(]{2,40}/y, text, at)
      return name ? { kind: 'person', name: plainName(name), roles: [], end: at + name.length } : null
    }
    case 'head':
      return readHead(paper, at)
    case 'address':
    case 'residence': {
      const { value, length } = readAddress(text, at)
      return particular(value, length)
    }
    case 'post':
    case 'occupation':
    case 'employer': {
      const said = match(/[^\s，,。；;：:（()）/]{2,30}(?:[（(][一-龥]{1,8}[）)])?/y, text, at)
      return particular(new RegExp(`^(?:${ANY_LABEL})`).test(said) ? '' : said, said.length)
    }
    default:
      return null
  }
}

/** As names are compared: 张　三 is 张三. */
export function plainName(name: string): string {
  return name.replace(/[\s（）()]/g, '')
}

/** A known name that stands whole. */
function readName({ text, name }: Paper, at: number): string {
  return match(name, text, at)
}

const OWNER_NOTE = /\s?[（(][^（()）\d]+[）)]/y
const LANDLINE = /0\d{2,3}[-－—–]?\d{7,8}(?!\d)/y
const POST = new RegExp(
  `${BLANK}*[，,、（(]?${BLANK}*([一-龥]{0,8}(?:董事长?|经理|厂长|校长|院长|主任|社长|理事长?|会长|行长|店长|总裁|书记|合伙人|负责人|股东))(?![一-龥])[）)]?`,
  'y',
)

/** 周蕾，执行董事 */
function readHead({ text }: Paper, at: number): Read | null {
  const name = readUnknownName(text, at, '法定代表人')
  if (name === '') return null
  POST.lastIndex = at + name.length
  const [said = '', post] = POST.exec(text) ?? []
  const value = [plainName(name), post].filter(Boolean).join('，')
  return { kind: 'particular', fact: 'head', value, isLabelled: true, end: at + name.length + said.length }
}

const ADDRESS_END = new RegExp(`[\\n\\t，,。；;]|${BLANK}{2,}|${BLANK}(?=${ANY_LABEL})|[（(](?=以下|下称|简称)`, 'g')
const IS_ADDRESS = /^(?=.*[省市区县州盟旗镇乡村路街道巷弄]).{5,}/

function readAddress(text: string, at: number): { value: string; length: number } {
  // Resolved where the person before is known.
  if (text.startsWith(SAME_ADDRESS, at)) return { value: SAME_ADDRESS, length: SAME_ADDRESS.length }
  ADDRESS_END.lastIndex = at
  const end = ADDRESS_END.exec(text)?.index ?? text.length
  const rest = text.charAt(end) === '\n' ? readRestOfAddress(text, at, end) : ''
  const value = (text.slice(at, end) + rest).replace(/\s/g, '').replace(/[（(][^（()）]*[^（()）\d][）)]$/, '')
  return IS_ADDRESS.test(value) ? { value, length: end - at + rest.length } : { value: '', length: 0 }
}

export const SAME_ADDRESS = '同上'

/** An address ends with its number: without one, an identity card goes on in the next line. */
function readRestOfAddress(text: string, at: number, end: number): string {
  const [rest = ''] = /^\n[^\n：:，,。]{2,40}[号室户组\d](?=\s*(?:\n|$))/.exec(text.slice(end, end + 60)) ?? []
  const isWhole = /[号室户组屯\d]\s*$/.test(text.slice(at, end))
  return isWhole || new RegExp(`^\\s*(?:${ANY_LABEL})`).test(rest) ? '' : rest
}

/** A number that stands for itself. A day does so with 出生 behind it. */
function readNumber({ text, numberAt }: Paper, at: number): Read | null {
  const fact = numberAt.get(at)
  const end = at + (fact?.sourceText?.length ?? 0)
  if (fact?.field === 'idCard' || fact?.field === 'uscc' || fact?.field === 'phone') {
    if (fact.field === 'phone' && match(OWNER_NOTE, text, end) !== '') return null
    return { kind: 'particular', fact: fact.field, value: fact.value, isLabelled: false, end }
  }
  const born = match(/出?生(?![活产效])/y, text, end)
  if (fact?.field !== 'date' || born === '') return null
  return { kind: 'particular', fact: 'birthday', value: fact.value, isLabelled: true, end: end + born.length }
}

/** What a list of particulars tells without a label. */
const PLAIN: [Particular | 'nothing', RegExp][] = [
  ['gender', /[男女](?=性?(?![一-龥]))性?/y],
  ['ethnicGroup', /(?!家族|民族)[一-龥]{1,5}族(?![一-龥])/y],
  ['firm', /[一-龥]{2,20}律师事务所(?=(?:专职|执业|兼职)?律师|(?![一-龥]))/y],
  ['post', /(?:专职|执业|兼职)?律师(?![一-龥])/y],
  ['nothing', /\d{4}年(?:\d{1,2}月)?出?生(?![活产效])|\d{1,3}周?岁|中国公民|[未已离丧][婚偶异]|存续|在[业营]|开业/y],
  // How an accident report calls him: 云AZ0882号货车驾驶人.
  ['nothing', /[^\s，,。；;：:（()）]{0,24}(?:驾驶人|乘车人|行人)(?=\s*[，,])/y],
]

function readPlain({ text }: Paper, at: number): Read | null {
  for (const [fact, pattern] of PLAIN) {
    const said = match(pattern, text, at)
    if (said === '') continue
    const end = at + said.length
    if (fact === 'nothing') return { kind: 'nothing', end }
    const value = fact === 'gender' ? said.charAt(0) : fact === 'post' ? '律师' : said
    return { kind: 'particular', fact, value, isLabelled: false, end }
  }
  return null
}

const ORDINAL = /(?:[一二三四五六七八九十]|\d{1,2})(?=\s*[：:（(])/y
const ROLE_NOTE = /[ \u3000]*[（(][^（()）\n]{1,24}[）)]/y
/** Tells nothing of the person: （手印）, （以下简称甲方）. */
const NAME_NOTE = /[ \u3000]*[（(](?![^（()）]*(?:\d{5}|电话|手机|身份证|[男女]))[^（()）\n]{0,40}[）)]/y
/** Between two people, and in 张三的电话. */
const AND = new RegExp(`${BLANK}*[与和及、]${BLANK}*|的(?=${ANY_LABEL})`, 'y')

/** 原告：张三, 被告李四, 张三. */
function readPerson(paper: Paper, at: number): Read | null {
  const { text, role } = paper
  const word = match(role, text, at)
  if (word === '') return readAlone(paper, at)
  let end = at + word.length
  const ordinal = match(ORDINAL, text, end)
  const note = match(ROLE_NOTE, text, end + ordinal.length)
  end += ordinal.length + note.length
  // 受托人：一、张三　二、李四
  const link = match(/[ \t\u3000]*[：:]?[ \t\u3000]*(?:[一1][、.．])?/y, text, end)
  const start = end + link.length
  const said = word.replace(/\s/g, '')
  const roles = readPartyRoles((ROLE_VERBS.get(said) ?? said) + ordinal + note)
  const name = readName(paper, start) || (link === '' ? '' : readUnknownName(text, start, word))
  if (name !== '') return { kind: 'person', roles, name: plainName(name), end: skipNote(text, start + name.length) }
  // 原告用… tells a story, and 原告：138… is an answer. 原告 alone heads what follows.
  const isHeading = /^\s*(?:\n|$)/.test(text.slice(start, start + 9)) || note !== ''
  return isHeading ? { kind: 'person', roles, name: '', end: start } : null
}

function readUnknownName(text: string, at: number, role: string): string {
  // 王律  海堤律师事务所: what stands apart is another cell.
  const [cell = ''] = text.slice(at, at + 60).split(/[ \u3000]{2,}|[\t\n]/)
  const [first] = readNamesBehind(cell.length > 1 ? cell : text.slice(at, at + 60), role.replace(/\s/g, ''))
  // 娜仁托娅 has no surname. In a record of a hearing stands 被告：同意.
  if (!first && /^[一-龥·]{2,12}$/.test(cell) && !isOrdinaryWord(cell)) return cell
  return first ? match(sticky(spaced(first.value)), text, at) : ''
}

function skipNote(text: string, end: number): number {
  const behind = end + match(NAME_NOTE, text, end).length
  return behind + match(AND, text, behind).length
}

const NAME_END = new RegExp(`^(?:$|[^一-龥：:]|[与和及]|的?${BLANK}*(?:${ANY_LABEL}))`)

/** Whoever speaks is no owner of what he says: 张三：… */
function readAlone(paper: Paper, at: number): Read | null {
  const name = readName(paper, at)
  const end = at + name.length
  const isWhole = name !== '' && NAME_END.test(paper.text.slice(end, end + 20))
  return isWhole ? { kind: 'person', name: plainName(name), roles: [], end: skipNote(paper.text, end) } : null
}

function readOther({ text }: Paper, at: number): Read {
  const words = match(/[^\s，,、。；;：:（()）]+(?:[（(][一-龥]{1,8}[）)])?/y, text, at) || text.charAt(at)
  return { kind: 'other', words, end: at + words.length }
}
