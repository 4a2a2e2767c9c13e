// Finds laws of the data host by their titles, for a search or an answer that the library alone doesn't serve. A search word may
// be a part of a title; a cited title must be the whole one, so that 合同法 never brings 劳动合同法.

import { findByTitle } from '../library/holdsInOrder'
import { CITE_TITLE, citedTitleCandidates } from '../library/lawCitations'
import { isCurrentLawStatus } from '../library/lawStatus'

type CloudEntry = { title: string; status: string }

/** Each group keeps its order. */
export function currentFirst<Entry extends CloudEntry>(entries: readonly Entry[]): Entry[] {
  const isCurrent = ({ status }: Entry) => isCurrentLawStatus(status)
  return [...entries.filter(isCurrent), ...entries.filter((entry) => !isCurrent(entry))]
}

/** Laws in force come first, so that older texts can't take their few places. What is on the desk is left out. */
export function searchCloudCatalog<Entry extends CloudEntry>(
  query: string,
  localTitles: ReadonlySet<string>,
  catalog: readonly Entry[],
  limit = 3,
): Entry[] {
  if (!query.trim()) return []
  const found = findByTitle(catalog, query).filter(({ title }) => !localTitles.has(title))
  return currentFirst(found).slice(0, limit)
}

/** The titles in 《》 that the desk lacks, in the order of the text and each once. */
export function missingCitedTitles(text: string, localTitles: ReadonlySet<string>): string[] {
  const cited = new Set(Array.from(text.matchAll(CITE_TITLE), ([, title = '']) => title))
  return [...cited].filter((title) => !citedTitleCandidates(title).some((candidate) => localTitles.has(candidate)))
}

/** What the data host has of the missing titles, a law in force before an older text. */
export function suggestCloudLaws<Entry extends CloudEntry & { lawId: string }>(
  missingTitles: readonly string[],
  localTitles: ReadonlySet<string>,
  catalog: readonly Entry[],
): Entry[] {
  const byTitle = new Map<string, Entry>()
  for (const entry of currentFirst(catalog)) {
    if (!byTitle.has(entry.title)) byTitle.set(entry.title, entry)
  }
  const picked = missingTitles.flatMap((missing) => {
    const found = citedTitleCandidates(missing).flatMap((title) => byTitle.get(title) ?? [])
    return currentFirst(found.filter(({ title }) => !localTitles.has(title))).slice(0, 1)
  })
  return [...new Map(picked.map((entry) => [entry.lawId, entry])).values()]
}
