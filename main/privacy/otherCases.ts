// A model cites other cases: 公报案例“王某诉甲公司”. Their parties have the pseudonyms of judgments too, which nobody was given here, and
// get no name back. Nor do those of its examples. Where it is unclear they get none either: a pseudonym too many is a nuisance, the
// client's name in somebody else's case a falsehood.
//
// Such a story begins where the model names a source, or says that an example follows. It has the rest of the paragraph, and whatever
// stands below that line as its own: a list, a quotation, a section. It ends with them, where the model comes back to the client's
// matter, and where it draws a conclusion from what a court has decided.

import { anyWord } from './anyWord'
import { findLettered } from './englishPseudonyms'
import type { MaskState } from './masking'
import { COMPANY_ORDINALS } from './partyWords'
import { callsFirm, isUnclearPerson } from './pseudonyms'

export type CaseReader = {
  /** Whether the pseudonym between the two texts stands for a party of another case. */
  isOther: (token: string, before: string, behind: string) => boolean
  /** Whether more than `behind` is needed to tell. Both get as much of what stands before. */
  decidesLater: (before: string, behind: string) => boolean
}

type Story = {
  /** Otherwise it is an example. */
  isCase: boolean
  /** Of the line that began it. */
  depth: number
  /** So far the model may only have spoken of a source, or of the law. What comes next must be told as a story. */
  isUnsure: boolean
  /** After a rule of law that defines nothing, only 例如 begins one. */
  isGeneral?: boolean
  /** The next line belongs to it, wherever that stands. */
  isBare: boolean
  /** It may take several paragraphs, or rows. */
  isLong: boolean
  isDecided: boolean
}

/** `depth` is that of the last line. */
type Told = { story: Story | undefined; depth: number; isNewLine: boolean }

