// How names stand in a text: what is left out of a company's name, how a person's name is printed, and which pseudonym
// each would get.

import type { SubjectKind } from '../../shared/folders/folders'
import { type Address, frameOf, isFamiliar, readAddress } from './addresses'
import { abbreviate, brandOf, findCompanyForms, isTakenFrom, listLongerForms } from './companyForms'
import { findGivenNames, standsForPerson, surnameOf } from './givenNames'
import { findInstitutionForms, isInstitution } from './institutionForms'
import { isPublic } from './judgedNames'
import { findLatinForms } from './latinForms'
import { findMarkedForms } from './markedNames'
import type { MaskTerm } from './maskTerms'
import { isMinorityName, isTransliterated } from './minorityNames'
import { findHeard, findMisspelt, listOtherPrints } from './misspelt'
import { EVERYDAY_SURNAMES } from './nameCharacters'
import { isOnlyFee } from './nameEdges'
import { characters, SURNAMES } from './partyWords'
import { hasTypicalGivenName, isOrdinaryWord, readPersonName } from './personShape'
import type { PseudonymWish } from './pseudonyms'
import { listMessages } from './speakers'
import { createPairFilter, findEach, findFirst, findSeparateWords, findWords, type Place } from './wordSearch'

export type FoundName = {
  kind: SubjectKind
  /** As it is listed: an answer gets this. */
  value: string
  /** All forms that the text may have, the listed one too. */
  forms: string[]
  /** What stays of some forms around the pseudonym: 总 of 刘总. */
  frames: ReadonlyMap<string, Frame>
  wish: PseudonymWish
}

export type Frame = Pick<Address, 'before' | 'after'>

/** The names that `corpus` holds in some form, or all when it is empty. Names in `known` have their replacement. */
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
  const taken = new Set(known.keys())
  const generations = new Set(
    terms.flatMap(({ kind, value }) =>
      kind === 'person' && /^\p{Script=Han}{3}$/u.test(value) ? value.charAt(1) : [],
    ),
  )
  let companyIndex = 0
  return candidates.flatMap(({ value, forms, frames = NO_FRAMES, kind, ordinal }) => {
    if (taken.has(value)) return []
    const isTold = told.has(value)
    // 建设工程有限公司 may be the end of a name that was not seen whole. 中国银行 stands in statutes and is somebody, and so does
    // the 人和物业 of 物业使用人和物业服务企业.
    const isSomebody = (form: string) =>
      listed.has(form) ||
      form.startsWith('中国') ||
      // 国家电网 and 交通银行 lack nothing but the legal form.
      (isTold && value.startsWith(form) && ONLY_LEGAL_FORM.test(value.slice(form.length))) ||
      (isTold && !isOrdinaryWord(form.slice(0, 2)))
    // Statutes have 交大 in 移交大会 alone.
    const isShort = (form: string) =>
      (isInstitution(value) && !value.includes(form)) || (isTold && abbreviate(value).includes(form))
    const isLegalTerm = (form: string) => !isSomebody(form) && !isShort(form) && isStatuteVocabulary(form)
    const own = forms.filter(
      (form) => !taken.has(form) && !(kind === 'company' && present.has(form) && isLegalTerm(form)),
    )
    const written = own.filter((form) => present.has(form))
    if (corpus && !written.length) return []
    for (const form of own) taken.add(form)
    // Somebody else may be called 鼎川公司 or 云鹤 too: of a name that the user hasn't told, an answer says no more than the text.
    const answered = !isTold && written.every((form) => form.length < value.length) ? (written[0] ?? value) : value
    if (kind === 'person') {
      // 国英 is a sister of 沈国良, and has no surname here.
      const isSibling =
        !isTold && value.length === 2 && EVERYDAY_SURNAMES.has(value.charAt(0)) && generations.has(value.charAt(0))
      // 洪满妹 is on the roster.
      const isWhole = isTold && value.length === 3 && SURNAMES.has(value.charAt(0)) && !readAddress(value)?.isSurname
      const stem = isWhole ? `${surnameOf(value)}某` : isSibling ? '小' : stemOf(value)
      return { kind, value: answered, forms: own, frames, wish: { stem, place: 0 } }
    }
    const place = ordinal !== undefined && Number.isInteger(ordinal) && ordinal >= 0 ? ordinal : companyIndex++
    return { kind, value: answered, forms: own, frames, wish: { stem: '', place } }
  })
}

