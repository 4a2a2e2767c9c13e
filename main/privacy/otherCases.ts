// A model cites other cases: 公报案例“王某诉甲公司”. Their parties have the pseudonyms of judgments too, which nobody was given here, and
// get no name back. Where it is unclear they get none either: a pseudonym too many is a nuisance, the client's name in somebody else's
// case a falsehood.

import { anyWord } from './anyWord'
import { findLettered } from './englishPseudonyms'
import type { MaskState } from './masking'
import { COMPANY_ORDINALS } from './partyWords'
import { callsFirm } from './pseudonyms'

export type CaseReader = {
  /** Whether the pseudonym between the two texts stands for a party of another case. */
  isOther: (token: string, before: string, behind: string) => boolean
  /** Whether more than `behind` is needed to tell. */
  decidesLater: (behind: string) => boolean
}

export function createCaseReader({ byToken, caseNumbers }: MaskState): CaseReader {
  const tokens = [...byToken.keys()]
  const firms = anyWord(tokens.filter(callsFirm))
  /** 甲医院 reads 甲__, which all rules take for a company. */
  const read = (text: string) => text.replace(firms, (token) => token.replace(NO_LETTER, '_'))
  const names = new Set(tokens.map(read))
  const hasName = (isMeant: (name: string) => boolean) => [...names].some(isMeant)

  /** After a party of another case all are its parties, to the end of the paragraph or until the model comes back to 本案. */
  function isToldOf(token: string, before: string, behind: string): boolean {
    if (COMPARED.test(behind)) return false
    const next = token + behind.slice(0, REACH_BEHIND)
    const text = before + next
    const start = findStart(text, before.length, SENTENCE_END)
    const sentence = before.slice(start)
    if (isInStory(sentence, next) || isInTitle(token, sentence, behind)) return true
    const paragraph = findStart(text, before.length, PARAGRAPH_END)
    const earlier = [...before.slice(0, start).matchAll(PARTY)]
    const last = earlier.findLast(({ index, 0: name }) => index >= paragraph && names.has(name))
    if (!last) return false
    return isToldOf(last[0], before.slice(0, last.index), text.slice(last.index + last[0].length))
  }

  function isInStory(sentence: string, next: string): boolean {
    // 甲公司可以解除，例如甲公司与乙公司签约后…: the first is the client.
    if (STORY.test(sentence) || (EXAMPLE.exec(sentence + next)?.index ?? Infinity) < sentence.length) return true
    return [...sentence.matchAll(CITED)].some(([source]) => isElsewhere(source))
  }

  function isInTitle(token: string, sentence: string, behind: string): boolean {
    const text = sentence + token + behind.slice(0, TITLE_REACH)
    return [...text.matchAll(TITLE)].some(({ index, 0: title }) => {
      const end = index + title.length
      const parties = title.match(PARTY) ?? []
      if (index > sentence.length || !parties.some((name) => token.endsWith(name))) return false
      // In 原告王某诉甲公司 and 王某诉甲公司买卖合同纠纷一案 the model shortens 王某甲.
      const isShort = text.slice(0, index).endsWith('原告') || OWN_MATTER.test(text.slice(end))
      const isOurs = (party: string) => hasName((name) => name.endsWith(party) || (isShort && name.startsWith(party)))
      const [source] =
        SOURCE_BEFORE.exec(text.slice(0, index)) ?? SOURCE_BEHIND.exec(text.slice(end, index + TITLE_REACH)) ?? []
      return !parties.every(isOurs) || (source !== undefined && isElsewhere(source))
    })
  }

  /** 甲、乙公司 are any two, but 李某甲、乙公司 are not. */
  function isBareLetter(token: string, before: string): boolean {
    const [, named] = BARE_LETTER.exec(before) ?? []
    return named !== undefined && /公司$|_/.test(token) && !hasName((name) => named.endsWith(name))
  }

  /** The request's own case has a number too. */
  const isElsewhere = (source: string) => listCaseNumbers(source).every((number) => !caseNumbers.has(number))

  return {
    isOther: (token, before, behind) => {
      const [name, past, rest] = [read(token), read(before), read(behind.slice(0, TITLE_REACH))]
      return isBareLetter(name, past) || isToldOf(name, past, rest)
    },
    decidesLater: (behind) => behind.length < (OPEN_TITLE.test(read(behind)) ? TITLE_REACH : REACH_BEHIND),
  }
}

