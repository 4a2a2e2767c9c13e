// How names stand in a text: what is left out of a company's name, how a person's name is printed, and which pseudonym
// each would get.

import type { SubjectKind } from '../../shared/folders/folders'
import { type Address, frameOf, isFamiliar, readAddress } from './addresses'
import { type Called, createPersonSearch, isByBirth, isOfficial, listCalledPersons } from './calledPersons'
import { committeeOf, seatOf } from './committees'
import {
  abbreviate,
  brandOf,
  findCompanyForms,
  findTradeForms,
  isTakenFrom,
  isTradeForm,
  listLongerForms,
  tellsOnlyOf,
} from './companyForms'
import { findGivenNames, standsForPerson, surnameOf } from './givenNames'
import { findInstitutionForms, isCutDown } from './institutionForms'
import { isPublic } from './judgedNames'
import { findLatinForms, frameTitles } from './latinForms'
import { findLatinOwners } from './latinPersons'
import { addShortNames } from './latinShortNames'
import { findTranscribed } from './latinTranscripts'
import { findMarkedForms } from './markedNames'
import type { MaskTerm } from './maskTerms'
import { isForeignName, isMinorityName, isTransliterated } from './minorityNames'
import {
  findHalfHidden,
  findHeard,
  findHeardFirms,
  findHeardGivenNames,
  findMisspelt,
  listOtherPrints,
  soundsAlike,
  tellsApart,
} from './misspelt'
import { EVERYDAY_SURNAMES, isGivenCharacter } from './nameCharacters'
import { isOnlyFee } from './nameEdges'
import { COMPOUND_SURNAMES, characters, SURNAMES } from './partyWords'
import { hasTypicalGivenName, isOrdinaryWord, readPersonName } from './personShape'
import { PROVINCE_INITIALS } from './places'
import type { PseudonymWish } from './pseudonyms'
import { divideIntoWords, isDictionaryWord } from './textWords'
import { createPairFilter, findEach, findFirst, findSeparateWords, findWords, type Place } from './wordSearch'

export type FoundName = {
  kind: SubjectKind
  /** As it is listed. */
  value: string
  /** What an answer gets. */
  answer: string
  /** All forms that the text may have, the listed one too. */
  forms: string[]
  /** What stays of some forms around the pseudonym: 总 of 刘总. */
  frames: ReadonlyMap<string, Frame>
  wish: PseudonymWish
}

export type Frame = Pick<Address, 'before' | 'after'>

/** The names that `corpus` holds in some form, or all when it is empty. What is in `known` has its replacement: of such a name, only
 *  its other forms come back. */
export function findNames(
  terms: MaskTerm[],
  corpus: string,
  known: ReadonlyMap<string, string>,
  isStatuteVocabulary: (term: string) => boolean,
): FoundName[] {
  const candidates = listCandidates(terms, corpus)
  const present = new Set(
    findWords(
      corpus,
      candidates.flatMap(({ forms }) => forms),
    ).map(({ word }) => word),
  )
  const listed = new Set(terms.map((term) => term.value.trim()))
  const told = new Set(terms.flatMap((term) => (term.isFound ? [] : term.value.trim())))
  const likely = new Set(terms.flatMap((term) => (term.isLikely ? term.value.trim() : [])))
  const taken = new Set(known.keys())
  const generations = new Set(
    terms.flatMap(({ kind, value }) =>
      kind === 'person' && /^\p{Script=Han}{3}$/u.test(value) ? value.charAt(1) : [],
    ),
  )
  const toldCompanies = terms.flatMap((term) => (term.kind === 'company' && !term.isFound ? term.value.trim() : []))
  let companyIndex = 0
  return candidates.flatMap(({ value, forms, frames = NO_FRAMES, kind, ordinal, isUnclear }) => {
    if (taken.has(value) && !known.has(value)) return []
    const isTold = told.has(value) || known.has(value)
    // 建设工程有限公司 may be the end of a name that was not seen whole. 中国银行 stands in statutes and is somebody, and so does
    // the 人和物业 of 物业使用人和物业服务企业.
    const isSomebody = (form: string) =>
      listed.has(form) ||
      form.startsWith('中国') ||
      // 国家电网 and 交通银行 lack nothing but the legal form.
      (isTold && value.startsWith(form) && ONLY_LEGAL_FORM.test(value.slice(form.length))) ||
      (isTold && !isOrdinaryWord(form.slice(0, 2))) ||
      // 东方公司 is named in some statute.
      (isTold && form === `${brandOf(value)}公司`)
    // Statutes have 交大 in 移交大会 alone, and 中医院 of all towns. But 精神卫生法 names no 精神卫生中心.
    const isShort = (form: string) =>
      (isCutDown(value) && (!value.includes(form) || value.endsWith(form))) ||
      (isTold && (isTradeForm(form, value) || abbreviate(value).includes(form)))
    const isLegalTerm = (form: string) => !isSomebody(form) && !isShort(form) && isStatuteVocabulary(form)
    const own = forms.filter(
      (form) => !taken.has(form) && !(kind === 'company' && present.has(form) && isLegalTerm(form)),
    )
    const written = own.filter((form) => present.has(form))
    if (corpus && !written.length) return []
    for (const form of own) taken.add(form)
    // Somebody else may be called 鼎川公司 or 云鹤 too: of a name that the user hasn't told, an answer says no more than the text.
    const short = written.every((form) => form.length < value.length) ? written[0] : undefined
    const answered = (!isTold && short) || value
    if (isUnclear) {
      // An answer says no more of him than the text.
      return { kind, value, answer: value, forms: own, frames, wish: { stem: value, place: 0, isUnclear } }
    }
    if (kind === 'person') {
      // 国英 is a sister of 沈国良, and has no surname here.
      const isSibling =
        !isTold && value.length === 2 && EVERYDAY_SURNAMES.has(value.charAt(0)) && generations.has(value.charAt(0))
      // 洪满妹 is on the roster.
      const isWhole = isTold && value.length > 2 && SURNAMES.has(value.charAt(0)) && !readAddress(value)?.isSurname
      const stem = isWhole ? `${surnameOf(value)}某` : isSibling ? '小' : stemOf(value)
      const answer = (likely.has(value) && short) || answered
      return { kind, value: answered, answer, forms: own, frames, wish: { stem, place: 0 } }
    }
    const isPlaced = ordinal !== undefined && Number.isInteger(ordinal) && ordinal >= 0
    const place = isPlaced ? ordinal : known.has(value) ? 0 : companyIndex++
    const owners = isTold ? [] : toldCompanies.filter((name) => name.includes(value) && brandOf(name).startsWith(value))
    return { kind, value: answered, answer: answered, forms: own, frames, wish: { stem: '', place, owners } }
  })
}

