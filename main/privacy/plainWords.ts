// Names that are words too: 高兴 is a witness, and 大家都不高兴.

import { brandOf, readPlaceBehind } from './companyForms'
import { isEverydayWord } from './everydayWords'
import { findNamesakes, goesOnInWord } from './institutionForms'
import type { MaskState } from './masking'
import type { PassNames } from './meantNames'
import { isOrdinaryWord, splitWords } from './personShape'
import { isTown, listTownsWith } from './places'
import { callsFirm } from './pseudonyms'
import { findFirst, findWords } from './wordSearch'

/**
 * From which likelihood on a word stays where it is none, though it is somebody elsewhere. More is asked for where he is on a
 * roster.
 */
const [CERTAIN, VERY_LIKELY, LIKELY] = [0.95, 0.9, 0.8]
/** 责任在昆仑 tells of a company rather than of the mountains. */
const CERTAIN_OF_FIRM = 0.99

/** Notes where the words of names stay as they are. */
export function keepPlainWords(state: MaskState, { corpus, told, found, isStatuteVocabulary }: PassNames): void {
  const always = new Set(told.flatMap(({ value, isAlwaysName }) => (isAlwaysName ? value : [])))
  const listed = new Set(told.map(({ value }) => value))
  const toldTokens = new Set(told.map(({ value }) => state.terms.get(value)))
  const companies = told.flatMap(({ kind, value }) => (kind === 'company' ? value : []))
  const toldForms = [...state.terms].flatMap(([word, token]) => (toldTokens.has(token) && callsFirm(token) ? word : []))
  const owners = new Map(
    toldForms.flatMap((form) => {
      const owner = companies.find((name) => state.terms.get(name) === state.terms.get(form))
      return owner ? [[form, owner] as const] : []
    }),
  )
  // 协和医院 and 十四局 are known to everybody, and 人民医院 is any. 清华 and 工大 are no words where 清华大学 and 哈尔滨工业大学 are parties.
  const isWellKnown = (word: string) =>
    /..(?:大学|学院|医院)$/.test(owners.get(word) ?? '') ||
    (/..(?:医院|银行|大学|公司|局)$|^[工农建交招]行$|^[一二三四五六七八九十]{1,3}[中院]$/.test(word) &&
      !isStatuteVocabulary(word))
  const words = [...state.terms].filter(([word]) => isWordToo(word) && !always.has(word) && !isWellKnown(word))
  const toldWords = words.flatMap(([word, token]) => (toldTokens.has(token) ? word : []))
  // 陈皮 is what 陈皮世家 sells.
  const goods = [...state.terms].flatMap(([word, token]) => {
    const isShort = /^\p{Script=Han}{2,3}$/u.test(word) && !listed.has(word) && !always.has(word) && !isWellKnown(word)
    return isShort && toldTokens.has(token) && companies.some((name) => name.includes(word) && brandOf(name) !== word)
      ? word
      : []
  })
  // 高兴 is on the roster, and 建国 only short for 马建国. Of a company many a word is a part, such as the 希望 of 希望的老板.
  const persons = told.filter(({ kind }) => kind === 'person')
  const shortWords = toldWords.filter((word) => !listed.has(word) && persons.some(({ value }) => value.includes(word)))
  const foundWords = words.flatMap(([word, token]) => (toldTokens.has(token) || !state.byToken.has(token) ? [] : word))
  // 早高峰 is a word of statutes, and 高峰 somebody.
  const isTerm = (place: string) => [place, place.slice(1), place.slice(0, -1)].some(isStatuteVocabulary)
  // 于欣然＿＿＿ is signed by somebody, though 欣然 is a word.
  const names = [...state.terms.keys()].filter((name) => !isWordToo(name) && !goods.includes(name))
  // Nor is 平安 a word in 平安财险代：有异议.
  const isInName = (place: string) => {
    const start = findFirst(corpus, place)
    const around = corpus.slice(start, start + place.length + 6)
    return names.some((name) => {
      const index = around.indexOf(name)
      return index >= 0 && index < place.length - 1
    })
  }
  const isFirm = (word: string) => callsFirm(state.terms.get(word) ?? '')
  for (const place of [
    ...found.findPlain([...toldWords.filter((word) => !isFirm(word)), ...goods], CERTAIN),
    ...found.findPlain(toldWords.filter(isFirm), CERTAIN_OF_FIRM),
    ...found.findPlain(toldWords, VERY_LIKELY).filter(isTerm),
    ...found.findPlain(shortWords, LIKELY),
    ...found.findPlain(foundWords, LIKELY),
  ]) {
    if (
      (isTerm(place) || !isSubject(place, listed)) &&
      !namesSomebody(place, corpus, found.labelled) &&
      !isInName(place)
    )
      state.keptWords.add(place)
  }
  for (const { word, start } of findWords(corpus, toldWords)) {
    const end = start + word.length
    // 安然 is on the roster, and everybody 安然无恙.
    const [longer = ''] = splitWords(corpus.slice(start, end + 2))
    if (longer.length > word.length) state.keptWords.add(longer)
    // 很周到
    const [degree] = DEGREE.exec(corpus.slice(Math.max(0, start - 2), start)) ?? []
    if (degree) state.keptWords.add(degree + word)
    // 建国前 built, but not 建国前天来过.
    if (shortWords.includes(word) && TIME_BEHIND.test(corpus.slice(end, end + 2)))
      state.keptWords.add(corpus.slice(start, end + 2))
  }
  // 提交行政复议 and 施工行为 name no bank, and 提高兴趣 nobody.
  const pairs = [...state.terms.keys()].filter((word) => /^\p{Script=Han}{2}$/u.test(word))
  for (const { start } of findWords(corpus, pairs)) {
    const around = corpus.slice(Math.max(0, start - 1), start + 3)
    if (around.length === 4 && isEverydayWord(around.slice(0, 2)) && isEverydayWord(around.slice(2)))
      state.keptWords.add(around)
  }
  // 一中午 isn't 一中.
  const initials = toldForms.filter((form) => form.length === 2 && !companies.some((name) => brandOf(name) === form))
  for (const { start } of findWords(corpus, initials)) {
    if (goesOnInWord(corpus, start + 2)) state.keptWords.add(corpus.slice(start, start + 3))
  }
  // 随你姓上官
  for (const [place] of corpus.matchAll(/姓\p{Script=Han}{2}/gu))
    if (state.terms.has(place.slice(1))) state.keptWords.add(place)
  // 南京农大 is none of 中国农业大学.
  for (const other of findNamesakes(owners, corpus)) state.keptWords.add(other)
  // 云州一中 is another school than 云州外国语学校.
  for (const { word, start } of findWords(corpus, toldForms)) {
    const behind = word === brandOf(owners.get(word) ?? '') ? readPlaceBehind(corpus, start + word.length) : ''
    if (behind) state.keptWords.add(word + behind)
  }
  // 草原牧歌 has no 草原监督管理局.
  for (const { word, start } of findWords(corpus, pairs)) {
    const behind = corpus.slice(start + word.length, start + word.length + 2)
    if (/^(?:监督|执法|行政)$/.test(behind)) state.keptWords.add(word + behind)
  }
  // 于崇武 lives in 崇武镇, and 李东阳 is no judge of 东阳法院.
  for (const [place] of corpus.matchAll(PLACE)) if (state.terms.has(place.slice(0, 2))) state.keptWords.add(place)
  for (const town of [...state.terms.keys()].flatMap((word) => (word.length < 4 ? listTownsWith(word) : []))) {
    if (findFirst(corpus, town) >= 0) state.keptWords.add(town)
  }
  // 在乌镇盘下了枕水茶社
  for (const [place] of corpus.matchAll(BEHIND_IN)) if (state.terms.has(place.slice(1))) state.keptWords.add(place)
  // 合同在建德签订, but 去永福家.
  const behindWord = Array.from(corpus.matchAll(BEHIND_WORD), ([place]) => place)
  const inTowns = behindWord.filter((place) => state.terms.has(place.slice(1)) && isTown(place.slice(1)))
  // 车是从福安租来的, where 福安 is a company, and 双方在盛泽面谈, where 盛泽 is only where one is. But 在武大 one studies.
  const inFirms = behindWord.filter((place) => {
    const word = place.slice(1)
    return isFirm(word) && !isWellKnown(word) && companies.some((name) => name.includes(word))
  })
  const plain = (places: readonly string[], least: number) => {
    const plainPlaces = found.findPlain(
      places.map((place) => place.slice(1)),
      least,
    )
    return places.filter((place) => plainPlaces.some((one) => one.includes(place)))
  }
  const kept = [
    ...inTowns.filter((place) => !isFirm(place.slice(1))),
    ...plain(inTowns, 0.5),
    ...plain(inFirms, CERTAIN),
  ]
  for (const place of kept) state.keptWords.add(place)
  // 万里平手里 is neither 万里 nor 平手.
  const whole = told.flatMap(({ value }) => (value.length > 2 && !isWordToo(value) ? value : []))
  for (const word of state.keptWords) if (whole.some((name) => word.includes(name))) state.keptWords.delete(word)
}

