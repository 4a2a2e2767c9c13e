// Short forms of known names that are everyday words too, as 建国 of 马建国 and 远景 of 远景科技有限公司. Where nothing tells that
// somebody is meant they stay, and the user is asked.

import type { MaskRisk } from '../../shared/privacy/egress'
import { readAddress } from './addresses'
import { brandOf, listWordBrands, readPlaceBehind } from './companyForms'
import { findGivenNames } from './givenNames'
import type { MaskTerm } from './maskTerms'
import { hasClearEdges, readPersonName, splitWords } from './personShape'
import { isBetweenWords } from './textWords'
import { createPairFilter, findWords } from './wordSearch'

export type DoubtfulName = MaskRisk &
  Pick<MaskTerm, 'kind'> & {
    /** Wherever it stands, statutes have it so: 建设要求. */
    isTerm?: boolean
    /** Whom it may mean. */
    owner: string
    /** A client of whose case nothing tells. */
    isLikely?: boolean
  }

export function findDoubtfulNames(
  told: readonly MaskTerm[],
  text: string,
  isStatuteVocabulary: (term: string) => boolean,
): DoubtfulName[] {
  const mayStand = createPairFilter(text)
  const names = told.filter(({ value }) => mayStand(value))
  // 蓝招弟 is a whole name, though 晓琳姐 is none.
  const isWhole = (name: string) => {
    const address = readAddress(name)
    return !address || (!address.isSurname && name.length === 3 && readPersonName(name) === name)
  }
  const persons = names.flatMap(({ kind, value }) => (kind === 'person' && isWhole(value.trim()) ? value.trim() : []))
  const companies = names.flatMap(({ kind, value }) => (kind === 'company' ? value.trim() : []))
  const brands = listWordBrands(companies)
  const given = findGivenNames(persons, text).doubtful
  // 建军 owns 建军蹄花店.
  const ownerOf = new Map([...brands, ...given])
  const isClear = new Map<string, boolean>()
  for (const { word, start } of findWords(text, [...ownerOf.keys()])) {
    const end = start + word.length
    // 建国以来, 海洋环境
    const isTerm =
      (brands.has(word) && readPlaceBehind(text, end) !== '') ||
      (!APART.test(text.charAt(end)) && isStatuteVocabulary(text.slice(start, end + 1))) ||
      (!APART.test(text.charAt(start - 1)) && isStatuteVocabulary(text.slice(start - 1, end)))
    // 和招弟都, where one reads 弟都 and the other 招弟
    if (hasClearEdges(text, start, end) || isBetweenWords(text, start, end))
      isClear.set(word, !isTerm || (isClear.get(word) ?? false))
  }
  // 宏图电缆 is rather called 宏图 than 电缆.
  const isPart = (word: string) =>
    brands.has(word) &&
    !brandOf(brands.get(word) ?? '').startsWith(word) &&
    // 供热 is what 龙江供热 sells.
    (splitWords(word).length === 1 || isStatuteVocabulary(word))
  const likely = new Set(names.flatMap(({ value, isLikely }) => (isLikely ? value.trim() : [])))
  return [...isClear].map(([word, isClear]) => ({
    text: word,
    kind: given.has(word) ? 'person' : 'company',
    owner: ownerOf.get(word) ?? '',
    reason: tellOwner(ownerOf.get(word) ?? ''),
    canAddTerm: true,
    isTerm: !isClear || isPart(word),
    isLikely: likely.has(ownerOf.get(word) ?? ''),
  }))
}

/** 建国的老婆, and ，太平 in ，太平还欠两万: statutes have 建国的 and ，太平 too. */
const APART = /[的了和与及等在是把被给跟向对让叫不没，。；：、]/

export const tellOwner = (name: string) => `当事人「${name}」可能这样简称，也可能只是常用词`
