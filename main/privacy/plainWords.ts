// Names that are words too: 高兴 is a witness, and 大家都不高兴.

import { committeeOf } from './committees'
import { brandOf, readPlaceBehind } from './companyForms'
import { findPhrases } from './englishWords'
import { isEverydayWord } from './everydayWords'
import { listFrames, readFrame, standsForPerson } from './givenNames'
import { findNamesakes, goesOnInWord, isCutDown } from './institutionForms'
import type { MaskState } from './masking'
import type { PassNames } from './meantNames'
import { isNameThere } from './namePlaces'
import {
  ALWAYS_APART,
  hasClearEdges,
  hasTypicalGivenName,
  isOrdinaryWord,
  readPersonName,
  splitWords,
} from './personShape'
import { findPlaceEnds, isDistrict, isTown, listTownsWith, placeLength } from './places'
import { callsFirm } from './pseudonyms'
import { divideIntoWords, isDictionaryWord, KIND, kindOfWord } from './textWords'
import { isSomePlace, readTownship } from './townships'
import { findEach, findFirst, findWords } from './wordSearch'

/**
 * From which likelihood on a word stays where it is none, though it is somebody elsewhere. More is asked for where he is on a
 * roster.
 */
const [CERTAIN, LIKELY] = [0.95, 0.8]
/** 责任在昆仑 tells of a company rather than of the mountains. */
const CERTAIN_OF_FIRM = 0.99
/** And 农忙季节 of a season, though 农忙 is somebody and no everyday word. */
const CERTAIN_OF_ANY = 0.999

/** Notes where the words of names stay as they are. */
export function keepPlainWords(state: MaskState, names: PassNames): void {
  const known = describeWords(state, names)
  const kept = [findUnlikelyPlaces, findPartsOfWords, findNamesakesOfFirms, findWhereabouts].flatMap((find) =>
    find(known),
  )
  for (const word of kept) state.keptWords.add(word)
  // 万里平手里 is neither 万里 nor 平手.
  const told = names.told.flatMap(({ value }) => (value.length > 2 && !isWordToo(value) ? value : []))
  // 请安寓公司付款 is about 安寓, though 请安 and 寓公 are words.
  const whole = [...told, ...[...state.terms.keys()].filter((form) => /..公司$/.test(form))]
  // Nor does 从贺兰 stay of 从贺兰芳处.
  const cutsName = (word: string, name: string) =>
    word.includes(name) ||
    [2, 3].some(
      (length) =>
        name.length > length &&
        word.endsWith(name.slice(0, length)) &&
        findFirst(names.corpus, word + name.slice(length)) >= 0,
    )
  for (const word of state.keptWords) if (whole.some((name) => cutsName(word, name))) state.keptWords.delete(word)
  for (const place of [...findOtherVillages(known), ...findPhrases(names.corpus)]) state.keptWords.add(place)
}

/** 大石桥村委会 isn't that of 石桥村. But 去年前石桥村 has a new one. */
function findOtherVillages({ corpus, owners }: Words): string[] {
  const forms = [...owners].flatMap(([form, owner]) => (committeeOf(owner) ? form : []))
  return findWords(corpus, forms).flatMap(({ word, start }) => {
    const isOther =
      /[大小东西南北前后]/.test(corpus.charAt(start - 1)) &&
      !isEverydayWord(corpus.slice(Math.max(0, start - 2), start))
    return isOther ? corpus.slice(start - 1, start + word.length) : []
  })
}

type Words = ReturnType<typeof describeWords>

