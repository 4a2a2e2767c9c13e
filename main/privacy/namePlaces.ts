// Tells whether a sentence calls a company where a word stands that is a plain word or a town too: 兴业 is one in 兴业、鼎川均未到庭, though
// hardly any text has it as a name. The reader is asked what other such words would be there.

import { readNames } from './nameReader'
import { findEach } from './wordSearch'

/** Each is a company's name as often as a word or a town. */
const STAND_INS = ['安平', '和平', '长虹']

/** How likely it is a name where that is clearest, between 0 and 1. */
export function weighPlaces(word: string, text: string): number {
  let most = 0
  for (const start of Array.from(findEach(text, word)).slice(0, MAX_PLACES)) {
    const before = text.slice(Math.max(0, start - REACH), start)
    const behind = text.slice(start + word.length, start + word.length + REACH)
    if (isWhere(before, behind)) continue
    const weights = STAND_INS.map(
      (name) =>
        readNames(before + name + behind, 1)
          .weigh([name])
          .get(name) ?? 0,
    )
    most = Math.max(most, weights.reduce((sum, weight) => sum + weight, 0) / STAND_INS.length)
  }
  return most
}

/** 从安平发货 and 安平那边下雪了 tell of a town as well. */
const isWhere = (before: string, behind: string) =>
  /[在从到去往至自于离回赴]$/.test(before) || /^(?:[市县区镇乡]|那边|这边|人民?|本地|当地)/.test(behind)

const MAX_PLACES = 5
/** So many characters on both sides tell what stands there. */
export const REACH = 24
/** From here on it is one. */
export const A_NAME = 0.6
