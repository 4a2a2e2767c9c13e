// What a model says and nothing bears out: dates, numbers, sums, parties, articles and quotations that stand neither in what
// it was given nor in the articles that it cites. The lawyer is told of them below the text, everywhere in the same words.

import type { ChatMessage } from '../../shared/ai/chat'
import { localDateString } from '../../shared/base/dates'
import { NUMBER, readNumber } from '../../shared/base/numbers'
import { type Fact, type FactKind, findFacts } from '../../shared/documents/facts'
import { extractLawRefs } from '../../shared/library/lawRefSpans'
import { Arithmetic } from './arithmetic'
import { dayKey, KnownTexts, listKeys } from './knownTexts'
import { outgoingText } from './outgoingText'
import { findFalseQuotations } from './quotations'
import { findStrangers } from './strangers'
import { installedHooks } from './transportHooks'
import { findWrongWeekdays } from './weekdays'

/** A fact of a case is read strictly: all that it says must stand in the texts. A longer text may work out sums and days, and
 *  tell when a message was written. */
export type Reading = 'fact' | 'text'

/** A text holds much that is true and that nobody wrote down: doubts on it would hide the one that matters. */
const CERTAIN: readonly FactKind[] = [
  'idCard',
  'uscc',
  'phone',
  'caseNumber',
  'exampleCase',
  'date',
  'day',
  'amount',
  'article',
  'code',
]

function isCertain(written: string, { kind, value, start, end }: Fact): boolean {
  // 车牌尾号7K2, 苏E·9M231, 明光路118号, 市监处罚〔2025〕217号, but 法释〔2020〕17号 is a law's
  if (kind === 'code')
    return (
      /\d{6}/.test(value) ||
      /(?:号码?[：为是]?|[A-Z][·•]|[一-龥]{2}[路街巷弄道]|[^释发函办]〔\d{4}〕第?)$/.test(written.slice(0, start))
    )
  // Of a hearing. Others are often proposed or guessed: 我们定在9:30, 11:30左右结束.
  if (kind === 'hour') {
    const [before, behind] = [written.slice(0, start), written.slice(end)]
    if (/[—–~至到-]$/.test(before) || /^左右|^[之以]?[前后]/.test(behind)) return false
    return /庭[^。；\n]{0,20}$/.test(before) || /^[^。；\n]{0,20}庭/.test(behind)
  }
  if (kind === 'span') return /^(?:19|20)\d\d年$/.test(value) && written.charAt(end) !== '度'
  return CERTAIN.includes(kind)
}

/** 合同约定每天加收千分之一: it must stand there. */
function isAgreed(written: string, { kind, start }: Fact): boolean {
  const isRate = kind === 'share' || kind === 'interestRate'
  return isRate && /(?:合同|协议|条)[中里]?约定[^，。；：\n]{0,20}$/.test(written.slice(0, start))
}

const MAX_SENTENCE_CHARS = 200

/** Of the law, supposed or proposed: none of these says what has happened. */
function isGeneral(written: string, fact: Fact): boolean {
  const { kind, start, end } = fact
  const before = written.slice(Math.max(0, start - MAX_SENTENCE_CHARS), start).replace(/^.*[。；;\n]/s, '')
  const [behind = ''] = written.slice(end, end + MAX_SENTENCE_CHARS).split(/[。；;\n]/, 1)
  if (/建议|起点/.test(before) || (kind === 'article' && /增[加设]|补充/.test(before))) return true
  if (/如果|假[如设]|[例比]如/.test(before) && !isAgreed(written, fact)) return true
  if (kind === 'amount') return /^以[上下内]/.test(behind) || /(?:超过|元[至到])$/.test(before)
  return (kind === 'date' || kind === 'day' || kind === 'span') && /施行|实施|司法解释|修[正订]/.test(before + behind)
}

