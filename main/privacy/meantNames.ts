// All who are meant in a text: whom the user has told, whom the text gives away, and who is called by less than a name, such as 刘总,
// or by a word, such as 高兴.

import {
  type Address,
  callsAnybody,
  findAddresses,
  isPreposition,
  isSurnameTold,
  isTitle,
  readAddress,
} from './addresses'
import { isFamiliarTo, listCalledPersons } from './calledPersons'
import { brandOf, isOwnersName, listPartsOf, listTownBrands, tellsOnlyOf } from './companyForms'
import { type DoubtfulName, findDoubtfulNames, tellOwner } from './doubtfulNames'
import { countWordsWith } from './everydayWords'
import { surnameOf } from './givenNames'
import { areGoods } from './judgedNames'
import { listKnownNames } from './knownIdentifiers'
import { withSurnameInLetters } from './latinNames'
import type { MaskRules, MaskTerm } from './maskTerms'
import { findHeard, findHeardBrands, soundsLikeGivenName } from './misspelt'
import { EVERYDAY_SURNAMES, isFunctionWord } from './nameCharacters'
import { isOnlyFee } from './nameEdges'
import { A_NAME, joinWeights, MEANT, OF_CLIENT, OF_CLIENTS_NAME, weighPlaces } from './namePlaces'
import { type Discovery, hideNames, withoutCaseNumbers } from './partyDiscovery'
import { SURNAMES } from './partyWords'
import {
  hasClearEdges,
  hasTypicalGivenName,
  isOrdinaryWord,
  readPersonName,
  splitWords,
  startsWord,
} from './personShape'
import { findPlaceEnds, isTown, PROVINCE_INITIALS } from './places'
import { findSurnamesWithWords } from './surnamesWithWords'
import { isBetweenWords, isDictionaryWord, KIND, kindOfWord } from './textWords'
import { isTrade } from './trades'
import { findEach, findFirst, findSeparateWords } from './wordSearch'

/** What a pass knows before it gives out pseudonyms. */
export type PassNames = Pick<MaskRules, 'isStatuteVocabulary'> & {
  corpus: string
  told: readonly MaskTerm[]
  /** How the parties of other cases are called. */
  namesakes: readonly MaskTerm[]
  found: Discovery
}

export type MeantNames = {
  terms: MaskTerm[]
  /** Whoever is called by less than a name. */
  called: MaskTerm[]
  /** Words that may name somebody whom the user has told. */
  doubtful: DoubtfulName[]
}