function describeWords({ terms, byToken }: MaskState, names: PassNames) {
  const { corpus, told, isStatuteVocabulary } = names
  const listed = new Set(told.map(({ value }) => value))
  const always = new Set(told.flatMap(({ value, isAlwaysName }) => (isAlwaysName ? value : [])))
  const toldTokens = new Set(told.map(({ value }) => terms.get(value)))
  const isTold = (word: string) => toldTokens.has(terms.get(word))
  // A word that is never sent has no owner.
  const isFound = (word: string) => !isTold(word) && byToken.has(terms.get(word) ?? '')
  const isFirm = (word: string) => callsFirm(terms.get(word) ?? '')
  const companies = told.flatMap(({ kind, value }) => (kind === 'company' ? value : []))
  const forms = [...terms.keys()]
  // Whom each form of a party means.
  const owners = new Map(
    forms.flatMap((form) => {
      const owner = isTold(form) && isFirm(form) && companies.find((name) => terms.get(name) === terms.get(form))
      return owner ? [[form, owner] as const] : []
    }),
  )
  // 协和医院 and 十四局 are known to everybody, and 人民医院 is any. 清华 and 工大 are no words where 清华大学 and 哈尔滨工业大学 are parties.
  const isWellKnown = (word: string) =>
    /..(?:大学|学院|医院)$/.test(owners.get(word) ?? '') ||
    // 海航班机晚点
    (owners.has(word) && kindOfWord(word) === KIND.abbreviation) ||
    isInitials(word, owners.get(word) ?? '') ||
    // A village is a place, and the party all the same. But 红旗 is a flag too.
    (committeeOf(owners.get(word) ?? '') !== '' && !isOrdinaryWord(word)) ||
    (/..(?:医院|银行|大学|公司|局)$|^[工农建交招]行$|^[一二三四五六七八九十]{1,3}[中院]$/.test(word) &&
      !isStatuteVocabulary(word))
  const standsAlone = (form: string) =>
    Array.from(findEach(corpus, form)).some(
      (start) => !companies.some((name) => name.includes(form) && corpus.startsWith(name, start - name.indexOf(form))),
    )
  // Where 怀化移动 stands, 移动 is the same, and so is 平安 beside 平安温州. The whole name tells nothing of that.
  const isPlaced = (word: string) =>
    owners.has(word) &&
    // On these everybody drives.
    !/^(?:高速|机场|地铁|公交|铁路)$/.test(word) &&
    forms.some(
      (form) =>
        form !== word &&
        form.includes(word) &&
        isTown(form.replace(word, '')) &&
        terms.get(form) === terms.get(word) &&
        standsAlone(form),
    )
  // 维多利亚 is 桂林维多利亚劳务 wherever it stands.
  const isLong = (word: string) => word.length > 3 && companies.some((name) => brandOf(name) === word)
  const mayBePlain = (word: string) => !always.has(word) && !isWellKnown(word) && !isPlaced(word) && !isLong(word)
  // 大朗 is where 东莞市大朗毛织 is, too.
  const isItsTownship = (word: string) => {
    const owner = owners.get(word) ?? ''
    return readTownship(word, owner.slice(0, owner.indexOf(word))) === word
  }
  const townships = new Set(forms.filter(isItsTownship))
  const words = forms.filter((word) => (isWordToo(word) || townships.has(word)) && mayBePlain(word))
  return {
    ...names,
    terms,
    listed,
    forms,
    companies,
    owners,
    townships,
    isFirm,
    isWellKnown,
    toldWords: words.filter(isTold),
    // 公交 in 公交车, though a bus company is called so
    abbreviations: forms.filter((word) => isTold(word) && kindOfWord(word) === KIND.abbreviation),
    // Of 放放写的 the reader knows too little.
    foundPersons: forms.filter((form) => form.length > 1 && !/^(.)\1$/.test(form) && isFound(form) && !isFirm(form)),
    foundWords: words.filter(isFound),
    // 陈皮 is what 陈皮世家 sells.
    goods: forms.filter(
      (word) =>
        /^\p{Script=Han}{2,3}$/u.test(word) &&
        !listed.has(word) &&
        kindOfWord(word) !== KIND.none &&
        mayBePlain(word) &&
        isTold(word) &&
        // But 市博 is 临渭市博物馆.
        companies.some((name) => name.includes(word) && brandOf(name) !== word && !isCutDown(name)),
    ),
  }
}

