// Law citations in a text with their places, so that a page can draw them as links: 《民法典》第五百七十七条、第五百八十四条,
// 民法典第五百七十七条 without marks, and 本法第十条 within a law. Places count UTF-16 code units.

import { ARTICLE_NUMBER, CITE_TITLE, readArticleNumber } from './lawCitations'

export type LawRefSpan = {
  /** The words that become the link. */
  text: string
  start: number
  end: number
  /** As cited, with the year of the version that is named before it; of a reference to the law itself its own title. */
  lawTitle: string
  /** Absent when the whole law is cited. */
  articleNumber?: number
  /** 本法第N条: within the law that the text belongs to, whatever other law has the same title. */
  isSelf?: true
}

export type LawRefSegment = { kind: 'text'; text: string } | ({ kind: 'ref' } & LawRefSpan)

/** In the order of the text, without overlaps. `selfLawTitle` is the law that the text belongs to. */
export function extractLawRefs(text: string, selfLawTitle?: string): LawRefSpan[] {
  const spans: LawRefSpan[] = []
  findTitledRefs(text, spans)
  findNamedRefs(text, spans, COMMON_LAW_NAME, (name) => ({ lawTitle: name }))
  if (selfLawTitle) findNamedRefs(text, spans, SELF_REFERENCE, () => ({ lawTitle: selfLawTitle, isSelf: true }))
  let end = 0
  return spans
    .sort((left, right) => left.start - right.start)
    .filter((span) => {
      const isSound = span.start >= end && (span.articleNumber === undefined || span.articleNumber > 0)
      if (isSound) end = span.end
      return isSound
    })
}

/** The whole text in pieces. */
export function splitLawRefSegments(text: string, selfLawTitle?: string): LawRefSegment[] {
  const segments: LawRefSegment[] = []
  let place = 0
  for (const span of extractLawRefs(text, selfLawTitle)) {
    if (span.start > place) segments.push({ kind: 'text', text: text.slice(place, span.start) })
    segments.push({ kind: 'ref', ...span })
    place = span.end
  }
  if (place < text.length) segments.push({ kind: 'text', text: text.slice(place) })
  return segments
}

/** How a citation is written in full. */
export function formatLawRefText(lawTitle: string, displayNumber: string): string {
  return `《${lawTitle}》${displayNumber}`
}

