// Which laws of the data host are listed, and what of them the desk has.

import type { CatalogLaw, RegionSummary } from '../../../shared/corpus/lawData'
import { findByTitle } from '../../../shared/library/holdsInOrder'
import { isCurrentLawStatus } from '../../../shared/library/lawStatus'
import type { Law } from '../../../shared/library/laws'
import { type PracticeArea, recommendCurrentForArea } from '../../../shared/library/practiceAreas'
import { ALL, categoryOf, PINNED } from '../desk/deskFilter'

/**
 * The desk's law for each law of the catalogue, by the id in the catalogue. One with the same title counts when the
 * catalogue doesn't have it: then the user has brought it in. An older text of the catalogue stands for itself alone.
 */
export function findLocalLaws(catalog: readonly CatalogLaw[], laws: readonly Law[]): Map<string, Law> {
  const isInCatalog = new Set(catalog.map(({ lawId }) => lawId))
  const byId = new Map(laws.map((law) => [law.id, law]))
  const byTitle = new Map(laws.filter(({ id }) => !isInCatalog.has(id)).map((law) => [law.title, law]))
  const found = catalog.flatMap(({ lawId, title }): [string, Law][] => {
    const law = byId.get(lawId) ?? byTitle.get(title)
    return law ? [[lawId, law]] : []
  })
  return new Map(found)
}

export type CatalogFilter = {
  text: string
  /** A category, or one of the desk's own chips. */
  chip: string
  /** Its recommendations, whatever the category and the province. */
  area: PracticeArea | null
  /** Null for national laws. */
  region: string | null
  /** Empty for the province's own laws, null for all. */
  city: string | null
  /** What the desk has in an earlier text. */
  outdatedIds?: ReadonlySet<string>
}

/** `cities` are those of the rows before one was chosen. Without a text only laws in force are listed, and those that the desk
 *  still takes to be. */
export function filterCatalog(catalog: readonly CatalogLaw[], filter: CatalogFilter) {
  const { chip, area, region, city, outdatedIds } = filter
  const text = filter.text.trim()
  if (area) return { rows: findByTitle(recommendCurrentForArea(area, catalog), text), cities: [] }
  const listed = catalog.filter(
    (law) =>
      (law.region ?? null) === region &&
      (text !== '' || isCurrentLawStatus(law.status) || outdatedIds?.has(law.lawId)) &&
      (chip === ALL || (chip !== PINNED && law.category === chip)),
  )
  const ofPlace = findByTitle(listed, text)
  const cities = region === null ? [] : countCities(ofPlace)
  const isCity = cities.some(([name]) => name === city)
  return { rows: isCity ? ofPlace.filter(({ subRegion = '' }) => subRegion === city) : ofPlace, cities }
}

/** The province itself first, then the cities with the most laws. */
function countCities(laws: readonly CatalogLaw[]): [city: string, count: number][] {
  return countBy(laws, ({ subRegion = '' }) => subRegion).sort(
    ([one, oneCount], [other, otherCount]) =>
      Number(other === '') - Number(one === '') || otherCount - oneCount || one.localeCompare(other, 'zh-CN'),
  )
}

/** The categories of which the desk has no law, the largest first, with what `filterCatalog` lists of them. */
export function cloudOnlyCategories(
  catalog: readonly CatalogLaw[],
  laws: readonly Law[],
  region: string | null,
): [string, number][] {
  const isOnDesk = new Set(laws.map(categoryOf))
  const others = catalog.filter(
    (law) =>
      (law.region ?? null) === region && law.category && !isOnDesk.has(law.category) && isCurrentLawStatus(law.status),
  )
  return countBy(others, ({ category }) => category).sort(([, one], [, other]) => other - one)
}

function countBy(laws: readonly CatalogLaw[], name: (law: CatalogLaw) => string): [string, number][] {
  const counts = new Map<string, number>()
  for (const law of laws) counts.set(name(law), (counts.get(name(law)) ?? 0) + 1)
  return [...counts]
}

/** Those where the lawyer often has cases come first. */
export function orderRegions(regions: readonly RegionSummary[], preferred: readonly string[]): RegionSummary[] {
  const isPreferred = ({ region }: RegionSummary) => preferred.includes(region)
  return [...regions.filter(isPreferred), ...regions.filter((region) => !isPreferred(region))]
}
