// Given names that stand alone, of people whom nobody has told in full: 晓渝, 素芬. Two characters that make no word, and that
// hardly any word has, are a name.

import { isSentenceWord } from './companyNames'
import { countWordsWith, isEverydayWord } from './everydayWords'
import { standsForPerson } from './givenNames'
import { GIVEN_NAME_CHARACTERS, isGivenCharacter } from './nameCharacters'
import { SURNAMES } from './partyWords'
import { hasClearEdges, startsWord } from './personShape'
import { mayBePlace } from './places'

export type BareNames = {
  /** Who acts, or is named again. */
  sure: string[]
  unsure: string[]
}

const GIVEN = [...GIVEN_NAME_CHARACTERS].join('')
const PAIR = new RegExp(`(?=([${GIVEN}${[...SURNAMES].join('')}][${GIVEN}]))`, 'g')
/** The everyday words with the one character times those with the other: 35 for 素芬, 400 for 春桃, 60,000 for 国家. */
const MAX_WORDS = 700
const MAX_ALONE = 70

export function findBareNames(text: string, isStatuteVocabulary: (term: string) => boolean): BareNames {
  const places = new Map<string, number[]>()
  for (const { index, 1: pair = '' } of text.matchAll(PAIR)) {
    if (couldBeBareName(pair) && standsAlone(text, index)) places.set(pair, [...(places.get(pair) ?? []), index])
  }
  const names = [...places].filter(([, starts]) => {
    // 桥涵 and 普惠: whoever writes statutes uses them.
    return starts.every((start) => !isStatuteVocabulary(text.slice(start, start + 3)))
  })
  const isSure = ([name, starts]: [string, number[]]) =>
    starts.length > 1 || starts.some((start) => standsForPerson(text, start, start + name.length))
  return {
    sure: names.filter(isSure).map(([name]) => name),
    unsure: names.filter((name) => !isSure(name)).map(([name]) => name),
  }
}

function couldBeBareName(pair: string): boolean {
  const [first = '', second = ''] = pair
  const [before, behind] = [countWordsWith(first), countWordsWith(second)]
  const isGivenName = isGivenCharacter(first) && before * behind <= MAX_WORDS && Math.max(before, behind) < MAX_ALONE
  // 万坤, 车晓
  const isWhole = SURNAMES.has(first) && behind < MIN_WORDS
  const isWord = isEverydayWord(pair) || mayBePlace(pair) || isSentenceWord(first) || isSentenceWord(second)
  return (isGivenName || isWhole) && !isWord
}

function standsAlone(text: string, start: number): boolean {
  const isPartOfMore = [text.charAt(start - 1), text.charAt(start + 2)].some(isRare)
  // 美兰分局
  const isPlace = /^(?:分局|[区镇乡村路街县]|派出所|法院)/.test(text.slice(start + 2, start + 5))
  return !isPartOfMore && !isPlace && startsWord(text, start) && hasClearEdges(text, start, start + 2)
}

/** 帕 of 帕金森. */
function isRare(character: string): boolean {
  return /\p{Script=Han}/u.test(character) && countWordsWith(character) < MIN_WORDS
}

/** Whatever hardly any word has goes on with the name. */
const MIN_WORDS = 12