const ONLY_LEGAL_FORM = /^(?:集团)?(?:股份)?有限(?:责任)?公司$/
const NO_FRAMES: ReadonlyMap<string, Frame> = new Map()

/** 李某, or 小 for 琳姐 and 春桃, whose surnames nobody knows. */
function stemOf(name: string): string {
  const surname = surnameOf(name)
  if (COMPOUND_SURNAMES.has(surname) && surname !== name && !readAddress(name)?.isSurname) return `${surname}某`
  const address = readCalledName(name)
  // 凤姐 and 小凤 hardly have the surname 凤.
  const isGiven = address && (isFamiliar(address.after) || !address.after) && MOSTLY_GIVEN.has(address.core)
  if (address) return address.isSurname && !isGiven && !/[a-z]/i.test(address.core) ? `${address.core}某` : '小'
  const isMadeOfWords =
    !isMinorityName(name) && divideIntoWords(name).every((part) => part.length > 1 && isDictionaryWord(part))
  // 云淡风轻 and 爱吃的小熊猫 write in a chat, and have no surname. But 白巴特尔, 佐藤健一 and 冼什么辉 are called so.
  if (/^[\p{Script=Han}a-z]{4,}$/iu.test(name)) {
    const isName = isForeignName(name) || hasTypicalGivenName(name.slice(1)) || name.startsWith('什么', 1)
    return isName && !isMadeOfWords ? `${surname}某` : '小'
  }
  // Nor has 小贵州, or 胖头鱼.
  const isPlain =
    name.length > 2 && !/^[小老]/.test(name) && !isMadeOfWords && !/[^\p{Script=Han}·•\s]/u.test(name.slice(1))
  return SURNAMES.has(name.charAt(0)) || isPlain || !/^\p{L}/u.test(name) ? `${surname}某` : '小'
}

/** Surnames that stand more often in given names. */
const MOSTLY_GIVEN = characters('凤兰花云明春秋红香燕月冬玉芳英秀梅珍喜贵银')

/** Null for a whole name: 李英子 is no 英子, and 冯二娃 and 林秀姑 are called so in their papers. 水生叔 is 练水生. */
function readCalledName(name: string, givenNames: ReadonlySet<string> = new Set()): Address | null {
  // 春生 is 韦春生, and no 春 with a title. But 老三 is 戚老三.
  if (givenNames.has(name) && !isByBirth(name)) return null
  if (COMPOUND_SURNAMES.has(name)) return { before: '', core: name, after: '', isSurname: true }
  // 长海叔 is 孙长海, though 长 may stand for anybody's eldest.
  const [core, after] = [name.slice(0, 2), name.slice(2)]
  if (givenNames.has(core) && isFamiliar(after)) return { before: '', core, after, isSurname: false }
  const address = readAddress(name) ?? readNickname(name)
  if (address && givenNames.has(address.core)) return address
  const isFamily =
    SURNAMES.has(name.charAt(0)) &&
    /^.(?:[大二三四五六七八九小幺细金银春冬阿亚水][妹娃弟仔丫]|.[公婆姑舅爹兄])$/.test(name)
  const isWhole =
    name.length > 2 && !address?.isSurname && (isFamily || (readPersonName(name) === name && hasTypicalGivenName(name)))
  return isWhole ? null : address
}

/** 磊哥不加班 is 磊哥, and 跑单王老曹 老曹, and no word of the rest goes out. */
function readNickname(name: string): Address | null {
  if (!/^\p{Script=Han}{4,}$/u.test(name) || isTransliterated(name)) return null
  const last = readAddress(/[老小阿].$/.exec(name)?.[0] ?? '')
  if (last) return { ...last, before: '' }
  const [address] = [3, 2].flatMap((length) => readAddress(name.slice(0, length)) ?? [])
  // 阿苦尔布 and 阿苏木呷 are no 阿苦 and no 阿苏.
  const isYi = name.length === 4 && name.startsWith('阿') && !isDictionaryWord(name.slice(2))
  const isNickname = address && !address.isSurname && !isYi && (address.after !== '' || isGivenCharacter(address.core))
  return isNickname ? { ...address, before: '', after: '' } : null
}

type Candidate = MaskTerm & {
  forms: string[]
  frames?: ReadonlyMap<string, Frame>
  /** For 刘总, where several are called 刘. */
  isUnclear?: boolean
}