export function findMeantNames(names: PassNames): MeantNames {
  const { corpus, told, isStatuteVocabulary } = names
  const persons = new Set(
    [...told, ...names.found.terms, ...names.found.called].flatMap(({ kind, value }) =>
      kind === 'person' ? [value, value.slice(surnameOf(value).length)] : [],
    ),
  )
  // 老三慧勇 tells which of them 慧勇 is.
  const isNamedBehind = (value: string, start: number) =>
    /^老[大二三四五六幺]$/.test(value) &&
    [2, 3].some((length) => persons.has(corpus.slice(start + 2, start + 2 + length)))
  const isCalled = ({ value }: MaskTerm) =>
    !isAppointment(value, corpus) &&
    Array.from(findEach(corpus, value)).some(
      // 后来叔公家
      (start) =>
        callsAnybody(corpus, start, value) &&
        !isNamedBehind(value, start) &&
        !beginsThing(corpus, start, value) &&
        !(UNCLE.test(value) && !isBetweenWords(corpus, start, start + value.length)),
    )
  const isSomebody = ({ value }: MaskTerm) => !/^老[a-z]{3}/.test(value) && !spellsSurname(value, corpus)
  const withWords = findSurnamesWithWords(names.found, told, corpus)
  const found = {
    ...names.found,
    terms: names.found.terms.filter((term) => isSomebody(term) && !withWords.has(term.value)),
    surnames: new Map([...names.found.surnames, ...withWords]),
    called: names.found.called.filter(isCalled).filter(isSomebody),
  }
  // 鑫鑫 is 金鑫, though he sounds like a firm.
  const isNickname = ({ value }: MaskTerm) =>
    /^(.)\1$/.test(value) && told.some((term) => term.kind === 'person' && term.value.endsWith(value.charAt(0)))
  // 方正 has signed for 合肥方正电气, though somebody may be called so.
  const brands = new Set(
    told.flatMap(({ kind, value }) => (kind === 'company' && !isOwnersName(value) ? brandOf(value) : [])),
  )
  const isFirm = ({ kind, value }: MaskTerm) =>
    kind === 'person' &&
    value.length > 1 &&
    brands.has(value) &&
    // But 老曹 runs 老曹宣纸.
    !readAddress(value) &&
    !names.found.labelled.has(value) &&
    !isIntroduced(value, corpus)
  const ofTheirKind = (term: MaskTerm): MaskTerm =>
    isNickname(term) ? { ...term, kind: 'person' } : isFirm(term) ? { ...term, kind: 'company' } : term
  const named = [...found.terms, ...found.called].map(ofTheirKind)
  const listNames = (kind: MaskTerm['kind']) => names.namesakes.flatMap((one) => (one.kind === kind ? one.value : []))
  const [givenNames, firms] = [found.weigh(listNames('person')), found.weighBegun(listNames('company'))]
  // 大海 is mostly a sea, though another case has a 吴大海.
  const isMeant = (weight = 0, value: string, least: number) =>
    weight > (value.length < 3 && isOrdinaryWord(value) ? MEANT_AS_TERM : least)
  const namesakes = names.namesakes.filter(({ kind, value }) =>
    kind === 'person' ? isMeant(givenNames.get(value), value, MAYBE_MEANT) : isMeant(firms.get(value), value, MEANT),
  )
  const others = withoutHalves([...findTyped(names), ...findToldParts(names), ...named, ...namesakes], told, corpus)
  const beside = findBesidePersons([...told, ...others], corpus)
  const known = [
    ...told,
    ...listKnownNames(corpus),
    ...[...others, ...beside].map((term) => ({ ...term, isFound: true })),
  ]
  const { meant, doubtful } = weighWords(names, findDoubtfulNames(known, corpus, isStatuteVocabulary))
  const alone = findLoneSurnames(found.surnames, known, corpus)
  // Where 刘老婆 may be the wife of either 刘, she stays somebody.
  const isLeft = ({ value }: MaskTerm) => withWords.has(value) && !alone.some((term) => term.value === value)
  const left = withoutHalves(names.found.terms.filter(isSomebody).filter(isLeft), known, corpus)
  const terms = [...known, ...meant, ...alone, ...left.map((term) => ({ ...ofTheirKind(term), isFound: true }))]
  const called = findCalledPersons(names, terms).filter(isCalled)
  // Tony 黄 is Tony too, and Jürgen Jürgen Hartwig, though Hartwig is a firm.
  const inLetters = [...terms, ...called].flatMap(({ kind, value }): MaskTerm[] => {
    const [, first = value] = /^(\p{Lu}\p{Ll}{2,}) ?\p{Script=Han}$/u.exec(value) ?? []
    const names = kind === 'person' ? [first, ...withSurnameInLetters(first, corpus)] : []
    return names.flatMap((name) => (name === value ? [] : { value: name, kind, isFound: true }))
  })
  return { terms: [...terms, ...called, ...inLetters], called: [...found.called, ...called], doubtful }
}

/** 老陈醋 is no 老陈. But 老金额外给了两万 tells of 老金, and 小游说 of 小游. */
function beginsThing(text: string, start: number, called: string): boolean {
  const [thing, next] = [text.slice(start + 1, start + 3), text.slice(start + 2, start + 4)]
  const isThing = /^\p{Script=Han}[^说讲问称在的是有要就还也都]$/u.test(thing) && kindOfWord(thing) === KIND.common
  return /^[老小].$/.test(called) && isThing && !isDictionaryWord(next)
}