/** Where the part of `text` begins that `position` is in. */
function findStart(text: string, position: number, partEnd: RegExp): number {
  const ends = Array.from(text.matchAll(partEnd), ({ index, 0: end }) => index + end.length)
  return ends.findLast((end) => end <= position) ?? 0
}

/** The same in all brackets: 2021沪01民终123号. Whoever is Company A in a text belongs to a case of its own too. */
export function listCaseNumbers(text: string): string[] {
  const numbers = (text.match(CASE_NUMBER) ?? []).map((number) => number.replace(/第|[^\p{L}\d]/gu, ''))
  return [...numbers, ...findLettered(text)]
}

/** Some courts write （2024）浙 0106 民初 123 号, and people 2024浙0106民初123号. But 法释〔2020〕17号 is law, and （2024）律函字第12号 a letter. */
const NUMBER =
  '(?:[（(〔\\[]\\s?\\d{4}\\s?[）)〕\\]]\\s?(?!\\d|[^号]{0,12}[函律])[\\u4e00-\\u9fa5\\d\\s]{1,20}?\\d\\s?号|' +
  '(?<!\\d)\\d{4}[\\u4e00-\\u9fa5]{1,4}\\d{0,4}[民刑行执破][\\u4e00-\\u9fa5]{1,2}\\d+号)'
const CASE_NUMBER = new RegExp(NUMBER, 'g')

const LETTER = `[${COMPANY_ORDINALS.join('')}]`
const NO_LETTER = new RegExp(`(?!${LETTER})[^]`, 'g')
/** Not 自己和乙公司. */
const BARE_LETTER = new RegExp(`^(.*[甲乙丙](?:[、和与及]${LETTER})*)[、和与及]?$`, 's')
const KIND = '(?:公司|_+(?!_))'
const PSEUDONYM = `(?:[\\u4e00-\\u9fa5]${LETTER}{0,2}某{1,2}${LETTER}?(?!${LETTER}?${KIND})|(?:${LETTER}{0,2}某?${LETTER}|某|[A-Z])${KIND})`
const PARTY = new RegExp(PSEUDONYM, 'g')
const PARTIES = `${PSEUDONYM}(?:、${PSEUDONYM})*`
const ROLE = '(?:被(?:告|上诉人|申请人|执行人))?'
const SUES = '(?:等[^，。；]{0,4})?(?<![起上应反胜败])诉(?![称请求讼至])'
/** What a title goes on with: 买卖合同纠纷案, 买卖合同纠纷二审民事判决书, or 买卖合同纠纷 beside its number. */
const MATTER = `[^，。；\\n]{0,40}(?:纠纷|争议)(?:[^，。；\\n]{0,8}[案书]|[^。；\\n]{0,24}?${NUMBER})`
/** Of a title with one party: 王某甲故意伤害案, but not 甲公司应当提交类案 and 甲公司报案. */
const MATTER_OF_ONE = '(?:(?![应需该此本这类可])[^，。；：（(\\n的]){0,14}(?<![立报备方结涉])案(?!例)'
const TITLE = new RegExp(
  `${PARTIES}(?:(?:${SUES}|[与和、](?=${ROLE}${PSEUDONYM}${MATTER}))${ROLE}${PARTIES}|(?=${MATTER_OF_ONE}))`,
  'g',
)
const OWN_MATTER = /^[^，。；\n]{0,40}一案/
/** The length of a title with its source. */
export const TITLE_REACH = 100
/** What all other rules read behind a name. */
const REACH_BEHIND = 16

