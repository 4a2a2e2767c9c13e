// Places in letters that everybody may name: Norway, Stockholm and Suzhou are nobody.

import { isCityInLetters, listCountries } from './places'

/** A country, or a city, also as FOSHAN. */
export const isPlaceInLetters = (word: string) =>
  readCountries().has(word.toLowerCase()) ||
  isCityInLetters(word.charAt(0) + word.slice(1).toLowerCase()) ||
  listCities().has(word.toLowerCase())

/** Sydney may be somebody, unlike Stockholm: in the marked papers no other city is. */
export const callsPersonsToo = (city: string) => PERSONS_TOO.includes(city.toLowerCase())

const PERSONS_TOO =
  'sydney adelaide santiago regina phoenix darwin casey davis palmer stanley samara milan paris london montserrat'.split(
    ' ',
  )
/** Whom their parents may have called so. */
const PERSONS = ['jordan', 'chad', 'georgia', 'israel']
let countries: ReadonlySet<string> | undefined
let cities: ReadonlySet<string> | undefined

function readCountries(): ReadonlySet<string> {
  countries ??= new Set(
    listCountries('en')
      .map((name) => name.toLowerCase())
      .filter((name) => !PERSONS.includes(name)),
  )
  return countries
}

/** Each time zone is called after one. */
function listCities(): ReadonlySet<string> {
  cities ??= new Set([
    ...Intl.supportedValuesOf('timeZone').map((zone) => zone.replace(/^.*\//, '').replaceAll('_', ' ').toLowerCase()),
    ...PORTS.split(',').map((name) => name.trim()),
  ])
  return cities
}

/** And other cities from which goods come. */
const PORTS = `
  rotterdam, antwerp, hamburg, bremerhaven, felixstowe, southampton, liverpool, bergen, gothenburg, aarhus, gdansk, gdynia,
  klaipeda, st petersburg, novorossiysk, odessa, constanta, varna, piraeus, thessaloniki, trieste, genoa, livorno, naples,
  marseille, le havre, barcelona, bilbao, porto, algeciras, tangier, damietta, port said, haifa, ashdod, mersin,
  izmir, iskenderun, jeddah, dammam, jebel ali, abu dhabi, sohar, mumbai, new delhi, nhava sheva, mundra, chennai, bangalore,
  chittagong, penang, port klang, surabaya, semarang, laem chabang, haiphong, hai phong, da nang, hanoi, busan, incheon, ulsan,
  yokohama, kobe, osaka, nagoya, kaohsiung, keelung, durban, cape town, mombasa, tema, apapa, beira, rio de janeiro, paranagua,
  porto alegre, valparaiso, san antonio, callao, guayaquil, manzanillo, veracruz, lazaro cardenas, seattle, tacoma, long beach,
  oakland, miami, boston, philadelphia, baltimore, dallas, omaha, atlanta, san francisco, san diego, las vegas, montreal,
  fremantle, tauranga, munich, frankfurt, cologne, stuttgart, dusseldorf, milan, turin, lyon, geneva, basel, birmingham,
  manchester, glasgow, edinburgh, california, texas, nebraska, nevada, delaware, new jersey, massachusetts, illinois, ohio,
  alaska, florida, bavaria, ontario, cayman, bvi`