/** 我姓肖，是小月肖, and 姓是木子李 */
const spellsSurname = (word: string, text: string) =>
  word.length === 3 &&
  SURNAMES.has(word.charAt(2)) &&
  Array.from(findEach(text, word)).every((start) =>
    /姓(?:的?是|.[，,]?(?:就?是)?)$/.test(text.slice(Math.max(0, start - 5), start)),
  )

/** 惠民 in 惠军、惠民、拓文斌: whoever is listed beside somebody is a person too, if he has a surname. */
function findBesidePersons(known: readonly MaskTerm[], text: string): MaskTerm[] {
  const persons = new Set(known.flatMap(({ kind, value }) => (kind === 'person' ? value : [])))
  const values = new Set(known.map(({ value }) => value))
  const givenNames = new Set([...persons].map((name) => name.slice(surnameOf(name).length)))
  // 向红案 is about 向红, and 经志强、水生双方协商 about 李志强.
  const isKnown = (value: string) => {
    const rest = value.slice(1)
    const isInSentence = isFunctionWord(value.charAt(0)) || /[经应连]/.test(value.charAt(0))
    return (
      values.has(value) ||
      values.has(value.slice(0, 2)) ||
      (isInSentence && rest.length > 1 && (persons.has(rest) || givenNames.has(rest)))
    )
  }
  const isPerson = (names: readonly string[]) => names.some((name) => persons.has(name))
  return Array.from(text.matchAll(LISTED)).flatMap(({ index, 0: value }): MaskTerm[] => {
    const end = index + value.length
    const before = isPerson([2, 3, 4].map((length) => text.slice(Math.max(0, index - 1 - length), index - 1)))
    const behind = isPerson([2, 3, 4].map((length) => text.slice(end + 1, end + 1 + length)))
    const isListed =
      (before && text.charAt(index - 1) === '、' ? 1 : 0) + (behind && text.charAt(end) === '、' ? 1 : 0) >
      (isOrdinaryWord(value) ? 1 : 0)
    return isListed && SURNAMES.has(value.charAt(0)) && !isTitle(value) && !isKnown(value)
      ? [{ value, kind: 'person' }]
      : []
  })
}

const LISTED =
  /(?<=^|[\s，。；：（“、])\p{Script=Han}{2,3}(?=[、，。；：）”\s和与及]|$|[一二三四五六七八九十两]+[人个位])/gmu

/** Where all of 郝保 is 郝保平, he is nobody else. */
function withoutHalves(found: readonly MaskTerm[], told: readonly MaskTerm[], text: string): MaskTerm[] {
  const values = [...told, ...found].flatMap(({ value }) => (value.length > 1 ? value : []))
  const whole = new Set(findSeparateWords(text, values).map(({ word }) => word))
  return found.filter(({ value }) => whole.has(value) || findFirst(text, value) < 0)
}

/** 法定代表人方正 */
const isIntroduced = (word: string, text: string) =>
  Array.from(findEach(text, word)).some((start) =>
    /(?:代表人|负责人|经营者|联系人|老板|店主|[厂院校站所]长|经理|股东|董事|证人|会计|叫|@)[:：是叫]?$/.test(
      text.slice(Math.max(0, start - 5), start),
    ),
  )

const UNCLE = /^.[叔伯哥姐姨婶]$/

/** As somebody heard or typed them: 雷三美 for 雷三妹, 兰庭 for 澜庭. */
function findTyped({ corpus, told, found }: PassNames): MaskTerm[] {
  const heard = findHeard([...told, ...found.terms], corpus).map(([value]) => value)
  const given = found.unsure.filter((word) => told.some(({ value }) => soundsLikeGivenName(value, word)))
  const brands = told.flatMap(({ kind, value }) => (kind === 'company' ? brandOf(value) : []))
  const alike = [...found.weigh(findHeardBrands(brands, corpus))]
  return [
    ...[...heard, ...given].map((value): MaskTerm => ({ value, kind: 'person' })),
    ...alike.flatMap(([value, weight]): MaskTerm[] => (weight > HEARD ? [{ value, kind: 'company' }] : [])),
  ]
}