/** 原《公司法》第二十条 and 日本民法典第九十条 are no articles of the law in force here, whose numbers are others. */
function isAnotherLaw(text: string, nameAt: number): boolean {
  return OTHER_LAW_BEFORE.test(text.slice(Math.max(0, nameAt - 8), nameAt))
}
const OTHER_LAW_BEFORE =
  /(?:(?<!还)原|旧|修[订正改]前的?|(?:19|20)\d\d年(?:版|的)?|日本|韩国|德国|法国|瑞士|美国|英国|俄罗斯|台湾(?:地区)?|香港|澳门)[“"]?$/

/** The version that is named before a law, as it stands behind a title: 2018年修正的《公司法》 is 公司法（2018年） and 旧公司法 is
 *  公司法（旧）, whose numbers are others too. Empty where none is named. */
export function readVersionBefore(text: string): string {
  const [, year, isFormer, isNew] = VERSION_BEFORE.exec(text.slice(-24)) ?? []
  if (year) return `（${year}年）`
  return isFormer ? FORMER_VERSION : isNew ? NEW_VERSION : ''
}
const VERSION_BEFORE = new RegExp(
  '(?:((?:19|20)\\d\\d)年?(?:\\d+月\\d+日)?(?:第[一二三四五六七八九十]次)?(?:版|修[订正改]后?)?的?|' +
    '([旧老]|(?<!还)原|修[订正改]前的?)|(新|新?修[订正改]后?的?))[“"]?$',
)
export const FORMER_VERSION = '（旧）'
export const NEW_VERSION = '（新）'

type CitedLaw = Pick<LawRefSpan, 'lawTitle' | 'isSelf'>

function findTitledRefs(text: string, spans: LawRefSpan[]): void {
  const title = new RegExp(CITE_TITLE)
  for (let match = title.exec(text); match; match = title.exec(text)) {
    if (isAnotherLaw(text, match.index)) continue
    const end = match.index + match[0].length
    const law = { lawTitle: `${match[1]?.trim() ?? ''}${readVersionBefore(text.slice(0, match.index))}` }
    const afterArticles = collectArticles(text, { from: match.index, articleAt: end }, law, spans)
    if (afterArticles === null) spans.push({ text: match[0], start: match.index, end, ...law })
    title.lastIndex = afterArticles ?? end
  }
}

/** Names without marks count only with an article behind them, and not within a citation found before. */
function findNamedRefs(text: string, spans: LawRefSpan[], pattern: RegExp, toLaw: (name: string) => CitedLaw): void {
  const taken = spans.map(({ start, end }) => ({ start, end }))
  const name = new RegExp(pattern)
  for (let match = name.exec(text); match; match = name.exec(text)) {
    const { index } = match
    if (isAnotherLaw(text, index)) continue
    const around = taken.find(({ start, end }) => start <= index && index < end)
    const articleAt = index + match[0].length
    name.lastIndex =
      around?.end ??
      collectArticles(
        text,
        { from: index, articleAt },
        toLaw(match[0] + readVersionBefore(text.slice(0, index))),
        spans,
      ) ??
      articleAt
  }
}

/** Adds the article cited right behind a law's name, and those that follow it in a list. Answers the place behind the last
 *  one, or null when no article stands there. */
function collectArticles(
  text: string,
  { from, articleAt }: { from: number; articleAt: number },
  law: CitedLaw,
  spans: LawRefSpan[],
): number | null {
  let article = matchAt(ARTICLE_AT, text, articleAt)
  if (!article) return null
  let start = from
  let end = articleAt
  while (article) {
    end += article[0].length
    const articleNumber = readArticleNumber(article)
    spans.push({ text: text.slice(start, end), start, end, ...law, ...(articleNumber !== null && { articleNumber }) })
    const [separator = ''] = matchAt(SEPARATORS, text, end) ?? []
    start = end + separator.length
    article = matchAt(ARTICLE_AT, text, start)
    if (article) end = start
  }
  return end
}

function matchAt(pattern: RegExp, text: string, place: number): RegExpExecArray | null {
  pattern.lastIndex = place
  return pattern.exec(text)
}

const ARTICLE_AT = new RegExp(ARTICLE_NUMBER.source, 'y')
const SEPARATORS = /(?:[、，,和及\s]|或者|或)*/y
const SELF_REFERENCE = /本(?:法|条例|规定|办法|细则|解释|准则|通则)(?=第)/g

/** Laws that lawyers name without marks. A name that ends with another one has to stand here too: else 仲裁法 would be read
 *  out of 农村土地承包经营纠纷调解仲裁法. */
export const COMMON_LAW_NAMES: readonly string[] = `
  民法典 民法通则 民法总则 刑法 民事诉讼法 刑事诉讼法 行政诉讼法 行政处罚法 行政许可法 行政强制法 行政复议法 治安管理处罚法
  道路交通安全法 国家赔偿法 公司法 合伙企业法 企业破产法 证券法 保险法 社会保险法 票据法 信托法 商业银行法 劳动法 劳动合同法
  劳动争议调解仲裁法 仲裁法 婚姻法 收养法 继承法 物权法 合同法 担保法 侵权责任法 消费者权益保护法 产品质量法 食品安全法
  药品管理法 反不正当竞争法 反垄断法 电子商务法 个人信息保护法 数据安全法 网络安全法 著作权法 专利法 商标法 土地管理法
  城乡规划法 城市房地产管理法 建筑法 招标投标法 政府采购法 环境保护法 海洋环境保护法 未成年人保护法 妇女权益保障法
  老年人权益保障法 立法法 监察法 公务员法 律师法 教育法 义务教育法 高等教育法 职业教育法
  农村土地承包经营纠纷调解仲裁法 军人保险法 国防教育法 学前教育法 爱国主义教育法 行政监察法 经济合同法 涉外经济合同法
  技术合同法`
  .trim()
  .split(/\s+/)

const COMMON_LAW_NAME = new RegExp(
  `(?:中华人民共和国)?(?:${[...COMMON_LAW_NAMES].sort((left, right) => right.length - left.length).join('|')})(?=第)`,
  'g',
)