/** 残联 is 宜平市残疾人联合会, but 舞台 is a word where 舞阳县电视台 is a party. */
const isInitials = (word: string, owner: string) =>
  isCutDown(owner) && !owner.includes(word) && !owner.slice(0, findPlaceEnds(owner)[0]).includes(word.charAt(0))

/** Where the reader sees no name. */
function findUnlikelyPlaces(known: Words): string[] {
  const { corpus, found, told, listed, terms, forms, goods, toldWords, foundWords, isFirm, isStatuteVocabulary } = known
  // 早高峰 is a word of statutes, and 高峰 somebody.
  const isTerm = (place: string) => [place, place.slice(1), place.slice(0, -1)].some(isStatuteVocabulary)
  // 于欣然＿＿＿ is signed by somebody, though 欣然 is a word.
  const names = new Set(forms.filter((name) => !isWordToo(name) && !goods.includes(name)))
  // Nor is 平安 a word in 平安财险代：有异议.
  const isInName = (place: string) => {
    const start = findFirst(corpus, place)
    const around = corpus.slice(start, start + place.length + 6)
    for (let from = 0; from < place.length - 1; from++) {
      for (let to = from + 2; to <= around.length; to++) if (names.has(around.slice(from, to))) return true
    }
    return false
  }
  const frames = listFrames(
    [...names].filter((name) => !isFirm(name)),
    corpus,
  )
  // 玉环还提了一条, and 叫保全坐牢. But 去年夏天她 tells of a summer.
  const isActing = (place: string) => {
    const persons = [place, place.slice(1), place.slice(0, -1), place.slice(1, -1)]
    const person = persons.find((word) => terms.has(word) && !isFirm(word)) ?? ''
    const start = findFirst(corpus, place) + place.indexOf(person)
    const end = start + person.length
    const isNamed = () => standsForPerson(corpus, start, end) || frames.has(readFrame(corpus, start, end))
    return person !== '' && !/[他她]/.test(corpus.charAt(end)) && isNamed()
  }
  const places = [
    ...found.findPlain([...toldWords.filter((word) => !isFirm(word)), ...goods], CERTAIN),
    ...found.findPlain(toldWords.filter(isFirm), CERTAIN_OF_FIRM),
    ...found.findPlain(toldWords, LIKELY).filter(isTerm),
    ...found.findPlain(listShortWords(toldWords, listed, told), LIKELY),
    ...found.findPlain(foundWords, LIKELY),
  ].filter(
    (place) =>
      (isTerm(place) || !isSubject(place, listed)) &&
      // Alone in the cell of a table stands no sentence.
      !/^\t\p{Script=Han}+\t$/u.test(place) &&
      !namesSomebody(place, corpus, found.labelled) &&
      !isActing(place) &&
      !isInName(place) &&
      !isNamePlace(place, known),
  )
  return [...places, ...found.findPlain(known.foundPersons, CERTAIN_OF_ANY).filter((place) => !isActing(place))]
}

/** 兴业 in 兴业、鼎川均未到庭 is no town, and 四方 no word in 他在四方上班. */
function isNamePlace(place: string, { corpus, toldWords, companies, townships }: Words): boolean {
  const word = toldWords.find((one) => place.includes(one) && companies.some((name) => brandOf(name) === one))
  if (!word || townships.has(word)) return false
  return isNameThere(word, corpus, findFirst(corpus, place) + place.indexOf(word))
}

/** 高兴 is on the roster, and 建国 only short for 马建国. Of a company many a word is a part, such as the 希望 of 希望的老板. */
const listShortWords = (words: readonly string[], listed: ReadonlySet<string>, told: PassNames['told']) =>
  words.filter((word) => !listed.has(word) && told.some(({ kind, value }) => kind === 'person' && value.includes(word)))

