// Sections that run side by side may find the same thing. Of such findings one remains.

import type { ReviewFinding, ReviewSeverity } from '../../shared/review/report'

type Weighed = Pick<ReviewFinding, 'clauseIndex' | 'severity' | 'title'>

const SEVERITY_RANK: Record<ReviewSeverity, number> = { high: 0, medium: 1, low: 2 }
/** Shorter titles, such as 违约金, say too little to be the same. */
const MIN_TITLE_LENGTH = 4

/** The gravest stays, of equal ones the one with the longer title. In the order of the report. */
export function mergeFindings<Finding extends Weighed>(findings: Finding[]): Finding[] {
  const groups = new Map<number | null, Finding[]>()
  for (const finding of findings) {
    const survivors = groups.get(finding.clauseIndex) ?? []
    groups.set(finding.clauseIndex, survivors)
    const place = survivors.findIndex((survivor) => isSameIssue(survivor, finding))
    const survivor = survivors[place]
    if (!survivor) survivors.push(finding)
    else if (outweighs(finding, survivor)) survivors[place] = finding
  }
  return sortFindings([...groups.values()].flat())
}

/** The gravest first, then by clause. What concerns no single clause comes before them. */
export function sortFindings<Finding extends Weighed>(findings: Finding[]): Finding[] {
  return findings.toSorted(
    (one, other) =>
      SEVERITY_RANK[one.severity] - SEVERITY_RANK[other.severity] ||
      (one.clauseIndex ?? -1) - (other.clauseIndex ?? -1),
  )
}

export function isSameIssue(one: Weighed, other: Weighed): boolean {
  const [shorter = '', longer = ''] = [one, other]
    .map(({ title }) => normalizeTitle(title))
    .sort((left, right) => left.length - right.length)
  return one.clauseIndex === other.clauseIndex && shorter.length >= MIN_TITLE_LENGTH && longer.startsWith(shorter)
}

function outweighs(finding: Weighed, survivor: Weighed): boolean {
  const difference = SEVERITY_RANK[survivor.severity] - SEVERITY_RANK[finding.severity]
  return (
    difference > 0 || (difference === 0 && normalizeTitle(finding.title).length > normalizeTitle(survivor.title).length)
  )
}

function normalizeTitle(title: string): string {
  return title.replace(/[\s，。、；：！？（）()【】"'…·-]/g, '').replace(/[的了地得之与及和或]/g, '')
}