const DEGREE = /(?:[很更最挺颇]|(?<!太)太|非常|十分|特别)$/
const TIME_BEHIND = /^(?:以[来前后]|之[前后初]|初期|前(?![来往去天几日晚妻夫男女面任期])|后(?![来天面妻母妈爸续悔怕]))/

/** 高明单方解约: better a word too many than a client's whole name. */
function isSubject(place: string, listed: ReadonlySet<string>): boolean {
  const [, name = ''] = /^\P{Script=Han}?(\p{Script=Han}{2,3})[^\P{Script=Han}的地得之后前]$/u.exec(place) ?? []
  return listed.has(name)
}

/** Whatever the sentence sounds like. `place` is a word with the characters on both sides. */
function namesSomebody(place: string, corpus: string, labelled: ReadonlySet<string>): boolean {
  const goesOn = (pattern: RegExp) => corpus.split(place).some((behind, index) => index > 0 && pattern.test(behind))
  const isCell = /^[\n\t|｜]/.test(place) && labelled.has(place.replace(/[\n\t|｜]/g, ''))
  // 原告方圆，被告方芳
  const isParty = /^告.*[，、。；]$/.test(place)
  // 健康说钱没到, where somebody is called 张健康. But 科学说明 is none of 张科学's.
  // 至许诺满十八周岁
  const isAged = place.endsWith('满') && goesOn(/^[十\d]/)
  const speaks = /^\P{Script=Han}?\p{Script=Han}{2}[说称讲]$/u.test(place) && !goesOn(/^[明法服理教谓呼号为解述究义]/)
  // 希望的老板, where a company has that name
  const hasStaff = place.endsWith('的') && goesOn(/^(?:老板|法人|财务|会计|律师)/)
  // 您太太贺兰女士
  const isTitled = goesOn(/^(?:女士|先生|小姐|律师|法官|老师|师傅)/)
  return isCell || isParty || isAged || speaks || hasStaff || isTitled
}

/** 东阳法院, 海宁市, 崇武镇 and 新迎小区 */
export const PLACE =
  /\p{Script=Han}{2}(?:[市县区镇]|小区|社区|街道|乡(?![下里亲])|(?:人民)?法院|检察院|公安|派出所|政府|路(?!上)|大道|火车站|机场|地铁)/gu
const BEHIND_IN = /[在到于从往至]\p{Script=Han}{1,2}[镇岛屿]/gu
/** But 现在建平不认了, and 责任在昆仑. */
const BEHIND_WORD = /(?<!现|责任|问题|过错)[在到于从往至]\p{Script=Han}{2}(?![家那这处说手名])/gu

const isWordToo = (name: string) => /^\p{Script=Han}/u.test(name) && (isOrdinaryWord(name) || isTown(name))
