// Finds persons whom nothing beside them tells, as in chats and minutes, by the shape of their names alone.

import {
  EVERYDAY_SURNAMES,
  GIVEN_NAME_CHARACTERS,
  isFunctionWord,
  isGivenCharacter,
  RARE_CHARACTER,
  SELDOM_ALONE,
} from './nameCharacters'
import { COMPOUND_SURNAMES, NAME_FOLLOWER, SURNAMES } from './partyWords'
import { hasClearEdges, isOrdinaryWord, readPersonName, splitWords, standsApart } from './personShape'
import { mayBePlace } from './places'
import { STATUTE_WORDS } from './statuteWords'

const SURNAME = `[${[...SURNAMES].filter((surname) => !EVERYDAY_SURNAMES.has(surname)).join('')}]`
const GIVEN = `(?:[${[...GIVEN_NAME_CHARACTERS].join('')}]|${RARE_CHARACTER})`
const UNMISTAKABLE = new RegExp(`[${[...SURNAMES].join('')}]${GIVEN}{2}`, 'g')
/** 伍万元 and 伍陆, 成明天, and rivers, towns and villages of such a name. */
const NO_PERSON = /^凌晨|[万千百元]|[伍陆][伍陆]|[今明后]天|[河湖镇桥城]$|^.家[岭湾庄寨沟坪坝塘]/
const NUMERALS = '一二三四五六七八九十'
/** 秦淮区, 齐鲁银行, and 柯雷氏骨折. */
const NAME_GOES_ON = /^(?:[省市县区镇村路街氏]|.?旗|银行|大学|医院)/

/** Three characters that hardly stand together but in a name. In all statutes of the country some fifty words look like one. */
export function findUnmistakablePersons(text: string): string[] {
  return [...text.matchAll(UNMISTAKABLE)].flatMap(({ index, 0: value }) => {
    const end = index + value.length
    const surname = value.charAt(0)
    // 申屠建国 is no 屠建国, and 监理方启明 no 方启明.
    const around = text.slice(Math.max(0, index - 1), index + 1)
    const isWord =
      NO_PERSON.test(value) ||
      STATUTE_WORDS.has(value.slice(1)) ||
      // 关键词
      (EVERYDAY_SURNAMES.has(surname) &&
        (STATUTE_WORDS.has(value.slice(0, 2)) ||
          [...value.slice(1)].every((one) => SELDOM_ALONE.has(one) || NUMERALS.includes(one)))) ||
      // 付志强 counts alone between two signs.
      (isFunctionWord(surname) && /[\u4e00-\u9fa5]/.test(text.charAt(index - 1) + text.charAt(end))) ||
      NAME_GOES_ON.test(text.slice(end, end + 2)) ||
      // 嘎查牧民
      (EVERYDAY_SURNAMES.has(surname) && isOrdinaryWord(value.slice(1)) && /^\p{Script=Han}{2}/u.test(around)) ||
      // 这周先发函
      /[这那上下本每]周/.test(around) ||
      // 小贺刚才
      (/[老小阿]/.test(around.charAt(0)) && isOrdinaryWord(value.slice(1))) ||
      // 别克君越
      (EVERYDAY_SURNAMES.has(surname) && goesOnLikeName(text, end)) ||
      // 孙子 艾力, but 孙子涵 is a name.
      (/^孙[子女]/.test(value) && readPersonName(text.slice(index + 2, index + 12)) !== null) ||
      COMPOUND_SURNAMES.includes(around) ||
      /[^\P{L}由向与和跟找让给被经把]方/u.test(around)
    const isName = !isWord && hasClearEdges(text, index, end) && readPersonName(text.slice(index, index + 12)) === value
    return isName ? [value] : []
  })
}

function goesOnLikeName(text: string, end: number): boolean {
  const next = text.charAt(end)
  const isSingle = splitWords(text.slice(end, end + 4))[0] === next
  return isSingle && isGivenCharacter(next) && !NAME_FOLLOWER.has(next) && !NUMERALS.includes(next)
}

const GIVEN_ALONE = [...GIVEN_NAME_CHARACTERS].filter((character) => !SELDOM_ALONE.has(character)).join('')
const PAIR = new RegExp(`${SURNAME}(?:[${GIVEN_ALONE}]|${RARE_CHARACTER})`, 'g')

/** Names of two characters, 胡斌, where the words around fall apart from them each time. */
export function findShortNamedPersons(text: string, isStatuteVocabulary: (term: string) => boolean): string[] {
  const places = new Map<string, number[]>()
  for (const { index, 0: pair } of text.matchAll(PAIR)) {
    const known = places.get(pair)
    if (known) known.push(index)
    else places.set(pair, [index])
  }
  return [...places].flatMap(([value, starts]) => {
    if (STATUTE_WORDS.has(value) || isOrdinaryWord(value) || NO_PERSON.test(value) || mayBePlace(value)) return []
    const isName = starts.slice(0, 6).every((place) => {
      if (NAME_GOES_ON.test(text.slice(place + value.length, place + value.length + 2))) return false
      const isRead =
        standsApart(text, place, place + value.length) && readPersonName(text.slice(place, place + 12)) === value
      // 补齐成一份
      const isVerb = /[补凑备配缴交]齐/.test(text.slice(Math.max(0, place - 1), place + 1))
      // 张榜公布: the library finds nothing shorter than three characters.
      return isRead && !isVerb && !isStatuteVocabulary(text.slice(place, place + 3))
    })
    return isName ? [value] : []
  })
}
