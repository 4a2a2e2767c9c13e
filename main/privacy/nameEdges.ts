// Where a name begins and ends. The reader takes along what often stands beside one: 费薇今天, 安泊物业客服部, 翻译-Lily.

import { isFamiliar, isTitle, readAddress, withoutTitles } from './addresses'
import { isSentenceWord } from './companyNames'
import { withSurnameInLetters } from './latinNames'
import { isForeignName, isMinorityName, isTransliterated, readLastSounds, startsMinorityName } from './minorityNames'
import { EVERYDAY_SURNAMES, isGivenCharacter, SELDOM_ALONE } from './nameCharacters'
import type { Reading, ReadName } from './nameReader'
import { COMPOUND_SURNAMES, NOT_IN_NAME, NOT_IN_ORG_NAME, SHOP, SURNAMES } from './partyWords'
import {
  ALWAYS_APART,
  hasClearEdges,
  hasTypicalGivenName,
  isOrdinaryWord,
  readPersonName,
  splitWords,
  startsWord,
} from './personShape'
import { CITIES, findPlaceEnds, isPlace, isTown, placeLength } from './places'
import { divideIntoWords, isBetweenWords, isDictionaryWord, KIND, kindOfWord } from './textWords'
import { isTrade } from './trades'
import { findEach, findFirst, replaceWords } from './wordSearch'

export function cutNames(read: readonly ReadName[], text: string, weigh: Reading['weigh']): ReadName[] {
  const halfKnown = findHalfKnown(text)
  const found = [
    ...withLastCharacters(
      read.filter(({ word }) => !halfKnown.some((name) => name.word === word)),
      text,
      weigh,
    ),
    ...halfKnown,
  ]
  const persons = found.flatMap(({ kind, word }) => (kind === 'person' ? word : []))
  // Where 巴合提 is somebody, 巴合提到 tells of no 巴合.
  const isBeginning = ({ kind, word }: ReadName) =>
    kind === 'person' &&
    word.length === 2 &&
    persons.some(
      (name) =>
        name.length === 3 &&
        name.startsWith(word) &&
        // 多多爸
        !/[爸妈爷奶哥姐叔姨嫂]$/.test(name) &&
        Array.from(findEach(text, word)).every((start) => text.startsWith(name, start)),
    )
  // 葛和阮的离婚登记, where 葛长松 and 阮玉梅 are named
  const areTwo = (name: string) => {
    const [, ...surnames] = /^(.)[和与跟](.)$/.exec(name) ?? []
    return (
      surnames.length > 0 && surnames.every((one) => persons.some((other) => other !== name && other.startsWith(one)))
    )
  }
  // The reader may doubt 更尕文毛 elsewhere, or see 文毛 alone there.
  const foreign = found.filter(isClearlyForeign).map((name) => ({ ...name, least: name.most }))
  const rest = replaceWords(
    text,
    foreign.map(({ word }) => word),
    () => ' ',
  )
  const isPart = ({ word }: ReadName) => foreign.some((whole) => whole.word.includes(word)) && findFirst(rest, word) < 0
  return [
    ...foreign,
    ...found
      .filter((name) => !isPart(name) && !isBeginning(name) && !HALF_FIRM.test(name.word) && !areTwo(name.word))
      .flatMap((name) => (isSureFirm(name) ? name : cutAround(name, text))),
  ]
}

/** 好邻居 is whole as it is read. But 瑞丰巷里有家诊所 tells of any, and 彰冠镇阿牛修理厂 where it is. */
const isSureFirm = ({ kind, word, most }: ReadName) =>
  kind === 'company' && most > 0.97 && !/有家|[镇乡村]../.test(word)

/**
 * 侯在友 where the reader sees 侯在, and 惠志民 for 惠志: it is surer that there is a name than where the name ends. In marked papers nine of
 * ten such characters belong to the name if others have them in theirs, and half of the rest.
 */
