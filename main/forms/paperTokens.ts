// A paper cut into what it says of people: who is named, and the particulars that follow, each in its normal form. All else
// counts only as a break between them.

import type { ExtractedValue } from '../../shared/documents/extraction'
import { readNamesBehind } from '../privacy/labelledNames'
import { longestFirst } from '../privacy/partyLabels'
import { PERSON_ROLE_WORDS, SURNAMES } from '../privacy/partyWords'
import {
  ANY_LABEL,
  BEGINS_LABEL,
  BLANK,
  KIN,
  LABEL,
  LABELS,
  type LabelledFact,
  match,
  NOTE,
  type Numbers,
  OWNER_NOTE,
  type Particular,
  readValue,
  spaced,
  sticky,
} from './paperValues'
import { ORDINAL, type PartyRole, readPartyRoles } from './partyRoles'

/** The name is empty where only the role is told, and the roles are missing where only the name is. */
export type Named = { name: string; roles: PartyRole[] }

/** What stands at one place of the paper, up to `end`. */
type Read = { end: number } & (
  | ({ kind: 'person' } & Named)
  /** `isLabelled`: the paper says what the value is. */
  | { kind: 'particular'; fact: Particular; value: string; isLabelled: boolean }
  /** A particular for which no form asks, or an empty one. */
  | { kind: 'nothing' }
  | { kind: 'other'; words: string }
)
export type Token = Read & { start: number; isLineStart: boolean }

