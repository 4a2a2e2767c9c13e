// A model cites other cases: 公报案例“王某诉甲公司”. Their parties have the pseudonyms of judgments too, which nobody was given here, and
// get no name back. Where it is unclear they get none either: a pseudonym too many is a nuisance, the client's name in somebody else's
// case a falsehood.

import type { MaskState } from './masking'
import { COMPANY_ORDINALS } from './partyWords'

export function isOtherCase(token: string, before: string, behind: string, state: MaskState): boolean {
  return isBareLetter(token, before, state) || isToldOf(token, before, behind, state)
}

/** After a party of another case all are its parties, to the end of the paragraph or until the model comes back to 本案. */
function isToldOf(token: string, before: string, behind: string, state: MaskState): boolean {
  if (COMPARED.test(behind)) return false
  const next = token + behind.slice(0, REACH_BEHIND)
  const text = before + next
  const start = findStart(text, before.length, SENTENCE_END)
  const sentence = before.slice(start)
  if (isInStory(sentence, next, state)) return true
  if (isInTitle(token, sentence, behind, state)) return true
  const paragraph = findStart(text, before.length, PARAGRAPH_END)
  const earlier = [...before.slice(0, start).matchAll(PARTY)]
  const last = earlier.findLast(({ index, 0: name }) => index >= paragraph && state.byToken.has(name))
  if (!last) return false
  return isToldOf(last[0], before.slice(0, last.index), text.slice(last.index + last[0].length), state)
}

/** Where the part of `text` begins that `position` is in. */
function findStart(text: string, position: number, partEnd: RegExp): number {
  const ends = Array.from(text.matchAll(partEnd), ({ index, 0: end }) => index + end.length)
  return ends.findLast((end) => end <= position) ?? 0
}

function isInStory(sentence: string, next: string, state: MaskState): boolean {
  if (STORY.test(sentence) || EXAMPLE.test(sentence + next)) return true
  return [...sentence.matchAll(CITED)].some(([source]) => isElsewhere(source, state))
}

