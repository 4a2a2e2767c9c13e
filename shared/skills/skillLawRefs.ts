// The articles on which a skill rests. A package writes them like 诉讼费用交纳办法-0013, a page like 《诉讼费用交纳办法》第13条.

import { formatLawRefText } from '../library/lawRefSpans'
import type { LawRef } from '../library/search'

/** Null for a text that names no article. A title may hold hyphens itself. */
export function parseSkillLawRef(ref: string): { lawTitle: string; articleNumber: number } | null {
  const [, title = '', number = ''] = /^(.+)-(\d+)$/.exec(ref) ?? []
  const lawTitle = title.trim()
  const articleNumber = Number(number)
  return lawTitle && articleNumber >= 1 ? { lawTitle, articleNumber } : null
}

/** The library's answer for this one; undefined when it doesn't hold the article. */
export function findSkillLawRef<Found extends LawRef>(ref: string, resolved: readonly Found[]): Found | undefined {
  const wanted = parseSkillLawRef(ref)
  return resolved.find(
    ({ lawTitle, articleNumber }) => lawTitle === wanted?.lawTitle && articleNumber === wanted.articleNumber,
  )
}

/** For the reader. `displayNumber` is the article's number as the library writes it. A text that names no article stays. */
export function citeSkillLawRef(ref: string, displayNumber?: string): string {
  const parsed = parseSkillLawRef(ref)
  if (!parsed) return ref
  // A title inside a title stands in 〈〉: with 《》 a link would open the inner law.
  const lawTitle = parsed.lawTitle.replaceAll('《', '〈').replaceAll('》', '〉')
  return formatLawRefText(lawTitle, displayNumber ?? `第${parsed.articleNumber}条`)
}
