// Tells where a person's name ends in a run of characters, and whether the run begins with a name at all. The words of the
// language decide, as the segmenter of the platform knows them: 李四民间借贷 is 李四 and 民间 借贷, 左腿骨折 is nobody.

import { isEverydayWord } from './everydayWords'
import { EVERYDAY_SURNAMES, isGivenCharacter, SELDOM_ALONE } from './nameCharacters'
import { CJK } from './partyLabels'
import { COMPOUND_SURNAMES, characters, NAME_FOLLOWER, NOT_IN_NAME, SURNAMES, words } from './partyWords'
import { remember } from './remember'

/** The segmenter doesn't know these. */
const LEGAL_WORDS = words(
  '承揽 居间 析产 分家 典当 名下 讼争 涉案 案涉 立案 举证 质证 受让 出借 借给 转给 房源 来所 来电 来函 来访 曾因 曾于 曾在',
)
const NO_NAME = new RegExp(`[${[...NOT_IN_NAME].join('')}]`)
/** 李和平 alone. In a sentence 李和 would be 李 and somebody. */
const HARMONY = /^.和.$/
/** Behind a name they are words of their own: 李国平等人 is no 平等, and 陈志远因 no 远因. */
export const ALWAYS_APART = characters('与和及等诉因于系在的将对向是被为从由已未称说到来去把让给')

const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })

/** 罗某租赁合同: the judgment has its own. */
const OWN_PSEUDONYM = /^[\u4e00-\u9fa5]某{1,2}(?:[甲乙丙丁戊](?![方公]))?/
/** 高峰民间借贷纠纷: the parties stand right before the cause of action. */
const CASE_TITLE = /^[\u4e00-\u9fa5]{2,16}?(?:纠纷|争议|一案)/
const CJK_RUN = new RegExp(`^[${CJK}]*`)
/** So far the words behind a name are looked at. */
const REACH = 6

/** The name with which the text begins, or null. */
export function readPersonName(text: string): string | null {
  const pseudonym = OWN_PSEUDONYM.exec(text)?.[0]
  if (pseudonym) return SURNAMES.has(text.charAt(0)) ? pseudonym : null
  const run = CJK_RUN.exec(text.slice(0, 4 + REACH))?.[0] ?? ''
  const letters = [...run]
  const isCompound = COMPOUND_SURNAMES.has(run.slice(0, 2))
  const surnameLength = isCompound ? 2 : 1
  if (!isCompound && !SURNAMES.has(run.charAt(0))) return null
  const candidates = [surnameLength + 2, surnameLength + 1]
    .filter((length) => length <= letters.length)
    .map((length) => letters.slice(0, length).join(''))
    .filter((name) => !NO_NAME.test(name.slice(surnameLength)) || (run === name && HARMONY.test(name)))
    // 被告向法院 is no 向法院, but 向明阳 is one.
    .filter(
      (name) =>
        !NO_NAME.test(name.charAt(0)) ||
        (name.length === 3 && !isOrdinaryWord(name.slice(1))) ||
        // 其子应浩，
        (run === name && hasTypicalGivenName(name) && !isOrdinaryWord(name)),
    )
    .map((name) => ({ name, cost: costOf(name.slice(surnameLength), run.slice(name.length)) }))
  const [best] = candidates.sort((a, b) => a.cost - b.cost)
  if (!best) return null
  const isInTitle = CASE_TITLE.test(text.slice(best.name.length))
  return isCompound || looksLikeName(best.name, run, isInTitle) ? best.name : null
}

/** A single word of the language, such as 待定 or 现金. Of two characters only an everyday one: the segmenter knows 晓英 too. */
export function isOrdinaryWord(text: string): boolean {
  return text.length === 2 ? isEverydayWord(text) : firstWord(text) === text
}

/** The less, the better the words fall apart behind the name. */
function costOf(given: string, rest: string): number {
  const rare = [...given].filter((character) => !isGivenCharacter(character)).length
  if (!rest) return rare * 3 - 2
  const words = splitWords(rest.slice(0, REACH))
  const loose = words.filter((word) => word.length === 1 && !NAME_FOLLOWER.has(word) && !NOT_IN_NAME.has(word)).length
  return rare * 3 + (cutsWord(given, rest) ? 2.5 : 0) + words.length * 0.5 + loose * 1.5
}

function cutsWord(name: string, rest: string): boolean {
  return !ALWAYS_APART.has(rest.charAt(0)) && firstWord(name.slice(-1) + rest.slice(0, REACH)).length > 1
}

