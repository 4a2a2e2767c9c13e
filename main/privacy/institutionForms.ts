// What people write for an authority, a school, a hospital or a branch: 浙大 for 浙江大学, 市三医院 for 衡阳市第三人民医院, 区交通局, 兰山支行.
// Each word of the name may be cut down to its first or last character or left out, as long as no other body is called so.

import { isSentenceWord } from './companyNames'
import { isEverydayWord } from './everydayWords'
import { longestFirst } from './partyLabels'
import { NAME_FOLLOWER, SURNAMES } from './partyWords'
import { isOrdinaryWord, startsWord } from './personShape'
import { CITIES, findPlaceEnds, isDistrict, isTown, PROVINCE_INITIALS } from './places'
import { remember } from './remember'
import { divideIntoWords, isDictionaryWord, KIND, kindOfWord } from './textWords'
import { isTrade } from './trades'
import { findWords } from './wordSearch'

type Unit = {
  /** `body` ends the name of an organisation: that of the whole, or of the one that it belongs to. */
  kind: 'place' | 'number' | 'own' | 'filler' | 'body'
  word: string
  /** What may stand for it. */
  forms: readonly string[]
}

type Institution = {
  name: string
  units: readonly Unit[]
  /** Where its own part begins, behind whom it belongs to: 第五医院 of 中山大学附属第五医院. */
  own: number
  /** The first two characters of all forms. */
  heads: ReadonlySet<string>
}

const INSTITUTION =
  /(?:(?<!邮)局|厅|海关|街道|办事处|办公室|政府|(?<!业主|[村居]民)委员会|管委会|(?<![影剧戏法察老])院|检察院|法院|联合会|总工?会|红十字会|(?:保[健护]|监督|管理|检疫|救助)[所站]|[中小]学|附[中小]|大学|学校|党校|幼儿园|[图美博科文纪]\p{Script=Han}{1,3}馆|研究所|出版社|血站|电视台|电台|[支大中]队|中心|[支分]行|联合?社|供销合作社|直属库(?:有限公司)?|林场|[支分]公司|[一二三四五六七八九〇]团)$/u

/** Their names are read here alone: 武汉音乐 is no 武汉音乐学院附中. */
export const isInstitution = (name: string) =>
  /(?:大学|学院|医院|院|馆|局|厅|政府|委员会|[支大中]队|附属.*)$/.test(name) && INSTITUTION.test(name)

/** Whether each of its short forms names it, even where the form is part of the name. */
export const isCutDown = (name: string) => INSTITUTION.test(name)

/** Each form that the text has, with whom it means. */
export function findInstitutionForms(names: readonly string[], text: string): Map<string, string> {
  const institutions = [...new Set(names)].filter((name) => INSTITUTION.test(name)).flatMap(describe)
  const byHead = new Map<string, Institution[]>()
  for (const institution of institutions) {
    for (const head of institution.heads) byHead.set(head, [...(byHead.get(head) ?? []), institution])
  }
  const found = new Map<string, Set<string>>()
  const ends = new Map<Institution, number>()
  for (const { word, start } of findWords(text, [...byHead.keys()])) {
    for (const institution of byHead.get(word) ?? []) {
      // Within 中大五院 stands no 大五院.
      const form = start < (ends.get(institution) ?? 0) ? '' : readForm(text, start, institution)
      if (!form) continue
      ends.set(institution, start + form.length)
      // 文保所 of 雁塔区文保所 is another one than that of 长安区, and so is 保所.
      if (form !== institution.name && findOtherPlace(text, start, institution.name)) continue
      found.set(form, (found.get(form) ?? new Set()).add(institution.name))
    }
  }
  // Of two schools neither is 一中.
  return new Map([...found].flatMap(([form, [owner = '', other]]) => (other ? [] : [[form, owner] as const])))
}

/** Empty where no form begins. */
function readForm(text: string, start: number, institution: Institution): string {
  const { name, units } = institution
  const taken = readLongest(text, start, units, 0)
  const form = taken.join('')
  const first = taken.findIndex(Boolean)
  // 行兰山支行 begins with the end of a word.
  const isBegun = units[first]?.kind !== 'body' || units[first].word.startsWith(taken[first] ?? '')
  const isWhole = form.length > 1 && isBegun && !isInWord(text, start) && !goesOnInWord(text, start + form.length)
  return isWhole && (form === name || isEnough(institution, taken)) ? form : ''
}