function withLastCharacters(read: readonly ReadName[], text: string, weigh: Reading['weigh']): ReadName[] {
  // With the two characters behind it.
  const runs = new Map(
    read.flatMap(({ kind, word }): [string, string][] => {
      const mayGoOn =
        kind === 'person' &&
        word.length === 2 &&
        SURNAMES.has(word.charAt(0)) &&
        !isDictionaryWord(word) &&
        !readAddress(word)
      const behind = mayGoOn ? textBehind(word, text).slice(0, 2) : ''
      const isWhole = () =>
        Array.from(findEach(text, word)).every((start) => text.charAt(start + 2) === behind.charAt(0))
      return couldBeLast(behind) && isWhole() ? [[word, word + behind]] : []
    }),
  )
  const weights = weigh([...runs.values()].flatMap((run) => [2, 3, 4].map((length) => run.slice(0, length))))
  return read.map((name) => {
    const run = runs.get(name.word) ?? ''
    const sumOf = (length: number) => length * (weights.get(run.slice(0, length)) ?? 0)
    const [last, next] = [sumOf(3) - sumOf(2), run.length > 3 ? sumOf(4) - sumOf(3) : 0]
    // 代收 is a word in 汤丽代收.
    const isTypical = isGivenCharacter(run.charAt(2)) && !isDictionaryWord(run.slice(2))
    // In 穆航先生 the next is as likely.
    const isLast = last > (isTypical ? 0.15 : 0.28) && next < last / 3
    return run && isLast ? { ...name, word: run.slice(0, 3) } : name
  })
}

/** But 蒋俊系夫妻, 罗红汇了款, and 郭炳八几年就走了. */
const couldBeLast = (behind: string) =>
  /^(?!.[了过着的]|[一二三四五六七八九][几〇零一二三四五六七八九])\p{Script=Han}/u.test(behind) &&
  !NOT_IN_NAME.has(behind.charAt(0)) &&
  !ALWAYS_APART.has(behind.charAt(0))

/** 郗什么阳: whoever tells so much of a name means somebody. But 付什么利息 asks for interest, and 安什么心 for an intention. */
const findHalfKnown = (text: string): ReadName[] =>
  Array.from(text.matchAll(HALF_KNOWN)).flatMap(({ index, 0: word }) => {
    const last = word.slice(-1)
    const next = text.charAt(index + word.length)
    const isName =
      SURNAMES.has(word.charAt(0)) &&
      isGivenCharacter(last) &&
      !SELDOM_ALONE.has(last) &&
      hasClearEdges(text, index, index + word.length) &&
      // 拿了张什么竞业的纸
      !(next && isOrdinaryWord(last + next))
    return isName ? { kind: 'person', word, most: 1, least: 1 } : []
  })
const HALF_KNOWN = /\p{Script=Han}(?:什么|啥)\p{Script=Han}/gu

/** 沙玛建华 and 海来日火 are no 沙玛建 and 海来日. */
const isClearlyForeign = ({ kind, word, most }: ReadName) =>
  kind === 'person' &&
  most > CLEAR &&
  isForeignName(word) &&
  withoutTitles(word) === word &&
  !TO_WHOM.test(word) &&
  !/[叔婶伯姨舅哥姐嫂]$/.test(word)

/** From here on hardly any word that the reader takes for a long name ends with the sentence's next character. */
const CLEAR = 0.85

const cutAround = (found: ReadName, text: string): ReadName[] =>
  cutName({ ...found, word: withoutHalfTitle(withoutHalfWord(found, text), text) }, text).map((name) =>
    name.kind === 'person'
      ? {
          ...name,
          word: withoutWordBefore(withoutCompanyBefore(withWholeSurname(name.word, text), text), text),
        }
      : name,
  )

/** 深圳）印刷有限公司: the rules find the whole. */
const HALF_FIRM = /^[^（(]+[）)].*公司$/

