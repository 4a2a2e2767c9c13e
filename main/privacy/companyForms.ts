// What people write for a company. 北京鼎川机电有限公司 is 鼎川机电, 北京鼎川 and 鼎川公司 to all: its brand, with some of the other words
// of its name in their order. The text itself tells which.

import { escapeForPattern } from './anyWord'
import { committeeOf, joinCommittees, listCommitteeForms, seatOf } from './committees'
import { isSentenceWord } from './companyNames'
import { goesOnInWord, isAnyOf, isInstitution } from './institutionForms'
import { TRADE_IN_ENGLISH } from './latinNames'
import { isPlaceInLetters } from './latinPlaces'
import { withoutMarks } from './markedNames'
import type { MaskTerm } from './maskTerms'
import { EVERYDAY_SURNAMES } from './nameCharacters'
import { isMadeFor } from './nameEdges'
import {
  COMPANY_NAME_HINT,
  COMPANY_SUFFIX,
  COMPOUND_SURNAMES,
  GENERIC_CORE,
  ORG_TRADES,
  SHOP,
  words,
} from './partyWords'
import {
  hasClearEdges,
  hasTypicalGivenName,
  isOrdinaryWord,
  readPersonName,
  splitWords,
  startsWord,
} from './personShape'
import { findPlaceEnds, isDistrict, isPlace, isTown, PROVINCE_INITIALS, placeLength } from './places'
import { remember } from './remember'
import { STATUTE_WORDS } from './statuteWords'
import { divideIntoWords, isDictionaryWord, KIND, kindOfWord } from './textWords'
import { isSomePlace, readTownship } from './townships'
import { isTrade } from './trades'
import { findWords } from './wordSearch'

type Company = {
  name: string
  isFound?: boolean
  isLikely?: boolean
  isBranch: boolean
  /** 工行, which is nobody else, though every dictionary has it. */
  isUnmistakable?: boolean
  /** Where it is, in its own words. */
  place: string
  brand: string
  /** Reads a form from its brand on. */
  pattern: RegExp
}

/** The forms that `text`, or the list of `others`, has of each company. One that may mean several is its own owner. */
export function findCompanyForms(
  companies: readonly MaskTerm[],
  others: readonly string[],
  text: string,
  institutionForms: ReadonlyMap<string, string>,
): Map<string, string[]> {
  const names = companies.map(({ value }) => value)
  const told = new Set(companies.flatMap(({ value, isFound }) => (isFound ? [] : value)))
  const joined = joinCommittees(names)
  const byHead = new Map<string, Company[]>()
  for (const { value, isFound, isLikely } of new Map(
    companies.toReversed().map((term) => [term.value, term]),
  ).values()) {
    if (joined.has(value)) continue
    for (const company of describeCompany(value)) {
      // 龙王庙 is on the roster beside 龙王庙村村委会.
      if (committeeOf(value) && told.has(company.brand)) continue
      const head = startsLatin(company.brand) ? company.brand : company.brand.slice(0, 2)
      byHead.set(head, [...(byHead.get(head) ?? []), { ...company, isFound, isLikely }])
    }
  }
  const readings = new Map<string, Set<Company>>()
  // What is listed by itself is a name, whatever else it means.
  const isBrand = remember((word) => others.includes(word) || isNoWord(word))
  for (const searched of [text, others.join('\n')]) {
    for (const { word, start } of findWords(searched, [...byHead.keys()])) {
      for (const company of byHead.get(word) ?? []) {
        const form = readForm(searched, start, company, isBrand, readings)
        if (form) readings.set(form, (readings.get(form) ?? new Set()).add(company))
      }
    }
  }
  const present = new Set(findWords(text, names).map(({ word }) => word))
  const ownerOf = new Map<string, string>()
  for (const [form, owners] of readings) {
    // 南京一中 may be read by two forms of one school.
    const distinct = [...new Map([...owners].map((company) => [company.name, company])).values()]
    ownerOf.set(form, (findExactOwner(form, distinct) ?? chooseOwner(distinct, readings, present))?.name ?? form)
  }
  const forms = new Map<string, string[]>()
  for (const [form, owner] of ownerOf) {
    const [other = owner, another] = owner === form && !names.includes(form) ? listOthers(form, readings, ownerOf) : []
    const chosen = another ? owner : other
    forms.set(chosen, [...(forms.get(chosen) ?? []), form])
  }
  for (const [form, owner] of institutionForms) {
    forms.set(owner, [...(forms.get(owner) ?? []), form])
  }
  for (const [form, owner] of [...joined, ...findAgreedNames(names, text)]) {
    for (const [other, some] of forms) forms.set(other, other === form ? [] : some.filter((one) => one !== form))
    forms.set(owner, [...(forms.get(owner) ?? []), form, ...(forms.get(form) ?? [])])
  }
  return forms
}

/** 升擎电梯 is 西安升擎电梯有限公司, and not 西安升擎电梯维保有限公司. Nor is 恒盛 苏州恒盛达机械有限公司, where another is called so. */
function findExactOwner(form: string, companies: readonly Company[]): Company | undefined {
  const registered = companies.filter(isRegistered)
  const [exact, another] = registered.filter(
    (one) =>
      withoutPlace(one).replace(ENDING, '') === form ||
      (registered.length > 1 && [one.name, withoutPlace(one)].includes(form)),
  )
  if (exact && !another) return exact
  const core = form.replace(/(?:公司|集团)$/, '')
  const [called, other] = registered.filter(({ brand }) => core.endsWith(brand))
  return called && !other && registered.every(({ brand }) => brand.startsWith(called.brand)) ? called : undefined
}

/** Whom `form` may mean beside those who are called otherwise in the text: 合力建筑 is no 昆山合力建筑劳务, where 合力劳务 stands. 合力 is any. */
function listOthers(
  form: string,
  readings: ReadonlyMap<string, ReadonlySet<Company>>,
  ownerOf: ReadonlyMap<string, string>,
): string[] {
  const core = form.replace(/(?:公司|集团)$/, '')
  const companies = [...(readings.get(form) ?? [])].filter(
    ({ isFound, brand }) => !isFound && brand !== '' && !core.endsWith(brand),
  )
  const called = new Set([...ownerOf].flatMap(([other, owner]) => (other === owner ? [] : owner)))
  return [...new Set(companies.map(({ name }) => name))].filter((name) => !called.has(name))
}

const startsLatin = (text: string) => /^\p{Script=Latin}/u.test(text)

const AGREED_NAMES = /[（(](?:((?:以下|下)?(?:统|合)?(?:简称|称))[为:：]?)?\s*([^（()）\n]{2,40})[）)]/g

/** The names that the text itself gives a company, with the company: 中国国际航空股份有限公司（以下简称“国航”）. */
function findAgreedNames(companies: readonly string[], text: string): Map<string, string> {
  const agreed = [...text.matchAll(AGREED_NAMES)].flatMap(({ index, 1: agrees, 2: found = '' }) => {
    const owner = companies.find((name) => text.endsWith(name, index)) ?? ''
    // 郑州中原粮油贸易有限公司（中原）, but not （郑州）
    if (!owner || (!agrees && found !== brandOf(owner))) return []
    const forms = found.split(/[、,，或\s"“”'‘’「」]+/).filter((form) => {
      const core = form.replace(/(?:公司|集团)$/, '')
      // Sidhu Brothers Agro Pvt. Ltd.（下称“西杜兄弟”）
      const isTranslated = startsLatin(owner) && agrees && /^\p{Script=Han}+$/u.test(form)
      return core.length > 1 && !GENERIC_CORE.includes(core) && (isTranslated || isTakenFrom(form, owner))
    })
    return forms.map((form) => [form, owner] as const)
  })
  return new Map(agreed)
}

/** Of several, the only one that the user has told and the text names in full, or that at least one of them does. */
function chooseOwner(
  companies: Company[],
  readings: ReadonlyMap<string, ReadonlySet<Company>>,
  present: ReadonlySet<string>,
): Company | undefined {
  const parents = companies.filter(({ isBranch }) => !isBranch)
  const candidates = parents.length > 0 ? parents : companies
  // 鼎川公司 is no other company than 北京鼎川机电有限公司, and 景澜公司 none than 景澜物业.
  // But 西安升擎电梯有限公司 is another than 西安升擎电梯维保有限公司, if the user has told of both.
  // So is 昆山泓泰五金厂 than 昆山泓泰五金制品有限公司.
  const areTwo = (one: Company, other: Company) => isRegistered(one) && isRegistered(other)
  const isFormOf = (one: Company, other: Company) =>
    !areTwo(one, other) && (readings.get(one.name)?.has(other) ?? false)
  const whole = candidates.filter(
    (one) =>
      !candidates.some(
        (other) => isFormOf(one, other) && (other.name.length > one.name.length || !isFormOf(other, one)),
      ),
  )
  const named = whole.filter(({ name }) => present.has(name))
  const isTold = ({ isFound }: Company) => !isFound
  // 升擎 is rather 升擎电梯 than 升擎电梯维保.
  const told = whole.filter(isTold)
  const begins = ({ name }: Company) => told.every((other) => other.name.startsWith(name.replace(ENDING, '')))
  return [told.filter(begins), named.filter(isTold), told, named, whole].find(({ length }) => length === 1)?.[0]
}

