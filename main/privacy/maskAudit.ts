// Reads what a model is about to receive, after masking, and tells what may still name somebody and which kinds of
// sensitive personal information it touches. It replaces nothing.

import type { MaskRisk, SensitiveHit } from '../../shared/privacy/egress'
import { isValidIdCard, isValidLuhn, isValidUscc } from '../../shared/privacy/identifiers'
import { callsAnybody, isPreposition, isTitle } from './addresses'
import { anyWord } from './anyWord'
import {
  ACTOR_CUES,
  CANDIDATE_NOISE,
  COMMON_WORDS,
  GENERIC_COMPANY,
  INSTITUTIONS,
  LABEL_TAIL,
  LEFT_CONNECTOR,
  NICKNAMES,
  NOT_NAME_TAIL,
  SENSITIVE_CATEGORIES,
  TITLE_WORDS,
  TRADE_WORDS,
} from './auditWords'
import { isSentenceWord } from './companyNames'
import { isEverybodys } from './judgedNames'
import { findBrokenCompanies, findNicknames } from './leftoverNames'
import type { MaskState } from './masking'
import { readNames } from './nameReader'
import { blankEmoji, CJK } from './partyLabels'
import { GENERIC_CORE, ROLE_FOLLOWING_TERM, SURNAMES } from './partyWords'
import { isOrdinaryWord, startsWord } from './personShape'
import { asWritten, toSimplified } from './simplified'
import { STATUTE_WORDS } from './statuteWords'
import { divideIntoWords, isDictionaryWord } from './textWords'
import { findEach, findFirst, findWords, replaceWords } from './wordSearch'

/**
 * All of them, the gravest first. `tokens` are the pseudonyms and placeholders that masking has put into the text. A word that
 * `isStatuteVocabulary` confirms names nobody, such as 技术咨询.
 */
export function findMaskRisks(
  maskedText: string,
  tokens: readonly string[],
  isStatuteVocabulary: (term: string) => boolean = () => false,
): MaskRisk[] {
  const text = stripOwnOutput(maskedText, tokens)
  const risks = new Map<string, MaskRisk>()
  for (const { find, reason, canAddTerm } of RULES) {
    for (const found of find(text, isStatuteVocabulary, { maskedText, tokens })) {
      if (risks.has(found) || (canAddTerm && isStatuteVocabulary(found))) continue
      risks.set(found, { text: found, reason, canAddTerm })
    }
  }
  const names = [...risks.values()].flatMap((risk) => (risk.canAddTerm ? risk.text : []))
  const weights = weighNames(names, maskedText)
  return [...risks.values()].filter(({ text, canAddTerm }) => !canAddTerm || (weights.get(text) ?? 0) > LEAST)
}

/** How likely each is a name where that is clearest: 老陈 is somebody, and nobody in 老陈醋. */
function weighNames(names: readonly string[], text: string): ReadonlyMap<string, number> {
  const around = findWords(text, names).map(({ word, start }) => {
    // From the beginning of a clause: the 权代持 of 股权代持 would be somebody.
    const before = text.slice(Math.max(0, start - REACH), start)
    return before.slice(before.search(/[，。；\n]/) + 1) + text.slice(start, start + word.length + REACH)
  })
  return readNames(around.join('\n'), 1).weigh(names)
}

/** Below it hardly one is a name. */
const LEAST = 0.5
/** So many characters on both sides tell whether it is one. */
const REACH = 32

/** What the pass was unsure of, then what the audit finds; each word once, since the first reason tells more. */
export function listRisks(
  { doubts, byToken }: Pick<MaskState, 'doubts' | 'byToken'>,
  payload: string,
  isStatuteVocabulary?: (term: string) => boolean,
): MaskRisk[] {
  const risks = new Map<string, MaskRisk>()
  const simplified = toSimplified(payload)
  const found = findMaskRisks(simplified, [...byToken.keys()], isStatuteVocabulary)
  // A ship or an account has its label by now.
  const open = doubts.filter(({ text }) => findFirst(payload, text) >= 0)
  for (const risk of [...open, ...found.map((one) => ({ ...one, text: asWritten(one.text, simplified, payload) }))]) {
    if (!risks.has(risk.text)) risks.set(risk.text, risk)
  }
  return [...risks.values()]
}

/** Placeholders count: 【病历号1】 tells of a medical record. */
export function findSensitiveCategories(maskedText: string): SensitiveHit[] {
  const text = toSimplified(maskedText)
  return SENSITIVE_CATEGORIES.flatMap(({ category, note, words }) => {
    const samples = words.filter((word) => findFirst(text, word) >= 0).slice(0, 4)
    return samples.length > 0 ? [{ category, note, samples }] : []
  })
}

