// Finds the names of companies and persons in Chinese legal text, so that they can be replaced by pseudonyms although nobody has
// listed them: by fixed rules, and by reading the sentence. Pseudonyms are given out in the order of the result.

import { hasFormats, withoutFormats } from '../../shared/base/markdown'
import { isFamiliar, isLawyer, isTitle, readAddress, withoutTitles } from './addresses'
import { brandOf, isBrandLonger, isOwnersName, isTakenFrom, kindOf, tellsOnlyOf } from './companyForms'
import { findCompanies, isCompanyName, isSentenceWord } from './companyNames'
import { CLEAR_OF_WORD, isEverybodys, isOnlyWord, isPublic, judgeNames } from './judgedNames'
import { ANY_ORGANISATION, findGoods, findHeadedWords, findLabelled, findPlacesAndPosts } from './labelledNames'
import { findForeignFirms, findLatinNames, TRADE_IN_ENGLISH } from './latinNames'
import { type MaskTerm, toTerm } from './maskTerms'
import { isForeignName, isMinorityName, isTransliterated, joinMinorityNames } from './minorityNames'
import { EVERYDAY_SURNAMES } from './nameCharacters'
import { cutCompany, cutNames, isAnyFirm, withoutHalfWord } from './nameEdges'
import { findNames } from './nameForms'
import { type Reading, type ReadName, readNames } from './nameReader'
import {
  findEstates,
  findLongerBrands,
  findLongerNames,
  findOtherFamilies,
  findOwnFirms,
  isOtherInSentence,
  isToldInSentence,
} from './namesLikeTold'
import { blankEmoji, longestFirst } from './partyLabels'
import { GENERIC_CORE, NAME_FOLLOWER, NOT_IN_NAME, ORG_TRADES, SURNAMES, words } from './partyWords'
import {
  findPersonsAfterRoles,
  findPersonsBeforeMarks,
  findPersonsBeforePeoples,
  findPersonsBehindPosts,
  findPersonsByRareCharacters,
  findPersonsListedWith,
} from './personNames'
import { hasTypicalGivenName, isOrdinaryWord, readPersonName, splitWords } from './personShape'
import { findPlaceEnds, isDistrict, isTown, placeLength } from './places'
import { remember } from './remember'
import { RECORD_ID } from './repeats'
import { asWritten, toSimplified } from './simplified'
import { createAdditionSearch, findSpeakers, readNickname, withoutHome } from './speakers'
import { divideIntoWords, isDictionaryWord, KIND, KNOWN, kindOfWord } from './textWords'
import { isSomePlace } from './townships'
import { isTrade } from './trades'
import { findEach, findFirst, findSeparateWords, findWords, replaceWords } from './wordSearch'

/** More than a long file of a case names. */
const MAX_TERMS = 2000

export type Discovery = {
  /** Companies come first, then persons, each name once. */
  terms: MaskTerm[]
  /** Whoever is called by less than a name, or by a word: 虞女士, 石头. */
  called: MaskTerm[]
  /** Who stands behind a label or below a heading, be it 高峰. */
  labelled: ReadonlySet<string>
  /** Addresses and numbers, with their categories. */
  identifiers: ReadonlyMap<string, string>
  /** Words that may be a name, and may be any word. */
  unsure: string[]
  /** Where somebody is called by his surname alone, with what follows, and how likely that is. */
  surnames: Reading['surnames']
  /** All that the reader takes for a name, whatever came of it. */
  names: Reading['names']
  /** Where these words are no names, with what stands beside them. */
  findPlain: Reading['findPlain']
  weighBegun: Reading['weighBegun']
  weigh: Reading['weigh']
}

/** Only who is named so that he can be told from others. */
export function discoverMaskTerms(
  text: string,
  isStatuteVocabulary?: (term: string) => boolean,
  told?: MaskTerm[],
): MaskTerm[] {
  const simplified = toSimplified(text)
  const { terms } = discoverNames(simplified, isStatuteVocabulary, told)
  return terms.map((term) => ({ ...term, value: asWritten(term.value, simplified, text) }))
}

/**
 * A term that `isStatuteVocabulary` confirms is no party. The names that the user has `told` are known, then what stands behind
 * a label, has a legal form or a role: nothing that is only read out of the sentence takes a word from them.
 */
