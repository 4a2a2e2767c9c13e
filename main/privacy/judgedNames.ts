// Decides what becomes of the words that the reader takes for names: they are replaced, the user is asked, or they stay.

import { readAddress, TITLE_END } from './addresses'
import { PAYMENT_SERVICE } from './labelledNames'
import type { MaskTerm } from './maskTerms'
import type { ReadName } from './nameReader'
import { GENERIC_CORE, NOT_IN_ORG_NAME, ROLE_FOLLOWING_TERM } from './partyWords'
import { isOrdinaryWord, splitWords } from './personShape'
import { STATUTE_WORDS } from './statuteWords'

export type JudgedNames = {
  terms: MaskTerm[]
  /** Whoever is called by less than a name, or by a word: 虞女士, 石头. */
  called: MaskTerm[]
  identifiers: Map<string, string>
  unsure: string[]
}

type Context = {
  /** The text without the names in `known`. */
  rest: string
  known: readonly string[]
  isVocabulary: (term: string) => boolean
}

export function judgeNames(found: readonly ReadName[], context: Context): JudgedNames {
  const names = found.flatMap(cutName).filter((name) => couldBeName(name, context))
  const terms: MaskTerm[] = []
  const called: MaskTerm[] = []
  const identifiers = new Map<string, string>()
  const unsure: string[] = []
  for (const name of names) {
    const { kind, word } = name
    if (kind === 'identifier') identifiers.set(word, '编号')
    else if (!isSure(name)) unsure.push(...(kind === 'address' ? [] : [word]))
    else if (kind === 'address') identifiers.set(word, '地址')
    else {
      const isCalled =
        kind === 'person' && (readAddress(word) !== null || (isOrdinaryWord(word) && !/[A-Z]/.test(word)))
      const list = isCalled ? called : terms
      list.push({ value: word, kind })
    }
  }
  return { terms, called, identifiers, unsure }
}

/** 热合曼经理 is 热合曼, 张三丰诉李四 are two, and 解聘恒泰物业 is 恒泰物业. */
function cutName(name: ReadName): ReadName[] {
  if (name.kind === 'company') return [{ ...name, word: name.word.replace(VERB_BEFORE, '') }]
  if (name.kind !== 'person') return [name]
  return name.word.split(BETWEEN_NAMES).map((word) => ({ ...name, word: word.replace(AROUND_NAME, '') }))
}

const BETWEEN_NAMES = /诉|(?<=[a-z])[和与](?=[A-Z])/
const AROUND_NAME = new RegExp(`^(?:Mr|Ms|Mrs|Miss|Dr|Prof)\\.? (?=[A-Z]\\S* )|${TITLE_END.source}`, 'g')

const VERB_BEFORE = new RegExp(`^(?:${NOT_IN_ORG_NAME.join('|')})(?=..)`)

function couldBeName(name: ReadName, { rest, known, isVocabulary }: Context): boolean {
  const { kind, word, most } = name
  // Nor 12345, which everybody calls.
  if (kind === 'identifier') return /\d.*\d.*\d/.test(word) && word.length > 4 && most > 0.4 && !isVocabulary(word)
  // 锦江区 and 沟南村 are part of an office's name too.
  if (kind === 'address') return /\p{L}/u.test(word) && /\d|.{5}/.test(word) && !isVocabulary(word)
  // Neither docx nor a number, nor 欧阳某某.
  const isNone =
    word.length < 2 || /^[a-z]+$|^\d{6}|某/.test(word) || rest.includes(`${word}某`) || PAYMENT_SERVICE.test(word)
  return (
    !isNone &&
    (most > 0.8 || !isTerm(word)) &&
    !known.some((other) => isPartOf(name, other, rest)) &&
    !isVocabulary(withNeighbours(rest, word))
  )
}

/** It will be replaced wherever it stands: of a word, each place counts. */
function isSure({ kind, word, most, least }: ReadName): boolean {
  // 和解思路 is made of words, and 小刘总 would take 刘总 along.
  const isPhrase =
    kind === 'person' &&
    /^\p{Script=Han}{4}$/u.test(word) &&
    splitWords(word).every((part) => part.length === 2 && isOrdinaryWord(part))
  const isJunior = /^[老小]/.test(word) && readAddress(word.slice(1))?.isSurname
  if (isTerm(word) || isPhrase || isJunior) return false
  return isOrdinaryWord(word) ? most >= 0.8 && least >= 0.5 : most >= 0.6 && least >= 0.05
}

/** 小贷, 陈述 */
const isTerm = (word: string) =>
  GENERIC_CORE.includes(word) || ROLE_FOLLOWING_TERM.includes(word) || STATUTE_WORDS.has(word)

/** 王氏集团 names no 王氏. 鲜又多 alone is short for a company, though. */
function isPartOf({ kind, word }: ReadName, name: string, rest: string): boolean {
  // 张　三
  const isInside = name.includes(word.replace(/\s/g, '')) && (kind !== 'company' || !rest.includes(word))
  return isInside || isTitled(word, name) || (name.endsWith('公司') && word.includes(name))
}

/** 庞大海院长 and 经理庞大海 are 庞大海, but 李明华 is not 李明. */
function isTitled(word: string, name: string): boolean {
  const title = word.startsWith(name) ? word.slice(name.length) : word.endsWith(name) ? word.slice(0, -name.length) : ''
  return title.length > 1 && isOrdinaryWord(title)
}

/** The library finds nothing shorter than three characters, and 和平 is somebody in 和平说. */
function withNeighbours(text: string, word: string): string {
  const start = text.indexOf(word)
  return word.length > 3 ? word : text.slice(Math.max(0, start - 1), start + word.length + 1).trim()
}
