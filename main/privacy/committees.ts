// A village, a quarter, an estate or a temple is a party through its committee, and the text speaks of both: 上坪村 has dug a well, and 上坪村委会
// signs. So the pseudonym is that of the place, and what makes a committee of it stays behind it: 甲村 and 甲村委会.

import { isOrdinaryWord, splitWords } from './personShape'
import { findPlaceEnds, isDistrict, isTown } from './places'
import { KIND, kindOfWord } from './textWords'
import { readTownship } from './townships'

const GROUP = '(?:第?[一二三四五六七八九十\\d]{1,3})?村?民?小?组'
/** 陈氏宗祠理事会 */
const OF_HALL = '(?<=[祠庙寺庵观宫])(?:管理委员会|管委会|管会|理事会)'
const COMMITTEE = new RegExp(
  `(?:(?<=村)(?:村民委员会|村委会?|民委员会|委会?|${GROUP})|居民委员会|居委会?|业主委员会|业主大会|业委会|${OF_HALL})$`,
)

/** What stays of a form behind its pseudonym: 委会 of 上坪村委会, 三组 of 上坪村三组, and nothing of 上坪村. */
export const committeeOf = (form: string) => COMMITTEE.exec(form)?.[0] ?? ''

/** 陈氏宗祠 of 陈氏宗祠理事会 */
export const hallOf = (name: string) => name.replace(HALL_END, '')
const HALL_END = new RegExp(`${OF_HALL}$`)

/** What each kind of place is called, and its committee. 三组 stays wherever it stands. */
const ENDS: readonly (readonly [committee: RegExp, ends: readonly string[]])[] = [
  [/^居/, ['社区', '居委会', '社区居委会', '村居委会']],
  [/^业/, ['小区', '业委会', '业主委员会', '小区业委会', '小区业主委员会']],
  [/组$/, ['村']],
  [/^[管理]/, ['管理委员会', '管委会', '管会', '理事会']],
  [/^/, ['村', '村委会', '村委', '村民委员会', '村村委会', '村村民委员会']],
]

/** 上坪 of 上坪村村民委员会, and 金色家园 of 北京金色家园小区业主委员会 */
export function seatOf(name: string): string {
  const committee = committeeOf(name)
  if (!committee) return ''
  // 翠苑四区 is an estate.
  const end = findPlaceEnds(name).find((one) => one < name.length - committee.length)
  const town = name.slice(0, end)
  const below = name.slice(town.length)
  // 广州市番禺区大石街南浦花园
  const quarter = `${readTownship(below, town)}街`
  const rest = quarter.length > 1 && below.startsWith(quarter) ? below.slice(quarter.length) : below
  // 柳河 is a county, and 柳河村 a village.
  const whole = /^[村社街]/.test(rest) ? name : rest
  // 锦绣华庭小区第三届业主委员会
  const place = whole.slice(0, -committee.length).replace(/第[一二三四五六七八九十\d]+届$/, '')
  return place.replace(/(?<=..)(?:村+|社区|小区)$/, '')
}

/** 金色家园 and 金色家园业委会 for 金色家园小区业主委员会, 麻家塔村 and 麻家塔村委 */
export function listCommitteeForms(name: string): string[] {
  const [committee, place] = [committeeOf(name), seatOf(name)]
  if (place.length < 2) return []
  const ends = ENDS.find(([kind]) => kind.test(committee))?.[1] ?? []
  // 团结, 陈皮, 大槐树 and 大兴 are something else without their 村, and 黎家 is a family.
  const isWord =
    isOrdinaryWord(place) ||
    (splitWords(place).length === 1 && kindOfWord(place) !== KIND.place) ||
    isOrdinaryWord(place.replace(/^[大小老](?=..)/, ''))
  const isClear = ESTATE.test(place) || !(isWord || isTown(place) || isDistrict(place) || /^.家$/.test(place))
  return [
    ...(isClear ? [place] : []),
    ...ends.map((end) => place + end),
    ...(committee.startsWith('业') ? listShortEstates(place) : []),
  ]
}

const ESTATE = /..(?:花园|家园|[苑庭邸墅]|公馆|华府|新村)$/

/** 老街花园 and 老街花园业委会 for 老街花园一期业主委员会, and 湖左岸业委会 and 云庭业委会 for those of 湖左岸花园 and 云庭雅苑 */
function listShortEstates(place: string): string[] {
  const estate = place.replace(/(?<=..)[一二三四五六七八九十\d]+[期区]$/, '')
  const brand = estate.replace(/(?<=..)(?:花园|家园|雅苑|华庭|公寓|新村)$/, '')
  const whole = estate === place ? [] : [estate, `${estate}小区`]
  const committees = [estate, brand, ...(place.length > 3 ? [place.slice(0, 2)] : [])].map((short) => `${short}业委会`)
  return [...whole, ...committees]
}

/** 上坪村第三村民小组 belongs to 上坪村, whose committee is a party too: each such body with the first of its village. */
export function joinCommittees(names: readonly string[]): Map<string, string> {
  const firstOf = new Map<string, string>()
  return new Map(
    names.flatMap((name) => {
      const committee = committeeOf(name)
      const village = committee ? name.slice(0, -committee.length).replace(/村+$/, '村') : ''
      if (!village.endsWith('村')) return []
      const [, first] = [...firstOf].find(([other]) => isSameVillage(village, other)) ?? []
      if (!first) firstOf.set(village, name)
      return first && first !== name ? [[name, first]] : []
    }),
  )
}

/** 骆驼城镇西滩村 and 西滩村, but neither 新坝镇西滩村 nor 大西滩村 */
function isSameVillage(one: string, other: string): boolean {
  const [shorter = '', longer = ''] = [one, other].toSorted((a, b) => a.length - b.length)
  return longer.endsWith(shorter) && /(?:^|[省市县区镇乡]|街道)$/.test(longer.slice(0, -shorter.length))
}