/** What the text has for each of `units` from `index` on, in their order. */
function readLongest(text: string, start: number, units: readonly Unit[], index: number): string[] {
  const [unit] = units.slice(index)
  if (!unit) return []
  let best = ['', ...readLongest(text, start, units, index + 1)]
  for (const form of unit.forms) {
    if (!text.startsWith(form, start)) continue
    const taken = [form, ...readLongest(text, start + form.length, units, index + 1)]
    if (taken.join('').length > best.join('').length) best = taken
  }
  return best
}

/** 一中 in 一中午, but not in 一中学生, nor 工行 in 工行为他 opens an account, and 工行李经理 calls. */
export function goesOnInWord(text: string, end: number): boolean {
  const behind = text.slice(end, end + 2)
  const next = behind.charAt(0)
  // 苏州中院 and 苏州中医院 are no 苏州中学.
  if (/中(?:[院行]|医院)/.test(text.slice(end - 1, end + 2)) && text.charAt(end - 1) === '中') return true
  // 把招行列为被告, and 交行为我垫了款
  if (/^行(?:列为|为[我你他她您其])/.test(text.slice(end - 1, end + 2))) return false
  const isCut = isEverydayWord(text.charAt(end - 1) + next) && !isDictionaryWord(behind) && !/[会多]/.test(next)
  return isCut && ![behind, next].some(isSentenceWord) && !NAME_FOLLOWER.has(next) && !SURNAMES.has(next)
}

/** Where the segmenter reads 向高 沟供 in 向高沟供销社, no word that anybody uses begins before 高沟. */
const isInWord = (text: string, start: number) =>
  !startsWord(text, start) && isEverydayWord(text.slice(start - 1, start + 1))

/** 广西大学 is another one than 广西民族大学, and 蚌埠市教育局 than 蚌埠市蚌山区教育局. */
function isEnough({ name, units, own }: Institution, taken: readonly string[]): boolean {
  const of = (kind: Unit['kind'], from: number, to = units.length) =>
    taken.slice(from, to).filter((_, index) => units[from + index]?.kind === kind)
  const form = taken.join('')
  // 仓前街道 acts for its office.
  if (/街道$/.test(form) && name.endsWith('办事处')) return true
  const numbers = of('number', own)
  // 石油 isn't needed for the 九江石油分公司 of 中国石油.
  const owns = taken.slice(own).filter((_, index) => {
    const unit = units[own + index]
    return unit?.kind === 'own' && !units.slice(0, own).some(({ word }) => word === unit.word)
  })
  const hasParent = taken.slice(0, own).some(Boolean)
  // 同济医院 is the whole own name of 华中科技大学同济医学院附属同济医院.
  const hasOwn = of('own', own).some(Boolean)
  const isMarked = hasOwn || numbers.length > 0
  // 安医附院 for 安徽医科大学第一附属医院
  const isCounted = numbers.every(Boolean) || (hasParent && of('filler', own).some(Boolean) && !numbers.some(Boolean))
  // 昌宁人 for 昌宁县人民医院, but 天津一中心
  const last = taken.findLastIndex(Boolean)
  const isCut = units[last]?.kind === 'filler' && taken[last]?.length === 1 && !hasOwn
  // 中国银行昆山支行 is none of 中国工商银行.
  const parents = units.slice(0, own)
  const isTaken = (kind: Unit['kind']) => parents.some((unit, index) => unit.kind === kind && taken[index])
  const isBank = parents.some(({ word }) => /银行/.test(word)) && parents.some(({ kind }) => kind === 'own')
  if (isBank && isTaken('body') && !isTaken('own')) return false
  if (isCut || !isCounted || (owns.length > 0 && !isMarked) || !taken.slice(own).some(Boolean)) return false

  const place = taken[units.findLastIndex(({ kind }) => kind === 'place')] ?? ''
  const hasPlace = of('place', 0).some(Boolean)
  // 邮政分公司 tells no town.
  const isBranch = units[own - 1]?.kind === 'place' && units.slice(0, own).some(({ kind }) => kind === 'body')
  if (hasPlace ? !place : isBranch && !isMarked) return false

  const body = taken.at(-1) ?? ''
  const wholeOwn = units.find(({ kind, word }, index) => index >= own && kind === 'own' && taken[index] === word)?.word
  // 沧州妇幼 and 浙一, and 华西 alone
  if (!body) {
    // 武音附中, 南宁交警 and 西政, but 社保 is anybody's.
    const isLong =
      taken.filter(Boolean).length > (hasPlace ? 2 : 3) ||
      (owns.length > 1 && owns.every(Boolean)) ||
      (hasOwn && numbers.length > 0)
    if (hasParent) return !!wholeOwn || numbers.length > 0 || isLong
    // 一中心 and 二实验
    if (numbers.some(Boolean) && of('filler', own).some((word) => /^(?:中心|实验)$/.test(word))) return true
    return form === wholeOwn
      ? isBrand(form, units)
      : isLong && !AUTHORITY.test(name) && kindOfWord(form) !== KIND.common
  }
  // 浙大学 is nothing, and 市人民政府 any.
  const isLevel = /^[省市县区]$/.test(place)
  if (place.length === 1 && !isLevel && form.slice(1) === units.at(-1)?.word) return false
  if (isLevel && !isMarked && AUTHORITY.test(form)) return false
  if (hasPlace || (hasParent && !AUTHORITY.test(form)) || numbers.length > 0) return true
  // 教育局 is any, and 人民医院 the one that the user has told.
  const isMore = hasOwn || (of('filler', own).some(Boolean) && !form.startsWith('附'))
  // 关山街道办
  return isMore && (!AUTHORITY.test(form) || (!!wholeOwn && isName(wholeOwn)))
}

