// Words that are likely a name where they stand, though they may be any word: 同事应佳可以证明, @Lily, and the initials of a time
// sheet. They stay, and the user is asked.

import { EVERYDAY_SURNAMES, isFunctionWord, isGivenCharacter } from './nameCharacters'
import { CJK, longestFirst, PERSON_ROLE } from './partyLabels'
import { NAME_FOLLOWER, PEOPLE, SURNAMES, words } from './partyWords'
import { hasClearEdges, isOrdinaryWord, startsWord } from './personShape'
import { STATUTE_WORDS } from './statuteWords'

/** Each once. */
export function findLikelyPersons(text: string): string[] {
  return [...new Set([...findNamedWords(text), ...findLatinCalls(text), ...findInitials(text)])]
}

/** Behind them somebody is named. */
const BEARERS = [...PEOPLE, ...words('队长 组长 会计 还有 指派 委派 选举 推选 任命 聘请')]
/** What only persons do. */
const ACTS =
  '说(?!明)|讲(?!解)|[辩诉]称|持股|经营|签[字名收]|代签|是代签|转账|转给|付款|收款|打了?电话|在场|作证|也?(?:可以|能)(?:证明|作证)|自己|劝|合伙|垫了|借了|还了|拿了|回复|答应|先生|女士|啊'
const behind = (bearers: string) =>
  new RegExp(`(?:${bearers})([${CJK}]{2,3}?)(?=[^${CJK}]|$|[的在把给跟]|为|律师|打了|${ACTS})`, 'g')
const BEHIND_BEARER = behind(`[其之][夫妻子女]|${longestFirst(BEARERS).join('|')}`)
const BEHIND_ROLE = behind(PERSON_ROLE)
const BEFORE_ACT = new RegExp(`(?<=^|[^${CJK}]|[的和与由跟向给找让])([${CJK}]{2})(?=${ACTS})`, 'gm')
/** In a cell or in brackets. */
const ALONE = new RegExp(`(?<=^|[\\t（(])([${CJK}]{2})(?=[\\t）)]|$)`, 'gm')

function findNamedWords(text: string): string[] {
  const find = (pattern: RegExp, isName: (word: string) => boolean) =>
    [...text.matchAll(pattern)].flatMap(({ index, 0: found, 1: name = '' }) => {
      const start = index + found.length - name.length
      return isName(name) && startsWord(text, start) && hasClearEdges(text, start, start + name.length) ? [name] : []
    })
  return [
    ...find(BEHIND_BEARER, (word) => couldBeCalled(word) || isNickname(word)),
    ...find(BEHIND_ROLE, (word) => SURNAMES.has(word.charAt(0)) && couldBeCalled(word)),
    ...find(BEFORE_ACT, couldBeCalled),
    ...find(
      ALONE,
      (word) => SURNAMES.has(word.charAt(0)) && !isFunctionWord(word.charAt(0)) && couldBeCalled(word) && !isWord(word),
    ),
    ...[...text.matchAll(SURNAME_ALONE)].map(([found]) => found),
  ]
}

const isNickname = (word: string) => /^[大小老阿].$/.test(word) && !STATUTE_WORDS.has(word) && !NOBODY.has(word)
const isWord = (word: string) => isOrdinaryWord(word) || STATUTE_WORDS.has(word)

/** 里面坐的女的姓祁, and 马生， as people say in the south. */
const SURNAME_ALONE = new RegExp(
  `姓[${[...SURNAMES].join('')}](?=[^${CJK}]|的)|(?<=^|[\\s，。！？])(?![卫花])[${[...SURNAMES].join('')}]生(?=[，,])`,
  'gm',
)

function couldBeCalled(name: string): boolean {
  const [first = '', ...given] = name
  // 董事冉冉未到 names no 冉冉未.
  const isWhole = name.length === 3 && !EVERYDAY_SURNAMES.has(first) && !NAME_FOLLOWER.has(given[1] ?? '')
  return (
    (SURNAMES.has(first) || (name.length === 2 && isGivenCharacter(first))) &&
    (isWhole ? given.some(isGivenCharacter) : name.length === 2 && given.every(isGivenCharacter)) &&
    !NOBODY.has(name)
  )
}

const NOBODY: ReadonlySet<string> = new Set(words('商家 大家 国家 全家 双方 大会 有权 许可 权利 学生 农民 选民'))

/** @Lily, 设计师Coco, 与Kessler视频会议, Jane要求, Lily-禾悦采购 */
const LATIN_CALL = new RegExp(
  `(?:@|[师和与跟由向给找让是])([A-Z][a-z]{2,11})(?![A-Za-z\\d])(?! ?[A-Z])|(?<![A-Za-z\\d] ?)([A-Z][a-z]{2,11})(?=${ACTS}|要求|个人|[-－][${CJK}])`,
  'g',
)

function findLatinCalls(text: string): string[] {
  const called = [...text.matchAll(LATIN_CALL)].map(([, behind, before]) => behind ?? before ?? '')
  // So the assistant is told what it works for.
  return called.filter((name) => name !== 'Kestrane')
}

/** In a table or a chat, where they stand alone several times. */
const INITIALS = /(?<=^|\t)[A-Z]{2}(?=\t|[:：])/gm
const NO_INITIALS: ReadonlySet<string> = new Set(words('OK KG CM MM KM NO ID IT HR PC QQ TV AM PM'))

function findInitials(text: string): string[] {
  const found = [...text.matchAll(INITIALS)].map(([initials]) => initials)
  return found.filter((one, index) => found.indexOf(one) !== index && !NO_INITIALS.has(one))
}
