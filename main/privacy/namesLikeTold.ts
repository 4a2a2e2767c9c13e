// Who is called almost like somebody whom the user has told, and is another: 李明华 is no 李明, and 碧榕湾 none of 碧榕房地产.

import { BEHIND_ROLE, readAddress } from './addresses'
import { brandOf } from './companyForms'
import { findLatinCompanies } from './latinNames'
import { type MaskTerm, toTerm } from './maskTerms'
import { soundsAlike } from './misspelt'
import { isFunctionWord } from './nameCharacters'
import { readNames } from './nameReader'
import { NAME_FOLLOWER, SURNAMES } from './partyWords'
import { hasTypicalGivenName, isOrdinaryWord, readPersonName, startsWord } from './personShape'
import { remember } from './remember'
import { findSpeakers } from './speakers'
import { findEach, findWords } from './wordSearch'

/** 李明华 is somebody else than the 李明 whom the user has told, but 李明来了 tells of him. */
export function findLongerNames(text: string, told: MaskTerm[]): MaskTerm[] {
  const names = told.flatMap(({ kind, value }) => (kind === 'person' ? value.trim() : []))
  const pairs = names.filter((name) => name.length === 2)
  const readName = remember(readPersonName)
  return findWords(text, pairs).flatMap(({ word, start }) => {
    const value = readName(text.slice(start, start + MAX_NAME_READ)) ?? word
    const isLonger =
      value !== word &&
      readAddress(value)?.core !== word &&
      hasTypicalGivenName(value) &&
      !NO_GIVEN_NAME.test(text.slice(start + 2, start + 4)) &&
      // 周伟华为公司的股票
      !(isOrdinaryWord(text.slice(start + 2, start + 4)) && text.split(value).length === 2)
    return isLonger && isRead(value, text.slice(Math.max(0, start - REACH), start + REACH))
      ? [toTerm('person')(value)]
      : []
  })
}

/** Lysgaard Agency ApS is no Henrik Lysgaard, and 佛山市志强门窗有限公司 and 志强五金 no 麦志强, who may own them. */
export function findOwnFirms(text: string, told: MaskTerm[], toldForms: MaskTerm[]): MaskTerm[] {
  const ownerNames = new Set(told.flatMap(({ kind, value }) => (kind === 'person' ? value.split(' ') : [])))
  const isTold = (firm: string) => told.some(({ kind, value }) => kind === 'company' && value.includes(firm))
  const latin = findLatinCompanies(text).filter((firm) => ownerNames.has(firm.split(' ')[0] ?? ''))
  const called = toldForms.flatMap(({ kind, value }) =>
    kind === 'person' && /^\p{Script=Han}{2,3}$/u.test(value) && !ownerNames.has(value) ? value : [],
  )
  const firms = findWords(text, called).flatMap(({ word, start }) => {
    if (ownerNames.has(text.charAt(start - 1) + word)) return []
    const around = text.slice(Math.max(0, start - REACH), start + FIRM_REACH)
    return readNames(around, 0.35).names.flatMap(({ kind, word: firm, most }) =>
      kind === 'company' && most > A_FIRM && firm !== word && firm.includes(word) ? firm : [],
    )
  })
  // 志强五金 who writes in a chat is 志强 himself.
  const speakers = new Set(findSpeakers(text, [...ownerNames]).map(({ value }) => value))
  return [...latin, ...firms].filter((firm) => !isTold(firm) && !speakers.has(firm)).map(toTerm('company'))
}

/** Of what the reader takes for a firm with somebody's name in it, nine of ten are one. */
const A_FIRM = 0.75
/** More than a firm has behind its owner's name. */
const FIRM_REACH = 40

/** 许海涛 is no 许 beside the 姜海涛 whom the user has told. But 张慧敏 may be how somebody heard 仉慧敏. */
export function findOtherFamilies(text: string, told: MaskTerm[], toldForms: MaskTerm[]): MaskTerm[] {
  const names = new Set(told.map(({ value }) => value.trim()))
  const givenNames = toldForms.flatMap(({ kind, value }) =>
    kind === 'person' && /^\p{Script=Han}{2}$/u.test(value) && !names.has(value) ? value : [],
  )
  return findWords(text, givenNames).flatMap(({ word, start }) => {
    // 康寿堂 is no 罗康寿.
    const house = HOUSE.exec(text.slice(start + word.length, start + word.length + 2))?.[0]
    if (house) return [toTerm('company')(word + house)]
    const around = text.slice(Math.max(0, start - REACH), start + REACH)
    const value = text.charAt(start - 1) + word
    const isIntroduced = isNamedThere(text, start - 1)
    const isOther =
      SURNAMES.has(value.charAt(0)) &&
      !names.has(value) &&
      // 去问艳梅小兵 names two, and 东方启明 is a firm.
      !givenNames.some((given) => text.startsWith(given, start - given.length)) &&
      (isIntroduced || startsWord(text, start - 1)) &&
      ![...names].some((name) => soundsAlike(name, value))
    const behind = text.slice(start + word.length, start + word.length + 3)
    const isSurname = () => isIntroduced || !mayBelongToSentence(value.charAt(0), behind)
    return isOther && isSurname() && isRead(value, around) ? [toTerm('person')(value)] : []
  })
}

/** 应培元要求, 向培元借款 and 和培元是夫妻 tell of 何培元. But 应培元说 names another. */
function mayBelongToSentence(surname: string, behind: string): boolean {
  // 经志强、水生双方协商
  if (/[应代经连]/.test(surname)) return behind.startsWith('、') || IN_SENTENCE.test(surname + behind)
  return isFunctionWord(surname)
}