/** Where a longer word begins or ends with the name. */
function findPartsOfWords({
  abbreviations,
  corpus,
  forms,
  terms,
  toldWords,
  listed,
  told,
  owners,
  companies,
  isFirm,
}: Words): string[] {
  const shortWords = listShortWords(toldWords, listed, told)
  const shortened = findWords(corpus, abbreviations).flatMap(({ word, start }) => {
    const [longer = ''] = divideIntoWords(corpus.slice(start, start + word.length + 2))
    return longer.length > word.length ? longer : []
  })
  const parts = findWords(corpus, toldWords).flatMap(({ word, start }) => {
    const end = start + word.length
    // 安然 is on the roster, and everybody 安然无恙.
    const [longer = ''] = splitWords(corpus.slice(start, end + 2))
    // 很周到
    const [degree] = DEGREE.exec(corpus.slice(Math.max(0, start - 2), start)) ?? []
    // 建国前 built, but not 建国前天来过.
    // And neither 起诉建国之前 nor 海军以前借过 tells of a time.
    const isTime =
      shortWords.includes(word) &&
      EVENT.test(word) &&
      TIME_BEHIND.test(corpus.slice(end, end + 2)) &&
      !isBehindVerb(corpus, start)
    return [
      ...(longer.length > word.length ? [longer] : []),
      ...(degree ? [degree + word] : []),
      ...(isTime ? [corpus.slice(start, end + 2)] : []),
    ]
  })
  // 提交行政复议 and 施工行为 name no bank, and 提高兴趣 nobody. 草原牧歌 has no 草原监督管理局.
  const pairs = forms.filter((word) => /^\p{Script=Han}{2}$/u.test(word))
  const around = findWords(corpus, pairs).flatMap(({ word, start }) => {
    const [whole, behind] = [corpus.slice(Math.max(0, start - 1), start + 3), corpus.slice(start + 2, start + 4)]
    // 原件在建国手里
    // 在许国芳名下
    const isOfName = terms.has(whole.slice(0, 3))
    const isCut = whole.length === 4 && !isOfName && (isFirm(word) || !hasClearEdges(corpus, start, start + 2))
    // Nor does 微信和送货单 name any 信和, nor 位于静安区 any 于静. But 邻居于海关门了 tells of 于海.
    const isTwo =
      isCut &&
      // 落落落榜了, and 甲方权利民利用股东身份
      !/^(.)\1/.test(word) &&
      isAnyWord(whole.slice(0, 2)) &&
      (isAnyWord(whole.slice(2)) || /[和与及跟同]/.test(whole.charAt(2))) &&
      !isEverydayWord(corpus.slice(Math.max(0, start - 2), start))
    // 应立即支付, 向平台投诉, and 管理和发展, where 张和发 is a party
    const isPhrase =
      !isFirm(word) &&
      /^[应向由经从和与及新]/.test(word) &&
      // But 向华为他儿子担保, 向平等三人到庭 and 判和发还钱 tell of somebody.
      !ALWAYS_APART.has(behind.charAt(0)) &&
      !/^[出还]/.test(behind) &&
      isEverydayWord(corpus.slice(start + 1, start + 3)) &&
      !isEverydayWord(behind)
    return [
      ...(isTwo || (isCut && isBetweenTwoWords(corpus, start)) ? [whole] : []),
      ...(isPhrase ? [corpus.slice(start, start + 3)] : []),
      // But 给了滕飞行政拘留 tells of 滕飞.
      ...(/^(?:监督|执法|行政)$/.test(behind) && !isWholeName(word) && isWordToo(word)
        ? [corpus.slice(start, start + 4)]
        : []),
    ]
  })
  // 一中午 isn't 一中.
  const initials = [...owners.keys()].filter(
    (form) => form.length === 2 && !companies.some((name) => brandOf(name) === form),
  )
  const cut = findWords(corpus, initials).flatMap(({ start }) =>
    goesOnInWord(corpus, start + 2) ? corpus.slice(start, start + 3) : [],
  )
  // 易小龙 sells no 小龙虾.
  const longer = corpus.match(/小龙虾|小红[帽书]|小程序|小计(?=[\d一二两三四五六七八九十：:])|志愿者/g) ?? []
  // 随你姓上官
  const surnames = (corpus.match(/姓\p{Script=Han}{2}/gu) ?? []).filter((place) => terms.has(place.slice(1)))
  return [...shortened, ...parts, ...around, ...cut, ...longer, ...surnames]
}

