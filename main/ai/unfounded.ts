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

type Reading = {
  /** A list of evidence does so, by the moments at which they were written. */
  quotesMessages?: boolean
  /** Of an answer. What is stored is read more strictly. */
  isAnswer?: boolean
}

/** Answers hold many that are true and that nobody wrote down, such as 三年 and 二倍: doubts on them would hide the one that matters. */
const USUALLY_TRUE: readonly FactKind[] = ['span', 'share', 'interestRate']

/** In the order of the text, as they are written there. */
export function findUnfounded(
  written: string,
  given: readonly KnownTexts[],
  { quotesMessages = false, isAnswer = false }: Reading = {},
): string[] {
  const facts = findFacts(written)
  const articles = readCitedArticles(written, facts)
  const known = [...given, new KnownTexts(...articles.values())]
  const isMoment = (key: string) => known.some(({ stampKeys }) => stampKeys.has(key))
  const isKnown = (key: string) => known.some(({ keys }) => keys.has(key)) || (quotesMessages && isMoment(key))
  const arithmetic = new Arithmetic(facts, known)
  const invented = facts.filter((fact) => {
    const before = written.slice(0, fact.start)
    const isFounded =
      (isAnswer && USUALLY_TRUE.includes(fact.kind)) ||
      (fact.kind === 'code' && fact.value.length < 3) ||
      listKeys(fact).every(isKnown) ||
      articles.has(fact) ||
      isToday(written, fact) ||
      // What a letter demands is no fact.
      /本[函通][^，。；]{0,9}$/.test(before) ||
      arithmetic.explains(fact, /[约近]$/.test(before))
    if (isFounded) arithmetic.learn(fact)
    return !isFounded
  })
  const numbers = invented.map(({ value, start, end }) => {
    return written.slice(start, end).trim() + (isMoment(value) ? '（只是消息的时间）' : '')
  })
  return [...new Set([...numbers, ...findStrangers(written, known), ...findFalseQuotations(written, known)])]
}

/** The text of each article that the library has. One without a title is of the law that was cited last. */
function readCitedArticles(text: string, facts: readonly Fact[]): Map<Fact, string> {
  const refs = extractLawRefs(text)
  const articles = facts.flatMap((fact): [Fact, string][] => {
    const law = fact.kind === 'article' && refs.findLast(({ start }) => start < fact.end)
    const articleNumber = Number(/\d+/.exec(fact.value))
    const found = law ? installedHooks.readArticle?.({ lawTitle: law.lawTitle, articleNumber }) : undefined
    return found === undefined ? [] : [[fact, found]]
  })
  return new Map(articles)
}

function findStrangers(text: string, known: readonly KnownTexts[]): string[] {
  const { force = [], isStatuteVocabulary } = installedHooks.readMaskRules?.() ?? {}
  const names = discoverMaskTerms(text, isStatuteVocabulary).map(({ value }) => value)
  // A pseudonym comes back as the full name.
  const isParty = (name: string) => force.some(({ value }) => value.includes(name))
  return names.filter((name) => !isParty(name) && !known.some((texts) => texts.holds(name)))
}

/** A shorter one may be a word that is only set off. */
const QUOTATION = /“([^“”]{10,})”/g

function findFalseQuotations(text: string, known: readonly KnownTexts[]): string[] {
  const quotations = [...text.matchAll(QUOTATION)].flatMap(({ 1: quoted = '' }) => quoted.split(/…+|\.{3,}/))
  return quotations.filter((quoted) => !known.some((texts) => texts.quotes(quoted)))
}

/** What the model was given is what the messages to it say. Undefined when all of the answer is founded. */
export function doubtAnswer(answer: string, messages: readonly ChatMessage[]): string | undefined {
  const given = outgoingText(messages.filter(({ role }) => role === 'user'))
  return describeUnfounded(findUnfounded(answer, [new KnownTexts(given)], { isAnswer: true }))
}

/** Undefined when there is nothing to say. */
export function describeUnfounded(unfounded: readonly string[]): string | undefined {
  return unfounded.length > 0 ? `请核对，材料和所引法条里没有：${unfounded.join('、')}。` : undefined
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