/** The words of a short text. Several searches ask about the same place, and the segmenter is slow. */
export const splitWords = remember((text): readonly string[] => {
  const legal = LEGAL_WORDS.find((word) => text.startsWith(word)) ?? ''
  const found = Array.from(segmenter.segment(text.slice(legal.length)), ({ segment }) => segment)
  return legal ? [legal, ...found] : found
}, 30_000)

/** False within a word: 妇女儿童 has no 女儿. */
export function startsWord(text: string, start: number): boolean {
  const from = Math.max(0, start - 4)
  return listWordStarts(text.slice(from, start + 4)).includes(start - from)
}

const listWordStarts = remember((text) => Array.from(segmenter.segment(text), ({ index }) => index), 30_000)

/** 李明 in 小李明天来, and 陈光明 in 陈光明天还钱 where `shorter`, 陈光, is known too: the next word begins before the name ends. */
export function reachesIntoNextWord(text: string, name: string, start: number, shorter: string): boolean {
  if (name.length > 3 || !SURNAMES.has(name.charAt(0))) return false
  const rest = text.slice(start + name.length, start + name.length + REACH)
  if (!/^\p{Script=Han}/u.test(rest)) return false
  // Nobody says 老 before a whole name. But 从小李明就 has the word 从小, and 发小李明天天来 has 发小.
  const isNickname =
    /(?<![发妻老])小$|老$/.test(text.slice(Math.max(0, start - 2), start)) && startsWord(text, start - 1)
  return (isNickname && goesOnBehindSurname(name, rest)) || (shorter !== '' && endsBefore(name, rest, shorter))
}

/** 老王|刚走, 小李|明天来, 小张|建设工程款 */
function goesOnBehindSurname(name: string, rest: string): boolean {
  if (name.length === 3) return isOrdinaryWord(name.slice(1))
  return cutsWord(name, rest) || (!isOrdinaryWord(name) && (ADVERBS.has(name.slice(-1)) || /^[了过]/.test(rest)))
}

const ADVERBS = characters('刚正光全才在和用来到')

/** But 陈光明日后再说 and 陈光明均认可 tell of 陈光明. */
function endsBefore(name: string, rest: string, shorter: string): boolean {
  return (
    name.length === 3 &&
    hasTypicalGivenName(name) &&
    isEverydayWord(name.slice(-1) + rest.charAt(0)) &&
    !isEverydayWord(rest.slice(0, 2)) &&
    !rest.startsWith('均') &&
    readPersonName(name + rest) === shorter
  )
}

function firstWord(text: string): string {
  return splitWords(text)[0] ?? ''
}

function looksLikeName(name: string, run: string, isInTitle: boolean): boolean {
  const isEveryday = EVERYDAY_SURNAMES.has(name.charAt(0))
  const isWord = firstWord(run).length > 1
  const rest = run.slice(name.length)
  // 证人经传唤, 翻译人员通晓当地语言. 原告高峰与 is clear.
  const runsOn = rest !== '' && !ALWAYS_APART.has(rest.charAt(0)) && (isWord || cutsWord(name, rest))
  if (isEveryday && runsOn && !isInTitle) return false
  // 其母万水英）
  if (rest === '' && name.length === 3 && !isWord && !isOrdinaryWord(name.slice(1))) return true
  if (hasTypicalGivenName(name)) return !((isWord || isEveryday) && SELDOM_ALONE.has(name.slice(1)))
  return !isEveryday && !isWord
}

/** The surname isn't looked at. */
export function hasTypicalGivenName(name: string): boolean {
  return [...name.slice(1)].every(isGivenCharacter)
}

/** For two or three characters that stand where a name is expected: 向东 and 李和平 are one there, and so is 逯建华. */
export function couldBeName(value: string): boolean {
  if (COMPOUND_SURNAMES.has(value)) return false
  if (hasTypicalGivenName(value)) return SURNAMES.has(value.charAt(0)) || (value.length === 3 && !isOrdinaryWord(value))
  return SURNAMES.has(value.charAt(0)) && !EVERYDAY_SURNAMES.has(value.charAt(0)) && !isOrdinaryWord(value)
}

/** 中禾 is no name in 其中禾苗. */
export function hasClearEdges(text: string, start: number, end: number): boolean {
  // 由朱 is no word, whatever the segmenter says.
  let position = ALWAYS_APART.has(text.charAt(start - 1)) ? start : Math.max(0, start - 6)
  // 沈总和陆一舟: there is no 总和.
  const stop = /[和与及]/.test(text.charAt(end)) ? end : end + 6
  for (const word of splitWords(text.slice(position, stop))) {
    const next = position + word.length
    if ((position < start && next > start) || (position < end && next > end)) return false
    position = next
  }
  return true
}