const COLLECTION = '(?:公报|案例库?|入库|类案|判例|类似的?(?:判决|案[件子]))'
const CITED_NUMBER = `${NUMBER}(?:[民刑行][事政])?(?:判决|裁定)?书?(?:一?案)?`
const ISSUE = '》\\s*\\d{4}年第?\\d+期'
const PUBLISHED = `(?:公报|载于?《|(?:典型|指导|参考|十大)[^，。；\\n]{0,6}案|案例(?:库|编号)|入库|${ISSUE})`
const SOURCE = `(?:${COLLECTION}[案例第之批编号年期\\d一二三四五六七八九十 -]*|${CITED_NUMBER}|${ISSUE})`
/** 类似案例有, 指导案例24号：, 《人民司法》2020年第8期刊登的 and 北京三中院曾在 */
const SOURCE_BEFORE = new RegExp(`(?:${SOURCE}[^，。；\\n]{0,12}|类似[^，。；\\n]{2,4}[，,]|院曾经?在?)$`)
/** Who makes use of a source has a case of his own: 可以参照（2021）苏民终12号. */
const USE = '[，,][与和同]|[参依按比]照|[依根]据|[援引]用|[类似可]|建议'
/** A source may have a line of its own, and so may the court and whatever has a heading. */
const SOURCE_LINE = `[\\s>*•-]*(?:[^，。；：:\\n]{1,8}[：:】]|[^，。；：:\\n]{0,16}(?:${NUMBER}|${PUBLISHED}))`
/** What stands between a title and its source, such as the court or 参见. */
const TO_SOURCE = `(?:(?!${USE})[^。；\\n]|\\n(?=${SOURCE_LINE}))*?`
const SOURCE_BEHIND = new RegExp(
  `^(?:[^，。；（(\\n的]{0,40}?(?:[案书]|纠纷|争议)(?![的案])|(?=\\s*[|，,（(]))${TO_SOURCE}(?:${NUMBER}|${PUBLISHED})`,
)
/** What stands behind a name that may begin a title. */
const OPEN_TITLE = new RegExp(
  `^(?:、${PSEUDONYM})*(?:${SUES}|[与和、](?=[^，。；\\n]*(?:$|纠纷|争议))|${MATTER_OF_ONE})${TO_SOURCE}(?:\\n[\\s>*•-]*[^，。；：:\\n]{0,24})?$`,
)

/** Behind it the cases follow, one a line: ## 类案检索结果 */
const LIST_HEAD = `${SOURCE}(?:检索|结果|可?供?参考|如下)*[*”）)：:]*\\s*`
const FINDS = '(?:[中里](?!的)|认为|指出|认定|判令|[载写查]明)'
/** In a certain one: 类案中，甲公司 may well be the client, and so may who stands behind 参照指导案例24号， or “…诉…案”，. */
const CITED = new RegExp(
  `(?:${CITED_NUMBER}[^，。；：:“”（(\\n]{0,8}?|(?:公报|案例)(?:第?\\d+号)?)${FINDS}|` +
    `${SOURCE}[*”）)]*(?:[：:】]|[“"「《（(][^”"」》）)]*$)|${LIST_HEAD}\\n|${SOURCE}[^\\n]*?[该此]案(?:[中里]|[，,])|` +
    `(?<!(?:${USE}|[考与和合交于])[^，。；：:\\n]{0,12})(?:${CITED_NUMBER}|案例第?\\d+号)(?:的?案情[是为]?)?[*”）)]*\\s*(?:为例)?[，,：:|]`,
  'g',
)
/** 在某案中，甲公司 and 曾有一起案件，甲公司 */
const STORY = new RegExp(
  '(?:^|[在据，,：:\\s])某(?:个?案|[^，。；\\n某个些]{0,8}法院)|' +
    '(?:(?:^|[，,：:\\s]|法院)在另?|曾有过?|有过|年的|审理的)一[起个宗件份][^，。；\\n]{0,16}(?:案件?|纠纷|诉讼|判决)[中里，,]|' +
    '[有过]一?[个则起][^，。；\\n]{0,8}案[例子件][，,]|(?<!没)有[^，。；：:\\n]{0,6}(?:[判案]例|判决)[^，。；：:\\n]{0,8}[：:]|' +
    '(?<!没)有(?:判决|法院)认为|[判审]过[^，。；：:\\n]{0,4}类似|第\\d+期[刊登载]+的',
)
/** 与乙公司签订…, 把厂房租给乙公司: so an example begins, and 向乙公司付款 is about the case at hand. */
const DEAL = '[签订定约购买卖借租贷押托包揽让投供销雇聘运赠]'
const INVENTED =
  `${PSEUDONYM}(?:(?![可应需能须不未没无拒已仍]|有权|\\d)[^，。；\\n]){0,8}?` +
  `(?:${PSEUDONYM}(?!的)[^，。；\\n的]{0,3}${DEAL}(?!.?的)|(?:${DEAL}[给请]?|欠)${PSEUDONYM}(?!的))`
