// Which laws the dashboard shows: the core ones, and those that have just taken effect or soon will.

import { localDateString } from '../../../shared/base/dates'
import type { Law } from '../../../shared/library/laws'

const CORE_LAW_IDS = [
  'civil-code',
  'criminal-law',
  'civil-procedure-law',
  'criminal-procedure-law',
  'company-law',
  'labor-contract-law',
  'administrative-procedure-law',
  'public-security-administration-punishments-law',
]
const HOME_LAW_COUNT = 8
const NEW_LAW_WINDOW_MS = 30 * 86_400_000

/** The core laws on the desk, filled up with those of most articles. */
export function pickHomeLaws(laws: Law[]): Law[] {
  const core = CORE_LAW_IDS.flatMap((id) => laws.find((law) => law.id === id) ?? [])
  const others = laws.filter((law) => !CORE_LAW_IDS.includes(law.id))
  const byArticles = others.sort((left, right) => right.articleCount - left.articleCount)
  return [...core, ...byArticles].slice(0, HOME_LAW_COUNT)
}

export type NewLaw = { law: Law; isPending: boolean }

/** In force since at most 30 days, or from within the next 30, the latest first. */
export function pickNewLaws(laws: Law[], now: number): NewLaw[] {
  const from = localDateString(now - NEW_LAW_WINDOW_MS)
  const until = localDateString(now + NEW_LAW_WINDOW_MS)
  return laws
    .filter((law) => law.effectiveDate && law.effectiveDate >= from && law.effectiveDate <= until)
    .sort((left, right) => right.effectiveDate.localeCompare(left.effectiveDate))
    .map((law) => ({ law, isPending: law.effectiveDate > localDateString(now) }))
}
