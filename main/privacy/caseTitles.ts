// Whom a lawyer calls a case after, however short the names are: 云栖酒店诉恒筑、瀚图、正衡.

import type { SubjectKind } from '../../shared/folders/folders'
import { readAddress } from './addresses'
import { listCalledPersons } from './calledPersons'
import { isTakenFrom } from './companyForms'
import { isCompanyName } from './companyNames'
import { isEverydayWord } from './everydayWords'
import type { MaskTerm } from './maskTerms'
import { readNames } from './nameReader'
import { GENERIC_CORE, NOT_IN_ORG_NAME, PUBLIC_BODY, ROLE_FOLLOWING_TERM } from './partyWords'
import { hasTypicalGivenName, isOrdinaryWord, readPersonName, splitWords } from './personShape'
import { findPlaceEnds, isPlace, isTown } from './places'
import { remember } from './remember'

/** Not 起诉, 上诉 and the like. */
const VERSUS = '(?<![起上申反应胜败公自投控撤告])诉'
const MATTER = '(?:纠纷|交通事故|争议|一?案|离婚|继承|仲裁)'
const SIDES = new RegExp(
  `^(?:.*[\\s号】])?(.{2,40}?)(${VERSUS}(?![讼求请状]|前[^夫妻])|vs\\.?|[与和](?=.*${MATTER}$))(.{2,60})$`,
  'i',
)
const BETWEEN = /[、，,；;]|(?<=..)[与和及](?=..)/

type Party = Pick<MaskTerm, 'value' | 'kind'>

/**
 * Without those of the `roster`, who are known by all forms of their names. A word that `isStatuteVocabulary` confirms may be anybody,
 * as in 业主诉开发商.
 */
export function findTitleParties(
  title: string,
  isStatuteVocabulary: (term: string) => boolean,
  roster: readonly Party[] = [],
): Party[] {
  const text = title.trim().slice(0, 200)
  const read = readTitle(text).map(({ value, kind }) => ({
    value: withoutMatterBehind(value, text, isStatuteVocabulary),
    kind,
  }))
  const [, claimant = '', , defendant = ''] = SIDES.exec(text) ?? []
  // 张三, 平安财险 and 昆山市中医院 tell the reader of nobody.
  const others = [claimant, defendant]
    .flatMap((side) => side.trim().split(BETWEEN))
    .filter((side) => !read.some(({ value }) => side.includes(value)))
    .map((side) => withoutMatter(side, isStatuteVocabulary))
    .map((value): Party => ({ value, kind: isPerson(value) ? 'person' : 'company' }))
    .filter(({ value, kind }) => kind === 'person' || !(isAnybody(value) || isStatuteVocabulary(value)))
  return (
    [...read, ...others]
      // 陈某某 says that he isn't to be named.
      .filter(({ value }) => value.length > 1 && !value.includes('某') && !isAuthority(value))
      .filter(({ value }) => !mayMeanOneOf(roster, value))
      .sort((one, other) => text.indexOf(one.value) - text.indexOf(other.value))
  )
}

/** Below it hardly a word is a name there: 房东, 开发商. */
const LEAST = 0.3

const readTitle = remember(
  (title) =>
    readNames(title, LEAST).names.flatMap(({ kind, word }): Party[] => {
      // 太平洋保, where the reader is unsure of 险
      const end = title.indexOf(word) + word.length
      const isCut = kind === 'company' && isEverydayWord(title.slice(end - 1, end + 1))
      // 张总 is found in each text.
      const isTitled = readAddress(word)?.after
      return (kind === 'person' || kind === 'company') && !isCut && !isTitled ? [{ value: word, kind }] : []
    }),
  5000,
)