/** 成兵 of 小舅子成兵, nothing of 育肥牛, and the whole of 揭阳坤记塑料厂. */
export function withoutHalfWord({ kind, word }: Pick<ReadName, 'kind' | 'word'>, text: string): string {
  if (kind === 'company' && LEGAL_FORM.test(word)) {
    const start = findFirst(text, word)
    const cut = text.slice(start - 1, start + 1)
    const isCut = start > 0 && (isDictionaryWord(cut) || isOrdinaryWord(cut)) && !isBetweenWords(text, start, start)
    // 正（南京）模具有限公司 of 方正（南京）模具有限公司, and 运双喜运输有限公司 of 押运双喜运输有限公司
    if (isCut && /^.[（(]/.test(word)) return text.charAt(start - 1) + word
    if (findPlaceEnds(word)[0]) return word
    if (isCut && hasBrand(word.slice(1).replace(LEGAL_FORM, ''))) return word.slice(1)
  }
  const start = kind === 'address' || /^\p{Script=Han}+$/u.test(word) ? findFirst(text, word) : 0
  // 赶上野株式会社的单
  if (/^.(?:株式|有限)会社/.test(word) && start > 0) return text.charAt(start - 1) + word
  // 范家屯镇铁锅炖饭店
  const isPlaces = /^[镇乡](?=...)/.test(word) && /\p{Script=Han}/u.test(text.charAt(start - 1))
  if (kind === 'company' && isPlaces && !isTown(word.slice(0, 2)) && !isDictionaryWord(word.slice(0, 2)))
    return word.slice(1)
  if (start < 1 || startsWord(text, start)) return word
  if (kind === 'company' || kind === 'address') {
    const cut = text.slice(start - 1, start + 1)
    // 大沥镇岭南路89号, but no 西安泽园 of 于定西安泽园
    if ((isTown(cut) && !isTown(text.slice(start - 2, start))) || /^.[镇乡]/.test(word))
      return text.charAt(start - 1) + word
    // 心负一层17号铺 of 购物中心负一层17号铺, and 言润肌坊 of 代言润肌坊面膜. But 从中恒药店 is no 恒药店.
    const isCut = isDictionaryWord(cut) && (kind === 'address' || (word.length > 3 && !isDictionaryWord(word.slice(2))))
    return isCut ? word.slice(1) : word
  }
  // 江春晓 of 曲江春晓文化, but neither 孙丽 of 护士长孙丽 nor 孙丽 of 长孙丽
  const cut = text.slice(start - 1, start + 1)
  if (kindOfWord(cut) === KIND.place && !COMPOUND_SURNAMES.has(cut) && !followsWord(text, start)) return word.slice(1)
  // 换成药凤英, where one dictionary has 成药 and the other 换成
  const isName =
    kind !== 'person' ||
    SURNAMES.has(word.charAt(0)) ||
    startsMinorityName(word) ||
    readAddress(word) ||
    (word.length === 3 && hasTypicalGivenName(word) && isBetweenWords(text, start, start))
  return !isName && startsWord(text, start + 1) ? word.slice(1) : word
}

/** As the 孙 of 护士长孙丽 does. */
const followsWord = (text: string, start: number) =>
  [2, 3].some((length) => start >= length && isDictionaryWord(text.slice(start - length, start)))

/** 勃兰特 of 勃兰特先 生, 何调解员 for 何调解 员, and 罗主值 for 罗主 */
function withoutHalfTitle(word: string, text: string): string {
  // A table has thousands of numbers.
  if (!/\p{Script=Han}$/u.test(word)) return word
  const end = findFirst(text, word) + word.length
  for (const taken of [1, 2]) {
    for (const more of [1, 2]) {
      const behind = text.slice(end, end + more)
      const title = word.slice(-taken) + behind
      // But 史方军户籍 tells of 史方军.
      const isCalledSo =
        word.length === taken + 1 && /^.老?.$/.test(word) && readAddress(word + behind)?.after === title
      if (behind.length < more || !(isTitle(title) || isCalledSo)) continue
      // 曹敏副局 of 曹敏副局长
      return word.length > taken + 1 ? word.slice(0, -taken).replace(/(?<=..)副$/, '') : word + behind
    }
  }
  return word
}

/** 向李强支付 and 向扎拉嘎其其格借款. 向文静 is somebody, and 应卫平 rather than 卫平. */
const TO_WHOM = /^[向由与从对给被](?=(\p{Script=Han}{2,3}|\p{Script=Han}{4}[\p{Script=Han}·•]*)$)/u
const isForeign = (name: string) => name.includes('·') || (isForeignName(name) && withoutTitles(name) === name)
const isWholeName = (name: string) =>
  SURNAMES.has(name.charAt(0)) && !EVERYDAY_SURNAMES.has(name.charAt(0)) && readPersonName(name) === name

/** 热合曼经理 is 热合曼, 张三丰诉李四 are two, 被告方芳 is 方芳, and 解聘恒泰物业 is 恒泰物业. */
function cutName(name: ReadName, text: string): ReadName[] {
  if (name.kind === 'company') {
    return splitCompanies(withTrade(withWholeWord(name.word, text, true), text), text).map((word) => ({
      ...name,
      word: cutCompany(withoutTownship(withoutFee(word, text), text)),
    }))
  }
  // 户籍地义乌市佛堂镇
  if (name.kind === 'address')
    return [{ ...name, word: withWholeWord(name.word.replace(/^[地址住在于为就](?=\p{Script=Han}{2})/u, ''), text) }]
  if (name.kind !== 'person') return [name]
  // 他哥哥向东明
  const isCalled = /[哥弟姐妹父母爸妈子女妻夫叫]/.test(text.charAt(findFirst(text, name.word) - 1))
  // 6-801 远航, 3栋老郭, 1303大熊
  const parts = name.word
    .replace(/^\d+(?:(?:-\d+)+ |[栋幢号]楼?|(?=\p{Script=Han}{2,3}$))/u, '')
    .replace(LAST_CHARACTER, (last) => (beginsSentence(last, textBehind(name.word, text)) ? '' : last))
    .replace(/^连(?=..$)/, (before) => (isEven(name.word, text) ? '' : before))
    .replace(TO_WHOM, (before, name) => (isForeign(name) || (isWholeName(name) && !isCalled) ? '' : before))
    .replace(ENGLISH_TITLE, '')
    .split(BETWEEN_NAMES)
    .flatMap(splitNames)
  // 翻译-Lily
  const named = parts.flatMap((part) => withSurnameInLetters(part, text)).filter((part) => !isOrdinaryWord(part))
  return (named.length > 0 ? named : parts).map((word) => ({
    ...name,
    word: withLastSounds(withoutWordBehind(withoutTitles(word), name.most), text),
  }))
}

function withLastSounds(name: string, text: string): string {
  const sounds = /\p{Script=Han}[·•]\p{Script=Han}/u.test(name) ? readLastSounds(textBehind(name, text)) : ''
  return isOrdinaryWord(sounds.slice(0, 2)) ? name : name + sounds
}

const LAST_CHARACTER = /(?<=^\p{Script=Han}{2,3})[男女生成总]$/u

/** 宋芳男，45岁, 卢旭生于1980年5月， 马超成了老赖, and 汪红总说下周付款. But 王春生于2020年入职 tells of 王春生. */
function beginsSentence(last: string, behind: string): boolean {
  if (/[男女]/.test(last)) return /^[，, ]?(?:\d{1,3}岁|\p{Script=Han}{1,3}族|(?:19|20)\d\d[年.-])/u.test(behind)
  if (last === '生') return /^于(?:19|20)\d\d年(?:\d+月)?(?:\d+日)?[，。、；,）)]/.test(behind)
  return last === '成' ? behind.startsWith('了') : /^[说是不在要想让把拖欠]/.test(behind)
}