const ONLY_LEGAL_FORM = /^(?:集团)?(?:股份)?有限(?:责任)?公司$/
const NO_FRAMES: ReadonlyMap<string, Frame> = new Map()

/** 李某, or 小 for 琳姐 and 春桃, whose surnames nobody knows. */
function stemOf(name: string): string {
  const address = readCalledName(name)
  // 凤姐 and 小凤 hardly have the surname 凤.
  const isGiven = address && (isFamiliar(address.after) || !address.after) && MOSTLY_GIVEN.has(address.core)
  if (address) return address.isSurname && !isGiven && !/[a-z]/i.test(address.core) ? `${address.core}某` : '小'
  const isPlain = name.length > 2 && !/[^\p{Script=Han}·•\s]/u.test(name.slice(1))
  return SURNAMES.has(name.charAt(0)) || isPlain || !/^\p{L}/u.test(name) ? `${surnameOf(name)}某` : '小'
}

/** Surnames that stand more often in given names. */
const MOSTLY_GIVEN = characters('凤兰花云明春秋红香燕月冬玉芳英秀梅珍喜贵银')

/** Null for a whole name: 李英子 is no 英子, and 冯二娃 is called so in his papers. 水生叔 is 练水生. */
function readCalledName(name: string, givenNames: ReadonlySet<string> = new Set()): Address | null {
  // 春生 is 韦春生, and no 春 with a title.
  if (givenNames.has(name)) return null
  const address = readAddress(name) ?? readNickname(name)
  if (address && givenNames.has(address.core)) return address
  const isFamily = SURNAMES.has(name.charAt(0)) && /^.[大二三四五六七八九小幺细金银春冬阿亚水][妹娃弟仔丫]$/.test(name)
  const isWhole =
    name.length > 2 && !address?.isSurname && (isFamily || (readPersonName(name) === name && hasTypicalGivenName(name)))
  return isWhole ? null : address
}

/** 磊哥不加班 is 磊哥, and no word of the rest goes out. */
function readNickname(name: string): Address | null {
  if (!/^\p{Script=Han}{4,}$/u.test(name) || isMinorityName(name)) return null
  const [address] = [3, 2].flatMap((length) => readAddress(name.slice(0, length)) ?? [])
  return address && !address.isSurname ? { ...address, before: '', after: '' } : null
}

type Called = { value: string; address: Address }

type Candidate = MaskTerm & { forms: string[]; frames?: ReadonlyMap<string, Frame> }

