// Who writes in a chat has a name, whatever it looks like: 今天零下三度 stands above each of his messages.

import { findChatStamps } from '../../shared/base/chatStamps'
import { type Address, isFamiliar, isTitle, readAddress } from './addresses'
import { surnameOf } from './givenNames'
import type { MaskTerm } from './maskTerms'
import { SURNAMES } from './partyWords'
import { hasTypicalGivenName, isOrdinaryWord, readPersonName } from './personShape'
import { rememberTexts } from './remember'

/** The stamps of a chat, which is read once for all that look for them. */
export const readStamps = rememberTexts(findChatStamps)

/** Who writes more than once. */
function listSpeakers(text: string): string[] {
  const stamped = readStamps(text).map(({ speaker }) => speaker)
  // Without the time only who speaks again and again.
  const speaking = Array.from(text.matchAll(SPEAKS), ([, speaker = '']) => speaker)
  return [...listRepeated(stamped, 2), ...listRepeated(speaking, 3)]
}

/** What some add to their names: 郑州刑辩 in 刘律师-郑州刑辩, 客服组长 in 李晴-客服组长. Nobody is two persons, but a firm may stand there. */
export function createAdditionSearch(text: string): (word: string) => boolean {
  const additions = listSpeakers(text).flatMap((speaker) => {
    const addition = readAddition(speaker)?.addition
    return addition ? { speaker, addition } : []
  })
  if (additions.length === 0) return () => false
  const rest = additions.reduce((left, { speaker }) => left.replaceAll(speaker, ' '), text)
  return (word) => additions.some(({ addition }) => addition.includes(word)) && !rest.includes(word)
}

function readAddition(speaker: string): { name: string; addition: string } | null {
  const [, name = '', addition = ''] = NAME_AND_ADDITION.exec(speaker) ?? []
  return isSomebody(name) && !isSomebody(addition) ? { name, addition } : null
}

const NAME_AND_ADDITION = /^([^-_—·|]+)[-_—·|](.+)$/
const isSomebody = (name: string) =>
  (readAddress(name) !== null && !isTitle(name)) ||
  /^[A-Z][a-z]+$/.test(name) ||
  (SURNAMES.has(name.charAt(0)) && readPersonName(name) === name && hasTypicalGivenName(name))

/** Each who writes more than once, but who is only called 小李子. */
export function findSpeakers(text: string): MaskTerm[] {
  return listSpeakers(text)
    .map((speaker) => withoutHome(readAddition(speaker)?.name ?? speaker).replace(/^\d+(?=\p{Script=Han}{2})/u, ''))
    .filter(
      (speaker) =>
        /\p{L}/u.test(speaker) &&
        (speaker.length > 3 || !isOrdinaryWord(speaker)) &&
        !ROLE.test(speaker) &&
        !readAddress(speaker),
    )
    .map((written) => {
      // 法援-黎敏仪, 骆一鸣Ethan
      const parts = written.split(/[-_—·|]|(?<=\p{Script=Han})(?=[A-Z][a-z]+$)/u)
      const value = parts.find((part) => part !== written && isWholeName(part)) ?? written
      const [, before = '', core = ''] = ROLE_AND_SURNAME.exec(value) ?? []
      const address = SURNAMES.has(core) ? { before, core, after: '', isSurname: true } : undefined
      return { value, kind: SHOP.test(value) ? 'company' : 'person', address }
    })
}

/** 满哥水电 and 冬娥窗帘布艺 are 满哥 and 冬娥, where 向冬娥 is somebody: no word of the rest goes out, which may tell who it is. */
export function readNickname(speaker: string, persons: readonly string[]): Address | null {
  if (!/^\p{Script=Han}{4,}$/u.test(speaker) || readAddress(speaker) || isWholeName(speaker.slice(0, 3))) return null
  const givenNames = new Set(persons.map((person) => person.slice(surnameOf(person).length)))
  for (const length of [3, 2]) {
    const [name, rest] = [speaker.slice(0, length), speaker.slice(length)]
    // 婷婷妈妈 is somebody else, 国珍班长 has a post, and 大哥国梁 is 国梁.
    const isOther =
      isTitle(rest) ||
      /[妈爸爹娘公婆奶爷姐哥]/.test(rest) ||
      givenNames.has(rest) ||
      (readAddress(rest) && !/^(.)\1$/.test(rest))
    if (rest.length < 2 || isOther) continue
    if (givenNames.has(name)) return { before: '', core: name, after: '', isSurname: false }
    const address = readAddress(name)
    // Of 涂师傅修锁开锁 the title tells enough.
    if (!address || (address.isSurname && address.after && !isFamiliar(address.after))) continue
    // 满哥 is 舒象满, where nobody has the surname 满.
    const isSurname =
      address.isSurname && (!address.after || persons.some((person) => surnameOf(person) === address.core))
    return { ...address, after: '', isSurname }
  }
  return null
}

/** 老冷 of 5-1203老冷, and 老向 of 5栋老向 */
export const withoutHome = (name: string) => name.replace(HOME, '')
const HOME = /^\d+(?:(?:-\d+)+|号楼|[栋幢座室]) ?(?=\p{Script=Han}{2})/u
const isWholeName = (name: string) =>
  name.length > 2 && SURNAMES.has(name.charAt(0)) && readPersonName(name) === name && hasTypicalGivenName(name)

const SPEAKS = /^([^\s：:，。；、“”"（）()|｜]{2,12})[：:](?!\/\/)(?=.*\S)/gm

/** What each has written in a chat, by what he is called there. */
export function listMessages(text: string): { speaker: string; message: string; start: number }[] {
  const stamps = readStamps(text)
  return [
    ...stamps.map(({ speaker, start, end }, index) => ({
      speaker,
      message: text.slice(end, stamps[index + 1]?.start),
      start,
    })),
    ...Array.from(text.matchAll(SPEAKS), ({ index, 0: before, 1: speaker = '' }) => ({
      speaker,
      message: /.*/.exec(text.slice(index + before.length))?.[0] ?? '',
      start: index,
    })),
  ]
}

function listRepeated(speakers: readonly string[], least: number): string[] {
  const counts = new Map<string, number>()
  for (const speaker of speakers) if (speaker.length > 1) counts.set(speaker, (counts.get(speaker) ?? 0) + 1)
  return [...counts].flatMap(([speaker, count]) => (count < least ? [] : speaker))
}

/** 律师-郜 */
const ROLE_AND_SURNAME = /^(\p{Script=Han}{2,4}[-_—·| ])(\p{Script=Han}{1,2})$/u
/** 原代, 被告2, 说话人1, 系统消息 */
const ROLE =
  /^(?:说话人|系统|短信|微信|电话)|^(?:[原被]告?|证人|第三人)\d?|代理|审判|书记|法官|律师$|客服$|消息$|代$|[员方人问]$/
const SHOP = /.{3}[店社部馆行厂坊]$/