export function discoverNames(
  written: string,
  isStatuteVocabulary?: (term: string) => boolean,
  told: MaskTerm[] = [],
): Discovery {
  // **陈静**没有向**鼎川** names two.
  const text = blankEmoji(hasFormats(written) ? withoutFormats(written) : written)
  const isVocabulary = remember(isStatuteVocabulary ?? (() => false))
  const otherBrands = [...findLongerBrands(text, told), ...findEstates(text, told)]
  const toldForms = findToldForms(text, told, isVocabulary)
  const namesakes = [
    ...findLongerNames(text, told),
    ...findOtherFamilies(text, told, toldForms),
    ...findOwnFirms(text, told, toldForms),
    ...findForeignFirms(text, told, toldForms),
    ...otherBrands,
  ]
  const companyForms = [...toldForms, ...told].flatMap(({ kind, value }) =>
    kind === 'company' ? [value, isOwnersName(value) ? '' : brandOf(value)] : [],
  )
  // Duarte Ribalta owns Casa Ribalta.
  const surnames = new Set(
    findLatinNames(text).flatMap(({ kind, value }) => (kind === 'person' ? value.split(' ').slice(1) : [])),
  )
  const hidden = [
    ...told,
    ...namesakes,
    ...toldForms.filter((form) => isClear(form, told) && !surnames.has(form.value)),
  ]
  const open = hideNames(text, hidden)
  const reading = readOthers(text, hidden, told, toldForms)
  const behindLabels = findLabelled(open)
  // 知足常乐 is no 常乐.
  const writers = findWriters(text, reading, told)
  const isWhole = ({ kind, value }: MaskTerm) =>
    kind === 'person' &&
    /^\p{Script=Han}{4,}$/u.test(value) &&
    withoutTitles(value) === value &&
    withoutFirmBefore(value, companyForms) === value
  const named = [...namesakes, ...behindLabels, ...findLatinNames(open), ...writers.filter((term) => !isWhole(term))]
    .flatMap(cutTerm)
    .map((term) => (term.kind === 'person' ? { ...term, value: withoutFirmBefore(term.value, companyForms) } : term))
    .map((term) => withoutPostBefore(term, reading))
    .map((term) => readPersonIn(term, reading))
    .concat(writers.filter(isWhole))
  // 幸总：建议年底前关店
  const sentences = named.flatMap(({ value, kind }) => (kind === 'company' && !value.endsWith('公司') ? value : []))
  const likely = withoutSentences(sentences, reading, text, companyForms)
  // 法官助理 让补授权书
  const phrases = reading.weigh(named.flatMap(({ value, kind }) => (kind === 'person' && isPhrase(value) ? value : [])))
  const certain = new Set(behindLabels.flatMap(({ value, isCertain }) => (isCertain ? value : [])))
  const labelled = named.filter(
    ({ value }) =>
      certain.has(value) ||
      ((!sentences.includes(value) || likely.includes(value)) && (phrases.get(value) ?? 1) > 0.05),
  )
  // 吕梅证明某某公司没有付款: nobody else would look for 吕梅 there.
  const wholeCompanies = findWholeCompanies(open, labelled, isVocabulary).filter(
    (value) => !isStandIn(value, text) && readPersonIn({ kind: 'company', value }, reading).kind === 'company',
  )
  // Nor is any half of 中国移动通信集团江苏有限公司苏州分公司 a name, where that is nobody.
  const companies = wholeCompanies.filter((value) => !isEverybodys(value) || isPartyThere(value, text))
  const nobody = wholeCompanies.filter((value) => !companies.includes(value))
  const firms = reading.names.filter(({ kind, word, most }) => kind === 'company' && most >= 0.6 && word.length > 3)
  const persons = reading.names.flatMap(({ kind, word, most }) => (kind === 'person' && most > 0.9 ? word : []))
  const readWholeCompany = (value: string) => {
    const word = readCompany(value, { ...reading, names: firms }, persons, text)
    return withoutToldBefore(cutCompany(withoutHalfWord({ kind: 'company', word }, text)), companyForms)
  }
  const known = [
    ...withoutSentences(companies, reading, text, companyForms)
      .map((value) => (isEverybodys(value) || IN_LETTERS.test(value) ? value : readWholeCompany(value)))
      // 他说自来水公司停了水
      .filter((value) => !ANY_ORGANISATION.includes(value) && !GENERIC_CORE.includes(value.replace(/公司$/, '')))
      .map(toTerm('company')),
    ...labelled,
  ]
  const rest = hideNames(open, [...known, ...nobody.map(toTerm('company'))])
  const byRules = [...known, ...findPersons(rest, reading, text).map(toTerm('person'))]
  const judged = judgeNames(withoutPartsOf(companies, reading.names), {
    rest,
    known: new Set([...byRules.map(({ value }) => value), ...nobody]),
    told: told.flatMap(({ kind, value }) => (kind === 'company' ? value : [])),
    families: new Set(
      [...persons, ...told.map(({ value }) => value)].flatMap((name) => (isWholeName(name) ? name.charAt(0) : [])),
    ),
    isVocabulary,
  })
  const sure = [...byRules, ...judged.terms]
  const whole = [...told, ...sure].flatMap(({ kind, value }) => (kind === 'person' && value.length > 2 ? value : []))
  // 我和秋莲、赵爱爱
  const isKnown = (name: string) =>
    whole.includes(name) || (NOT_IN_NAME.has(name.charAt(0)) && sure.some(({ value }) => value === name.slice(1)))
  const listed = findPersonsListedWith(whole, text).filter((name) => !isKnown(name))
  const found = distinctTerms([...sure, ...listed.map(toTerm('person'))]).slice(0, MAX_TERMS)
  const terms = withExamplesAlike(found, text, told)
  // 关海洋 stands in 有关海洋环境 too.
  const words = terms.flatMap(({ value, kind }) => (kind === 'person' && isVocabulary(value) ? value : []))
  const weights = reading.weigh(words)
  const isPerson = ({ value }: MaskTerm) => (weights.get(value) ?? 0) > 0.95
  const kinds = new Set([...told, ...terms].flatMap(({ kind, value }) => (kind === 'company' ? kindOf(value) : [])))
  const firmNames = [...told, ...terms].flatMap(({ kind, value }) => (kind === 'company' ? value : []))
  const firmForms = new Set(companyForms)
  const brands = new Set(told.flatMap(({ value }) => (value.endsWith('公司') ? brandOf(value) : [])))
  const foundBrands = new Set(terms.flatMap(({ value }) => (value.endsWith('有限公司') ? brandOf(value) : [])))
  const toldValues = new Set([...companyForms, ...told.map(({ value }) => value)])
  const isNone = (term: MaskTerm) =>
    isStandIn(term.value, text) ||
    (term.kind === 'company' && isKnownWithWord(term.value, text, companyForms, isVocabulary)) ||
    (term.kind === 'company' && isAnyFirm(term.value, text)) ||
    // 和金海签的, where 金海渔业 is a party, and 和郝敏
    (/^[和与跟同向由从连那这]/.test(term.value) && toldValues.has(term.value.slice(1))) ||
    // 委托人和海峰都签, where 福州海峰跨境电商有限公司 stands too
    (/^[和与跟]/.test(term.value) &&
      foundBrands.has(term.value.slice(1)) &&
      isBehindWord(term.value, text) &&
      !text.includes(`告${term.value}`)) ||
    // 天山驿计调 and 盛家客服 work there.
    (term.kind === 'person' && isStaffOf(term.value, companyForms)) ||
    (term.kind === 'company' && isItsRestaurant(term.value, companyForms)) ||
    // 保险人：中国人民财产保险股份有限公司泾阳支公司
    (term.kind === 'company' && isEverybodys(term.value) && !isPartyThere(term.value, text)) ||
    // 纪占70%
    (/^.[占欠]$/.test(term.value) && isBeforeNumber(term.value, text)) ||
    // 蒋想自己当原告, where 蒋伟民 is told
    (/^.[想肯愿]$/.test(term.value) && told.some(({ value }) => value.startsWith(term.value.charAt(0)))) ||
    // 占芮禾20%. But 王芮禾 may own 芮禾, and 谷满囤 满囤代销店.
    (isNoSurname(term.value.charAt(0)) && brands.has(term.value.slice(1)) && !isOrdinaryWord(term.value.slice(1))) ||
    kinds.has(term.value) ||
    (term.kind === 'company' && firmNames.some((name) => name !== term.value && tellsOnlyOf(name, term.value))) ||
    // 哈尔滨文旅局
    (term.kind === 'person' && term.value.length > 2 && isTown(term.value)) ||
    // 第七条：青桅占60%, and 幻兔App
    (term.kind === 'person' &&
      ((firmForms.has(term.value.slice(0, -1)) &&
        (!isWholeName(term.value) ||
          /[才就也都已把将没不少多先又再还刚只仍均共应须可能会想要未拒欠]$/.test(term.value))) ||
        firmForms.has(term.value.replace(/(?<=\p{Script=Han})[A-Za-z]+$/u, '')))) ||
    // 蒲律师：我写, 童家三姐弟
    (term.kind === 'person' && /^[我你他她您咱]|^.家[两二三四五六七]$/.test(term.value)) ||
    // 向东升借款, where 卢东升 is told
    (term.kind === 'person' && term.value.length === 3 && isToldInSentence(term.value, text, told)) ||
    (term.kind === 'person' && isOtherInSentence(term.value, text, terms)) ||
    // 云庭 is where the owners live whose committee is a party.
    told.some(({ value }) => value.endsWith('委员会') && value.includes(term.value)) ||
    // 有家供应链公司
    (term.value.startsWith('家') && [...'有一两几这那'].some((before) => text.includes(before + term.value))) ||
    (isVocabulary(term.value) && !isPerson(term) && !isLawyer(term.value)) ||
    (joinsTold(term, companyForms, told) && !otherBrands.some(({ value }) => value === term.value))
  // 文旅 孔令桥, where 孔孟之乡文旅 is a party
  const isPartOfFirm = ({ kind, value }: MaskTerm) =>
    kind === 'person' &&
    ((!hasTypicalGivenName(value) && [...kinds].some((words) => words.includes(value))) ||
      // Deccan Toys
      value.split(' ').some((word, index) => index > 0 && TRADE_IN_ENGLISH.test(word)))
  return {
    ...reading,
    ...judged,
    unsure: judged.unsure.filter((word) => !EXAMPLES.includes(word)),
    terms: terms.flatMap((term) => (isNone(term) ? [] : isPartOfFirm(term) ? { ...term, kind: 'company' } : term)),
    // 西湖 below 客户 is 宁波西湖服饰.
    labelled: new Set([
      ...behindLabels.map(({ value }) => value),
      ...findHeadedWords(open).filter((word) => brands.has(word)),
    ]),
  }
}