export function createCaseReader({ byToken, caseNumbers, places }: MaskState): CaseReader {
  /** 甲 for 甲村 and 甲村委会. Where only 泓泰物流 and 泓泰贸易 went out, 丙公司 is nobody, though 泓泰 would be called so. */
  const sent = new Set(Array.from(places.keys(), (key) => FIRM_LETTERS.exec(key)?.[0]))
  const tokens = [...byToken.keys()]
  const firms = anyWord(tokens.filter(callsFirm))
  /** All rules know 甲医院 as 甲公司. No two firms have one letter. */
  const read = (text: string) => text.replace(firms, (token) => token.replace(NO_LETTERS, '公司'))
  // Nor does 王某 of a cited case become one of theirs by an 王总 who was called so.
  const names = new Set(tokens.filter((token) => !isUnclearPerson(token)).map(read))
  const hasName = (isMeant: (name: string) => boolean) => [...names].some(isMeant)

  /** Where 甲公司 sells to a 丙公司 that the request has nowhere, neither is anybody, unless 丙公司 may come to help. */
  const hasStranger = (sentence: string) =>
    !/如果?|若|第三/.test(sentence) &&
    (sentence.match(DEALING_FIRM) ?? []).some((firm) => !names.has(firm) && !caseNumbers.has(firm))

  /** Of the last text: each name asks for it several times. */
  let last: (Told & { past: string; start: number }) | undefined

  /** What is told before the sentence that `past` ends in, and where that begins. */
  function readPast(past: string): Told & { start: number } {
    if (past !== last?.past) last = { past, ...readSentences(past) }
    return last
  }

  function readSentences(past: string): Told & { start: number } {
    let told: Told = { story: undefined, depth: 0, isNewLine: true }
    for (const { index, 0: sentence } of past.matchAll(SENTENCE)) {
      if (!SENTENCE_END.test(sentence)) return { ...told, start: index }
      told = readSentence(sentence, sentence.length, told, past.slice(index))
    }
    return { ...told, start: past.length }
  }

  /** What is told `length` characters into the sentence, with which `text` begins. */
  function readSentence(sentence: string, length: number, told: Told, text: string): Told {
    if (!/[^\s>|:-]/.test(sentence)) return { ...told, isNewLine: true }
    const { isNewLine } = told
    const depth = isNewLine ? measureDepth(sentence) : told.depth
    const story = goOn(told.story, sentence, isNewLine ? depth : undefined)
    return { story: readStory(sentence, length, { story, depth, text }), depth, isNewLine: sentence.endsWith('\n') }
  }

  function readStory(
    sentence: string,
    length: number,
    { story, depth, text }: { story: Story | undefined; depth: number; text: string },
  ): Story | undefined {
    const past = sentence.slice(0, length)
    const begin = (isCase: boolean): Story =>
      // The second case of a list belongs to the list.
      story && !story.isUnsure && depth >= LIST && depth > story.depth
        ? { ...story, isCase }
        : { isCase, depth, isUnsure: false, isBare: false, isLong: false, isDecided: false }
    let next = story
    if (story?.isUnsure && PARTY_IN.test(sentence)) {
      next = (story.isCase ? TOLD : story.isGeneral ? ASIDE_IN : MADE_UP).test(sentence)
        ? { ...story, isUnsure: false }
        : undefined
    }
    const findLast = (matches: Iterable<RegExpExecArray>, isMeant: (match: RegExpExecArray) => boolean = () => true) =>
      [...matches].findLast(isMeant)?.index ?? -1
    const own = findLast(sentence.matchAll(OWN_CASE), ({ index }) => index <= length)
    const example = findLast(sentence.matchAll(EXAMPLE), ({ index }) => index < length)
    const source = Math.max(
      findLast(sentence.matchAll(CITED), ({ index, 0: cited }) => {
        // 王某甲曾在（2021）苏民终12号案中为乙公司担保 tells of the client.
        const [clause = ''] = /[^，。；：:|]*$/.exec(sentence.slice(0, index)) ?? []
        return index + cited.length <= length && isElsewhere(cited) && !PARTY_IN.test(clause)
      }),
      findLast(sentence.matchAll(STORY), ({ index, 0: cited }) => index + cited.length <= length),
      findLast(
        text.matchAll(TITLE),
        (title) => title.index <= length && title.index < sentence.length && isOtherTitle(title, text),
      ),
    )
    if (own >= 0) next = undefined
    else if (!next && INVENTED_IN.test(sentence) && hasStranger(sentence)) next = begin(false)
    if (example > own) next = begin(false)
    if (source > Math.max(own, example)) next = begin(true)
    if (next && !next.isUnsure && RULING.test(past)) next = { ...next, isDecided: next.isCase }
    if (length < sentence.length) return next
    const [end = ''] = LAST_CLAUSE.exec(sentence) ?? []
    const isLine = sentence.endsWith('\n')
    let start = Math.max(example, source)
    if ((!next || next.isUnsure) && (!PARTY_IN.test(end) || SOURCE_AT_END.test(end))) {
      const isCase = ANNOUNCED_CASE.test(end) && isElsewhere(end)
      if (isCase || ANNOUNCED_EXAMPLE.test(end)) {
        next = begin(isCase)
        start = sentence.length
      }
    }
    if (!next && own < 0 && !PARTY_IN.test(sentence)) {
      return { ...begin(false), isUnsure: true, isGeneral: !DEFINITION.test(sentence), isBare: isLine, isLong: isLine }
    }
    if (next && isLine && /[：:][^\p{L}\d]*$/u.test(sentence)) return { ...next, isBare: true, isLong: true }
    if (!next || start <= own) return next
    if (PARTY_IN.test(sentence.slice(start))) return { ...next, isUnsure: /”[^\p{L}]*$/u.test(sentence) }
    const isHead = isLine && !/[。！？]/.test(sentence) && !PARTY_IN.test(sentence)
    return { ...next, isUnsure: !isHead && !ONE_CASE.test(end), isBare: isLine, isLong: isLine }
  }

  /** `text` begins with the sentence that has the title. */
  function isOtherTitle({ index, 0: title }: RegExpExecArray, text: string): boolean {
    if (text.slice(0, index).endsWith('本案')) return false
    const end = index + title.length
    // In 原告王某诉甲公司 and 王某诉甲公司买卖合同纠纷一案 the model shortens 王某甲.
    const isShort = text.slice(0, index).endsWith('原告') || OWN_MATTER.test(text.slice(end))
    const isOurs = (party: string) => hasName((name) => name.endsWith(party) || (isShort && name.startsWith(party)))
    const [source] =
      SOURCE_BEFORE.exec(text.slice(0, index)) ?? SOURCE_BEHIND.exec(text.slice(end, index + TITLE_REACH)) ?? []
    return !(title.match(PARTY) ?? []).every(isOurs) || (source !== undefined && isElsewhere(source))
  }

  /** 甲、乙公司 are any two, but 李某甲、乙公司 are not. And nobody is called 某甲公司 here. */
  function isBareLetter(token: string, before: string): boolean {
    if (!token.endsWith('公司')) return false
    const [, named] = BARE_LETTER.exec(before) ?? []
    return before.endsWith('某') || (named !== undefined && !hasName((name) => named.endsWith(name)))
  }

  /** 您使用了“甲公司”等代称 speaks of the pseudonym. */
  const isRemark = (before: string, behind: string) =>
    /^[（(]化名/.test(behind) ||
    (/[“"「『]$/.test(before) && /^[^。！？\n]*(?:化名|代称|代号|假名|脱敏|匿名)/.test(behind))

  /** Only the whole sentence tells whether a story has begun. */
  function isInDoubt(past: string): boolean {
    const { story, start } = readPast(past)
    return story?.isUnsure === true || ASIDE_WORD.test(past.slice(start))
  }

  /** The request's own case has a number too. */
  const isElsewhere = (source: string) => listCaseNumbers(source).every((number) => !caseNumbers.has(number))

  return {
    isOther: (token, before, behind) => {
      const [name, past, rest] = [read(token), read(before), read(behind.slice(0, TITLE_REACH))]
      if (
        (callsFirm(token) && sent.size > 0 && !sent.has(FIRM_LETTERS.exec(token)?.[0])) ||
        isBareLetter(name, past) ||
        isRemark(past, rest)
      )
        return true
      if (COMPARED.test(rest)) return false
      const { start, ...told } = readPast(past)
      const text = past.slice(start) + name + rest
      const end = past.length - start + name.length + (isInDoubt(past) ? SENTENCE_REACH : REACH_BEHIND)
      const sentence = (/^[^。！？\n]*[。！？\n]?/.exec(text)?.[0] ?? '').slice(0, end)
      const { story } = readSentence(sentence, past.length - start, told, text)
      return story !== undefined && !story.isUnsure
    },
    decidesLater: (before, behind) => {
      const rest = read(behind)
      if (rest.length < REACH_BEHIND) return true
      if (rest.length < TITLE_REACH && OPEN_TITLE.test(rest)) return true
      return rest.length < SENTENCE_REACH && !/[。！？\n]/.test(rest) && isInDoubt(read(before))
    },
  }
}

/** Headings first, then paragraphs, lists and tables, and quotations, each as far as it is moved in. */
function measureDepth(line: string): number {
  const [, quote = '', indent = '', mark = ''] = LINE_START.exec(line) ?? []
  const isMovedIn = indent.length > 1 || /^(?:[-*•+|]|[（(]?\d)/.test(mark)
  const depth = mark.startsWith('#')
    ? mark.trim().length
    : isMovedIn
      ? LIST + indent.length
      : mark || BOLD_LINE.test(line)
        ? HEADING
        : 10
  return (quote ? 100 : 0) + depth
}

const HEADING = 7
const LIST = 20
const LINE_START =
  /^((?:>\s?)*)(\s*)(#{1,6}\s|[-*•+]\s|[（(]?\d+[.、)）](?!\d)|\||[（(]?[一二三四五六七八九十]+[、）)](?![^\n]*。))?/
const BOLD_LINE = /^[>\s]*(?:\*\*[^*\n]+(?:\*\*[：:]?\s*)?$|\*\*[^*\n]{1,12}(?:\*\*[：:]|[：:]\*\*))/
const SENTENCE_END = /[。！？][”"』」）)*]*\n?$|\n$/
const SENTENCE = /[^。！？\n]*(?:[。！？]+[”"』」）)*]*\n?|\n|$)/g

/** The story, if it has the next sentence too. A new line has a depth. */
function goOn(story: Story | undefined, sentence: string, depth: number | undefined): Story | undefined {
  const isConclusion = CONCLUSION.test(sentence) && !COURT.test(sentence)
  if (!story || depth === undefined) return story?.isDecided && isConclusion ? undefined : story
  if (depth < LIST && isConclusion) return undefined
  if (story.isBare && (depth > HEADING || CHAPTER_LINE.test(sentence))) {
    if (!story.isCase && OWN_WORDING.test(sentence)) return undefined
    return {
      ...story,
      depth: Math.min(story.depth, depth),
      isBare: false,
      isLong: story.isLong && depth <= story.depth,
    }
  }
  if (depth > story.depth) return { ...story, isLong: false }
  if (GOES_ON.test(sentence)) return story
  const isNext = story.isLong && depth === story.depth && depth > HEADING
  return isNext && !(story.isDecided && depth < LIST) ? story : undefined
}

/** The same in all brackets: 2021沪01民终123号. Whoever is Company A in a text belongs to a case of its own too. */
export function listCaseNumbers(text: string): string[] {
  const numbers = (text.match(CASE_NUMBER) ?? []).map((number) => number.replace(/第|[^\p{L}\d]/gu, ''))
  return [...numbers, ...findLettered(text), ...(text.match(LETTERED_FIRM) ?? [])]
}

/** Some courts write （2024）浙 0106 民初 123 号, and people 2024浙0106民初123号. But 法释〔2020〕17号 is law, and （2024）律函字第12号 a letter. */
const NUMBER =
  '(?:[（(〔\\[]\\s?\\d{4}\\s?[）)〕\\]]\\s?(?!\\d|[^号]{0,12}[函律])[\\u4e00-\\u9fa5\\d\\s]{1,20}?\\d\\s?号|' +
  '(?<!\\d)\\d{4}[\\u4e00-\\u9fa5]{1,4}\\d{0,4}[民刑行执破][\\u4e00-\\u9fa5]{1,2}\\d+号)'
const CASE_NUMBER = new RegExp(NUMBER, 'g')

const LETTER = `[${COMPANY_ORDINALS.join('')}]`
const FIRM_LETTERS = new RegExp(`^${LETTER}+`)
const NO_LETTERS = new RegExp(`(?<=${LETTER})(?!${LETTER}).*`)
/** Not 自己和乙公司. */
const BARE_LETTER = new RegExp(`^(.*[甲乙丙](?:[、和与及]${LETTER})*)[、和与及]?$`, 's')
const PSEUDONYM = `(?:[\\u4e00-\\u9fa5]${LETTER}{0,2}某{1,2}${LETTER}?(?!${LETTER}?公司)|(?:${LETTER}{0,2}某?${LETTER}|某(?:(?![与和诉、])[\\u4e00-\\u9fa5]){0,4}?|[A-Z])公司|小${LETTER}(?!${LETTER}?公司))`
const LETTERED_FIRM = new RegExp(`(?<![某甲乙丙丁])${LETTER}公司`, 'g')
/** Not 丁公司可以代为付款. */
const DEALING_FIRM = new RegExp(`${LETTERED_FIRM.source}(?![可愿能代])`, 'g')
const PARTY = new RegExp(PSEUDONYM, 'g')
const PARTY_IN = new RegExp(PSEUDONYM)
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
/** Where a story may have begun, the whole sentence is read, unless it is longer. */
const SENTENCE_REACH = 60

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
  `^(?:[^，。；（(\\n的]{0,40}?(?:[案书]|纠纷|争议)(?![的案])|(?=\\s*[|，,（(]))${TO_SOURCE}(?:${NUMBER}|${PUBLISHED})|^[^，。；\\n]{0,20}案中[，,][^，。；\\n]{0,6}院(?:认|判)`,
)
/** What stands behind a name that may begin a title. */
const OPEN_TITLE = new RegExp(
  `^(?:、${PSEUDONYM})*(?:${SUES}|[与和、](?=[^，。；\\n]*(?:$|纠纷|争议))|${MATTER_OF_ONE})${TO_SOURCE}(?:\\n[\\s>*•-]*[^，。；：:\\n]{0,24})?$`,
)

const FINDS = '(?:[中里](?!的)|认为|指出|认定|判令|[载写查]明)'
/** In a certain one: 类案中，甲公司 may well be the client, and so may who stands behind 参照指导案例24号， or “…诉…案”，. */
const CITED = new RegExp(
  `(?:${CITED_NUMBER}[^，。；：:“”（(\\n]{0,8}?|(?:公报|(?<!本|[这该此那]个?)案例)(?:第?\\d+号)?)${FINDS}|` +
    `${CITED_NUMBER}[中里]?的?(?=${PSEUDONYM})|^[|\\s\\d]*${CITED_NUMBER}\\s*[|]|${SOURCE}[*”）)]*[“"「《（(](?=${PARTIES}(?!可))|(?:${SOURCE}|裁判(?:要旨|观点))[*”）)]*(?:[：:】]|[^，。；：:\\n]{0,4}与本案[^，。；：:\\n]{0,6}[：:])|${SOURCE}[^\\n]*?[该此]案(?:[中里]|[，,])|` +
    `(?<!(?:${USE}|[考与和合交于])[^，。；：:\\n]{0,12})(?:${CITED_NUMBER}|案例第?\\d+号)(?:的?案情[是为]?)?[*”"]*\\s*(?:为例)?(?:[：:]|[，,](?!${PARTIES}(?:[可应就均]|有权)))`,
  'g',
)
/** 在某案中，甲公司 and 曾有一起案件，甲公司 */
const STORY = new RegExp(
  '(?:^|[在据，,：:\\s])某(?:个?案|[^，。；\\n某个些]{0,8}法院)|' +
    '(?:(?:^|[，,：:\\s]|院)在另?|曾有过?|有过|年的|审理的)一[起个宗件份][^，。；\\n]{0,16}(?:案件?|纠纷|诉讼|判决)[中里，,]|' +
    '[有过到]一?[个则起][^，。；\\n]{0,8}案[例子件][，,]|(?<!没)有[^，。；：:\\n]{0,6}(?:[判案]例|判决)[^。；：:\\n]{0,12}[：:]|' +
    '(?<!没)有(?:判决|法院)认为|[判审]过[^，。；：:\\n]{0,4}类似|[判审理]过[^，。；：:\\n]{0,12}[：:]|第\\d+期[刊登载]+的',
  'g',
)
/** 与乙公司签订…, 把厂房租给乙公司: so an example begins, and 向乙公司付款 is about the case at hand. */
const DEAL = '[签订定约购买卖借租贷押托包揽让投供销雇聘运赠]'
const INVENTED =
  `${PSEUDONYM}(?:(?![可应需能须不未没无拒已仍]|有权|\\d)[^，。；\\n]){0,8}?` +
  `(?:向(?:银行|他人|别人|朋友)[借贷]|${PSEUDONYM}(?:(?![的均都已])[^，。；\\n]){0,3}${DEAL}(?!.?的)|(?:${DEAL}(?:[^，。；\\n的]{0,4}给|请)?|欠)${PSEUDONYM}(?!的))`
/** An example follows, or what may happen to the client. */
const ASIDE =
  '(?:举例来说|[例比譬]如说?|比方说?|[假试]设|假[如定]|[试设]想(?:一下)?|好比|就像|常见(?:的[^，。；：]{0,4}是)?|典型的?[^，。；：]{2,4}是|(?<![\\u4e00-\\u9fa5])设)'
/** Whatever stands behind it is invented. */
const SAMPLE =
  '(?:(?<!列)举(?:[一几]?个[^，。；：:\\n]{0,4})?例(?:子|说明|如下)*|打个比方|(?<![\\u4e00-\\u9fa5\\d])(?:[示设]?例[一二三四五\\d]*|[试设]想)|计算示例|(?:[试设]想|想象)[^，。；：:\\n]{0,10}|[一几]个[^，。；：:\\n]{0,4}例子[^，。；：:\\n]{0,6}|假设(?=[：:])|' +
  `假设一个[^，。；：:\\n]{2,6}|以(?:(?!${PSEUDONYM})[^，。；：:\\n]){2,12}为例)[*】）]*[，,：:\\s】]`
/** 例如甲公司向乙公司购买设备, but not 例如甲公司与乙公司的聊天记录 and 假设甲公司起诉乙公司. */
const EXAMPLE = new RegExp(
  `${SAMPLE}(?!\\s*[“"])|${ASIDE}[*）]*[，,：:]?[\\s>*•-]*(?:(?!${PSEUDONYM})[^，。；：:\\n]){0,4}${INVENTED}|` +
    `(?:是指|表现为)[^。]*[，（(](?:${ASIDE}|如)(?=${PSEUDONYM})|好比(?=${PSEUDONYM})|以“?${PSEUDONYM}(?!的)[^，。；\\n]{1,8}${PSEUDONYM}(?!的)[^。；\\n]{0,20}为例`,
  'g',
)
/** The client is like the party of another case, or makes use of it. */
const LIKENESS =
  '(?:[^，。；\\n]{0,12}(?:也(?:按|适用|遵循)|与(?:[该此]案|上述))|[这一]样|这类|这种|之类|的(?:情况|情形|处境)|(?:也|就|完全)?可以?(?:援引|引用|参照|参考|借鉴|据此))'
const COMPARED = new RegExp(`^${LIKENESS}`)

const OWN_CASE = new RegExp(
  `(?<!(?:认为|指出|裁定|认定)[，,：:“"]*|基|[与和跟同像似])本案|(?<![与和跟同像似])(?:我[方们]|[你您])|回到|按(?:此|同样|上述)|贵[司方院公]|建议|${PSEUDONYM}${LIKENESS}`,
  'g',
)
/** So the model goes on when a court has decided: with a conclusion, or with who is in the same position. */
const CONCLUSION = new RegExp(
  `^[^\\u4e00-\\u9fa5]*(?:[^，。；\\n]{0,6}，)?(?:因此|所以|因而|可见|由此|据此|同理|参照|按照|根据|依照|依据|结合|上述|[而但与若如这对]|不过|然而|鉴于|综上|${PARTIES}(?:如果?|若|即[使便]|最好|务必|需要|要注意|[^。；\\n]{0,20}(?:也|同样)))`,
)
const COURT = /法院|被判|院认为|最高法|[一二再]审|[判裁][决定令]|上诉|诉至|驳回/
const RULING = /法院|被判|院认为|最高法认为|判[决令处]|裁[定决]|驳回|要旨/

/** What a case or an example is announced with, in the last clause of a sentence. */
const LAST_CLAUSE = /[^，。；]*[。；\s]*$/
const ANNOUNCED_CASE = new RegExp(
  `^(?!.*(?:[参依按比]照|[依根]据|引用|建议|结合|上述|以上|(?<![与和跟同像似])本案|案例(?:分析|背景|概[述况]|简介)))(?=.*(?:${SOURCE}|[一这]样?[起个则]真?实?[^，。]{0,8}(?:案|判决|纠纷)|类似的?纠纷|案号|裁判要旨))`,
)
const ANNOUNCED_EXAMPLE =
  /(?:^|[^\u4e00-\u9fa5]|计算|[的举个则])[示实举]?例(?:子|如|来?说明?|如下)*[^，。；]{0,20}[*：:|\s]*$|打个比方|故事|以案说法/
/** Who says that there is one tells it next. */
const ONE_CASE = /一[个则起][^，。]{0,8}案[例件子][^\u4e00-\u9fa5]*$/
const SOURCE_AT_END = new RegExp(`${SOURCE}[^\\u4e00-\\u9fa5]*$`)
/** Parties who deal with each other, or what a court says of them. */
const TOLD = new RegExp(
  `^[^\\u4e00-\\u9fa5]*(?:[该此](?:案(?!例)|判决|裁定)|案情)|${PSEUDONYM}(?:供应|购买|承[建租包]|入职)(?!.?的)|${INVENTED}|(?:法院|院|最高法)(?![^，。]{0,4}[可应会])[^，。]{0,4}(?:认|判|支持|驳回)|被判`,
)
const ASIDE_WORD = new RegExp(ASIDE)
const ASIDE_IN = new RegExp(`${ASIDE}[，,：:]?[^，。；的]{0,4}${PSEUDONYM}(?!可)`)
const INVENTED_IN = new RegExp(INVENTED)
const MADE_UP = new RegExp(`${INVENTED}|(?:${ASIDE}|[，（(]如)[，,：:]?[^，。；]{0,4}${PSEUDONYM}`)
/** An example may follow: 所谓…，是指… */
const DEFINITION = /是指|指的是|所谓|什么是|是什么|表现为|[就即]是/

/** The parts of a case as it is told. */
const CHAPTER =
  '(?:(?:基本)?(?:案情|事实)(?:简介)?|争议(?:焦点)?|法院|案号|原告|被告|结果|理由|(?:裁判|判决|法院|参考|典型)[\\u4e00-\\u9fa5]{2})'
const CHAPTER_LINE = new RegExp(`^[\\s>*•【#\\d.、-]*${CHAPTER}`)
/** What begins so goes on about the same case. */
const GOES_ON = new RegExp(
  `^[\\s>*•【-]*(?:[该此]案|${CHAPTER}[*】]*[：:】\\n]|(?:最高|终审|[一二再]审|[该此])?(?:人民)?(?:法院|院)(?:经审|最终|认|判|支持|驳回|没有|未))`,
)
/** Somebody is to say or to write it. */
const OWN_WORDING = /^[\s>*]*(?:[“"「]|致|尊敬)/