/** `names` are known to be names, and `roles` are those of the form. */
export function readTokens(
  text: string,
  extracted: ExtractedValue[],
  { names, roles }: { names: string[]; roles: string[] },
): Token[] {
  const name = longestFirst(names.map(withoutOrdinal)).map(spaced).join('|') || '(?!)'
  const paper: Paper = {
    text,
    // Some identity numbers pass for credit codes too.
    numbers: new Map(extracted.toReversed().map((fact) => [fact.sourceOffset, fact])),
    name: sticky(name),
    ordinal: sticky(`${BLANK}*(?:${ORDINAL})(?=\\s*[：:（(兼暨]|${BLANK}|${name})`),
    role: sticky(
      `(?:第(?:${ORDINAL})|共同|追加)?(?:${longestFirst([
        ...PERSON_ROLE_WORDS,
        ...OTHER_ROLES,
        ...ROLE_VERBS.keys(),
        ...roles,
      ])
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

type Paper = { text: string; numbers: Numbers; name: RegExp; ordinal: RegExp; role: RegExp }

/** In 被告A李四 the rules for names find A李四. 丁一鸣 is somebody. */
function withoutOrdinal(name: string): string {
  const rest = name.replace(new RegExp(`^(?:${ORDINAL})(?=[一-龥]{2,4}$)`), '')
  return SURNAMES.has(rest.charAt(0)) && !SURNAMES.has(name.charAt(0)) ? rest : name
}

/** A list's numbers count as marks: 1. 原告, （二）被告. */
const SEPARATORS =
  /(?:[\s，,、。；;：:|/（）()【】[\]“”"□☑√]|(?<=\n\s*|^\s*)(?:\d{1,2}|[一二三四五六七八九十]{1,3})[.．、](?!\d))*/y
/** 今借到张三人民币… */
const ROLE_VERBS = new Map(['今借到', '兹借到', '现借到', '今向', '兹向'].map((words) => [words, '出借人']))
/** Beyond those that mark names in all texts. */
const OTHER_ROLES = [
  '委托单位 受委托人 受托方 被委托人 法定代理人 指定代理人 法定监护人 监护人 担保人 担保方 出借方 借款方 供方 需方 用人单位 紧急联系人 被传唤人',
  '原审原告 原审被告 原审第三人 一审原告 一审被告 一审第三人',
  '审判员 审判长 书记员 仲裁员 答辩人 被答辩人 被执行人 具状人 经营者 车主 驾驶人 收款人 付款人 持证人',
].flatMap((words) => words.split(' '))

/** 住所地：上海市…: the value stands right behind its label, or in the next cell. */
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
  const isApart = hasColon || isCell || /\s$/.test(label)
  if (fact === 'line' && (isApart || /\d/.test(text.charAt(end)))) {
    return { kind: 'nothing', end: at + match(/.*/y, text, at).length }
  }
  // Numbers need no mark before them, and nor does 住. Words below a colon are another's.
  const isNumber = NUMBERS.includes(fact)
  const isHead = fact === 'head' && readHead(text, start).isWhole
  const isOwn = isNumber || ((isApart || isHead || PLACES.includes(fact)) && !(isCell && hasColon))
  const read = isOwn ? readLabelledValue(paper, fact, start) : null
  if (read) return read
  // 电话录音 is no label, but 电话：无 is one, and so are 执业证号1640… and 住上海市.
  const rest = match(/[^\s，,。；;]*/y, text, end)
  const isPlace = fact === 'address' && /^[一-龥]{1,10}[省市区县州]$/.test(rest)
  if (!isApart && !isPlace && !/^[\dA-Z]{5}/.test(rest)) return null
  return { kind: 'nothing', end: isCell ? end : end + rest.length }
}

const NUMBERS: LabelledFact[] = ['idCard', 'uscc', 'phone', 'birthday']
const PLACES: LabelledFact[] = ['address', 'residence']

function readLabelledValue(paper: Paper, fact: LabelledFact, at: number): Read | null {
  const { text, numbers } = paper
  if (fact === 'name') {
    const name = match(paper.name, text, at) || match(/[^\s，,。；;：:（(]{2,40}/y, text, at)
    return name ? { kind: 'person', name: plainName(name), roles: [], end: skipNote(text, at + name.length) } : null
  }
  const { value, length } = fact === 'head' ? readHead(text, at) : readValue(fact, text, at, numbers)
  if (value === '' || fact === 'nothing' || fact === 'line') return null
  return { kind: 'particular', fact, value, isLabelled: true, end: at + length }
}

/** As it stands in a form: 张　三 is 张三, and 海堤(苏州)公司 has wide brackets. John Smith keeps his blank. */
export function plainName(name: string): string {
  return name
    .replace(/(?<=[一-龥])\(|\((?=[一-龥])/g, '（')
    .replace(/\)(?=[一-龥])|(?<=[一-龥])\)/g, '）')
    .replace(/\s+/g, ' ')
    .replace(/ ?([⺀-鿿！-～]|^|$) ?/g, '$1')
}

const POST = new RegExp(
  `${BLANK}*[，,、（(]?${BLANK}*([一-龥]{0,8}(?:长|[董理]事|经理|主任|总裁|书记|合伙人|负责人|股东))(?![一-龥])[）)]?`,
  'y',
)

/** 周蕾，执行董事. `isWhole`: nothing tells more of him, as in 法人范立川签字. */
function readHead(text: string, at: number): { value: string; length: number; isWhole: boolean } {
  const name = readUnknownName(text, at, '法定代表人')
  POST.lastIndex = at + name.length
  const [said = '', post] = name ? (POST.exec(text) ?? []) : []
  const length = name.length + said.length
  const isWhole = name !== '' && !/^[一-龥]/.test(text.slice(at + length))
  return { value: [plainName(name), post].filter(Boolean).join('，'), length, isWhole }
}

/** A number that stands for itself. A day does so with 出生 behind it. */
function readNumber({ text, numbers }: Paper, at: number): Read | null {
  const fact = numbers.get(at)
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
  ['nothing', /\d{4}年(?:\d{1,2}月)?出?生(?![活产效])|\d{1,3}周?岁|中国公民|未婚|已婚|离异|丧偶|存续|在[业营]|开业/y],
  // 系死者之子 is no occupation.
  ['nothing', new RegExp(`[系是][^\\s，,。；;：:（()）]{0,24}(?:${KIN})(?![一-龥])`, 'y')],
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

/** （反诉原告）, and 暨保证人 before a colon. */
const ROLE_NOTE = /[ \u3000]*(?:[（(][^（()）\n]{1,24}[）)]|[兼暨][一-龥]{2,16}(?=[：:]))/y
/** Tells nothing of the person: （手印）, （以下简称甲方）, （死者之女）, （法定代理人：陆建平，电话…）. */
const NAME_NOTE =
  /[ \u3000]*[（(](?:(?:[法指]定代理人|(?:法定)?监护人)[^（()）\n]*|(?![^（()）]*(?:\d{5}|电话|手机|身份证|(?<![一-龥])[男女](?![方儿])))[^（()）\n]{0,40})[）)]/y
/** Between two people, and in 张三的电话. */
const AND = new RegExp(`${BLANK}*[与和及、]${BLANK}*|的(?=${ANY_LABEL})`, 'y')

/** 青溪村村民委员会 and 青溪县水利局 have no name to hide, so no rule for names knows them: what is told of them tells them. */
const PUBLIC_BODY = new RegExp(
  `[一-龥（）()]{3,39}[一-龥](?=${NOTE}[，,；;\\s]+(?:住所|地址[：:]|统一社会信用代码|法定代表人|(?:主要)?负责人)|(?<=[局府会处])${NOTE}\\s*(?:\\n|$))`,
  'y',
)

/** 原告：张三, 被告李四, 张三. */
function readPerson(paper: Paper, at: number): Read | null {
  const { text, role } = paper
  const word = match(role, text, at)
  if (word === '') return readAlone(paper, at)
  let end = at + word.length
  const ordinal = match(paper.ordinal, text, end)
  const note = match(ROLE_NOTE, text, end + ordinal.length)
  end += ordinal.length + note.length
  // 受托人：一、张三　二、李四
  const link = match(/[ \t\u3000]*[：:】]?[ \t\u3000]*(?:[一1][、.．])?/y, text, end)
  // 被告：（承租人）李四
  const lead = link === '' ? '' : match(ROLE_NOTE, text, end + link.length)
  const start = end + link.length + lead.length
  const said = word.replace(/\s/g, '')
  const roles = readPartyRoles((ROLE_VERBS.get(said) ?? said) + ordinal + note + lead)
  const known = match(paper.name, text, start)
  // 江苏 is no party in 江苏徐州市七里沟街道办事处.
  const isWhole = known !== '' && NAME_END.test(text.slice(start + known.length, start + known.length + 20))
  const unknown =
    isWhole || link === '' ? '' : (known ? '' : readUnknownName(text, start, word)) || match(PUBLIC_BODY, text, start)
  const name = unknown || known
  if (name !== '') {
    const behind = start + name.length
    const [, letter] = /^[ \u3000]*[（(][^（()）]*称[“"]?([甲乙丙丁]方)/.exec(text.slice(behind, behind + 30)) ?? []
    const called = letter ? readPartyRoles(letter) : []
    return { kind: 'person', roles: [...roles, ...called], name: plainName(name), end: skipNote(text, behind) }
  }
  // 原告用… tells a story, and 原告：138… is an answer. 原告 alone heads what follows.
  const isListed = /^[甲乙丙丁]方/.test(said) && BEGINS_LABEL.test(text.slice(start, start + 20))
  const isHeading = /^\s*(?:\n|$)/.test(text.slice(start, start + 9)) || note !== '' || isListed
  return isHeading ? { kind: 'person', roles, name: '', end: start } : null
}

function readUnknownName(text: string, at: number, role: string): string {
  // 王律  海堤律师事务所: what stands apart is another cell.
  const [cell = ''] = text.slice(at, at + 60).split(/[ \u3000]{2,}|[\t\n]/)
  const [first] = readNamesBehind(cell.length > 1 ? cell : text.slice(at, at + 60), role.replace(/\s/g, ''))
  // 受托人：娜仁托娅 has no surname. In a record of a hearing stands 被告：不同意.
  if (!first && /委托|受托/.test(role) && /^[一-龥·]{2,12}$/.test(cell)) return cell
  return first ? match(sticky(spaced(first.value)), text, at) : ''
}

function skipNote(text: string, end: number): number {
  const behind = end + match(NAME_NOTE, text, end).length
  return behind + match(AND, text, behind).length
}

const NAME_END = new RegExp(`^(?:$|[^一-龥：:]|[与和及]|的?${BLANK}*(?:${ANY_LABEL}))`)

/** What somebody is stands right before his name. */
const MAX_TITLE_CHARS = 4

/** Whoever speaks is no owner of what he says: 张三：… */
function readAlone(paper: Paper, at: number): Read | null {
  // 本人张三，电话…, 老板李四，电话…
  for (let start = at; start <= at + MAX_TITLE_CHARS; start++) {
    const name = match(paper.name, paper.text, start)
    const end = start + name.length
    if (name !== '' && NAME_END.test(paper.text.slice(end, end + 20))) {
      return { kind: 'person', name: plainName(name), roles: [], end: skipNote(paper.text, end) }
    }
    if (!/[一-龥]/.test(paper.text.charAt(start))) return null
  }
  return null
}

/** With its colon: 财务：王丽. */
function readOther({ text }: Paper, at: number): Read {
  const words = match(/[^\s，,、。；;：:（()）]+(?:[（(][一-龥]{1,8}[）)])?[：:]?/y, text, at) || text.charAt(at)
  return { kind: 'other', words, end: at + words.length }
}
