// Who writes in a chat has a name, whatever it looks like: 今天零下三度 stands above each of his messages.

import { findChatStamps } from '../../shared/base/chatStamps'
import { type Address, isFamiliar, isTitle, readAddress } from './addresses'
import { surnameOf } from './givenNames'
import type { MaskTerm } from './maskTerms'
import { SURNAMES } from './partyWords'
import { hasTypicalGivenName, isOrdinaryWord, readPersonName, splitWords } from './personShape'
import { rememberTexts } from './remember'
import { isSomePlace } from './townships'

/** The stamps of a chat, which is read once for all that look for them. */
export const readStamps = rememberTexts(findChatStamps)

/** Who writes, in a chat, below a post or in a list to join. */
function listSpeakers(text: string): string[] {
  const stamped = [
    ...readStamps(text).map(({ speaker }) => speaker),
    ...[SPEAKS_AT, AT_FLOOR].flatMap((pattern) => Array.from(text.matchAll(pattern), ([, speaker = '']) => speaker)),
  ]
  // Without the time only who speaks again and again.
  const speaking = Array.from(text.matchAll(SPEAKS), ([, speaker = '']) => speaker)
  const regular = listRepeated(stamped, 2)
  // Where several talk, whoever writes once writes too.
  const others = regular.length > 1 ? stamped.filter(mayWriteOnce) : []
  // “星火项目”：双方合作开发 defines a word.
  const quoted = [
    ...(/评论|回复|留言|聊天/.test(text) ? text.matchAll(QUOTED) : []),
    ...(text.includes('#接龙') ? text.matchAll(JOINING) : []),
  ].map(([, speaker = '']) => speaker)
  return [...new Set([...regular, ...others, ...quoted, ...listRepeated(speaking, 3)])].map((speaker) =>
    speaker.replace(PART_IN_CHAT, ''),
  )
}

/** But neither 瞳孔 12:10 等大 nor “胖头鱼”撤回了一条消息 */
const mayWriteOnce = (speaker: string) => speaker.length > 1 && !isOrdinaryWord(speaker) && !NOBODY.test(speaker)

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

/** Each who writes, but for who is only called 小李子, and whom the user has told of: 自强-种三七 is 宗自强, and 阿卜力米提 叶城核桃 阿卜力米提·吐尔逊. */
export function findSpeakers(text: string, persons: readonly string[]): MaskTerm[] {
  const known = new Set(persons.flatMap((person) => [person.slice(surnameOf(person).length), person.split('·')[0]]))
  const isKnown = (speaker: string) => {
    const parts = speaker.split(/[-_—·| ]/)
    return parts.length > 1 && parts.some((part) => part.length > 1 && known.has(part))
  }
  return listSpeakers(text)
    .filter((speaker) => !isKnown(speaker))
    .map((speaker) => withoutHome(readAddition(speaker)?.name ?? speaker).replace(/^\d+(?=\p{Script=Han}{2})/u, ''))
    .filter(
      (speaker) =>
        /\p{L}/u.test(speaker) &&
        !ROLE.test(speaker) &&
        // 经理 and 房东 speak again and again.
        (speaker.length > 3 || !isOrdinaryWord(speaker)) &&
        (!readAddress(speaker) || isPosted(speaker)),
    )
    .map((written) => {
      // 法援-黎敏仪, 骆一鸣Ethan
      const parts = written.split(/[-_—·|]|(?<=\p{Script=Han})(?=[A-Z][a-z]+$)/u)
      const value = parts.find((part) => part !== written && isWholeName(part)) ?? written
      const [, before = '', surname = ''] = ROLE_AND_SURNAME.exec(value) ?? []
      const [, core = surname, after = ''] = SURNAME_AND_ROLE.exec(value) ?? []
      const address = SURNAMES.has(core)
        ? { before: before.replace(/.*\d.*/, ''), core, after, isSurname: true }
        : undefined
      return { value, kind: SHOP.test(value) ? 'company' : 'person', address }
    })
}