/** The text with a blank for each pseudonym, placeholder and public body. */
export function stripOwnOutput(text: string, tokens: readonly string[]): string {
  return replaceWords(blankEmoji(text).replace(PLACEHOLDER, ' ').replace(INSTITUTION, ' '), tokens, () => ' ')
}

const SURNAME = `[${[...SURNAMES].join('')}]`
const PLACEHOLDER = /【[^】]{1,12}】/g
const INSTITUTION = new RegExp(`[${CJK}]{0,6}(?:${INSTITUTIONS.join('|')})`, 'g')

const COMPANY = new RegExp(`[${CJK}A-Za-z0-9（）()·&-]{2,30}?(?:有限公司|有限责任公司|事务所)`, 'g')
const LEGAL_FORM = /(?:股份|集团)?有限(?:责任)?公司$|(?:律师|会计师|税务师)?事务所$/
/** What of a sentence stands before a name. Within it, it needs four more characters: 祥和智能 is a name too. */
const SENTENCE_START =
  /^(?:.*(?:[的了在与和及并将被向从对给把由为是]|公司)(?=.{4})|[的了在与和及并将被向从对给把由为是后]+)/
const ONLY_GENERIC_WORDS = new RegExp(
  `^(?:${[...GENERIC_CORE, ...GENERIC_COMPANY, ...ROLE_FOLLOWING_TERM].join('|')})*$`,
)
const TITLED_PERSON = new RegExp(`${SURNAME}(?:${TITLE_WORDS.join('|')})`, 'g')
const PERSON = new RegExp(`${SURNAME}[${CJK}]{1,2}`, 'g')
const ACTOR_CUE = anyWord(ACTOR_CUES)
/** Kevin的意思, Priya昨晚回的 */
const FOREIGN_ACTOR = new RegExp(
  `(?<![A-Za-z])[A-Z][a-z]{2,}(?= ?(?:${ACTOR_CUES.filter((cue) => !/[a-z]/.test(cue)).join('|')}|的意思|[昨今明]|回[复了的]|[那这]边))`,
  'g',
)
/** 王建军：下周一定。 A label such as 车牌号： is none. */
const SPEAKER = new RegExp(`^(${SURNAME}[${CJK}]{2})[：:]`, 'gm')
const SHORT_COMPANY = new RegExp(`[${CJK}]{2,4}(?:${TRADE_WORDS.join('|')})(?!费|[${CJK}]{0,6}(?:公司|事务所))`, 'g')
/** Of a person, a card, or a company's credit code. */
const LONG_NUMBER = /(?<!\d)(?:\d{17}[Xx]|\d{15,19})(?![\dXx])|(?<![\dA-Z])[\dA-Z]{2}\d{6}[\dA-Z]{10}(?![\dA-Z])/g
const isRightNumber = (number: string) => [isValidIdCard, isValidLuhn, isValidUscc].some((isValid) => isValid(number))
/** In JSON neither the member behind a text such as "收款账号" belongs to it, nor is a member's name anybody's account. */
const ACCOUNT_NAME =
  /(?:微信|[Qq][Qq]|账号|帐号|用户名)(?:(?!\\?"[,}\]])[^\n]){0,6}?([A-Za-z][A-Za-z0-9_.-]{4,29})(?![\w.-]*\\?":)/g

type Sent = { maskedText: string; tokens: readonly string[] }
type Rule = Omit<MaskRisk, 'text'> & {
  find: (text: string, isStatuteVocabulary: (term: string) => boolean, sent: Sent) => string[]
}

const RULES: Rule[] = [
  { find: findFullCompanies, reason: '疑似企业全称，自动识别没有认出', canAddTerm: true },
  {
    find: (_text, _isStatuteVocabulary, { maskedText, tokens }) => findBrokenCompanies(maskedText, tokens),
    reason: '疑似企业名称没有换全，化名前还留着这几个字',
    canAddTerm: true,
  },
  {
    find: (text) => [...findTitledPersons(text), ...findNicknames(text)],
    reason: '疑似姓氏加职务称呼，不是完整姓名，自动识别不敢认',
    canAddTerm: true,
  },
  {
    find: (text) => NICKNAMES.filter((word) => text.includes(word)),
    reason: '疑似绰号，自动识别不敢认',
    canAddTerm: true,
  },
  {
    find: findActingPersons,
    reason: '疑似姓名，反复出现且像在做事，但没有「原告」「甲方」这类角色词',
    canAddTerm: true,
  },
  {
    find: (text) => [...text.matchAll(FOREIGN_ACTOR)].map(([name]) => name),
    reason: '疑似外文姓名，没有全名或称谓，自动识别不敢认',
    canAddTerm: true,
  },
  { find: findShortCompanies, reason: '疑似企业简称，没有「有限公司」这类后缀，自动识别认不出', canAddTerm: true },
  {
    // While masking is off.
    find: (text) => (text.match(LONG_NUMBER) ?? []).filter(isRightNumber),
    reason: '证件、银行卡号或信用代码，没有替换',
    canAddTerm: false,
  },
  {
    find: (text) => text.match(LONG_NUMBER) ?? [],
    reason: '疑似证件或银行卡号，但校验位不符，可能是转写错误',
    canAddTerm: false,
  },
  {
    find: (text) => [...text.matchAll(ACCOUNT_NAME)].map(([, name = '']) => name),
    reason: '疑似社交或登录账号，字段写法没对上自动规则',
    canAddTerm: false,
  },
]

function findFullCompanies(text: string, isStatuteVocabulary: (term: string) => boolean): string[] {
  const names = [...text.matchAll(COMPANY)].map(([found]) => found.replace(SENTENCE_START, ''))
  return [...new Set(names)].filter((name) => {
    const core = name.replace(LEGAL_FORM, '')
    const isNamed = core.length >= 2 && !/某|的$/.test(core) && !ONLY_GENERIC_WORDS.test(core)
    return isNamed && !isEverybodys(name) && !isStatuteVocabulary(name)
  })
}

function findTitledPersons(text: string): string[] {
  return [...text.matchAll(TITLED_PERSON)]
    .filter(
      ({ index, 0: found }) =>
        !COMMON_WORDS.has(found) &&
        !isOrdinaryWord(found) &&
        !isTitle(found) &&
        callsAnybody(text, index, found) &&
        // 和律师谈
        ![0, 1].some((more) => {
          const end = index + found.length + more
          return isPreposition(text.slice(index, end), text.slice(end, end + 2))
        }) &&
        startsAtBoundary(text, index) &&
        // 和哥哥
        text.charAt(index + found.length) !== found.slice(-1),
    )
    .map(([found]) => found)
}

/** Only names of three characters that occur twice and act: two characters are too often a word. */
function findActingPersons(text: string): string[] {
  const actors = findActors(text)
  return [...text.matchAll(PERSON)].flatMap((match) => {
    const value = withoutNoise(match[0])
    const isName =
      value.length === 3 &&
      actors.has(value) &&
      !COMMON_WORDS.has(value.slice(0, 2)) &&
      !NOT_NAME_TAIL.has(value.charAt(2)) &&
      startsAtBoundary(text, match.index + match[0].length - value.length)
    const [, again] = isName ? findEach(text, value) : []
    return again ? [value] : []
  })
}

/** The three characters before each cue, and whoever has lines of his own in a chat or a record. */
function findActors(text: string): Set<string> {
  const actors = [...text.matchAll(ACTOR_CUE)].map(({ index }) => text.slice(Math.max(0, index - 3), index))
  const speakers = [...text.matchAll(SPEAKER)].flatMap(([, name = '']) =>
    LABEL_TAIL.has(name.charAt(2)) || STATUTE_WORDS.has(name.slice(0, 2)) ? [] : name,
  )
  return new Set([...actors, ...speakers])
}

function findShortCompanies(text: string): string[] {
  return [...text.matchAll(SHORT_COMPANY)].flatMap((match) => {
    const value = withoutNoise(match[0])
    // 律师咨询
    const isNamed =
      value.length >= 3 &&
      !GENERIC_COMPANY.some((word) => value.startsWith(word)) &&
      !isTitle(value.slice(0, 2)) &&
      !/[贵我本该]司|[您你我他她]/.test(value) &&
      !isPhrase(value)
    return isNamed && startsAtBoundary(text, match.index + match[0].length - value.length) ? [value] : []
  })
}

/** 又说是物流 and 订单物流: who is called by words alone, the reader of names has found. */
function isPhrase(value: string): boolean {
  const parts = divideIntoWords(value)
  return parts.some(isSentenceWord) || parts.every((part) => part.length > 1 && isDictionaryWord(part))
}

function withoutNoise(candidate: string): string {
  const start = [...candidate].findIndex((character) => !CANDIDATE_NOISE.has(character))
  return start < 0 ? '' : candidate.slice(start)
}

function startsAtBoundary(text: string, index: number): boolean {
  const before = text.charAt(index - 1)
  return !/[\u4e00-\u9fa5]/.test(before) || (LEFT_CONNECTOR.has(before) && startsWord(text, index))
}
