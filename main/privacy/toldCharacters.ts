// How people tell which characters a name has: 沐浴的沐，瑶池的瑶. Beside 冷某甲 that gives 冷沐瑶 away.

import type { MaskState } from './masking'
import { hasClearEdges, isOrdinaryWord, splitWords } from './personShape'
import { findWords, type Place } from './wordSearch'

/** Only near a name whose pseudonym hides the character: 红旗的红 elsewhere tells of nobody. */
export function findToldCharacters(
  text: string,
  { terms, byToken }: Pick<MaskState, 'terms' | 'byToken'>,
): { start: number; end: number }[] {
  const told = Array.from(text.matchAll(TOLD)).filter(
    ([, before = '', one = '']) => before.includes(one) || HALF_CHARACTER.test(before),
  )
  const names = told.length > 0 ? findWords(text, [...terms.keys()]) : []
  // Of 冷沐瑶 the 冷 stays in 冷某甲. And 彭德洪 may be written 彭德红 here.
  const readHidden = (word: string) => {
    const token = terms.get(word) ?? ''
    return Array.from((byToken.get(token) ?? '') + word).filter((character) => !token.includes(character))
  }
  return told.flatMap(({ index, 0: { length }, 1: before = '', 2: one }) => {
    const end = index + length
    const readTold = ({ word, start }: Place) => {
      const hidden = start > index - REACH && start < end + REACH ? readHidden(word) : []
      if (one) return hidden.includes(one) ? one : undefined
      return hidden.every((character) => before.includes(character)) ? hidden[0] : undefined
    }
    const character = names.map(readTold).find(Boolean)
    if (!character || !hasClearEdges(text, one ? end - 1 : end, end)) return []
    // 站点的那个站长姓洪
    if (one && text.length > end && isOrdinaryWord(text.slice(end - 1, end + 1))) return []
    const words = splitWords(before)
    const word = words.findLastIndex((part) => part.includes(character))
    if (word < 0) return { start: end - 1, end }
    // The dictionary makes two of 婵娟.
    const first = word > 0 && word === words.length - 1 && words[word]?.length === 1 ? word - 1 : word
    const start = index + words.slice(0, first).join('').length
    // 海富冰厂的冰钱 tells what the firm is owed.
    const isOfName = one && names.some((name) => name.start < end && name.start + name.word.length > start)
    return isOfName ? [] : { start, end }
  })
}

/** Two or three lines of a chat. */
const REACH = 80
/** “瑶池”的“瑶”, and 蓬勃发展那两个字 */
const TOLD = /(\p{Script=Han}{1,8}?)(?:[”"]?(?:的(?:那个)?|那个)[“"]?(\p{Script=Han})|(?=[这那][两三]个字))/gu
/** 王字旁的瑶 */
const HALF_CHARACTER = /(?:旁|字[头底]|点水)$/