/** And one that only sounds like it. */
const HEARD = 0.1
/** 建设要求退钱, and 建设要求 in any statute. */
const MEANT_AS_TERM = 0.5
/** Where the reader sees a company, and the user has told of one with that in its name: 旺角 is 哈尔滨冰城旺角商业管理有限公司, and a place. */
function findToldParts({ corpus, told, found }: PassNames): MaskTerm[] {
  const companies = told.flatMap(({ kind, value }) => (kind === 'company' ? value : []))
  const persons = told.flatMap(({ kind, value }) => (kind === 'person' ? value : []))
  const isPartOf = (word: string, company: string) =>
    word === brandOf(company) || (company.slice(findPlaceEnds(company)[0]).includes(word) && !company.startsWith(word))
  return found.names.flatMap(({ kind, word, least }): MaskTerm[] => {
    const isPart =
      kind === 'company' &&
      word.length > 1 &&
      // 年公寓 of 老年公寓
      startsWord(corpus, findFirst(corpus, word)) &&
      !isTrade(word) &&
      !isOrdinaryWord(word) &&
      !isFamiliarTo(word, persons) &&
      // 陈皮 is a word elsewhere in the text.
      least > 0.05 &&
      companies.some((company) => isPartOf(word, company) && !tellsOnlyOf(company, word))
    return isPart ? [{ value: word, kind }] : []
  })
}

/** From here on the user is asked. */
const MAYBE_MEANT = 0.05

/** The words among the short names of whom the user has told: 高兴, 小费 for 费宁, 东方 for a company. */
function weighWords({ corpus, told, found }: PassNames, doubtful: readonly DoubtfulName[]) {
  // 祝福 is the owner of 祝福烧烤店.
  const persons = new Set(told.flatMap(({ kind, value }) => (kind === 'person' ? value.trim() : [])))
  const rare = listWordNicknames(told).filter(
    ({ text }) => corpus.includes(text) && !persons.has(text) && !isOnlyFee(text, corpus),
  )
  // 老孟 is 孟凡军 rather than his 老孟家炒鸡店.
  const isOwner = (text: string) =>
    isFamiliarTo(text, [...persons]) ||
    (/^老.$/.test(text) && [...persons].some((name) => name.startsWith(text.slice(1))))
  const words = [...doubtful.filter(({ text }) => !persons.has(text)), ...rare].filter(
    ({ kind, text }) => kind === 'person' || !isOwner(text),
  )
  const weights = new Map([
    ...found.weighBegun(words.flatMap(({ text, kind }) => (kind === 'company' ? text : []))),
    // The reader has learnt 建国 as the rest of 俞建国.
    ...found.weigh(words.flatMap(({ text, kind }) => (kind === 'person' ? text : []))),
  ])
  for (const { text } of words) if (found.labelled.has(text)) weights.set(text, 1)
  // 兴业 is 泉州兴业运输 in 兴业、鼎川均未到庭, and 四方 昆山四方食品 in 他在四方上班.
  const withoutNames = hideNames(corpus, [...told])
  for (const { text, kind, owner, isLikely } of words) {
    if (kind === 'person' || text !== brandOf(owner) || found.labelled.has(text)) continue
    const [ofWord, ofPlace] = [weights.get(text) ?? 0, weighPlaces(text, withoutNames)]
    if (isLikely) weights.set(text, joinWeights(ofWord, ofPlace, isSentenceKind(text) ? OF_CLIENT : OF_CLIENTS_NAME))
    else weights.set(text, isTown(text) && ofPlace > A_NAME ? 1 : Math.max(ofWord, joinWeights(ofWord, ofPlace)))
  }
  const isAbove =
    (least: number) =>
    ({ text, owner, isTerm }: DoubtfulName) =>
      (weights.get(text) ?? 0) > (isBorneOut(text, owner, corpus) ? BORNE_OUT : isTerm ? MEANT_AS_TERM : least)
  // Somebody's 胜利 is a client only where little else can be meant.
  const isOtherClient = ({ kind, isLikely }: DoubtfulName) => kind === 'person' && isLikely
  const meant = words
    .filter((one) => isAbove(isOtherClient(one) ? MEANT_AS_TERM : MEANT)(one))
    .map(({ text, kind }): MaskTerm => ({ value: text, kind, isFound: true }))
  // 争取和平解决 may be about 李和平, but 国庆节 not about 冯国庆. 水泥 is what 桂中水泥 sells, and 交投 mostly 湖北交投.
  const isClear = ({ kind, text }: DoubtfulName) =>
    kind === 'company'
      ? !isTrade(text)
      : Array.from(findEach(corpus, text)).some((start) => {
          const end = start + text.length
          return hasClearEdges(corpus, start, end) && !isDictionaryWord(corpus.slice(start, end + 1))
        })
  const mayBeMeant = doubtful.filter(
    (one) => !one.isTerm && ((!one.isLikely && isClear(one)) || isAbove(MAYBE_MEANT)(one)),
  )
  return { meant, doubtful: [...mayBeMeant, ...rare.filter(isAbove(MAYBE_MEANT))] }
}