function listCandidates(terms: MaskTerm[], corpus: string): Candidate[] {
  // 张　三 is printed with a blank.
  const spacedNames = findSpacedNames(corpus)
  const mayStand = corpus ? createPairFilter(corpus, ...spacedNames.keys()) : () => true
  const isWritten = (form: string) => findFirst(corpus, form) >= 0
  const latinForms = findLatinForms(terms, corpus)
  const hidden = findHalfHidden(
    terms.filter(({ isFound }) => !isFound),
    corpus,
  )
  const heard = [...findHeard(terms, corpus), ...hidden].map(([, owner]) => owner)
  const abbreviated = terms.flatMap(({ value }) => (abbreviate(value).some(isWritten) ? value : []))
  const institutions = terms.flatMap(({ kind, value, isFound }) => (kind === 'company' && !isFound ? value.trim() : []))
  // 母婴护理 is nobody's name where nothing tells that one who sells it is meant.
  const firms = terms.filter(({ kind, isLikely }) => kind === 'company' && !isLikely)
  // 禾朵 is 广西禾朵教育咨询有限公司 rather than 禾苗朵朵幼儿园, and no hospital is 安禾集团.
  const brands = new Set(institutions.map(brandOf))
  const mayBeCalled = ([form, owner]: [string, string]) =>
    !brands.has(form) && (!form.endsWith('集团') || owner.includes('集团'))
  const institutionForms = new Map([
    ...findTradeForms(firms, corpus),
    ...[...findInstitutionForms(institutions, corpus)].filter(mayBeCalled),
    ...findHeardFirms(
      institutions.map((name) => ({ name, brand: brandOf(name) })),
      corpus,
    ),
  ])
  const meant = new Set([
    ...latinForms.keys(),
    ...findNicknamed(terms),
    ...heard,
    ...findHeardGivenNames(terms),
    ...abbreviated,
    ...institutionForms.values(),
    ...findCutDown(terms),
  ])
  const listed = new Set(
    terms.flatMap(({ kind, value, isFound }) => (kind === 'person' && !isFound ? value.trim() : [])),
  )
  const seen = new Set<string>()
  const names = terms
    .map((term) => ({ ...term, value: term.value.trim() }))
    // 温馨 is on the roster, whatever a sentence sounds like.
    .filter(({ kind, value, isFound }) => !(isFound && kind === 'company' && listed.has(value)))
    .filter(({ value }) => value.length > 1 && (mayStand(value) || meant.has(value)))
    // A party may be on several rosters.
    .filter(({ kind, value }) => !seen.has(kind + value) && seen.add(kind + value))
  // 周建军 is on the roster beside 建军蹄花店.
  const givenNames = new Set([...listed].map((name) => name.slice(surnameOf(name).length)))
  // 祝福 may be on the roster beside 祝福烧烤店.
  const people = names.filter(
    ({ kind, value, isFound }) =>
      kind === 'person' &&
      (isPerson(value) || (!isFound && (value.length < 4 || isTransliterated(value))) || givenNames.has(value)),
  )
  const companies = names.filter(({ kind }) => kind === 'company')
  const others = names.filter((term) => !people.includes(term)).map(({ value }) => value)
  const toldCompanies = new Set(companies.flatMap(({ value, isFound }) => (isFound ? [] : value)))
  // 老郏 and 甘姐 are persons, also beside 老郏布店. But 小鹿 is 小鹿教育科技有限公司, if nobody is called 鹿.
  const isNickname = (form: string, owner: string) =>
    // 珊珊 is 余佩珊 rather than her 珊珊童装店.
    (/^(.)\1$/.test(form) && people.some(({ value }) => value !== form && value.endsWith(form.charAt(0)))) ||
    ((/^[老小阿].$/.test(form) || isFamiliar(readAddress(form)?.after ?? '')) &&
      !(owner.endsWith('公司') && !people.some(({ value }) => value.includes(form.charAt(1)) && value !== form)))
  const companyForms = new Map(
    [...findCompanyForms(companies, others, corpus, institutionForms)].map(([owner, forms]) => [
      owner,
      // 欧阳听雨 owns 听雨小筑客栈.
      forms.filter((form) => form === owner || !(isNickname(form, owner) || givenNames.has(form))),
    ]),
  )
  const ownerOf = new Map([...companyForms].flatMap(([owner, forms]) => forms.map((form) => [form, owner] as const)))
  const markedForms = findMarkedForms(
    companies.map(({ value }) => value),
    corpus,
  )
  const wholeNames = findWholeNames(companies)
  const partsOf = new Map<string, string[]>()
  for (const [part, whole] of wholeNames) {
    const longer = listLongerForms(part, whole).filter((form) => !isOnlyFee(form, corpus))
    partsOf.set(whole, [...(partsOf.get(whole) ?? []), part, ...longer])
  }
  // 负责人姜山 of 姜山食品厂, but 华阳认为 tells of a firm.
  const isIntroduced = (form: string) =>
    findWords(corpus, [form]).some(({ start }) => PERSON_OF_FIRM.test(corpus.slice(Math.max(0, start - 6), start)))
  const actsLikePerson = (form: string) =>
    findWords(corpus, [form]).some(({ start }) => standsForPerson(corpus, start, start + form.length))
  // 卓远 is 河北卓远钢结构有限公司, unless the user or the text knows a person of that name. 贺喜快递服务部 is called after its owner.
  const persons = people.flatMap(({ value, isFound }) => {
    const owner = (isFound && !givenNames.has(value) && ownerOf.get(value)) || ''
    // 明德 is one of both, where 明德小学 and 明德中学 are told.
    const isEither = owner === value && [...toldCompanies].some((name) => brandOf(name) === value)
    const isFirm =
      toldCompanies.has(owner) || isEither ? !isIntroduced(value) : owner.endsWith('公司') && !actsLikePerson(value)
    return isFirm ? [] : value
  })
  const isPersons = ({ kind, value }: MaskTerm) => kind === 'person' && (persons.includes(value) || !ownerOf.has(value))
  // 天衡 is the company too where 冯天衡 is somebody.
  const toldPersons = people.flatMap(({ value, isFound }) => (isFound ? [] : value))
  const meansPerson = (form: string) =>
    persons.includes(form) ||
    toldPersons.some((person) => person.slice(1) === form) ||
    (persons.some((person) => person.slice(1).includes(form)) && actsLikePerson(form))
  // 莽哥 is 莽子, whose 莽哥钵钵鸡店 it is.
  const nicknames = names.flatMap(({ kind, value }) => {
    const address = kind === 'person' ? readAddress(value) : null
    return address && !address.isSurname ? [{ value, core: address.core }] : []
  })
  const isAlsoCalled = (form: string) => {
    const core = nicknames.find(({ value }) => value === form)?.core
    return nicknames.some((other) => other.core === core && other.value !== form)
  }
  // The longer name takes the place, and so the letter, of the short one. Each stands once, or what joins it would be lost with the other.
  const firmTerms = names.filter((term) => !isPersons(term))
  const wholeNameOf = ({ value }: MaskTerm) => ownerOf.get(value) ?? wholeNames.get(value) ?? value
  const candidates = [...new Map(firmTerms.map((term) => [wholeNameOf(term), term]))].map(
    ([value, term]): Candidate => {
      const { ordinal = term.ordinal, isFound } = companies.find((other) => other.value === value) ?? term
      const short = [...(companyForms.get(value) ?? []), ...(partsOf.get(value) ?? [])].filter(
        (form) => !meansPerson(form) && !isAlsoCalled(form),
      )
      const whole = [value, swapBrackets(value), ...(markedForms.get(value) ?? [])]
      // 北大医院, where 北大 is short for 北京大学深圳医院
      const [kind = ''] = /(?:医院|大学|学院|学校|银行|幼儿园|合作社|[厂店馆局])$/.exec(value) ?? []
      const ends = kind === '合作社' ? [kind, '社'] : kind ? [kind] : []
      const longer = ends.flatMap((end) =>
        short.map((form) => form + end).filter((form) => isWritten(form) && !isWritten(`${form}长`)),
      )
      const forms = [...new Set([...whole, ...short, ...longer])]
      return { value, kind: 'company', ordinal, isFound, forms, frames: frameCommittees(forms) }
    },
  )
  const unclear = [...companyForms.keys()].filter(
    (form) => !persons.includes(form) && !companies.some(({ value }) => value === form) && !isPublic(form),
  )
  // Where Kenny Lang 郎 is 郎启航, 郎经理 may be nobody else.
  const allInLetters = new Set([...latinForms.values()].flat())
  const isInLetters = ({ value, isFound }: MaskTerm) =>
    isFound && / \p{Script=Han}$/u.test(value) && allInLetters.has(value)
  const listedPersons = listPersons(
    names.filter((term) => isPersons(term) && !isInLetters(term)),
    corpus,
    spacedNames,
    meant,
    listed,
  )
  const values = new Set([...terms, ...listedPersons].map(({ value }) => value.trim()))
  const called = [...latinForms].filter(([value]) => !values.has(value))
  // Mr. Zhuang may be any 庄, though only Vivian Zhuang is written so.
  const ofAny = new Set([...latinForms].flatMap(([value, forms]) => (UNCLEAR.test(value) ? forms : [])))
  const all = [
    ...candidates,
    ...called.map(([value, forms]) => ({
      value,
      kind: 'person' as const,
      isFound: true,
      forms,
      isUnclear: UNCLEAR.test(value),
    })),
    ...unclear.map((value) => ({ value, kind: 'company' as const, isFound: true, forms: [value] })),
    ...listedPersons,
  ].map((candidate: Candidate): Candidate => {
    const inLetters = latinForms.get(candidate.value) ?? []
    const forms = [...candidate.forms, ...inLetters].filter((form) => candidate.isUnclear || !ofAny.has(form))
    const frames = new Map([...(candidate.frames ?? []), ...frameTitles(inLetters)])
    return { ...candidate, frames, forms }
  })
  const joined = joinAliases(joinForms(addShortNames(all, corpus)), corpus)
  return joinCandidates(joined, new Map([...findLatinOwners(joined, corpus), ...findTranscribed(joined, corpus)]))
}

