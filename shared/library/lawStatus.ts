// Which laws count as current. The rule excludes: a law with an empty or unknown status is never left out of a count.

import type { Article, LawStatus } from './laws'

export const ARCHIVED_LAW_STATUSES: readonly string[] = ['repealed', 'amended']

export const LAW_STATUS_LABELS: Record<LawStatus, string> = {
  effective: '现行有效',
  pending: '尚未生效',
  amended: '已被修改',
  repealed: '已废止',
}

export function isCurrentLawStatus(status: string | undefined): boolean {
  return !ARCHIVED_LAW_STATUSES.includes(status ?? '')
}

/** What stands beside the name of an article or law that is no longer in force; undefined for a current one. */
export function archivedLabel(status: string | undefined): string | undefined {
  return isCurrentLawStatus(status) ? undefined : LAW_STATUS_LABELS[status as LawStatus]
}

/** As an article is named to a model and on paper: one that isn't in force says so. */
export function labelArticle({
  lawTitle,
  displayNumber,
  status,
}: Pick<Article, 'lawTitle' | 'displayNumber' | 'status'>) {
  const validity = status === 'effective' ? undefined : LAW_STATUS_LABELS[status as LawStatus]
  return `《${lawTitle}》${displayNumber}${validity ? `（${validity}）` : ''}`
}

/** An article that a newer text has dropped is repealed in a law that is in force, never the other way round. */
export function articleStatus(ownStatus: string, lawStatus: string): string {
  return isCurrentLawStatus(lawStatus) && !isCurrentLawStatus(ownStatus) ? ownStatus : lawStatus
}

type CountedLaw = { status?: string; articleCount?: number }

/** `lawCount` and `articleCount` are of the current laws, `total` is of all. */
export function countCurrentLaws(laws: readonly CountedLaw[]): {
  lawCount: number
  articleCount: number
  total: number
  archivedCount: number
} {
  const current = laws.filter((law) => isCurrentLawStatus(law.status))
  return {
    lawCount: current.length,
    articleCount: current.reduce((sum, law) => sum + (law.articleCount ?? 0), 0),
    total: laws.length,
    archivedCount: laws.length - current.length,
  }
}

/** The current laws alone; `other` are those whose status is empty or unknown. */
export function splitCurrentByStatus<Item extends CountedLaw>(
  laws: readonly Item[],
): { effective: Item[]; pending: Item[]; other: Item[] } {
  const current = laws.filter((law) => isCurrentLawStatus(law.status))
  return {
    effective: current.filter((law) => law.status === 'effective'),
    pending: current.filter((law) => law.status === 'pending'),
    other: current.filter((law) => law.status !== 'effective' && law.status !== 'pending'),
  }
}

/** How much of a province lies on the desk. `total` counts its current laws; older ones on the desk can make
 *  `shelved` the greater. */
export function describeShelvedCoverage(shelved: number, total: number): { text: string; isComplete: boolean } {
  if (shelved <= 0) return { text: '未上架', isComplete: false }
  if (shelved >= total) return { text: '已上架', isComplete: true }
  return { text: `已上架 ${shelved}/${total}`, isComplete: false }
}