/** 明天 and 希望 stand in any text. */
const isSentenceKind = (word: string) => [KIND.time, KIND.verb, KIND.manner].includes(kindOfWord(word))

/** Where 怀化移动 stands, 移动 is mostly the same. The whole name tells nothing of that. */
function isBorneOut(word: string, owner: string, text: string): boolean {
  return Array.from(findEach(text, word)).some((start) => {
    const end = start + word.length
    const around = [text.slice(Math.max(0, start - 2), end), text.slice(start, end + 2)]
    const towns = [text.slice(Math.max(0, start - 2), start), text.slice(end, end + 2)]
    return towns.some((town, index) => isTown(town) && owner.includes(town) && !owner.includes(around[index] ?? ''))
  })
}

const BORNE_OUT = 0.004

/** 九州 and 通达 of 湖北九州通达汽车租赁有限公司. */
function listHalves(company: string): string[] {
  const brand = brandOf(company)
  const start = company.indexOf(brand)
  const [first, second] = [company.slice(start, start + 2), company.slice(start + 2, start + 4)]
  const isOne = brand.length === 4 || (brand.length === 2 && !isTrade(second) && isOrdinaryWord(second))
  return isOne && company.endsWith('公司') ? [first, second].filter((half) => !tellsOnlyOf(company, half)) : []
}

/** 小费 may be 费宁, 小雪 韩雪, 远远 贾思远, and 兴隆 a company or a town. Nobody is asked about each hour and each town. */
function listWordNicknames(told: readonly MaskTerm[]): DoubtfulName[] {
  return told.flatMap(({ value, kind, isLikely }): DoubtfulName[] => {
    const [first, last] = [value.charAt(0), value.slice(-1)]
    const nicknames = [`老${first}`, `小${first}`, `小${last}`, `大${last}`, `${last}子`, last + last].filter(
      isOrdinaryWord,
    )
    // 湖北 is no name of 湖北交通投资集团.
    const brands = listTownBrands(value).filter((town) => !PROVINCE_INITIALS.has(town))
    // Somebody lives in 阳光花园, and no case tells of its owners.
    const parts = isLikely && /业主委员会$|业委会$/.test(value) ? [] : listPartsOf(value)
    const words = kind === 'company' ? [...brands, ...parts] : nicknames
    const describe = (text: string, isTerm = false) => ({
      text,
      kind,
      owner: value,
      reason: tellOwner(value),
      canAddTerm: true,
      isTerm,
      isLikely,
    })
    // 通达 may be 九州通达, and is mostly a word.
    const halves = kind === 'company' ? listHalves(value) : []
    return [...words.map((text) => describe(text)), ...halves.map((text) => describe(text, true))]
  })
}

