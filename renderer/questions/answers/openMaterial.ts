import type { QaSource } from '../../../shared/library/search'

/** Notes, recorded cases and files have no page of their own. */
export function materialPath({ kind, targetId }: QaSource): string {
  if (kind === 'article') return `/article/${encodeURIComponent(targetId)}`
  return kind === 'case' ? `/case/${encodeURIComponent(targetId)}` : '/notes'
}
