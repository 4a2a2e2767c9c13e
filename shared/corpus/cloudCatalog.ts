// Finds laws of the data host by their titles, for a search that the library itself can't answer.

import { isCurrentLawStatus } from '../library/lawStatus'

type CloudEntry = { title: string; status: string }

/** Laws in force come first, so that older texts can't take their few places. What is on the desk is left out. */
export function searchCloudCatalog<Entry extends CloudEntry>(
  query: string,
  localTitles: ReadonlySet<string>,
  catalog: readonly Entry[],
  limit = 3,
): Entry[] {
  const wanted = query.trim().toLowerCase()
  if (!wanted) return []
  const found = catalog.filter(({ title }) => title.toLowerCase().includes(wanted) && !localTitles.has(title))
  const isCurrent = ({ status }: Entry) => isCurrentLawStatus(status)
  return [...found.filter(isCurrent), ...found.filter((entry) => !isCurrent(entry))].slice(0, limit)
}