const AUTHORITY = /(?:[局厅委会办队]|(?:服务|管理|保险|保障|登记|公积金)中心|政府)$/

/** 华西 for 四川大学华西医院, and 清华, but 儿童 is no hospital. */
const isBrand = (form: string, units: readonly Unit[]) =>
  form.length > 1 &&
  /大学|医院|学院/.test(units.at(-1)?.word ?? '') &&
  // 同济 is a word of the dictionary, and nothing else stands in 同济大学.
  (isName(form) || (units.length === 2 && units[1]?.word === '大学'))

/** 康复 is what a hospital does. */
const isName = (word: string) =>
  !isTrade(word) && [KIND.none, KIND.person, KIND.place, KIND.organisation, KIND.other].includes(kindOfWord(word))

/** What the text calls others, though the party is called so too: 南京农大 beside 中国农业大学. `owners` has whom each form means. */
export function findNamesakes(owners: ReadonlyMap<string, string>, text: string): string[] {
  const forms = [...owners.keys()].filter((form) => INSTITUTION.test(owners.get(form) ?? ''))
  return findWords(text, forms).flatMap(({ word, start }) => {
    const owner = owners.get(word) ?? ''
    const place = findOtherPlace(text, start, owner) || findOtherBody(text, start, owner)
    const end = start + word.length
    // 良渚街道杜甫村 is an address.
    const isAddress =
      word.endsWith('街道') && /^\p{Script=Han}{1,5}(?:[村路巷]|[社小]区)/u.test(text.slice(end, end + 7))
    // 另一个浙大学生 studies there all the same.
    const head = word.slice(0, 2)
    const isKind = isEverydayWord(head) && !isTown(head) && !isDistrict(head)
    const [any = ''] = (isKind && ANY.exec(text.slice(Math.max(0, start - 6), start))) || []
    return place || any || isAddress ? (place || any) + text.slice(start, isAddress ? end + 1 : end) : []
  })
}

/** Before 中医院 in 哪家中医院, 县里的中医院 and 别的中医院. */
export const isAnyOf = (before: string) => ANY.test(before)

const ANY =
  /(?:多少|[哪别每各几](?:[家所个间些种]|一[家所个间])?|另[一外]?[家所个间]|(?<![这那])[一两][家所个间]|其[他它]|[公民]办|[公私]立|(?:别|其他|附近|当地|[省市县区镇乡][里上])的)$/

/** 南京 before 农大, where 中国农业大学 is meant by it elsewhere, and 锦江 before 区市监局. */
function findOtherPlace(text: string, start: number, name: string): string {
  const [level = ''] = /^[省市县区]/.exec(text.charAt(start)) ?? []
  const before = [4, 3, 2, 1].map((length) => text.slice(Math.max(0, start - length), start))
  return (
    before.find(
      (place) =>
        (isAnyPlace(place) || (level && (isDistrict(place) || isTown(place + level)))) && !name.includes(place),
    ) ?? ''
  )
}