/** 泓泰子公司, 泓泰劳务合同 and 泓泰投资了两百万 tell of 泓泰, whatever a 泓泰劳务 would be. But 泓泰物业经理 may work for another firm. */
function isKnownWithWord(
  value: string,
  text: string,
  forms: readonly string[],
  isVocabulary: (term: string) => boolean,
): boolean {
  if (forms.includes(value)) return false
  // 查科讯子公司 too
  const [own = ''] = OWN.exec(value) ?? []
  if (own && forms.some((form) => form.length > 1 && value.endsWith(form + own))) return true
  const form = findBegin(value, forms)
  const rest = form && value.slice(form.length)
  const isKind = (word: string) => isTrade(word) || TRADES.has(word)
  if (!isKind(rest)) {
    // 泓泰服务态度, 泓泰工程进度 and 泓泰资金链, but neither 泓泰学校 nor 泓泰文化传播
    const [last = '', before = ''] = divideIntoWords(rest).toReversed()
    // 泓泰担保公司 may well sue 泓泰.
    if (/(?:[校院店厂行馆场社所园部坊铺城网通汇源达]|公司|集团|中心)$/.test(last) || isKind(last)) return false
    return last.length > 1
      ? kindOfWord(last) === KIND.common && (before === '' || isKind(before))
      : isKind(before) && /\p{Script=Han}/u.test(last)
  }
  return Array.from(findEach(text, value)).every((start) => {
    const behind = /^\p{Script=Han}*/u.exec(text.slice(start + value.length, start + value.length + 6))?.[0] ?? ''
    const [next = ''] = divideIntoWords(behind)
    const isThing =
      next.length > 1 && kindOfWord(next) === KIND.common && !isTitle(next) && !/[人员工者师长东主]$/.test(next)
    return (
      isThing ||
      // 为恒信担保
      (/[为替给帮由让]/.test(text.charAt(start - 1)) && kindOfWord(rest) === KIND.verb) ||
      (next !== '' && isDictionaryWord(rest + next)) ||
      // Statutes have 物业说 too, in 物业说明.
      (next.length > 1 && isVocabulary(rest + next)) ||
      /^[了过着]/.test(behind) ||
      /^[单函品箱图券证票费款]$/.test(next)
    )
  })
}

/** The longest form with which a longer name begins: 格湾软件 rather than 格湾 in 格湾软件人力资源部. */
const findBegin = (name: string, forms: readonly string[]) =>
  longestFirst(forms.filter((form) => form.length > 1 && form !== name && name.startsWith(form)))[0] ?? ''

/** What a firm has. */
const OWN = /(?:[子母总分]公司|工厂|车队|食堂|车间|保安|保洁)$/

/** 被告：中国平安财产保险股份有限公司. Anybody may have an account, a policy or a bill of such a firm, and only a party sues or is sued. */
const isPartyThere = (name: string, text: string) =>
  Array.from(findEach(text, name)).some((start) => {
    const [before, behind] = [text.slice(Math.max(0, start - 16), start), text.slice(start + name.length).slice(0, 40)]
    return (
      (IS_PARTY.test(before) && !IS_OF_PARTY.test(behind)) ||
      SUES.test(behind) ||
      (MUST.test(before) && PAYS.test(behind))
    )
  })
/** 被告二：, 起诉, 王磊诉, 客户是 and 代理, but neither 原告在, 告诉 nor 报告 */
const IS_PARTY =
  /(?:(?:[原被]告|第三人|申请[人方]|上诉[人方]|答辩人|(?<!协助)执行人|委托人|当事人|客户|[借贷]款人|出借人|债权人|[甲乙丙]方)[一二三四五六七八九十\d]?(?:[（(][^）)\n]*)?[）)]?[:：是为即系]?|(?<![投告起上申控反胜败])诉|(?:起|反)诉|(?<![原被转报公通广警劝])告(?:的是|了)?|追加|代理|代表)\s*$/u
/** 被告招商银行昆山支行账户 is where his money is, and 原告昆山市人民医院病历 tells where he was treated. */
const IS_OF_PARTY = /^的?(?:[账帐卡存]|流水|尾号|贷款|储蓄|[出住]院|病历|诊断|门诊|医疗费|检查|治疗|\d)/
/** 与王磊借款合同纠纷一案, 作为被告, 被我们告了, 向法院起诉 and 辩称 */
const SUES =
  /^(?:(?:[与和诉因]\p{Script=Han}{0,24}|\p{Script=Han}{2,10})纠纷|(?:作|列)?为(?:共同)?(?:[原被]告|第三人)|被\p{Script=Han}{0,6}[诉告](?!知)|(?:向\p{Script=Han}{0,14}(?:法院|仲裁委员?会?))?(?:提起)?(?:起诉|上诉|反诉|诉讼|应诉|辩称|答辩|诉称|申请执行|申请仲裁)|不服|诉|委托|索赔|打官司|告上|的(?:委托)?(?:诉讼)?代理)/u
/** 判令 before a firm, and what it shall do behind it */
const MUST = /(?:判[令决]|责令|请求|要求)$/
const PAYS = /^[^，。；\n]{0,20}(?:赔偿|支付|承担|返还|退还|赔付)/

function isStaffOf(person: string, forms: readonly string[]): boolean {
  const form = findBegin(person, forms)
  const rest = person.slice(form.length)
  const isSomebody = readAddress(rest) !== null && !isTitle(rest)
  return form !== '' && rest.length > 1 && !isSomebody && (form.length > 2 || isTitle(rest) || isDictionaryWord(rest))
}