/** 金明 in 违约金明显过高, 日通 in 5日通过, and 中通 in 合同中通知条款: of the two characters one ends a word, and the next begins another. But in
 *  原告金明明确表示 fewer characters stay alone around 金明. */
function isBetweenTwoWords(text: string, start: number): boolean {
  const before = text.slice(Math.max(0, start - 5), start + 1)
  const [last = '', previous = ''] = divideIntoWords(before).toReversed()
  const endsWord =
    last.length > 1 ||
    /\d[年月日号元]$/.test(before) ||
    // 施工方, 质保金 and 合同中, but 原告 方明
    (previous.length > 1 &&
      ((/[方人金书款费]/.test(last) && kindOfWord(previous) === KIND.verb) ||
        (last === '中' && !/(?:[原被]告|司机|[人员主东长])$/.test(previous))))
  if (!endsWord) return false
  const behind = /^\p{Script=Han}*/u.exec(text.slice(start + 1, start + 7))?.[0] ?? ''
  // The last word may go on.
  const cutOff = (words: readonly string[]) => (behind.length === 6 ? words.slice(0, -1) : words)
  const asWords = countLoose(divideIntoWords(before)) + countLoose(cutOff(divideIntoWords(behind)))
  const asName = countLoose(divideIntoWords(before.slice(0, -1))) + countLoose(cutOff(divideIntoWords(behind.slice(1))))
  // 经文华确认 may be read both ways.
  return asWords < asName || (asWords === asName && /^(?:..|[和与及])/.test(divideIntoWords(behind)[0] ?? ''))
}

const countLoose = (words: readonly string[]) => words.filter((word) => word.length === 1).length

/** Whoever stands there is sued, married or called: 嫁给建国之前 */
function isBehindVerb(text: string, start: number): boolean {
  const before = divideIntoWords(text.slice(Math.max(0, start - 4), start)).at(-1) ?? ''
  return /[给跟和与找向对被把让叫]$/.test(before) || (before.length > 1 && kindOfWord(before) === KIND.verb)
}

/** By these years are told, and people called. */
const EVENT = /^(?:建[国军党]|解放|开国|国庆|元旦|立[春夏秋冬])$/

/** 南京农大 is none of 中国农业大学, and 云州一中 another school than 云州外国语学校. */
function findNamesakesOfFirms({ corpus, owners }: Words): string[] {
  const places = findWords(corpus, [...owners.keys()]).flatMap(({ word, start }) => {
    const owner = owners.get(word) ?? ''
    // In 上河村的路 the village is meant, and no road.
    const isBrand = word === brandOf(owner) && !committeeOf(owner)
    const behind = isBrand ? readPlaceBehind(corpus, start + word.length, owner) : ''
    // 宏泰市场 stays only where no 宏泰市场部 would stay with it.
    const isPlace = () =>
      Array.from(findEach(corpus, word + behind)).every(
        (place) => readPlaceBehind(corpus, place + word.length, owner) === behind,
      )
    // 四海一家 is all one.
    return behind && !owner.includes(word + behind.charAt(0)) && isPlace() ? word + behind : []
  })
  // 昆山市水务局 is no 昆山市水务集团有限公司.
  const offices = findWords(corpus, [...owners.keys()]).flatMap(({ word, start }) => {
    const [office = ''] = OFFICE_BEHIND.exec(corpus.slice(start + word.length, start + word.length + 12)) ?? []
    const isPlaced = office !== '' && !word.endsWith('公司') && placeLength(word) > 0
    return isPlaced && !owners.get(word)?.includes(office) ? word + office : []
  })
  return [...findNamesakes(owners, corpus), ...places, ...offices]
}

