// Tells whether a sentence calls a company where a word stands that is a plain word or a town too: 兴业 is one in 兴业、鼎川均未到庭, though
// hardly any text has it as a name. The reader is asked what other such words would be there.

import { readNames } from './nameReader'
import { isTown } from './places'
import { findEach } from './wordSearch'

/** Each is a company's name as often as a word or a town. */
const STAND_INS = ['安平', '和平', '长虹']

/** How likely it is a name where that is clearest, between 0 and 1. */
export const weighPlaces = (word: string, text: string): number =>
  Math.max(
    0,
    ...Array.from(findEach(text, word))
      .slice(0, MAX_PLACES)
      .map((start) => weighPlace(word, text, start)),
  )

/** The same for one place. */
export function weighPlace(word: string, text: string, start: number): number {
  const before = text.slice(Math.max(0, start - REACH), start)
  const behind = text.slice(start + word.length, start + word.length + REACH)
  // But 在四方上班 tells of no town.
  if (isTown(word) && isWhere(before, behind)) return 0
  // 律师明天出差
  if (/^[今明昨后前次当每][天日年月]$/.test(word) && !FOR_NAMES.test(before)) return 0
  return weighAll(STAND_INS, before, behind)
}

const weighAll = (names: readonly string[], before: string, behind: string) =>
  names.reduce(
    (sum, name) =>
      sum +
      (readNames(before + name + behind, 1)
        .weigh([name])
        .get(name) ?? 0),
    0,
  ) / names.length

/** Whether the word names somebody in this place, whatever it is elsewhere. */
export function isNameThere(word: string, text: string, start: number): boolean {
  const weight = weighPlace(word, text, start)
  if (isTown(word)) return weight > A_NAME
  const [before, behind] = [
    text.slice(Math.max(0, start - REACH), start),
    text.slice(start + word.length).slice(0, REACH),
  ]
  const ofWord = weighAll([word], before.replaceAll(word, '，'), behind.replaceAll(word, '，'))
  return joinWeights(ofWord, weight) > MEANT
}

/** The reader errs in other places here than by the word itself: together the two know best. */
export function joinWeights(ofWord: number, ofPlace: number, prior = OF_PARTY): number {
  const odds = (weight: number) => (weight + 1e-4) / (1 - weight + 1e-4)
  const both = odds(ofWord) * odds(ofPlace) * prior
  return both / (1 + both)
}

/** The user has told of somebody who is called so. */
const OF_PARTY = 4.5
/** An office has hundreds of clients, and each text the words by which some of them are called. */
export const OF_CLIENT = 0.05
/** But 由四方支付 tells of a firm, also where nothing else tells of its case. */
export const OF_CLIENTS_NAME = 0.7

/** 从安平发货 and 安平那边下雪了 tell of a town as well. */
const isWhere = (before: string, behind: string) =>
  /[在从到去往至自于离回赴]$/.test(before) || /^(?:[市县区镇乡]|那边|这边|人民?|本地|当地)/.test(behind)

/** But 跟明天签了三年 tells of a firm. */
const FOR_NAMES = /[由跟给找欠]了?$/

const MAX_PLACES = 5
/** So many characters on both sides tell what stands there. */
const REACH = 24
/** From here on it is one. */
export const A_NAME = 0.6
/** How likely a word is a name that the user has told of somebody: he has, so that little more is needed. */
export const MEANT = 0.2