const textBehind = (word: string, text: string) => {
  const end = findFirst(text, word) + word.length
  return text.slice(end, end + 16)
}

/** 连浩浩都认不出 tells of 浩浩. */
const isEven = (word: string, text: string) =>
  Array.from(findEach(text, word)).every((start) => /[都也]/.test(text.charAt(start + word.length)))

/** C区218号摊 in C区218号摊位, and 指尖花美 in 指尖花美甲店 */
function withWholeWord(name: string, text: string, isFirm = false): string {
  // 鉴定所说 tells what a 鉴定所 says.
  if (/[所行院]$/.test(name)) return name
  const start = findFirst(text, name)
  let length = 0
  for (const word of divideIntoWords(text.slice(start, start + name.length + 4))) {
    const end = length + word.length
    if (isFirm && end > name.length && isToldOfFirm(word, text.slice(start, start + end + 5), length))
      return name.slice(0, length)
    length = end
    if (length >= name.length) break
  }
  const longer = text.slice(start, start + length)
  // 慈康体检查出来了, where 慈康体检 stands alone too
  const isAlone = () => Array.from(findEach(text, name)).some((place) => !text.startsWith(longer, place))
  return start < 0 || (longer !== name && isAlone()) ? name : longer
}

/** 抚顺石化机修来料加工 tells what is made for 抚顺石化机修. But 安泽心血管病医院 is a hospital, and 连云港海州湾 alone a bay. */
function isToldOfFirm(word: string, text: string, start: number): boolean {
  const isThing = word.length > 2 && kindOfWord(word) === KIND.common && !isTrade(word)
  const hasName = () => kindOfWord(divideIntoWords(text.slice(0, start)).at(-1) ?? '') !== KIND.place
  return isThing && start > 2 && hasName() && !FIRM_GOES_ON.test(text.slice(start + word.length))
}

const FIRM_GOES_ON = /^\p{Script=Han}{0,3}(?:[院校所厂店]|公司)/u

