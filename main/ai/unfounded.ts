// What a model says and nothing bears out: dates, numbers, sums, parties, articles and quotations that stand neither in what
// it was given nor in the articles that it cites. The lawyer is told of them below the text, everywhere in the same words.

import type { ChatMessage } from '../../shared/ai/chat'
import { localDateString } from '../../shared/base/dates'
import { type Fact, type FactKind, findFacts } from '../../shared/documents/facts'
import { extractLawRefs } from '../../shared/library/lawRefSpans'
import { discoverMaskTerms } from '../privacy/partyDiscovery'
import { Arithmetic } from './arithmetic'
import { dayKey, KnownTexts, listKeys } from './knownTexts'
import { outgoingText } from './outgoingText'
import { installedHooks } from './transportHooks'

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
  // 车牌尾号7K2
  if (kind === 'code') return /\d{6}/.test(value) || /号码?[：:为是]?$/.test(written.slice(0, start))
  // Of a hearing. Others are often proposed: 我们定在9:30.
  if (kind === 'hour')
    return /庭[^。；\n]{0,20}$/.test(written.slice(0, start)) || /^[^。；\n]{0,20}庭/.test(written.slice(end))
  if (kind === 'span') return /^\d{4}年$/.test(value) && /^出?生/.test(written.slice(end))
  return CERTAIN.includes(kind)
}

const MAX_SENTENCE_CHARS = 200

/** Of the law, supposed or proposed: none of these says what has happened. */
function isGeneral(written: string, { kind, start, end }: Fact): boolean {
  const before = written.slice(Math.max(0, start - MAX_SENTENCE_CHARS), start).replace(/^.*[。；;\n]/s, '')
  const [behind = ''] = written.slice(end, end + MAX_SENTENCE_CHARS).split(/[。；;\n]/, 1)
  if (/建议|起点|如果|假[如设]|[例比]如/.test(before)) return true
  if (kind === 'amount') return /^以[上下内]/.test(behind) || /(?:超过|元[至到])$/.test(before)
  return (kind === 'date' || kind === 'day') && /施行|实施|司法解释|修[正订]/.test(before + behind)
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
    (isText && !isCertain(written, fact) && !known.some((texts) => texts.tellsOtherwise(written, fact))) ||
    (fact.kind === 'code' && fact.value.length < 3) ||
    listKeys(fact).every(isKnown) ||
    arithmetic.isToldWithoutYear(fact) ||
    articles.has(fact) ||
    isClause(written, fact, known) ||
    isToday(written, fact) ||
    // What a letter demands is no fact.
    /本[函通][^，。；]{0,9}$/.test(written.slice(0, fact.start))
  const told = isText ? facts.filter((fact) => !isGeneral(written, fact)) : facts
  const invented = dropFollowing(written, told, isFounded, arithmetic)
  const numbers = invented.map((fact) => {
    const { value, start, end } = fact
    // 三年 may stand at other places too: here it is 有期徒刑三年.
    const [name = ''] = (isText && !isCertain(written, fact) && /[一-龥]{1,4}$/.exec(written.slice(0, start))) || []
    return name + written.slice(start, end).trim() + (isMoment(value) ? '（只是消息的时间）' : '')
  })
  return [...new Set([...numbers, ...findStrangers(written, known), ...findFalseQuotations(written, known)])]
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

/** Of a contract, whose clauses have their numbers in many ways. */
function isClause(written: string, { kind, value, start }: Fact, known: readonly KnownTexts[]): boolean {
  if (kind !== 'article' || written.charAt(start) !== '第') return false
  return known.some((texts) => texts.hasHeading(Number(/\d+/.exec(value))))
}

/** The text of each article that the library has. One without a title is of the law that was cited last, or of one that is named
 *  in other words. Of that, and of a law that the library lacks, nothing can be told: in a text such articles count as they stand. */
function readCitedArticles(text: string, facts: readonly Fact[], isText: boolean): Map<Fact, string> {
  const { readArticle } = installedHooks
  const refs = extractLawRefs(text)
  const articles = facts.flatMap((fact): [Fact, string][] => {
    if (fact.kind !== 'article') return []
    const law = refs.findLast(({ start }) => start < fact.end)
    const read = (articleNumber: number) => law && readArticle?.({ lawTitle: law.lawTitle, articleNumber })
    const found = read(Number(/\d+/.exec(fact.value)))
    if (found !== undefined) return [[fact, found]]
    const isTitled = law !== undefined && law.end > fact.start
    const isOpen = isTitled ? read(1) === undefined : !isOfContract(text, fact)
    return isText && isOpen ? [[fact, '']] : []
  })
  return new Map(articles)
}

/** 合同第六条写明, 第八条约定的违约金 */
function isOfContract(text: string, { start, end }: Fact): boolean {
  return /(?:合同|协议|章程)$/.test(text.slice(0, start)) || /^(?:约定|写明)/.test(text.slice(end))
}

function findStrangers(text: string, known: readonly KnownTexts[]): string[] {
  const { force = [], isStatuteVocabulary } = installedHooks.readMaskRules?.() ?? {}
  // A pseudonym comes back as the full name.
  const isParty = (name: string) => force.some(({ value }) => value.includes(name))
  const isKnown = (words: string) => isParty(words) || known.some((texts) => texts.holds(words))
  return discoverMaskTerms(text, isStatuteVocabulary).flatMap(({ kind, value }) => {
    // What stands beside a name is easily taken for a part of it.
    const parts = kind === 'company' ? listEnds(value) : [value.slice(0, 2), value.slice(-2)]
    const isNobody = kind === 'company' ? !FIRM.test(value) : ANYBODY.test(value)
    return isNobody || parts.some(isKnown) ? [] : value
  })
}

/** 保险公司 is any of them. */
const FIRM = /[^\s]{2}(?:有限(?:责任)?公司|股份公司|事务所|集团)$/
const ANYBODY = /^(?:张三|李四|王五|赵六|.某.?)/

function listEnds(name: string): string[] {
  const shortest = (FIRM.exec(name)?.[0] ?? name).length
  return Array.from({ length: Math.max(1, name.length - shortest + 1) }, (_, start) => name.slice(start))
}

const QUOTATION = /“([^“”]{4,})”/g
/** Shorter words may be only set off. */
const MIN_QUOTED = 10
/** Somebody, or some paper, has said so, and perhaps more before it. */
const SOURCE = /(?:规定|约定|载明|注明|记载|认为|理由[是为]|[称说]|[条约同书]中?)的?[，：]?(?:“[^“”]*”[，、和及与]?)*$/
/** New wording that the model proposes. */
const PROPOSAL = /(?:改|换|修订|建议|增加|补充|表述)[^“”，。；\n]{0,12}$/

/** Those with a source, and those that a text has in nearly the same words. */
function findFalseQuotations(text: string, known: readonly KnownTexts[]): string[] {
  return [...text.matchAll(QUOTATION)].flatMap(({ 1: quoted = '', index }) => {
    const before = text.slice(0, index)
    const hasSource = SOURCE.test(before)
    if (PROPOSAL.test(before) || (quoted.length < MIN_QUOTED && !hasSource)) return []
    const parts = quoted.split(/…+|\.{3,}/).filter((part) => !known.some((texts) => texts.quotes(part)))
    return parts.filter((part) => hasSource || known.some((texts) => texts.resembles(part)))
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
