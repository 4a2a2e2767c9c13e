// A note that is being written belongs to the words of an article, not to its number.

import { getDatabase } from '../base/database'
import { findPresentArticle } from './articleVersions'

/** Where the draft waits now: its law may have got another text since it was begun. */
export function findDraftPlace(place: string, begunAt: Date): string {
  const [, beginning, articleId] = /^(note |quick-note )(.+)$/.exec(place) ?? []
  return articleId ? beginning + findPresentArticle(getDatabase(), articleId, begunAt.toISOString()) : place
}