/** In the order of the text, as they are written there. */
export function findUnfounded(written: string, given: readonly KnownTexts[], reading: Reading): string[] {
  const isText = reading === 'text'
  const facts = findFacts(written)
  const articles = readCitedArticles(written, facts, isText)
  const known = [...given, new KnownTexts(...articles.values())]
  const arithmetic = new Arithmetic(written, facts, known, isText)
  const isMoment = (key: string) => known.some(({ stampKeys }) => stampKeys.has(key))
  const isKnown = (key: string) => known.some(({ keys }) => keys.has(key)) || (isText && isMoment(key))
  const isFounded = (fact: Fact) =>
    (isText &&
      !isCertain(written, fact) &&
      !isAgreed(written, fact) &&
      !known.some((texts) => texts.tellsOtherwise(written, fact))) ||
    (fact.kind === 'code' && fact.value.length < 3) ||
    listKeys(fact).every(isKnown) ||
    arithmetic.isToldWithoutYear(fact) ||
    articles.has(fact) ||
    isClause(written, fact, known) ||
    isToday(written, fact) ||
    // What a letter demands is no fact.
    (isText && /(?:本[函通][^，。；]{0,9}|请[^，。；\n]{0,9}[在于])$/.test(written.slice(0, fact.start)))
  const told = isText ? facts.filter((fact) => !isGeneral(written, fact)) : facts
  const invented = dropFollowing(written, told, isFounded, arithmetic)
  const numbers = invented.map((fact) => {
    const { value, start, end } = fact
    // 三年 may stand at other places too: here it is 有期徒刑三年.
    const [name = ''] = (isText && !isCertain(written, fact) && /[一-龥]{1,4}$/.exec(written.slice(0, start))) || []
    return name + written.slice(start, end).trim() + (isMoment(value) ? '（只是消息的时间）' : '')
  })
  return [
    ...new Set([
      ...numbers,
      ...findWrongWeekdays(written, facts, known),
      ...findMissingParagraphs(written, articles),
      ...findStrangers(written, known),
      ...findDeeds(written, known),
      ...findFalseQuotations(written, known),
    ]),
  ]
}

/** Without those that follow from others, wherever in the text these stand. */
function dropFollowing(
  written: string,
  facts: readonly Fact[],
  isFounded: (fact: Fact) => boolean,
  arithmetic: Arithmetic,
): Fact[] {
  let open = facts.filter((fact) => {
    const isSound = isFounded(fact)
    if (isSound) arithmetic.learn(fact)
    return !isSound
  })
  for (let before = open.length + 1; open.length < before; ) {
    before = open.length
    open = open.filter((fact) => {
      const follows = arithmetic.explains(fact, readPrecision(written, fact))
      if (follows) arithmetic.learn(fact)
      return !follows
    })
  }
  return open
}

/** 约5万元 may be a twentieth off, and 17.2万元 half a thousand. */
function readPrecision(written: string, { value, start, end }: Fact): number {
  if (/(?:[约近]|大概|左右|估算?)[为是]?$/.test(written.slice(0, start))) return Number(value) / 20
  const [, decimals] = /\.(\d+)\s*万/.exec(written.slice(start, end)) ?? []
  if (decimals) return 5000 / 10 ** decimals.length
  return value.includes('.') ? 0.011 : 0.51
}