/** Told by the whole name that only one firm has. */
const isRegistered = ({ name, place, isFound }: Company) =>
  !isFound && (/有限公司$/.test(name) || (place !== '' && /(?:[厂店馆楼社部坊铺场]|(?<![支分银])行)$/.test(name)))
const withoutPlace = ({ name, place }: Company) => name.slice(place.length)

/** What the text has of the name from its brand on, with the rest of the last word. */
function readWords(text: string, start: number, { name, brand, pattern }: Company): string {
  pattern.lastIndex = start
  const named = pattern.exec(text)?.[0] ?? ''
  // 南塘村民代表 are those of 南塘.
  if (!named || committeeOf(name)) return named
  const behind = text.slice(start + named.length, start + named.length + 2)
  const next = behind.charAt(0)
  const trades = name.slice(name.indexOf(brand) + brand.length)
  if (named.length > brand.length + 1 && isMadeFor(text, start, named)) return named.slice(0, -2)
  // 天成 in 天成厂长
  const isPost = next === '长' && /[厂店院所校行场队]$/.test(named)
  // 同心圆装修 tells what 同心圆装饰 does, and 滇红缘茶叶款 what 滇红缘茶业 sells.
  const isOtherWord = next !== '' && named.length === brand.length + 1 && isOrdinaryWord(named.slice(-1) + next)
  if (isPost || isOtherWord) return named.slice(0, -1)
  // 安禾养老院 belongs to 安禾养老服务, 德信所 is 德信会计师事务所, and 好订网 好订网络技术. But 蒙源煤炭所供, 在第二人民医院行清除术
  const isHouse =
    HOUSE.test(behind) &&
    (!/[所行]/.test(next) || name.includes(next)) &&
    (named.length > brand.length || trades.includes(next))
  if (isHouse) return named + next
  // 湖乡情茶行 for 湖乡情茶叶店, and 云上人家宾馆 for 云上人家民宿. But 一家饭店 is any, and no 一家人餐馆.
  const isBrand = named === brand || !isOrdinaryWord(named)
  if (SHOP.test(behind) && isBrand && !name.endsWith('公司')) return named + behind
  if (named !== brand) return named
  // 钢友耐材 for 钢友耐火材料有限公司
  const sold = trades.replace(ENDING, '')
  if (behind === sold.charAt(0) + sold.charAt(2)) return named + behind
  const isFee = /[费款师部]/.test(text.charAt(start + named.length + 2))
  // 闽江地产 for 闽江地产开发有限公司
  if (!isFee && behind.length === 2 && sold.startsWith(behind)) return named + behind
  // 卓芯微 for 卓芯微电子有限公司, and “老厨家” for 老厨家常菜馆. But 交给嘉宸装 tells what 嘉宸装饰 does.
  const isBegun = /^(?:[微电材药]|.[”"」])/.test(behind) && sold.startsWith(next)
  if (isBegun && !isDictionaryWord(behind) && !isOrdinaryWord(behind)) return named + next
  // 骁骏租车 for 骁骏汽车租赁有限公司, but 瀚图设计费 is what 瀚图设计 asks.
  // And 在海晟修船的时候 tells what somebody did there.
  const end = start + named.length + 2
  const isDone = kindOfWord(behind) === KIND.verb && /^(?:的时候|期间|时[，,])/.test(text.slice(end, end + 3))
  const isShuffled = !isFee && !isDone && isDictionaryWord(behind) && [...behind].every((one) => sold.includes(one))
  return isShuffled ? named + behind : named
}

/** 恒力达 of 恒力达材料款, though it sells 新材料, and 强盛 of 强盛混凝土款. 泓泰物流单 is a paper of 泓泰. */
function withoutHalfWord(text: string, start: number, named: string, { name, brand }: Company): string {
  const length = named.length - brand.length
  // 融信小贷 for 融信小额贷款 is whole, though no word ends there in 融信小贷借了.
  if (length < 1 || /(?:公司|集团)$/.test(named) || !name.includes(named.slice(-2))) return named
  // 天域棉业 in 天域棉业已查到
  const isWhole = name.endsWith(named) || (name.includes(named) && startsWord(name, name.indexOf(named) + named.length))
  const behind = /^\p{Script=Han}*/u.exec(text.slice(start + brand.length, start + named.length + 6))?.[0] ?? ''
  let end = 0
  let last = ''
  for (const word of divideIntoWords(behind)) {
    if (end + word.length > length) {
      const isPaper = end === length && /^[单函品箱图券证票]$/.test(word)
      // But 绿野优鲜供应商 sells to 绿野优鲜供应链.
      if (isWhole && !isPaper && !/商$/.test(word)) return named
      return named.slice(0, brand.length + (isPaper ? end - last.length : end))
    }
    end += word.length
    last = word
  }
  return named
}

function readForm(
  text: string,
  start: number,
  company: Company,
  isBrand: (word: string) => boolean,
  readings: ReadonlyMap<string, ReadonlySet<Company>>,
): string | null {
  const found = withoutHalfWord(text, start, readWords(text, start, company), company)
  // 58天 and 7天 name neither 58到家 nor a hotel.
  if (!found || !/\p{L}.*\p{L}/u.test(found)) return null
  // 北京市海淀区鼎川机电大厦3层 is an address.
  const isBuilding = /^(?:大厦|大楼|广场|[\d一二三四五六七八九十]+[号栋幢楼层])/.test(
    text.slice(start + found.length, start + found.length + 4),
  )
  const place = isBuilding ? '' : readPlaceBefore(text, start, company)
  if (!place && found.endsWith('公司') && isElsewhere(text, start, company)) return null
  const form = place + found
  // 第六人民医院 is another one than 昆山市人民医院.
  const before = text.slice(Math.max(0, start - 2), start)
  const isOthers = !place && /第.$|[市县区镇]$/.test(before)
  if (company.place && isOthers && !isBrand(company.brand)) return null
  // 开了一家民族服饰店 is no 古丽民族服饰店.
  if (/[一两几][家间个]$/.test(before) && company.brand !== brandOf(company.name)) return null
  // Somebody lives in 阳光花园, and no case tells of its owners. But 东风村 is the village itself.
  const isHome = company.isLikely && /业主委员会$|业委会$/.test(company.name) && !/[委会组]/.test(found)
  if (isHome && !isMeant(text, start, found.length)) return null
  if (readings.get(form)?.has(company)) return form
  // 科达 is only the end of 横琴盈科达. But 花桥镇向阳村 is 向阳村.
  const isEnd =
    !startsLatin(found) && /[^\P{Script=Han}镇乡]$/u.test(before) && company.name.includes(before.slice(-1) + found)
  if (!place && isEnd) return null
  const isBrandAlone = found.replace(/(?:集团|公司)+$/, '').length <= company.brand.length
  const isOnlyBrand = found.length <= company.brand.length && !place
  // 毛德旺 owns 毛德旺养殖场.
  if (isOnlyBrand && isOwnersName(company.name)) return null
  // 陈皮 is what a 陈皮行 sells.
  if (company.isFound && isOnlyBrand && found.length === 2 && /^..[行店社馆厂坊]$/.test(company.brand || company.name))
    return null
  // 禾木糖 isn't 禾木堂.
  const behind = text.charAt(start + found.length)
  if (company.brand.length === 3 && found.length === 2 && /\p{Script=Han}/u.test(behind) && !isSentenceWord(behind))
    return null
  if (isBrandAlone && isBrandLonger(text.slice(start + found.length, start + found.length + 2))) return null
  // 塘厦迎宾路 and 可塘一家店 tell where 塘厦恒信塑胶 and 可塘珠宝 are.
  if (isBrandAlone && readPlaceBehind(text, start + found.length, company.name)) return null
  // 安康医药 may be called by its town, but not by that alone, and 昆山开发区医院 never.
  // 海丰不认账 tells of 青岛海丰冷链有限公司, and so does any 海丰公司.
  const isClient =
    !company.isFound &&
    !!company.place &&
    company.name.endsWith('公司') &&
    (found === `${company.brand}公司` || isMeant(text, start, found.length))
  // 泰和安康 is no town, though 泰和 and 安康 are.
  const isOwnPair = place !== '' && place === company.place && placeLength(form) < form.length
  if (
    ((isBrandAlone && isTown(company.brand)) || isTown(found) || isPlace(found)) &&
    !isClient &&
    !isOwnPair &&
    !company.isUnmistakable
  )
    return null
  if (isOnlyBrand && !company.isUnmistakable && !isBrand(found) && !isMeant(text, start, found.length)) return null
  // 武汉三中的老师, but not 南京一中院, and 太保 in 请太保于七日内答复
  const isShort =
    company.isUnmistakable &&
    text.charAt(start + found.length) !== '院' &&
    (found.length > 2 ||
      ((isAbbreviation(found) || !isOrdinaryWord(found) || /行$/.test(found)) &&
        !goesOnInWord(text, start + found.length)))
  const isWhole =
    isShort ||
    isClient ||
    // 优家 in 优家用的, where the segmenter reads 家用, and 数栈 in 8日数栈停电, but no 云谷 in 白云谷物
    (!company.isFound && isNoWord(found) && !isTwoWords(text, start, start + found.length)) ||
    // 苏中 of 苏中泰州分公司
    /^\p{Script=Han}{2,4}分公司/u.test(text.slice(start + found.length, start + found.length + 7)) ||
    (found.length > 3 && (found === company.brand || company.name.endsWith(found))) ||
    /(?:公司|集团)$/.test(found) ||
    hasClearEdges(text, start - place.length, start + found.length)
  return isWhole ? form : null
}

/** Nor 津港 in 天津港. */
const isTwoWords = (text: string, start: number, end: number) =>
  isTown(text.slice(start - 1, start + 1)) ||
  (isDictionaryWord(text.slice(start - 1, start + 1)) && isDictionaryWord(text.slice(end - 1, end + 1)))

/** The dictionary has 太保 and 邮储 as such. */
const isAbbreviation = (word: string) => kindOfWord(word) === KIND.abbreviation

/** But not 行长, 所有 or 网上, nor 厂长, 店里 and 院方 */
const HOUSE =
  /^(?:所(?![有以谓在得需])|厂(?![长家商房区内里外门方名办])|店(?![长里内主家面铺外员名])|院(?![长子内里方外办])|馆(?![长内里方])|网(?![上络站友点购箱])|校(?![长园内里方外区服车友办])|行(?![长为业政动使李内里驶贿])|业(?![务主绩余内]))/

/**
 * What makes a place of the word before it: 塘厦 is one in 塘厦迎宾路, 云州 in 云州一中, and 路桥 in 路桥应急管理局. Empty behind a brand, and
 * behind that of `company` where it may run the place: 宏远小学 may belong to 宏远教育.
 */
export function readPlaceBehind(text: string, start: number, company = ''): string {
  const behind = text.slice(start, start + 8)
  const [somewhere = ''] = SOMEWHERE.exec(behind) ?? []
  const [called = ''] = CALLED_ALIKE.exec(behind) ?? []
  // 泓泰公园店 and 泓泰东岸仓库 are those of 泓泰.
  const isIts = ITS_OWN.test(behind.slice((somewhere || called).length))
  if (somewhere && !isIts) return somewhere
  if (called && !isIts && !(/[学幼]/.test(called) ? RUNS_SCHOOLS : RUNS_HOUSES).test(company)) return called
  // 我家住宏泰里
  if (/^里(?![面头边])/.test(behind) && /住在?..$/.test(text.slice(Math.max(0, start - 4), start))) return '里'
  // 马林村委会修机耕路
  if (/委员?会$/.test(text.slice(Math.max(0, start - 3), start)) || BRANCH_BEHIND.test(behind)) return ''
  const [place = ''] = PLACE_BEHIND.exec(behind) ?? []
  // 泓泰镇上的厂 is that of 泓泰: there is no 泓泰镇.
  return place === '镇' && !isSomePlace(text.slice(start - 2, start)) ? '' : place
}

/** 锦味坊春熙路店 is a shop of 锦味坊, and 恒拓翠屏路项目部 where 恒拓 builds. */
const BRANCH_BEHIND = /^\p{Script=Han}{2,4}[路街巷道]的?(?:分店|门店|总店|店|那家|项目|工地|仓库|营业)/u

const PLACE_BEHIND =
  /^(?:第?[一二三四五六七八九十]{1,2}(?:中学|小学|医院|[中小院](?!班))|人民(?:医院|法院)|法院|公安|应急管理局|镇|小区|社区|一[家间个]\p{Script=Han}{0,4}[店厂馆司]|(?:(?![要告说付欠给还在到去来是和与把被将让对从租买卖向诉替由经跟同为])\p{Script=Han}){2,3}(?:大道|(?<![跑走出销门思线电公铁道马一半上让问板师了])路(?![桥径])|[街巷]))/u

/** 瑞丰巷, 到宏远站下车, 宏泰里3号, 涪江左岸, 昆嵛山脚下 and 肖厝港. But 众诚村口的店 may be that of 众诚. */
const SOMEWHERE =
  /^(?:胡同|巷(?!子)|街(?=[\d，。；、的]|$)|站(?=下车|上车|台|[附旁口]|$|[，。；、])|里(?=[\d一二三四五六七八九十]+[号弄幢栋座]|小区)|大桥|[左右东西南北两]岸|脚下|[河江](?=码头|大桥)|港(?![务口币元商资澳台]))/
/** 宏远小学 and 宏远市场 */
const CALLED_ALIKE =
  /^(?:[小中]学(?!生)|幼儿园|(?:农贸|菜|批发|建材)?市场(?=$|[^\p{Script=Han}]|[里门口买的附旁边对那])|公园|广场|花园|家园)/u
const ITS_OWN = /^(?:[分门总]?店|项目|工地|仓库|营业|分公司|工厂|厂房|基地)/
const RUNS_SCHOOLS = /教育|培训|学校|托育|幼/
const RUNS_HOUSES = /置业|地产|开发|市场|商业|物业|园林|旅游|文旅|广场|建设|置地|投资|集团/

/** 拾味记糖水 isn't 拾味餐饮. */
export const isBrandLonger = (behind: string) => /^(?:记(?![录得者账载])|[阁轩坊斋])/.test(behind)

/** 「远景」, (远景财务), 远景_v3.docx, 欠远景的货款 */
function isMeant(text: string, start: number, length: number): boolean {
  const before = text.slice(Math.max(0, start - 1), start)
  const behind = text.slice(start + length, start + length + 3)
  return (
    /[「『“"‘'(（@_]/.test(before) ||
    behind.startsWith('_') ||
    (/^$|[\s，。；、：,;:欠跟给找向问催和与]/.test(before) && actsOf(text.slice(start, start + length)).test(behind))
  )
}

/** Of 大家 and 希望 only some tell of a firm: 大家说说, 希望不要再拖. And 明天的货 is that of tomorrow. */
function actsOf(word: string): RegExp {
  if (!isOrdinaryWord(word)) return ACTS
  return kindOfWord(word) === KIND.time ? HAS_STAFF : HAS_GOODS
}

const ACTS =
  /^(?:说|称|表示|问|认|欠|付|没|未|不|还款|[那这]边|[市财法人采技][场务事购术]部|的(?:人|货|款|钱|法人|老板|律师|会计|财务))/

const HAS_STAFF = /^(?:[市财法人采技][场务事购术]部|的(?:法人|老板|会计|财务))/
const HAS_GOODS = new RegExp(`${HAS_STAFF.source}|^的货`)

/** Empty for a name without one. */
export const brandOf = remember((company) => describeCompany(company)[0]?.brand ?? '', 10_000)

/** Whoever trades by himself calls his shop after himself. A company is its own person, whatever 卓远 or 李宁 sounds like. */
export function isOwnersName(company: string): boolean {
  const brand = brandOf(company)
  const isPerson = readPersonName(brand) === brand && hasTypicalGivenName(brand)
  // 水浒情 is no Mr 水.
  return brand.length === 3 && isPerson && !EVERYDAY_SURNAMES.has(brand.charAt(0)) && !/公司|集团/.test(company)
}

/** 度假村 for 杭州湖畔度假村有限公司: what it is, and no name. */
export function kindOf(company: string): string {
  const { length } = brandOf(company)
  const core = company.replace(/(?:(?:股份)?有限(?:责任)?)?公司.*$/, '')
  return length > 0 ? core.slice(core.indexOf(brandOf(company)) + length) : ''
}

/** 盐业 of 临川盐业有限责任公司. Empty where others have the same, such as 贸易. */
function tradeOf(company: string): string {
  // A town has one of each.
  const utility = UTILITY.exec(company)?.[0]
  if (utility && company.endsWith('公司')) return SHORT_UTILITIES[utility] ?? utility
  const trade = company.endsWith('公司') ? coreOf(company).slice(-2) : ''
  return isDictionaryWord(trade) && !ANY_BRAND.has(trade) && trade !== brandOf(company) ? trade : ''
}

const UTILITY = /自来水|水务|燃气|热力|供电|公交|公共交通|轨道交通|环卫/
const SHORT_UTILITIES: Readonly<Record<string, string>> = { 公共交通: '公交', 轨道交通: '轨交' }

/** Statutes have 供电企业, and a client is 供电公司. */
export const isTradeForm = (form: string, company: string) =>
  /^.{2,3}(?:公司|集团)$/.test(form) && form.startsWith(tradeOf(company) || ' ')

/** 盐业公司 for 临川盐业有限责任公司, where the text has no other one and never speaks of any: not beside 一家盐业公司. */
export function findTradeForms(companies: readonly MaskTerm[], text: string): Map<string, string> {
  const owners = new Map<string, Set<string>>()
  const told = new Set(companies.flatMap(({ value, isFound }) => (isFound ? [] : value)))
  for (const { value } of companies) {
    const trade = tradeOf(value)
    const isRural = value.includes('农村商业银行')
    const ends = !trade || value === `${trade}公司` ? [] : value.includes('集团') ? ['公司', '集团'] : ['公司']
    for (const form of isRural ? ['农商行', '农商银行'] : ends.map((end) => trade + end))
      owners.set(form, (owners.get(form) ?? new Set()).add(value))
  }
  const others = new Set<string>()
  const found = findWords(text, [...owners.keys()]).flatMap(({ word, start }) => {
    const before = text.slice(Math.max(0, start - 4), start)
    const last = splitWords(before).at(-1) ?? ''
    // 华海港务公司 is another one, and 石井港务公司 more of the name.
    const isWord = last.length > 1 && isOrdinaryWord(last) && !isPlace(last) && !isTown(last) && !isDistrict(last)
    const isAlone = !/[^\P{Script=Han}日]$/u.test(before) || isSentenceWord(last) || isWord
    const isPart =
      before !== '' && [...(owners.get(word) ?? [])].some((name) => name.includes(before.slice(-1) + word.slice(0, 2)))
    if (!isPart && (!isAlone || isAnyOf(before))) others.add(word)
    return isPart ? [] : word
  })
  return new Map(
    found.flatMap((form) => {
      const [owner = '', another] = owners.get(form) ?? []
      return another || others.has(form) || !told.has(owner) ? [] : [[form, owner] as const]
    }),
  )
}

/** 远景 for 远景科技有限公司. */
export function listWordBrands(companies: readonly string[]): Map<string, string> {
  return new Map(
    companies.flatMap((name) =>
      listBrandWords(name).flatMap((word): [string, string][] => (isTown(word) ? [] : [[word, name]])),
    ),
  )
}

/** 兴隆 for 兴隆家具有限公司, and 兴业 for 兰州西北兴业混凝土有限公司. */
export const listTownBrands = (company: string) => listBrandWords(company).filter(isTown)

function listBrandWords(name: string): string[] {
  // 移动 and 电信 are words too.
  const stateFirm = STATE_FIRMS.find(([whole]) => whole.test(name))?.[1]
  if (stateFirm && stateFirm.length === 2) return [stateFirm]
  if (isInstitution(name) || /银行$/.test(name) || NO_PARTS.test(name) || committeeOf(name)) return []
  const { brand, trades } = cutCore(coreOf(name), name)
  // 云雀 is enough for 云雀农飞, 云商 for 齐鲁云商, and 牧歌 for 草原牧歌乳业. But NO is nothing of NORDKAI.
  // 轧花 tells what 富民轧花厂 does.
  const isFirm = /(?:公司|集团)$/.test(name)
  const parts = /^\p{Script=Han}{4,}$/u.test(brand) ? [brand.slice(0, 2), ...(isFirm ? [brand.slice(-2)] : [])] : []
  // 电缆 is what 宏图电缆 sells, and 温室 what 阳光温室 builds.
  // 五金建材 is what anybody sells.
  const isNamed = (word: string) => splitWords(word).length > 1 && !splitWords(word).every(isOrdinaryWord)
  const [next = '', ...others] = brand ? trades : []
  const hasNext = others.length > 0 && (isNamed(next) || !isNoWord(brand)) && !tellsOnlyOf(name, next)
  return [brand, ...parts.filter((part, index) => index === 0 || isNamed(part)), ...(hasNext ? [next] : [])].filter(
    (word) => word.length > 1 && word.length < 5 && !(word === brand && isNoWord(word)) && !ANY_BRAND.has(word),
  )
}

/**
 * What else somebody may take from the name: 黄土情 of 平凉崆峒黄土情杂粮专业合作社, and 围屋里 of 赣州客家围屋里餐饮有限公司. Whether he does,
 * the sentence tells.
 */
export function listPartsOf(company: string): string[] {
  // 红旗 for 红旗村
  if (committeeOf(company)) return [seatOf(company)].filter((seat) => /..$/.test(seat) && !/^.家$/.test(seat))
  if (NO_PARTS.test(company) || isInstitution(company)) return []
  // 苏州市 is no part of 中国建设银行股份有限公司苏州市分行.
  const whole = company.replace(BRACKETS, '')
  const core = whole.replace(/(?:股份)?有限(?:责任)?公司.*$/, '').replace(ENDING, '')
  const words = splitWords(core.slice(findPlaceEnds(core)[0]))
  const brand = brandOf(company)
  return words.flatMap((_, start) =>
    [1, 2, 3].flatMap((count) => {
      const part = words.slice(start, start + count).join('')
      // 养老院 tells what 春天养老院 is, but 白云间 is the name of 莫干山白云间饭店.
      const isKind = start > 0 && start + count === words.length && (core === whole || isDictionaryWord(part))
      // 恒昶 is enough for 恒昶冷链: 恒昶冷库 is what it has.
      const isMore = isNoWord(brand) && part !== brand && part.startsWith(brand)
      const isOwn =
        !isKind &&
        !isMore &&
        !(part === brand && isOwnersName(company)) &&
        // 桃溪老街 is where 桃溪老街轴承商店 is, and every estate has a 业主大会.
        !/[街路巷]$/.test(part) &&
        committeeOf(part) !== part &&
        part.length > 2 &&
        part.length < 7 &&
        !words.slice(start, start + count).some((word) => ANY_BRAND.has(word))
      return isOwn &&
        start + count <= words.length &&
        !tellsOnlyOf(company, part) &&
        !isOrdinaryWord(part) &&
        !isTown(part) &&
        !isPlace(part)
        ? [part]
        : []
    }),
  )
}

/** What `part`, by which somebody calls the company, goes on to where the text has more of its name: 申联 of 申通联合物资 to 申联物资. */
export function listLongerForms(part: string, company: string): string[] {
  // 大兴村民 are those of 大兴.
  if (committeeOf(company)) return []
  const { place, trades } = cutCore(coreOf(company), company)
  // 播州 of 遵义市播州区
  const places = Array.from(place, (_, start) => place.slice(start).replace(/(?<=..)[省市县区]$/, '')).filter(
    (town) => isTown(town) || isDistrict(town),
  )
  return [
    ...places.map((town) => town + part),
    // 海垦建设 for 海南省农垦建设实业总公司
    ...[...trades, ...divideIntoWords(coreOf(company)).slice(2)].flatMap((trade) =>
      trade.length < 2 || part.includes(trade) ? [] : part + trade,
    ),
  ]
}

const DEALS_IN = /^(?:专业)?合作社|^(?:开发|种植|养殖|加工|制造|销售|批发|收购|设备)/

/** 海晏 and 草畜 of 海晏县金滩草畜开发有限公司 tell where it is and what it sells: nobody calls it so. */
export function tellsOnlyOf(company: string, part: string): boolean {
  const [start, brand] = [company.indexOf(part), brandOf(company)]
  const ownStart = company.indexOf(brand)
  if (start < 0 || brand.length < 2 || committeeOf(company) || isInstitution(company)) return false
  // 联众 is the name of 深圳前海联众商业保理有限公司, whose brand seems to be 前海.
  if (!isNoWord(brand) || isSomePlace(brand) || kindOfWord(brand) === KIND.place) return false
  if (start + part.length <= ownStart) return isSomePlace(part) || placeLength(part) === part.length
  return (
    start >= ownStart + brand.length &&
    // 张掖七彩驼铃 may be called 驼铃.
    DEALS_IN.test(company.slice(start + part.length)) &&
    divideIntoWords(part).every((word) => word.length > 1 && [KIND.common, KIND.verb].includes(kindOfWord(word)))
  )
}

const NO_PARTS = /(?:委员会|联社|局|政府|办事处|海关)$/

/** 鼎川, but not 远景, which may be any view, nor 欧阳. */
function isNoWord(brand: string): boolean {
  const isOther = STATUTE_WORDS.has(brand) || ANY_BRAND.has(brand) || COMPOUND_SURNAMES.has(brand)
  return !isOther && !(isOrdinaryWord(brand) && !startsLatin(brand)) && !isTown(brand)
}

const ANY_BRAND: ReadonlySet<string> = new Set([...GENERIC_CORE, ...ORG_TRADES])

/** Only its own: 北京 before 鼎川机电, but not 盘锦 before a 车行天下 whose name has no place. */
function readPlaceBefore(text: string, start: number, { place, name }: Company): string {
  if (!/\p{Script=Han}/u.test(text.charAt(start - 1))) return ''
  const own = place || name
  for (let length = Math.min(start, 9); length > 1; length--) {
    const before = text.slice(start - length, start)
    // 娟想告市二医院 begins with no place, though it sounds like one.
    const town = before.replace(/(?<=..)[省市县区]$/, '')
    const isKnown = () =>
      /^(?:[省市县区]|中国)$/.test(town) || isTown(town) || isDistrict(town) || isTown(town.slice(0, 2))
    const isPlaces = () => isKnown() && placeLength(before) === length
    // 播州 of 遵义市播州区
    const isIts =
      place.endsWith(before) ||
      (own.includes(town) && isDistrict(town)) ||
      // 柳州市城中区 for whom sits in 柳州
      ((isTakenFrom(before.replace(/[省市县区]$/, ''), own) || before.startsWith(own)) && isPlaces())
    // 承建 正定县, 是乌什县, 给了永康, 经营的费县
    if (isIts && startsWord(text, start - length) && !/^[是因由为被把将与给向跟对从了的在去到]|[在到从]/.test(before))
      return before
  }
  // 省电力三公司
  return own.includes('省') && /(?<![我本该全外])省$/.test(text.slice(Math.max(0, start - 2), start)) ? '省' : ''
}

/** 上海骏达运输有限公司 is another one than 徐州骏达运输有限公司, and 天津新天地旅行社有限公司 than 东莞天地旅行社有限公司. */
function isElsewhere(text: string, start: number, { place }: Company): boolean {
  if (!place) return false
  const [, town = ''] = /(\p{Script=Han}{2,3}?)[省市县]?新?$/u.exec(text.slice(Math.max(0, start - 5), start)) ?? []
  const towns = [town, town.slice(-2)].filter((one) => isTown(one) && !place.includes(one))
  // But 江苏骏达运输有限公司 may be that in 徐州.
  return towns.some((one) => findPlaceEnds(`${one + place}某某`)[0] !== one.length + place.length)
}

/** 云岭农商行 leaves out some characters of 云岭农村商业银行, and adds none. */
export function isTakenFrom(name: string, company: string): boolean {
  let found = -1
  for (const character of name) {
    found = company.indexOf(character, found + 1)
    if (found < 0) return false
  }
  return true
}

const BRACKETS = /[（(]([^（()）]*)[）)]/g
/** 保定燃达行石油销售有限公司徐水加油站 too */
const PART = /分公司$|公司.{2,}$/
const BRANCH = /(?<=公司|保险)[^公司]{1,8}分公司$/
/** What has no legal form, and is somebody's all the same. */
const FIRM_ENDING =
  '(?:(?:经营|服务|门市|维修|加工|销售|批发|装饰|装修|工程|搬家)部|(?<=租赁|回收|收购|维修)站|典当行|寄卖行|[商支分]行|[果茶药车粮布鞋器]行|医院|卫生院|[养敬]老院|大?[酒饭]店|宾馆|便利店|书店|药店|超市|工作室|诊所|鉴定(?:所|中心)|幼儿园|[中小]学|(?<![原该本工出进])厂|店|馆|坊)'
const ENDING = new RegExp(`(?:${[...COMPANY_SUFFIX, '合伙企业', FIRM_ENDING, ...COMPANY_NAME_HINT].join('|')})$`)

const ACTIVITY = /^(?:服务|培训|工程|管理|咨询|销售|代理|制造|加工|维修|租赁|运营|安装|设计)$/

/** 鼎川机电 of 北京鼎川机电有限公司, with its place. */
function coreOf(name: string): string {
  const whole = withoutMarks(name.replace(BRANCH, '').replace(BRACKETS, ''))
  return whole.replace(ENDING, '')
}

function withoutGroup(name: string): [core: string, group: string] {
  const [group = ''] = /^.{2,8}(?=集团(?!第).{4})/.exec(name) ?? []
  return [group ? name.slice(group.length + 2) : name, group]
}

/** By each of its brands: 金积牧源奶牛 is called 牧源 too. None for a name without one, such as 广州市人民政府. */
function describeCompany(name: string): Company[] {
  // 米兰Casa Bellini S.r.l.
  // PT Segar Buah
  const words = name
    .replace(/^\p{Script=Han}+ ?(?=[A-Z]\P{Script=Han}+$)/u, '')
    .replace(/^(?:PT|CV|OOO|UAB|SIA|JSC|LLC) /, '')
    .split(' ')
  // Of Ningbo Yisheng Co., Ltd the second is the brand.
  const ownWords = words.slice(isPlaceInLetters(words[0] ?? '') ? 1 : 0)
  // Al Rafid Contracting, Van der Laan Roses
  const count =
    (/^(?:[A-Z][a-z]{0,2} )(?:[a-z]{1,3} )*(?=[A-Z])/.exec(ownWords.join(' '))?.[0] ?? '').split(' ').length || 1
  const [first, others] = [ownWords.slice(0, count).join(' '), ownWords.slice(count)]
  if (/^(?:[A-Z][a-z]{0,2} )?(?:[a-z]{1,3} )*\p{Lu}\p{Ll}{3,}$/u.test(first)) {
    const [second = ''] = others
    // Co., Ltd. and Co Ltd, but the sentence goes on behind Southbay Marine,
    const more = others.map((word) => {
      const isForm = /[.,]|^(?:Co|Ltd|Inc|Corp|Pte|Pty)$/.test(word)
      return `(?:${isForm ? ',?' : ''} ${escapeForPattern(word.replace(/[.,]+$/, ''))}${isForm ? '\\.?' : ''})?`
    })
    const pattern = new RegExp(`${first}${more.join('')}(?![A-Za-z])(?:公司)?`, 'y')
    // H&P for Harrow & Pike Ltd
    const [, one = '', two = ''] = /^([A-Z])\S* & ([A-Z])/.exec(name) ?? []
    return [
      { name, isBranch: false, place: '', brand: first, pattern },
      ...(two ? [describeForm(name, `${one}&${two}`)] : []),
      // Lark for Oceanic Lark Shipping Ltd, and Dijk for Van Dijk Flowers B.V.
      ...[second, first.split(' ').slice(1).at(-1) ?? ''].flatMap((word) =>
        /^\p{Lu}\p{Ll}{3,}$/u.test(word) && !TRADE_IN_ENGLISH.test(word) ? [describeForm(name, word)] : [],
      ),
    ]
  }
  // Halvorsen for HALVORSEN LYS AB. YONGKANG HEYUE TOOLS CO., LTD begins with its town.
  const capital = /^\p{Lu}{5,}$/u.test(first) ? first.charAt(0) + first.slice(1).toLowerCase() : ''
  if (capital && others.length > 0 && !TRADE_IN_ENGLISH.test(capital) && !/\p{Script=Han}|CO\b.*LTD/u.test(name))
    return [first, capital].map((form) => describeForm(name, form))
  const branch = BRANCH.exec(name)?.[0] ?? ''
  const whole = withoutMarks(name.slice(0, name.length - branch.length).replace(BRACKETS, ''))
  const ending = ENDING.exec(whole)?.[0] ?? ''
  // 北大荒集团黑龙江八五三农场 isn't 北大荒集团.
  const [core, group] = withoutGroup(whole.slice(0, whole.length - ending.length))
  const own = cutCore(core, name)
  // 江苏万腾集团昆山置业 has no other name than 昆山万腾置业.
  const isOfGroup = group !== '' && (own.brand === '' || isTrade(own.brand) || ANY_BRAND.has(own.brand))
  const { place, brand, trades } = isOfGroup
    ? cutCore(own.place + brandOf(`${group}集团`) + core.slice(own.place.length), name)
    : own
  // 楚鑫置业 is 楚鑫 too.
  const isCompany = /^$|公司$|^集团$/.test(ending)
  if (committeeOf(name) || isInstitution(name)) return abbreviate(name).map((form) => describeForm(name, form))
  // 交通银行股份有限公司
  if (brand.length < 2) {
    const bank = isCompany && core.endsWith('银行') && core.length > 2 ? [core] : []
    return [...bank, ...abbreviate(name)].map((form) => describeForm(name, form))
  }
  if (!ending && !isNoWord(brand)) return abbreviate(name).map((form) => describeForm(name, form))
  const isOwnBrand = place && !STATUTE_WORDS.has(brand) && !brand.startsWith('第')
  const ownPlace = place.replace(/[省市县区]$/, '$&?')
  const short = isCompany
    ? // The column of a bank statement may cut the end.
      `${name.includes('集团') ? '(?:集团)?' : ''}(?:公司|${name.includes('股份') ? '股份|' : ''}有限?公?(?=\\s|$))?`
    : // 云泽县人民 is no 云泽县人民医院: it has a court too. But 武汉协和 is nothing else than 武汉协和医院.
      `(?:${ending}|${/律师事务所$/.test(name) ? '律所|' : ''}${ending.slice(0, -2) || ending}${isOwnBrand ? `|(?<=${ownPlace}${escapeForPattern(brand)})` : ''})${isNoWord(brand) ? '?' : ''}`
  const inBrackets = [...name.matchAll(BRACKETS)].map(([, content]) => content).join('')
  const seat = isPlace(inBrackets) ? `(?:${inBrackets}(?=公司))?` : ''
  const describe = (brand: string, trades: string[]): Company => {
    const full =
      ending && isCompany ? `${escapeForPattern(brand + trades.join(''))}(?:集团)?(?:股份)?有限(?:责任)?公司|` : ''
    const rest = trades.map((trade, index) =>
      optional(trade, trades[index - 1] ?? brand.slice(2, 4), trades[index + 1], index > 0 ? brand : ''),
    )
    const pattern = `(?:${full}${startOf(brand)}${rest.join('')}${seat}${short})${branch && `(?:${escapeForPattern(branch)})?`}`
    return {
      name,
      isBranch: PART.test(name),
      place: place + inBrackets,
      brand,
      pattern: new RegExp(pattern, 'y'),
    }
  }
  const second = brand.length > 3 ? [brand.slice(-2)] : []
  const later = [...second, ...trades].flatMap((word, index) => {
    // 六公司 of 中宏建设集团第六工程有限公司
    if (/^第.$/.test(word)) return [describe(`${word.slice(1)}公司`, [])]
    // 轧花 is what 富民轧花厂 does.
    const isKind = !isCompany && index === second.length + trades.length - 1
    if (word.length !== 2 || isKind) return []
    const behind = trades.slice(index + 1 - second.length)
    // 牧歌食品 for 草原牧歌食品有限公司, but 牧歌 alone is a song, and 古树 any old tree.
    if (!isNoWord(word) || isDictionaryWord(word) || isTrade(word)) {
      // 五金建材 is what 保国五金建材商行 and many others sell.
      // 洗涤服务 tells what 净澜洗涤服务有限公司 does.
      const isActivity = isNoWord(brand) && ACTIVITY.test(behind[0] ?? '')
      // And 数字放映 what 光影汇数字放映设备有限公司 sells.
      const isTrade =
        ANY_BRAND.has(word) ||
        ((!isCompany || isActivity || (isNoWord(brand) && isOrdinaryWord(word))) && index >= second.length)
      const trade = isTrade ? undefined : (behind[0] ?? (name.includes('集团') ? '集团' : undefined))
      return trade ? [{ ...describe(word, behind), pattern: new RegExp(escapeForPattern(word + trade), 'y') }] : []
    }
    const company = describe(word, behind)
    // 云谷数据 for 重庆两江云谷数据服务有限公司
    const next = (index < second.length && behind[0]) || '公司'
    // 驼铃公司 and 禤记, but 铝材 alone is what it sells.
    return [
      hasTypicalGivenName(`某${word}`) || /[记氏]$/.test(word)
        ? company
        : { ...company, pattern: new RegExp(`${escapeForPattern(word)}(?:公司|${escapeForPattern(next)})`, 'y') },
    ]
  })
  // 网约车 tells what 速捷网约车 does.
  const last = brand.length > 4 && !isNoWord(brand.slice(0, 2)) ? [describe(brand.slice(-3), trades)] : []
  // 国网淮安供电公司, 联诚汽配 and 田金村经联社
  const usual = [
    ...(branch ? [brand + branch.replace(/分公司$/, '公司')] : []),
    ...(isCompany && !PART.test(name) ? [`${brand}总公司`] : []),
    // 国强建材 for 昆山开发区刘国强建材经营部, which is called after its owner
    ...(readPersonName(brand) === brand && brand.length === 3 && trades[0]
      ? [brand.slice(1) + trades[0] + (isCompany ? '' : ending), brand.slice(1) + trades[0]]
      : []),
    ...(/汽车(?:零部件|配件)/.test(name) ? [`${brand}汽配`] : []),
    ...(/城市(?:建设|发展)?.*投资/.test(name) ? [`${brand}城投`, '城投', '城投公司'] : []),
    ...(name.endsWith('经济联合社') ? [`${brand}经联社`] : []),
  ]
  return [
    describe(brand, trades),
    ...later,
    ...last,
    ...[...usual, ...abbreviate(name)].map((form) => describeForm(name, form)),
  ]
}

/**
 * What everybody calls the builders and the banks of the state, and schools and hospitals with a number: 中国建筑第八工程局 is 中建八局,
 * 中国工商银行…苏州分行 工行苏州分行 and 工行, and 南京市第一中学 南京一中.
 */
export const abbreviate = (name: string): string[] =>
  [
    shortenPlaced,
    shortenBuilder,
    shortenFactory,
    shortenBank,
    shortenInsurer,
    listCommitteeForms,
    shortenOffice,
    shortenProvince,
    shortenBranch,
  ].flatMap((shorten) => shorten(name))

const NUMBER = '[一二三四五六七八九十]+'

/** 人民商场 for 柳州市人民商场, which has no other brand */
function shortenPlaced(name: string): string[] {
  const rest = name.slice(findPlaceEnds(name)[0])
  return rest !== name && /^(?:人民|国营|工人|中心|时代|文化|城[东南西北]).+[场店厂站宫圃园]$/.test(rest) ? [rest] : []
}

function shortenBuilder(name: string): string[] {
  const [, trade = '', number = '', kind = ''] = new RegExp(`^中国(.)[^第]*第(${NUMBER})(.*)工程局`).exec(name) ?? []
  const [, bureau = ''] = new RegExp(`^中[铁建交电冶水](${NUMBER}局)`).exec(name) ?? []
  // 八局 for 中塬铁建第八工程局有限公司
  const [, rankOfBureau = ''] = new RegExp(`第(${NUMBER})工程局`).exec(name) ?? []
  // 宿迁一建, and 浙五建 or 省五建 for 浙江省第五建筑安装集团
  const [, town = '', rank = ''] = new RegExp(`^(.{2,4}?)[省市县区]?第(${NUMBER})(?:建筑|工程)`).exec(name) ?? []
  // 三公司 for 中铁十八局集团第三工程有限公司
  const [, part = ''] = new RegExp(`集团.*第(${NUMBER})[^第]*公司$`).exec(name) ?? []
  return [
    ...(part ? [`${part}公司`] : []),
    ...(number ? [`中${trade}${number}${kind}局`, `${number}局`] : []),
    ...(bureau.length > 2 ? [bureau] : []),
    ...(rankOfBureau ? [`${rankOfBureau}局`] : []),
    ...(town ? [town, town.charAt(0), '省', ''].map((before) => `${before}${rank}建`) : []),
    ...(town ? [`${rank}建公司`] : []),
  ]
}

/** 建材四厂 for 石家庄市第四建材厂, and 株齿二厂 for 株洲第二齿轮厂 */
function shortenFactory(name: string): string[] {
  const [, town = '', number = '', trade = ''] = new RegExp(`^(.*?)第(${NUMBER})(.{2,4}?)厂`).exec(name) ?? []
  return trade ? [`${trade}${number}厂`, `${town.charAt(0)}${trade.charAt(0)}${number}厂`] : []
}

function shortenBank(name: string): string[] {
  const [, bank = '', initial = '中', branch = ''] = BANK_BRANCH.exec(name) ?? []
  const rural = shortenRuralBank(name)
  if (!branch) return [...shortenWholeBank(name), ...rural]
  const initials = POLICY_BANKS.find(([whole]) => bank.endsWith(whole))?.[1] ?? `${initial}行`
  const ends = findPlaceEnds(branch).filter((end) => end < branch.length - 2)
  // 工行南海 for 工行南海支行
  const branches = [branch, ...ends.map((end) => branch.slice(end))].flatMap((end) => [
    end,
    end.replace(/[支分]行$/, ''),
  ])
  const banks = [initials, bank || '中国银行', bank.replace('农村商业银行', '农商行')]
  const seats = branches.map((end) => end.replace(/[支分]行$/, '')).filter((seat) => seat.length > 1)
  return [
    ...rural,
    // 庐阳建行 too
    ...seats.map((seat) => seat + initials),
    ...branches.flatMap((end) => (end ? banks.map((form) => form + end) : [])),
    bank || '中国银行',
    ...(/浦东发展/.test(bank) ? ['浦发银行', '浦发'] : []),
    ...(/邮政储蓄/.test(bank) ? ['邮政储蓄'] : []),
    // 邮储
    ...[initials.slice(0, 2)].filter(isAbbreviation),
    ...(initials.length > 2 || /[工农建交招中]行/.test(initials) ? [initials] : []),
  ]
}

/** 农行 for 中国农业银行股份有限公司 */
function shortenWholeBank(name: string): string[] {
  const [, bank = '', initial = '中'] = /^(?:中国)?((.)[^行]+银行|银行)(?:股份有限公司)?$/.exec(name) ?? []
  const initials = `${initial}行`
  return [...(bank.length > 2 ? [bank] : []), ...(bank && /[工农建交招中]行/.test(initials) ? [initials] : [])]
}

/** Whose initials would be another's. */
const POLICY_BANKS: readonly (readonly [whole: string, short: string])[] = [
  ['农业发展银行', '农发行'],
  ['开发银行', '国开行'],
  ['邮政储蓄银行', '邮储银行'],
]

/** 靖江农商行 */
function shortenRuralBank(name: string): string[] {
  const short = /^(.+?)农村商业银行(?:股份有限公司)?(?:.{2,8}[支分]行)?$/.exec(name)?.[1] ?? ''
  return findPlaceEnds(short)
    .map((end) => short.slice(end))
    .flatMap((seat) => (seat ? ['农商行', '农商银行', '农村商业银行'].map((end) => seat + end) : []))
}

function shortenInsurer(name: string): string[] {
  const [, ...forms] = INSURERS.find(([insurer]) => name.replace(/^中国/, '').startsWith(insurer)) ?? []
  // 保定市分公司 is 保定分公司 too, 镇江中心支公司 镇江中支, and 郑州金水支行 金水支行.
  const [, seat = '', level = ''] = /(?:公司|保险)([^公司]{2,6}?)市?(分|中心支|支)公司$/.exec(name) ?? []
  const offices = seat ? [`${seat}市${level}公司`, `${seat}${level}公司`, `${seat}公司`, `${seat}中支`, seat] : []
  return forms.flatMap((form) => [form, ...(seat ? [seat + form] : []), ...offices.map((end) => form + end)])
}

/** 霞浦农信社, 天山公安分局, and the 所 of a law firm */
function shortenOffice(name: string): string[] {
  const [, county = '', level = '', trade = ''] =
    /^(.{2,4}?)([省市县区]?)(农村信用(?:合作)?联?社|供销合作(?:联|总)?社)/.exec(name) ?? []
  const shops = trade.startsWith('供销') ? ['供销社', '供销联社'] : ['农信社', '信用社', '农信联社', '信用联社']
  const [, firm = ''] = /^(.{2,})律师事务所$/.exec(name.slice(findPlaceEnds(name)[0])) ?? []
  const [, quarter = ''] = /公安局(.{2,4}?)[区县]?分局$/.exec(name) ?? []
  const join = (before: string, ends: readonly string[]) => (before ? ends.map((end) => before + end) : [])
  return [
    ...join(county, shops),
    ...join(level && county + level, shops),
    ...join(quarter, ['公安分局', '区公安分局', '公安', '分局']),
    ...join(firm, ['所']),
  ]
}

/** 宁煤 for 国家能源集团宁夏煤业有限责任公司, and 陕煤化 for 陕西煤业化工集团 */
function shortenProvince(name: string): string[] {
  const [, province = '', trade = '', second = ''] = PROVINCE_AND_TRADE.exec(name) ?? []
  const form = (PROVINCE_INITIALS.get(province) ?? '') + trade
  const isClear = form.length === 2 && kindOfWord(form) === KIND.none && !isOrdinaryWord(form)
  return isClear ? [form, ...(second ? [form + second] : [])] : []
}

const PROVINCE_AND_TRADE = new RegExp(`(${[...PROVINCE_INITIALS.keys()].join('|')})省?([煤电钢铁石矿投交])业?(化)?`)

/** 沈阳联通, 中石化南宁分公司, 海航, 国网, and a Japanese firm without its legal form */
function shortenBranch(name: string): string[] {
  const [, short = ''] = STATE_FIRMS.find(([whole]) => whole.test(name)) ?? []
  const [, branch = ''] = /公司([^公司]{2,8}?)市?(?:石油)?分公司$/.exec(name) ?? []
  const seats = [branch, ...findPlaceEnds(branch).map((end) => branch.slice(end))].filter((seat) => seat.length > 1)
  const [, railway = ''] = /^中国铁路(.{2,4}?)局集团/.exec(name) ?? []
  const [, airline = ''] = /^(?:中国)?(.).?航空/.exec(name) ?? []
  const [, metro = ''] = /^(.{2,4}?)市?(?:地铁|轨道交通)集团/.exec(name) ?? []
  return [
    ...(short && !isOrdinaryWord(short) ? [short] : []),
    ...(short ? seats.map((seat) => seat + short) : []),
    ...(railway ? [`${railway.charAt(0)}铁`, `${railway}铁路局`, `${railway}局`] : []),
    ...(airline ? [`${airline}航`] : []),
    ...(metro ? [`${metro}地铁`, `${metro.charAt(0)}铁`] : []),
    ...(name.startsWith('国网') ? ['国网'] : []),
    ...(name.includes('株式会社') ? [name.replace(/^.{0,2}株式会社|株式会社$/, '')] : []),
  ]
}

const STATE_FIRMS: readonly (readonly [whole: RegExp, short: string])[] = [
  [/^中国移动/, '移动'],
  [/^中国(?:联通|联合网络通信)/, '联通'],
  [/^中国电信/, '电信'],
  [/^中国铁塔/, '铁塔'],
  [/^中国邮政/, '邮政'],
  [/^中国(?:石化|石油化工)/, '中石化'],
  [/^中国石油/, '中石油'],
  [/^中国海洋石油/, '中海油'],
]

/** What everybody calls them. */
const INSURERS: readonly (readonly [name: string, ...forms: string[]])[] = [
  ['人民财产保险', '人保', '人保财险', '人民保险', 'PICC'],
  ['人寿财产保险', '国寿财险', '人寿财险', '国寿', '中国人寿'],
  ['平安', '平安', '平安财险', '平安产险', '平安保险'],
  ['太平洋', '太保', '太平洋保险', '太平洋财险', '太平洋产险'],
  ['人寿', '国寿', '中国人寿'],
  ['出口信用保险', '信保', '中信保', '中国信保'],
]
const BANK_BRANCH = /^(?:中国)?((.)[^行]*银行|银行).*?([^司行]{2,8}[支分]行|信用卡中心)$/

function describeForm(name: string, form: string): Company {
  // 大观所有人 are all of 大观, and 上坪乡 isn't 上坪村.
  const isVillage = committeeOf(name) !== '' && !/[村区委会]$/.test(form)
  const notBehind = isVillage ? '(?![村乡镇]|社区|小区)' : form.endsWith('所') ? '(?![有以谓得需])' : ''
  return {
    name,
    isBranch: false,
    isUnmistakable: true,
    place: '',
    brand: form,
    pattern: new RegExp(escapeForPattern(form) + notBehind, 'y'),
  }
}

/** 千百针 for 千百针布艺, whose trade nobody has listed. */
function startOf(brand: string): string {
  const more = [...brand.slice(2)].reduceRight((rest, character) => `(?:${escapeForPattern(character)}${rest})?`, '')
  return escapeForPattern(brand.slice(0, 2)) + more
}

/** 货运代理 is 货代 too, 财产保险 is 财险, and 第六 is 六. But 闽江地产发函 tells what 闽江房地产开发 does. */
function optional(trade: string, last: string, following = '', brand = ''): string {
  if (/^第.$/.test(trade)) return `(?:第?${trade.slice(1)})?`
  // 在墨时代教写作 tells what one does at 墨时代教育.
  const [before, next] = [last, following].map((other) => other.length > 1 && edgesOf(other))
  const own = edgesOf(trade)
  // In 在宏舶修的 nothing is left of the 船舶 of 宏舶船舶修造.
  const whole = [last.length > 1 ? last : '', '地产', brand].filter(Boolean).map(escapeForPattern).join('|')
  const short = [next && `${own}(?=${next})`, before && `(?<=${before})(?<!${whole})${own}`].filter(Boolean)
  // 海阳里酒业 for 海阳里葡萄酒有限公司
  short.push(`${own}(?=业)`)
  // 瀚图设计费 is what 瀚图 charges, and 皖能电力工程部 the 工程部 of 皖能电力.
  if (trade === '房地产') short.push('地产')
  if (trade === '知识产权') short.push('知产')
  if (trade === '大数据') short.push('数据')
  // 纳微传感 for 纳微传感器
  if (trade.length === 3) short.push(escapeForPattern(trade.slice(0, 2)))
  // 渔叔菜馆 for 渔叔家常菜馆
  if (trade.length === 3) short.push(`${escapeForPattern(trade.slice(-1))}(?=[馆店厂坊铺])`)
  return `(?:(?:${[escapeForPattern(trade), ...short].join('|')})(?![费师部]|款(?!项)))?`
}

const edgesOf = (trade: string) => `[${trade.charAt(0)}${trade.slice(-1)}]`

/** The brand is the first word behind the place, with what is no word: 海纳百川 国际 货运 代理. */
function cutCore(core: string, name: string): { place: string; brand: string; trades: string[] } {
  // 海东 is a town, but 海东青 a bird.
  const [first = ''] = divideIntoWords(core)
  const isWord = ![KIND.none, KIND.place, KIND.organisation].includes(kindOfWord(first))
  // 友谊（洛阳） sits in 洛阳, though there is a county 友谊 too.
  const isBrandFirst = /^..[（(]/.test(name)
  const ends = isBrandFirst ? [0] : findSeats(core).filter((end) => end === 0 || end >= first.length || !isWord)
  const quarter = readQuarter(core, ends)
  for (const end of quarter ? [(ends[0] ?? 0) + quarter.length, ...ends] : ends) {
    const found = core
      .slice(end)
      .split(TRADE)
      .flatMap((part, index) => (index % 2 === 1 ? part : joinPairs(splitWords(part))))
      .reduce(joinLarge, [])
    const next = found.findIndex((word, index) => word.length > 1 && found.slice(0, index).join('').length > 1)
    const count = next < 0 ? found.length : next
    const brand = found.slice(0, count).join('')
    // 潮 光电 is the rest of 江海潮 光电.
    // And 源 建设 that of 黑龙江龙江源 建设.
    const isRest = found[0]?.length === 1 && brand.length > 2 && (found.length === 2 || ANY_BRAND.has(found[1] ?? ''))
    // 铜业 is what 江西瑞昌铜业 makes, but 杭州伟业 has no other brand, nor 河南永城建业房地产.
    // 华安 is what 华安财产保险 is called, though there is a county of that name.
    const isInsurance = core.includes('保险') && /^(?:财产|人寿|健康|养老|农业)$/.test(brand)
    // 安徽淮上新型墙材 is called by its district.
    const isNoBrand =
      isInsurance ||
      // 崂山矿泉水 too
      (end === 2 && isDistrict(core.slice(0, 2)) && count === found.length && isDictionaryWord(brand)) ||
      /^(?:新型|现代|生态|智能|数字)$/.test(brand) ||
      ANY_BRAND.has(brand) ||
      // 民生投资 （福建） is called by a county.
      (ends.length === 2 && end === 2 && CLEAR_TRADES.includes(brand)) ||
      (ends.length > 2 && ONLY_TRADE.test(brand))
    if (end === 0 || (brand.length > 1 && !isRest && !isNoBrand)) {
      const [trade = '', ...others] = found.slice(count).reduce(joinSingles, [])
      // 昆仑 新能源, and no 昆仑新 能源. But 云锐通 科技 and 锐芯通 电子.
      const whole = brand.slice(-1) + trade
      const isOne =
        brand.length > 2 &&
        trade !== '' &&
        ((isDictionaryWord(whole) && (isTrade(whole) || !ANY_BRAND.has(trade))) || MADE_OF.test(whole))
      // 竹海 锂 回收, where 竹海 is a township. But 椰林湾 is one word, and 晋源泰 one brand.
      const isTownship =
        brand.length > 2 &&
        !/[湾山湖河岛谷洲溪泰昌隆兴盛达祥瑞鑫通]$/.test(brand) &&
        readTownship(brand, core.slice(0, end)) === brand.slice(0, -1)
      // 天成 橡塑制品
      const isTwo = isOne && brand.length > 3 && /^[橡钢铝铜木竹纸]$/.test(brand.slice(-2, -1))
      const cut = brand.length - (isTwo ? 2 : isOne || isTownship ? 1 : 0)
      // 宏力大 包装材料, where the segmenter reads 大包, and 福瑞斯特 钢结构
      const [, longer = '', rest = ''] = BEFORE_TRADES.exec(core.slice(end)) ?? []
      if (cut > 1 && longer.length === cut + 1 && longer.startsWith(brand.slice(0, cut)))
        return { place: core.slice(0, end), brand: longer, trades: rest.split(TRADE).filter(Boolean) }
      return {
        place: core.slice(0, end),
        brand: ANY_BRAND.has(brand) ? '' : brand.slice(0, cut),
        trades: trade ? [brand.slice(cut) + trade, ...others] : [],
      }
    }
  }
  return { place: '', brand: '', trades: [] }
}

/** 吴江永宝 is called 永宝. Districts such as 和平 and 新华 are words, and brands. */
function findSeats(core: string): number[] {
  const ends = findPlaceEnds(core)
  const district = core.slice(0, 2)
  return ends.length === 1 && isDistrict(district) && !isOrdinaryWord(district) ? [2, 0] : ends
}

/** As much as these trades, which stand at the end of most names, leave of it. */
const CLEAR_TRADES = words(`
  新材料 包装材料 包装 材料 机械 设备 制造 医疗器械 医疗 器械 教育 咨询 信息 技术 科技 网络 文化 传媒 传播 商贸 贸易 物流 运输 仓储 建材 装饰 工程 建筑 劳务 食品 餐饮 酒店 管理 服务 医药 化工 电子 电气
  电器 家具 家居 服装 服饰 纺织品 纺织 印刷 塑料 塑胶 五金 制品 模具 钢结构 钢铁 钢材 水泥 混凝土 房地产 开发 置业 投资 人力资源 新能源 能源 环保 园林 绿化 汽车 销售 零部件 供应链 融资 租赁 农业 发展
  生物 精密 智能 物业 实业 玩具 陶瓷 轴承 保洁 家政
`)
const BEFORE_TRADES = new RegExp(`^(\\p{Script=Han}{2,4}?)((?:${CLEAR_TRADES.join('|')})+)$`, 'u')

/** 彭泰 钢结构, 茂源 竹制品 */
const MADE_OF = /^[钢铁铝铜木竹纸塑石布藤草皮](?:结构|制品|构件|加工|工艺)$/

/** In 深圳市福田区华强北讯凯通信商行 and 东莞市厚街鑫步鞋业 it is no brand either. But 东莞市大朗毛织 has no other. */
function readQuarter(core: string, ends: readonly number[]): string {
  const [end = 0] = ends
  if (end === 0) return ''
  const behind = core.slice(end)
  // 中大布匹市场丽新布行 is in the market.
  const market = /^\p{Script=Han}{2,8}?(?:市场|商城|批发城|[产工]业园)(?=\p{Script=Han}{2})/u.exec(behind)?.[0]
  if (market) return market
  const township = readTownship(behind, core.slice(0, end))
  const [whole = ''] = divideIntoWords(behind)
  if (township && whole.length <= township.length && !/^[街镇乡村路]/.test(behind.slice(township.length))) {
    // 竹海锂回收 and 巴川玻璃制品 have no other brand.
    const rest = divideIntoWords(behind.slice(township.length))
    const [first = '', second = ''] = rest
    if (isDictionaryWord(first) && (MADE.test(second) || MADE.test(first.slice(2)))) return ''
    const trade = rest.findIndex((word) => isTrade(word) || ANY_BRAND.has(word))
    return rest.slice(0, trade < 0 ? rest.length : trade).join('').length > 1 ? township : ''
  }
  const quarter = /^\p{Script=Han}{2,3}?[路街巷]/u.exec(behind)?.[0] ?? divideIntoWords(behind)[0] ?? ''
  // 海利冰鲜档 is called 海利, though that is a place too.
  const [next = ''] = divideIntoWords(behind.slice(quarter.length))
  const isStreet = /..[路街巷]$/.test(quarter)
  const isQuarter =
    (ends.length > 2 || isStreet) &&
    quarter.length > 1 &&
    !isTrade(next) &&
    !((next.length > 1 || !isStreet) && isDictionaryWord(next)) &&
    behind.length - quarter.length > 1 &&
    (kindOfWord(quarter) === KIND.place || isStreet)
  return isQuarter ? quarter : ''
}

const MADE = /^(?:制品|加工|制造|用品|回收|批发|零售)$/

/** 门 窗 behind a brand is one word, and so is 灯 具. But in 鸿 运 布 none may be left alone. */
function joinPairs(words: readonly string[]): readonly string[] {
  const join = (isWord: (pair: string) => boolean) => {
    const found: string[] = []
    for (const word of words) {
      const [last = '', before = found.slice(0, -1).join('')] = [found.at(-1)]
      const isPair = last.length === 1 && word.length === 1 && before.length > 1 && isWord(last + word)
      found.push(isPair ? (found.pop() ?? '') + word : word)
    }
    return found
  }
  const joined = join(isDictionaryWord)
  return joined.at(-1)?.length === 1 ? join(isOrdinaryWord) : joined
}

/** 大药房 and 大酒店 are trades, and 益丰 is a brand. */
function joinLarge(found: string[], word: string): string[] {
  const isTwo = found.at(-1) === '大' && found.join('').length > 2 && SHOP.test(word)
  return isTwo ? [...found.slice(0, -1), `大${word}`] : [...found, word]
}

/** 铸 业 is one trade. */
function joinSingles(trades: string[], word: string): string[] {
  const last = trades.at(-1)
  return word.length === 1 && last ? [...trades.slice(0, -1), last + word] : [...trades, word]
}

const OTHER_TRADE = '\\p{Script=Han}[业务材具件机衣纺饰浴妆饮旅创贸防链缆胶]'
const ONLY_TRADE = new RegExp(`^(?![伟建兴宏鸿恒创立广盛振敬乐]业)${OTHER_TRADE}$`, 'u')
/** 物业, and the 鞋业 or 鞋材 at the end of a name. */
const TRADE = new RegExp(
  // 林正通 信息技术
  `(${[...ANY_BRAND]
    .filter((word) => word.length > 1)
    .join('|')
    .replace('通信', '通信(?!息)')}|(?<=..)${OTHER_TRADE}$)`,
  'u',
)