/** “黑水锅子”火锅店 is one of 哈尔滨黑水锅子餐饮管理有限公司. */
function isItsRestaurant(value: string, forms: readonly string[]): boolean {
  const form = findBegin(value.replace(/[“”"「」]/g, ''), forms)
  return form.length > 2 && /[店馆楼庄]$/.test(value) && forms.some((name) => /餐饮/.test(name) && name.includes(form))
}

const isBehindWord = (name: string, text: string) =>
  Array.from(findEach(text, name)).every((start) => /\p{Script=Han}/u.test(text.charAt(start - 1)))

/** By these names lawyers call anybody. */
const EXAMPLES = words('张三 李四 王五 赵六 孙七 周八 吴九 郑十')
const IS_EXAMPLE = /(?:假[设如定]|如果|[比譬例]如|举例|打个比方)[^。\n]{0,16}(?:张三|李四|王五)/

/** 假设张三把房子卖给李四 names nobody. Elsewhere they are parties, and all of them where one is. */
function withExamplesAlike(terms: readonly MaskTerm[], text: string, told: readonly MaskTerm[]): readonly MaskTerm[] {
  const isKnown = (name: string) => terms.some(({ value }) => value === name)
  if (!EXAMPLES.some(isKnown) || told.some(({ value }) => EXAMPLES.includes(value))) return terms
  if (IS_EXAMPLE.test(text)) return terms.filter(({ value }) => !EXAMPLES.includes(value))
  // But neither 李四光 nor 王五十万
  const others = EXAMPLES.filter((name) => !isKnown(name) && new RegExp(`${name}(?![十百千万光丰])`).test(text))
  return [...terms, ...others.map(toTerm('person'))]
}

const isBeforeNumber = (word: string, text: string) =>
  Array.from(findEach(text, word)).every((start) =>
    /^ ?[\d一二两三四五六七八九十百千]/.test(text.slice(start + word.length, start + word.length + 2)),
  )

const isNoSurname = (character: string) => !SURNAMES.has(character) || EVERYDAY_SURNAMES.has(character)

/** 金步云 may own 金步商贸行, but 青桅占60% tells of 青桅. */
const isWholeName = (name: string) =>
  readPersonName(name) === name &&
  hasTypicalGivenName(name) &&
  !NAME_FOLLOWER.has(name.slice(-1)) &&
  !name.endsWith('占')

const isPhrase = (name: string) =>
  /^\p{Script=Han}{4,}$/u.test(name) && !isTransliterated(name) && !isMinorityName(name)

const TRADES: ReadonlySet<string> = new Set([...GENERIC_CORE, ...ORG_TRADES])

/** 华旭电子收购联创天成 names two, and 东方美居来装修 one. */
function joinsTold({ kind, value }: MaskTerm, forms: readonly string[], told: readonly MaskTerm[]): boolean {
  if (
    kind !== 'company' ||
    forms.includes(value) ||
    isShortened(
      value,
      told.map((term) => term.value),
    )
  )
    return false
  const [first, ...others] = findSeparateWords(
    value,
    forms.filter((form) => form && value.includes(form)),
  )
  // 如智联机器人未能上市
  if (first && /^[如若因由但而与和向对经让被即且及故则当]$/.test(value.slice(0, first.start))) return true
  const before = value.slice(0, first?.start)
  // 承蒙小川商事, and 仁怀窖上客酒业 for 贵州窖上客酒业有限公司
  if (first && first.word.length > 3 && before + first.word === value && /^[^新老大小]/.test(before))
    return (
      // 得利寺 belongs to 瓦房店市得利寺镇果农合作社.
      !told.some(({ value: name }) => name.includes(before)) &&
      (placeLength(before) === 0 || told.some(({ value: name }) => isWithin(before, name)))
    )
  const rest = first?.start === 0 ? value.slice(first.word.length) : ''
  // 声浪备料
  if (isDictionaryWord(rest) && !isTrade(rest) && !TRADES.has(rest) && !isCompanyName(rest)) return true
  const [next = ''] = divideIntoWords(rest)
  // But 顺达建材有限公司 is another firm than 东莞顺达检测技术有限公司.
  const isVerb =
    next.length === 2 &&
    isOrdinaryWord(next) &&
    !isCompanyName(next) &&
    !TRADES.has(next) &&
    !isTrade(next) &&
    // 深圳启珩同行咨询合伙企业（有限合伙）
    !/合伙[）)]$/.test(value) &&
    // 顺达金属制品有限公司 too
    (kindOfWord(next) === KIND.verb || !value.endsWith('有限公司'))
  // 塞风新能源靖边风电场 is what 塞风新能源 has there.
  // And so is 渝磁璧山工厂 of 渝磁.
  const isItsPlace =
    !/(?<!分)公司$/.test(value) &&
    ((findPlaceEnds(rest)[0] ?? 0) > 0 ||
      (/^..(?:工厂|仓库|基地|店)$/.test(rest) && (isDistrict(rest.slice(0, 2)) || isSomePlace(rest.slice(0, 2)))))
  // 天驰4S店
  // 海峡索 of 被海峡索兑
  const behind = first ? value.slice(first.start + first.word.length) : ''
  const isCut = behind.length === 1 && !/[厂店行社馆部所院坊园]/.test(behind)
  const isItsShop = /^(?:4[Ss]|门|总|分|旗舰|专卖|直营)店$/.test(rest)
  return (
    others.length > 0 ||
    isCut ||
    isItsPlace ||
    isItsShop ||
    (isVerb && rest.length > 2) ||
    /^[来去向与给对把被让和跟及]/.test(rest)
  )
}

/** 仁怀 lies in the 贵州 of 贵州窖上客酒业有限公司. */
function isWithin(place: string, company: string): boolean {
  const above = company.slice(0, findPlaceEnds(company)[0])
  return above !== '' && placeLength(above + place) === above.length + place.length
}

/** 骏采家具收江西赣木源实业有限公司的专票 names two, of which the first is known. 沐耘（昆山）食品有限公司 is one, whoever 沐耘 is. */
function withoutToldBefore(company: string, forms: readonly string[]): string {
  const form = findBegin(company, forms)
  const rest = company.slice(form.length)
  const start = form
    ? [1, 2, 3].find((length) => {
        const between = rest.slice(0, length)
        // 捷诚人力资源 sits in no 资源.
        return findPlaceEnds(rest.slice(length))[0] && !/[（(]/.test(between) && !isTrade(between)
      })
    : undefined
  return start && !findPlaceEnds(rest)[0] ? rest.slice(start) : company
}

/** 金岭老望 is 老望, who works there. */
function withoutFirmBefore(person: string, brands: readonly string[]): string {
  const brand = brands.find((one) => one.length > 1 && person.startsWith(one) && person !== one)
  const rest = brand ? person.slice(brand.length) : ''
  // 牧源场长 is no 场长.
  return readAddress(rest)?.isSurname || isWholeName(rest) ? rest : person
}

/** Behind 参会 stands 渝信小贷法务李敏, who is 李敏. But Hans Becker is Becker with his first name. */
function withoutPostBefore(term: MaskTerm, { names }: Reading): MaskTerm {
  // Nearly all names are shorter than one with a post.
  if (term.kind !== 'person' || term.value.length < 4) return term
  const name = names.find(
    ({ kind, word, most }) =>
      kind === 'person' &&
      most > 0.9 &&
      word.length > 1 &&
      !/^[A-Z]/.test(word) &&
      // 长殷若兰 of 秘书长殷若兰
      term.value.length > word.length + (SURNAMES.has(term.value.charAt(0)) ? 1 : 0) &&
      term.value.endsWith(word),
  )
  return name ? { ...term, value: name.word } : term
}

/** 强建社 has no legal form, and 阴晓峰公司决议效力确认纠纷 is about 阴晓峰: where the reader sees somebody and no firm, there is none. */
function readPersonIn(term: MaskTerm, { names }: Reading): MaskTerm {
  if (term.kind !== 'company' || IN_LETTERS.test(term.value)) return term
  const inside = names.filter(({ word }) => word.length > 1 && (term.value.includes(word) || word.includes(term.value)))
  const person = inside.find(({ kind, word, most }) => kind === 'person' && most > 0.9 && term.value.includes(word))
  const [, behind = ''] = person ? term.value.split(person.word) : []
  // But 王淑芬裁缝店 is a shop.
  const isFirm = behind !== '公司' && /(?:公司|集团|中心|合伙[）)]|[店厂社行馆所部室场坊园院铺])$/.test(behind)
  return person && !isFirm && inside.every(({ kind }) => kind === 'person')
    ? { kind: 'person', value: person.word }
    : term
}

/** Al Rashidi Trading LLC has a legal form. */
const IN_LETTERS = /^\p{Script=Latin}\P{Script=Han}* \P{Script=Han}*$/u

/** What the sentences name beside those who are known. */
function readOthers(text: string, hidden: MaskTerm[], told: MaskTerm[], toldForms: MaskTerm[]): Reading {
  // 方向 may be somebody and a direction in one text.
  const clear = hidden.filter(
    ({ value }) => /^[A-Z]/.test(value) || (!isOrdinaryWord(value.trim()) && !isTown(value.trim())),
  )
  const readable = withoutCaseNumbers(hideNames(text, clear, KNOWN)).replace(RECORD_ID, ' ')
  const read = readNames(readable, LEAST_LIKELY)
  const brands = toldForms.flatMap(({ kind, value }) => (kind === 'company' && !isOrdinaryWord(value) ? value : []))
  const cut = cutNames(
    read.names.map((name) =>
      name.kind === 'person' ? { ...name, word: withoutFirmBefore(withoutHome(name.word), brands) } : name,
    ),
    text,
    read.weigh,
  )
  // 王芳 is surer than 王芳老师.
  const asRead = new Set(read.names.map(({ word }) => word))
  const weights = read.weigh(cut.flatMap(({ word, kind }) => (kind === 'person' && !asRead.has(word) ? word : [])))
  // 马达 below 品名. But 材料：王丽身份证 names somebody.
  const goods = findGoods(text)
  const placesAndPosts = new Set(findPlacesAndPosts(text))
  const isGoods = (word: string) => {
    if (placesAndPosts.has(word)) return true
    const isPart = !hasTypicalGivenName(word) || isOrdinaryWord(word)
    // 黄桃, but 处方：王丽，阿莫西林 names whom it is for.
    const isWhole = isPart || isDictionaryWord(word)
    const ofGoods = goods.filter((cell) => (isWhole && cell === word) || (isPart && cell.startsWith(word)))
    return (
      ofGoods.length > 0 &&
      Array.from(findEach(text, word)).every((start) => ofGoods.some((cell) => text.startsWith(cell, start)))
    )
  }
  const named = goods.length + placesAndPosts.size > 0 ? cut.filter(({ word }) => !isGoods(word)) : cut
  const found = withoutTownsBefore(named, told, brands).map((name) => ({
    ...name,
    most: Math.max(name.most, weights.get(name.word) ?? 0),
  }))
  const wholeNames = [...told.map(({ value }) => value), ...found.map(({ word }) => word)].filter(
    (word) => word.length === 3 && SURNAMES.has(word.charAt(0)),
  )
  const surnames = new Set(wholeNames.map((name) => name.charAt(0)))
  // 博远担这个责任, 步野男鞋
  const forms = new Set(toldForms.flatMap(({ kind, value }) => (kind === 'company' ? value : [])))
  const isCutOut = createCutSearch(text, brands)
  const isAddition = createAdditionSearch(text)
  const toldSurnames = new Set(told.flatMap(({ kind, value }) => (kind === 'person' ? value.charAt(0) : [])))
  const others = found.filter(
    (name) =>
      !isCutOut(name.word) &&
      !(name.kind === 'person' && isAddition(name.word)) &&
      // 老朱老蔡都签了 names two, who are found as such.
      !(name.kind === 'person' && /^[老小].[老小].$/.test(name.word) && isCalledTwice(name.word)) &&
      !(toldSurnames.has(name.word.charAt(0)) && isBeginOfTitled(name, text)) &&
      !goesOnBehind(brands, name) &&
      !(/company|person/.test(name.kind) && forms.has(name.word.slice(0, -1)) && !isWholeName(name.word)),
  )
  // Where 屈婷 stands too, 屈婷总说佳佳要补课 tells of no 屈婷总.
  const clearPairs = found.flatMap(({ kind, word, most }) =>
    kind === 'person' && word.length === 2 && most > 0.99 && SURNAMES.has(word.charAt(0)) && !readAddress(word)
      ? word
      : [],
  )
  const known = new Set([...clearPairs, ...toldForms.flatMap(({ kind, value }) => (kind === 'person' ? value : []))])
  return {
    ...read,
    names: others.map((name) =>
      withoutVerbBehind(
        withoutCharacterBefore(withoutVerbBefore(withoutLineBefore(name, text), surnames, text), wholeNames, text),
        known,
      ),
    ),
  }
}

/** 付云 in 付云启尾款, and 安排云 in 安排云启发货, where 云启 is known: a guess takes no half of a name. */
function createCutSearch(text: string, known: readonly string[]): (word: string) => boolean {
  // The first place of each known name by its last, and the other way round.
  const [firsts, lasts] = [new Map<number, number>(), new Map<number, number>()]
  for (const { word, start } of findWords(text, known)) {
    const end = start + word.length
    // But 陈云启动了程序
    if (isDictionaryWord(text.slice(end - 1, end + 1)) && !isDictionaryWord(text.slice(end, end + 2))) continue
    firsts.set(end, start)
    lasts.set(start, end)
  }
  const isCut = (start: number, end: number) => {
    for (let place = start + 1; place < end; place++) {
      if ((lasts.get(place) ?? 0) > end || (firsts.get(place) ?? start) < start) return true
    }
    return false
  }
  return (word) => {
    const places = word.length > 1 ? [...findEach(text, word)] : []
    return places.length > 0 && places.every((start) => isCut(start, start + word.length))
  }
}

const isCalledTwice = (word: string) => [word.slice(0, 2), word.slice(2)].every((half) => readAddress(half)?.isSurname)

/** 秦房 in 秦房东要涨价 */
const isBeginOfTitled = ({ word }: ReadName, text: string) =>
  word.length === 2 &&
  Array.from(findEach(text, word)).every((start) =>
    [3, 4].some((length) => {
      const address = readAddress(text.slice(start, start + length))
      return address?.core === word.charAt(0) && address.after.length === length - 1 && !isFamiliar(address.after)
    }),
  )

/** Who writes in a chat. 语文袁老师 is 袁老师, and 发送时间 nobody. */
function findWriters(text: string, { names, weigh }: Reading, told: readonly MaskTerm[]): MaskTerm[] {
  const likely = [
    ...told.map(({ value }) => value),
    ...names.flatMap(({ kind, word, most }) =>
      /person|company/.test(kind) && most > 0.6 && word.length > 1 ? word : [],
    ),
  ]
  // 明月几时有 is no 明月, nor 月是故乡明 any 故乡明.
  const isPart = (value: string, word: string) =>
    word !== value &&
    value.includes(word) &&
    !(value.startsWith(word) && isOrdinaryWord(word)) &&
    (readAddress(word) !== null || readPersonName(word) === word || text.replaceAll(value, ' ').includes(word))
  const persons = told.flatMap(({ kind, value }) => (kind === 'person' ? value : []))
  const all = findSpeakers(text, persons).map((term) => ({ term, nickname: readNickname(term.value, persons) }))
  const nicknamed = all.flatMap(({ term: { value }, nickname }): MaskTerm[] =>
    nickname ? [{ value, kind: 'person', address: nickname }] : [],
  )
  const speakers = all.flatMap(({ term, nickname }) =>
    nickname || likely.some((word) => isPart(term.value, word)) ? [] : term,
  )
  const likelihoods = weigh(speakers.map(({ value }) => value))
  return [
    ...nicknamed,
    ...speakers.filter(
      ({ value }) => (likelihoods.get(value) ?? 0) > 0.03 || told.some((term) => value.startsWith(term.value)),
    ),
  ]
}

function cutTerm(term: MaskTerm): MaskTerm[] {
  // The title of 律师-郜 belongs to his address.
  // 龚亮等14人
  const withoutTitle = term.address ? term.value : withoutTitles(term.value).replace(/(?<=..)等$/, '')
  const value = term.kind === 'company' ? cutCompany(term.value) : withoutTitle
  return value ? [{ ...term, value }] : []
}

/** Each once. Of hospitals the reader finds those that aren't public, and 起诉昆山市人民医院 tells of a party. */
function findWholeCompanies(text: string, labelled: MaskTerm[], isVocabulary: (term: string) => boolean): string[] {
  const known = labelled.flatMap(({ kind, value }) => (kind === 'company' ? value : []))
  const found = new Set(findCompanies(text, known, isVocabulary).map(({ value }) => value))
  return [...found].filter(
    (value) =>
      known.includes(value) ||
      isEverybodys(value) ||
      (HOSPITAL.test(value) ? isPublic(value) && isPartyThere(value, text) : !(isPublic(value) || endsWithVerb(value))),
  )
}

const HOSPITAL = /(?:医院|卫生院|保健院)$/

/** 在GitHub上传公司代码, 老田水产那笔货款该进公司户. But 交发集团 is 昆山交通发展控股集团, and 调启航公司内档 tells of 启航. */
function endsWithVerb(company: string): boolean {
  const [, core = ''] = /^(.*[^限任])(?:公司|集团)$/.exec(company) ?? []
  const last = divideIntoWords(core).at(-1) ?? ''
  const isVerb = kindOfWord(last) === KIND.verb && !isTrade(last) && !TRADES.has(last)
  return core.length - last.length > 2 && isVerb && !findPlaceEnds(core)[0]
}

function findPersons(rest: string, reading: Reading, text: string): string[] {
  const searches = [
    findPersonsAfterRoles,
    findPersonsBehindPosts,
    findPersonsBeforePeoples,
    findPersonsBeforeMarks,
    findPersonsByRareCharacters,
    findPersonsBeforeFirms,
  ]
  // 被申请人金源仓储 is no 金源.
  const firms = reading.names.flatMap(({ kind, word, most }) => (kind === 'company' && most > 0.8 ? word : []))
  const isBegunFirm = (name: string) =>
    firms.some(
      (firm) =>
        firm.length > name.length + 1 &&
        firm.startsWith(name) &&
        Array.from(findEach(rest, name)).every((start) => rest.startsWith(firm, start)),
    )
  const named = [...new Set(searches.flatMap((find) => find(rest)))].filter((name) => !isBegunFirm(name))
  const weights = reading.weigh(named)
  const likelihoods = new Map(reading.names.map(({ word, most }) => [word, most]))
  // 证人苏醒后不能说话, 原告党龄三十年
  const isNone = (name: string) => {
    const likelihood = likelihoods.get(name) ?? weights.get(name) ?? 1
    return likelihood < (isOnlyWord(name) ? CLEAR_OF_WORD : leastOf(name))
  }
  const persons = reading.names.filter(({ kind, word, most }) => kind === 'person' && most > 0.6 && word.length > 1)
  // 方郄振 in 被告方郄振国
  const isCutOut = createCutSearch(
    rest,
    persons.flatMap(({ word, most }) => (most > 0.9 && !readAddress(word) ? word : [])),
  )
  const found = named
    .filter((name) => !isNone(name) && !isCutOut(name))
    .map((value) => withoutTitles(findRead(value, persons, weights.get(value) ?? 1) ?? value))
  const read = reading.names.flatMap(({ kind, word }) => (kind === 'person' ? word : []))
  return [...withoutDuties(found, reading), ...joinMinorityNames(read, text)]
}

/** 韩雪检测某某公司的样品: whoever does something to a firm is somebody. */
function findPersonsBeforeFirms(rest: string): string[] {
  return Array.from(rest.matchAll(DONE_TO_FIRM), ([, name = '', act = '']) => ({ name, act })).flatMap(
    ({ name, act }) =>
      readPersonName(name + act) === name &&
      hasTypicalGivenName(name) &&
      !isOrdinaryWord(name) &&
      (isDictionaryWord(act) || isOrdinaryWord(act)) &&
      !isSentenceWord(act)
        ? name
        : [],
  )
}

const DONE_TO_FIRM = /(?<!\p{Script=Han})(\p{Script=Han}{2,3})(\p{Script=Han}{2})了?某某公司/gu

/** Behind 原告 a surname that begins many words needs the reader, the more so before what hardly is a given name. */
const leastOf = (name: string) => (!EVERYDAY_SURNAMES.has(name.charAt(0)) ? 0 : hasTypicalGivenName(name) ? 0.2 : 0.5)

function withoutPartsOf(companies: readonly string[], names: readonly ReadName[]): ReadName[] {
  const whole = companies.filter((value) => value.endsWith('公司'))
  const brands = whole.map(brandOf)
  return names.filter((name) => !goesOnBehind(brands, name) && !isShopOf(whole, name))
}

/** Companies first. */
function distinctTerms(terms: readonly MaskTerm[]): MaskTerm[] {
  const distinct = new Map<string, MaskTerm>()
  for (const term of terms.toSorted((one, other) => one.kind.localeCompare(other.kind))) {
    if (!distinct.has(term.value)) distinct.set(term.value, term)
  }
  return [...distinct.values()]
}

/** What `hideNames` has put into the text. */
function isStandIn(value: string, text: string): boolean {
  return Object.values(STAND_INS).some((name) => value.includes(name)) && !text.includes(value)
}

/** Of the words below it, hardly one in five is a name. */
const LEAST_LIKELY = 0.35

/** Of courts and of the police: 苏公（白）受案字〔2026〕0417号. They stay. */
export function withoutCaseNumbers(text: string): string {
  let result = ''
  let position = 0
  for (const { index, 0: number } of text.matchAll(CASE_NUMBER)) {
    const [before = ''] = BEFORE_CASE_NUMBER.exec(text.slice(Math.max(position, index - 16), index)) ?? []
    result += `${text.slice(position, index - before.length)} `
    position = index + number.length
  }
  return result + text.slice(position)
}

const CASE_NUMBER = /[（(〔[]\d{4}[）)〕\]][\u4e00-\u9fa5\d]{0,12}号/g
const BEFORE_CASE_NUMBER = /(?:[\u4e00-\u9fa5]{1,4}[（(][\u4e00-\u9fa5]{1,3}[）)])?[\u4e00-\u9fa5]{0,12}$/

/**
 * 谨祝贵公司 and 高管可以投资公司 are nobody: a rule sees less than the reader. Who has a legal form hardly is a sentence. Of 杨波挪用公司 only
 * what stands behind 杨波 may name one.
 */
function withoutSentences(
  companies: readonly string[],
  { weigh, names }: Reading,
  text: string,
  forms: readonly string[],
): string[] {
  const persons = names.flatMap(({ kind, word, most }) => (kind === 'person' && most > 0.8 ? word : []))
  const known = [...persons, ...forms.filter((form) => form.length > 1)]
  const cut = new Map(companies.map((name) => [name, withoutKnownBefore(name, known, text)]))
  const weights = weigh([...new Set(cut.values())])
  return companies.flatMap((whole) => {
    // The reader has learnt that a bank is nobody: its place tells whether it is a party.
    if (isEverybodys(whole) || (HOSPITAL.test(whole) && isPublic(whole))) return whole
    const name = cut.get(whole) ?? whole
    const isClear = name === whole && !/[^限任团]公司$/.test(name)
    // 工长老乔跑来讲公司欠他三万
    if (!isClear && persons.some((person) => name.indexOf(person) > 0)) return []
    // 送包头稀土研究院检测, but 被告包头稀土研究院
    const isResearch = /研究[院所]$/.test(name)
    return (weights.get(name) ?? 1) > (isResearch ? 0.35 : isClear ? 0.004 : 0.15) ? name : []
  })
}

/** 往公司 of 总往公司, where the text has 于总往公司. But 泓泰担保公司 is one, whoever 泓泰 is. */
function withoutKnownBefore(company: string, known: readonly string[], text: string): string {
  if (!/(?:[^限任]公司|集团|合作社|律所)$/.test(company)) return company
  for (const name of known) {
    for (let start = 0; start < name.length; start++) {
      const end = name.slice(start)
      if (!company.startsWith(end)) continue
      const rest = company.slice(end.length)
      const kind = rest.replace(/(?:公司|集团|合作社|律所)$/, '')
      if (kind && !isTrade(kind) && !TRADES.has(kind) && text.includes(name + rest)) return rest
    }
  }
  return company
}

/** A name that slips through is worse than a duty that is hidden. */
const LEAST_OF_DUTY = 0.15

/** 卖方应开票 names nobody, though 应 is a surname: in 被告应建国 the reader sees somebody. */
function withoutDuties(persons: readonly string[], { weigh }: Reading): string[] {
  const weights = weigh(persons)
  return persons.filter((name) => {
    const couldBeDuty =
      (NOT_IN_NAME.has(name.charAt(0)) || name.startsWith('经')) &&
      (!hasTypicalGivenName(name) || splitWords(name.slice(1)).length === 1)
    return !couldBeDuty || (weights.get(name) ?? 1) > LEAST_OF_DUTY
  })
}

/** Where a name begins the reader knows better: 客户说鼎盛贸易有限公司, and 平电器有限公司 of 和平电器有限公司. */
function readCompany(value: string, { names, weigh }: Reading, persons: readonly string[], text: string): string {
  // 楼下金鼎环保公司, where the reader sees 金鼎环保
  const called = names.find(({ word }) => value.endsWith(`${word}公司`) && value.length > word.length + 2)?.word
  const before = called ? value.slice(0, -called.length - 2) : ''
  if (called && /^\p{Script=Han}+$/u.test(before) && !placeLength(before)) {
    if ((weigh([before]).get(before) ?? 0) < 0.05) return `${called}公司`
  }
  const found = names.find(({ word }) => {
    if (!word.endsWith(value) && !value.endsWith(word)) return false
    const [longer, shorter] = word.length > value.length ? [word, value] : [value, word]
    const before = longer.slice(0, -shorter.length)
    if (!/^\p{Script=Han}+$/u.test(before)) return false
    // 网络科技公司 may stand without 鼎川 too.
    if (longer === word) return !before.includes('公司') && !text.replaceAll(word, ' ').includes(value)
    // 杨伟任苏州恒信有限公司监事
    if (persons.some((person) => before.startsWith(person) && person !== before)) return true
    // 北京 and 鼎川 belong to the name, and 北海市 begins it.
    return placeLength(before) === 0 && (weigh([before]).get(before) ?? 0) < 0.5
  })
  return found?.word ?? value
}

/** 司机宁珂，女 tells of 宁珂, 证人吉克木呷 of 吉克木呷, and 被告人王磊曾供述 of 王磊. */
function findRead(value: string, persons: readonly ReadName[], likelihood: number): string | undefined {
  const isMeant = ({ word, most }: ReadName) => {
    // 经理越力行长期骂人, where 行长 is a word
    const isLonger = word.startsWith(value) && word.length > value.length + (value.length === 2 && most > 0.97 ? 0 : 1)
    // 四六 is no name where 李四六 stands.
    const isShorter = value.endsWith(word) && (value.length > word.length + 1 || !SURNAMES.has(value.charAt(0)))
    const isBegun = value.startsWith(word) && most > 0.9 && likelihood < 0.75
    return isShorter || isLonger || isBegun
  }
  return persons.find(isMeant)?.word
}

/** What the text calls them. */
function findToldForms(text: string, told: MaskTerm[], isVocabulary: (term: string) => boolean): MaskTerm[] {
  return findNames(told, text, new Map(), isVocabulary).flatMap(({ value: name, forms, kind }) => {
    // 古丽 is part of many a name, also where it is short for 阿依古丽·买买提, and so is the 毕力格 of 莎仁毕力格.
    const isForeign = kind === 'person' && (/[·•]/.test(name) || isForeignName(name))
    return forms.flatMap((value) => (isForeign && value !== name && !/[·•]/.test(value) ? [] : { value, kind }))
  })
}

/** 澜圃公司, Kairui and 丽华. 澜圃 alone may begin another name, and 濮阳, the 吉木 of 吉木伍呷 or Hartley
 *  be those of a whole family. */
function isClear({ value, kind }: MaskTerm, told: readonly MaskTerm[]): boolean {
  if (kind === 'company') return /公司$|^[A-Z][a-z]+$/.test(value)
  return !told.some(
    (term) =>
      term.value !== value &&
      (/^\p{Script=Han}+$/u.test(term.value) ? term.value.startsWith(value) : term.value.endsWith(` ${value}`)),
  )
}

/** Neither 保定果大娘, least of all where 果秀珍 is told, nor 港通王会计 of 港通煤炭 is a company. */
function withoutTownsBefore(
  names: readonly ReadName[],
  told: readonly MaskTerm[],
  brands: readonly string[],
): ReadName[] {
  const surnames = new Set(told.flatMap(({ kind, value }) => (kind === 'person' ? value.charAt(0) : [])))
  return names.map((name) => {
    const brand =
      name.kind === 'company' ? brands.find((one) => one.length > 1 && name.word.startsWith(one)) : undefined
    const end = brand?.length ?? (name.kind === 'company' ? placeLength(name.word) : 0)
    const address = end > 0 ? readAddress(name.word.slice(end)) : null
    const isPerson = address?.after && (address.isSurname || surnames.has(address.core))
    return isPerson ? { ...name, kind: 'person', word: name.word.slice(end) } : name
  })
}

/** 望任 before 女士, where 任亚楠 is somebody */
function withoutVerbBefore(name: ReadName, surnames: ReadonlySet<string>, text: string): ReadName {
  const [verb, surname] = [name.word.charAt(0), name.word.charAt(1)]
  if (name.kind !== 'person' || name.word.length !== 2 || !surnames.has(surname) || surnames.has(verb)) return name
  const end = findFirst(text, name.word) + 2
  const title = text.slice(end, end + 2)
  return /^(?:女士|先生|小姐)$/.test(title) ? { ...name, word: surname + title } : name
}

/** 粮满仓 in 交粮满仓才走 is 满仓, where 昝满仓 is somebody, and in 羊毛老韩拉走了 it was 老韩. */
function withoutCharacterBefore(name: ReadName, others: readonly string[], text: string): ReadName {
  const { kind, word, most } = name
  const given = word.slice(1)
  const isNickname = /^老/.test(given) && !isTitle(given) && readAddress(given)?.isSurname
  if (kind === 'person' && isNickname && text.replaceAll(word, ' ').includes(given)) return { ...name, word: given }
  const isClear = most > 0.8 && SURNAMES.has(word.charAt(0))
  if (kind !== 'person' || isClear || given.length !== 2 || isTitle(given)) return name
  const hasOwner = others.some((other) => other !== word && other.endsWith(given))
  return hasOwner ? { ...name, word: given } : name
}

/** The line ends with 经营, and 者皮先进 is 皮先进. */
function withoutLineBefore(name: ReadName, text: string): ReadName {
  const { kind, word } = name
  const start = kind === 'person' && word.length > 2 && SURNAMES.has(word.charAt(1)) ? findFirst(text, word) : 0
  const [, before = ''] = /(\p{Script=Han}{2})\n$/u.exec(text.slice(Math.max(0, start - 3), start)) ?? []
  return before && isDictionaryWord(before + word.charAt(0)) ? { ...name, word: word.slice(1) } : name
}

/** 石布来问过 tells of 石布, where 阿牛石布 is somebody, and so does 阿娟度 of 阿娟 in Cantonese. */
function withoutVerbBehind(name: ReadName, known: ReadonlySet<string>): ReadName {
  const [form, last] = [name.word.slice(0, -1), name.word.slice(-1)]
  const isCantonese = /[嚟喺嘅咗冇佢攞畀]/.test(last) || (last === '度' && readAddress(form) !== null)
  if (name.kind === 'person' && form.length > 1 && isCantonese) return { ...name, word: form }
  // 张伟登不进去
  const isMore = NAME_FOLLOWER.has(last) || (form.length > 1 && name.most < 0.98)
  return name.kind === 'person' && known.has(form) && isMore ? { ...name, word: form } : name
}

const SHOP = /(?:(?:官方)?(?:旗舰|专卖|专营|直营|门|总|分|[一二三四五六七八九十])店|店铺|网店)$/

/** 沐岚家居旗舰店 sells for 南通沐岚家居用品有限公司. */
function isShopOf(companies: readonly string[], { kind, word }: ReadName): boolean {
  // 牧歌印象大召店 and 骏泽汽车雨花店 too
  const [, seat = ''] = /..(..)店$/.exec(word) ?? []
  const name =
    seat && (isSomePlace(seat) || kindOfWord(seat) === KIND.place) ? word.slice(0, -3) : word.replace(SHOP, '')
  return kind === 'company' && name !== word && companies.some((company) => company.includes(name))
}

/** 兴城投 is 兴城建设投资, but 鼎川的 no 鼎川. */
const isShortened = (word: string, companies: readonly string[]) =>
  /[投建发运控](?:集团)?$/.test(word) &&
  companies.some((company) => company.length > word.length && isTakenFrom(word, company))

/** 悦邻里管家 is 悦邻里 and who works there, but 澜圃物业 another company than 澜圃商贸. */
function goesOnBehind(brands: readonly string[], { kind, word }: ReadName): boolean {
  if (kind !== 'company') return false
  const rest = word.slice(findBegin(word, brands).length)
  if (rest === word || isShortened(word, brands)) return false
  if (/^[厂店]?$/.test(rest.replace(SHOP, ''))) return true
  return (
    !isBrandLonger(rest) &&
    !isCompanyName(rest) &&
    ![...GENERIC_CORE, ...ORG_TRADES].some((trade) => rest.includes(trade))
  )
}

/** Each stays a name to the searches, and no word of it is left. */
export function hideNames(text: string, names: MaskTerm[], standIns = STAND_INS): string {
  const kinds = new Map(names.map(({ value, kind }) => [value.trim(), kind]))
  const words = [...kinds.keys()].filter((word) => word.length > 1)
  return replaceWords(text, words, (word) => standIns[kinds.get(word) ?? 'person'])
}

const STAND_INS = { person: '王某', company: '某某公司' }