const UNCLEAR = /^..?某$/

/** 委会 stays of 上坪村委会. */
const frameCommittees = (forms: readonly string[]): ReadonlyMap<string, Frame> =>
  new Map(forms.flatMap((form) => (committeeOf(form) ? [[form, { before: '', after: committeeOf(form) }]] : [])))

const PERSON_OF_FIRM = /(?:代表人|负责人|经营者|联系人|老板|店主|厂长|经理|股东|董事|证人)[:：是叫]?$/

/** Whom the user has told of and the text calls 川肿 alone. */
function findCutDown(terms: readonly MaskTerm[]): string[] {
  const companies = terms.filter(({ kind }) => kind === 'company')
  const told = [...new Set(companies.flatMap(({ value, isFound }) => (isFound ? [] : value.trim())))]
  return companies.flatMap(({ value, isFound }) => {
    const mayBe = (name: string) => name.includes(value.charAt(0)) || name.includes(value.charAt(1))
    const [owner, other] =
      isFound && value.length < 5 ? told.filter((name) => mayBe(name) && isShortFor(value, name)) : []
    return owner && !other ? owner : []
  })
}

/** 天骏俱乐部 for 伊犁天骏马术俱乐部, and 海润船厂 for 青岛海润船舶修造有限公司 */
function isShortFor(name: string, company: string): boolean {
  // 罗田坝县 has an 教育局, and is none.
  if (/[省市县区镇乡村]$/.test(name) || tellsOnlyOf(company, name)) return false
  // 锦绣家园 is where the owners of 锦绣家园业主委员会 live.
  if (committeeOf(company) && !name.endsWith('会')) return name === seatOf(company)
  // 北大荒集团 has many farms.
  if (name.endsWith('集团') && /^(?!有限|股份|公司|第).{4,}公司$/.test(company.split(name)[1] ?? '')) return false
  const brand = brandOf(company)
  // 天棉 is 天山棉业, 陕煤化 陕西煤业化工集团, and 川肿 四川省肿瘤医院.
  const initials = [company.charAt(0), brand.charAt(0), PROVINCE_INITIALS.get(company.slice(0, 2))]
  const isInitials = name.length < 4 && initials.includes(name.charAt(0))
  const isBegun = brand.length > 1 && name.startsWith(brand)
  // 沈阳康达医疗 is no 沈阳康瑞达医疗器械有限公司.
  const own = brandOf(name)
  const isOther = brand.length === 3 && own.length === 2 && isTakenFrom(own, brand) && !brand.includes(own)
  const isTaken =
    !isOther &&
    (isInitials || isBegun || name.length > 3) &&
    isTakenFrom(name.replace(/[厂店所行网校院]$|集团$/, ''), company)
  // 康乐租车 is 康乐汽车租赁.
  const rest = brand && name.startsWith(brand) ? [...name.slice(brand.length)] : []
  const isShuffled = rest.length > 1 && rest.every((character) => company.includes(character))
  // 刺绣社 for 阿着底刺绣专业合作社
  const trade = name.slice(0, -1)
  const isOfTrade =
    /[社厂店馆]$/.test(name) && company.endsWith(name.slice(-1)) && trade.length > 1 && company.includes(trade)
  // 白河雪语温泉民宿 is 安图县二道白河镇雪语民宿.
  const [start, ownStart] = [name.indexOf(brand), company.indexOf(brand)]
  const isThere =
    brand.length > 1 &&
    start > 1 &&
    company.slice(0, ownStart).includes(name.slice(0, start)) &&
    !/公司$/.test(name) &&
    name.slice(-2) === company.slice(-2)
  return company.includes(name) || isTaken || isShuffled || isOfTrade || isThere
}