const ASIDE = '(?:[例比譬]如说?|比方说?|[假试]设|假[如定]|[试设]想|(?<![\\u4e00-\\u9fa5])设)'
/** Whatever stands behind it is invented. */
const SAMPLE =
  '(?:(?<!列)举(?:[一几]?个[^，。；：:\\n]{0,4})?例(?:子|来?说明?|如下)*|打个比方|(?<![\\u4e00-\\u9fa5\\d])(?:[示设]?例[一二三四五\\d]*|[试设]想)|想象一下|' +
  `假设一个[^，。；：:\\n]{2,6}|以(?:(?!${PSEUDONYM})[^，。；：:\\n]){2,12}为例)[*】）]*[，,：:\\s】]`
/** 例如甲公司向乙公司购买设备, but not 例如甲公司与乙公司的聊天记录 and 假设甲公司起诉乙公司. */
const EXAMPLE = new RegExp(
  `${SAMPLE}|${ASIDE}[*）]*[，,：:]?[\\s>*•-]*${INVENTED}|以${PSEUDONYM}(?!的)[^，。；\\n]{1,8}${PSEUDONYM}(?!的)[^，。；\\n]{0,12}为例`,
)
/** The client is like the party of another case, or makes use of it. */
const LIKENESS =
  '(?:[这一]样|这类|这种|之类|的(?:情况|情形|处境)|(?:也|就|完全)?可以?(?:援引|引用|参照|参考|借鉴|据此))'
const COMPARED = new RegExp(`^${LIKENESS}`)

const OWN_CASE = `(?<!(?:认为|指出)[，,：:“"]?)(?<!基)本案|我[方们]|[你您]|回到|贵[司方院公]|建议|\\n\\s*(?:因此|所以|综上|总之)|${PSEUDONYM}${LIKENESS}`
const COURT = '(?:最高|终审|[一二再]审|[该此])?(?:人民)?(?:法院|院)(?:经审|最终|认|判|支持|驳回|没有|未)'
/** The parts of a case as it is told. */
const CHAPTER = '(?:(?:基本)?案情(?:简介)?|争议焦点|(?:裁判|判决|参考|典型)[\\u4e00-\\u9fa5]{2})'
/** What begins so goes on about the same case, and so does a line that is moved in; in a list that is the next title too. */
const GOES_ON = `(?! {2,}\\S|[\\s>*•【-]*(?:[该此]案|${CHAPTER}[*】]*[：:】\\n]|(?:(?!${PSEUDONYM})[^，。；\\n]){0,12}${SOURCE}|${COURT}))`
const NEXT_TITLE = `(?!\\s*(?:\\d+[.、)）]|[*•-])[\\s*“"]*[^，。；：\\n]{2,20}(?:${SUES}|[与和][^，。；\\n]{2,24}(?:纠纷|争议)))`
/** A source may have a line of its own above its case. */
const LINE_END = `(?<!${LIST_HEAD}|(?:${SAMPLE}|${ASIDE}|${CHAPTER})[*：:]*\\s*)\\n${GOES_ON}${NEXT_TITLE}`
const PARAGRAPH_END = new RegExp(`${LINE_END}|${OWN_CASE}`, 'g')
const SENTENCE_END = new RegExp(`[。！？](?!\\s*\\n)${GOES_ON}|${LINE_END}|${OWN_CASE}`, 'g')
