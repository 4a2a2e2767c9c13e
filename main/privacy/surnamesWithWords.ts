// In notes on 尤立新 the lawyer writes 尤老婆 and 尤没签字. That looks like a second 尤, and the whole text tells whether it is one.

import { readAddress } from './addresses'
import type { MaskTerm } from './maskTerms'
import { isGivenCharacter } from './nameCharacters'
import type { LoneSurname, Reading } from './nameReader'
import type { Discovery } from './partyDiscovery'
import { NAME_FOLLOWER, NOT_IN_NAME, SURNAMES } from './partyWords'
import { divideIntoWords, isDictionaryWord } from './textWords'
import { findEach } from './wordSearch'

/** The names among those found that may be somebody else's surname and a word. */
export function findSurnamesWithWords(found: Discovery, told: readonly MaskTerm[], text: string): Reading['surnames'] {
  const guesses = found.terms.flatMap(({ kind, value }) =>
    kind === 'person' && !found.labelled.has(value) ? value : [],
  )
  const families = new Map<string, Set<string>>()
  for (const { kind, value } of [...told, ...found.terms]) {
    if (kind !== 'person' || !isWholeName(value)) continue
    const family = families.get(value.charAt(0)) ?? new Set()
    families.set(value.charAt(0), family.add(value))
  }
  const sizeOf = (surname: string) => families.get(surname)?.size ?? 0
  const inFamilies = guesses.filter((name) => isWholeName(name) && sizeOf(name.charAt(0)) > 1)
  const likelihoods = found.weigh(inFamilies)
  const alone = Array.from(found.surnames.values(), ({ address }) => address.core)
  const before = inFamilies.filter((name) => {
    const timesAlone = alone.filter((surname) => surname === name.charAt(0)).length
    return isTitled(name) || hasWord(name, likelihoods.get(name) ?? 0, timesAlone, text)
  })
  const behind = guesses.filter(
    (name) => BEFORE_SURNAME.test(name) && sizeOf(name.charAt(0)) < 2 && sizeOf(name.charAt(1)) > 0,
  )
  const describe = (name: string, at: number): [string, LoneSurname] => {
    const address = { before: name.slice(0, at), core: name.charAt(at), after: name.slice(at + 1), isSurname: true }
    return [name, { address, likelihood: 1 }]
  }
  return new Map([...before.map((name) => describe(name, 0)), ...behind.map((name) => describe(name, 1))])
}

/** 白师, and 陶工, though the dictionary knows potters. */
const isTitled = (name: string) => /^.[工师]$/.test(name)
/** 查邓的档案, 由姜担任 */
const BEFORE_SURNAME = /^[由应查问给有从向被对让叫找托].$/

const isWholeName = (name: string) =>
  /^\p{Script=Han}[^\P{Script=Han}某]{1,2}(?<!氏)$/u.test(name) && SURNAMES.has(name.charAt(0)) && !readAddress(name)

/**
 * The numbers were found out from 1,000 names and 120 surnames with a word in marked papers, each beside somebody of that surname. Three
 * of the names count as words, and one in six of the words as a name.
 */
function hasWord(name: string, likelihood: number, timesAlone: number, text: string): boolean {
  const rest = name.slice(1)
  const places = [...findEach(text, name)]
  // 尤电 in 尤电话
  const cut = places.filter((start) => {
    const run = /^\p{Script=Han}*/u.exec(text.slice(start + 1, start + name.length + 4))?.[0] ?? ''
    return (divideIntoWords(run)[0]?.length ?? 0) > rest.length
  })
  const isLong = rest.length > 1
  // 玉应罕, whom the reader knows whole
  if (isLong && likelihood > 0.8 && !isDictionaryWord(rest)) return false
  const isFollower = NAME_FOLLOWER.has(rest.charAt(0)) || NOT_IN_NAME.has(rest.charAt(0))
  // 申均没到, but 他弟弟申均。
  const goesOn = places.every((start) => /\p{Script=Han}/u.test(text.charAt(start + name.length)))
  // Behind 证人 the reader may not see anybody.
  const likely = Math.max(0.5, likelihood)
  const weight =
    1.5 +
    5 * (cut.length / Math.max(1, places.length)) +
    2.6 * Number(isFollower && goesOn) +
    2.1 * [...rest].filter((character) => !isGivenCharacter(character)).length +
    1.9 * Number(isLong && isDictionaryWord(rest)) +
    2.2 * Math.log(1 + timesAlone) -
    1.7 * Math.log(Math.max(1, places.length)) -
    2.5 * Number(isLong) -
    1.2 * Math.log((likely + 0.005) / (1.005 - likely))
  return weight > 0
}
