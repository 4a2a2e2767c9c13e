// A model cites other cases: 公报案例“王某诉甲公司”. Their parties have the pseudonyms of judgments too, which nobody was given here, and
// get no name back.

import type { MaskState } from './masking'
import { COMPANY_ORDINALS } from './partyWords'

/** Whom a case's title names is meant to the end of the sentence, and in the next about 该案: in 王某诉甲公司案中，甲公司败诉. */
export function isOtherCase(token: string, before: string, behind: string, state: MaskState): boolean {
  if (isBareLetter(token, before, state)) return true
  const sentence = before.split(SENTENCE_END).at(-1) ?? ''
  if (sentence.match(IN_CASE)?.some((source) => isElsewhere(source, state))) return true
  const text = sentence + token + behind.slice(0, TITLE_REACH)
  return [...text.matchAll(TITLE)].some(({ index, 0: title }) => {
    const end = index + title.length
    const parties = title.match(PARTY) ?? []
    if (index > sentence.length || !parties.some((name) => token.endsWith(name))) return false
    // Later on, and in 王某诉甲公司买卖合同纠纷一案, 王某 may be how the model shortens 王某甲.
    const isShort = end <= sentence.length || OWN_MATTER.test(text.slice(end))
    const isOurs = (name: string) =>
      hasToken(state, (known) => known.endsWith(name) || (isShort && known.startsWith(name)))
    const [source] = SOURCE_BEFORE.exec(text.slice(0, index)) ?? SOURCE_BEHIND.exec(text.slice(end)) ?? []
    return !parties.every(isOurs) || (source !== undefined && isElsewhere(source, state))
  })
}

/** 甲、乙公司 are any two, but 李某甲、乙公司 are not. */
function isBareLetter(token: string, before: string, state: MaskState): boolean {
  const [, named] = BARE_LETTER.exec(before) ?? []
  return named !== undefined && token.endsWith('公司') && !hasToken(state, (known) => named.endsWith(known))
}

/** The request's own case has a number too. */
function isElsewhere(source: string, { caseNumbers }: MaskState): boolean {
  return listCaseNumbers(source).every((number) => !caseNumbers.has(number))
}

function hasToken({ byToken }: MaskState, isMeant: (token: string) => boolean): boolean {
  return [...byToken.keys()].some(isMeant)
}

/** The same in all brackets: 2021沪01民终123号. */
export function listCaseNumbers(text: string): string[] {
  return (text.match(CASE_NUMBER) ?? []).map((number) => number.replace(/[^\p{L}\d]/gu, ''))
}

/** Some courts write （2024）浙 0106 民初 123 号, and people 2024浙0106民初123号. */
const NUMBER =
  '(?:[（(〔\\[]\\s?\\d{4}\\s?[）)〕\\]][\\u4e00-\\u9fa5\\d\\s]{2,20}?号|' +
  '(?<!\\d)\\d{4}[\\u4e00-\\u9fa5]{1,4}\\d{0,4}[民刑行执破][\\u4e00-\\u9fa5]{1,2}\\d+号)'
const CASE_NUMBER = new RegExp(NUMBER, 'g')

const LETTER = `[${COMPANY_ORDINALS.join('')}]`
/** Not 自己和乙公司. */
const BARE_LETTER = new RegExp(`^(.*[甲乙丙](?:[、和与及]${LETTER})*)[、和与及]?$`, 's')
const PSEUDONYM = `(?:[\\u4e00-\\u9fa5]${LETTER}{0,2}某{1,2}${LETTER}?(?!公司)|(?:${LETTER}{0,2}某?${LETTER}|某|[A-Z])公司)`
const PARTY = new RegExp(PSEUDONYM, 'g')
const PARTIES = `${PSEUDONYM}(?:、${PSEUDONYM})*`
const SUES = '(?:等[^，。；]{0,4})?诉(?![称请求讼至])'
const MATTER = '[^，。；\\n]{0,40}(?:纠纷|争议)[^，。；\\n]{0,3}案'
const TITLE = new RegExp(`${PARTIES}(?:${SUES}|[与和](?=${PSEUDONYM}${MATTER}))${PARTIES}`, 'g')
const OWN_MATTER = /^[^，。；\n]{0,40}一案/
/** The length of a title with its source. */
export const TITLE_REACH = 60
/** What stands behind a name that may begin a title. */
export const OPEN_TITLE = new RegExp(`^(?:、${PSEUDONYM})*(?:${SUES}|[与和])[^。；\\n]*$`)

const COLLECTION = '(?:公报|(?:指导|典型|参考)性?案例|案例库|入库|类案|判例)'
const SOURCE = `(?:${COLLECTION}[案例第之批号\\d一二三四五六七八九十 ]*|${NUMBER}(?:[民刑行][事政])?(?:判决|裁定)?书?案?)`
const SOURCE_BEFORE = new RegExp(`${SOURCE}[：:\\s“"「《（(]*$`)
/** ”案（公报2015年第3期） and 案，（2020）浙01民终45号 */
const SOURCE_BEHIND = new RegExp(
  `^[^，。；（(\\n]{0,40}(?:[，,（(〔\\[](?:[载见刊][载登]?于?)?《?(?:最高(?:人民法院|法))?${COLLECTION}|` +
    `案[”"」》]?[，,（(]?(?:案号[：:为]?)?${NUMBER})`,
)
/** In a certain one: 类案中，甲公司 may well be the client. */
const IN_CASE = new RegExp(`${SOURCE}(?<=号[^号]{0,5})中[，,]`, 'g')
const SENTENCE_END = /[。！？\n](?!\s*[该此]案)|本案/
