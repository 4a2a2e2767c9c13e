// Whom a lawyer calls a case after, however short the names are: 云栖酒店诉恒筑、瀚图、正衡.

import type { MaskTerm } from './maskTerms'
import { COMPANY_NAME_HINT, GENERIC_CORE, NOT_IN_ORG_NAME, PUBLIC_BODY, ROLE_FOLLOWING_TERM } from './partyWords'
import { hasTypicalGivenName, isOrdinaryWord, readPersonName, splitWords } from './personShape'
import { findPlaceEnds, isPlace, isTown } from './places'

/** Not 起诉, 上诉 and the like. */
const VERSUS = '(?<![起上申反应胜败公自投控撤告])诉'
const MATTER = '(?:纠纷|交通事故|争议|一?案|离婚|继承|仲裁)'
const SIDES = new RegExp(
  `^(?:.*[\\s号】])?(.{2,40}?)(${VERSUS}(?![讼求请状]|前[^夫妻])|vs\\.?|[与和](?=.*${MATTER}$))(.{2,60})$`,
  'i',
)
const BETWEEN = /[、，,；;]|(?<=..)[与和及](?=..)/

/** A word that `isStatuteVocabulary` confirms may be anybody, as in 业主诉开发商. */
export function findTitleParties(title: string, isStatuteVocabulary: (term: string) => boolean): MaskTerm[] {
  const [, claimant = '', , defendant = ''] = SIDES.exec(title.trim().slice(0, 200)) ?? []
  return [claimant, defendant]
    .flatMap((side) => side.trim().split(BETWEEN))
    .map((text) => withoutMatter(text, isStatuteVocabulary))
    .flatMap((value): MaskTerm[] => {
      if (!isPlace(value) && readPersonName(value) === value && hasTypicalGivenName(value))
        return [{ value, kind: 'person' }]
      const isWord =
        isOrdinaryWord(value) || ROLE_FOLLOWING_TERM.includes(value) || /^..?[客商主方人头包员]$|4S店$/.test(value)
      // 陈某某 says that he isn't to be named.
      const isNobody =
        value.length < 2 || value.includes('某') || isWord || isAuthority(value) || isStatuteVocabulary(value)
      return isNobody ? [] : [{ value, kind: 'company' }]
    })
}

/** 石门县政府, or 石门县 alone: in its place a pseudonym would stand in every address and in the names of its courts. */
function isAuthority(name: string): boolean {
  return isTown(name) || /[省市县区镇乡村]$/.test(name) || PUBLIC_BODY.some((word) => name.includes(word))
}

/** 恒筑买卖合同纠纷 and 鼎川公司劳动争议 begin with the name. */
function withoutMatter(text: string, isStatuteVocabulary: (term: string) => boolean): string {
  if (!ENDS_IN_MATTER.test(text)) return text.replace(/等.*$/, '')
  const read = readPersonName(text) ?? ''
  // 平安财险 is nobody called 平安财.
  const name = text.startsWith('险', read.length) ? '' : read
  const matter = text.slice(name.length)
  // 宁波恒大 is nobody called 宁波恒, but 常德胜民间借贷纠纷 names somebody.
  const isOfPlace = isTown(name) || (isPlace(name.slice(0, 2)) && splitWords(matter)[0]?.length === 1)
  const person = ENDS_IN_MATTER.test(matter) && !isOfPlace ? name : ''
  // 陈立新公司证照返还纠纷
  if (person.length > 2) return person
  const organisation = readOrganisation(text)
  if (organisation || person) return organisation || person
  if (PUBLIC_BODY.some((word) => text.includes(word))) return ''
  // 南京 alone is no party in 南京永兴买卖合同纠纷, and nobody else is one in 江苏买卖合同纠纷.
  const [placeEnd = 0] = findPlaceEnds(text)
  const found = splitWords(text.slice(placeEnd))
  if (placeEnd > 0 && (found.length < 2 || isStatuteVocabulary(found.slice(0, 2).join('')))) return ''
  const end = found.findIndex((word, index) => {
    const before = found.slice(0, index).join('')
    // 太平洋 alone is a sea, and 太平洋保险 somebody.
    const isTrade = GENERIC_CORE.includes(word) && isOrdinaryWord(before) && !GENERIC_CORE.includes(before)
    return word.length > 1 && before.length > 1 && !COMPANY_NAME_HINT.includes(word) && !isTrade
  })
  return text.slice(0, placeEnd) + found.slice(0, end < 0 ? found.length : end).join('')
}

/** 昆山市中医院医疗损害责任纠纷 and 鼎川公司公司决议纠纷: no matter has a hospital, and many have a company. */
function readOrganisation(text: string): string | undefined {
  const found = splitWords(text)
  const starts = found.map((_, index) => found.slice(0, index + 1).join(''))
  const name =
    starts.find((start) => /..公司$/.test(start)) ??
    starts.findLast((start) => /.(?:院|学校|大学|[中小]学|幼儿园|中心)$/.test(start))
  return NOT_IN_ORG_NAME.some((word) => name?.includes(word)) ? undefined : name
}

const ENDS_IN_MATTER = new RegExp(`${MATTER}(?:[（(].*)?$`)