/** 第一 before 人民医院, 北京大学 too, and 招商银行 before 昆山支行 */
function findOtherBody(text: string, start: number, name: string): string {
  const before = text.slice(Math.max(0, start - 16), start)
  const [body = ''] = OTHER_BODY.exec(before) ?? []
  // But 阳光财险 is 阳光财产保险.
  if (body) return name.includes(body) || (!body.startsWith('中国') && name.includes(body.slice(0, 2))) ? '' : body
  // 阳光 before 财产保险股份有限公司苏州分公司
  const [brand = ''] = /\p{Script=Han}{2}$/u.exec(before) ?? []
  const isInsurer = /^(?:财产|人寿|健康|养老)?(?:保险|[财寿产]险)/.test(text.slice(start, start + 4))
  return isInsurer && kindOfWord(brand) !== KIND.verb && !/[告人方称在向]$/.test(brand) ? brand : ''
}

const OTHER_BODY =
  /(?:第[一二三四五六七八九十]{1,2}|\p{Script=Han}{2}(?:大学|医学院|银行|信用社|财产?险|产险|寿险|人寿|财产保险|保险|保险股份有限公司|银行股份有限公司))$/u

/** 市 in 市图 tells no more than that 厦门市图书馆 isn't meant by it, if that of a province is a party. */
function isAnyPlace(word: string): boolean {
  const town = word.replace(/[省市县区]$/, '')
  return isTown(town) || REGION.test(word) || (town !== word && (town === '' || isDistrict(town)))
}

const REGION = /^(?:中[国华]|[东西][南北]|[华西][东西南北中]|[村镇乡]|街道)$/

/** By these everybody goes on calling some authorities, and a station by its channel. */
const FORMER_NAMES = [
  ['生态环境', '环境保护'],
  ['综合执法', '城市管理'],
  ['自然资源', '国土资源'],
  ['广播电视台', '卫视'],
] as const

const describe = remember((name: string): Institution[] => {
  // 翁源生态环境局 for 韶关市生态环境局翁源分局
  const [, parent = '', seat = ''] = /^.+?市(.+局)(.{2,4}?)[区县]?分局$/.exec(name) ?? []
  // 七里河交警大队 for 兰州市公安局交通警察支队七里河大队
  const [, force = '', quarter = ''] = /局(.{2,6})[总支]队(.{2,4}?)[区县]?大队$/.exec(name) ?? []
  const names = [name, ...(parent ? [seat + parent] : []), ...(force ? [`${quarter + force}大队`] : [])]
  const former = names.flatMap((one) =>
    FORMER_NAMES.flatMap(([now, before]) => (one.includes(now) ? one.replace(now, before) : [])),
  )
  return [...names, ...former].map((one) => describeAs(name, one))
}, 10_000)

