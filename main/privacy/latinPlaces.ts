// Places in letters that everybody may name: Norway, Stockholm and Suzhou are nobody.

import { isCityInLetters, listCountries } from './places'

/** A country, or a city, also as FOSHAN. Sydney may be somebody too. */
export const isPlaceInLetters = (word: string) =>
  isCountry(word) ||
  isCityInLetters(word.charAt(0) + word.slice(1).toLowerCase()) ||
  listCities().has(word.toLowerCase())

export const isCountry = (word: string) => readCountries().has(word.toLowerCase())

/** Whom their parents may have called so. */
const PERSONS_TOO = ['jordan', 'chad', 'georgia', 'israel']
let countries: ReadonlySet<string> | undefined
let cities: ReadonlySet<string> | undefined

function readCountries(): ReadonlySet<string> {
  countries ??= new Set(
    listCountries('en')
      .map((name) => name.toLowerCase())
      .filter((name) => !PERSONS_TOO.includes(name)),
  )
  return countries
}

/** Each time zone is called after one. */
function listCities(): ReadonlySet<string> {
  cities ??= new Set(
    Intl.supportedValuesOf('timeZone').map((zone) => zone.replace(/^.*\//, '').replaceAll('_', ' ').toLowerCase()),
  )
  return cities
}