export function isToldInSentence(name: string, text: string, told: readonly MaskTerm[]): boolean {
  const isGivenName = told.some(
    ({ kind, value }) => kind === 'person' && value !== name && value.slice(1) === name.slice(1),
  )
  return (
    isGivenName &&
    Array.from(findEach(text, name)).every((start) => {
      const behind = text.slice(start + name.length, start + name.length + 3)
      return !isNamedThere(text, start) && mayBelongToSentence(name.charAt(0), behind)
    })
  )
}

/** 他妈和丽琼 and 付凡利1万 tell of 晏丽琼 and 孟凡利, whom the text names too. */
export function isOtherInSentence(name: string, text: string, persons: readonly MaskTerm[]): boolean {
  const isGivenName = persons.some(
    ({ kind, value }) => kind === 'person' && value.length === 3 && value !== name && value.slice(1) === name.slice(1),
  )
  const [surname = ''] = name
  return (
    isGivenName &&
    name.length === 3 &&
    Array.from(findEach(text, name)).every((start) => {
      const behind = text.slice(start + name.length, start + name.length + 12)
      const isBetween = /[和向]/.test(surname) && /[\p{Script=Han}]/u.test(text.charAt(start - 1))
      const isSaid = surname === '付' ? IS_PAID.test(behind) : isBetween && (surname === '和' || TO_WHOM.test(behind))
      // 组长和德厚叔
      const isFamily = surname === '和' && /^[叔伯哥姐嫂婶姨]/.test(behind)
      return isFamily || (isSaid && !isNamedThere(text, start))
    })
  )
}

const IS_PAID = /^ ?(?:[\d一二两三四五六七八九十]|现金|[货工尾余]款|工[资钱])/
const TO_WHOM = /^[^，。；]{0,10}(?:借|买|购|付|转|汇|催|讨|要钱|要求|主张|出具|承诺)/

/** 司机叫仇海涛, 证人向海涛 */
function isNamedThere(text: string, start: number): boolean {
  const before = text.slice(Math.max(0, start - 4), start)
  return /(?:叫|证人)$/.test(before) || BEHIND_ROLE.test(before)
}

const IN_SENTENCE =
  /^(?:应(?:[的之]?要求|[的之]?[邀请])|代(?:[持签收付领缴办还垫管写购为])|经(?:同意|介绍|手|[催询核确签授允多])|连(?:[都也]|自己|本人))/

const HOUSE = /^(?:堂(?![哥弟姐妹兄嫂叔伯侄姑])|[斋阁轩])/

/** “欧洛士” is what others sell, where 欧洛 is a party, and “Fern Star” a ship. But “欧洛牌” is its own, and “欧洛说” names it. */
export function findLongerBrands(text: string, told: MaskTerm[]): MaskTerm[] {
  const quoted = [...new Set(Array.from(text.matchAll(QUOTED_NAME), ([, name = '']) => name))]
  const companies = told.flatMap(({ kind, value }) => (kind === 'company' ? value : []))
  const isOther = (name: string) => {
    const [, first = ''] = /^(\S+) /.exec(name) ?? [name, name.slice(0, -1)]
    return companies.some(
      (company) => !company.includes(name) && (brandOf(company) === first || company.split(' ').includes(first)),
    )
  }
  return quoted.filter((name) => !NAME_FOLLOWER.has(name.slice(-1)) && isOther(name)).map(toTerm('company'))
}

/** 碧榕湾二期 and 碧榕花园 are what 碧榕房地产 has built or manages, and two. */
export function findEstates(text: string, told: readonly MaskTerm[]): MaskTerm[] {
  const builders = told.flatMap(({ kind, value }) =>
    kind === 'company' && /地产|房产|置业|物业/.test(value) && brandOf(value) ? brandOf(value) : [],
  )
  return findWords(text, builders).flatMap(({ word, start }) => {
    const [estate = ''] = ESTATE.exec(text.slice(start + word.length, start + word.length + 8)) ?? []
    return estate && !NAME_FOLLOWER.has(estate.charAt(0)) ? toTerm('company')(word + estate) : []
  })
}

const ESTATE =
  /^小区|^[·•]\p{Script=Han}{2,4}(?=[”"」，。；、\s\d]|$)|^(?:\p{Script=Han}?[湾苑府邸庭郡墅轩阁]|[花家]园|公馆)(?=[\d一二三四五六七八九十]+[期栋幢座号]|小区|项目|楼盘|的?(?:业主|房[子屋]|物业)|[，。；、,;\s]|$)/u

const QUOTED_NAME =
  /[“"「]((?:\p{Script=Han}{2,3}(?![牌号店厂行馆社园坊部章家人帮总群线版款型车船楼城院路村])\p{Script=Han}|[A-Z][a-z]{3,} [A-Z][a-z]{2,}))[”"」]/gu

/** Nine of ten names are as sure, and few of 苟丽花7.5万. */
const isRead = (name: string, text: string) => (readNames(text, 1).weigh([name]).get(name) ?? 0) > 0.98
/** So many characters on both sides tell whether a name ends. */
const REACH = 24

const MAX_NAME_READ = 12
/** 李明正在服刑, 李明尚欠, 李明先付定金, and 李明代 where somebody signs for him */
const NO_GIVEN_NAME =
  /^[尚曾遂]|^[东西]城|^新[换买来开]|正[在式好]|^[两二三四五六七八九十][兄父姐姊母人口家个方]|^代(?!\p{Script=Han})|先(?!生)|[建工农中]行|^月[收薪工供租息]/u