/** PUYANG Jianguo was found by itself, and is how 濮阳建国 is written in letters. */
function joinForms(candidates: Candidate[]): Candidate[] {
  const owners = new Map<string, Candidate[]>()
  for (const candidate of candidates) {
    for (const form of candidate.forms) {
      if (form !== candidate.value) owners.set(form, [...(owners.get(form) ?? []), candidate])
    }
  }
  const ownerOf = new Map(
    candidates.flatMap((candidate) => {
      const [owner, another] = (candidate.isFound && owners.get(candidate.value)) || []
      return owner && !another && !candidate.forms.includes(owner.value) ? [[candidate, owner] as const] : []
    }),
  )
  return joinCandidates(candidates, ownerOf)
}

/** Each that has an owner gives him its forms. */
function joinCandidates(candidates: Candidate[], ownerOf: ReadonlyMap<Candidate, Candidate>): Candidate[] {
  const formsOf = new Map<Candidate, string[]>()
  for (const [{ forms }, owner] of ownerOf) formsOf.set(owner, [...(formsOf.get(owner) ?? []), ...forms])
  return candidates
    .filter((candidate) => !ownerOf.has(candidate))
    .map((candidate) => ({
      ...candidate,
      forms: [...new Set([...candidate.forms, ...(formsOf.get(candidate) ?? [])])],
    }))
}

/** 鲜又多 is 海口鲜又多果品有限公司, if no other has it in its name: not even 鲜又多公司 is another. */
function findWholeNames(companies: readonly MaskTerm[]): Map<string, string> {
  const parts = companies.filter(({ isFound }) => isFound)
  // By each two characters that stand together in its name.
  const byPair = new Map<string, Set<MaskTerm>>()
  for (const company of companies) {
    const brand = brandOf(company.value)
    const behind = company.value.slice(company.value.indexOf(brand) + brand.length)
    const initials = company.isFound
      ? []
      : Array.from(behind, (character) => [brand.charAt(0) + character, company.value.charAt(0) + character]).flat()
    const pairs = Array.from(company.value.slice(1), (_, start) => company.value.slice(start, start + 2))
    for (const pair of [...pairs, ...initials]) byPair.set(pair, (byPair.get(pair) ?? new Set()).add(company))
  }
  const wholeNames = new Map<string, string>()
  for (const { value } of parts.toSorted((one, other) => other.value.length - one.value.length)) {
    const mayOwn = [...(byPair.get(value.slice(0, 2)) ?? [])].filter(
      (company) => company.value !== value && isShortFor(value, company.value),
    )
    // 安禾集团 is 甘肃安禾健康产业集团有限公司 rather than its hospital.
    const groups = value.endsWith('集团') ? mayOwn.filter((company) => company.value.includes('集团')) : []
    const owners = groups.length > 0 ? groups : mayOwn
    // 绿洲 is the client, also where the text calls him 绿洲合作社.
    const told = owners.filter(({ isFound }) => !isFound)
    const names = (told.length === 1 ? told : owners).map((company) => wholeNames.get(company.value) ?? company.value)
    const distinct = new Set(names)
    const [owner] = distinct
    // Where several are called so, 永兴 is whoever 永兴公司 is.
    const same = `${value}公司`
    if (owner && distinct.size === 1) wholeNames.set(value, owner)
    else if (distinct.has(same)) wholeNames.set(value, same)
  }
  return wholeNames
}