/** 满哥水电 and 冬娥窗帘布艺 are 满哥 and 冬娥, where 向冬娥 is somebody: no word of the rest goes out, which may tell who it is. */
export function readNickname(speaker: string, persons: readonly string[]): Address | null {
  const givenNames = new Set(persons.map((person) => person.slice(surnameOf(person).length)))
  // Joy婧怡
  const [, given = ''] = /^[A-Z][a-z]+ ?(\p{Script=Han}{2})$/u.exec(speaker) ?? []
  if (givenNames.has(given)) return { before: '', core: given, after: '', isSurname: false }
  // Of 曲阳老相 and 退休老温 too: the town tells who it is. But 客服小米 has a post.
  const [, home = '', called = ''] = HOME_AND_NAME.exec(speaker) ?? []
  const native = isSomePlace(home) || home === '退休' ? readAddress(called) : null
  if (native) return { ...native, before: '' }
  if (!/^\p{Script=Han}{4,}$/u.test(speaker) || readAddress(speaker) || isWholeName(speaker.slice(0, 3))) return null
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
    return { ...address, before: '', after: '', isSurname }
  }
  return null
}

const HOME_AND_NAME = /^(\p{Script=Han}{2,3})([老小阿]\p{Script=Han})$/u

/** 老冷 of 5-1203老冷, and 老向 of 5栋老向 */
export const withoutHome = (name: string) => name.replace(HOME, '')
const HOME = /^\d+(?:(?:-\d+)+|号楼|[栋幢座室]) ?(?=\p{Script=Han}{2})/u
export const isWholeName = (name: string) =>
  name.length > 2 && SURNAMES.has(name.charAt(0)) && readPersonName(name) === name && hasTypicalGivenName(name)

/** 联队长, of whom the sentence tells nothing */
const isPosted = (speaker: string) => {
  const address = readAddress(speaker)
  return (
    address?.isSurname === true &&
    address.after.length > 1 &&
    address.core + address.after === speaker &&
    !isTitle(speaker) &&
    // But 包工头 is one word.
    splitWords(speaker).length > 1
  )
}
/** 6楼 平平安安：, below a post */
const AT_FLOOR = /^\d{1,3}楼 ([^\s：:，。；、“”"（）()|｜]{2,12})[：:]/gm
/** “老宣不吃香菜”回复:, as a notary writes down what is on a page */
const QUOTED =
  /(?<=^|聊天记录[（(][^（()）\n]{0,12}[与和])[“"「]([^\s：:，。；、“”"「」]{2,12})[”"」](?=(?:回复)?[：:](?! ?[系是]?指)|[）)])/gm
/** 1. 春桃 10斤 */
const JOINING = /^\d{1,3}\. ?([^\s\d：:，。；、“”"（）()|｜]{2,8})(?= [^\n]{0,3}\d)/gm
/** Of 领队扎西 and 买家追风 */
const PART_IN_CHAT = /^(?:买家|卖家|领队|群主|楼主|团长)(?=..)/
/** “胖头鱼”撤回了一条消息, 【来电】0473-3196027 */
const NOBODY = /撤回|删除|加入|退出|邀请|拍了拍|[“”"]|\d{5}|^\d+-/
/** 追风的果蝇 21:03 在吗, all on one line */
const SPEAKS_AT =
  /^(?!(?:[A-Z][a-z]{2}|[周昨今明上下中早晚].|星期.|凌晨|时间) )([^\s\d：:，。；、“”"（）()|｜][^\s：:，。；、“”"（）()|｜]{1,11})[ \u3000]+\d{1,2}:\d\d(?:[ \u3000]+(?=[^\s\d])|$)/gm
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

/** 律师-郜, 江滨3栋-付 */
const ROLE_AND_SURNAME = /^([\p{Script=Han}\d]{2,6}[-_—·| ])(\p{Script=Han}{1,2})$/u
/** 阙-水电 */
const SURNAME_AND_ROLE = /^(\p{Script=Han})([-_—·|]\p{Script=Han}{2,4})$/u
/** 原代, 被告2, 说话人1, 系统消息 */
const ROLE =
  /^(?:说话人|系统|短信|微信|电话)|^(?:[原被]告?|证人|第三人)\d?|代理|审判|书记|法官|律师$|客服$|消息$|代$|[员方人问]$/
const SHOP = /.{3}[店社部馆行厂坊]$/