/** 第一千一百三十条第六款, of which there are five. */
function findMissingParagraphs(written: string, articles: ReadonlyMap<Fact, string>): string[] {
  return [...articles].flatMap(([{ start, end }, text]) => {
    const [cited = '', number = ''] = PARAGRAPH.exec(written.slice(end)) ?? []
    const paragraphs = text.split('\n').filter((line) => !/^[（(]/.test(line))
    return text !== '' && readNumber(number) > paragraphs.length ? written.slice(start, end) + cited : []
  })
}

const PARAGRAPH = new RegExp(`^第(${NUMBER})款`)

/** Of a contract, whose clauses have their numbers in many ways. */
function isClause(written: string, { kind, value, start }: Fact, known: readonly KnownTexts[]): boolean {
  if (kind !== 'article' || written.charAt(start) !== '第') return false
  if (known.some((texts) => texts.hasHeading(Number(/\d+/.exec(value))))) return true
  const own = Array.from(written.matchAll(OWN_CLAUSE), ([, number = '']) => `第${readNumber(number)}条`)
  return own[0] === '第1条' && own.includes(value)
}

/** Of a contract that the model itself has written. */
const OWN_CLAUSE = new RegExp(`^[\\s#*]*第\\s*(${NUMBER})\\s*条`, 'gm')

/** The text of each article that the library has. One without a title is of the law that was cited last, or of one that is named
 *  in other words. Of that, and of a law that the library lacks, nothing can be told, unless another one has repealed it: in a text such
 *  articles count as they stand. Before any law is named, an article is a contract's. */
function readCitedArticles(text: string, facts: readonly Fact[], isText: boolean): Map<Fact, string> {
  const { readArticle, isRepealed } = installedHooks
  const refs = extractLawRefs(text)
  const articles = facts.flatMap((fact): [Fact, string][] => {
    if (fact.kind !== 'article') return []
    const law = refs.findLast(({ start }) => start < fact.end)
    const isTitled = law !== undefined && law.end > fact.start
    if (isOfContract(text, fact, isTitled)) return []
    const read = (articleNumber: number) => law && readArticle?.({ lawTitle: law.lawTitle, articleNumber })
    const found = read(Number(/\d+/.exec(fact.value)))
    if (found !== undefined) return [[fact, found]]
    const isOpen = isTitled ? read(1) === undefined && !isRepealed?.(law.lawTitle) : namesLaw(text.slice(0, fact.end))
    return isText && isOpen ? [[fact, '']] : []
  })
  return new Map(articles)
}

function namesLaw(text: string): boolean {
  return /《|法典?(?![院律人定官庭])|条例|解释/.test(text)
}

/** 合同第六条写明, 第八条约定的违约金, 《员工手册》第二十一条, and 公司《考勤管理办法》第十八条 */
function isOfContract(text: string, { start, end }: Fact, isTitled: boolean): boolean {
  const before = text.slice(0, start)
  if (isTitled) return /公司$/.test(before) || /(?:手册|合同|协议|章程|制度)》第/.test(text.slice(start, end))
  return /(?:合同|协议|章程)$/.test(before) || /^(?:约定|写明)/.test(text.slice(end))
}

/** 我已为您完成缴费: a model does nothing outside the program. What the user himself has done stands in his texts. */
const DEED = /我(?![司方公])[^，。；\n]{0,8}已经?[^，。；\n]*?(缴|递交|提交|寄出|发送|预约|申请|签署|代您)[^，。；\n]*/g

function findDeeds(text: string, known: readonly KnownTexts[]): string[] {
  return [...text.matchAll(DEED)].flatMap(([words, deed = '']) => {
    const isForUser = /[为替帮代][您你]/.test(words)
    return known.some((texts) => (isForUser ? texts.resembles(words) : texts.holds(deed))) ? [] : words
  })
}

/** What the model was given is what the messages to it say. */
export function doubtAnswer(answer: string, messages: readonly ChatMessage[]): string[] {
  const given = outgoingText(messages.filter(({ role }) => role === 'user'))
  return findUnfounded(answer, [new KnownTexts(given)], 'text')
}

/** Below a document stands the day of its writing, and within it 今天 or 截至 tells it. */
function isToday(text: string, { kind, value, start, end }: Fact): boolean {
  const today = localDateString(Date.now())
  if (value !== (kind === 'day' ? dayKey(today) : today)) return false
  const [line = ''] = text.slice(0, start).split('\n').slice(-1)
  return (
    /(?:今[天日]|截[至止]|[暂计算]至)[^，。；]{0,6}$/.test(line) || /^\s*$/.test(line + text.slice(end).split('\n', 1))
  )
}