const OFFICE_BEHIND =
  /^(?:运输|和社会保障|资源|和?规划|建设|管理|监督|行政|执法|稽查|中级|高级|人民){0,3}(?:局(?!面|部|势)|厅|大学|学院|法院|[支大]队)/

const isAnyWord = (word: string) => isEverydayWord(word) || isTown(word) || isDistrict(word) || isDictionaryWord(word)

/** Where a place is called like somebody. */
function findWhereabouts(known: Words): string[] {
  const { corpus, found, terms, forms, companies, townships, isFirm, isWellKnown } = known
  // 于崇武 lives in 崇武镇, and 李东阳 is no judge of 东阳法院.
  // But 郑明派出所笔录 is what 郑明 has told there, and 曹振华派出所笔录 what 曹振华 has.
  const wholeNames = forms.filter((name) => name.length === 3 && !isFirm(name))
  const isPerson = (word: string, rest: string) =>
    (isWholeName(word) && !isFirm(word) && !/^[市县区镇乡]/.test(rest)) ||
    wholeNames.some((name) => name.endsWith(word) && findFirst(corpus, name + rest) >= 0)
  // Nor does 泓泰市场部 of 昆山泓泰物流 work in any 泓泰市, or 泓泰路费 tell of a road.
  const isNowhere = (word: string, rest: string, end: number) =>
    isFirm(word) &&
    ((/^[市县区镇乡]/.test(rest) && !isSomePlace(word)) ||
      (end < corpus.length && isDictionaryWord(corpus.slice(end - 1, end + 1))))
  const places = Array.from(corpus.matchAll(PLACE)).flatMap(({ index, 0: place }) => {
    const [word, rest] = [place.slice(0, 2), place.slice(2)]
    return terms.has(word) && !isPerson(word, rest) && !isNowhere(word, rest, index + place.length) ? place : []
  })
  const towns = forms
    .flatMap((word) => (word.length < 4 ? listTownsWith(word) : []))
    .filter((town) => findFirst(corpus, town) >= 0)
  // 在乌镇盘下了枕水茶社
  // But 在锦屿上班 tells of 锦屿鞋业.
  const islands = (corpus.match(BEHIND_IN) ?? []).filter(
    (place) => terms.has(place.slice(1)) && (place.endsWith('镇') || !isFirm(place.slice(1))),
  )
  // 合同在建德签订, but 去永福家.
  const behindWord = (corpus.match(BEHIND_WORD) ?? []).filter((place) => terms.has(place.slice(1)))
  const inTowns = behindWord.filter((place) => isTown(place.slice(1)) || townships.has(place.slice(1)))
  // 车是从福安租来的, where 福安 is a company, and 双方在盛泽面谈, where 盛泽 is only where one is. But in 武大 one studies.
  const inFirms = behindWord.filter((place) => {
    const word = place.slice(1)
    // But 开在橘屿的景区里 tells of 橘屿文旅: no place is called so.
    const isPlace = isTown(word) || kindOfWord(word) === KIND.place || townships.has(word) || isWordToo(word)
    return isPlace && isFirm(word) && !isWellKnown(word) && companies.some((name) => name.includes(word))
  })
  const findPlain = (places: readonly string[], least: number) => {
    const plainPlaces = found.findPlain(
      places.map((place) => place.slice(1)),
      least,
    )
    return places.filter((place) => plainPlaces.some((one) => one.includes(place)))
  }
  return [
    ...places,
    ...towns,
    ...islands,
    ...inTowns.filter((place) => !isFirm(place.slice(1))),
    ...findPlain(inTowns, 0.5),
    ...findPlain(inFirms, CERTAIN).filter((place) => !isNamePlace(place, known)),
  ]
}