/** Of a party that somebody has typed. 恒泰 and 云杉文旅 are firms, and a whole name is somebody's, however it sounds. */
export function readKind(name: string): SubjectKind {
  const isWhole = !/^\p{Script=Han}+$/u.test(name) || (name.length === 3 && isPerson(name))
  const [party] = isWhole ? [] : readTitle(`${name}与陈志纠纷`)
  return isCompanyName(name) || (party?.kind === 'company' && party.value === name) ? 'company' : 'person'
}

/** 海韵 is 宁波海韵贸易有限公司, and 建国 or 老马 is 马建国. */
export function mayMeanOneOf(roster: readonly Party[], word: string): boolean {
  const address = readAddress(word)
  const persons = roster.flatMap(({ kind, value }) => (kind === 'person' ? value : []))
  return (
    (address !== null && listCalledPersons(address, persons).length > 0) ||
    roster.some(({ kind, value }) => value.includes(word) || (kind === 'company' && isTakenFrom(word, value)))
  )
}

/** 高盛建设 is 高盛 in 高盛建设工程施工合同纠纷. */
function withoutMatterBehind(name: string, title: string, isStatuteVocabulary: (term: string) => boolean): string {
  const end = title.indexOf(name) + name.length
  const isMatter = name.length > 3 && isStatuteVocabulary(title.slice(end - 2, end + 2))
  return isMatter ? name.slice(0, -2) : name
}

const isPerson = (value: string) => !isPlace(value) && readPersonName(value) === value && hasTypicalGivenName(value)

const isAnybody = (value: string) =>
  isOrdinaryWord(value) || ROLE_FOLLOWING_TERM.includes(value) || /^..?[客商主方人头包员]$|4S店$/.test(value)

/** 石门县政府, or 石门县 alone: in its place a pseudonym would stand in every address and in the names of its courts. */
function isAuthority(name: string): boolean {
  return isTown(name) || /[省市县区镇乡村]$/.test(name) || PUBLIC_BODY.some((word) => name.includes(word))
}

/** 李四民间借贷纠纷 and 昆山市中医院医疗损害责任纠纷 begin with the name. */
function withoutMatter(text: string, isStatuteVocabulary: (term: string) => boolean): string {
  if (!ENDS_IN_MATTER.test(text)) return text.replace(/等.*$/, '')
  const organisation = readOrganisation(text)
  if (organisation) return organisation
  const name = readPersonName(text) ?? ''
  // 平安财险 is nobody called 平安财.
  if (name && !text.startsWith('险', name.length) && isPerson(name)) return name
  if (PUBLIC_BODY.some((word) => text.includes(word))) return ''
  // 南京 alone is no party in 南京永兴买卖合同纠纷, and nobody else is one in 江苏买卖合同纠纷.
  const [placeEnd = 0] = findPlaceEnds(text)
  const found = splitWords(text.slice(placeEnd))
  if (placeEnd > 0 && (found.length < 2 || isStatuteVocabulary(found.slice(0, 2).join('')))) return ''
  const end = found.findIndex((word, index) => {
    const before = found.slice(0, index).join('')
    // 太平洋 alone is a sea, and 太平洋保险 somebody.
    const isTrade = GENERIC_CORE.includes(word) && isOrdinaryWord(before) && !GENERIC_CORE.includes(before)
    return word.length > 1 && before.length > 1 && !isTrade
  })
  return (text.slice(0, placeEnd) + found.slice(0, end < 0 ? found.length : end).join('')).replace(/一?案$/, '')
}

/** No matter has a hospital. */
function readOrganisation(text: string): string | undefined {
  const found = splitWords(text)
  const starts = found.map((_, index) => found.slice(0, index + 1).join(''))
  const name =
    starts.find((start) => /..公司$/.test(start)) ??
    starts.findLast((start) => /.(?:院|学校|大学|[中小]学|幼儿园|中心)$/.test(start))
  return NOT_IN_ORG_NAME.some((word) => name?.includes(word)) ? undefined : name
}

const ENDS_IN_MATTER = new RegExp(`${MATTER}(?:[（(].*)?$`)
