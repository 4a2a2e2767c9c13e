import type { Law } from '../../../shared/library/laws'
import { lawStatusLabel } from '../lawStatus'

/** A law before and after an amendment has one title: there the day of the text stands behind it. */
export function tellApart(laws: readonly Law[]): Law[] {
  const counts = new Map<string, number>()
  for (const { title } of laws) counts.set(title, (counts.get(title) ?? 0) + 1)
  return laws.map((law) => {
    const { title, promulgationDate, effectiveDate, status } = law
    if (counts.get(title) === 1) return law
    return { ...law, title: `${title}（${promulgationDate || effectiveDate || lawStatusLabel(status)}）` }
  })
}