/** 綦第一次笔录, where 綦小军 is the only 綦, and 答（坚）for 冼志坚. Where the user has told of one who isn't named here, it may be either. */
function findLoneSurnames(surnames: Discovery['surnames'], known: readonly MaskTerm[], corpus: string): MaskTerm[] {
  const persons = new Set(known.flatMap(({ kind, value }) => (kind === 'person' && !readAddress(value) ? value : [])))
  const told = new Set(
    known.flatMap(({ value, isFound, isLikely }) => (persons.has(value) && !isFound && !isLikely ? value : [])),
  )
  // 庞记 is the shop of 庞志勇.
  const brands = known.flatMap(({ kind, value }) => (kind === 'company' ? brandOf(value) : []))
  const addresses = Array.from(surnames.values(), ({ address }) => address).filter(
    ({ core, after }) => !brands.includes(core + after),
  )
  const unsure = new Set([...surnames.values()].flatMap(({ address, likelihood }) => (likelihood > 0.9 ? [] : address)))
  return [...addresses, ...findRareSurnames(told, persons, corpus), ...findInitials(persons, told, corpus)].flatMap(
    (address) => {
      const value = address.before + address.core + address.after
      // 方梅与 is 方梅 and somebody else, and 在鲁老 of 鲁老四 too.
      if (
        /^[老某]$/.test(address.after) ||
        /^[老小]$/.test(address.before) ||
        [...persons].some((name) => value.includes(name))
      )
        return []
      const bySurname = listCalledPersons(address, [...persons])
      // 签个“丁”字
      if (/[字]$/.test(address.after) || [`${value}字`, `${value}一个字`].some((place) => corpus.includes(place)))
        return []
      // 雪还在下 names no 韩雪.
      if (bySurname.every((name) => !name.startsWith(address.core)) && unsure.has(address)) return []
      // 志勇 is 吴志勇.
      const owners =
        bySurname.length > 0 ? bySurname : [...persons].filter((name) => name.slice(1).endsWith(address.core))
      // Below a letter somebody signs who isn't named in it.
      const isSigned = address.before.includes('\n')
      const isPresent = owners.some((person) =>
        [person, person.slice(surnameOf(person).length)].some((form) => form.length > 1 && corpus.includes(form)),
      )
      return (bySurname.length > 0 || owners.length === 1) && (isPresent || isSigned)
        ? [{ value, kind: 'person' as const, isFound: true, address: { ...address, isSurname: bySurname.length > 0 } }]
        : []
    },
  )
}

/** 邓全责 tells of a party, since hardly a word begins like that. 邓小平 is another. 毕占51% tells of one too. */
function findRareSurnames(told: ReadonlySet<string>, persons: ReadonlySet<string>, corpus: string): Address[] {
  const present = [...told]
    .filter((name) => corpus.includes(name) && surnameOf(name).length === 1)
    .map((name) => name.charAt(0))
  const surnames = new Set(present.filter((first) => countWordsWith(first) < 20 && !EVERYDAY_SURNAMES.has(first)))
  if (present.length === 0) return []
  const rare = surnames.size > 0 ? `[${[...surnames].join('')}]|` : ''
  const alone = new RegExp(
    `(^|.)(${rare}(?<![^\\s，,。；;、：:])[${present.join('')}](?=${SHARE}))(\\p{Script=Han})`,
    'gsu',
  )
  return Array.from(corpus.matchAll(alone)).flatMap(({ index, 1: before = '', 2: core = '', 3: after = '' }) => {
    const start = index + before.length
    const behind = corpus.slice(start, start + 12)
    const name = readPersonName(behind)
    // 邓某 is whom a judgment hides, 邓总 is found as such, and 汤显祖 is one word. 汤家 is a family, and 韦记 a shop.
    const isCalled = [2, 3].some((length) => {
      const address = readAddress(behind.slice(0, length))
      // 向占70% tells of 向, and not of somebody who is called 占.
      return address !== null && address.before !== core
    })
    const isWhole = name !== null && hasTypicalGivenName(name)
    const isOther =
      /[某记秘家]/.test(after) ||
      // 姓邓的 may stay: his pseudonym has the surname too. And 老邓 is found as such.
      isSurnameTold(corpus, start) ||
      /[老小尕]/.test(before) ||
      // 洪都大道
      /^..{0,3}(?:大道|[路街巷镇村乡县区市山河湖江桥])/.test(behind) ||
      [...persons].some((person) => person.startsWith(core + after)) ||
      isCalled ||
      isWhole ||
      splitWords(behind)[0] !== core ||
      !(BEFORE_SOMEBODY.test(before) || startsWord(corpus, start))
    // Blanks are no part of a name.
    return isOther ? [] : [{ before: before.trim(), core, after, isSurname: true }]
  })
}