/** 邓子涵，小名糖糖 and 黎嘉欣女士 (Karen Lai): the text itself says that both are one. */
function joinAliases(candidates: Candidate[], corpus: string): Candidate[] {
  const ownerOf = new Map(candidates.flatMap((candidate) => candidate.forms.map((form) => [form, candidate] as const)))
  const ownersOf = new Map<Candidate, Set<Candidate>>()
  const wholeNames = new Set(candidates.filter(isWholeName))
  const places = findSeparateWords(corpus, [...ownerOf.keys()])
  for (const [index, { word, start }] of places.entries()) {
    const next = places[index + 1]
    const [one, other] = [ownerOf.get(word), ownerOf.get(next?.word ?? '')]
    if (!next || !one || !other || one === other) continue
    const between = corpus.slice(start + word.length, Math.min(next.start, start + word.length + 12))
    const behind = corpus.charAt(next.start + next.word.length)
    // 小名糖糖 is no company, whatever 糖糖 looks like.
    if (one.kind !== other.kind && (other.kind === 'person' || !other.isFound || !OF_PERSON.test(between))) continue
    // 张三（李四） may be two, whatever the bracket means.
    const isInBrackets =
      IN_BRACKETS.test(between) && /[）)”"]/.test(behind) && !(wholeNames.has(one) && wholeNames.has(other))
    const isOwner = other.isFound === one.isFound ? wholeNames.has(other) && !wholeNames.has(one) : !other.isFound
    const [owner, alias] = isOwner ? [other, one] : [one, other]
    const isFree = alias.isFound && !ownersOf.has(owner)
    // 管玉堂叫郎爷, 叫亚弟细弟
    const before = corpus.charAt(start - 1)
    // And 骆一鸣Ethan writes in a chat.
    const isNaming =
      (between === '叫' && before === '管') ||
      (between === '' && (/[叫喊]/.test(before) || (wholeNames.has(one) && /^[A-Z][a-z]+$/.test(next.word))))
    // 收件人不是靳小燕就是靳小鹏
    const isEither = between === '就是' && corpus.slice(0, start).endsWith('不是')
    // 龙求保，就是金秀的爹, and 我是佟丽艳，就是刘淑芬介绍来的那个
    const isWhole = !/就是/.test(between) || /^$|[^\p{Script=Han}]/u.test(behind)
    const areFirms = one.kind === 'company' && other.kind === 'company'
    const isAlias = isInBrackets || isNaming || ALSO_CALLED.test(between) || (areFirms && ITS_SIGN.test(between))
    if (isFree && !isEither && isWhole && behind !== '的' && isAlias) {
      ownersOf.set(alias, (ownersOf.get(alias) ?? new Set()).add(owner))
    }
  }
  for (const [index, place] of places.entries()) {
    const owner = ownerOf.get(place.word)
    if (owner?.kind !== 'person' || !wholeNames.has(owner)) continue
    const called = findNamesake(place, places[index - 1], places, corpus)
    const other = called && ownerOf.get(called.word)
    // 龚老四 is on the roster, and 身份证上叫龚永禄.
    const isTold = other && !other.isFound && owner.isFound
    const [alias, whole] = isTold ? [owner, other] : [other, owner]
    if (other && alias?.isFound && alias.kind === 'person' && !wholeNames.has(other))
      ownersOf.set(alias, (ownersOf.get(alias) ?? new Set()).add(whole))
  }
  // 刘总（刘建国）和刘总（刘建军）
  const joined = new Map(
    [...ownersOf].flatMap(([alias, [owner, other]]) => {
      if (!owner || other) return []
      // 老侯（侯在友） is 侯在友, and not the other way round.
      return owner.isUnclear && !alias.isUnclear ? [[owner, alias]] : [[alias, owner]]
    }),
  )
  return joinCandidates(candidates, joined)
}

