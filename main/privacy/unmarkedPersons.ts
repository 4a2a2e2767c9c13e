// Finds persons whom nothing beside them tells, as in chats and minutes, by the shape of their names alone.

import { EVERYDAY_SURNAMES, GIVEN_NAME_CHARACTERS, SELDOM_ALONE } from './nameCharacters'
import { COMPOUND_SURNAMES, SURNAMES } from './partyWords'
import { isOrdinaryWord, readPersonName, standsApart } from './personShape'
import { STATUTE_WORDS } from './statuteWords'

type UnmarkedPerson = { value: string; start: number }

const SURNAME = `[${[...SURNAMES].filter((surname) => !EVERYDAY_SURNAMES.has(surname)).join('')}]`
const UNMISTAKABLE = new RegExp(`${SURNAME}[${[...GIVEN_NAME_CHARACTERS].join('')}]{2}`, 'g')
/** 伍万元 and 伍陆, and rivers, towns and villages of such a name. */
const NO_PERSON = /[万千百元]|[伍陆][伍陆]|[河湖镇桥城]$|^.家[岭湾庄寨沟坪坝塘]/
const PLACE_GOES_ON = /^[省市县区镇村路街]/

/** Three characters that hardly stand together but in a name. In all statutes of the country some fifty words look like one. */
export function findUnmistakablePersons(text: string): UnmarkedPerson[] {
  return [...text.matchAll(UNMISTAKABLE)].flatMap(({ index, 0: value }) => {
    const isWord =
      NO_PERSON.test(value) || STATUTE_WORDS.has(value.slice(1)) || PLACE_GOES_ON.test(text.charAt(index + 3))
    // 申屠建国 is no 屠建国.
    const isWithin = COMPOUND_SURNAMES.includes(text.slice(index - 1, index + 1))
    return !isWord &&
      !isWithin &&
      standsApart(text, index, index + 3) &&
      readPersonName(text.slice(index, index + 12)) === value
      ? [{ value, start: index }]
      : []
  })
}

const GIVEN_ALONE = [...GIVEN_NAME_CHARACTERS].filter((character) => !SELDOM_ALONE.has(character)).join('')
const PAIR = new RegExp(`${SURNAME}[${GIVEN_ALONE}]`, 'g')

/** Names of two characters are told by coming back: 胡斌 twice, and each time the words around fall apart from it. */
export function findRecurringPersons(text: string): UnmarkedPerson[] {
  const places = new Map<string, number[]>()
  for (const { index, 0: pair } of text.matchAll(PAIR)) {
    const known = places.get(pair)
    if (known) known.push(index)
    else places.set(pair, [index])
  }
  return [...places].flatMap(([value, starts]) => {
    const [start = 0] = starts
    if (starts.length < 2 || STATUTE_WORDS.has(value) || isOrdinaryWord(value) || NO_PERSON.test(value)) return []
    const isName = starts.slice(0, 6).every((place) => {
      return standsApart(text, place, place + 2) && readPersonName(text.slice(place, place + 12)) === value
    })
    return isName ? [{ value, start }] : []
  })
}
