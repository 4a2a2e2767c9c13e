// Who writes in a chat has a name, whatever it looks like: 今天零下三度 stands above each of his messages.

import { findChatStamps } from '../../shared/base/chatStamps'
import { readAddress } from './addresses'
import type { MaskTerm } from './maskTerms'
import { SURNAMES } from './partyWords'
import { hasTypicalGivenName, isOrdinaryWord, readPersonName } from './personShape'
import { rememberTexts } from './remember'

const readStamps = rememberTexts(findChatStamps)

/** Each who writes more than once, but who is only called 小李子. */
export function findSpeakers(text: string): MaskTerm[] {
  const stamped = readStamps(text).map(({ speaker }) => speaker)
  // Without the time only who speaks again and again.
  const speaking = Array.from(text.matchAll(SPEAKS), ([, speaker = '']) => speaker)
  return [...listRepeated(stamped, 2), ...listRepeated(speaking, 3)]
    .filter(
      (speaker) =>
        /\p{L}/u.test(speaker) &&
        (speaker.length > 3 || !isOrdinaryWord(speaker)) &&
        !ROLE.test(speaker) &&
        !readAddress(speaker),
    )
    .map((speaker) => {
      const written = speaker.replace(/^\d+(?:(?:-\d+)+ |(?=\p{Script=Han}{2}))/u, '')
      // 法援-黎敏仪, 骆一鸣Ethan
      const parts = written.split(/[-_—·|]|(?<=\p{Script=Han})(?=[A-Z][a-z]+$)/u)
      const value = parts.find((part) => part !== written && isWholeName(part)) ?? written
      const [, before = '', core = ''] = ROLE_AND_SURNAME.exec(value) ?? []
      const address = SURNAMES.has(core) ? { before, core, after: '', isSurname: true } : undefined
      return { value, kind: SHOP.test(value) ? 'company' : 'person', address }
    })
}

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
