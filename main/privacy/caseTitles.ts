// Whom a lawyer calls a case after, however short the names are: 云栖酒店诉恒筑、瀚图、正衡.

import type { MaskTerm } from './maskTerms'
import { COMPANY_NAME_HINT, PUBLIC_BODY, ROLE_FOLLOWING_TERM } from './partyWords'
import { hasTypicalGivenName, isOrdinaryWord, readPersonName, splitWords } from './personShape'

/** Not 起诉, 上诉 and the like. */
const VERSUS = '(?<![起上申反应胜败公自投控撤告])诉'
const MATTER = '(?:纠纷|争议|一?案|离婚|继承|仲裁)'
const SIDES = new RegExp(
  `^(?:.*[\\s号】])?(.{2,40}?)(${VERSUS}(?![讼求请状]|前[^夫妻])|vs\\.?|[与和](?=.*${MATTER}$))(.{2,60})$`,
  'i',
)
const BETWEEN = /[、，,；;]|(?<=..)[与和及](?=..)/

/** A word that `isStatuteVocabulary` confirms may be anybody, as in 业主诉开发商. */
export function findTitleParties(title: string, isStatuteVocabulary: (term: string) => boolean): MaskTerm[] {
  const [, claimant = '', , defendant = ''] = SIDES.exec(title.trim().slice(0, 200)) ?? []
  return [claimant, defendant]
    .flatMap((side) => side.trim().split(BETWEEN).map(withoutMatter))
    .flatMap((value): MaskTerm[] => {
      if (readPersonName(value) === value && hasTypicalGivenName(value)) return [{ value, kind: 'person' }]
      const isWord =
        isOrdinaryWord(value) || ROLE_FOLLOWING_TERM.includes(value) || /^..?[客商主方人头包员]$|4S店$/.test(value)
      const isNobody = value.length < 2 || isWord || isAuthority(value) || isStatuteVocabulary(value)
      return isNobody ? [] : [{ value, kind: 'company' }]
    })
}

/** 石门县政府, or 石门县 alone: in its place a pseudonym would stand in every address and in the names of its courts. */
function isAuthority(name: string): boolean {
  return /[省市县区镇乡村]$/.test(name) || PUBLIC_BODY.some((word) => name.includes(word))
}

/** 恒筑买卖合同纠纷 and 鼎川公司劳动争议 begin with the name. */
function withoutMatter(text: string): string {
  const name = readPersonName(text)
  if (name && ENDS_IN_MATTER.test(text.slice(name.length))) return name
  if (!ENDS_IN_MATTER.test(text)) return text.replace(/等.*$/, '')
  const found = splitWords(text)
  const end = found.findIndex((word, index) => {
    return word.length > 1 && found.slice(0, index).join('').length > 1 && !COMPANY_NAME_HINT.includes(word)
  })
  return found.slice(0, end < 0 ? found.length : end).join('')
}

const ENDS_IN_MATTER = new RegExp(`${MATTER}(?:[（(].*)?$`)
