// The particulars of people as papers list them: each behind its label, 住所地：上海市…, 性别　女, 身份证号110….

import type { ExtractedValue } from '../../shared/documents/extraction'
import { FACTS } from '../../shared/documents/facts'
import type { PartyFact } from '../../shared/forms/asked'
import { escapeForPattern } from '../privacy/anyWord'

export type Particular = Exclude<PartyFact, 'name'> | 'post' | 'firm'

export const BLANK = '[ \\u3000\\u00a0]'

/** Print sets words of two characters as wide as longer ones: 住    所, 张　三. */
export function spaced(word: string): string {
  return Array.from(word, escapeForPattern).join(`${BLANK}{0,6}`)
}

export function sticky(source: string): RegExp {
  return new RegExp(source, 'y')
}

/** What stands at this place. The pattern is sticky. */
export function match(pattern: RegExp, text: string, at: number): string {
  pattern.lastIndex = at
  return pattern.exec(text)?.[0] ?? ''
}

/** `nothing` is asked for by no form, and `line` neither, up to the line's end. */
export type LabelledFact = Particular | 'name' | 'nothing' | 'line'

/** Where the words of one label begin another, the longer one goes first. */
export const LABELS: [LabelledFact, string][] = (
  [
    ['address', '身份证(?:上的?)?(?:住址|地址)'],
    ['nothing', '(?:(?:香港|澳门|港澳|台湾)[一-龥]{0,9}[行份]证|通行证|台胞证|(?:[一-龥]国)?护照)(?:号码?)?'],
    ['idCard', `${FACTS.idCard.label}|身份证`],
    ['uscc', `${FACTS.uscc.label}|统一信用代码|(?:纳税人识别|税)号`],
    ['phone', '(?:联系|移动|手机|单位|办公|公司)?(?:电话|手机|座机|总机)(?:号码?)?|联系方式'],
    ['name', '姓名 名称 单位名称 企业名称'],
    ['gender', '性别'],
    ['ethnicGroup', '民族'],
    ['birthday', '出生日期 出生年月日 出生年月 出生时间 出生 生日 生于'],
    ['head', '法定代表人(?:(?:[/／、]|或者?)主要负责人|（主要负责人）)?(?:及职务)?|主要负责人|负责人|法人(?:代表)?'],
    ['residence', '(?:经常|现|实际)居住地(?:址)?|居住地址?'],
    ['residence', '(?:(?:目前|现在?|实际)(?:暂|租)?|暂|租)(?:居住|住|居(?![委民间]))(?:址|地)?'],
    [
      'address',
      '住所地 住所 住址 主要经营场所 经营场所 户籍所在地 户籍住址 户籍地址 户籍地 户籍在 户口所在地 户口地址 户口在 注册地址 登记地址 家庭地址 家庭住址 联系地址 通讯地址 通信地址 地址 居所地 居所 居住在 居住于 家住 常住 住',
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
    ['nothing', '执业证号码 执业证号 邮编 邮政编码 传真 电子邮箱 电子邮件 邮箱 微信号 微信 组织机构代码 送达地址'],
    ['nothing', '(?:银行|公司|对公|收款)?(?:账号|账户|帐号|卡号)|开户(?:银行|行)'],
  ] as [LabelledFact, string][]
).map(([fact, words]) => [fact, /[?(|]/.test(words) ? words : words.split(' ').map(spaced).join('|')])
export const NOTE = '(?:[（(][^（()）\\n]{0,24}[）)])?'
const LINK = `${BLANK}*(?:[为是]?[：:]${BLANK}*|[为是])?`
export const LABEL = sticky(`(?:${LABELS.map(([, words]) => `(${words})`).join('|')})${NOTE}(${LINK})`)
export const ANY_LABEL = LABELS.map(([, words]) => words).join('|')

export type Numbers = Map<number, ExtractedValue>
/** Empty where something else stands than such a value. */
type Value = { value: string; length: number }
const NO_VALUE: Value = { value: '', length: 0 }

/** Whose the value is, and the head of a company, are read with the names. */
export function readValue(fact: LabelledFact, text: string, at: number, numbers: Numbers): Value {
  switch (fact) {
    case 'idCard':
    case 'uscc':
    case 'phone':
    case 'birthday':
      return readNumber(fact, text, at, numbers)
    case 'gender':
      return readGender(text, at)
    case 'ethnicGroup': {
      const said = match(/[一-龥]{1,5}(?![一-龥\w])/y, text, at)
      return { value: said.replace(/(?<=.)族?$/, '族'), length: said.length }
    }
    case 'address':
    case 'residence':
      return readAddress(text, at)
    case 'post':
    case 'occupation':
    case 'employer': {
      const said = match(/[^\s，,。；;：:（()）/]{2,30}(?:[（(][一-龥]{1,8}[）)])?/y, text, at)
      return BEGINS_LABEL.test(said) ? NO_VALUE : { value: said, length: said.length }
    }
    default:
      return NO_VALUE
  }
}

export const BEGINS_LABEL = new RegExp(`^\\s*(?:${ANY_LABEL})`)
const LANDLINE = /0\d{2,3}[-－—–]?\d{7,8}(?!\d)/y
/** 138…（女儿） is hers. */
export const OWNER_NOTE = /\s?[（(][^（()）\d]+[）)]/y

function readNumber(fact: 'idCard' | 'uscc' | 'phone' | 'birthday', text: string, at: number, numbers: Numbers): Value {
  const number = numbers.get(at)
  const isRight = number?.field === (fact === 'birthday' ? 'date' : fact)
  const said = isRight ? (number?.sourceText ?? '') : fact === 'phone' ? match(LANDLINE, text, at) : ''
  if (fact === 'phone' && match(OWNER_NOTE, text, at + said.length) !== '') return NO_VALUE
  return { value: isRight ? (number?.value ?? '') : said.replace(/[－—–]/, '-'), length: said.length }
}

/** 男, 女性, 男□ 女☑ */
function readGender(text: string, at: number): Value {
  const [, ticked = ''] = /^[男女]□?\s*([男女])☑/.exec(text.slice(at, at + 9)) ?? []
  const [said = ''] = /^[男女](?=☑|性|[^一-龥□]|$)/.exec(text.slice(at, at + 2)) ?? []
  return { value: ticked || said, length: match(/[男女][性☑□]?(?:\s*[男女][☑□])?/y, text, at).length }
}

const ADDRESS_END = new RegExp(`[\\n\\t，,。；;]|${BLANK}{2,}|${BLANK}(?=${ANY_LABEL})|[（(](?=以下|下称|简称)`, 'g')
const IS_ADDRESS = /^(?=.*[省市区县州盟旗镇乡村路街道巷弄]).{5,}/

function readAddress(text: string, at: number): Value {
  // Resolved where the person before is known.
  if (text.startsWith(SAME_ADDRESS, at)) return { value: SAME_ADDRESS, length: SAME_ADDRESS.length }
  // 住在上海市…, but 于都县 is a place.
  const joint = match(/在|于(?![都洪田])/y, text, at).length
  ADDRESS_END.lastIndex = at
  const end = ADDRESS_END.exec(text)?.index ?? text.length
  const rest = text.charAt(end) === '\n' ? readRestOfAddress(text, at, end) : ''
  const value = (text.slice(at + joint, end) + rest).replace(/\s/g, '').replace(/[（(][^（()）]*[^（()）\d][）)]$/, '')
  return IS_ADDRESS.test(value) ? { value, length: end - at + rest.length } : NO_VALUE
}

export const SAME_ADDRESS = '同上'

/** What somebody is to another. */
export const KIN =
  '[养继]?(?:父母|[父母]亲?)|外?祖(?:父母|[父母])|爷爷|奶奶|外公|外婆|姥姥|姥爷|丈夫|妻子|配偶|[夫妻]|[养继]?[子女]|儿子|女儿|哥哥?|兄长?|姐姐?|弟弟?|妹妹?|叔叔?|伯父|姑姑|舅舅?'

/** An address ends with its number: without one, an identity card goes on in the next line. */
function readRestOfAddress(text: string, at: number, end: number): string {
  const [rest = ''] = /^\n[^\n：:，,。]{2,40}[号室户组\d](?=\s*(?:\n|$))/.exec(text.slice(end, end + 60)) ?? []
  const isWhole = /[号室户组屯\d]\s*$/.test(text.slice(at, end))
  return isWhole || BEGINS_LABEL.test(rest) ? '' : rest
}