function listCandidates(terms: MaskTerm[], corpus: string): Candidate[] {
  // 张　三 is printed with a blank.
  const spacedNames = findSpacedNames(corpus)
  const mayStand = corpus ? createPairFilter(corpus, ...spacedNames.keys()) : () => true
  const latinForms = findLatinForms(terms, corpus)
  const heard = findHeard(terms, corpus).map(([, owner]) => owner)
  const abbreviated = terms.flatMap(({ value }) =>
    abbreviate(value).some((form) => corpus.includes(form)) ? value : [],
  )
  const institutions = terms.flatMap(({ kind, value, isFound }) => (kind === 'company' && !isFound ? value.trim() : []))
  const institutionForms = findInstitutionForms(institutions, corpus)
  const meant = new Set([
    ...latinForms.keys(),
    ...findNicknamed(terms),
    ...heard,
    ...abbreviated,
    ...institutionForms.values(),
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
    const isFirm = toldCompanies.has(owner) ? !isIntroduced(value) : owner.endsWith('公司') && !actsLikePerson(value)
    return isFirm ? [] : value
  })
  const isPersons = ({ kind, value }: MaskTerm) => kind === 'person' && (persons.includes(value) || !ownerOf.has(value))
  // 天衡 is the company too where 冯天衡 is somebody.
  const toldPersons = people.flatMap(({ value, isFound }) => (isFound ? [] : value))
  const meansPerson = (form: string) =>
    persons.includes(form) ||
    toldPersons.some((person) => person.slice(1) === form) ||
    (persons.some((person) => person.includes(form)) && actsLikePerson(form))
  const candidates = names
    .filter((term) => !isPersons(term))
    .map((term): Candidate => {
      // The longer name takes the place, and so the letter, of the short one.
      const value = ownerOf.get(term.value) ?? wholeNames.get(term.value) ?? term.value
      const { ordinal = term.ordinal, isFound } = companies.find((other) => other.value === value) ?? term
      const short = [...(companyForms.get(value) ?? []), ...(partsOf.get(value) ?? [])].filter(
        (form) => !meansPerson(form),
      )
      const whole = [value, swapBrackets(value), ...(markedForms.get(value) ?? [])]
      return { value, kind: 'company', ordinal, isFound, forms: [...new Set([...whole, ...short])] }
    })
  const unclear = [...companyForms.keys()].filter(
    (form) => !persons.includes(form) && !companies.some(({ value }) => value === form) && !isPublic(form),
  )
  const values = new Set(terms.map(({ value }) => value.trim()))
  const called = [...latinForms].filter(([value]) => !values.has(value))
  const all = [
    ...candidates,
    ...called.map(([value, forms]) => ({ value, kind: 'person' as const, isFound: true, forms })),
    ...unclear.map((value) => ({ value, kind: 'company' as const, isFound: true, forms: [value] })),
    ...listPersons(names.filter(isPersons), corpus, spacedNames, meant, listed),
  ].map((candidate) => ({ ...candidate, forms: [...candidate.forms, ...(latinForms.get(candidate.value) ?? [])] }))
  return joinAliases(joinForms(all), corpus)
}

const PERSON_OF_FIRM = /(?:代表人|负责人|经营者|联系人|老板|店主|厂长|经理|股东|董事|证人)[:：是叫]?$/

/** 天骏俱乐部 for 伊犁天骏马术俱乐部, and 海润船厂 for 青岛海润船舶修造有限公司 */
function isShortFor(name: string, company: string): boolean {
  // 锦绣家园 is where the owners of 锦绣家园业主委员会 live.
  if (/(?:业主|[村居]民)委员会$/.test(company) && !name.endsWith('会')) return false
  // 北大荒集团 has many farms.
  if (name.endsWith('集团') && /^(?!有限|股份|公司|第).{4,}公司$/.test(company.split(name)[1] ?? '')) return false
  const brand = brandOf(company)
  // 天棉 is 天山棉业, and 陕煤化 陕西煤业化工集团.
  const isInitials = name.length < 4 && [company.charAt(0), brand.charAt(0)].includes(name.charAt(0))
  const isTaken = (isInitials || name.length > 3) && isTakenFrom(name.replace(/[厂店所行网校院]$|集团$/, ''), company)
  // 康乐租车 is 康乐汽车租赁.
  const rest = brand && name.startsWith(brand) ? [...name.slice(brand.length)] : []
  const isShuffled = rest.length > 1 && rest.every((character) => company.includes(character))
  return company.includes(name) || isTaken || isShuffled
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

/** 鲜又多 is 海口鲜又多果品有限公司, if no other has it in its name. */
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
  return new Map(
    parts.flatMap(({ value }): [string, string][] => {
      const owners = [...(byPair.get(value.slice(0, 2)) ?? [])].filter(
        (company) => company.value !== value && isShortFor(value, company.value),
      )
      // 绿洲 is the client, also where the text calls him 绿洲合作社.
      const told = owners.filter(({ isFound }) => !isFound)
      const [owner, other] = told.length === 1 ? told : owners
      return owner && !other ? [[value, owner.value]] : []
    }),
  )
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
    // 收件人不是靳小燕就是靳小鹏
    const isEither = between === '就是' && corpus.slice(0, start).endsWith('不是')
    // 龙求保，就是金秀的爹
    if (isFree && !isEither && behind !== '的' && (isInBrackets || ALSO_CALLED.test(between))) {
      ownersOf.set(alias, (ownersOf.get(alias) ?? new Set()).add(owner))
    }
  }
  for (const [index, place] of places.entries()) {
    const owner = ownerOf.get(place.word)
    if (owner?.kind !== 'person' || !wholeNames.has(owner)) continue
    const called = findNamesake(place, places[index - 1], places, corpus)
    const alias = called && ownerOf.get(called.word)
    if (alias?.isFound && alias.kind === 'person' && !wholeNames.has(alias))
      ownersOf.set(alias, (ownersOf.get(alias) ?? new Set()).add(owner))
  }
  // 刘总（刘建国）和刘总（刘建军）
  const joined = new Map([...ownersOf].flatMap(([alias, [owner, other]]) => (owner && !other ? [[alias, owner]] : [])))
  return joinCandidates(candidates, joined)
}