/** What somebody has or gives. */
const SHARE = '(?:[占出持欠]|认缴|出资|持股|分得) ?[\\d一二两三四五六七八九十百]'
const BEFORE_SOMEBODY = /[\s和与给跟找问向叫对让由被是欠在把]/

/** The 戴 of “戴-离婚”, where 戴文静 is somebody, and the 蕾 of 【批注蕾：…】 for a client. Between signs 方 and 单 may mean anything. */
function findInitials(persons: ReadonlySet<string>, told: ReadonlySet<string>, corpus: string): Address[] {
  const surnames = [...persons].map((name) => name.charAt(0)).filter((first) => !EVERYDAY_SURNAMES.has(first))
  const given = [...told].map((name) => name.slice(-1)).filter((last) => countWordsWith(last) < MANY_WORDS)
  const initials = new Set([...surnames, ...given])
  const all = new Set([...persons].map((name) => name.charAt(0)))
  const read = (pattern: RegExp, known: ReadonlySet<string>) =>
    Array.from(corpus.matchAll(pattern), ([, before = '', core = '', after = '']) => ({
      before,
      core,
      after,
      isSurname: true,
    })).filter(({ core }) => known.has(core))
  const signs = new Set([...told].map((name) => name.slice(-1)))
  const misters = new Set([...told].map((name) => name.charAt(0)).filter((first) => !isOrdinaryWord(`${first}生`)))
  return [...read(ALONE, initials), ...read(SPEAKING, all), ...read(SIGNED, signs), ...read(MISTER, misters)]
}

/** 雯 and 蕾 hardly stand for anything but a name. */
const MANY_WORDS = 10
/** 被告楼：没谈成 */
const SPEAKING = /([原被]告|申请人|上诉人|第三人|证人)(\p{Script=Han})([:：])/gu
/** 1月庄生来番禺, where 生来 is a word */
const MISTER = /(^|[^\p{Script=Han}]|[年月日天])(\p{Script=Han})(生)(?=来(?![就便的]))/gu
/** 翠 below a letter, for somebody who is told as 王小翠 */
const SIGNED =
  /(\S\s{0,9}\n\s{0,9})(?![是否有无男女])(\p{Script=Han})()(?=\s{0,9}(?:$|\n\s{0,9}(?:\d{4}[年./-]|二[〇○零]|\d{1,2}[月.]\d)))/gu
/** But （一） counts, whoever is called 一诺. */
const ALONE =
  /((?:批注|[“"「（(【/_—-]))(?![一二三四五六七八九十甲乙丙丁戊己上中下])(\p{Script=Han})([”"」）)】/_:：-])/gu

/** 到公司上班，任会计，月薪七千, and 廖凯任副总, but not 找任会计 */
function isAppointment(called: string, text: string): boolean {
  // But 任女士的房子 tells of 任晓燕.
  if (!called.startsWith('任') || /(?:女士|先生|小姐|太太|师傅|[哥姐叔姨])$/.test(called)) return false
  const parts = text.split(called)
  return parts.every((part, index) => {
    const isBehind = index === 0 || /^(?:[，,。；、的\s]|一职|$)/.test(part)
    return isBehind && (index === parts.length - 1 || /(?:^|[^找跟和给问向对是被叫让请与同])$/.test(part))
  })
}