/** 光明灶具的商标“皖焰”, and 鲸鱼湾游泳健身馆（店招：鲸鱼湾亲子游泳） */
const ITS_SIGN = /^(?:的|[（(])?(?:注册)?(?:商标|品牌|字号|店招|招牌|门头)(?:名称?)?[是为叫]?[:：]?[“"「]?$/

/** Who says 我是负责人洪美玲, or who was spoken of last before 后来才知道她本名叫蒙丹. */
function findNamesake(
  { word, start }: Place,
  last: Place | undefined,
  all: readonly Place[],
  text: string,
): Place | undefined {
  const sentence = text.slice(Math.max(0, start - 20), start)
  // 执照上写的是金钗的名字
  if (REAL_NAME.test(sentence) && text.charAt(start + word.length) !== '的') {
    // 押车的二小，大名郭俊义 tells nothing of the line above, but 洗头的，真名叫朴永哲 does.
    const isOther = /[^的她他]，(?:大名|真名|本名|全名|实名)[^，]*$/.test(sentence)
    const isNear = last && start - last.start < 80 && !(isOther && text.slice(last.start, start).includes('\n'))
    return isNear ? last : undefined
  }
  if (!INTRODUCTION.test(sentence) || !/^[，。,.！!；;\s]?$/.test(text.charAt(start + word.length))) return
  const lineStart = text.lastIndexOf('\n', start) + 1
  const speaker = all.find((place) => place.start === lineStart)
  return speaker && /^(?:[（(][^（()）\n]*[）)])?[:：]/.test(text.slice(lineStart + speaker.word.length))
    ? speaker
    : undefined
}

const REAL_NAME =
  /(?:(?:^|[^\p{Script=Han}]|[她他])(?:本名|真名|大名|全名|实名)|(?:合同|登记|身份证|执照|名片)上)(?:好像|应该|其实)?(?:写的?|登记的?)?[叫是]?$/u
const INTRODUCTION = /我[是叫][^，。；！？：\n]{0,16}$/

/** Not in letters, and no nickname. */
function isWholeName({ value, kind }: Candidate): boolean {
  if (kind === 'company') return !/^\p{Script=Latin}/u.test(value)
  return isPerson(value) || (value.length === 3 && !readAddress(value) && readPersonName(value) === value)
}

const ALSO_CALLED = new RegExp(
  '^[”"）)]?[，,、 ]?[（(]?(?:也?就是(?!说)|即(?:[原被]告|第三人|证人)?(?:.{0,4}(?:总|经理|[员长人]))?|(?<=^[”"])叫|(?:(?:[我他她咱]们|大家|人家|工友们?|村里人?)都?|都)[叫喊管][他她]叫?|' +
    '(?:小名|乳名|身份证名|绰号|外号|昵称|花名|网名|人称|又名|别名|英文名|真名|本名|大名|全名|中文名)(?:好像|应该|其实)?[叫是为]?)[:： ]?[“"「]?$',
)
const OF_PERSON = /[小乳]名|绰号|外号|昵称|花名/
const IN_BRACKETS = /^(?:先生|女士|小姐|律师|经理|总)? ?[（(][“"]?$/

/** Whoever else is known by the name that 红红, 陆 or 刘总 stands for, if there is only one. 刘律师 may be any 刘. */
function findNicknamed(terms: readonly MaskTerm[]): string[] {
  const persons = terms.filter(({ kind }) => kind === 'person')
  const told = [...new Set(persons.flatMap(({ value, isFound }) => (isFound ? [] : value.trim())))]
  const likely = new Set(persons.flatMap(({ value, isLikely }) => (isLikely ? value.trim() : [])))
  const called = persons.flatMap(({ value, isFound, address }) => (isFound && (address ?? readCalledName(value))) || [])
  return called.flatMap((address) => {
    // 强哥 is 李强, where nobody has the surname 强.
    const isGivenName = isFamiliar(address.after) && !told.some((name) => surnameOf(name) === address.core)
    const isNickname =
      !address.isSurname ||
      isGivenName ||
      address.before ||
      (address.after ? !isOfficial(address.after) : address.core.length > 1)
    // Among many clients somebody is always called like 小宇.
    const clients = address.isSurname ? told : told.filter((name) => !likely.has(name))
    const persons = isNickname ? listCalledPersons(address, clients) : []
    return address.isSurname || persons.length === 1 ? persons : []
  })
}

/** Who is called by a part of his name is the one whose name the text has, if only one has such a name. */
function listPersons(
  terms: MaskTerm[],
  corpus: string,
  spacedNames: ReadonlyMap<string, readonly string[]>,
  meant: ReadonlySet<string>,
  roster: ReadonlySet<string>,
): Candidate[] {
  const givenNames = new Set(terms.map(({ value }) => value.slice(surnameOf(value).length)))
  const values = new Set(terms.map(({ value }) => value))
  const called = terms.flatMap(({ value, isFound, address = readCalledName(value, givenNames) }) => {
    // 蓝细妹 is on the roster, and 程程 is a child of 程刚. 红红 may be 顾晓红.
    const isFamily = SURNAMES.has(value.charAt(0))
    const isChild =
      /^(.)\1$/.test(value) &&
      !terms.some(
        ({ value: other }) =>
          other !== value &&
          (SURNAMES.has(other.charAt(0)) || roster.has(other)) &&
          other.slice(surnameOf(other).length).includes(value.charAt(0)),
      )
    // 叶子, 余生, 王婆 and 苏阿婆 are on the roster too.
    const isListed =
      !isFound && (value.length > 2 || !address?.isSurname || /^.[生导监太兄公婆姆妗舅姑爹嫲]$/.test(value))
    // 阿余尔布 is on the roster beside 阿余木呷.
    const isLong = !isFound && value.length > 3 && !address?.isSurname
    // 江依妹 is called 依妹 too.
    const hasShortForm = isFamily && !address?.isSurname && value.length === 3 && values.has(value.slice(1))
    const isWhole = (isFamily && (isListed || isChild)) || isLong || hasShortForm
    return address && !isWhole ? [{ value, address }] : []
  })
  const nicknames = new Set(called.map(({ value }) => value))
  const others = terms.filter(({ value }) => !nicknames.has(value) && !OWN_PSEUDONYM.test(value))
  const misspelt = findMisspelt(others, corpus)
  const whole = others.filter(({ value }) => !misspelt.has(value))
  const names = whole.map(({ value }) => value)
  const { owners, strangers } = findGivenNames(names, corpus, roster)
  // 身份证上是柯善有 tells of a name that differs, and not of the client alone.
  for (const [form, owner] of [...misspelt, ...owners]) {
    if (!owner || !soundsAlike(owner, form) || !tellsApart(owner, form, corpus)) continue
    misspelt.delete(form)
    owners.delete(form)
    strangers.add(form)
  }
  // 古丽 is 古丽娜尔, if nobody else is called so.
  for (const { value, isFound } of whole) {
    const [longer, another] = isFound ? names.filter((name) => name !== value && name.startsWith(value)) : []
    if (longer && !another && value.length > 1 && isTransliterated(longer)) owners.set(value, longer)
  }
  const sides = findWords(
    corpus,
    names.flatMap((name) => Object.keys(SIDES).map((side) => name + side)),
  ).filter(({ word }) => !isBegunWord(word, corpus))
  const present = new Set([
    ...findWords(corpus, names).map(({ word }) => word),
    ...names.filter((name) => spacedNames.has(name) || meant.has(name)),
    ...[...owners.values()].filter((owner) => owner !== null),
  ])
  // 老贾 is the client, and not his son.
  const told = whole.flatMap(({ value, isFound }) => (!isFound && present.has(value) ? value : []))
  // 高峰 is on the roster beside 陈高峰.
  for (const { value, isFound, isAlwaysName } of whole) if (!isFound && !isAlwaysName) owners.delete(value)
  // 晓琳 is nobody else than 潘晓琳.
  for (const [form, owner] of owners) if (owner && owner !== form) present.delete(form)
  const everybody = [...present]
  // 税哥 is rather 税小川 than 税前.
  const clear = everybody.filter((name) => !isOrdinaryWord(name))
  const frames = new Map<string, Frame>(called.map(({ value, address }) => [value, frameOf(address)]))
  const shortForms = new Map<string, string[]>()
  const addForm = (owner: string, form: string) => shortForms.set(owner, [...(shortForms.get(owner) ?? []), form])
  for (const [form, owner] of owners) addForm(owner ?? form, form)
  const parties = new Set(whole.flatMap(({ value, isFound, isLikely }) => (isFound || isLikely ? [] : value)))
  const orders = [told, clear, everybody]
  const findPerson = createPersonSearch(called, { corpus, everybody, orders, parties })
  // In 财务是潘牡丹 somebody is named whole, and no 潘 alone.
  const isCutOut = ({ before, core, after }: Address) =>
    before !== '' && after !== '' && [...strangers].some((name) => name.startsWith(core + after))
  const shared: Called[] = []
  for (const one of called) {
    if (isCutOut(one.address)) continue
    const person = findPerson(one)
    if (person) addForm(person, one.value)
    // 老四 tells a stranger nothing, and beside 郄某老四 it is clear.
    else if (!isByBirth(one.value)) shared.push(one)
  }
  for (const [form, owner] of misspelt) addForm(owner, form)
  for (const { word } of sides) {
    const [side, after] = Object.entries(SIDES).find(([one]) => word.endsWith(one)) ?? ['', '']
    frames.set(word, { before: '', after })
    const name = word.slice(0, -side.length)
    addForm(owners.get(name) ?? name, word)
  }
  const candidates = whole
    .filter(({ value }) => !owners.has(value))
    .map((term): Candidate => {
      const { value } = term
      const short = shortForms.get(value) ?? []
      shortForms.delete(value)
      return {
        ...term,
        frames,
        forms: [...new Set([value, ...listOtherPrints(value), ...(spacedNames.get(value) ?? []), ...short])],
      }
    })
  const unknown = [...shortForms.values()].map((forms): Candidate => {
    return { value: forms[0] ?? '', kind: 'person', isFound: true, frames, forms: [...new Set(forms)] }
  })
  // All stay around 刘某 that stands around 刘: 老刘某, 刘某老板.
  const unclear = [...new Set(shared.map(({ address }) => address.core))].map((surname): Candidate => {
    const forms = shared.filter(({ address }) => address.core === surname)
    for (const { value, address } of forms) frames.set(value, { before: address.before, after: address.after })
    const written = forms.map(({ value }) => value)
    return { value: `${surname}某`, kind: 'person', isFound: true, frames, forms: written, isUnclear: true }
  })
  return [
    ...candidates,
    ...unknown,
    ...unclear,
    ...[...strangers].map((value) => ({ value, kind: 'person' as const, forms: [value] })),
  ]
}

/** A judgment has its own. */
const OWN_PSEUDONYM = /^..?某{1,2}[甲乙丙丁戊己庚辛壬癸]?$/

/** 马涛方便的话请回电话 */
const isBegunWord = (word: string, corpus: string) =>
  Array.from(findEach(corpus, word)).some((start) => /^方[便才案向法式]/.test(corpus.slice(start + word.length - 1)))
/** 李某甲公司 and 李某甲方 would be a company and a party to a contract. */
const SIDES = { 公司: '的公司', 方面: '一方', 方: '一方' }

/** Characters that stand apart, as in print: 张　三, 留 存 根. The key is the name without its blanks. */
function findSpacedNames(corpus: string): Map<string, string[]> {
  const names = new Map<string, string[]>()
  for (const [, blanks = '', first = '', second = '', rest = ''] of corpus.matchAll(SPACED_NAME)) {
    const others = rest.match(/[ \u3000]+./gu) ?? []
    for (let count = 0; count <= others.length; count++) {
      const form = first + blanks + second + others.slice(0, count).join('')
      const name = form.replace(/[ \u3000]/g, '')
      const forms = names.get(name) ?? []
      if (!forms.includes(form)) names.set(name, [...forms, form])
    }
  }
  return names
}

/** Read from the blanks on, since nearly any character may stand before them. */
const SPACED_NAME = /([ \u3000]{1,4})(?<=([\u4e00-\u9fa5])\1)(?=([\u4e00-\u9fa5])((?:\1[\u4e00-\u9fa5]){0,4}))/g

function isPerson(value: string): boolean {
  return readPersonName(value) === value && hasTypicalGivenName(value)
}

/** Both kinds of brackets are in use. */
function swapBrackets(name: string): string {
  return name.replace(/[（()）]/g, (bracket) => ({ '（': '(', '）': ')', '(': '（', ')': '）' })[bracket] ?? bracket)
}