/** 睿瞳医疗 and 海天阁酒楼, but 睿瞳设计费 is what 睿瞳 asks */
function withTrade(company: string, text: string): string {
  const end = findFirst(text, company) + company.length
  const trade = text.slice(end, end + 2)
  const isTrade =
    /^\p{Script=Han}{2,3}$/u.test(company) &&
    (TRADE.test(trade) || (company.length === 3 && SHOP.test(trade))) &&
    !/[费款师部了过着]/.test(text.charAt(end + 2))
  return isTrade ? company + trade : company
}

/** None is what somebody does, as 运输 and 装修 are. */
const TRADE = /^(?:科技|贸易|商贸|医疗|医药|物流|传媒|置业|实业|生物|餐饮|食品|化工|机械|电子|家居|建材|服饰)$/

/** 李娜陈静王小虎 are three. A shorter run may be one foreign name. */
function splitNames(word: string): string[] {
  if (!/^\p{Script=Han}{5,12}$/u.test(word) || isTransliterated(word) || isMinorityName(word)) return [word]
  const read = (rest: string): string[] | undefined => {
    if (!rest) return []
    for (const length of [3, 2]) {
      const name = rest.slice(0, length)
      const isName =
        name.length === length && SURNAMES.has(name.charAt(0)) && hasTypicalGivenName(name) && !isOrdinaryWord(name)
      const others = isName ? read(rest.slice(length)) : undefined
      if (others) return [name, ...others]
    }
    return undefined
  }
  return read(word) ?? [word]
}

/** 张三诉李四, and 孙长河才是老孙 */
const BETWEEN_NAMES =
  /诉|(?<=^.生)(?=.太$)|(?<=^\p{Script=Han}{2,3})[才就也]?是(?=\p{Script=Han}{2,3}$)|(?<=^\p{Script=Han}{2,3})[向给由与和跟](?=\p{Script=Han}{2,3}$)|(?<=[a-z])[和与](?=[A-Z])|(?<=\p{L})[-—–](?=\p{Script=Han})|(?<=\p{Script=Han})[-—–](?=[A-Z])/u
const ENGLISH_TITLE =
  /^(?:(?:Mr|Ms|Mrs|Miss|Dr|Prof)\.? (?=[A-Z]\S* )|(?:HR|QC|PM|CEO|CFO|CTO) ?(?=\p{Script=Han}|[A-Z][a-z]))/u

/** 起诉和平电器, 天津的津茗汇, 阿骁表哥的番禺茗佳源茶行, 车是乌什县顺达砂石料场的, 叫什么湘锐机械 */
const WORD_BEFORE = new RegExp(
  `^(?:${NOT_IN_ORG_NAME.join('|')}|时候|县城|城里|镇上|街上|市里|.{2,3}的|.{4,6}的(?=.{4})|[是因由为归](?=.{2,6}[省市区县镇])|什么|啥子?|么子)(?=..)`,
)

/** 费薇今天, AAA飞哥轮胎, 宸宸未 */
function withoutWordBehind(written: string, likelihood: number): string {
  // 莉莉安 is 莉莉, and so may be 田雅莉. 文文斌 and 方方圆 have a surname.
  const hasSurname =
    SURNAMES.has(written.charAt(0)) && (hasTypicalGivenName(written) || isDictionaryWord(written.slice(1)))
  if (!startsMinorityName(written) && !hasSurname && /^(.)\1.$/.test(written)) return written.slice(0, 2)
  // 海阔天空 and 狄大膘子. But 和德厚叔 may be 德厚, and 老王有理 tells of 老王.
  if (likelihood > SURE_TO_END && !isFamiliar(written.slice(-1)) && !/^[老小]/.test(written)) return written
  // 古丽娜尔, 乌力吉木仁
  if (written.length > 3 && isTransliterated(written)) return written
  const word = written.replace(/^[A-Z]+(?=\p{Script=Han}{4})/u, '')
  if (!/^\p{Script=Han}{4,6}$/u.test(word) || isMinorityName(word)) return written
  // 徐副镇长, 瞿仲裁员
  if (readAddress(word)?.isSurname) return written
  const nickname = [3, 2].map((length) => word.slice(0, length)).find(readAddress)
  const name = nickname ?? readPersonName(word) ?? word
  // 江边老饕
  if (kindOfWord(name) === KIND.somewhere) return written
  const rest = word.slice(name.length)
  const isSaid = splitWords(rest).every((part) => part.length > 1)
  // 叶枫进国企
  const isLong =
    word.length > 4 &&
    !nickname &&
    !startsMinorityName(word) &&
    SURNAMES.has(name.charAt(0)) &&
    hasTypicalGivenName(name)
  // 招炳坤愿出庭: only who has the surnames of both parents has four characters.
  const isOneMore = rest.length === 1 && name.length === 3 && hasTypicalGivenName(name) && !SURNAMES.has(name.charAt(1))
  return isOneMore || (rest.length > 1 && (isSaid || isLong)) ? name : written
}