function describeAs(name: string, called: string): Institution {
  const units = readUnits(called.replace(/[“”"「」·]|[（(][^（()）]*[）)]|(?<=直属库|[林农]场)有限公司$/g, ''))
  const parent = units.findLastIndex(({ kind }, index) => /body|place/.test(kind) && index < units.length - 1)
  const heads = new Set<string>()
  for (const [index, { forms }] of units.entries()) {
    const next = units.slice(index + 1).flatMap(({ forms }) => forms.map((form) => form.charAt(0)))
    for (const form of forms) {
      if (form.length > 1) heads.add(form.slice(0, 2))
      else for (const character of next) heads.add(form + character)
    }
  }
  return { name, units, own: parent + 1, heads }
}

function readUnits(name: string): Unit[] {
  const units: Unit[] = []
  for (let rest = name; rest; ) {
    const isBegun = units.length > 0 && units.at(-1)?.kind !== 'body'
    const places = isBegun ? [0] : findPlaceEnds(rest).toReversed()
    for (const [index, end] of places.slice(1).entries()) {
      const place = rest.slice(places[index], end)
      units.push(FILLER.test(place) ? ownUnit(place) : placeUnit(place))
    }
    rest = rest.slice(places.at(-1))
    const [number = ''] = NUMBER.exec(rest) ?? []
    const [word = ''] = number ? [number] : divideIntoWords(rest)
    rest = rest.slice(word.length)
    const last = units.at(-1)
    // But 华西 of 四川大学华西医院 is no place.
    const isSomewhere =
      last !== undefined && last.kind !== 'body' && kindOfWord(word) === KIND.place && !isOrdinaryWord(word)
    // 惠安 isn't in 南通: 南通惠安骨科医院 is only called so.
    const isOwnTown = isTown(word) && last?.kind !== 'place'
    const isPlace = !FILLER.test(word) && (isOwnTown || isDistrict(word) || isSomewhere)
    if (number) units.push({ kind: 'number', word, forms: writeNumber(word.replace('第', '')) })
    else if (isPlace && rest && !BODY.test(word)) units.push(placeUnit(word))
    // 康怡 is no word of the dictionary.
    else if (word.length === 1 && last?.kind === 'own' && last.word.length === 1)
      units.splice(-1, 1, ownUnit(last.word + word))
    else units.push(...splitWord(word))
  }
  // There are towns called 三江 and 同德, but nobody means them by 三江学院.
  const [first, second] = units
  const isBrand =
    first?.kind === 'place' &&
    name === first.word + second?.word &&
    !CITIES.includes(first.word) &&
    !AUTHORITY.test(name)
  if (first && second && isBrand) return [ownUnit(first.word), second]
  const last = units.at(-1)
  return last && last.kind !== 'body' ? [...units.slice(0, -1), bodyUnit(last.word)] : units
}

const NUMBER = /^第?[一二三四五六七八九十〇]+(?=.)/
const FILLER =
  /^(?:人民|附属|广播|中国|国家|[和与及]|有限|股份|集团|中华人民共和国|中共|实验|高级|中心|综合|管理|事业|农村|合作|国有|联合|风景区|风景名胜区|开发区|高新|经济|旅游|社区)$/
const BODY =
  /(?:大学|学院|医院|卫生院|保健院|银行|[支分]?公司|总局|分局|(?<!邮)局|厅|委员会|(?:人民)?政府|科学院|研究[院所]|博物[馆院]|[图美科]\p{Script=Han}馆|[中小]学|学校|党校|幼儿园|[支大中]队|中心|办公室|办事处|海关|联社|[支分]行|直属库|林场|血站|出版社|合作社|联合社|(?:保[健护]|监督|管理|检疫|救助)[所站]|检察院|法院|联合会|总工?会|十字会|(?<![影剧戏法察])院|^[师团])$/u

function placeUnit(place: string): Unit {
  const [level = ''] = LEVEL.exec(place) ?? []
  const whole = place.slice(0, place.length - level.length)
  // 大理州 for 大理白族自治州
  const town = level.startsWith('自治') ? whole.slice(0, 2) : whole
  const short = [town.charAt(0), PROVINCE_INITIALS.get(town) ?? '', /[省市县区]$/.exec(place)?.[0] ?? '']
  return { kind: 'place', word: town, forms: distinct([place, town + level.slice(-1), town, ...short]) }
}

const LEVEL = /(?<=..)(?:自治[区州县旗]|地区|新区|街道|[省市县区旗州盟镇乡])$/

function splitWord(word: string): Unit[] {
  const body = FILLER.test(word) ? '' : (BODY.exec(word)?.[0] ?? '')
  const own = word.slice(0, word.length - body.length)
  // 妇幼 and 保健
  const parts = own.length > 3 ? [own.slice(0, 2), own.slice(2)] : own ? [own] : []
  const units = parts.map(ownUnit)
  return body ? [...units, bodyUnit(body)] : units
}

const ownUnit = (word: string): Unit => ({
  kind: FILLER.test(word) ? 'filler' : 'own',
  word,
  forms: distinct([word, word.slice(0, 2), word.charAt(0)]),
})

/** 科院 for 科学院, 中 for 中学, and 院 for 医院 */
function bodyUnit(word: string): Unit {
  const [first, last] = [word.charAt(0), word.slice(-1)]
  const shorter = word.length > 2 ? [first + last, word.slice(0, 2), word.slice(-2)] : []
  return { kind: 'body', word, forms: distinct([word, ...shorter, first, last]) }
}

/** And the 附二 of 附二院 */
const writeNumber = (number: string) => distinct([`第${number}`, `附${number}`, number, writeInFigures(number)])

/** 47 for 四十七, and 900 for 九〇〇 */
function writeInFigures(number: string): string {
  const figures = Array.from(number.replace(/^十/, '一十'), (one) => '〇一二三四五六七八九'.indexOf(one))
  const isWritten = figures.every((figure) => figure >= 0)
  if (isWritten) return figures.join('')
  const [tens = '', ones = ''] = number.replace(/^十/, '一十').split('十')
  return `${'〇一二三四五六七八九'.indexOf(tens)}${ones ? '〇一二三四五六七八九'.indexOf(ones) : 0}`
}

const distinct = (forms: readonly string[]) => longestFirst([...new Set(forms)].filter(Boolean))