/** Who says 我是负责人洪美玲, or who was spoken of last before 后来才知道她本名叫蒙丹. */
function findNamesake(
  { word, start }: Place,
  last: Place | undefined,
  all: readonly Place[],
  text: string,
): Place | undefined {
  const sentence = text.slice(Math.max(0, start - 20), start)
  if (REAL_NAME.test(sentence)) return last && start - last.start < 80 ? last : undefined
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
  '^[”"）)]?[，,、 ]?[（(]?(?:也?就是(?!说)|即|' +
    '(?:小名|乳名|绰号|外号|昵称|花名|网名|人称|曾用名|又名|原名|别名|英文名|真名|本名|大名|全名|中文名)(?:好像|应该|其实)?[叫是为]?)[:：]?[“"「]?$',
)
const OF_PERSON = /[小乳]名|绰号|外号|昵称|花名/
const IN_BRACKETS = /^(?:先生|女士|小姐|律师|经理|总)? ?[（(][“"]?$/

/** Whoever else is known by the name that 红红, 陆 or 刘总 stands for, if there is only one. 刘律师 may be any 刘. */
function findNicknamed(terms: readonly MaskTerm[]): string[] {
  const persons = terms.filter(({ kind }) => kind === 'person')
  const told = [...new Set(persons.flatMap(({ value, isFound }) => (isFound ? [] : value.trim())))]
  return persons.flatMap(({ value, isFound }) => {
    const address = isFound ? readCalledName(value) : null
    // 强哥 is 李强, where nobody has the surname 强.
    const isGivenName = address && isFamiliar(address.after) && !told.some((name) => surnameOf(name) === address.core)
    const isNickname =
      address &&
      (!address.isSurname || isGivenName || address.before || (address.after && !OFFICIAL.test(address.after)))
    return (isNickname && findCalledPerson(address, told)) || []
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
  const called = terms.flatMap(({ value, isFound, address = readCalledName(value, givenNames) }) => {
    // 蓝细妹 is on the roster, and 程程 is a child of 程刚. 红红 may be 顾晓红.
    const isFamily = SURNAMES.has(value.charAt(0))
    const isChild =
      /^(.)\1$/.test(value) &&
      !terms.some(
        ({ value: other }) =>
          other !== value &&
          SURNAMES.has(other.charAt(0)) &&
          other.slice(surnameOf(other).length).includes(value.charAt(0)),
      )
    // 叶子, 余生 and 苏阿婆 are on the roster too.
    const isListed = !isFound && (value.length > 2 || !address?.isSurname || /^.[生导监]$/.test(value))
    const isWhole = isFamily && (isListed || isChild)
    return address && !isWhole ? [{ value, address }] : []
  })
  const nicknames = new Set(called.map(({ value }) => value))
  const others = terms.filter(({ value }) => !nicknames.has(value) && !OWN_PSEUDONYM.test(value))
  const misspelt = findMisspelt(others, corpus)
  const whole = others.filter(({ value }) => !misspelt.has(value))
  const names = whole.map(({ value }) => value)
  const { owners, strangers } = findGivenNames(names, corpus)
  const sides = findWords(
    corpus,
    names.flatMap((name) => Object.keys(SIDES).map((side) => name + side)),
  )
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
  const lists = findLists(called, corpus)
  const messages = called.length > 0 ? listMessages(corpus) : []
  const speakers = messages.map(({ speaker }) => speaker).join('\n')
  const listed = new Set(terms.flatMap(({ value, isFound }) => (isFound ? [] : value)))
  for (const { value, address } of called) {
    // 二娃 is 冯二娃.
    const [whole, another] = everybody.filter(
      (name) => name.endsWith(value) && name.slice(surnameOf(name).length) === value,
    )
    if (whole && !another) {
      addForm(whole, value)
      continue
    }
    const family = listCalledPersons(address, everybody)
    const ofAge = findOfAge({ value, address }, family, corpus)
    // 何女士 is 何超群, whom the text calls 何超群女士.
    const [titled, otherTitled] = address.after
      ? family.filter((name) => findFirst(corpus, name + address.after) >= 0)
      : []
    const relatives = findRelatives(value, corpus)
    const spoken = speakers.includes(value)
      ? messages.flatMap(({ speaker, message }) => (speaker.includes(value) ? message : []))
      : []
    // Beside 晓玲, 老丁 is her father or her brother, who is on the roster too.
    const isNamesake = (name: string) =>
      address.isSurname &&
      findFirst(corpus, name) < 0 &&
      (family.some((other) => findFirst(corpus, other) >= 0) ||
        isBeside(name.slice(surnameOf(name).length), value, corpus)) &&
      [...roster].some((other) => other !== name && surnameOf(other) === surnameOf(name))
    const speaks = (name: string) => messages.some(({ speaker }) => speaker === name)
    const isOther = (name: string) =>
      lists.get(value)?.includes(name) ||
      isNamesake(name) ||
      spoken.some((message) => speaksOf(name, message)) ||
      !ofAge.includes(name) ||
      (titled !== undefined && !otherTitled && name !== titled) ||
      isOfOtherSex(name, address.after, corpus) ||
      isHisRelative(name, value, corpus) ||
      actsOnHim(name, value, corpus) ||
      // Whoever speaks as 蓝大伯 is no 蓝天福, who speaks too.
      (speaks(value) && speaks(name)) ||
      // 傅律师您好 greets nobody's brother.
      (OFFICIAL.test(address.after) &&
        wordsBefore(name, corpus).some((before) => HIS_RELATIVE.test(before) || RELATED.test(before))) ||
      relatives.some((behind) => behind.startsWith(name)) ||
      // 陈法官 is no client called 陈丽, nor 瞿镇长 any 瞿腊梅 who signs.
      ((listed.has(name) ? OFFICIAL : LOCAL_OFFICIAL).test(address.after) &&
        !holdsOffice(name, address.after, corpus)) ||
      // In a village the accountant is somebody else than those who quarrel.
      (address.after === '会计' && /村委会|村里/.test(corpus))

    // Where 小蒲 speaks of 老蒲, nobody knows who is whom.
    const other = { 老: '小', 小: '老' }[address.before]
    const isPair =
      other !== undefined &&
      ofAge.length === family.length &&
      nicknames.has(other + address.core) &&
      !readGeneration(other + address.core, corpus)
    const person = isPair
      ? undefined
      : [told, clear, everybody].reduce<string | undefined>(
          (found, names) => found ?? findCalledPerson(address, names, isOther),
          undefined,
        )
    // Of a family 宗老 and 宗女士 are two, whoever they are, and 鲁老四 is no 鲁晓蔓.
    const isUnclear = isPair || BY_BIRTH.test(address.after) || family.length > 1 || ofAge.length < family.length
    addForm(person ?? (isUnclear ? value : address.core), value)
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
  return [
    ...candidates,
    ...unknown,
    ...[...strangers].map((value) => ({ value, kind: 'person' as const, forms: [value] })),
  ]
}

/** A judgment has its own. */
const OWN_PSEUDONYM = /^..?某{1,2}[甲乙丙丁戊己庚辛壬癸]?$/

/** 李某甲公司 and 李某甲方 would be a company and a party to a contract. */
const SIDES = { 公司: '的公司', 方面: '一方', 方: '一方' }

/** 向老三 may be how somebody is registered. */
const BY_BIRTH = /^老[大二三四五六幺]$/

function findCalledPerson(
  address: Address,
  present: readonly string[],
  isOther = (_name: string) => false,
): string | undefined {
  const [person, other] = listCalledPersons(address, present).filter((name) => !isOther(name))
  return other ? undefined : person
}

/** All who may be called so. */
export function listCalledPersons({ core, after, isSurname }: Address, persons: readonly string[]): string[] {
  // 覃老三 is a brother of 覃永贵, 崔妈妈 the mother of 崔子墨, and 翁太太 has another surname.
  if (/^(?:老[大二三四五六幺]|妈妈|爸爸|太太|夫人)$/.test(after)) return []
  const names = persons.filter((name) => name.includes(core))
  const bySurname = names.filter(
    (name) => surnameOf(name) === core || name.charAt(0) === core || name.split(' ').includes(core),
  )
  const byGivenName = names.filter((name) => name === core || name.slice(1).endsWith(core))
  // 强哥 may be 冼志强, and 小户 is 户晓东.
  const [likely, other] = isSurname ? [bySurname, byGivenName] : [byGivenName, bySurname]
  if (likely.length > 0 || (isSurname && !isFamiliar(after))) return likely
  // 菊姐 is 谌菊生.
  return other.length > 0 ? other : names.filter((name) => name.slice(1).includes(core))
}

type Generation = 'old' | 'young' | undefined

/** 罗总给他堂弟罗海波担保 */
const isHisRelative = (name: string, called: string, text: string) =>
  Array.from(findEach(text, name)).some((start) => {
    const sentence =
      text
        .slice(Math.max(0, start - 60), start)
        .split(/[。！？\n]/)
        .at(-1) ?? ''
    return sentence.includes(called) && HIS_RELATIVE.test(sentence)
  })

const HIS_RELATIVE =
  /(?:[他她您你]的?(?:[堂表亲大小]?[哥弟姐妹]{1,2}|[叔舅伯姑]{1,2}|[父母]亲|[爸妈]{1,2}|妻子|丈夫|老[婆公]|爱人)|儿子|女儿|孙[子女]|外孙女?|侄[子女]|外甥女?|女婿|儿媳)$/

/** 老丁骑三轮去赶集，晓玲在医院, and also where the text has no 晓玲 at all */
const isBeside = (given: string, called: string, text: string) => {
  const sentences = text.split(/[。！？\n]/).filter((sentence) => sentence.includes(given))
  return sentences.length === 0 || sentences.some((sentence) => sentence.includes(called))
}

/** 闻建国从四岁起就跟着老闻过: in one clause he is called by one name. */
const actsOnHim = (name: string, called: string, text: string) =>
  Array.from(findEach(text, called)).some((start) => {
    const clause =
      text
        .slice(Math.max(0, start - 40), start)
        .split(/[，,。；;！!？?：:\n、（(“"]/)
        .at(-1) ?? ''
    return clause.includes(name) && /[跟对向找给被欠][着了过]?$/.test(clause)
  })

/** 黄先生 is no 黄晓雯, whom the text calls a daughter, and 鲍老太 no 鲍文斌. */
function isOfOtherSex(name: string, title: string, text: string): boolean {
  const [other, names] = MALE_TITLE.test(title)
    ? [FEMALE, FEMALE_NAME]
    : FEMALE_TITLE.test(title)
      ? [MALE, MALE_NAME]
      : []
  return (
    other !== undefined && (names?.test(name) || wordsBefore(name, text).some((before) => other.test(before))) === true
  )
}

const FEMALE_NAME = /[芳娜丽娟萍梅玲燕艳莉婷娇妹花娥秀淑婉嫂姐媛倩颖]$/
const MALE_NAME = /[伟强磊军勇斌刚涛鹏辉彪雄豪龙虎俊峰]$/

const MALE_TITLE = /^(?:先?生|[哥叔伯爷]|[大叔爷伯]{2}|老爷子|老头)$/
const FEMALE_TITLE = /^(?:女士|小姐|太太|夫人|[姐嫂姨婶]|大[姐嫂妈娘姨婶]|阿[姨婆]|奶奶|婆婆|老太太?)$/
const MALE = /(?:儿子|父亲?|爸爸?|爹|丈夫|老公|哥哥?|弟弟?|爷爷|外公|孙子|女婿|岳父|公公|前夫|叔叔?|舅舅?)[叫是名]?$/
const FEMALE =
  /(?:女儿|母亲?|妈妈?|娘|妻子?|老婆|媳妇?|姐姐?|妹妹?|奶奶|外婆|孙女|岳母|婆婆|前妻|姑姑?|姨妈?|婶婶?)[叫是名]?$/

/** What stands before each place of the name. */
function wordsBefore(name: string, text: string): string[] {
  // 女儿婷婷 is 谢婷婷.
  const places = [name, ...(name.length === 3 ? [name.slice(1)] : [])].flatMap((form) => [...findEach(text, form)])
  // 两个儿子龚立新、龚立群
  return places.map((start) =>
    text
      .slice(Math.max(0, start - 20), start)
      .replace(/(?<=[\u4e00-\u9fa5])(?:[\u4e00-\u9fa5]{2,3}[、和与])+$/, '')
      .slice(-5),
  )
}

/** 孙长河 is old in 他爹孙长河, and 戴晓岚 young in 他女儿戴晓岚. */
function readGeneration(name: string, text: string): Generation {
  const before = wordsBefore(name, text)
  if (before.some((part) => PARENT.test(part))) return 'old'
  return before.some((part) => CHILD.test(part)) ? 'young' : undefined
}

const PARENT = /(?:父亲?|母亲?|爸爸?|妈妈?|老?爹|老汉|老?娘|爷爷?|奶奶?|伯父?|叔叔?|岳[父母]|公公|婆婆|舅舅?)[叫是名]?$/
const CHILD =
  /(?:儿子|女儿|[长次三幼独继养]子|[长次三幼独继养]女|闺女|孙子|孙女|侄子|侄女|外甥女?|女婿|儿媳|之[子女])[叫是名]?$/

const OLD = /^(?:老|头|婆婆|阿婆|阿姨|叔叔|伯伯|爷爷|奶奶|大[爷娘妈伯]|老太太?|老先生|老爷子|老头|老汉|老伯|爹爹)$/

/** Who is called so by his age, as far as the text tells it. 他爸老佟 is neither 佟磊 nor any other who isn't somebody's father. Of a
 *  father and his son either may be 老敖, unless the son is 小敖. */
function findOfAge({ value, address }: Called, names: readonly string[], text: string): readonly string[] {
  const told = address.isSurname ? readGeneration(value, text) : undefined
  const clear = told ?? (OLD.test(address.after) ? 'old' : undefined)
  const generation = clear ?? ({ 老: 'old', 小: 'young' } as const)[address.before]
  const generations = new Map(names.map((name) => [name, readGeneration(name, text)]))
  if (!generation) {
    // 敬老师 is the father of 女儿敬芸 and 儿子敬松.
    const [parent, other] = names.filter((name) => generations.get(name) !== 'young')
    return parent && !other && /^(?:老师|先生|女士|总|董|老板|教授)$/.test(address.after) ? [parent] : names
  }
  const same = names.filter((name) => generations.get(name) === generation)
  if (!clear && generation === 'old' && same.length > 0 && !text.includes(`小${address.core}`)) return []
  return told || same.length > 0 ? same : names.filter((name) => !generations.get(name))
}

const LOCAL_OFFICIAL = /^(?:书记|支书|[村镇乡]长)$/
const OFFICIAL = /^(?:书记|支书|[村镇乡]长|法官|检察官|警官|律师|律|书记员|调解员|仲裁员|审判员)$/

/** 审判员：陈丽, 陈丽主持 and 陈丽法官 */
const holdsOffice = (name: string, title: string, text: string) =>
  [title, '主持'].some((behind) => text.includes(name + behind)) ||
  text.split(name).some((before) => OFFICE_BEFORE.test(before.slice(-8)))
const OFFICE_BEFORE =
  /(?:审判长|[审判陪书记检察仲裁调解执行]员|法官(?:助理)?|检察官|公诉人|主持|律师|代理人|辩护人|警官|民警|医[生师]|大夫|护士|书记|[镇乡村]长)[:： \u3000是叫为]*$/

/** Who writes 喊我老表田维签字 is another 田 than he. */
const speaksOf = (name: string, message: string) =>
  message
    .split(name)
    .slice(0, -1)
    .some((before) => RELATED.test(before.slice(-5)))

const RELATED = new RegExp(
  `${PARENT.source}|${CHILD.source}|(?:老?表|[堂表]?[哥弟姐妹]{1,2}|老[公婆]|爱人|亲戚)[叫是]?$`,
)

/** What stands behind 婷婷的妈妈: 李婷 there is no 婷婷. */
function findRelatives(nickname: string, text: string): string[] {
  return Array.from(findEach(text, nickname), (start) => start + nickname.length).flatMap((end) => {
    const [relative] = RELATIVE.exec(text.slice(end, end + 4)) ?? []
    return relative ? text.slice(end + relative.length, end + relative.length + 4) : []
  })
}

const RELATIVE = /^的?(?:[爸妈爷奶姥叔姨舅]{2}|[父母]亲|外?[公婆])/

/** What each is listed beside. Of 刘建国、刘总 the second is somebody else. */
function findLists(called: readonly { value: string }[], text: string): Map<string, string> {
  const lists = new Map<string, string>()
  const values = called.map(({ value }) => value)
  for (const { word, start } of findWords(text, values)) {
    const [before, behind] = [
      text.slice(Math.max(0, start - 5), start),
      text.slice(start + word.length, start + word.length + 5),
    ]
    const beside = (/[^）)][、和与跟同及]$/.test(before) ? before : '') + (/^[、和与跟同及]/.test(behind) ? behind : '')
    if (beside) lists.set(word, `${lists.get(word) ?? ''}\n${beside}`)
  }
  return lists
}

/** Characters that stand apart, as in print: 张　三, 留 存 根. The key is the name without its blanks. */
function findSpacedNames(corpus: string): Map<string, string[]> {
  const names = new Map<string, string[]>()
  for (const [, pair = '', , rest = ''] of corpus.matchAll(SPACED_NAME)) {
    const others = rest.match(/[ \u3000]+./gu) ?? []
    for (let count = 0; count <= others.length; count++) {
      const form = pair + others.slice(0, count).join('')
      const name = form.replace(/[ \u3000]/g, '')
      const forms = names.get(name) ?? []
      if (!forms.includes(form)) names.set(name, [...forms, form])
    }
  }
  return names
}

const SPACED_NAME = /(?=([\u4e00-\u9fa5]([ \u3000]{1,4})[\u4e00-\u9fa5])((?:\2[\u4e00-\u9fa5]){0,4}))/g

function isPerson(value: string): boolean {
  return readPersonName(value) === value && hasTypicalGivenName(value)
}

/** Both kinds of brackets are in use. */
function swapBrackets(name: string): string {
  return name.replace(/[（()）]/g, (bracket) => ({ '（': '(', '）': ')', '(': '（', ')': '）' })[bracket] ?? bracket)
}
