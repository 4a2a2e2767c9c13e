// Where an address begins that stands in a sentence: 查封昆山市玉山镇长江中路88号 has it behind 查封. Only the words tell.

import { CJK } from './partyLabels'
import { isDistrict, isTown } from './places'
import { divideIntoWords, KIND, kindOfWord } from './textWords'
import { isSomePlace } from './townships'

/** No address is longer up to its street. */
const REACH = 30
/** 软件园2期, but nothing before 在, 从 and 于, which hardly any name has: 在世茂东外滩 */
const NAMES_BEFORE = new RegExp(`(?:(?!在|从(?!化)|于(?![洪都田家]))[${CJK}]|\\d(?=[期区组])|\\d(?=\\d[期区组]))*$`)
/** Up to here the beginning of an address is one name: 昆山市, 长江中路, and the 光华逸景 of 光华逸景7栋. */
const FIRST_NAME = /^[^\d](?:[\u4e00-\u9fa5]{0,12}?(?:[省市县区旗镇乡路街巷弄村屯寨]|街道|大道|胡同)|[\u4e00-\u9fa5]*)/

/** Of an `address` that was found at `index` and may begin before it, or behind a word that doesn't belong to it. */
export function findAddressStart(text: string, index: number, address: string, from = 0): number {
  if (AUTONOMOUS.test(address)) return index
  const end = index + (FIRST_NAME.exec(address)?.[0].length ?? 0)
  const run = NAMES_BEFORE.exec(text.slice(Math.max(from, end - REACH), end))?.[0] ?? ''
  // 昆山市, 玉山镇 and 长江中路, the last first
  const names = run.split(/(?<=[省市县旗镇乡]|(?<![小社园])区|街道)/).reverse()
  let start = end
  for (const name of names) {
    const length = measurePlace(name) || measureName(name, text.charAt(start - name.length - 1))
    start -= length
    if (length < name.length) break
  }
  // An emoji ends like a rare character.
  return start < end ? start + (/[\udc00-\udfff]/.test(text.charAt(start)) ? 1 : 0) : index
}

/** 都安瑶族自治县 */
const AUTONOMOUS = /^[\u4e00-\u9fa5]{2,16}?自治[区州县旗]/

/** Of the townships one is called 留下. */
const isAbove = (word: string) => isTown(word) || isDistrict(word)

/** 3 of 离开昆山市, and 5 of 查封江苏昆山市. */
function measurePlace(written: string): number {
  const name = written.replace(PLACE_END, '')
  if (name === written) return 0
  const place = [6, 5, 4, 3, 2].find((length) => length <= name.length && isSomePlace(name.slice(-length))) ?? 0
  const before = name.slice(0, name.length - place)
  const above = [3, 2].find((length) => length <= before.length && isAbove(before.slice(-length))) ?? 0
  return place && written.length - name.length + place + above
}

const PLACE_END =
  /(?:(?:经济技术|综合保税|综保|高新技术产业|经济|经开|高新|工业|保税|新)?(?:开发|[港园新])?区|[省市县旗镇乡]|街道)$/

/** How much of its end is a street or an estate: 4 of 查封长江中路. */
function measureName(written: string, before: string): number {
  let length = 0
  for (const word of divideIntoWords(written).reverse()) {
    const name = written.slice(written.length - length)
    const left = before + written.slice(0, written.length - length - word.length)
    if (!goesOn(word, name, STREET_END.test(written), /[在从于到住至:：][\u4e00-\u9fa5]?$/.test(left))) break
    length += word.length
  }
  return length
}

/** Whether the word before `name`, of which no more is known yet, belongs to it. Behind 在 all does. */
function goesOn(word: string, name: string, isStreet: boolean, isBehindIn: boolean): boolean {
  if (word.length === 1) return !BESIDE_ADDRESS.test(word)
  if (OWNED.test(word)) return false
  // 建设路 and 创意园 have names like others.
  if (isStreet ? name.replace(GENERIC_END, '').length < 2 : /^[厂园城院所站场]/.test(name)) return true
  // 胜利小区, but 我们小区
  if (name === '小区') return !/^[我你您他她咱本这那该]/.test(word)
  // 大学城美食街, and 诺尔贝希路, of which no dictionary knows a word. But 抵押物 is none of 抵押物人民路.
  return isStreet && !isBehindIn
    ? PART_OF_TOWN.test(word) || [KIND.none, KIND.place, KIND.other].includes(kindOfWord(word))
    : !SENTENCE_KINDS.has(kindOfWord(word))
}

const PART_OF_TOWN = /[园城路街村苑区期厦场]$/
const STREET_END = /(?:[省市县旗镇乡路街巷弄村屯寨]|(?<![小社园])区|街道|大道|胡同)$/
const GENERIC_END = /(?:[东西南北中]?[一二三四五六七八九十]?[路街巷弄村屯寨区镇乡]|[东西南北中]?大[街道]|胡同|街道)$/
/** 房产, 名下, 送货地点 */
const OWNED =
  /(?:名下|房[产屋子源]|[商店]铺|门店|厂房|仓库|地址|地点|现场|工地|公司|.人|住[所宅址房处]|(?:所在|住所|户籍|经营|注册|居住|[案事]发)地|[原被]告|上门|车位|过户|(?:房|门牌|室)号|[于到往经为是])$/
/** Of `kindOfWord`: conjunctions, adverbs, directions, idioms, phrases, prepositions, pronouns, times, particles, verbs and modals.
 *  A sentence has them before an address, and hardly any name begins with one. */
export const SENTENCE_KINDS: ReadonlySet<number> = new Set([3, 4, 6, 9, 12, 20, 22, 24, 25, 26, 28])
/** The same for single characters. */
export const BESIDE_ADDRESS =
  /[喺在于到至从称但坐住去往沿经过来回给把将与和及的了是有由第每共号对说以因向其离寄送搬占被让用租买卖查封押即也就又放发套按处空他她我你您系为该地得址交写附调]/
