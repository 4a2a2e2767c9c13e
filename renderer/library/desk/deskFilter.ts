// Which laws of the desk are shown, and how the desk is described in a line.

import { holdsInOrder } from '../../../shared/library/holdsInOrder'
import type { DeskSummary, Law } from '../../../shared/library/laws'
import { formatCount } from '../../ui/text'

export const ALL = '全部'
export const PINNED = '置顶'

const CATEGORY_SHORT_NAMES = new Map([['有关法律问题和重大问题的决定（部分）', '人大决定']])

export function shortCategory(category: string): string {
  return CATEGORY_SHORT_NAMES.get(category) ?? category
}

export function categoryOf({ category }: Law): string {
  return category.trim() || '其他'
}

/** The categories with their counts, the largest first. */
export function countCategories(laws: readonly Law[]): [category: string, count: number][] {
  const counts = new Map<string, number>()
  for (const law of laws) counts.set(categoryOf(law), (counts.get(categoryOf(law)) ?? 0) + 1)
  return [...counts].sort(([, one], [, other]) => other - one)
}

/** `chip` is 全部, 置顶 or a category. A text that stands nowhere may be the short name of a law, or of who
 *  has issued it: 全国人大常委会. */
export function filterDesk(laws: readonly Law[], chip: string, text: string): Law[] {
  // 《公司法》 comes from a citation.
  const wanted = text
    .replace(/[《》]/g, '')
    .trim()
    .toLowerCase()
  const chosen = laws.filter((law) => (chip === PINNED ? law.isFavorite : chip === ALL || categoryOf(law) === chip))
  if (!wanted) return chosen
  const found = chosen.filter(({ title, issuingAuthority, officialId, category }) =>
    [title, issuingAuthority, officialId, category].some((part) => part.toLowerCase().includes(wanted)),
  )
  if (found.length > 0) return found
  const named = chosen.filter(({ title }) => holdsInOrder(title.toLowerCase(), wanted))
  return named.length > 0 ? named : chosen.filter((law) => holdsInOrder(law.issuingAuthority.toLowerCase(), wanted))
}

export function describeDesk(laws: readonly Law[], summary: DeskSummary | null): string {
  const count = `案头 ${formatCount(summary?.lawCount ?? laws.length)} 部`
  const regions = summary?.byRegion ?? []
  if (regions.length === 0) return count
  // Of a law that the user has brought in nobody knows the province.
  const unplacedCount = laws.filter(({ region, category }) => !region && category.trim() === '地方性法规').length
  const sum = regions.reduce((total, { count: own }) => total + own, unplacedCount)
  const first = regions.slice(0, 3).map(({ region, count: own }) => `${region} ${own}`)
  const more = regions.length > 3 ? ` 等 ${regions.length} 个省` : ''
  return `${count} · 其中地方性法规 ${formatCount(sum)} 部（${first.join(' · ')}${more}${unplacedCount > 0 ? ` · 未分省 ${unplacedCount}` : ''}）`
}

export function describeRegions(summary: DeskSummary | null): string | undefined {
  const regions = summary?.byRegion.map(({ region, count }) => `${region} ${count}`) ?? []
  return regions.length > 0 ? `地方性法规按省：${regions.join('、')}` : undefined
}

export function lawListMetaLine({ issuingAuthority, officialId, effectiveDate, category }: Law): string {
  const parts = [issuingAuthority, officialId, effectiveDate && `${effectiveDate} 施行`, category]
  return parts.filter(Boolean).join(' · ') || '暂无公布信息'
}
