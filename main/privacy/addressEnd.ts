// Where an address ends that goes on behind its house number: 88号负一层B-17号铺, and 16号底层前客堂. It goes from large to small,
// each part has its kind or a number, and behind the number of a flat there is nothing smaller.

import { BESIDE_ADDRESS, findAddressStart, SENTENCE_KINDS } from './addressStart'
import { divideIntoWords, KIND, kindOfWord } from './textWords'

/** Is written up to the house number. What it finds begins and ends with the whole address, and with no word of the sentence. */
export class AddressPattern extends RegExp {
  override exec(text: string): RegExpExecArray | null {
    const from = this.lastIndex
    const match = super.exec(text)
    if (!match) return null
    const end = findAddressEnd(text, match.index + match[0].length)
    if (!match.groups?.before) match.index = findAddressStart(text, match.index, match[0], from)
    match[0] = text.slice(match.index, end)
    this.lastIndex = end
    return match
  }
}

/** The end of the address of which `text` holds all up to `from`. */
function findAddressEnd(text: string, from: number): number {
  let end = from
  // 12号 may be 12号铺. But 88号厂房 is what stands at 88号.
  const [last = ''] = WHAT_STANDS_THERE.test(text.slice(from, from + 3))
    ? []
    : (LAST_NUMBER.exec(text.slice(Math.max(0, from - 8), from)) ?? [])
  for (let place = readNumber(text, from - last.length) ? from - last.length : from; place < text.length; ) {
    const number = readNumber(text, place)
    if (number) {
      place += number.length
      end = Math.max(end, place)
      if (number.isFlat) return end
      continue
    }
    const [named = ''] = NAMED.exec(text.slice(place, place + REACH)) ?? []
    const [run = ''] = NAMES.exec(text.slice(place, place + REACH)) ?? []
    const { length, known } = named ? { length: named.length, known: named.length } : readNames(run)
    if (known > 0) end = place + known
    if (length === 0 || length < (named || run).length) return end
    place += length
  }
  return end
}

const WHAT_STANDS_THERE = /^(?:厂房|车间|商铺|仓库|门面)/
const LAST_NUMBER = /[\dA-Z][\dA-Z-]*[^\dA-Z]{0,2}$/
/** No part has a longer name. */
const REACH = 16
const BUILDING = '大[厦楼]|广场|公寓|花园|小区|[园苑城府邸湾庭墅阁]'
/** Of a name that is replaced by now a building may be called. */
const NAMES = new RegExp(`^(?:[\u4e00-\u9fa5]|[\ue000-\uf8ff](?=${BUILDING}))+`)
/** 信和大厦1907, and 中软现代城6-2-9: no dictionary knows what they are called. */
const NAMED = new RegExp(
  `^(?![和与及是])(?:(?![在到了的从给将把租买搬送])[\u4e00-\u9fa5\ue000-\uf8ff]){1,7}?(?:${BUILDING}|[楼区])(?=[\\dA-Z])`,
)

/** 2单元, B-17号铺, 丁1301 and 9-1-1102, but no 3人 and no 2024年. */
function readNumber(text: string, place: number): { length: number; isFlat: boolean } | null {
  const match = NUMBER.exec(text.slice(place, place + REACH))
  if (!match) return null
  const { 0: written, groups: { number = '', kind = '' } = {} } = match
  const isFlat = /\d{3}|[\dA-Z]-\d|\d[A-Z]$/.test(number) && !/^(?:号?楼|[号栋幢座弄层院库仓])/.test(kind)
  return kind || isFlat || /^[之附]/.test(written) ? { length: written.length, isFlat } : null
}

const KINDS =
  '号(?:楼(?![上下梯道顶])|库(?!存)|院(?![落内])|仓库?|门(?:面房?|(?![前口外内]))|商?铺|房(?![产屋子主东间客])|厂房|车间)?|单元|车间|办公室|[室层楼铺幢栋座弄库区组排门](?![上下主口])|户(?!主)|仓(?!库)|房(?![产屋子主东间客])'
const NUMBER = new RegExp(
  '^ ?(?:附|之|地下|负|[甲乙丙丁东西南北])?' +
    '(?<number>[A-Z]{0,2}-?\\d{1,5}[A-Z]?(?:[-－]\\d{1,4}){0,3}[甲乙丙丁]?(?![\\d.*-])|[A-Z](?=[区座栋幢室仓楼])|[一二三四五六七八九十]{1,3}(?=[号层楼单]|(?<=之.{1,2})))' +
    `(?: ?(?<kind>${KINDS})|(?! ?[年月日元万千百亿平米㎡方吨斤公个台人岁次块张件套份支只箱%]))`,
)

/** How much of the words may belong to an address, and how much of it surely does. */
function readNames(run: string): { length: number; known: number } {
  let [length, known] = [0, 0]
  for (const word of divideIntoWords(run)) {
    if (isOfSentence(word, run.slice(length + word.length))) break
    length += word.length
    if (PART.test(run.slice(known, length))) known = length
  }
  return { length, known }
}

/** 出租 is, but the 研发 of 研发楼 and the 发展 of 发展大厦 aren't. */
function isOfSentence(word: string, behind: string): boolean {
  // 附楼202
  if (word.length === 1) return word !== '附' && BESIDE_ADDRESS.test(word)
  if (PERSON.test(word)) return true
  const kind = kindOfWord(word)
  if (kind === KIND.verb && /^(?:[楼厂处]|大[厦楼]|广场|中心)/.test(behind)) return false
  return kind !== KIND.direction && SENTENCE_KINDS.has(kind)
}

const PART = /(?:[楼层室厅堂院厦苑]|[厢平]房|冷库|[东西南北中]户|[东西南北]侧|院内|底商|广场|公寓|花园|小区|家园|..处)$/
const PERSON = /(?:[主客东]|人|[被原]告|住户|租户|公司)$/