function isInTitle(token: string, sentence: string, behind: string, state: MaskState): boolean {
  const text = sentence + token + behind.slice(0, TITLE_REACH)
  return [...text.matchAll(TITLE)].some(({ index, 0: title }) => {
    const end = index + title.length
    const parties = title.match(PARTY) ?? []
    if (index > sentence.length || !parties.some((name) => token.endsWith(name))) return false
    // In 原告王某诉甲公司 and 王某诉甲公司买卖合同纠纷一案 the model shortens 王某甲.
    const isShort = text.slice(0, index).endsWith('原告') || OWN_MATTER.test(text.slice(end))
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

/** Some courts write （2024）浙 0106 民初 123 号, and people 2024浙0106民初123号. But 法释〔2020〕17号 is law, and （2024）律函字第12号 a letter. */
const NUMBER =
  '(?:[（(〔\\[]\\s?\\d{4}\\s?[）)〕\\]]\\s?(?!\\d|[^号]{0,12}[函律])[\\u4e00-\\u9fa5\\d\\s]{2,20}?号|' +
  '(?<!\\d)\\d{4}[\\u4e00-\\u9fa5]{1,4}\\d{0,4}[民刑行执破][\\u4e00-\\u9fa5]{1,2}\\d+号)'
const CASE_NUMBER = new RegExp(NUMBER, 'g')

const LETTER = `[${COMPANY_ORDINALS.join('')}]`
/** Not 自己和乙公司. */
const BARE_LETTER = new RegExp(`^(.*[甲乙丙](?:[、和与及]${LETTER})*)[、和与及]?$`, 's')
const PSEUDONYM = `(?:[\\u4e00-\\u9fa5]${LETTER}{0,2}某{1,2}${LETTER}?(?!${LETTER}?公司)|(?:${LETTER}{0,2}某?${LETTER}|某|[A-Z])公司)`
const PARTY = new RegExp(PSEUDONYM, 'g')
const PARTIES = `${PSEUDONYM}(?:、${PSEUDONYM})*`
const SUES = '(?:等[^，。；]{0,4})?(?<![起上应反胜败])诉(?![称请求讼至])'
const MATTER = '[^，。；\\n]{0,40}(?:纠纷|争议)[^，。；\\n]{0,3}案'
const TITLE = new RegExp(`${PARTIES}(?:${SUES}|[与和](?=${PSEUDONYM}${MATTER}))${PARTIES}`, 'g')
const OWN_MATTER = /^[^，。；\n]{0,40}一案/
/** The length of a title with its source. */
export const TITLE_REACH = 60
/** What all other rules read behind a name. */
export const REACH_BEHIND = 16
/** What stands behind a name that may begin a title. */
export const OPEN_TITLE = new RegExp(`^(?:、${PSEUDONYM})*(?:${SUES}|[与和])[^。；\\n]*(?:案[”*]*\\n[^。；\\n]*)?$`)

const COLLECTION = '(?:公报|案例库?|入库|类案|判例)'
const CITED_NUMBER = `${NUMBER}(?:[民刑行][事政])?(?:判决|裁定)?书?案?`
const SOURCE = `(?:${COLLECTION}[案例第之批号年期\\d一二三四五六七八九十 -]*|${CITED_NUMBER})`
const SOURCE_BEFORE = new RegExp(`${SOURCE}[：:\\s“"「《（(]*$`)
/** ”案（公报2015年第3期） and 案，（2020）浙01民终45号, which may have a line of its own. */
const SOURCE_BEHIND = new RegExp(
  `^[^，。；（(\\n]{0,40}(?:(?:[（(〔\\[]|[，,](?=[载见刊]))(?:[载见刊][载登]?于?)?《?(?:最高(?:人民法院|法))?[^，。；\\n]{0,4}${COLLECTION}|` +
    `案[”"」》*]*[，,（(]?[\\s•-]*(?:案号[：:为]?)?${NUMBER})`,
)

/** In a certain one: 类案中，甲公司 may well be the client, and so may who stands behind 参照指导案例24号， or “…诉…案”，. */
const CITED = new RegExp(
  `(?:${CITED_NUMBER}|${COLLECTION}[^，。；：:\\n]{0,8}号)[^，。；：:“”（(\\n]{0,8}?(?:[中里](?!的)|认为|指出|认定|判令|[载写查]明)|` +
    `(?:公报|案例)[中里](?!的)|${SOURCE}[*”）)]*(?:[：:】]|\\s*\\n|[“"「《（(][^”"」》）)]*$)|` +
    `(?<!(?:照|考|据|依|按|引|合|与|和|同于|似|交)[^，。；\\n]{0,12})${CITED_NUMBER}[*”）)]*\\s*(?:为例)?[，,|]`,
  'g',
)
/** 在某案中，甲公司 and 曾有一起案件，甲公司 */
const STORY = new RegExp(
  '(?:^|[在据，,：:\\s])某(?:个?案|[^，。；\\n某个些]{0,8}法院)|' +
    '(?:(?:^|[，,：:\\s]|法院)在另?|曾有过?|有过|年的|审理的)一[起个宗件份][^，。；\\n]{0,16}(?:案件?|纠纷|诉讼|判决)[中里，,]|' +
    '[有过]一?[个则起][^，。；\\n]{0,8}案[例子件][，,]|(?<!没)有[^，。；：:\\n]{0,6}[判案]例[^，。；：:\\n]{0,8}[：:]|' +
    '[判审]过[^，。；：:\\n]{0,4}类似|第\\d+期[刊登载]+的',
)
/** 例如，甲公司向乙公司购买设备, but not 例如，甲公司可以要求乙公司付款 and 例如，甲公司与乙公司的聊天记录. */
const EXAMPLE = new RegExp(
  `(?:[例比譬]如说?|举个?例子?(?:来说)?|打个比方)[，,：:]${PSEUDONYM}(?![可应需能须]|有权|[于在]?\\d)[^，。；\\n]{1,8}?${PSEUDONYM}(?!(?:之间)?的)`,
)
/** The client is like the party of another case, or makes use of it. */
const LIKENESS = '(?:这样|这类|这种|之类|的(?:情况|情形|处境)|(?:也|就|完全)?可以?(?:援引|引用|参照|参考|借鉴|据此))'
const COMPARED = new RegExp(`^${LIKENESS}`)

const OWN_CASE = `(?<!(?:认为|指出)[，,：:“"]?)(?<!基)本案|我方|[你您]|建议|${PSEUDONYM}${LIKENESS}`
const COURT = '(?:最高|终审|[一二再]审|[该此])?(?:人民)?(?:法院|院)(?:经审|最终|认|判|支持|驳回|没有|未)'
/** What begins so goes on about the same case; in a list that is the next title too. */
const GOES_ON = `(?![\\s>*•-]*(?:[该此]案|(?:基本)?案情|争议焦点|(?:裁判|判决)(?:要旨|要点|理由|结果|观点)|${COURT}))`
const NEXT_TITLE = `(?!\\s*(?:\\d+[.、)）]|[*•-])[\\s*“"]*[^，。；：\\n]{2,20}${SUES})`
/** A source may have a line of its own above its case. */
const LINE_END = `(?<!${SOURCE}[*”）)]*\\s*)\\n${GOES_ON}${NEXT_TITLE}`
const PARAGRAPH_END = new RegExp(`${LINE_END}|${OWN_CASE}`, 'g')
const SENTENCE_END = new RegExp(`[。！？](?!\\s*\\n)${GOES_ON}|${LINE_END}|${OWN_CASE}`, 'g')
