// Whom a text names in two scripts: Kestrelholm Maritime AS is 凯斯特霍姆海运公司, and Stavros Kalligeris 斯塔夫罗斯·卡利耶里斯. The text says so,
// or they sound alike.

import type { SubjectKind } from '../../shared/folders/folders'
import { brandOf } from './companyForms'
import { isFirmAbroad, isOnlyTrade } from './latinNames'
import { compareSounds } from './latinSounds'
import { isTransliterated } from './minorityNames'
import { COMPOUND_SURNAMES } from './partyWords'
import { hasTypicalGivenName } from './personShape'
import { findPlaceEnds } from './places'
import { findSeparateWords } from './wordSearch'

type Named = { value: string; kind: SubjectKind; isFound?: boolean; forms: readonly string[] }

/** Each that the text alone has named, with whoever else it is. Of several that sound alike it may be any. */
export function findTranscribed<Name extends Named>(names: readonly Name[], text: string): Map<Name, Name> {
  const ownerOf = new Map<Name, Name>()
  const inLetters = names.filter(({ value }) => /^\p{Lu}/u.test(value) && !/\p{Script=Han}/u.test(value))
  if (inLetters.length === 0) return ownerOf
  const inChinese = names.filter(({ value }) => /^\p{Script=Han}{2}/u.test(value))
  const told = findToldPairs(inLetters, inChinese, text)
  const isFree = (pair: Pair<Name>) => !told.some((other) => sharesName(pair, other))
  const foreigners = inLetters.map((foreign) => ({ foreign, words: listWords(foreign) }))
  const alike = inChinese.flatMap((chinese) => {
    const parts = listParts(chinese)
    return foreigners.flatMap(({ foreign, words }) =>
      parts.length > 0 &&
      foreign.kind === chinese.kind &&
      !isFirmAbroad(foreign.value, chinese.value) &&
      soundAlike(words, parts)
        ? { foreign, chinese }
        : [],
    )
  })
  for (const pair of [...told, ...alike.filter(isFree)]) {
    const { foreign, chinese } = pair
    const pairs = told.includes(pair) ? told : alike
    if (pairs.some((other) => other !== pair && sharesName(pair, other))) continue
    if (chinese.isFound) ownerOf.set(chinese, foreign)
    else if (foreign.isFound) ownerOf.set(foreign, chinese)
  }
  return ownerOf
}

type Pair<Name> = { foreign: Name; chinese: Name }
const sharesName = <Name>(one: Pair<Name>, other: Pair<Name>) =>
  one.foreign === other.foreign || one.chinese === other.chinese

/** Bevilacqua of Officine Bevilacqua S.r.l., and each word of a person's name. */
const listWords = ({ value }: Named) =>
  value.split(/[ -]/).filter((word) => /^\p{L}{3,}$/u.test(word) && !isOnlyTrade(word))

/** What may be written by its sound: 贝维拉夸 of 贝维拉夸机械有限责任公司. No Chinese has such a name, nor a firm that begins with its town. */
function listParts({ value, kind }: Named): string[] {
  if (kind === 'company') {
    const brand = brandOf(value) || value
    return /^\p{Script=Han}{3,6}$/u.test(brand) && !findPlaceEnds(value)[0] ? [brand] : []
  }
  const parts = value.split(/[·•]/)
  const isChinese = COMPOUND_SURNAMES.has(value.slice(0, 2)) || (value.length < 4 && hasTypicalGivenName(value))
  const isForeign = parts.length > 1 || isTransliterated(value) || (value.length > 2 && !isChinese)
  return isForeign && parts.every((part) => /^\p{Script=Han}{2,7}$/u.test(part)) ? parts : []
}

/** One part sounds like a word, and no other like none: 约翰·布朗 is no John Smith. */
function soundAlike(words: readonly string[], parts: readonly string[]): boolean {
  const best = parts.map((part) => Math.max(0, ...words.map((word) => compareSounds(word, part))))
  return best.some((one) => one >= ALIKE) && best.every((one) => one >= PERHAPS_ALIKE)
}

const ALIKE = 0.7
const PERHAPS_ALIKE = 0.5

/** 英文名称：Golden Dawn Trading Ltd behind 晨曦贸易有限公司, and both in a row below 中文名称 and 英文名称 */
function findToldPairs<Name extends Named>(
  inLetters: readonly Name[],
  inChinese: readonly Name[],
  text: string,
): Pair<Name>[] {
  const listForms = (names: readonly Name[]) =>
    new Map(names.flatMap((name) => name.forms.map((form) => [form, name] as const)))
  const [latin, chinese] = [listForms(inLetters), listForms(inChinese)]
  const table = TWO_COLUMNS.exec(text)
  if (!table && !OTHER_NAME.test(text)) return []
  const places = findSeparateWords(text, [...latin.keys(), ...chinese.keys()])
  const pairs = places.flatMap(({ word, start }, index) => {
    const next = places[index + 1]
    const one = latin.get(word) ?? latin.get(next?.word ?? '')
    const other = chinese.get(word) ?? chinese.get(next?.word ?? '')
    if (!next || !one || !other || one.kind !== other.kind) return []
    const between = text.slice(start + word.length, next.start)
    const isRow = table && start > table.index && /^ *[|｜\t] *$/.test(between)
    return isRow || IS_OTHER_NAME.test(between) ? { foreign: one, chinese: other } : []
  })
  return pairs.filter((pair, index) => pairs.findIndex((other) => sharesName(pair, other)) === index)
}

const OTHER_NAME = /(?:英文|中文|外文|原文)(?:全称|名)|译名/
const IS_OTHER_NAME =
  /^[”"]?[\s，,；;|｜]*[（(]?(?:公司)?(?:(?:英文|中文|外文|原文)(?:全称|名称?|译名)|(?:中文)?译名)[为是:：\s|｜]*[“"]?$/
const TWO_COLUMNS =
  /^.*(?:中文|译)名.*[|｜\t] *(?:英文|外文|原文|原名).*$|^.*(?:英文名?|外文名?|原文|原名)称? *[|｜\t].*(?:中文|译)名.*$/m
