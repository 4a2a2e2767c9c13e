// Places in letters that everybody may name: Norway, Stockholm and Suzhou are nobody.

import { isCityInLetters } from './places'

/** A country, or a city, also as FOSHAN. Sydney may be somebody too. */
export const isPlaceInLetters = (word: string) =>
  isCountry(word) ||
  isCityInLetters(word.charAt(0) + word.slice(1).toLowerCase()) ||
  listCities().has(word.toLowerCase())

export const isCountry = (word: string) => listCountries().has(word.toLowerCase())

/** Whom their parents may have called so. */
const PERSONS_TOO = ['jordan', 'chad', 'georgia', 'israel']
let countries: ReadonlySet<string> | undefined
let cities: ReadonlySet<string> | undefined

function listCountries(): ReadonlySet<string> {
  if (countries) return countries
  const names = new Intl.DisplayNames('en', { type: 'region', fallback: 'none' })
  const letters = Array.from('ABCDEFGHIJKLMNOPQRSTUVWXYZ')
  const found = letters.flatMap((one) => letters.flatMap((other) => names.of(one + other)?.toLowerCase() ?? []))
  countries = new Set(found.filter((name) => !PERSONS_TOO.includes(name)))
  return countries
}

/** Each time zone is called after one. */
function listCities(): ReadonlySet<string> {
  cities ??= new Set(
    Intl.supportedValuesOf('timeZone').map((zone) => zone.replace(/^.*\//, '').replaceAll('_', ' ').toLowerCase()),
  )
  return cities
}