const isWholeName = (word: string) =>
  readPersonName(word) === word && hasTypicalGivenName(word) && !isWordToo(word) && kindOfWord(word) !== KIND.place

const DEGREE = /(?:[很更最挺颇]|(?<!太)太|非常|十分|特别)$/
const TIME_BEHIND =
  /^(?:以[来前后]|之[前后初]|初期|前(?![来往去天几日年晚妻夫男女面任期])|后(?![来天面妻母妈爸续悔怕]))/

/** 高明单方解约: better a word too many than a client's whole name. */
function isSubject(place: string, listed: ReadonlySet<string>): boolean {
  const [, name = ''] = /^\P{Script=Han}?(\p{Script=Han}{2,3})[^\P{Script=Han}的地得之后前]$/u.exec(place) ?? []
  return listed.has(name)
}

/** Whatever the sentence sounds like. `place` is a word with the characters on both sides. */
function namesSomebody(place: string, corpus: string, labelled: ReadonlySet<string>): boolean {
  const ends = Array.from(findEach(corpus, place), (start) => start + place.length)
  const goesOn = (pattern: RegExp) => ends.some((end) => pattern.test(corpus.slice(end, end + 2)))
  const isCell = /^[\n\t|｜]/.test(place) && labelled.has(place.replace(/[\n\t|｜]/g, ''))
  // 张家港市联合铜业有限公司（简称：联合）
  const isAgreed =
    /^[（(:：“"「称]\p{Script=Han}+[）)”"」]$/u.test(place) &&
    ends.some((end) =>
      /(?:公司|[厂店行院社所])[（(][^（()）]{0,12}$/.test(corpus.slice(Math.max(0, end - 24), end - 1)),
    )
  // 原告方圆，被告方芳
  const isParty = /^告.*[，、。；]$/.test(place)
  // 健康说钱没到, where somebody is called 张健康. But 科学说明 is none of 张科学's.
  // 至许诺满十八周岁
  const isAged = place.endsWith('满') && goesOn(/^[十\d]/)
  const speaks = /^\P{Script=Han}?\p{Script=Han}{2}[说称讲]$/u.test(place) && !goesOn(/^[明法服理教谓呼号为解述究义]/)
  // 希望的老板, where a company has that name
  const hasStaff = place.endsWith('的') && goesOn(/^(?:老板|法人|财务|会计|律师)/)
  // 水滴到德清院子里
  const hasHome = /^[在到去].{2}(?:[家屋账]$|院$)/u.test(place) && (!place.endsWith('院') || goesOn(/^[子里]/))
  // 您太太贺兰女士
  const isTitled = goesOn(/^(?:女士|先生|小姐|律师|法官|老师|师傅)/)
  // “金山166”轮 is a ship of 重庆金山航运.
  const isNumbered = /^[“"]\p{Script=Han}+\d$/u.test(place)
  return isAgreed || hasHome || isNumbered || isCell || isParty || isAged || speaks || hasStaff || isTitled
}

/** 东阳法院, 海宁市, 崇武镇 and 新迎小区 */
export const PLACE =
  /\p{Script=Han}{2}(?:[市县区镇]|小区|社区|街道|乡(?![下里亲])|(?:人民)?法院|[中高]院(?![子里落长])|检察院|公安|派出所|海关|铁路|政府|路(?!上)|大道|火车站|机场|地铁)/gu
const BEHIND_IN = /[在到于从往至]\p{Script=Han}{1,2}[镇岛屿]/gu
/** But 现在建平不认了, 责任在昆仑, and 水滴到德清院子里. */
const BEHIND_WORD =
  /(?<!现|责任|问题|过错)[在到于从往至去]\p{Script=Han}{2}(?![家那这处说手名屋账]|院[子里]|门口|房子)/gu

const isWordToo = (name: string) => /^\p{Script=Han}/u.test(name) && (isOrdinaryWord(name) || isTown(name))