/** 招商经理 calls nobody 商经理. */
const POSSIBLE = 0.15
/** 刘工 is an engineer, and 漆工 anybody who paints. Nor is there anybody behind 小米, unless somebody is called 米. */
const LIKELY = 0.5

/** 刘总 and 琳姐, whoever they are. */
function findCalledPersons({ corpus, found, isStatuteVocabulary }: PassNames, names: MaskTerm[]): MaskTerm[] {
  const persons = names.flatMap(({ kind, value }) => (kind === 'person' ? value.trim() : []))
  // 素珍女士 is no 珍女士.
  const given = persons.flatMap((name): MaskTerm[] =>
    /^\p{Script=Han}{3}$/u.test(name) && !isOrdinaryWord(name.slice(1))
      ? [{ value: name.slice(1), kind: 'person' }]
      : [],
  )
  // 明康老板 runs 明康, and is no 康老板.
  const brands = names.flatMap(({ kind, value, isFound }): MaskTerm[] =>
    kind === 'company' && !isFound && brandOf(value).length > 1 ? [{ value: brandOf(value), kind }] : [],
  )
  const addresses = new Set(
    findAddresses(withoutCaseNumbers(hideNames(corpus, [...given, ...names, ...brands])), persons, isStatuteVocabulary),
  )
  const weights = found.weigh([...addresses])
  const surnames = new Set(persons.map((name) => name.charAt(0)))
  const toldSurnames = new Set(
    names.flatMap(({ kind, value, isFound }) => (kind === 'person' && !isFound ? surnameOf(value) : [])),
  )
  const isLikely = (value: string) => {
    const isKnown = surnames.has(value.replace(/^[老小]/, '').charAt(0))
    const isWord =
      /^.工$/.test(value) || (/^[老小].$/.test(value) && (isOrdinaryWord(value) || isDictionaryWord(value)))
    const least = isWord && !isKnown ? LIKELY : POSSIBLE
    return /(?:先生|女士)$/.test(value) || ((weights.get(value) ?? 1) > least && !areGoods(value, corpus))
  }
  // 查工 is in statutes for 检查工作. Where 查文斌 is told, the reader knows better.
  const read = found.names.flatMap(({ kind, word, most }) => {
    const address = kind === 'person' && most > LIKELY && !isOrdinaryWord(word) ? readAddress(word) : null
    const isTold = address?.isSurname && address.after && toldSurnames.has(address.core)
    return isTold && !persons.includes(word) && standsForSomebody(word, corpus) ? word : []
  })
  // 老三 beside 揭老三, but neither 他家老三 nor 老三样
  const byBirth = [...new Set([...persons, ...addresses])].flatMap((value) =>
    /^.老[三四五六幺]$/.test(value) ? value.slice(1) : [],
  )
  const alone = byBirth.filter(
    (value, index) =>
      !byBirth.includes(value, index + 1) &&
      byBirth.indexOf(value) === index &&
      !new RegExp(`[家们]的?${value}|${value}[样届篇件]`).test(corpus),
  )
  return [...new Set([...[...addresses].filter(isLikely), ...read, ...alone])].map((value) => ({
    value,
    kind: 'person',
    isFound: true,
  }))
}

/** 和孃孃想把院子收回来 tells of 和丽珍, and 和老板谈了三次 of any 老板. */
const standsForSomebody = (called: string, text: string) =>
  Array.from(findEach(text, called)).some((start) => {
    const behind = text.slice(start + called.length, start + called.length + 2)
    const isSubject = called.startsWith('和') && !/\p{Script=Han}/u.test(text.charAt(start - 1))
    return isSubject ? !WITH_WHOM.test(behind) : !isPreposition(called, behind)
  })

const WITH_WHOM = /^[都也又]?[谈说聊商吵签约见沟联合打离一]/