/** Of what is as sure, hardly any name ends before the reader does. */
const SURE_TO_END = 0.95

/** 安泊物业客服部 and 安泊物业（顾问 are 安泊物业, and 典藏部 alone nobody. A 经营部 is a firm of its own. */
export function cutCompany(name: string): string {
  return (
    withoutActBefore(name)
      .replace(WORD_BEFORE, '')
      .replace(SENTENCE_BEFORE, '')
      .replace(PLACE_BEFORE, '')
      .replace(/[（(][^（()）]*$|(?<=..)[和与及跟]$/, '')
      .replace(BEHIND_FIRM, '')
      // 在同济骨科医院行保守治疗
      .replace(/(?<=医院|卫生院|诊所)行$/, '')
      // 登记在冉三哥涮羊肉店名下
      .replace(/(?<=..[店厂行馆社])名$/, '')
      .replace(STAFF, '')
      .replace(DEPARTMENT, '')
  )
}

/** XX有限公司 in a draft, 某科技有限公司 in a judgment, any 兄弟公司, and 南通家纺 that gets dearer: only goods have a price. */
export function isAnyFirm(name: string, text: string): boolean {
  if (/^[XxＸ×]{2}|某|^(?:[A-Z]|[甲乙丙丁戊])(?:有限|科技|建设|贸易)|^.(?:公司|集团|合作社)$/.test(name)) return true
  const around = Array.from(findEach(text, name), (start) => {
    const end = start + name.length
    return { before: text.slice(Math.max(0, start - 2), start), behind: text.slice(end, end + 4) }
  })
  const kind = name.replace(/有限(?:责任)?公司$/, '')
  // ____科技有限公司, and the end of 支付宝（中国）网络技术有限公司
  if (kind !== name)
    return divideIntoWords(kind).every(isTrade) && around.every(({ before }) => /[*_＿】\]）)]$/.test(before))
  const isPlaced = placeLength(name) > 0
  return (
    (isPlaced || ANY_RELATED.test(name)) &&
    around.length > 0 &&
    (!isPlaced || around.every(({ behind }) => PRICE.test(behind)))
  )
}

/** Of a group, and who guards a house. */
const ANY_RELATED = /^(?:兄弟|姐妹|安保)公司$/

const PRICE = /^的?(?:价格|行情|批发(?!部)|生意)/

/**
 * 韩雪检测品尚农业发展有限公司 tells what 韩雪 does, and 付清六合（温州）医疗器械有限公司 what anybody does: there the name has a brand
 * behind the verb. 金盾检测技术有限公司 has none.
 */
function withoutActBefore(name: string): string {
  const core = name.replace(LEGAL_FORM, '')
  if (core === name || findPlaceEnds(core)[0]) return name
  const read = readPersonName(core) ?? ''
  const person = hasTypicalGivenName(read) ? read : ''
  const cut = (start: number) => withoutActBefore(name.slice(start))
  const isWord = (word: string) => isDictionaryWord(word) || isOrdinaryWord(word)
  // 何军审计长沙新时代融资担保有限公司 tells of no 审计长.
  const behindAct = person.length + 2
  if (person && isWord(core.slice(person.length, behindAct)) && hasBrand(core.slice(behindAct))) return cut(behindAct)
  let start = 0
  let isSentence = false
  for (const word of divideIntoWords(core)) {
    if (!isWord(word) || (word.length === 1 && !isSentenceWord(word))) break
    start += word.length
    // 参观 is no verb to the dictionary, and one in 据说参观长江文化传媒有限公司. But 联想移动通信 begins a name.
    const isVerb = (kindOfWord(word) === KIND.verb && isTrade(word)) || !isDictionaryWord(word) || isSentence
    if (isVerb && word.length === 2 && hasBrand(core.slice(start))) return cut(start)
    isSentence ||= isSentenceWord(word)
  }
  return name
}

const LEGAL_FORM = /(?:集团)?(?:股份)?有限(?:责任)?公司$/

