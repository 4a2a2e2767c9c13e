// The provinces, cities and counties of the country as people write them: 芜湖市 and 芜湖, 广西壮族自治区 and 广西.

import { areaList } from '@vant/area-data'
import { pinyin } from 'pinyin-pro'

const { province_list: provinces, city_list: cities, county_list: counties } = areaList

/** Without districts, of which many are words too: 和平, 新华. */
const TOWNS = shorten(
  // No list has these new areas.
  [...Object.values(provinces), ...Object.values(cities), ...Object.values(counties), '雄安', '前海'].filter(
    isNoDistrict,
  ),
)
const LARGE = shorten([...Object.values(provinces), ...Object.values(cities)])
export const CITIES: readonly string[] = [...LARGE]

/** In the order of the provinces. On number plates, in case numbers, and in 川农 and 陕历博. */
export const PROVINCE_CHARACTERS = '京津冀晋蒙辽吉黑沪苏浙皖闽赣鲁豫鄂湘粤桂琼渝川贵云藏陕甘青宁新'
export const PROVINCE_INITIALS: ReadonlyMap<string, string> = new Map(
  Array.from(shorten(Object.values(provinces)), (province, index) => [province, PROVINCE_CHARACTERS.charAt(index)]),
)

/** What lies above each city, county and district: 永福 is a place behind 桂林, but a brand behind 六安. */
const ABOVE = new Map<string, string[]>()
for (const [code, name] of [...Object.entries(cities), ...Object.entries(counties)]) {
  const names = [cities[`${code.slice(0, 4)}00`], provinces[`${code.slice(0, 2)}0000`]]
  const above = shorten(names.flatMap((one) => (one && one !== name ? one : [])))
  for (const place of shorten([name])) ABOVE.set(place, [...(ABOVE.get(place) ?? []), ...above])
}

/** 芜湖, 芜湖市, 城关镇, but no 超市. Small towns only with their 县 or 市: 温泉 is one too. */
export function isPlace(word: string): boolean {
  return LARGE.has(word) || /^[省市县区镇]$|..(?<!超)[省市县区]$|...旗$/.test(word)
}

export function isTown(word: string): boolean {
  return TOWNS.has(word)
}

/** 齐齐哈尔 holds the name of a 齐齐跆拳道馆, and 让胡路 that of somebody called 胡路. */
export const listTownsWith = (word: string) => LONG_TOWNS.filter((town) => town.includes(word) && town !== word)
const LONG_TOWNS = [...ABOVE.keys()].filter((town) => town.length > 2)

/** 瓯海 and 和平, of which many are words or names too. */
export const isDistrict = (word: string) => ABOVE.has(word) && !TOWNS.has(word)

/** Where each place ends with which a company's name begins, the last first: 浙江省杭州市, 佛山顺德. At the end stands 0. */
export function findPlaceEnds(name: string): number[] {
  const ends = [0]
  for (let length = readPlace(name, 0); length > 0; length = readPlace(name, ends[0] ?? 0)) {
    ends.unshift((ends[0] ?? 0) + length)
  }
  return ends
}

/** Of a word that may end there too: all of 昆山市, and two characters of 昆山人. */
export const placeLength = (word: string): number => findPlaceEnds(`${word}某某`)[0] ?? 0

function readPlace(name: string, start: number): number {
  for (const length of [5, 4, 3, 2]) {
    const word = name.slice(start, start + length)
    const before = name.slice(0, start)
    if (before ? ABOVE.get(word)?.some((above) => before.includes(above)) : TOWNS.has(word)) {
      // 罗田坝县 isn't 罗田, but 安阳滑县 two places.
      const behind = name.slice(start + length, start + length + 2)
      if (/^[^社小][县区]$/.test(behind) && !ABOVE.has(behind) && !/^[城郊矿东西南北中新]区$/.test(behind))
        return length + 2
      return (
        word.length +
        (/^(?:(?:[^族]{1,4}族)*自治[区州县旗]|地区|[省市县区盟州镇乡])(?=..)/.exec(name.slice(start + word.length))?.[0]
          .length ?? 0)
      )
    }
  }
  if (start === 0 && name.startsWith('中国')) return 2
  // 越南山海果业有限公司
  const country =
    start === 0 && [4, 3, 2].find((length) => COUNTRIES.has(name.slice(0, length)) && name.length > length)
  if (country) return country
  // 中山市古镇炳记灯饰店
  if (name.charAt(start - 1) === '市' && /^.镇../.test(name.slice(start))) return 2
  const below = /[市县区]$/.test(name.slice(0, start)) && PART_OF_TOWN.exec(name.slice(start))
  return (below || PLACE.exec(name.slice(start)))?.[0].length ?? 0
}

/** What each country is called in a language. */
export function listCountries(language: string): string[] {
  const names = new Intl.DisplayNames(language, { type: 'region', fallback: 'none' })
  const letters = Array.from('ABCDEFGHIJKLMNOPQRSTUVWXYZ')
  return letters.flatMap((first) => letters.flatMap((second) => names.of(first + second) ?? []))
}

const COUNTRIES: ReadonlySet<string> = new Set(listCountries('zh-Hans'))

/** 攀枝花市东区, 龙岗区布吉街道, 高明区明城镇, 安图县二道白河镇 */
const PART_OF_TOWN = /^(?:[东西南北中城]区|[\u4e00-\u9fa5]{2,4}?(?:街道|[镇乡]))(?=..)/

/** 东乌 of 东乌珠穆沁旗. But 米字旗 is a flag. */
const BANNERS = Object.values(counties)
  .filter((name) => name.length > 2 && name.endsWith('旗'))
  .map((name) => `${name.charAt(0)}[${name.slice(1, -1)}]`)

/** 城关镇, 东乌旗, and 梅山保税港区 */
const PLACE = new RegExp(
  `^(?:[\\u4e00-\\u9fa5]{2,3}?(?<![超门都小社园]|城(?=[市镇乡]))[市县区镇乡]|(?:${BANNERS.join('|')})旗|[\\u4e00-\\u9fa5]{0,4}?(?:保税港?|开发|高新技术产业|高新|自贸|工业园|新)区)(?=..)`,
)

/** Ningbo and Zhangjiagang, but not Xian or Yuxi, who may be somebody. */
export function isCityInLetters(word: string): boolean {
  if (word.length < 6 || !/^[A-Z][a-z]+$/.test(word)) return false
  citiesInLetters ??= new Set([...CITIES, ...[...TOWNS].filter((town) => town.length === 3)].map(spell))
  return citiesInLetters.has(word.toLowerCase())
}

/** Spelt when first asked for, since that takes long. */
let citiesInLetters: ReadonlySet<string> | undefined
const spell = (city: string) => pinyin(city, { toneType: 'none', type: 'array' }).join('')

function isNoDistrict(name: string): boolean {
  return !name.endsWith('区') || /自治区$|地区$|特别行政区$/.test(name)
}

/** 广西 for 广西壮族自治区. */
export function shorten(names: readonly string[]): ReadonlySet<string> {
  const short = names.map((name) => {
    const plain = name.replace(/(?:自治[区州县旗]|特别行政区|地区|(?<=..)新区|[省市县区旗盟])$/, '')
    // Nobody says 滑 for 滑县.
    if (plain.length < 2) return /[县市]$/.test(name) ? name : ''
    return name.includes('自治') && plain.length > 3 ? plain.slice(0, 2) : plain
  })
  return new Set(short.filter((name) => name.length > 1 && name.length < 6))
}