/** 宏达（福州）物流 and 苏州九鼎塑胶, but neither 设备制造 nor 钢结构（南昌）. */
function hasBrand(core: string): boolean {
  const [, brand] = /^([^（(]{0,4})[（(].*[^）)]$/.exec(core) ?? []
  if (brand !== undefined) return brand.length > 1 && !divideIntoWords(brand).every(isTrade)
  const words = divideIntoWords(core.slice(findPlaceEnds(core)[0]).replace(/[（(].*$/, ''))
  const trade = words.findIndex(isTrade)
  return trade > 0 && words.slice(0, trade).join('').length > 1
}

/** 鑫旺冻品批发部购进腊肠 */
const BEHIND_FIRM = /(?<=..(?:批发部|经营部|服务部|门市部|商行|合作社|超市|事务所|工作室))(?![分第（(-]|有限)..+$/

/** 金鼎员工 work for 金鼎. */
const STAFF = /(?<=..)(?:员工|职工|工人|法务|出纳|司机|采购|客服|前台|仓管|业务员)$/

/** 董伟并非辽兴公司, 鼓浪屿开了琴韵民宿, 永昌经营五金作坊, 瑞丽帮翡翠缘商行, 老王说合作社, 瑞丰巷里有家诊所, 丽水那个博雅礼品公司 */
const SENTENCE_BEFORE =
  /^.{2,4}[那这]个(?=....)|^.{1,4}[里边头上下口旁]有一?[家间](?=..)|^.{0,8}(?:并非|不是|属于)(?=...)|^.{3,}(?:了|入股)(?=...)|^.{0,6}[镇村县]开(?!发)(?=...)|^.{2,3}(?:经营(?!部)|开办|承包)(?=...)|^.{2,3}帮(?=.{3})|^.{1,6}(?<![小传学])说(?=..)/

/** 现在德州德州恒力制冷设备有限公司 tells where somebody is, and 物业昆明翠滇物业服务有限公司 what it does. */
const PLACE_BEFORE = new RegExp(`^(?:(${CITIES.join('|')})(?=\\1)|物业(?=(?:${CITIES.join('|')}).+有限公司$))`)

/** But 康贝牙科 is a firm. */
const DEPARTMENT =
  /(?:(?!经营|经销|咨询|门诊|俱乐|货运|服务|门市|维修|修理|加工|销售|批发|装饰|营业|供应|洗涤|印刷|.[牙眼骨儿内外产妇])(?:人力资源|\p{Script=Han}{2})[部科])$/u

/** 捷诚快撑不住了, 铭远去函, 九鼎会破产. Who is called by a word, too, would stay. */
function isBeforeVerb(word: string, text: string): boolean {
  const end = findFirst(text, word) + word.length
  const behind = text.slice(end, end + 2)
  const next = kindOfWord(behind)
  const isVerb = word.endsWith('会') ? next === KIND.verb : /^\p{Script=Han}/u.test(behind) && next !== KIND.common
  return isVerb && kindOfWord(word.slice(0, 2)) === KIND.none
}

/** 停在彰冠镇阿牛修理厂 tells where it stands. What is registered has its town in its name. */
function withoutTownship(word: string, text: string): string {
  const [township = ''] = /^\p{Script=Han}{2,3}(?:镇|[东西南北中]路)(?=\p{Script=Han}{4})/u.exec(word) ?? []
  const isWhere = township !== '' && /[在于到去从往\n：]$/.test(text.slice(0, findFirst(text, word)).slice(-1))
  const rest = word.slice(township.length)
  // 胖哥烧烤 alone would seem to be 胖哥.
  const isClear = /[厂店馆行]$/.test(word) || !readAddress(rest.slice(0, 2))?.after
  return isWhere && isClear && !/(?:公司|合作社)$/.test(word) ? rest : word
}

function withoutFee(word: string, text: string): string {
  if (/^\p{Script=Han}{2}[快去会]$/u.test(word) && isBeforeVerb(word, text)) return word.slice(0, 2)
  // 丰信会计小王 keeps the books of 丰信.
  const next = text.slice(findFirst(text, word) + word.length).charAt(0)
  if (/..会计$/.test(word) && (/[小老]/.test(next) || SURNAMES.has(next))) return word.slice(0, -2)
  return word.length > 3 && isOnlyFee(word, text) ? word.slice(0, -2) : word
}

/** 瀚图设计费 is what 瀚图 charges, and names no 瀚图设计. */
export function isOnlyFee(word: string, text: string): boolean {
  return Array.from(findEach(text, word)).every(
    (start) => /[费款师]/.test(text.charAt(start + word.length)) || isMadeFor(text, start, word),
  )
}

/** 给峡江旅游开发票务系统 tells what is made for 峡江旅游. */
export function isMadeFor(text: string, start: number, word: string): boolean {
  const what = text.slice(start + word.length, start + word.length + 2)
  // 他是赣泓派遣来的
  if (word.endsWith('派遣') && /^[来去到给]/.test(what)) return true
  // 请丹石装修，全包11.8万
  if (/(?:装修|施工|设计|安装|维修|搬家|保洁)$/.test(word) && /[请找让托雇]$/.test(text.charAt(start - 1))) return true
  // 千禾管理制度, 千禾管理混乱 and 千禾管理层 tell how 千禾 is managed, and by whom.
  if (/(?:管理|服务)$/.test(word))
    return [KIND.common, KIND.quality].includes(kindOfWord(what)) || isDictionaryWord(word.slice(-2) + what.charAt(0))
  return (
    /(?:开发|设计|制作|制造|加工|安装|运营|维修)$/.test(word) &&
    /[给为替帮]\p{Script=Han}{0,3}$/u.test(text.slice(Math.max(0, start - 4), start)) &&
    what.length === 2 &&
    isDictionaryWord(what)
  )
}

/** 陇禾和宏运建材 are two where 宏运建材 stands without the other too. */
function splitCompanies(word: string, text: string): string[] {
  const [, first = '', second = ''] = TWO_COMPANIES.exec(word) ?? []
  return second && text.split(second).length > text.split(word).length ? [first, second] : [word]
}

const TWO_COMPANIES = /^(.{2,})[和与及、](.{3,})$/

/** 阳建国 was the end of 濮阳建国. */
function withWholeSurname(word: string, text: string): string {
  // 小雨 behind 司马
  const before = word.length === 2 ? text.slice(Math.max(0, findFirst(text, word) - 2), findFirst(text, word)) : ''
  if (COMPOUND_SURNAMES.has(before) && !isTitle(word)) return before + word
  // Neither the 马强 of 公司马强 nor the 孙丽 of 队长孙丽 has lost any of it.
  const surname = [...COMPOUND_SURNAMES].find((one) => {
    const start = one.endsWith(word.charAt(0)) ? findFirst(text, one + word.slice(1)) : -1
    return start >= 0 && !followsWord(text, start + 1)
  })
  return surname && !text.replaceAll(surname, ' ').includes(word) ? surname + word.slice(1) : word
}

/** 皓锦陈建江 is 陈建江, where 皓锦 stands alone too, and so is 儿子侯建军. */
function withoutCompanyBefore(word: string, text: string): string {
  const [before, name] = [word.slice(0, -3), word.slice(-3)]
  const isTwo = before !== '' && readPersonName(name) === name && hasTypicalGivenName(name)
  if (before.length === 1) return isTwo && /[由向给和与跟请让被把对找]/.test(before) ? name : word
  return isTwo && (isOrdinaryWord(before) || text.replaceAll(word, ' ').includes(before)) ? name : word
}

/** 周口老海 is 老海, 安环科老岳 is 老岳, 法务小余 is 小余, A冷库老滕 is 老滕, and 习生小裴 of 实习生小裴 is 小裴. */
function withoutWordBefore(word: string, text: string): string {
  const [, before = '', name = word] = NICKNAME_BEHIND.exec(word) ?? []
  // “江边老饕” is how somebody calls himself.
  if (before && text.includes(`“${word}”`)) return word
  // 羊毛老韩拉走了, where 毛 ends a word
  if (/^老/.test(name) && before && !startsWord(text, findFirst(text, word))) return name
  // 区小姐, 邓小平, 司马小燕
  if (isTitle(name) || (word.length === 3 && SURNAMES.has(before)) || COMPOUND_SURNAMES.has(before)) return word
  const isWords = splitWords(before).every((part) => part.length > 1 && isOrdinaryWord(part))
  return before &&
    (isPlace(before) ||
      isWords ||
      (before.length > 1 && isDictionaryWord(before)) ||
      /^(?:人保|太保|国寿|平安|泰康)$/.test(before))
    ? name
    : word
}

const NICKNAME_BEHIND = /^[A-Z]*(\p{Script=Han}{1,5})([老小阿]\p{Script=Han})$/u
